// The document of an annotation set. All that a set hands out shares one of these, and keeps it alive.
#pragma once

#include <map>
#include <memory>

#include "norvlumo/reader/annotations/annotation_index.h"
#include "norvlumo/reader/annotations/geometry/user_surface.h"
#include "norvlumo/reader/parameters/kv_parameter.h"

class CKvGroup;
class CKvPartInside;
class CKvProdAsm;
struct DataBlock;

namespace norvlumo::tps {

using Shape = CKvTPSShape::Shape;
using Parameter = std::unique_ptr<CKvParameter>;
using Surface = std::unique_ptr<CKvUserSurface>;
using Collection = std::unique_ptr<CKvObjectCollection>;

class Context : public std::enable_shared_from_this<Context> {
public:
  // Those that make a context throw for want of memory; the others do not. A part that was opened for a link
  // is handed in with its owner.
  static std::shared_ptr<Context> Of(CKvPartInside& part, std::shared_ptr<CKvPartInside> opened = nullptr);
  static std::shared_ptr<Context> Of(const CKvProdAsm& product);
  // The same document, with connections that start from a component within it.
  SharedContext At(const CKvProdAsm& component) const;
  // The part of a link, open for as long as the result lives. Null when it does not open.
  SharedContext OpenLinkedPart(std::int32_t link) const;
  // The part or product of a link; a product only where the assembly has loaded it.
  SharedContext OpenLinkedDocument(std::int32_t link) const;

  struct Link {
    const char* path = nullptr;  // the document's; null for an unknown link
    bool isFound = false;
    bool IsPart() const;
    bool IsProduct() const;
  };
  Link ResolveLink(std::int32_t link) const;

  const Object* Any(std::int32_t id) const { return ObjectIn(annotations, id); }
  const Object* Feature(std::int32_t id) const { return FeatureIn(annotations, id); }
  const Object* Reference(std::int32_t id) const { return ReferenceIn(annotations, id); }
  const Object* Literal(std::int32_t id) const { return LiteralIn(annotations, id); }
  // The drafting feature that displays an annotation, or stands for a view.
  const Object* DisplayOf(const Object* object, const char* blockName = "AnnotBloc") const;
  // The tag of the body that a feature of the part made; nothing without one, and in a product.
  std::optional<std::int32_t> BodyTagOf(std::int32_t featureId) const;

  // Each is null for an object that is none of its sort, and for want of memory.
  Shape CreateAnnotation(const Object* object) const;
  Parameter CreateParameter(const Object* literal) const;
  Surface CreateSurface(const Object* object) const;
  // CreateAnnotation with a status: `missing` for null, `withoutClass` for an object of no known kind, and
  // CKV_NOT_BUILT for want of memory.
  CKv_ERROR Build(const Object* object, Shape& shape, CKv_ERROR missing = CKV_NOTHING,
                  CKv_ERROR withoutClass = CKV_NOTHING) const;
  // Likewise CreateSurface.
  CKv_ERROR Build(const Object* object, Surface& surface, CKv_ERROR missing = CKV_NOTHING) const;
  // Of the first object of an attribute.
  CKv_ERROR GetParameter(const Object* owner, const char* name, Parameter& parameter) const;
  CKv_ERROR GetUserSurface(const Object* owner, const char* name, Surface& surface) const;
  CKv_ERROR GetAssociatedGeometry(const Object* owner, const char* name, Shape& shape) const;
  // One entry for each id of "BasicDimBloc", null where it is no dimension.
  CKv_ERROR GetBasicDimensions(const Object* owner, Collection& dimensions) const;

  const Standard& GetStandard() const { return index->GetStandard(); }
  bool IsIsoFamily() const { return GetStandard().IsIsoFamily(); }
  std::int32_t StandardVersion() const { return Data(index->GetSet(), "StandardVersion").Int(0); }
  const DataBlock* StandardData() const;
  norvlumo::Release GetRelease() const { return parameterOwner_.release; }

  DocumentContents* document = nullptr;
  CKvPartInside* part = nullptr;  // one of these two
  const CKvProdAsm* node = nullptr;
  const Block* annotations = nullptr;
  const Block* drafting = nullptr;
  const Block* product = nullptr;
  std::shared_ptr<const Index> index;

private:
  bool HasClass(const Object* object) const;

  ParameterOwner parameterOwner_;
  std::shared_ptr<CKvPartInside> openedPart_;
  mutable std::map<std::int32_t, std::weak_ptr<const Context>> linkedParts_;
};

// The user surfaces that an annotation applies to. Those of a datum are the ones that its own represent.
const Object* SurfaceOf(const Object* annotation, std::int32_t index, const Context& context);
Objects SurfacesOf(const Object* annotation, const Context& context);

bool IsSemanticTolerance(const Object* tolerance);
// One of CKvTPSGDTSemantic; 0 where neither its name nor its frame tells it.
std::int32_t CharacteristicOf(const Object* tolerance, const Context& context);

// Null for none.
inline Collection Collect(std::vector<std::unique_ptr<CKvObject>> objects) {
  return objects.empty() ? nullptr : std::make_unique<CKvObjectCollectionInside>(std::move(objects));
}

// A companion of an annotation, such as its semantics, if it has one.
template <typename Companion>
CKv_ERROR MakeIf(bool hasOne, const Object* object, const SharedContext& context,
                 std::unique_ptr<Companion>& companion, CKv_ERROR without = CKV_DONE) {
  companion = hasOne ? New<Companion>(object, context) : nullptr;
  return hasOne ? DoneIf(companion != nullptr, CKV_NOT_BUILT) : without;
}

}  // namespace norvlumo::tps
