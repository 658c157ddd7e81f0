// A section is a plane, a result, and the result's interferences. The list of the components that the plane
// cuts stands in a container of its own.
#include <algorithm>
#include <span>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/product/view_record.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo::sections {
namespace {

constexpr CatalogObject kPlane{"CATIProdSection", catalogs::kSections, 13};
constexpr CatalogObject kList{"List", catalogs::kSections, 2};
constexpr CatalogObject kResult{"SECTION_RESULT", catalogs::kSections, 14};
constexpr CatalogObject kInterference{"INTERFERENCE", catalogs::kSections, 10};
constexpr Release kFirstWithManager = kR14;
constexpr std::uint8_t kNumbered = 5;
constexpr int kFreezeOnce = 1, kFrozen = 2;

std::string Reals(std::initializer_list<double> values) {
  std::string hex;
  for (const double value : values) hex += EncodeReal(value);
  return hex;
}

// An object of a stream's first type, which belongs to no other.
void BeginFirstData(ViewRecord& record) {
  if (record.number == 1) {
    record.Data(kFirstOlderData, "10FE");
  } else {
    record.Data(16, "FE");
  }
}

std::string ColorBytes(const KvWColor& color, std::string_view before = {}) {
  std::string hex;
  for (const int value : {color.r, color.g, color.b})
    AppendHexNumber(hex.append(before), static_cast<std::uint8_t>(value));
  return hex;
}

class Writer {
public:
  Writer(CCatV5Product& product, const KvWSectionPlane& plane)
      : product_(product),
        stream_(product.specStreams.sections),
        plane_(plane),
        window_(plane.resultsWindow != nullptr ? *plane.resultsWindow : KvWResultsWindow()),
        interferences_(HostItems(plane.interferences, plane.interferenceCount)),
        number_(static_cast<std::uint32_t>(++product.sectionCount)),
        first_(static_cast<int>(stream_.NextObjectNumber())) {}

  // Gives the number of the list.
  int WriteList() {
    constexpr int kWholeProduct[] = {0};
    std::span<const int> components = HostItems(plane_.componentIds, plane_.componentCount);
    if (components.empty()) components = kWholeProduct;
    std::string members = EncodeInteger(static_cast<std::int32_t>(components.size())) + "81";
    for (const int component : components) members += "81" + LinkTo(component);

    ViewRecord record(product_.specStreams.sectionLists, "Group - last level", kNumbered);
    record.entry.object.rootMark = number_;
    record.SetType(kList, product_.links);
    record.Attributes({{"explicit_in", {3, "E418"}, members + "FE"},
                       {"explicit_mode", {341, "C41C"}, "82FE"},
                       {"all_type", {1, "C01C"}, "85FE"}});
    BeginFirstData(record);
    record.Append();
    return record.number;
  }

  void WriteSectionPlane(int list) {
    ViewRecord record(stream_, HasText(plane_.name) ? plane_.name : "Section." + std::to_string(number_), 4);
    record.SetType(kPlane, product_.links);
    record.Attributes({
        {"SectionPlaneHeight", {6038, "C007"}, EncodeReal(plane_.height) + "FE"},
        {"SectionPlaneWidth", {6039, "C007"}, EncodeReal(plane_.width) + "FE"},
        {"SectionPlaneThickness", {6040, "C007"}, EncodeReal(plane_.thickness) + "FE"},
        {"SectionPlanePos", {6091, "E007"}, "8D81" + Placement()},
        {"SectionPlaneModes",
         {6078, "E01C"},
         "858182" + EncodeInteger(plane_.cutMode) + EncodeInteger(plane_.freezeMode == kFreezeOnce) +
             EncodeInteger(static_cast<std::int32_t>(static_cast<std::uint32_t>(plane_.mode) + 1)) + "FE"},
        {"SectionPlaneList", {6037, "C417"}, "FEFE"},
        {"SectionResult", {6074, "C017"}, "FEFE"},
        {"PlaneModeVisu", {6095, "C01C"}, "81FE"},
    });
    BeginFirstData(record);
    record.LinkOut("SectionPlaneList",
                   product_.identity.LinkTo(product_containers::kSectionLists, list) + "81");
    record.Link("SectionResult", first_ + 1);
    record.entry.AddValue("VPGlobal", "8EE9842B00");
    record.Append();
  }

  void WriteSectionResult() {
    ViewRecord record(stream_, kResult.name, kNumbered);
    record.entry.object.rootMark = number_;
    record.SetType(kResult, product_.links);
    record.Attributes(
        {{"SectionResultModes",
          {6077, "E01C"},
          "848182" + EncodeInteger(window_.gridMode) + EncodeInteger(plane_.hasResultsWindow) + "FE"}});
    if (!interferences_.empty()) record.Attributes({{"SectionResultList", {7435, "E417"}, "FEFE"}});
    record.Attributes({
        {"Father", {6070, "C417"}, "FEFE"},
        {"SectionResultFatherPos", {6075, "E407"}, "8D81" + Placement()},
        {"ResultVisuMode",
         {6093, "C01C"},
         EncodeInteger((window_.clashDetection ? 10 : 0) + window_.visualisation) + "FE"},
    });
    if (window_.gridMode) {
      const KvWGridDetails grid = window_.gridDetails != nullptr ? *window_.gridDetails : KvWGridDetails();
      const std::string values = Reals(
          {double(grid.mode), double(grid.style), double(grid.automaticFiltering), grid.height, grid.width});
      record.Attributes({{"GridValues", {56311, "E007"}, "8681" + values + "FE"}});
    }
    if (plane_.freezeMode == kFrozen) record.Attributes({{"FreezeMode", {51023, "C01C"}, "82FE"}});

    record.Data(32, Context());
    if (!interferences_.empty()) {
      record.Link("SectionResultList",
                  ObjectsBehind(record.number, static_cast<std::ptrdiff_t>(interferences_.size())));
    }
    record.Link("Father", first_);
    record.entry.AddValue(
        "VPMesh", "8EEB8401" + ColorBytes(IsColor(plane_.color) ? plane_.color : KvWColor{255, 255, 0}));
    record.entry.AddValue("VPGlobal", EncodeViewVisibility(plane_.visibility, plane_.layer));
    if (IsColor(plane_.secondColor))
      record.entry.AddValue("VPLine", "8EEC8403" + ColorBytes(plane_.secondColor) + "14");
    record.Append();
  }

  void WriteInterferences() {
    for (const KvWInterference& interference : interferences_) WriteInterference(interference);
  }

private:
  void WriteInterference(const KvWInterference& interference) {
    ViewRecord record(stream_, kInterference.name, kNumbered);
    record.entry.object.rootMark = static_cast<std::uint32_t>(record.number);
    record.SetType(kInterference, product_.links);
    const std::size_t reals = 3 * HostItems(interference.pointCoordinates, interference.pointCount).size();
    std::string coordinates =
        EncodeInteger(static_cast<std::int32_t>(reals + 5)) + "81" + Reals({-1, -1, double(reals)});
    for (std::size_t i = 0; i < reals; ++i) coordinates += EncodeReal(interference.pointCoordinates[i]);
    const auto segments = HostItems(interference.pointsOnEachSegment, interference.segmentCount);
    std::string counts = EncodeInteger(static_cast<std::int32_t>(segments.size() + 1)) + "81";
    for (const int points : segments)
      AppendHexNumber(counts.append("80"), 0U - static_cast<std::uint32_t>(points));

    const KvWColor color = IsColor(interference.color) ? interference.color : KvWColor{210, 210, 255};
    record.Attributes({
        {"Father", {5528, "C017"}, "FEFE"},
        {"InterfPathElem2", {5523, "E018"}, "828181" + LinkTo(interference.componentId) + "FE"},
        {"InterfSizePath", {7429, "E01C"}, "83818182FE"},
        {"InterfInfos",
         {7434, "E01C"},
         "8A81" + ColorBytes(color, "D1") + "8282828281" + (window_.visualisation ? "8E" : "8D") + "FE"},
        {"InterfCoord", {7434, "E007"}, coordinates + Reals({0, 0}) + "FE"},
        {"InterfNbPt", {7434, "E01C"}, counts + "81FE"},
        {"InterfVersion", {7426, "C01C"}, "D421FE"},
    });
    record.Data(48, Context());
    record.Link("Father", first_ + 1);
    record.Append();
  }

  std::string LinkTo(int component) const {
    return product_.identity.LinkTo(product_containers::kProduct, product_.GetInstanceNumber(component));
  }
  std::string Context() const { return LinkTo(0) + "81"; }

  std::string Placement() const {
    std::string hex;
    for (const KvWVector& row : {plane_.uDirection, plane_.vDirection, plane_.wDirection, plane_.origin}) {
      hex += Reals({row.x, row.y, row.z});
    }
    return hex + "FE";
  }

  CCatV5Product& product_;
  SpecStream& stream_;
  const KvWSectionPlane& plane_;
  const KvWResultsWindow window_;
  const std::span<const KvWInterference> interferences_;
  const std::uint32_t number_;
  const int first_;  // the object number of the plane
};

}  // namespace
}  // namespace norvlumo::sections

int CCatV5Product::CheckSectionComponents(const KvWSectionPlane& plane) const {
  using norvlumo::HostItems;
  const auto isKnown = [this](int id) { return HasComponent(id); };
  const bool areKnown = std::ranges::all_of(HostItems(plane.componentIds, plane.componentCount), isKnown) &&
                        std::ranges::all_of(HostItems(plane.interferences, plane.interferenceCount), isKnown,
                                            &KvWInterference::componentId);
  return areKnown ? 0 : codes::kNoSuchComponent;
}

void CProductSectionView::Create(const KvWSectionPlane& plane) {
  product_.sectionPlanes.push_back(plane);
  product_.content.sections = true;
}

void CProductSectionView::WriteRecords(const KvWSectionPlane& plane) {
  norvlumo::SpecStreams& streams = product_.specStreams;
  for (norvlumo::SpecStream* stream : {&streams.sections, &streams.sectionLists}) {
    if (!stream->entries.empty() || product_.release < norvlumo::sections::kFirstWithManager) continue;
    const auto listed = product_.links.List(*stream, {norvlumo::catalogs::kSections}, product_.release);
    stream->Append(norvlumo::cameras::CatalogManager(*stream, listed));
  }
  norvlumo::sections::Writer writer(product_, plane);
  writer.WriteSectionPlane(writer.WriteList());
  writer.WriteSectionResult();
  writer.WriteInterferences();
}
