// The seven records of an annotation's view.
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/records/algorithms.h"

namespace norvlumo {
namespace {

constexpr DraftingKind InSketch(std::string_view name, std::uint32_t typeNumber,
                                std::string_view className = {}) {
  return {name, typeNumber, 1, DraftingKind::kInstance, catalogs::kSketchElements, className};
}
constexpr DraftingKind SupportOf(std::string_view name) {
  return {name, 0x0B, 5, DraftingKind::kUsedInstance, catalogs::kSketchElements};
}

constexpr DraftingKind kView{"View", 0x10, 21, DraftingKind::kRoot};
constexpr DraftingKind kSolveManager{"SolveManager", 0x0A, 5, DraftingKind::kInstance,
                                     catalogs::kSketchElements};
constexpr DraftingKind kAbsoluteAxis = SupportOf("AbsoluteAxis");
constexpr DraftingKind kSketchSupport = SupportOf("SketchSupport");
constexpr DraftingKind kOrigin = InSketch("Origin", 0x1C, "2DAxis_Origin");
constexpr DraftingKind kHDirection = InSketch("HDirection", 0x08, "2DAxis_HDirection");
constexpr DraftingKind kVDirection = InSketch("VDirection", 0x09, "2DAxis_VDirection");
constexpr DraftingKind kDressUp{"DrwDressUp", 0x0D, 5};

// Before this release a sketch has no more than an absolute axis.
constexpr Release kFirstWithSupport = kR11;
// From here on a sketch tells its version, and links its axes to its support.
constexpr Release kFirstWithVersion = kR12;
constexpr Release kFirstWithPlainAxes = kR14, kFirstWithPlainViews = kR19;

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
  DraftingRecord record(stream_, kView);
  record.Attributes({{"_FtrList", {2, "E01A"}, "FEFE"},
                     {"Type", {1645, "C01C"}, "82FE"},
                     {"DrwDressUp", {1, "C41A"}, "FEFE"},
                     {"OLESiteList", {0, "E41A"}, "FEFE"},
                     {"Operator", {0, "E41A"}, "FEFE"},
                     {"DrwCalloutList", {0, "E41A"}, "FEFE"},
                     {"DocStamp", {1470, "C01C"}, "81FE"},
                     {"PictureList", {0, "E41A"}, "FEFE"},
                     {"SolveManager", {1, "0417"}, "FEFE"},
                     {"AbsoluteAxis", {1, "0017"}, "FEFE"},
                     {"Geometries", {2, "2417"}, "FEFE"},
                     {"Version", {616, "041C"}, SketchVersion(release)},
                     {"DftVersion", {41, "C01C"}, IntegerValue(52500), release >= kR28}});
  if (release < kFirstWithPlainViews) record.AddProperty("VPGlobal", kShownRecord);
  if (release >= kR23) record.AddProperty("CDS", "8F", "since:" + std::to_string(Version(release)));
  const int view = record.Append();

  const int manager = WriteSolveManagerRecord(view);
  const int support = WriteSketchSupportRecord(plane, view);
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
  record.Attributes(
      {{"OutputGeoms", listsAxes ? AttributeHead{3, "2817"} : AttributeHead{0, "281704"}, "FEFE"},
       {"AbsoluteAxis", {843, "0417"}, "FEFE"},
       {"Version", {1636, "C01C"}, SketchVersion(release), release >= kFirstWithVersion},
       {"_AlgorithmConfiguration", {2, "E00A"}, algorithms},
       {"SolveUnits", {0, "E41A"}, "FEFE", release >= kR21}});
  record.SetOwner(view, true);
  return record.Append();
}

int DraftingWriter::WriteSketchSupportRecord(const KvWPlane& plane, int view) {
  const Release release = stream_.GetRelease();
  const bool isSupport = release >= kFirstWithSupport;
  const auto& [origin, u, v] = plane;
  const double values[] = {u.x, u.y, u.z, v.x, v.y, v.z, origin.x, origin.y, origin.z};
  DraftingRecord record(stream_, isSupport ? kSketchSupport : kAbsoluteAxis);
  record.Attributes({{"_FtrList", {3, "E01A"}, "FEFE"},
                     {"GenerElts", {833, "001704"}, "FEFE"},
                     {"GenerSense", {837, release < kR17 ? "041C" : "D41C"}, "82FE"},
                     {"SupportElts", {1161, "F41704"}, "FEFE", isSupport},
                     {"SupportMode", {1165, "D41C"}, "86FE", isSupport},
                     {"OriginElts", {1165, "F41704"}, "FEFE", isSupport},
                     {"OriginMode", {1167, "D41C04"}, "FEFE", isSupport},
                     {"OrientElts", {1169, "F41704"}, "FEFE", isSupport},
                     {"OrientMode", {1171, "D41C04"}, "FEFE", isSupport},
                     {"OrientDirection", {1173, "D41C04"}, "FEFE", isSupport},
                     {"InvOrientElts", {1651, "F41C04"}, "FEFE", isSupport},
                     {"Version", {1636, "C01C"}, SketchVersion(release), release >= kFirstWithVersion},
                     {"DataBloc", {1086, "F407"}, RealsValue(values)},
                     {"PlanarSupport", {1088, "D41704"}, "FEFE"}});
  return AppendToSketch(record, view, true);
}

int DraftingWriter::WriteAxisRecord(const DraftingKind& kind, int support) {
  const bool namesSupport = stream_.GetRelease() >= kFirstWithVersion;
  DraftingRecord record(stream_, kind);
  record.Attributes({{"_FtrList", {0, "E01A"}, "FEFE", &kind == &kHDirection},
                     {"PlanarSupport", {1089, "C417"}, "FEFE", namesSupport}});
  const int axis = AppendToSketch(record, support, stream_.GetRelease() < kFirstWithPlainAxes);
  stream_.Link(axis, {{"PlanarSupport", namesSupport ? EncodeInteger(support) : ""}});
  return axis;
}

int DraftingWriter::WriteDrwDressUpRecord(int view, bool hasText) {
  DraftingRecord record(stream_, kDressUp);
  record.Attributes({{"DimensionList", {0, "E41A"}, "FEFE"},
                     {"CenterAxisLine", {0, "E41A"}, "FEFE"},
                     {"DrwArrowList", {0, "E41A"}, "FEFE"},
                     {"DrwTextList", {1, "E41A"}, "FEFE"},
                     {"AreaFillList", {0, "E41A"}, "FEFE"},
                     {"DimSystemList", {0, "E41A"}, "FEFE", stream_.GetRelease() >= kR14}});
  record.SetOwner(view);
  const int dressUp = record.Append();
  const char* const noText = stream_.HasOlderForm() ? "8281FE" : "8281FE81";
  stream_.Link(dressUp, {{"DrwTextList", hasText ? stream_.List(std::array{dressUp + 1}) : noText}});
  return dressUp;
}

}  // namespace norvlumo
