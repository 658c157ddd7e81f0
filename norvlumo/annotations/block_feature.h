// A feature of the tolerancing while it is built: a set, a view, an annotation, a user surface. It has no
// attributes but blocks of data, and each block can refer to features and hold others:
//
//   BlockFeature view(release, number, "Projected View.1", "CATTPSView");
//   view.Block("TTRSViewBloc", "CATTPSTTRSViewData", "8281D500828281", "8181818281818110D500828281");
//   view.Lists(kNoFeature);
//   view.SetOwner(set);
//   stream.Append(view.Finish());
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

// Lists of features: their count, then each one's number.
std::string FeatureList(std::span<const int> features);
inline std::string FeatureList(std::initializer_list<int> features) {
  return FeatureList(std::span(features.begin(), features.size()));
}
inline constexpr std::string_view kEmptyList = "81";
inline constexpr std::string_view kNoFeature = "82FE";  // one place, which is free

// The level of V5 that features name as their release: 51803 is the third service pack of V5R18. Some kinds
// name another one of that release.
inline constexpr int kServicePackOfR18 = 3;
constexpr int AnnotationLevel(Release release, int servicePackOfR18 = kServicePackOfR18) {
  constexpr ByRelease<int> kServicePacks{{kR10, 0}, {kR14, 1}, {kR15, 0}, {kR17, 4}, {kR18, 0}};
  const int servicePack = release == kR18 ? servicePackOfR18 : kServicePacks[release];
  return 50000 + 100 * Number(release < kR11 ? kR11 : release) + servicePack;
}

class BlockFeature {
public:
  BlockFeature(Release release, int objectNumber, std::string name, std::string_view className);

  const int number;

  // Adds a block with its content below V5R17, and from there on. Name and type are constants.
  SpecValueRecord& Block(std::string_view name, std::string_view type, std::string_view older,
                         std::string_view newer);
  // One that has no data but what it refers to or holds.
  void ListBlock(std::string_view name, std::string_view type, std::string_view declaration = {});
  // One with a text, which may be null.
  void TextBlock(const char* text, std::string_view declaration = {});
  void IntegerBlock(std::string_view name, std::string_view type, int value);
  void ReleaseBlock(int level, std::string_view type = "CATTPSCATIAReleaseData") {
    IntegerBlock("CATIARelease", type, level);
  }
  void StatusBlock() {
    Block("StatusBloc", "CATTPSStatusData", "8282D500838183", "8282818181818102D500838183");
  }
  // What the last block refers to, and what it holds. An empty text is no list.
  void Lists(std::string_view referred, std::string_view held = {});
  // The features of these lists from which this one is made: it is newer.
  void Inputs(std::span<const int> features);
  void Inputs(std::initializer_list<int> features) { Inputs(std::span(features.begin(), features.size())); }

  // 0 for none.
  void SetOwner(int owner);
  void AddProperty(std::string_view name, std::string_view value) { entry_.AddValue(name, value); }

  bool HasOlderForm() const { return release_ < kR17; }
  SpecEntry Finish();

private:
  Release release_;
  SpecEntry entry_;
};

}  // namespace norvlumo
