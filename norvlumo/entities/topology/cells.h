// The cells of sheets and solids, from the vertex to the lump. Each Create gives the id, or the code of the
// first thing that is not what it should be; then nothing has changed.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "norvlumo/entities/topology/brep_entity.h"

class CVertex : public norvlumo::BrepEntity {
public:
  explicit CVertex(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kVertex) {}
  // Of two points on edge curves or more.
  int Create(std::span<const int> points);

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;

  std::vector<std::uint32_t> points_;
};

class CEdge : public norvlumo::BrepEntity {
public:
  explicit CEdge(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kEdge) {}
  // The edge curve must have both its points.
  int Create(int edgeCurve, int startVertex, int endVertex);

  const norvlumo::EdgeRecord& Record() const { return record_; }

  // Those of its edge curve; in the new method also of edge curves that were made again.
  std::vector<std::shared_ptr<norvlumo::CellAttributes>> attributes;
  std::vector<int> madeAgain;  // these

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;
  void Discard() override;

  norvlumo::EdgeRecord record_ = {};
};

class CLoop : public norvlumo::BrepEntity {
public:
  explicit CLoop(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kLoop) {}
  int Create(norvlumo::LoopRecord loop);
  const norvlumo::LoopRecord& Record() const { return record_; }

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;

  norvlumo::LoopRecord record_;
};

class CFace : public norvlumo::BrepEntity {
public:
  explicit CFace(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kFace) {}
  const char* HandleClass() const override { return "CKvWFace"; }
  // The attributes are those of its draft, if it has one.
  int Create(norvlumo::FaceRecord face, std::shared_ptr<norvlumo::CellAttributes> ofDraft = nullptr);
  const norvlumo::FaceRecord& Record() const { return record_; }

  std::shared_ptr<norvlumo::CellAttributes> attributes;

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;
  void Discard() override;

  norvlumo::FaceRecord record_;
};

class CShell : public norvlumo::BrepEntity {
public:
  explicit CShell(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kShell) {}
  // Completes the shell under construction: a later failure takes nothing back that was made up to here.
  int Create(norvlumo::ShellRecord shell);
  const norvlumo::ShellRecord& Record() const { return record_; }
  // Whether an edge has one face alone. In the old method each face may have edges of its own.
  bool IsOpen() const;

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;

  norvlumo::ShellRecord record_;
  bool isOfOldMethod_ = false;
};

class CVolume : public norvlumo::BrepEntity {
public:
  explicit CVolume(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kVolume) {}
  int Create(std::span<const int> shells);
  std::span<const std::uint32_t> Shells() const { return shells_; }

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;

  std::vector<std::uint32_t> shells_;
};

class CLump : public norvlumo::BrepEntity {
public:
  explicit CLump(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kLump) {}
  int Create(int volume);
  int Volume() const { return volume_; }

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;

  int volume_ = 0;
};

namespace norvlumo {

template <typename Entity, typename Ids>
bool AreAll(const CCatV5Part& part, const Ids& ids) {
  return std::ranges::all_of(ids, [&](auto id) { return Find<Entity>(part, id) != nullptr; });
}

template <typename Ids>
bool HasRepeats(const Ids& ids) {
  std::vector sorted(ids.begin(), ids.end());
  std::ranges::sort(sorted);
  return std::ranges::adjacent_find(sorted) != sorted.end();
}

// Each is one, and stands here once.
template <typename Entity, typename Ids>
bool AreAllOnce(const CCatV5Part& part, const Ids& ids) {
  return AreAll<Entity>(part, ids) && !HasRepeats(ids);
}

}  // namespace norvlumo
