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
  unsigned dofs;  // a bit for each angle; an elbow or a knee bends and twists, but does not spread
  KvRgb color;
};
// clang-format off
constexpr Segment kSegments[kSegmentCount] = {
    {-1, 0, kTrousers},   { 0, 0, kShirt},      { 0, 0, kBone},       { 0, 0, kBone},       // 0
    { 1, 7, kShirt},      { 4, 7, kShirt},      { 5, 7, kShirt},      { 6, 7, kShirt},      // 4
    { 7, 7, kShirt},      { 8, 7, kShirt},      { 9, 7, kShirt},      {10, 7, kShirt},      // 8
    {11, 7, kShirt},      {12, 7, kShirt},      {13, 7, kShirt},      {14, 7, kShirt},      // 12
    {15, 7, kShirt},      {16, 7, kShirt},      {17, 7, kShirt},      {18, 7, kShirt},      // 16
    {19, 7, kShirt},      {17, 0, kBone},       {21, 0, kBone},       {21, 0, kBone},       // 20
    {20, 7, kSkin},       {24, 0, kSkin},       {25, 0, kSkin},       {25, 0, kBone},       // 24
    {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       // 28
    {25, 0, kSkin},       {25, 0, kSkin},       {25, 0, kSkin},       { 2, 7, kTrousers},   // 32
    {35, 5, kTrousers},   {36, 3, kShoes},      {37, 0, kShoes},      {37, 0, kShoes},      // 36
    {37, 0, kShoes},      {40, 1, kShoes},      {22, 3, kShirt},      {42, 0, kBone},       // 40
    {43, 7, kShirt},      {44, 5, kShirt},      {45, 3, kSkin},       {46, 0, kSkin},       // 44
    {47, 3, kSkin},       {48, 1, kSkin},       {49, 1, kSkin},       {46, 0, kSkin},       // 48
    {51, 3, kSkin},       {52, 1, kSkin},       {53, 1, kSkin},       {46, 0, kSkin},       // 52
    {55, 3, kSkin},       {56, 1, kSkin},       {57, 1, kSkin},       {46, 0, kSkin},       // 56
    {59, 3, kSkin},       {60, 1, kSkin},       {61, 1, kSkin},       {46, 0, kSkin},       // 60
    {63, 3, kSkin},       {64, 1, kSkin},       {65, 1, kSkin},       { 3, 7, kTrousers},   // 64
    {67, 5, kTrousers},   {68, 3, kShoes},      {69, 0, kShoes},      {69, 0, kShoes},      // 68
    {69, 0, kShoes},      {72, 1, kShoes},      {23, 3, kShirt},      {74, 0, kBone},       // 72
    {75, 7, kShirt},      {76, 5, kShirt},      {77, 3, kSkin},       {78, 0, kSkin},       // 76
    {79, 3, kSkin},       {80, 1, kSkin},       {81, 1, kSkin},       {78, 0, kSkin},       // 80
    {83, 3, kSkin},       {84, 1, kSkin},       {85, 1, kSkin},       {78, 0, kSkin},       // 84
    {87, 3, kSkin},       {88, 1, kSkin},       {89, 1, kSkin},       {78, 0, kSkin},       // 88
    {91, 3, kSkin},       {92, 1, kSkin},       {93, 1, kSkin},       {78, 0, kSkin},       // 92
    {95, 3, kSkin},       {96, 1, kSkin},       {97, 1, kSkin},                             // 96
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

std::vector<std::int32_t> DofsOf(std::int32_t segment) {
  std::vector<std::int32_t> dofs;
  for (std::int32_t dof = 0; dof < 3; ++dof) {
    if (IsSegment(segment) && (kSegments[segment].dofs >> dof & 1U) != 0) dofs.push_back(dof);
  }
  return dofs;
}

std::optional<KvRgb> GetDefaultColor(std::int32_t segment) {
  return IsSegment(segment) ? std::optional(kSegments[segment].color) : std::nullopt;
}

}  // namespace norvlumo::skeleton
