// What a part holds. The queries that hosts see are members of CKvPart, and work on this.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/part/cell_maps.h"
#include "norvlumo/reader/part/features/feature_model.h"
#include "norvlumo/reader/part/kv_part.h"
#include "norvlumo/reader/part/named_view.h"

namespace norvlumo::tps {
class Index;
}

// A "CATDrwMirrorCont" with its two streams: features, geometry and naming stream of its own.
struct MirrorContainer {
  std::int32_t descriptor = -1;  // the position of its entry in the index table
  std::unique_ptr<CKvSpecBlock> features;
  V5ContainerStruct geometry;
  CKvMfBrpBlock naming{[this] { return features.get(); }};
};

class CKvPartInside final : public CKvPart, public DocumentContents {
public:
  // Null for a file that is no part, shape or CGR, and for one whose tables or geometry are damaged. Throws a
  // CKvException for a CGR file that cannot be read.
  static std::unique_ptr<CKvPartInside> Open(std::string_view path, std::string_view documentName,
                                             DocumentKind kind, const LoadOptionsStruct& options);
  static CKvPartInside& Of(const CKvPart& part) { return part.Inside(); }

  // An empty part. Once it is filled, FinishLoad makes it ready for queries.
  CKvPartInside();
  ~CKvPartInside() override;
  void FinishLoad();

  using CKvPart::GetCgr;
  using DocumentContents::GetCallback;
  using DocumentContents::GetDocProp;
  using DocumentContents::GetVisitorFactory;
  using DocumentContents::SetCallback;
  using DocumentContents::SetVisitorFactory;

  // Expires when the part goes.
  std::weak_ptr<const void> Life() const { return life_; }

  CKvPartFeatureModel& Features() { return *model_; }
  CellMaps& Cells() { return *cells_; }
  CKvSpecBlock* Block(ContainerSlot slot) const { return GetContainers().Get(slot); }
  std::span<const std::unique_ptr<MirrorContainer>> GetMirrorContainers() const { return mirrors_; }

  // The feature of the body that an entity lies in; nothing for an axis system without a body.
  std::optional<std::int32_t> FindBodyFeatureId(const CKvEntity& entity);
  ParameterOwner AsParameterOwner();
  // Last those of its product container, which is there without the features, too.
  const std::vector<const CKvSpecObject*>& Parameters();
  // The parameters among the objects of feature lists; null without any.
  std::unique_ptr<CKvObjectCollection> CollectListParameters(std::span<const CKvSpecVal* const> lists);

  // Null until the annotations are first asked for.
  std::shared_ptr<const norvlumo::tps::Index>& AnnotationIndex() { return annotationIndex_; }

  EntityFeatures& GetEntityFeatures() override;
  bool ShouldUseCgrGeometry() override;

private:
  friend class CKvPart;

  std::unique_ptr<DocumentCgr> NewDocumentCgr() override;
  bool Load();
  void LoadMirrorContainers();
  std::unique_ptr<MirrorContainer> LoadMirrorContainer(std::int32_t stream, std::int32_t index);

  std::vector<std::unique_ptr<MirrorContainer>> mirrors_;
  std::optional<CKvPartFeatureModel> model_;
  std::optional<CellMaps> cells_;
  std::unique_ptr<EntityFeatures> entityFeatures_;

  // Collected on first use.
  std::optional<std::vector<const CKvSpecObject*>> parameters_;
  std::optional<std::vector<const CKvSpecObject*>> designTables_;
  std::optional<std::vector<CKvNamedView>> namedViews_;
  std::shared_ptr<const norvlumo::tps::Index> annotationIndex_;
  CKvLayer* layers_ = nullptr;  // the standard block's
  std::unique_ptr<CKvFilter> filters_;

  // The last member, and so the first that goes.
  const std::shared_ptr<const void> life_ = std::make_shared<char>();
};

inline CKvPartInside& CKvPart::Inside() const {
  return static_cast<CKvPartInside&>(const_cast<CKvPart&>(*this));
}
