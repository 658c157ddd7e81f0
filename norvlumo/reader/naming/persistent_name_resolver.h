// Finds the faces, edges or vertex that a stored persistent name stands for.
//
//   CKvPersistentNameResolver resolver(storedName, part, true, true);
//   for (std::int32_t i = 0; i < resolver.GetResultCount(); ++i) Use(resolver.GetResult(i).entity);
//
// Nothing is reported: a name that is damaged, or whose cell is gone, has no results.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/naming/cell_finder.h"

class CKvMfBrpScope;

namespace norvlumo {

class PartNaming;

// What names need of the feature model of their part.
class NamedPart {
public:
  // DocumentContents has it.
  virtual PartNaming& GetPartNaming() = 0;
  virtual std::int32_t FindBodyTagOfFeature(std::int32_t id) = 0;
  virtual std::int32_t FindResultFeatureId(const CKvSpecObject* feature) = 0;
  // The part's own entities, or null: a face, a segment of a loop, a segment of a wire, the point of a
  // vertex.
  virtual CKvEntity* FindCellByFirstMap(std::int32_t tag) = 0;
  virtual CKvEntity* FindCellBySecondMap(std::int32_t tag) = 0;
  virtual CKvEntity* FindCompositeSegmentByTag(std::int32_t tag) = 0;
  virtual CKvEntity* FindPointOnCurveByTag(std::int32_t tag) = 0;
  // Null when the record is no point.
  virtual std::unique_ptr<CKvEntity> NewPointOfRecord(std::int32_t entity) = 0;

protected:
  ~NamedPart() = default;
};

}  // namespace norvlumo

class CKvPersistentNameResolver {
public:
  static constexpr std::size_t kMostCollectedTags = 10;

  struct Result {
    CKvEntity* entity = nullptr;       // null for a cell that the part has no entity of
    std::unique_ptr<CKvEntity> point;  // owns the entity of a vertex; faces and edges are the part's
  };

  // The name is bytes in any stored form; its header may hold zeros. Its cells are looked for in the result
  // of the feature that it begins with, then of the one that this is mapped to, and at last of the main body.
  // Unless the first is a result feature, it is left out if it can be mapped. Names of vertices are resolved
  // on request only.
  CKvPersistentNameResolver(std::string_view storedName, norvlumo::NamedPart& part, bool isResultFeature,
                            bool withVertices);
  // For the queries of scopes.
  explicit CKvPersistentNameResolver(norvlumo::NamedPart& part) : part_(&part) {}

  std::int32_t GetResultCount() const { return static_cast<std::int32_t>(found_.tags.size()); }
  // 0 and no entity for an index outside the results.
  std::int32_t GetResultTag(std::int32_t index) const;
  Result GetResult(std::int32_t index) const;

  // The feature whose scope holds the cells of this one; below 1 when there is none.
  std::int32_t MapFeatureId(std::int32_t id) const;

  // Adds a scope, which may be null, to those that the next two look at.
  void NameScopeNodes(const CKvMfBrpScope* scope, bool withReferences);
  // Collects, in the order of their names, the cells whose name holds "*" and the text. Gives their number.
  std::int32_t CollectMarkedNameTags(std::string_view text);
  CKvEntity* GetCollectedCell(std::int32_t index) const;

  // Without references; empty for a tag that the scope does not name.
  std::string GetNameOfTag(const CKvMfBrpScope& scope, std::int32_t tag) const;
  std::int32_t CountNodesNamed(const CKvMfBrpScope& scope, std::string_view name) const;

private:
  const CKvMfBrpScope* FindScopeOfResult(std::int32_t featureId) const;
  std::unique_ptr<CKvEntity> NewPointOfVertex(std::int32_t tag) const;

  norvlumo::NamedPart* part_;
  norvlumo::FoundCells found_;
  std::vector<std::pair<const CKvMfBrpScope*, bool>> namedScopes_;
  std::vector<std::int32_t> collectedTags_;
};
