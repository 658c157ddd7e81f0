// The features of the seven kinds of annotations.
#include <utility>

#include "norvlumo/annotations/annotation_writer.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {

struct AnnotationWriter::Kind {
  std::string_view className;
  std::string_view prefix;  // of the name: the identifier of the class
  Release firstWithTwoDistances = kFirstWithTwoDistances;
  bool isDatum = false;             // which is never parallel to the screen from V5R17 on
  std::string_view countedAs = {};  // the class whose numbers it shares
};

namespace {

constexpr std::size_t kHyperlinkPlaces = 50;

constexpr int kNewerNoaLevel = 52500;
constexpr int kServicePackOfNotes = 1;

void AddTargetBlock(BlockFeature& feature, int targetForm) {
  const std::string form = targetForm == kPointTarget      ? "838284"
                           : targetForm == kCircularTarget ? "838282"
                                                           : "838283";
  feature.Block("TargetBloc", "CATTPSTargetData", form + "8282", form + "81818282818112");
}

void AddTargetLabelBlock(BlockFeature& feature, const char* label) {
  const std::string count = EncodeInteger(label != nullptr);
  SpecValueRecord& block = feature.Block("TargetLabelBloc", "CATTPSTargetLabelData", count, "8181" + count);
  if (label != nullptr) block.texts = {label};
  block.value = feature.HasOlderForm() ? "D500838182" : "81818108D500838183";
}

}  // namespace

std::vector<int> AnnotationWriter::Surfaces(const Setting& setting) const {
  return setting.surface.IsThere() ? std::vector{setting.surface.feature} : std::vector<int>();
}

BlockFeature AnnotationWriter::Begin(const Kind& kind, const Setting& setting, const KvWViewSet& view,
                                     int record) {
  return Begin(kind, NextName(kind), Surfaces(setting), view, record);
}

std::string AnnotationWriter::NextName(const Kind& kind) {
  return NextName(kind.countedAs.empty() ? kind.className : kind.countedAs, kind.prefix);
}

BlockFeature AnnotationWriter::Begin(const Kind& kind, std::string name, const std::vector<int>& surfaces,
                                     const KvWViewSet& view, int record) const {
  BlockFeature feature(GetRelease(), NextNumber(), std::move(name), kind.className);
  feature.ListBlock("TTRSBloc", "CATTPSTTRSData");
  feature.Inputs(surfaces);
  feature.Lists(surfaces.empty() ? std::string(kNoFeature) : FeatureList(surfaces));

  AddDrawing(feature, record, view.shiftDist, kind.firstWithTwoDistances);
  return feature;
}

// V5 adds both distances.
void AnnotationWriter::AddDrawing(BlockFeature& feature, int record, double shift,
                                  Release firstWithTwoDistances) const {
  const bool isUpgraded = GetRelease() >= firstWithTwoDistances;
  const std::string distances =
      isUpgraded ? "83" + EncodeReal(shift) + EncodeReal(0.0) : "82" + EncodeReal(shift);
  feature.Block("AnnotBloc", isUpgraded ? "CATTPSAnnotDataUpgrade01" : "CATTPSAnnotData",
                distances + "82FE81", "81" + distances + "81818182FE814481");
  feature.Lists(DraftingLink(record));
}

// Datums and semantic targets have had it ever since.
void AnnotationWriter::AddStatusBlock(BlockFeature& feature) const {
  if (GetRelease() >= kR20) feature.StatusBlock();
}

void AnnotationWriter::AddReleaseBlock(BlockFeature& feature, int servicePackOfR18) const {
  if (GetRelease() >= kR11) feature.ReleaseBlock(AnnotationLevel(GetRelease(), servicePackOfR18));
}

void AnnotationWriter::AddHyperlinks(BlockFeature& feature, const LinkedNoteFields& note) const {
  const std::vector<std::string_view> addresses = Hyperlinks(note);
  if (addresses.empty() && GetRelease() >= kR21) {
    SpecValueRecord& block = feature.Block("FlagNoteBloc", "CATTPSFlagNoteDataUpgrade01", "", "818182");
    block.texts = {""};
    block.value = "818182FE814881";
    return;
  }
  std::string links = EncodeInteger(kHyperlinkPlaces);
  for (std::size_t i = 0; i < kHyperlinkPlaces; ++i) {
    links += i < addresses.size() ? FileLink(features_.links.ReferTo(HyperlinkLocator(addresses[i]))) : "FE";
    if (!HasOlderForm()) links += "81";
  }
  feature.Block("FlagNoteBloc", "CATTPSFlagNoteData", links + "81", "8181818181" + links + "4081");
}

// Below V5R17 most annotations name no owner.
int AnnotationWriter::Finish(BlockFeature& feature, const Kind& kind, const KvWViewSet& view,
                             int olderOwner) {
  feature.SetOwner(HasOlderForm() ? olderOwner : set_);
  if (view.isParallelToScreen && (HasOlderForm() || !kind.isDatum)) {
    feature.AddProperty("TPSDisplayParallelOnScreen", "8382");
    if (GetRelease() >= kR14) feature.AddProperty("TPSZoomableOnScreen", "8382");
  }
  return annotations_.emplace_back(Append(feature));
}

int AnnotationWriter::WriteTPSText(KvWDrwText& text, const Setting& setting) {
  constexpr Kind kText{"CATTPSText", "f4a2d3943ddc11d3a929006094b99c4b.", kR18};
  BlockFeature feature =
      Begin(kText, setting, text.viewSet, drafting_.WriteDrwTextForText(text, setting.surface));
  feature.TextBlock(nullptr);
  if (GetRelease() >= kR11) {
    feature.ListBlock("DimsVisuBloc", "CATTPSDimVisuData", "D500818181");
    feature.Lists(kEmptyList);
  }
  AddStatusBlock(feature);
  if (GetRelease() >= kFirstWithVersions) feature.IntegerBlock("MajorVersionBloc", "MajorVersionData", 0);
  AddReleaseBlock(feature);
  return Finish(feature, kText, text.viewSet);
}

int AnnotationWriter::WriteTPSFlagNote(KvWDrwFlagNote& note, const Setting& setting) {
  constexpr Kind kFlagNote{"CATTPSFlagNote", "75a60f98400611d3a92c006094b99c4b."};
  BlockFeature feature =
      Begin(kFlagNote, setting, note.viewSet, drafting_.WriteDrwTextForFlagNote(note, setting.surface));
  AddHyperlinks(feature, note);
  if (GetRelease() >= kR11) feature.TextBlock(note.hiddenText);
  AddStatusBlock(feature);
  AddReleaseBlock(feature, kServicePackOfNotes);
  return Finish(feature, kFlagNote, note.viewSet);
}

int AnnotationWriter::WriteTPSNoa(KvWDrwNoteObjectAttribute& note, const Setting& setting) {
  constexpr Kind kNoa{.className = "CATTPSNoa", .prefix = "NoteObjectAttribute."};
  std::string name = NextName(kNoa);
  if (const char* given = HasText(note.featureName) ? note.featureName : note.featureName2; HasText(given)) {
    name = IsReservedFeatureName(given) ? given + ("_" + std::to_string(counts_[kNoa.className])) : given;
  } else if (!HasOlderForm()) {
    name.clear();
  }
  BlockFeature feature = Begin(kNoa, std::move(name), Surfaces(setting), note.viewSet,
                               drafting_.WriteDrwTextForNoa(note, setting.surface));
  AddHyperlinks(feature, note);

  const char* const missing = HasOlderForm() ? " " : "";
  SpecValueRecord& texts = feature.Block("NoaBloc", "CATTPSNoaData", "828283", "82828183");
  texts.texts = {HasText(note.featureName2) ? note.featureName2 : missing,
                 HasText(note.hiddenText) ? note.hiddenText : missing};
  texts.value = HasOlderForm() ? "81" : "8181810A81";
  feature.Lists(kNoFeature, FeatureList({feature.number + 1}));
  feature.Block("NoaEditBloc", "CATTPSNoaEditData", "828282FE81", "81818182828182FE815081");
  AddStatusBlock(feature);
  feature.ReleaseBlock(GetRelease() >= kR19 ? kNewerNoaLevel
                                            : AnnotationLevel(GetRelease(), kServicePackOfNotes));
  const std::string enhanced = "83" + EncodeInteger(note.enhanced);
  feature.Block("NoaEnhancedBloc", "CATTPSNoaEnhancedData", enhanced + "8181",
                "818181" + enhanced + "8181811081");
  Finish(feature, kNoa, note.viewSet, set_);
  WriteTextLiteral(note.name != nullptr ? note.name : "", feature.number);
  return feature.number;
}

int AnnotationWriter::WriteTPSNonSemanticGDT(KvWDrwGeometricalTolerance& tolerance, const Setting& setting) {
  constexpr Kind kTolerance{"CATTPSNonSemanticGDT", "75a60f80400611d3a92c006094b99c4b."};
  BlockFeature feature =
      Begin(kTolerance, setting, tolerance.viewSet, drafting_.WriteDftGDTRecord(tolerance, setting.surface));
  AddStatusBlock(feature);
  AddReleaseBlock(feature, kServicePackOfNotes);
  return Finish(feature, kTolerance, tolerance.viewSet);
}

int AnnotationWriter::WriteTPSRoughness(KvWDrwRoughness& roughness, const Setting& setting) {
  constexpr Kind kRoughness{"CATTPSRoughness", "75a60f9a400611d3a92c006094b99c4b."};
  BlockFeature feature = Begin(kRoughness, setting, roughness.viewSet,
                               drafting_.WriteDrwRoughRecord(roughness, setting.surface));
  AddStatusBlock(feature);
  AddReleaseBlock(feature);
  return Finish(feature, kRoughness, roughness.viewSet, set_);
}

int AnnotationWriter::WriteTPSDatum(KvWDrwDatumElement& datum, const Setting& setting) {
  constexpr Kind kDatum{"CATTPSDatum", "75a60f95400611d3a92c006094b99c4b.", kR18, true};
  constexpr Kind kFreeDatum{"CATTPSNonSemanticDatum", "7cecb0fca0ed11d3a94e006094b99c4b.", kR18, true,
                            kDatum.className};
  const Kind& kind = setting.surface.IsThere() ? kDatum : kFreeDatum;
  BlockFeature feature =
      Begin(kind, setting, datum.viewSet, drafting_.WriteDrwDatumFeatureRecord(datum, setting.surface));
  feature.StatusBlock();
  if (!setting.surface.IsThere()) {
    AddReleaseBlock(feature);
    return Finish(feature, kind, datum.viewSet);
  }

  feature.ListBlock("LabelBloc", "CATTPSCkeData");
  feature.Inputs({feature.number + 1});
  feature.Lists({}, FeatureList({feature.number + 1}));
  const bool isFirstRelease = GetRelease() == kR10;
  feature.ListBlock(isFirstRelease ? "DimVisuBloc" : "DimsVisuBloc",
                    isFirstRelease ? "CATTPSDimVisu" : "CATTPSDimVisuData", "D500818181");
  feature.Lists(isFirstRelease ? kEmptyList : kNoFeature);
  AddReleaseBlock(feature);
  feature.ListBlock("TargetsBloc", "CATTPSDatumData");  // filled when the part is closed
  feature.Inputs({});
  Finish(feature, kind, datum.viewSet);
  WriteLabelLiteral(datum.label, feature.number);
  return feature.number;
}

int AnnotationWriter::WriteTPSDatumTarget(KvWDrwDatumTarget& target, const Setting& setting) {
  constexpr Kind kTarget{
      .className = "CATTPSTarget", .prefix = "75a60f96400611d3a92c006094b99c4b.", .isDatum = true};
  constexpr Kind kFreeTarget{
      .className = "CATTPSNonSemanticTarget", .prefix = "a78a75cb3c8811d494b10004ac96129f.", .isDatum = true};
  const bool isSemantic = target.targetType == kSemanticTarget;
  const bool isLinked = isSemantic && setting.datum != 0;
  const Kind& kind = isLinked ? kTarget : kFreeTarget;
  // A semantic target has the surface of its datum, too; for want of one, its own once more.
  const std::vector<int> surfaces =
      isSemantic
          ? std::vector{setting.surface.feature, isLinked ? setting.datum - 2 : setting.surface.feature}
          : Surfaces(setting);
  BlockFeature feature = Begin(kind, NextName(kind), surfaces, target.viewSet,
                               drafting_.WriteDrwDatumTargetRecord(target, setting.surface));
  const int number = feature.number;

  if (target.targetType != kNonSemanticTarget && !isProduct_) {
    feature.StatusBlock();
    AddTargetBlock(feature, target.semantic.targetForm);
    if (isLinked) {
      // The datum's label; its own, and its sizes.
      feature.Inputs({setting.datum + 1, number + 3, number + 1, number + 2});
      feature.Lists(FeatureList({setting.datum + 1}), FeatureList({number + 3, number + 1, number + 2}));
    } else {
      feature.Inputs({});
      feature.Lists(HasOlderForm() ? kNoFeature : kEmptyList, HasOlderForm() ? "84FEFEFE" : kEmptyList);
    }
    AddTargetLabelBlock(feature, target.label);
  } else {
    AddStatusBlock(feature);
  }
  AddReleaseBlock(feature);
  Finish(feature, kind, target.viewSet);
  if (isLinked) {
    WriteTargetDimension("FirstDim", target.semantic.dimensions[0], number);
    WriteTargetDimension("SecondDim", target.semantic.dimensions[1], number);
    WriteLabelLiteral(target.label, number);
  }
  return number;
}

}  // namespace norvlumo
