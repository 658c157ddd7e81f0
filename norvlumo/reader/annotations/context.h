// The document of an annotation set, and its index. All that a set hands out shares one of these.
#pragma once

#include <map>
#include <memory>
#include <unordered_map>

#include "norvlumo/reader/annotations/geometry/user_surface.h"
#include "norvlumo/reader/annotations/stored_data.h"
#include "norvlumo/reader/parameters/kv_parameter.h"

class CKvPartInside;
class CKvProdAsm;
class CKvStdBlock;
struct DataBlock;

namespace norvlumo::tps {

using Shape = CKvTPSShape::Shape;
using Parameter = std::unique_ptr<CKvUserParameter>;
using Surface = std::unique_ptr<CKvUserSurface>;
using Collection = std::unique_ptr<CKvObjectCollection>;
using Objects = std::vector<const Object*>;

struct ViewMembers {
  Objects all;
  std::map<std::int32_t, Objects> byKind;
};

class Context : public std::enable_shared_from_this<Context> {
public:
  static SharedContext Of(CKvPartInside& part);
  static SharedContext Of(const CKvProdAsm& product);
  // The part of a link, open for as long as the result lives. Null when it does not open.
  SharedContext OpenLinkedPart(std::int32_t link) const;
  // The part or product of a link; a product only where the assembly has loaded it.
  SharedContext OpenLinkedDocument(std::int32_t link) const;
  const char* LinkPath(std::int32_t link) const;

  const Object* Any(std::int32_t id) const { return ObjectIn(annotations, id); }
  const Object* Feature(std::int32_t id) const { return FeatureIn(annotations, id); }
  const Object* Reference(std::int32_t id) const { return ReferenceIn(annotations, id); }
  const Object* Literal(std::int32_t id) const { return LiteralIn(annotations, id); }
  // The drafting feature that displays an annotation, or stands for a view.
  const Object* DisplayOf(const Object* object, const char* blockName = "AnnotBloc") const;
  const Object* ViewHolding(const Object* feature) const;
  const ViewMembers& MembersOf(const Object* draftingView) const;
  const Object* RepresentingTtrs(std::int32_t id) const;
  // The body that a feature of the part made; 0 without one.
  std::optional<std::int32_t> BodyTagOf(std::int32_t featureId) const;

  // Each is null for an object that is none of its sort.
  Shape CreateAnnotation(const Object* object) const;
  Parameter CreateParameter(const Object* literal) const;
  Surface CreateSurface(const Object* object) const;
  // The same with a status: the one given without the object.
  CKv_ERROR Build(const Object* object, Shape& shape, CKv_ERROR missing = CKV_NOTHING,
                  CKv_ERROR notBuilt = CKV_NOTHING) const;
  CKv_ERROR GetParameter(const Object* owner, const char* name, Parameter& parameter) const;
  CKv_ERROR GetUserSurface(const Object* owner, const char* name, Surface& surface) const;
  CKv_ERROR GetAssociatedGeometry(const Object* owner, const char* name, Shape& shape) const;
  // One entry for each id of "BasicDimBloc", null where it is no dimension.
  CKv_ERROR GetBasicDimensions(const Object* owner, Collection& dimensions) const;

  std::string_view StandardParentName() const { return ViewOf(TextAt(standard, "ParentName")); }
  bool IsIsoFamily() const { return StandardParentName() == "ISO" || StandardParentName() == "JIS"; }
  std::int32_t StandardVersion() const { return Data(set, "StandardVersion").Int(0); }
  const DataBlock* StandardData() const;
  const CKvStdBlock* StdBlock() const;

  DocumentContents* document = nullptr;
  CKvPartInside* part = nullptr;  // one of these two
  const CKvProdAsm* node = nullptr;
  const Block* annotations = nullptr;
  const Block* drafting = nullptr;
  const Block* product = nullptr;
  const Object* set = nullptr;
  const Object* standard = nullptr;  // "DrwStandard"
  std::int32_t release = 0;
  std::map<std::int32_t, Objects> listed;  // what the set lists, by kind

private:
  void ListPart();
  void ListProduct();
  void BuildIndex();

  ParameterOwner parameterOwner_;
  std::unordered_map<std::int32_t, const Object*> views_;   // by their drafting view
  std::unordered_map<const Object*, ViewMembers> members_;  // likewise
  std::unordered_map<std::int32_t, const Object*> representing_;
  std::shared_ptr<CKvPartInside> openedPart_;
  mutable std::map<std::int32_t, std::weak_ptr<const Context>> linkedParts_;
};

std::string DisplayNameOf(const Object* object, const Context& context);
// From 1 for a semantic tolerance, else 0.
std::int32_t CharacteristicOf(const Object* tolerance);

inline Collection Collect(std::vector<std::unique_ptr<CKvObject>> objects) {
  return objects.empty() ? nullptr : std::make_unique<CKvObjectCollectionInside>(std::move(objects));
}

}  // namespace norvlumo::tps
