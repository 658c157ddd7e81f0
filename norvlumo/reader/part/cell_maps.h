// The entities of a part by their tags. Each is made once, when it is first asked for, and stays with the
// part. Null stands for a tag or feature that has none.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/naming/persistent_name_resolver.h"
#include "norvlumo/reader/part/features/feature_model.h"
#include "norvlumo/reader/topology/first_meetings.h"
#include "norvlumo/reader/topology/kv_curve_segment.h"
#include "norvlumo/reader/topology/kv_face.h"

class CKvAxis;
class CKvGroup;
class CKvSkin;

class CellMaps final : public norvlumo::NamedPart {
public:
  CellMaps(DocumentContents& document, CKvPartFeatureModel& model) : document_(document), model_(model) {}

  // By the entity index of its body.
  CKvGroup* GetBodyGroup(std::int32_t body);
  CKvGroup* FindBodyGroupByTag(std::int32_t tag);
  CKvGroup* FindSolidGroupByTag(std::int32_t tag);
  // The group, axis system or cloud of a feature.
  CKvEntity* GetFeatureResultEntity(std::int32_t id);
  // The same, else that of the feature that stands for it.
  CKvEntity* FindResultEntity(std::int32_t id);
  // Those of all features below one in the tree, depth first.
  std::vector<CKvEntity*> CollectSubtreeResultEntities(std::int32_t id);
  // The first point of a group of points.
  CKvEntity* GetPointOfGroup(const CKvEntity& group);
  // The body that shows the cells of another in the end, as far as the feature of that one tells; else 0.
  std::int32_t FindShowingBodyTag(std::int32_t tag);

  // Of several cells with a tag, the one of the first body: a face, an edge of a face, an edge of a wire, any
  // other member of a group. That body is often a step of a history: the first three are shown as the body is
  // that shows them in the end.
  CKvFace* FindCellByFirstMap(std::int32_t tag) override;
  CKvCurveSegment* FindCellBySecondMap(std::int32_t tag) override;
  CKvCurveSegment* FindCompositeSegmentByTag(std::int32_t tag) override;
  CKvEntity* FindOtherCellByTag(std::int32_t tag);
  // The vertex in which an edge of a face ends.
  CKvEntity* FindPointOnCurveByTag(std::int32_t tag) override;
  // 1 for a face of a solid that is shown, else 0.
  std::int32_t GetCellMark(std::int32_t tag);
  // The cells that a persistent name stands for. One that has no entity is null.
  const std::vector<CKvEntity*>& ResolveName(std::string_view name, bool withVertices);

  std::unique_ptr<CKvAxis> CreateAxis(std::int32_t position) const;
  std::unique_ptr<CKvCloudBody> CreateCloudBody(std::int32_t entity) const;

  // An entity that is made from a kept one, in one of several roles. It is made once, and kept likewise.
  enum class Role { kPoint, kFirstMember, kFirstCell, kGeometry };
  template <typename Make>
  CKvEntity* Derive(const CKvEntity& source, Role role, Make make) {
    return norvlumo::MadeOnce(derived_, {&source, role}, [&] { return Keep(make()); });
  }

private:
  template <typename Entity>
  using ByNumber = std::unordered_map<std::int32_t, Entity*>;

  norvlumo::PartNaming& GetPartNaming() override { return document_.GetPartNaming(); }
  std::int32_t FindBodyTagOfFeature(std::int32_t id) override { return model_.FindBodyTagOfFeature(id); }
  std::int32_t FindResultFeatureId(const CKvSpecObject* feature) override {
    return model_.FindResultFeatureId(feature);
  }
  std::unique_ptr<CKvEntity> NewPointOfRecord(std::int32_t entity) override;

  template <typename Entity>
  Entity* Keep(std::unique_ptr<Entity> entity) {
    Entity* kept = entity.get();
    if (kept == nullptr) return nullptr;
    kept->StayWithDocument();
    owned_.push_back(std::move(entity));
    return kept;
  }
  // Null when the map has one with its tag already.
  template <typename Entity>
  Entity* KeepFirst(ByNumber<Entity>& cells, std::unique_ptr<Entity> cell);
  template <typename Entity>
  Entity* FindCell(const ByNumber<Entity>& cells, std::int32_t tag);
  CKvEntity* FindAxisOfBody(std::int32_t tag);
  // Of a body that is shown in the end, all that it consists of.
  std::vector<bool> CollectShownRecords();
  bool IsRecordShown(std::int32_t entity);
  void BuildCellMaps();
  void BuildPointsOnCurves();
  void AddMember(std::unique_ptr<CKvEntity> made, bool isShown, norvlumo::FirstMeetings& met);
  void AddFaces(const CKvSkin& skin, bool isMarked, norvlumo::FirstMeetings& met);

  DocumentContents& document_;
  CKvPartFeatureModel& model_;
  std::vector<std::unique_ptr<CKvEntity>> owned_;
  ByNumber<CKvGroup> groups_;  // by entity index; the others by tag
  ByNumber<CKvEntity> axes_;
  ByNumber<CKvEntity> clouds_;
  std::map<std::pair<const CKvEntity*, Role>, CKvEntity*> derived_;
  std::map<std::pair<std::string, bool>, std::vector<CKvEntity*>> namedCells_;
  std::unordered_map<std::int32_t, std::int32_t> solidsOfBodies_;  // tags, by the feature of the body
  std::optional<std::vector<bool>> shownRecords_;                  // by entity index

  std::once_flag cellsBuilt_;
  ByNumber<CKvFace> faces_;
  ByNumber<CKvCurveSegment> segments_;
  ByNumber<CKvCurveSegment> compositeSegments_;
  ByNumber<CKvEntity> otherCells_;
  std::unordered_set<std::int32_t> markedFaces_;
  std::once_flag pointsBuilt_;
  ByNumber<CKvEntity> pointsOnCurves_;
};
