// The seven records of an annotation's view.
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/records/algorithms.h"

namespace norvlumo {
namespace {

// Writes a view and the sketch records that belong to it. WriteViewRecord appends the view first,
// since manager, support and dress-up take it as owner and the axes take the support, and it links
// view, manager and support once their numbers are known. Axes and dress-up link themselves. The
// member lastView_ lasts from call to call, so that starting a view packs the one before. A view
// with text needs that text written directly after it, because the dress-up refers to the next
// number and WriteDrwText takes the record before it as owner.
consteval DraftingKind InSketch(std::string_view name, std::string_view type, std::uint8_t objectClass,
                                DraftingKind::Form form = DraftingKind::kInstance) {
  return {name, {catalogs::kSketchElements, type}, objectClass, form};
}

constexpr DraftingKind kView{"View", 21, DraftingKind::kRoot};
constexpr DraftingKind kSolveManager = InSketch("SolveManager", "SolveManager", 5);
// Has the same catalog type as kSketchSupport under another name. WriteSketchSupportRecord uses
// this one before kR11 and the other from then on.
constexpr DraftingKind kAbsoluteAxis =
    InSketch("AbsoluteAxis", "SketchSupport", 5, DraftingKind::kUsedInstance);
constexpr DraftingKind kSketchSupport =
    InSketch("SketchSupport", "SketchSupport", 5, DraftingKind::kUsedInstance);
constexpr DraftingKind kOrigin = InSketch("Origin", "2DAxis_Origin", 1);
// WriteAxisRecord recognises this kind by its address, so this very object has to be passed. A
// copy with equal values would lose its _FtrList.
constexpr DraftingKind kHDirection = InSketch("HDirection", "2DAxis_HDirection", 1);
constexpr DraftingKind kVDirection = InSketch("VDirection", "2DAxis_VDirection", 1);
constexpr DraftingKind kDressUp{"DrwDressUp", 5};

// Before this release a sketch has no more than an absolute axis.
constexpr Release kFirstWithSupport = kR11;
// From here on a sketch tells its version, and links its axes to its support.
constexpr Release kFirstWithVersion = kR12;
// Axes no longer get FromArtToShape from kR14 on, and views no longer get VPGlobal from kR19 on.
constexpr Release kFirstWithPlainAxes = kR14, kFirstWithPlainViews = kR19;

// A release whose Number is 21 gives 2100. The same figure stands in the Version attributes and,
// after "since:", in the CDS property of a view.
int Version(Release release) { return 100 * Number(release); }
std::string SketchVersion(Release release) { return IntegerValue(Version(release)); }

int AppendToSketch(DraftingRecord& record, int owner, bool isFromArt) {
  record.SetOwner(owner, true);
  record.AddProperty("VPGlobal", kShownRecord);
  if (isFromArt) record.AddProperty("FromArtToShape", "8382");
  return record.Append();
}

}  // namespace

int DraftingWriter::WriteViewRecord(const KvWPlane& plane, bool hasText) {
  // What belongs to the view before this one is complete.
  if (const int before = std::exchange(lastView_, stream_.NextNumber()); before != 0) stream_.Pack(before);
  const Release release = stream_.GetRelease();
  // This has to be the next record made after lastView_ took NextNumber, or lastView_ would name
  // some other record. The view written last stays unpacked by this method, as packing waits for a
  // following view.
  DraftingRecord record(stream_, kView);
  record.Attributes({{"_FtrList", {2, kList | kComponent}},
                     {"Type", {1645, kInteger}, IntegerValue(1)},
                     {"DrwDressUp", {1, kInput | kComponent}},
                     {"OLESiteList", {0, kList | kInput | kComponent}},
                     {"Operator", {0, kList | kInput | kComponent}},
                     {"DrwCalloutList", {0, kList | kInput | kComponent}},
                     {"DocStamp", {1470, kInteger}, IntegerValue(0)},
                     {"PictureList", {0, kList | kInput | kComponent}},
                     {"SolveManager", {1, kWithoutC0 | kInput | kReference}},
                     {"AbsoluteAxis", {1, kWithoutC0 | kReference}},
                     {"Geometries", {2, kWithoutC0 | kList | kInput | kReference}},
                     {"Version", {616, kWithoutC0 | kInput | kInteger}, SketchVersion(release)},
                     {"DftVersion", {41, kInteger}, IntegerValue(52500), release >= kR28}});
  if (release < kFirstWithPlainViews) record.AddProperty("VPGlobal", kShownRecord);
  if (release >= kR23) record.AddProperty("CDS", "8F", "since:" + std::to_string(Version(release)));
  const int view = record.Append();

  // The order of these calls fixes the numbers: a view 10 has manager 11, support 12, axes 13 to
  // 15 and dress-up 16, which leaves 17 for the text.
  const int manager = WriteSolveManagerRecord(view);
  const int support = WriteSketchSupportRecord(plane, view);
  // The braces of std::array make the three calls run from left to right, so origin, horizontal
  // and vertical direction are numbered in that order. Arguments of an ordinary function call
  // would have no such guarantee.
  const std::string axes =
      stream_.List(std::array{WriteAxisRecord(kOrigin, support), WriteAxisRecord(kHDirection, support),
                              WriteAxisRecord(kVDirection, support)});
  const int dressUp = WriteDrwDressUpRecord(view, hasText);

  // The geometries of the view are no list of its own, but an attribute of the manager.
  stream_.Link(view, {{"_FtrList", stream_.List(std::array{manager, support})},
                      {"DrwDressUp", EncodeInteger(dressUp)},
                      {"SolveManager", EncodeInteger(manager)},
                      {"AbsoluteAxis", EncodeInteger(support)},
                      {"Geometries", "FD" + EncodeInteger(manager) + stream_.Text("OutputGeoms")}});
  // The empty value before kR12 goes with the unset head that WriteSolveManagerRecord gives
  // OutputGeoms there. Both tests use kFirstWithVersion and have to change together.
  stream_.Link(manager, {{"OutputGeoms", release >= kFirstWithVersion ? axes : ""},
                         {"AbsoluteAxis", EncodeInteger(support)}});
  stream_.Link(support, {{"_FtrList", axes}});
  return view;
}

int DraftingWriter::WriteSolveManagerRecord(int view) {
  const Release release = stream_.GetRelease();
  const bool listsAxes = release >= kFirstWithVersion;
  const std::string algorithms = AlgorithmConfiguration(ComputedFeature::kSketch, release);
  DraftingRecord record(stream_, kSolveManager);
  constexpr AttributeForm kAxes = kWithoutC0 | kList | kOutput | kReference;
  // The 3 is the number of axes that WriteViewRecord links here later; a change to that list needs
  // a change to this head and to that of the support's _FtrList.
  record.Attributes({{"OutputGeoms", listsAxes ? AttributeHead{3, kAxes} : AttributeHead{0, kAxes | kUnset}},
                     {"AbsoluteAxis", {843, kWithoutC0 | kInput | kReference}},
                     {"Version", {1636, kInteger}, SketchVersion(release), release >= kFirstWithVersion},
                     {"_AlgorithmConfiguration", {2, kList | kByte}, algorithms},
                     {"SolveUnits", {0, kList | kInput | kComponent}, kNoValue, release >= kR21}});
  record.SetOwner(view, true);
  return record.Append();
}

int DraftingWriter::WriteSketchSupportRecord(const KvWPlane& plane, int view) {
  const Release release = stream_.GetRelease();
  const bool isSupport = release >= kFirstWithSupport;
  // The names bind to the members of KvWPlane in the order of their declaration, so reordering
  // that struct would silently mix up origin and directions.
  const auto& [origin, u, v] = plane;
  // The directions come first and the origin last. A plane parallel to XY at height 5 gives 1, 0,
  // 0, 0, 1, 0, 0, 0, 5.
  const double values[] = {u.x, u.y, u.z, v.x, v.y, v.z, origin.x, origin.y, origin.z};
  DraftingRecord record(stream_, isSupport ? kSketchSupport : kAbsoluteAxis);
  // At kR11 the support attributes are there but Version is not, which follows with kR12.
  // GenerSense is an input before kR17 and a source afterwards.
  record.Attributes({{"_FtrList", {3, kList | kComponent}},
                     {"GenerElts", {833, kWithoutC0 | kReference | kUnset}},
                     {"GenerSense",
                      {837, release < kR17 ? kWithoutC0 | kInput | kInteger : kSource | kInteger},
                      IntegerValue(1)},
                     {"SupportElts", {1161, kList | kSource | kReference | kUnset}, kNoValue, isSupport},
                     {"SupportMode", {1165, kSource | kInteger}, IntegerValue(5), isSupport},
                     {"OriginElts", {1165, kList | kSource | kReference | kUnset}, kNoValue, isSupport},
                     {"OriginMode", {1167, kSource | kInteger | kUnset}, kNoValue, isSupport},
                     {"OrientElts", {1169, kList | kSource | kReference | kUnset}, kNoValue, isSupport},
                     {"OrientMode", {1171, kSource | kInteger | kUnset}, kNoValue, isSupport},
                     {"OrientDirection", {1173, kSource | kInteger | kUnset}, kNoValue, isSupport},
                     {"InvOrientElts", {1651, kList | kSource | kInteger | kUnset}, kNoValue, isSupport},
                     {"Version", {1636, kInteger}, SketchVersion(release), release >= kFirstWithVersion},
                     {"DataBloc", {1086, kList | kSource | kReal}, RealsValue(values)},
                     {"PlanarSupport", {1088, kSource | kReference | kUnset}}});
  return AppendToSketch(record, view, true);
}

int DraftingWriter::WriteAxisRecord(const DraftingKind& kind, int support) {
  const bool namesSupport = stream_.GetRelease() >= kFirstWithVersion;
  DraftingRecord record(stream_, kind);
  record.Attributes({{"_FtrList", {0, kList | kComponent}, kNoValue, &kind == &kHDirection},
                     {"PlanarSupport", {1089, kInput | kReference}, kNoValue, namesSupport}});
  const int axis = AppendToSketch(record, support, stream_.GetRelease() < kFirstWithPlainAxes);
  // Before kR12 the attribute is not described either, so there is no support to name and the
  // value is empty.
  stream_.Link(axis, {{"PlanarSupport", namesSupport ? EncodeInteger(support) : ""}});
  return axis;
}

int DraftingWriter::WriteDrwDressUpRecord(int view, bool hasText) {
  DraftingRecord record(stream_, kDressUp);
  record.Attributes(
      {{"DimensionList", {0, kList | kInput | kComponent}},
       {"CenterAxisLine", {0, kList | kInput | kComponent}},
       {"DrwArrowList", {0, kList | kInput | kComponent}},
       {"DrwTextList", {1, kList | kInput | kComponent}},
       {"AreaFillList", {0, kList | kInput | kComponent}},
       {"DimSystemList", {0, kList | kInput | kComponent}, kNoValue, stream_.GetRelease() >= kR14}});
  record.SetOwner(view);
  const int dressUp = record.Append();
  const char* const noText = stream_.HasOlderForm() ? "8281FE" : "8281FE81";
  // The text does not exist yet when it is listed: dress-up 16 names record 17. With hasText set,
  // the caller has to write the text as the very next record.
  stream_.Link(dressUp, {{"DrwTextList", hasText ? stream_.List(std::array{dressUp + 1}) : noText}});
  return dressUp;
}

}  // namespace norvlumo
