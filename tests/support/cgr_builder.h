// CGR data made by hand, independently of the library's writer.
#pragma once

#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "tests/support/v5_file_builder.h"

namespace norvlumo::testing {

// Nodes from V5R14 on.
struct SceneBytes : ByteBuffer {
  using ByteBuffer::ByteBuffer;

  // ZerosUpTo takes the size to reach, not a number of bytes. The comma returns this type, since
  // the inherited methods return the base, which has no Compact or Header.
  SceneBytes& Zeros(std::size_t count) { return ZerosUpTo(Size() + count), *this; }
  // 254 is the single byte FE; 255 is FF followed by four bytes with the number.
  SceneBytes& Compact(std::uint32_t n) {
    return n < 255 ? U8(static_cast<std::uint8_t>(n)) : U8(255).U32(n), *this;
  }
  SceneBytes& Floats(std::initializer_list<float> values) {
    for (const float value : values) F32(value);
    return *this;
  }
  SceneBytes& Header(std::uint32_t color, std::uint16_t layer = 1023) {
    U32(0).U32(color);
    Zeros(26).U16(layer).U16(0);
    return *this;
  }
  // Defines the next node, or refers to one.
  SceneBytes& Id(std::uint32_t id) { return U8(1), Compact(id); }
  // With a colour unless that is 0, and moved along x.
  SceneBytes& Collection(std::uint32_t children, std::uint32_t color = 0, float x = 0,
                         std::uint16_t layer = 1023) {
    U8(0).U8(98);
    // 0 takes one byte and 0x1004, being above 254, takes five, so a coloured node is four bytes
    // longer.
    Compact(color == 0 ? 0 : 0x1004).Header(color, layer).U8(1);
    // x is the 13th of the 16 numbers. Only the number of children is written; the children are
    // for the caller to append.
    return Floats({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, 0, 0, 1}).Compact(children);
  }
  // Vertex i is (i, 0, 1); the indices count up from the first, and start again after the last vertex.
  SceneBytes& Body(std::uint32_t vertices = 3, std::uint32_t triangles = 1, std::uint32_t faces = 1,
                   std::uint32_t first = 0) {
    U8(0).U8(149).U8(255).U32(0).U8(0);
    Header(255).U8(1);
    Compact(vertices).Compact(vertices).Zeros(3).U8(1);
    for (std::uint32_t i = 0; i < vertices; ++i) Floats({static_cast<float>(i), 0, 1});
    // Half a byte for each vertex, rounded up: 3 vertices give the count 6, 12 zeros and 2 bytes
    // of 0x54.
    Compact(2 * vertices).Zeros(4 * vertices).Raw(testing::Bytes((vertices + 1) / 2, 0x54));
    Zeros(5).U8(1).U8(2).U8(9);
    Compact(faces);
    for (std::uint32_t face = 0; face < faces; ++face) {
      U8(0).U8(0x41);
      Compact(triangles).Compact(3 * triangles);
      for (std::uint32_t i = 0; i < 3 * triangles; ++i) {
        // An index takes one byte for up to 255 vertices, two for up to 65535 and three beyond,
        // high byte first whatever the buffer's order. With 4 vertices and 2 triangles the indices
        // are 0 1 2 3 0 1.
        for (int shift = vertices > 0xFFFF ? 16 : vertices > 0xFF ? 8 : 0; shift >= 0; shift -= 8) {
          U8(static_cast<std::uint8_t>((first + i % vertices) >> shift));
        }
      }
    }
    for (std::uint32_t face = 0; face < faces; ++face) U32(0).U32(0x11223380);
    return Compact(0);
  }
};

// A file of V5R19 with the scene graph and further containers, each with a main stream.
inline Bytes CgrFile(const SceneBytes& scene, std::vector<std::pair<std::string, Bytes>> containers = {},
                     std::size_t segments = 1) {
  const auto record = [](const std::vector<std::pair<std::uint32_t, std::string>>& names) {
    // The first four bytes of the list are overwritten with the size of the whole list, themselves
    // included.
    Bytes list = V5FileBuilder::NameList(names);
    StoreNumber(list.data(), static_cast<std::uint32_t>(list.size()), ByteOrder::kBig);
    return list;
  };
  containers.emplace_back("SceneGraph", Bytes(scene.Bytes().begin(), scene.Bytes().end()));
  containers.emplace_back(
      "Describe", ByteBuffer(scene.Order()).U8(scene.Order() == ByteOrder::kLittle).U32(51900).U32(0).Take());
  std::vector<V5FileBuilder::Stream> streams(1);
  std::vector<std::pair<std::uint32_t, std::string>> names;
  for (auto& [name, bytes] : containers) {
    // A stream's number is its position plus 2: MAIN is 2, the first container 3 and its inner
    // stream 4. MAIN's names are complete only after this loop, so its place is held until then.
    const auto number = static_cast<std::uint32_t>(streams.size() + 2);
    const std::string inner = name == "Describe" ? name : "MainDataStream";
    names.emplace_back(number, name);
    streams.push_back({name, record({{number + 1, inner}})});
    streams.push_back({inner, std::move(bytes), segments, segments > 1});
  }
  streams[0] = {"MAIN", record(names)};
  return V5FileBuilder::Compose(streams);
}

struct OpenedCgr {
  explicit OpenedCgr(Bytes file, Release release = kR19) {
    record.options.loadCgrAnnotations = 1;
    cgr = CKvCgr::CreateFromFile(std::move(file), release, 1, owner);
  }
  CKvCgr* operator->() const { return cgr.get(); }

  V5ContainerStruct record;
  // Built from record, which therefore has to be declared above it; cgr comes last and is
  // destroyed first.
  CgrOwner owner{record};
  std::unique_ptr<CKvCgr> cgr;
};

}  // namespace norvlumo::testing
