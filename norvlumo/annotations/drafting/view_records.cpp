// The seven records of an annotation's view.
#include <algorithm>
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"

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
  record.Attributes({{"_FtrList", "80DE1A0000E8E01A", "FEFE"},
                     {"Type", "80F11A0000E8C01C", "82FE"},
                     {"DrwDressUp", "80EF1A0000E8C41A", "FEFE"},
                     {"OLESiteList", "80D21A0000E8E41A", "FEFE"},
                     {"Operator", "80D31A0000E8E41A", "FEFE"},
                     {"DrwCalloutList", "80D41A0000E8E41A", "FEFE"},
                     {"DocStamp", "80E81A0000E8C01C", "81FE"},
                     {"PictureList", "80D51A0000E8E41A", "FEFE"},
                     {"SolveManager", older ? "80D81A0000E80417" : "80D81A0000E8C417", "FEFE"},
                     {"AbsoluteAxis", older ? "80E51A0000E80017" : "80E51A0000E8C017", "FEFE"},
                     {"Geometries", older ? "80DA1A0000E82417" : "80DA1A0000E8E417", "FEFE"},
                     {"Version", "80ED210000E8C01C", SketchVersion(stream_.GetRelease())}});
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
  DraftingRecord record(stream_, kSolveManager);
  record.Attributes(
      {{"OutputGeoms", older ? "81E9281704" : "81E9E81704", "FEFE"},
       {"AbsoluteAxis", older ? "80E71A0000E80417" : "80E71A0000E8C417", "FEFE"},
       {"Version", "80ED210000E8C01C", SketchVersion(stream_.GetRelease()),
        stream_.GetRelease() >= kFirstWithSupport},
       {"_AlgorithmConfiguration", "80E41A0000E8E00A", "96814E0B26E6DD5DE5D311A7870004AC5BFA4C00010000FE"}});
  record.SetOwner(view, true);
  return record.Append();
}

int DraftingWriter::WriteSketchSupportRecord(const KvWPlane& plane, int view) {
  const bool older = stream_.HasOlderForm();
  const bool isSupport = stream_.GetRelease() >= kFirstWithSupport;
  const auto& [origin, u, v] = plane;
  const double values[] = {u.x, u.y, u.z, v.x, v.y, v.z, origin.x, origin.y, origin.z};
  DraftingRecord record(stream_, isSupport ? kSketchSupport : kAbsoluteAxis);
  record.Attributes({{"_FtrList", "80E21A0000E8E01A", "FEFE"},
                     {"GenerElts", older ? "D440E9141704" : "D440E9D41704", "FEFE"},
                     {"GenerSense", older ? "80E61A0000E8141C" : "80E61A0000E8D41C", "82FE"},
                     {"SupportElts", "805C390000E9F41704", "FEFE", isSupport},
                     {"SupportMode", "8003220000E8D41C", "86FE", isSupport},
                     {"OriginElts", "80F9210000E9F41704", "FEFE", isSupport},
                     {"OriginMode", "80FA210000E9D41C04", "FEFE", isSupport},
                     {"OrientElts", "80FB210000E9F41704", "FEFE", isSupport},
                     {"OrientMode", "80FD210000E9D41C04", "FEFE", isSupport},
                     {"OrientDirection", "80FE210000E9D41C04", "FEFE", isSupport},
                     {"InvOrientElts", "80FC210000E9F41C04", "FEFE", isSupport},
                     {"Version", "80ED210000E8C01C", SketchVersion(stream_.GetRelease()), isSupport},
                     {"DataBloc", "80F01A0000E8F407", RealsValue(values)},
                     {"PlanarSupport", "D540E9D41704", "FEFE"}});
  return AppendToSketch(record, view);
}

int DraftingWriter::WriteAxisRecord(const DraftingKind& kind, int support) {
  const bool hasSupport = stream_.GetRelease() >= kFirstWithSupport;
  DraftingRecord record(stream_, kind);
  record.Attributes({{"_FtrList", "80E01A0000E8E01A", "FEFE", &kind == &kHDirection},
                     {"PlanarSupport", "8070210000E8C417", "FEFE", hasSupport}});
  const int axis = AppendToSketch(record, support);
  stream_.Link(axis, {{"PlanarSupport", hasSupport ? EncodeInteger(support) : ""}});
  return axis;
}

int DraftingWriter::WriteDrwDressUpRecord(int view, bool hasText) {
  DraftingRecord record(stream_, kDressUp);
  record.Attributes({{"DimensionList", "80E91A0000E8E41A", "FEFE"},
                     {"CenterAxisLine", "80EA1A0000E8E41A", "FEFE"},
                     {"DrwArrowList", "80EB1A0000E8E41A", "FEFE"},
                     {"DrwTextList", "80FE1A0000E8E41A", "FEFE"},
                     {"AreaFillList", "80ED1A0000E8E41A", "FEFE"},
                     {"DimSystemList", "8069390000E8E41A", "FEFE", stream_.GetRelease() >= kR14}});
  record.SetOwner(view);
  const int dressUp = record.Append();
  const char* const noText = stream_.HasOlderForm() ? "8281FE" : "8281FE81";
  stream_.Link(dressUp, {{"DrwTextList", hasText ? stream_.List(std::array{dressUp + 1}) : noText}});
  return dressUp;
}

}  // namespace norvlumo
