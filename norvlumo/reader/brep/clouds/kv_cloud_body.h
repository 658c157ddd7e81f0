// A point cloud of a part: one point set, and members that pick points from it by their numbers, which count
// from 1.
//
//   for (std::int32_t i = 0; i < body.GetMemberCount(); ++i) {
//     const std::unique_ptr<CKvEntity> member = body.GetMember(i);
//     if (const auto* mesh = dynamic_cast<const CKvCloudMesh*>(member.get())) ...
//
// Coordinates are millimetres. A status is 1 for an answer, 0 without the record, 3 for an index out of range
// and 13 for what an entry lacks.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/cloud_records.h"

class NORVLUMO_API CKvCloudPointSet final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const override;

  // False for a number that the set lacks.
  bool GetPointAsFloats(std::int32_t number, std::array<float, 3>& point) const;
  // Over the body's clouds of points in turn, and no more than there are points. Each gives how many, and
  // norvlumo::kNotFound when the body has no such cloud. An entry is flagged when its flags are exactly 1.
  std::int32_t GetEntryCount() const;
  std::int32_t GetEntryFlags(std::vector<std::int16_t>& flags) const;
  std::int32_t GetEntryPointIndices(std::vector<std::int32_t>& numbers) const;
  std::int32_t GetFlaggedPointIndices(std::vector<std::int32_t>& numbers) const;
  bool HasMesh() const;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetLayer() const override;

private:
  bool GetLineValue(LineValue, bool, std::int32_t& value) const override { return value = 1, true; }
  std::int32_t VisitEntries(const auto& visit) const;
};

class NORVLUMO_API CKvCloudBody final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const override;
  // 0 without a visitor.
  std::int32_t Traverse() override;

  std::int32_t GetMemberCount() const;
  // One of the classes below; null for any other child.
  std::unique_ptr<CKvEntity> GetMember(std::int32_t index) const;
  std::unique_ptr<CKvCloudPointSet> GetPointSet() const;

  // Three coordinates a point. Gives the number of points.
  std::int32_t GetPoints(std::vector<double>& coordinates) const;
  std::int32_t GetPoint(std::int32_t number, Coordinates& point) const;  // CKV_VALUE_MISSING for none
  // Around the flagged entries of its clouds of points, and unchanged when none is flagged. Without such
  // clouds the box that the body stores.
  void GetBoundingBox(KvCloudBox& box) const;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;

private:
  bool GetLineValue(LineValue, bool, std::int32_t& value) const override { return value = 1, true; }
};

class NORVLUMO_API CKvCloudMesh final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const override;

  std::int32_t GetPointCount() const;
  std::int32_t GetTriangleCount() const;
  std::int32_t GetPointIndices(std::vector<std::int32_t>& numbers) const;
  // Numbers in the point set; 0, 0, 0 for a triangle that is not there or has a corner outside the mesh.
  std::array<std::int32_t, 3> GetTriangle(std::int32_t index) const;
  bool GetPoint(std::int32_t number, std::array<float, 3>& point) const;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const override;
  bool GetTransparency(std::int32_t& transparency) const override;
  std::int32_t GetLayer() const override;

private:
  bool GetLineValue(LineValue, bool, std::int32_t& value) const override { return value = 1, true; }
};

// What clouds of points, scans and grids have: entries, counted from 0.
class NORVLUMO_API CKvCloudEntries : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const final;

  std::int32_t GetIndexCount(std::int32_t& count) const;
  std::int32_t GetPointIndex(std::int32_t entry, std::int32_t& number) const;
  std::int32_t GetPoint(std::int32_t entry, Coordinates& point) const;
  std::int32_t GetBoundingBox(KvCloudBox& box) const;
  std::int32_t GetPointFlag0(std::int32_t entry, bool& flag) const {
    return GetFlag(entry, Entry::kFirst, flag);
  }
  std::int32_t GetPointFlag1(std::int32_t entry, bool& flag) const {
    return GetFlag(entry, Entry::kSecond, flag);
  }
  std::int32_t GetPointFlag4(std::int32_t entry, bool& flag) const {
    return GetFlag(entry, Entry::kFifth, flag);
  }
  std::int32_t HasPointColor(std::int32_t entry, bool& flag) const {
    return GetFlag(entry, Entry::kColor, flag);
  }
  std::int32_t GetPointColor(std::int32_t entry, std::array<std::uint8_t, 4>& color) const;
  std::int32_t GetPointSymbol(std::int32_t entry, std::uint8_t& symbol) const;  // 1 to 9, or 0
  std::int32_t GetPointName(std::int32_t entry, std::optional<std::string>& name) const;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const final { return GetVisuColor(color, isSet); }
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const final;

protected:
  const norvlumo::CloudEntriesData* Data() const;
  std::int32_t IsHeadByteSet(std::size_t place, bool& isSet) const;

private:
  using Entry = norvlumo::CloudEntry;
  std::int32_t Check(std::int32_t entry) const;
  std::int32_t GetFlag(std::int32_t entry, unsigned bit, bool& flag) const;
  const norvlumo::CloudEntryExtras* FindExtras(std::int32_t entry) const;
};

class NORVLUMO_API CKvCloudOfPoints final : public CKvCloudEntries {
public:
  using CKvCloudEntries::CKvCloudEntries;
};

class NORVLUMO_API CKvCloudScan final : public CKvCloudEntries {
public:
  using CKvCloudEntries::CKvCloudEntries;
  std::int32_t HasFrame(bool& hasFrame) const { return IsHeadByteSet(3, hasFrame); }
  std::int32_t GetFrame(std::array<Coordinates, 3>& frame) const;  // unchanged without one
  std::int32_t IsHeaderFlag0Set(bool& isSet) const { return IsHeadByteSet(0, isSet); }
  std::int32_t IsHeaderFlag2Set(bool& isSet) const { return IsHeadByteSet(2, isSet); }
};

class NORVLUMO_API CKvCloudGrid final : public CKvCloudEntries {
public:
  using CKvCloudEntries::CKvCloudEntries;
  std::int32_t HasFrame(bool& hasFrame) const { return IsHeadByteSet(1, hasFrame); }
  std::int32_t GetFrame(std::array<Coordinates, 4>& frame) const;  // 0 without one
  std::int32_t GetGridSize(std::int32_t& columns, std::int32_t& rows) const;
};

// Its members are scans and sets of scans, or grids and sets of grids.
class NORVLUMO_API CKvCloudSet : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const final;
  // 0 without a visitor.
  std::int32_t Traverse() final;

  std::int32_t GetMemberCount(std::int32_t& count) const;
  // Null also for a set that is one of its own owners.
  std::unique_ptr<CKvEntity> GetMember(std::int32_t index) const;
  std::int32_t GetBoundingBox(KvCloudBox& box) const;
};

class NORVLUMO_API CKvCloudSetOfScans final : public CKvCloudSet {
public:
  using CKvCloudSet::CKvCloudSet;
};

class NORVLUMO_API CKvCloudSetOfGrids final : public CKvCloudSet {
public:
  using CKvCloudSet::CKvCloudSet;
};
