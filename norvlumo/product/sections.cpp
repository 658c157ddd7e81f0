// A section is a plane, a result, and the result's interferences. The list of the components that the plane
// cuts stands in a container of its own.
#include <algorithm>
#include <initializer_list>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/api/codes.h"
#include "norvlumo/product/look.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo::sections {
namespace {

// Stores section planes with the product and turns each into records: a component list in the
// stream sectionLists, then the plane, its result and one object for each interference in the
// stream sections. CProductSectionView::WriteRecords gives both streams a catalog manager where
// the release has one, then makes a Writer for the plane and calls its methods in a fixed order.
// Links within the sections stream rest on that order: the plane takes the next free object
// number, the result the one after it, and the interferences those that follow.
constexpr CatalogObject kPlane{catalogs::kSections, "SECTIONPLANE"};
constexpr CatalogObject kGroup{catalogs::kSections, "List"};
constexpr CatalogObject kSectionResult{catalogs::kSections, "SECTION_RESULT"};
constexpr CatalogObject kInterference{catalogs::kSections, "INTERFERENCE"};
constexpr ByRelease<AttributeForm> kLinks{{kR10, kList | kLink}, {kR20, kList | kLink | kFlag40}},
    kInputLinks{{kR10, kList | kInput | kLink | kUnset},
                {kR11, kList | kInput | kLink},
                {kR20, kList | kInput | kLink | kFlag40}};
constexpr Release kFirstWithManager = kR14, kFirstWithFills = kR21;
// Values of freezeMode. The first only sets the third number of SectionPlaneModes, the second only
// adds FreezeMode to the result; other values do neither.
constexpr int kFreezeOnce = 1, kFrozen = 2;

std::string Integers(std::initializer_list<int> values) {
  return IntegersValue({values.begin(), values.size()});
}

KvWColor ColorOf(const KvWInterference& interference) {
  return IsColor(interference.color) ? interference.color : KvWColor{210, 210, 255};
}

class Writer {
public:
  // Construction raises the product's section count and reads the next object number, so the plane
  // must be the next object added to the sections stream. The plane is held by reference and has
  // to outlive the writer; a missing results window is replaced by a default one.
  Writer(CCatV5Product& product, const KvWSectionPlane& plane)
      : product_(product),
        release_(product.release),
        stream_(product.specStreams.sections),
        plane_(plane),
        window_(plane.resultsWindow != nullptr ? *plane.resultsWindow : KvWResultsWindow()),
        interferences_(HostItems(plane.interferences, plane.interferenceCount)),
        number_(++product.sectionCount),
        first_(static_cast<int>(stream_.NextObjectNumber())) {}

  // Gives the number of the list.
  int WriteList() {
    // A plane that names no components cuts component 0, the whole product, so the list is never
    // written empty.
    constexpr int kWholeProduct[] = {0};
    std::span<const int> components = HostItems(plane_.componentIds, plane_.componentCount);
    if (components.empty()) components = kWholeProduct;

    FeatureRecord record =
        Begin(product_.specStreams.sectionLists, "Group - last level", kGroup, kUnused, 20);
    record.Attributes({{"explicit_in", {3, kInputLinks[release_]}, LinksTo(components)},
                       {"explicit_mode", {341, kInput | kInteger}, IntegerValue(1)},
                       {"all_type", {1, kInteger}, IntegerValue(4)}});
    if (release_ >= kR14) record.Attributes({{"prdLinks_list", {0, kList | kComponent}}});
    SetNoOwner(record);
    return record.Append();
  }

  void WriteSectionPlane(int list) {
    // The number counts named sections too: an unnamed plane written when the count reaches 3 is
    // Section.3, even if the others have names.
    const std::string name = HasText(plane_.name) ? plane_.name : "Section." + std::to_string(number_);
    FeatureRecord record = Begin(stream_, name, kPlane, kUnused, 4);
    const int freezesOnce = plane_.freezeMode == kFreezeOnce ? 1 : 0;
    // The mode is written one higher than the host gives it, so 0 becomes 1. Adding in unsigned
    // keeps the largest int from overflowing; it wraps to the smallest.
    const int mode = static_cast<int>(static_cast<std::uint32_t>(plane_.mode) + 1);
    record.Attributes({
        {"SectionPlaneHeight", {365, kReal}, RealValue(plane_.height)},
        {"SectionPlaneWidth", {367, kReal}, RealValue(plane_.width)},
        {"SectionPlaneThickness", {201, kReal}, RealValue(plane_.thickness)},
        {"SectionPlanePos", {52, kList | kReal}, Placement()},
        {"SectionPlaneModes", {378, kList | kInteger}, Integers({1, plane_.cutMode, freezesOnce, mode})},
        {"SectionPlaneList", {210, kInput | kReference}},
        {"SectionResult", {214, kReference}},
        {"PlaneModeVisu", {374, kInteger}, IntegerValue(0)},
    });
    if (release_ >= kFirstWithFills) {
      record.Attributes({{"SectionPlaneInterfMode", {1, kList | kInteger}, ForEachInterference(0)}});
    }
    SetNoOwner(record);
    // The list stands in another container, so its link must name both container and object. The
    // result is in this stream, where its object number is enough.
    record.entry.data.AddHex("SectionPlaneList",
                             product_.identity.LinkTo(product_containers::kSectionLists, list) + "81");
    record.entry.data.Link("SectionResult", first_ + 1);
    record.entry.AddValue("VPGlobal", "8EE9842B00");
    record.Append();
  }

  void WriteSectionResult() {
    FeatureRecord record =
        Begin(stream_, kSectionResult.name, kSectionResult, kNumbered | kUnused, release_ < kR14 ? 21 : 5);
    record.entry.object.instanceNumber = number_;
    // ResultVisuMode packs two switches into one number: clash detection counts 10 and
    // visualisation 1, so both together give 11 and neither gives 0.
    record.Attributes({{"SectionResultModes",
                        {375, kList | kInteger},
                        Integers({1, window_.gridMode, plane_.hasResultsWindow})},
                       {"Father", {223, kInput | kReference}},
                       {"SectionResultFatherPos", {230, kList | kInput | kReal}, Placement()},
                       {"ResultVisuMode",
                        {371, kInteger},
                        IntegerValue((window_.clashDetection ? 10 : 0) + (window_.visualisation ? 1 : 0))}});
    if (!interferences_.empty()) {
      record.Attributes({{"SectionResultList", {222, kList | kInput | kReference}},
                         {"repType", {1, kList | kInteger}, ForEachInterference(3)}});
      // The interferences are not written yet, so their numbers are taken to be the ones right
      // after the result: with result 5 and two interferences, 6 and 7. WriteInterferences must
      // therefore come next and add exactly one object for each.
      record.entry.data.Link("SectionResultList", ObjectsAfter(record.number, std::ssize(interferences_)));
    }
    if (window_.gridMode) {
      const KvWGridDetails grid = window_.gridDetails != nullptr ? *window_.gridDetails : KvWGridDetails();
      const double values[] = {double(grid.mode), double(grid.style), double(grid.automaticFiltering),
                               grid.height, grid.width};
      record.Attributes({{"GridValues", {1, kList | kReal}, RealsValue(values)}});
    }
    if (plane_.freezeMode == kFrozen) record.Attributes({{"FreezeMode", {378, kInteger}, IntegerValue(1)}});
    if (release_ >= kFirstWithFills) {
      // Three numbers for each interference, in the order in which they are linked above: two
      // interferences give six.
      std::vector<int> fills;
      for (const KvWInterference& interference : interferences_) {
        const KvWColor color = ColorOf(interference);
        fills.insert(fills.end(), {color.r, color.g, color.b});
      }
      record.Attributes({{"ListOfSectionResult", {0, kList | kComponent}},
                         {"SectionViewerDim", {1, kList | kInteger}, Integers({200, 200})},
                         {"SectionViewerPos", {1, kList | kInteger}, Integers({10, 10})},
                         {"PartColorFor2DFill", {1, kList | kInteger}, IntegersValue(fills)}});
    }
    record.entry.data.Link("Father", first_);
    record.SetScope(LinkTo(0));
    record.entry.AddValue(
        "VPMesh",
        EncodeGraphicStyle({.color = IsColor(plane_.color) ? plane_.color : KvWColor{255, 255, 0}}));
    record.entry.AddValue("VPGlobal", EncodeViewVisibility(plane_.visibility, plane_.layer));
    if (IsColor(plane_.secondColor)) {
      record.entry.AddValue("VPLine", EncodeGraphicStyle({.color = plane_.secondColor, .opacity = 20}));
    }
    record.Append();
  }

  void WriteInterferences() {
    int place = 0;
    for (const KvWInterference& interference : interferences_) WriteInterference(interference, place++);
  }

private:
  FeatureRecord Begin(SpecStream& stream, std::string_view name, const CatalogObject& type,
                      std::uint8_t classFlags, std::uint8_t objectClass) {
    return {product_.FeaturesIn(stream),
            {.name = name,
             .className = type.name,
             .classFlags = classFlags,
             .objectClass = objectClass,
             .type = type}};
  }

  // Where a stream has no manager, its first data part says where the objects end.
  static void SetNoOwner(FeatureRecord& record) {
    record.SetNoOwner();
    // Number 1 means that nothing precedes the record in its stream, not even a manager. Records
    // of later sections in the same stream have higher numbers and stay as they are.
    if (record.number != 1) return;
    record.entry.data.firstHex.insert(0, "10");
    record.entry.data.size = kFirstOlderData;
  }

  void WriteInterference(const KvWInterference& interference, int place) {
    FeatureRecord record = Begin(stream_, kInterference.name, kInterference, kNumbered | kUnused, 5);
    // The object number serves as instance number here, so interferences of different sections in
    // one stream do not share one. The result uses the section's number instead.
    record.entry.object.instanceNumber = record.number;

    const auto points = HostItems(interference.pointCoordinates, interference.pointCount, 3);
    // The third number counts coordinates, not points. Four points give -1, -1, 12, their 12
    // coordinates and then 0, 0: 17 numbers.
    std::vector<double> coordinates{-1, -1, static_cast<double>(points.size())};
    coordinates.insert(coordinates.end(), points.begin(), points.end());
    coordinates.insert(coordinates.end(), {0, 0});
    std::vector<int> counts;
    // The number of points on each segment is stored negated, and a 0 ends the list: segments of 5
    // and 3 points become -5, -3, 0. Negating in unsigned avoids an overflow for the smallest int,
    // which stays as it is.
    for (const int segment : HostItems(interference.pointsOnEachSegment, interference.segmentCount)) {
      counts.push_back(static_cast<int>(0U - static_cast<std::uint32_t>(segment)));
    }
    counts.push_back(0);

    const KvWColor color = ColorOf(interference);
    record.Attributes({
        {"Father", {144, kReference}},
        {"InterfPathElem2", {147, kLinks[release_]}, LinksTo({&interference.componentId, 1})},
        {"InterfSizePath", {1, kList | kInteger}, Integers({0, 1})},
        {"InterfInfos",
         {2, kList | kInteger},
         Integers({color.r, color.g, color.b, 1, 1, 1, 1, 0, window_.visualisation ? 13 : 12})},
        {"InterfCoord", {1, kList | kReal}, RealsValue(coordinates)},
        {"InterfNbPt", {1, kList | kInteger}, IntegersValue(counts)},
        {"InterfVersion", {264, kInteger}, IntegerValue(release_ < kR14 ? 801 : 1400)},
    });
    if (release_ >= kR14) record.Attributes({{"InterfFatherIndice", {355, kInteger}, IntegerValue(place)}});
    record.entry.data.Link("Father", first_ + 1);
    record.SetScope(LinkTo(0));
    if (release_ >= kFirstWithFills) record.entry.AddValue("VPLine", EncodeGraphicStyle({.color = color}));
    record.Append();
  }

  std::string LinkTo(int component) const {
    return product_.identity.LinkTo(product_containers::kProduct, product_.GetInstanceNumber(component));
  }
  // The count comes first, then 81, then each link behind an 81 of its own, and FE closes the
  // list. From kR17 on, another 81 follows each link. Two components before that release give the
  // count 2, 81, 81 and a link, 81 and a link, FE.
  std::string LinksTo(std::span<const int> components) const {
    std::string links = EncodeInteger(static_cast<std::int32_t>(components.size())) + "81";
    for (const int component : components) {
      links.append("81").append(LinkTo(component)).append(release_ < kR17 ? "" : "81");
    }
    return links + "FE";
  }

  std::string ForEachInterference(int value) const {
    return IntegersValue(std::vector<int>(interferences_.size(), value));
  }

  // Twelve numbers: the u, v and w directions, each passed through DirectionOf, then the origin as
  // given. Plane and result both take theirs from here, so the two agree.
  std::string Placement() const {
    std::vector<double> values;
    for (const KvWVector& row : {DirectionOf(plane_.uDirection), DirectionOf(plane_.vDirection),
                                 DirectionOf(plane_.wDirection), plane_.origin}) {
      values.insert(values.end(), {row.x, row.y, row.z});
    }
    return RealsValue(values);
  }

  CCatV5Product& product_;
  const Release release_;
  SpecStream& stream_;
  const KvWSectionPlane& plane_;
  const KvWResultsWindow window_;
  const std::span<const KvWInterference> interferences_;
  const int number_;
  const int first_;  // the object number of the plane
};

}  // namespace
}  // namespace norvlumo::sections

// Interferences are checked as well as the cut components, since writing looks up an instance
// number for both. Empty lists pass, which lets a plane without components stand for the whole
// product.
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
    // A stream gets its manager only while it is empty, so a second section adds none.
    if (!stream->entries.empty() || product_.release < norvlumo::sections::kFirstWithManager) continue;
    norvlumo::WriteCatalogManager(product_.FeaturesIn(*stream), {norvlumo::catalogs::kSections});
  }
  // The managers must be in place by now, because the writer reads the next object number when it
  // is made. The list comes first since the plane needs its number; being in another stream, it
  // does not shift the plane's.
  norvlumo::sections::Writer writer(product_, plane);
  writer.WriteSectionPlane(writer.WriteList());
  writer.WriteSectionResult();
  writer.WriteInterferences();
}
