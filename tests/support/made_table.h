// An entity table made by hand, which is also the document of its entities.
//
//   MadeTable table(kR22);
//   const auto line = table.Add(100, table.Bytes().Reals({0, 0, 0, 1, 0, 0, 1, 0, 5}));
//   ASSERT_TRUE(table.Decode());
#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/brep/entity_table.h"

namespace norvlumo::testing {

// The bytes of a record, with numbers in the forms of a release.
class Payload {
public:
  // Release and byte order are fixed here for the whole record, so a payload should come from
  // MadeTable::Bytes, which passes on those of its table.
  Payload(Release release, ByteOrder order) : release_(release), bytes_(order) {}

  Payload& Bytes(const std::vector<std::uint8_t>& bytes) { return bytes_.Raw(bytes), *this; }
  Payload& Reals(const std::vector<double>& values) { return Plain(values); }
  // first, first + 1 and so on.
  Payload& Run(double first, int count) {
    for (int i = 0; i < count; ++i) bytes_.F64(first + i);
    return *this;
  }
  // Writes numbers in their full width whatever the release, unlike Ints and Shorts, whose form
  // depends on it.
  template <typename T>
  Payload& Plain(const std::vector<T>& values) {
    for (const T value : values) bytes_.Number(value);
    return *this;
  }
  Payload& Ints(const std::vector<std::int32_t>& values) { return Numbers(values, 16); }
  Payload& Shorts(const std::vector<std::int16_t>& values) { return Numbers(values, 8); }
  // Masked, in its longest form.
  Payload& Count(std::uint32_t count) {
    // The four bytes of the count follow low byte first, also in a big-endian payload, since they
    // are shifted out by hand. Count(3) gives 78 03 00 00 00.
    bytes_.U8(0x78);
    for (int shift = 0; shift < 32; shift += 8) bytes_.U8(static_cast<std::uint8_t>(count >> shift));
    return *this;
  }
  // A knot head. Without multiplicities they are implied, which needs V5R21.
  Payload& Knots(std::int32_t degree, const std::vector<double>& breakpoints,
                 const std::vector<std::int32_t>& multiplicities, std::int32_t offset = 0) {
    const bool isImplied = multiplicities.empty();
    Ints({degree});
    if (release_ < kR21) Ints({7, 7});
    Ints({static_cast<std::int32_t>(breakpoints.size())});
    // From V5R21 on a byte of flags says which parts follow: 4 for an offset left out, 8 for
    // implied multiplicities from V5R23 on. In V5R23 a head with neither offset nor multiplicities
    // gets 12.
    if (release_ >= kR21)
      bytes_.U8(static_cast<std::uint8_t>((offset == 0 ? 4 : 0) | (release_ >= kR23 && isImplied ? 8 : 0)));
    if (release_ < kR21 || offset != 0) Ints({offset});
    Reals(breakpoints);
    // V5R21 and V5R22 tell implied multiplicities in a byte of their own, after the breakpoints.
    // An empty list then adds nothing in the last step.
    if (release_ == kR21 || release_ == kR22) bytes_.U8(isImplied);
    return Ints(multiplicities);
  }
  Payload& LawOfKind(std::int16_t kind) { return (release_ >= kR21 ? Bytes({0}) : *this).Shorts({kind}); }

  std::span<const std::uint8_t> Stored() const { return bytes_.Bytes(); }

private:
  template <typename T>
  Payload& Numbers(const std::vector<T>& values, std::uint8_t longForm) {
    for (const T value : values) {
      // Releases before V5R22 store the plain number, except V5R20, which packs it as V5R22 and
      // later do.
      if (release_ != kR20 && release_ < kR22) {
        bytes_.Number(value);
      } else if (value >= 0 && value < 64) {
        // A small number shares one byte with its mark in the two low bits: 5 becomes 5 * 4 + 1 =
        // 21. The limit of 64 keeps it in the byte, as 63 gives 253.
        bytes_.U8(static_cast<std::uint8_t>(value << 2 | 1));
      } else {
        // Negative numbers and those from 64 on take a leading byte, 16 for Ints and 8 for Shorts,
        // and then the full number.
        bytes_.U8(longForm).Number(value);
      }
    }
    return *this;
  }

  Release release_;
  ByteBuffer bytes_;
};

// Add appends entities, their children and their bytes to one record, and Decode then works on
// that record as a whole. Add what a test needs first, then decode, then read with Get.
class MadeTable : public EntityContext {
public:
  static constexpr double kExtent = 1e6;

  explicit MadeTable(Release release, ByteOrder order = ByteOrder::kLittle, std::uint16_t flags = 2) {
    record.release = release;
    record.order = order;
    record.formatFlags = flags;
    record.modelExtent = kExtent;
  }

  const V5ContainerStruct& GetRecord() const override { return record; }
  Payload Bytes() const { return {record.release, record.order}; }
  // The index that the next Add will give. Nested calls take theirs first: in Add(512, ...,
  // {plane, Add(521, ...)}) the inner entity has the lower index.
  std::int32_t Next() const { return record.firstAppended; }

  // Gives the entity index; the tag is 100 more. Children may be added later.
  std::int32_t Add(std::int32_t type, const Payload& payload,
                   const std::vector<std::int32_t>& children = {}) {
    EntityRecord& entity = record.entities.emplace_back();
    entity.type = type;
    entity.tag = static_cast<std::uint32_t>(100 + Next());
    entity.resolved = true;
    // A deque leaves its elements in place when it grows at the end, so the bytes of earlier
    // entities keep their address while more are added.
    entity.raw = payloads_.emplace_back(payload.Stored().begin(), payload.Stored().end());
    // The children are a range in one list that the entities share, as first place and count. It
    // has to be taken before the insertion below: with 5 children stored, two more give {5, 2}.
    entity.children = {static_cast<std::uint32_t>(record.children.size()),
                       static_cast<std::uint32_t>(children.size())};
    record.children.insert(record.children.end(), children.begin(), children.end());
    return record.firstAppended++;
  }
  // False for a record that is cut.
  bool Decode() {
    try {
      // The headers have to be resolved before the records are decoded. Exceptions other than
      // CKvException pass through to the test.
      ResolveEntityHeaders(record);
      DecodeAllEntityRecords(record);
      return true;
    } catch (const CKvException&) {
      return false;
    }
  }
  template <typename Data>
  const Data* Get(std::int32_t entity) const {
    return GetEntityData<Data>(entity, record);
  }

  // Cells, in the forms of releases before V5R21.
  std::int32_t AddPlane() { return Add(200, Bytes().Reals({0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 1, -9, 9, -9, 9})); }
  // A triangle in the plane xy, from x to x + 1. The ends of its edges are stored on lines in space, which
  // links tie to the lines of the loop.
  std::int32_t AddTriangle(std::int32_t plane, double x, bool isLoopReversed = false) {
    const double corners[][2] = {{x, 0}, {x + 1, 0}, {x, 1}};
    // The three vertices take consecutive indexes from here, so edge i can name its ends as
    // firstVertex + i and firstVertex + (i + 1) % 3; the last edge returns to the first vertex.
    const std::int32_t firstVertex = Next();
    for (int i = 0; i < 3; ++i) Add(510, Bytes().Bytes({0}));
    std::vector<std::int32_t> uses;
    for (int i = 0; i < 3; ++i) {
      const auto [u, v] = corners[i];
      const double du = corners[(i + 1) % 3][0] - u;
      const double dv = corners[(i + 1) % 3][1] - v;
      const auto line = Add(100, Bytes().Reals({u, v, 0, du, dv, 0, 1, 0, 1}));
      // The direction is half the side, so the side ends at parameter 2 here and at 1 on the line
      // in space. The link below therefore pairs 0 to 1 with 0 to 2.
      const auto onPlane =
          Add(150, Bytes().Plain<std::int16_t>({0}).Reals({u, v, du / 2, dv / 2, -1, 3}), {plane});
      const auto link = Add(191, Bytes().Count(1).Shorts({2}).Reals({0, 1, 0, 0, 2, 0, 1, 0.002}).Ints({0}),
                            {line, onPlane});
      const auto start = Add(11, Bytes().Reals({0}).Ints({1}), {link});
      const auto end = Add(11, Bytes().Reals({1}).Ints({1}), {link});
      const auto edge = Add(511, Bytes(), {link, firstVertex + i, firstVertex + (i + 1) % 3, start, end});
      // Pairs put in front turn the order of the edges round, to 2, 1, 0, while the line on the
      // plane still comes before its edge within a pair.
      uses.insert(isLoopReversed ? uses.begin() : uses.end(), {onPlane, edge});
    }
    const std::int16_t sign = isLoopReversed ? -1 : 1;
    Payload loop = Bytes().Count(3).Shorts({sign, 1, -1});
    for (int i = 0; i < 3; ++i) loop.Plain<std::int16_t>({1, 1, sign});
    return Add(512, Bytes().Shorts({1}), {plane, Add(521, loop, uses)});
  }
  // Every second face is reversed.
  std::int32_t AddSkin(const std::vector<std::int32_t>& faces) {
    Payload skin = Bytes().Count(static_cast<std::uint32_t>(faces.size())).Shorts({1});
    for (std::size_t i = 0; i < faces.size(); ++i)
      skin.Plain<std::int16_t>({static_cast<std::int16_t>(i % 2 == 0 ? 1 : -1)});
    return Add(520, skin.Shorts({0}), faces);
  }
  std::int32_t AddSolid(std::int32_t skin) {
    return Add(525, Bytes().Ints({0}).Shorts({0}), {Add(513, Bytes(), {skin})});
  }
  std::int32_t AddBody(const std::vector<std::int32_t>& cells) {
    // The body is listed in the record's bodies besides being an entity, and its index is returned
    // from that list.
    return record.bodies.emplace_back(Add(500, Bytes().Ints({0}).Bytes({0}), cells));
  }

  V5ContainerStruct record;

private:
  std::deque<std::vector<std::uint8_t>> payloads_;
};

}  // namespace norvlumo::testing
