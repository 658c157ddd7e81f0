// The seven records of an annotation's view.
#include <algorithm>
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/records/algorithms.h"

namespace norvlumo {
namespace {

constexpr DraftingKind InSketch(std::string_view name, std::uint32_t typeNumber,
                                std::string_view className = {}) {
  return {name, typeNumber, 0, DraftingKind::kPlain, DraftingCatalog::kSketch, className};
}

constexpr DraftingKind kView{"View", 0x10, 21, DraftingKind::kRoot};
constexpr DraftingKind kSolveManager{"SolveManager", 0x0A, 5, DraftingKind::kInstance,
                                     DraftingCatalog::kSketch};
constexpr DraftingKind kAbsoluteAxis = InSketch("AbsoluteAxis", 0x0B);
constexpr DraftingKind kSketchSupport = InSketch("SketchSupport", 0x0B);
constexpr DraftingKind kOrigin = InSketch("Origin", 0x1C, "2DAxis_Origin");
constexpr DraftingKind kHDirection = InSketch("HDirection", 0x08, "2DAxis_HDirection");
constexpr DraftingKind kVDirection = InSketch("VDirection", 0x09, "2DAxis_VDirection");
constexpr DraftingKind kDressUp{"DrwDressUp", 0x0D, 5};

// Before this release a sketch has no more than an absolute axis.
constexpr Release kFirstWithSupport = kR12;

std::string SketchVersion(Release release) { return IntegerValue(100 * Number(std::min(release, kR19))); }

int AppendToSketch(DraftingRecord& record, int owner) {
  record.SetOwner(owner, true);
  record.AddProperty("VPGlobal", kShownRecord);
  record.AddProperty("FromArtToShape", "8382");
  return record.Append();
}

}  // namespace

int DraftingWriter::WriteViewRecord(const KvWPlane& plane, bool hasText) {
  // What belongs to the view before this one is complete.
  if (const int before = std::exchange(lastView_, stream_.NextNumber()); before != 0) stream_.Pack(before);
  const bool older = stream_.HasOlderForm();
  DraftingRecord record(stream_, kView);
  record.Attributes(
      {{"_FtrList", {6878, "E01A"}, "FEFE"},
       {"Type", {6897, "C01C"}, "82FE"},
       {"DrwDressUp", {6895, "C41A"}, "FEFE"},
       {"OLESiteList", {6866, "E41A"}, "FEFE"},
       {"Operator", {6867, "E41A"}, "FEFE"},
       {"DrwCalloutList", {6868, "E41A"}, "FEFE"},
       {"DocStamp", {6888, "C01C"}, "81FE"},
       {"PictureList", {6869, "E41A"}, "FEFE"},
       {"SolveManager", older ? AttributeHead{6872, "0417"} : AttributeHead{6872, "C417"}, "FEFE"},
       {"AbsoluteAxis", older ? AttributeHead{6885, "0017"} : AttributeHead{6885, "C017"}, "FEFE"},
       {"Geometries", older ? AttributeHead{6874, "2417"} : AttributeHead{6874, "E417"}, "FEFE"},
       {"Version", {8685, "C01C"}, SketchVersion(stream_.GetRelease())}});
  record.AddProperty("VPGlobal", kShownRecord);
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
  stream_.Link(manager, {{"OutputGeoms", stream_.GetRelease() >= kFirstWithSupport ? axes : ""},
                         {"AbsoluteAxis", EncodeInteger(support)}});
  stream_.Link(support, {{"_FtrList", axes}});
  return view;
}

int DraftingWriter::WriteSolveManagerRecord(int view) {
  const bool older = stream_.HasOlderForm();
  const std::string algorithms = AlgorithmConfiguration(ComputedFeature::kSketch, stream_.GetRelease());
  DraftingRecord record(stream_, kSolveManager);
  record.Attributes(
      {{"OutputGeoms", {0, older ? "281704" : "E81704"}, "FEFE"},
       {"AbsoluteAxis", older ? AttributeHead{6887, "0417"} : AttributeHead{6887, "C417"}, "FEFE"},
       {"Version",
        {8685, "C01C"},
        SketchVersion(stream_.GetRelease()),
        stream_.GetRelease() >= kFirstWithSupport},
       {"_AlgorithmConfiguration", {6884, "E00A"}, algorithms}});
  record.SetOwner(view, true);
  return record.Append();
}

int DraftingWriter::WriteSketchSupportRecord(const KvWPlane& plane, int view) {
  const bool older = stream_.HasOlderForm();
  const bool isSupport = stream_.GetRelease() >= kFirstWithSupport;
  const auto& [origin, u, v] = plane;
  const double values[] = {u.x, u.y, u.z, v.x, v.y, v.z, origin.x, origin.y, origin.z};
  DraftingRecord record(stream_, isSupport ? kSketchSupport : kAbsoluteAxis);
  record.Attributes(
      {{"_FtrList", {6882, "E01A"}, "FEFE"},
       {"GenerElts", older ? AttributeHead{832, "141704"} : AttributeHead{832, "D41704"}, "FEFE"},
       {"GenerSense", older ? AttributeHead{6886, "141C"} : AttributeHead{6886, "D41C"}, "82FE"},
       {"SupportElts", {14684, "F41704"}, "FEFE", isSupport},
       {"SupportMode", {8707, "D41C"}, "86FE", isSupport},
       {"OriginElts", {8697, "F41704"}, "FEFE", isSupport},
       {"OriginMode", {8698, "D41C04"}, "FEFE", isSupport},
       {"OrientElts", {8699, "F41704"}, "FEFE", isSupport},
       {"OrientMode", {8701, "D41C04"}, "FEFE", isSupport},
       {"OrientDirection", {8702, "D41C04"}, "FEFE", isSupport},
       {"InvOrientElts", {8700, "F41C04"}, "FEFE", isSupport},
       {"Version", {8685, "C01C"}, SketchVersion(stream_.GetRelease()), isSupport},
       {"DataBloc", {6896, "F407"}, RealsValue(values)},
       {"PlanarSupport", {1088, "D41704"}, "FEFE"}});
  return AppendToSketch(record, view);
}

int DraftingWriter::WriteAxisRecord(const DraftingKind& kind, int support) {
  const bool hasSupport = stream_.GetRelease() >= kFirstWithSupport;
  DraftingRecord record(stream_, kind);
  record.Attributes({{"_FtrList", {6880, "E01A"}, "FEFE", &kind == &kHDirection},
                     {"PlanarSupport", {8560, "C417"}, "FEFE", hasSupport}});
  const int axis = AppendToSketch(record, support);
  stream_.Link(axis, {{"PlanarSupport", hasSupport ? EncodeInteger(support) : ""}});
  return axis;
}

int DraftingWriter::WriteDrwDressUpRecord(int view, bool hasText) {
  DraftingRecord record(stream_, kDressUp);
  record.Attributes({{"DimensionList", {6889, "E41A"}, "FEFE"},
                     {"CenterAxisLine", {6890, "E41A"}, "FEFE"},
                     {"DrwArrowList", {6891, "E41A"}, "FEFE"},
                     {"DrwTextList", {6910, "E41A"}, "FEFE"},
                     {"AreaFillList", {6893, "E41A"}, "FEFE"},
                     {"DimSystemList", {14697, "E41A"}, "FEFE", stream_.GetRelease() >= kR14}});
  record.SetOwner(view);
  const int dressUp = record.Append();
  const char* const noText = stream_.HasOlderForm() ? "8281FE" : "8281FE81";
  stream_.Link(dressUp, {{"DrwTextList", hasText ? stream_.List(std::array{dressUp + 1}) : noText}});
  return dressUp;
}

}  // namespace norvlumo
