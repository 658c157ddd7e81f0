#include "norvlumo/reader/product/manikin/skeleton.h"

namespace norvlumo::skeleton {
namespace {

constexpr KvRgb kTrousers{0, 115, 170};
constexpr KvRgb kShirt{131, 170, 214};
constexpr KvRgb kBone{204, 202, 210};
constexpr KvRgb kSkin{255, 211, 168};
constexpr KvRgb kShoes{95, 95, 95};

struct Segment {
  std::int32_t parent;
  std::int32_t dofCount;
  KvRgb color;
};
// clang-format off
constexpr Segment kSegments[kSegmentCount] = {
    {-1, 0, kTrousers},   { 0, 0, kShirt},      { 0, 0, kBone},       { 0, 0, kBone},       // 0
    { 1, 3, kShirt},      { 4, 3, kShirt},      { 5, 3, kShirt},      { 6, 3, kShirt},      // 4
    { 7, 3, kShirt},      { 8, 3, kShirt},      { 9, 3, kShirt},      {10, 3, kShirt},      // 8
    {11, 3, kShirt},      {12, 3, kShirt},      {13, 3, kShirt},      {14, 3, kShirt},      // 12
    {15, 3, kShirt},      {16, 3, kShirt},      {17, 3, kShirt},      {18, 3, kShirt},      // 16
    {19, 3, kShirt},      {17, 0, kBone},       {21, 0, kBone},       {21, 0, kBone},       // 20
    {20, 3, kSkin},       {24, 0, kSkin},       {25, 0, kSkin},       {25, 0, kBone},       // 24
    {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       // 28
    {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       { 2, 3, kTrousers},   // 32
    {35, 2, kTrousers},   {36, 2, kShoes},      {37, 0, kShoes},      {37, 0, kShoes},      // 36
    {37, 0, kShoes},      {40, 1, kShoes},      {22, 2, kShirt},      {42, 0, kBone},       // 40
    {43, 3, kShirt},      {44, 2, kShirt},      {45, 2, kSkin},       {46, 0, kSkin},       // 44
    {47, 2, kSkin},       {48, 1, kSkin},       {49, 1, kSkin},       {46, 0, kSkin},       // 48
    {51, 2, kSkin},       {52, 1, kSkin},       {53, 1, kSkin},       {46, 0, kSkin},       // 52
    {55, 2, kSkin},       {56, 1, kSkin},       {57, 1, kSkin},       {46, 0, kSkin},       // 56
    {59, 2, kSkin},       {60, 1, kSkin},       {61, 1, kSkin},       {46, 0, kSkin},       // 60
    {63, 2, kSkin},       {64, 1, kSkin},       {65, 1, kSkin},       { 3, 3, kTrousers},   // 64
    {67, 2, kTrousers},   {68, 2, kShoes},      {69, 0, kShoes},      {69, 0, kShoes},      // 68
    {69, 0, kShoes},      {72, 1, kShoes},      {23, 2, kShirt},      {74, 0, kBone},       // 72
    {75, 3, kShirt},      {76, 2, kShirt},      {77, 2, kSkin},       {78, 0, kSkin},       // 76
    {79, 2, kSkin},       {80, 1, kSkin},       {81, 1, kSkin},       {78, 0, kSkin},       // 80
    {83, 2, kSkin},       {84, 1, kSkin},       {85, 1, kSkin},       {78, 0, kSkin},       // 84
    {87, 2, kSkin},       {88, 1, kSkin},       {89, 1, kSkin},       {78, 0, kSkin},       // 88
    {91, 2, kSkin},       {92, 1, kSkin},       {93, 1, kSkin},       {78, 0, kSkin},       // 92
    {95, 2, kSkin},       {96, 1, kSkin},       {97, 1, kSkin},                             // 96
};
// clang-format on

bool IsSegment(std::int32_t number) { return number >= 0 && number < kSegmentCount; }

}  // namespace

std::vector<std::int32_t> ChildrenOf(std::int32_t segment) {
  std::vector<std::int32_t> children;
  for (std::int32_t child = 1; child < kSegmentCount; ++child) {
    if (kSegments[child].parent == segment) children.push_back(child);
  }
  return children;
}

std::int32_t GetDofCount(std::int32_t segment) {
  return IsSegment(segment) ? kSegments[segment].dofCount : 0;
}

std::optional<KvRgb> GetDefaultColor(std::int32_t segment) {
  return IsSegment(segment) ? std::optional(kSegments[segment].color) : std::nullopt;
}

}  // namespace norvlumo::skeleton
