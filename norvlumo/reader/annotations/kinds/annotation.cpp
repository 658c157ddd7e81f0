#include "norvlumo/reader/annotations/kinds/annotation.h"

#include <unordered_set>

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/brep/topology/kv_group.h"
#include "norvlumo/reader/part/part_inside.h"

using namespace norvlumo::tps;
using namespace KvTPSKind;

namespace {

// A datum's surface is the one that its own represents.
const Object* SurfaceAt(const Object* annotation, std::int32_t index, const Context& context) {
  const Object* surface = context.Reference(Data(annotation, "TTRSBloc").Id(index));
  const Data represented(GetAnnotationKind(annotation) == kDatum ? surface : nullptr, "RepresentedTTRS");
  return represented.Ids() > 0 ? context.Reference(represented.Id(0)) : surface;
}

Objects SurfacesOf(const Object* annotation, const Context& context) {
  Objects surfaces;
  for (std::int32_t i = 0; i < Data(annotation, "TTRSBloc").Ids(); ++i) {
    if (const Object* surface = SurfaceAt(annotation, i, context); IsTtrs(surface))
      surfaces.push_back(surface);
  }
  return surfaces;
}

// The leaves below the first surface, depth first, each once.
std::optional<Objects> ComponentsOf(const Object* annotation, const Context& context) {
  Objects pending{SurfaceAt(annotation, 0, context)};
  if (context.part == nullptr || !Data(pending[0], "Components")) return std::nullopt;
  Objects leaves;
  std::unordered_set<const Object*> seen;
  while (!pending.empty()) {
    const Object* object = pending.back();
    pending.pop_back();
    if (object == nullptr || !seen.insert(object).second) continue;
    const Data below(object, "Components");
    if (!below) leaves.push_back(object);
    for (std::int32_t i = below.Ids(); i-- > 0;) pending.push_back(context.Reference(below.Id(i)));
  }
  return leaves;
}

std::int32_t ModeOf(const Object* annotation) {
  const Data data(annotation, "DefAnnotBloc");
  return data.Ints() < 2 ? -1 : data.Int(1) == 0 ? 1 : 2;
}

}  // namespace

CKv_ERROR CKvTPSAnnotApplicationMode::GetMode(std::int32_t& mode) const {
  return mode = ModeOf(object_), DoneIf(mode != -1);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetValue(std::int32_t& value) const {
  const std::int32_t stored = Data(object_, "DefAnnotBloc").Int(0);
  value = ModeOf(object_) == 1 && IsInside(stored, 9) ? stored : -1;
  return DoneIf(ModeOf(object_) == 1, CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetParameter(Parameter& parameter) const {
  const Data data(object_, "DefAnnotBloc");
  if (ModeOf(object_) != 1 || data.Int(0) != 8) return parameter.reset(), CKV_NOTHING_TO_RESOLVE;
  return parameter = context_->CreateParameter(context_->Literal(data.Id(0))), DoneIf(parameter != nullptr);
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetSurfaceCount(std::int32_t& count) const {
  if (ModeOf(object_) != 2) return count = 0, CKV_NOTHING_TO_RESOLVE;
  return count = CountOf(SurfacesOf(object_, *context_)), DoneIf(bool(Data(object_, "TTRSBloc")));
}

CKv_ERROR CKvTPSAnnotApplicationMode::GetSurface(std::int32_t index, Surface& surface) const {
  if (ModeOf(object_) != 2) return surface.reset(), CKV_NOTHING_TO_RESOLVE;
  return surface = context_->CreateSurface(ItemOr(SurfacesOf(object_, *context_), index)),
         DoneIf(surface != nullptr);
}

CKvTPSAnnotation::CKvTPSAnnotation(const CKvSpecObject* object, SharedContext context)
    : CKvTPSShape(object, std::move(context)),
      feature_(context_->DisplayOf(object)),
      kind_(GetAnnotationKind(object)) {}

CKv_ERROR CKvTPSAnnotation::GetAssociatedPosition(Shape& shape) const {
  return kind_ == kCapture ? CKvTPSShape::GetAssociatedPosition(shape)
                           : context_->GetAssociatedGeometry(feature_, "AssocPos", shape);
}

CKv_ERROR CKvTPSAnnotation::GetAssociatedOrientation(Shape& shape) const {
  return kind_ == kCapture ? CKvTPSShape::GetAssociatedOrientation(shape)
                           : context_->GetAssociatedGeometry(feature_, "AssocOri", shape);
}

CKv_ERROR CKvTPSAnnotation::GetLeaderStd(bool& flag) const {
  if (!IsOneOf(kind_, kText, kFlagNote, kNote, kDatum, kTolerance)) return CKV_NOTHING_TO_RESOLVE;
  flag = (kind_ == kTolerance ? IntAt(feature_, "TextGlobalParameter") & 1024
                              : IntAt(feature_, "LeaderStd", 0, 1)) != 0;
  return DoneIf(feature_ != nullptr);
}

CKv_ERROR CKvTPSAnnotation::GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>& mode) const {
  if (IsOneOf(kind_, kDatum, kDatumTarget, kCoordDimension, kWeld, kCapture)) return CKV_NOTHING_TO_RESOLVE;
  const Data isDefault(object_, "IsADefAnnotBloc");
  mode = isDefault.Int(0) != 0 && Data(object_, "DefAnnotBloc")
             ? std::make_unique<CKvTPSAnnotApplicationMode>(object_, context_)
             : nullptr;
  return DoneIf(!isDefault || isDefault.Ints() > 0);
}

CKv_ERROR CKvTPSAnnotation::GetPrincipalTPS(Collection& annotations) const {
  if (kind_ == kCapture) return CKvTPSShape::GetPrincipalTPS(annotations);
  const Data listed(object_, "CATTPSPrincipalTPSDataBloc");
  std::vector<std::unique_ptr<CKvObject>> built;
  for (std::int32_t i = 0; i < listed.Ids(); ++i) {
    if (Shape shape = context_->CreateAnnotation(context_->Reference(listed.Id(i))))
      built.push_back(std::move(shape));
  }
  return annotations = Collect(std::move(built)), listed ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSAnnotation::IsManufacturingConsumable(bool& flag) const {
  if (kind_ == kCapture || context_->release < 30 || object_->IsPrincipal())
    return CKvTPSShape::IsManufacturingConsumable(flag);
  return flag = PropertyNumber(object_, "TPSManufacturingConsumable", 1) != 0, CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetVisibility(bool& isShown) const {
  isShown = Object::IsShown(feature_ != nullptr ? feature_ : object_);
  return kind_ == kCapture ? CKV_DONE : Shown();
}

CKv_ERROR CKvTPSAnnotation::GetLayer(std::int32_t& layer) const {
  return Object::GetLayer(feature_, layer = -1), Shown();
}

CKv_ERROR CKvTPSAnnotation::GetView(std::unique_ptr<CKvTPSProjectedView>& view) const {
  view.reset();
  const Object* found = context_->ViewHolding(feature_);
  if (kind_ == kCapture) {
    const Data views(object_, "CaptureViewBloc");
    if (!views) return CKV_ATTRIBUTE_MISSING;
    if (!CKvSpecDataBlock::GetSecondLinkFlag(views.Get()) || views.Ids() == 0) return CKV_VALUE_MISSING;
    found = Object::GetDataBlockCount(object_) == 2 && views.Int(1) != 1 ? nullptr
                                                                         : context_->Reference(views.Id(0));
  }
  if (GetAnnotationKind(found) != kView) return CKV_OBJECT_MISSING;
  return view = std::make_unique<CKvTPSProjectedView>(found, context_), CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetAxis(KvTPSPlane& plane) const {
  const Object* axis = Referenced(DraftingViewOf(feature_), "AbsoluteAxis");
  plane = RealsFrom<9>(Object::IsOfType(axis, {12, 11}) ? axis : nullptr, "DataBloc");
  return DoneIf(Object::GetFather(feature_) != nullptr, CKV_OBJECT_MISSING);
}

CKv_ERROR CKvTPSAnnotation::GetLeaderCount(std::int32_t& count) const {
  return count = CountIn(feature_, "LeaderList", SpecValueKind::kObject) +
                 CountIn(feature_, "3DLeaderList", SpecValueKind::kObject),
         Shown();
}

CKv_ERROR CKvTPSAnnotation::GetLeader(std::unique_ptr<CKvTPSLeaderGeneric>& leader,
                                      std::int32_t index) const {
  leader.reset();
  if (std::int32_t count = 0; GetLeaderCount(count) != CKV_DONE || !IsInside(index, count))
    return Shown(CKV_OUT_OF_RANGE);
  const std::int32_t flat = CountIn(feature_, "LeaderList", SpecValueKind::kObject);
  const Object* object = index < flat ? Referenced(feature_, "LeaderList", index)
                                      : Referenced(feature_, "3DLeaderList", index - flat);
  leader = CreateLeader(object, context_);
  return object == nullptr ? CKV_OBJECT_MISSING : DoneIf(leader != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSAnnotation::GetGeometryCount(std::int32_t& count, bool ofComponents) const {
  if (ofComponents) {
    const auto components = ComponentsOf(object_, *context_);
    count = components ? CountOf(*components) : -1;
  } else {
    count = Data(object_, "TTRSBloc") ? std::min(CountOf(SurfacesOf(object_, *context_)), 1) : -1;
  }
  return DoneIf(count != -1);
}

CKv_ERROR CKvTPSAnnotation::GetGeometry(std::int32_t index, Surface& surface) const {
  return surface = context_->CreateSurface(ItemOr(SurfacesOf(object_, *context_), index)),
         DoneIf(surface != nullptr);
}

CKv_ERROR CKvTPSAnnotation::GetGeometricComponent(std::int32_t index,
                                                  std::unique_ptr<CKvEntity>& entity) const {
  const std::int32_t id = GeometryIdOf(ItemOr(ComponentsOf(object_, *context_).value_or(Objects{}), index));
  const auto tag = id == 0 ? std::nullopt : context_->BodyTagOf(id);
  const CKvGroup* group = tag ? context_->part->Cells().FindBodyGroupByTag(*tag) : nullptr;
  entity = group != nullptr && group->GetMemberCount() == 1 ? group->GetMember(0) : nullptr;
  if (!tag && IsConstruction(context_->Feature(id))) return CKV_CONSTRUCTION_GEOMETRY;
  return DoneIf(entity != nullptr, IsOneOf(kind_, kFlagNote, kNote) ? CKV_OBJECT_MISSING : CKV_NOTHING);
}

CKvTPSFormattedText CKvTPSAnnotation::Format(const char* rtf) const {
  return ParseFormattedRTF(ViewOf(rtf), context_->StdBlock(), IntAt(context_->standard, "Version"));
}

const Object* CKvTPSAnnotation::Subtext(std::int32_t index) const {
  return Referenced(Referenced(feature_, "SubtextList", index), "TextString");
}

std::vector<const char*> CKvTPSAnnotation::LinkedPaths() const {
  const Data links(object_,
                   Data(object_, "NoteObjectAttributeBloc") ? "NoteObjectAttributeBloc" : "FlagNoteBloc");
  std::vector<const char*> paths;
  for (std::int32_t i = 0; i < links.Ints(); ++i) {
    const char* path = context_->LinkPath(links.Int(i));
    if (path != nullptr && ViewOf(path) != "CATUnloadable") paths.push_back(path);
  }
  return paths;
}

CKv_ERROR CKvTPSAnnotation::GetPosition(std::array<double, 4>& xyShiftAngle) const {
  xyShiftAngle = {RealAt(feature_, "AnnPositionX"), RealAt(feature_, "AnnPositionY"),
                  Data(object_, "AnnotBloc").Real(0), RealAt(feature_, "AnnAngle")};
  return CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetPosition(std::int32_t& anchor, Position& position) const {
  std::int32_t anchorKind = 0;
  return GetAnchoredPosition(anchor, position, anchorKind);
}

CKv_ERROR CKvTPSAnnotation::GetAnchoredPosition(std::int32_t& anchor, Position& position,
                                                std::int32_t& anchorKind) const {
  anchor = 1;
  anchorKind = -1;
  position = {RealAt(feature_, "AnnPositionX"), RealAt(feature_, "AnnPositionY")};
  if (!IsOneOf(Object::GetTypeIndex(feature_), 191, 192, 238)) {
    const std::int32_t column = IntAt(feature_, "HorzAnchor"), row = IntAt(feature_, "VertAnchor");
    if (feature_ != nullptr && IsInside(column, 3) && IsInside(row, 3)) anchor = 3 * column + 3 - row;
  } else if (const auto stored = Object::FindInt(feature_, "AnchorPos")) {
    anchorKind = *stored >= 21 && *stored <= 29 ? 2 : 0;
    if (anchorKind == 2) anchor = *stored % 10;
  }
  return Shown();
}

CKv_ERROR CKvTPSAnnotation::GetRotation(double& angle, std::array<double, 3>& axis) const {
  const Data shifts(object_, "AnnotBloc");
  angle = 0;
  axis = {};
  for (std::int32_t i = 0; i < shifts.Reals(); ++i) angle += shifts.Real(i);
  if (angle == 0) return CKV_DONE;
  const Object* support = Referenced(DraftingViewOf(feature_), "AbsoluteAxis");
  const auto p = RealsFrom<6>(support, "DataBloc");
  axis = {p[1] * p[5] - p[2] * p[4], p[2] * p[3] - p[0] * p[5], p[0] * p[4] - p[1] * p[3]};
  return support == nullptr ? CKV_OBJECT_MISSING : DoneIf(Has(support, "DataBloc"), CKV_ATTRIBUTE_MISSING);
}

CKv_ERROR CKvTPSAnnotation::GetAngle(double& angle) const {
  angle = RealAt(feature_, "AnnAngle");
  return Shown(Has(feature_, "AnnAngle") && Object::FindValue(feature_, "AnnAngle") == nullptr
                   ? CKV_VALUE_MISSING
                   : CKV_DONE);
}

CKv_ERROR CKvTPSAnnotation::GetDisplayMode(std::int32_t& mode) const {
  return mode = ItemOr(std::array{0, 0, 0, 1, 2}, IntAt(feature_, "DisplayModeTextBox")), Shown();
}

CKv_ERROR CKvTPSAnnotation::GetTextData(TextDataStruct& data, TextStyleStruct& style) const {
  data = {};
  style = {};
  if (const CKv_ERROR status = GetAngle(data.angle); status != CKV_DONE) return status;
  data.parallelToScreen = kind_ == kCapture ? 1 : PropertyNumber(object_, "TPSDisplayParallelOnScreen", 0);
  data.shift = kind_ == kCapture ? 0 : Data(object_, "AnnotBloc").Real(0);
  data.x = RealAt(feature_, "AnnPositionX");
  data.y = RealAt(feature_, "AnnPositionY");
  data.wrappingWidth = RealAt(feature_, "WrappingWidth");
  const char* rtf = TextAt(feature_, kind_ == kWeld ? "EncodedStrings" : "RTFString");
  KvSimpleText simple = ParseRTF(ViewOf(rtf));
  data.text = std::move(simple.text);
  data.symbolFlags = std::move(simple.symbolFlags);
  data.formatted = Format(rtf);
  style = simple.style;
  style.slant = RealAt(feature_, "CharSlant");
  style.globalFlag = (IntAt(feature_, "TextGlobalParameter") >> 16 & 0xFF) == 1;
  for (auto& run : data.formatted.runs)
    run.style.slant = style.slant, run.style.globalFlag = style.globalFlag;
  return CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetTextStyle(TextStyleStruct& style) const {
  style = {};
  const Object* stored = Referenced(feature_, "TextStyle");
  if (stored == nullptr || kind_ == kTolerance) {
    const char* rtf = TextAt(feature_, kind_ == kTolerance   ? "UpperText"
                                       : kind_ == kRoughness ? "Texts"
                                                             : "RTFString");
    style = ParseRTF(ViewOf(rtf)).style;
    return Shown(
        DoneIf(rtf != nullptr, IsOneOf(kind_, kTolerance, kRoughness) ? CKV_NOTHING : CKV_OBJECT_MISSING));
  }
  if (context_->release < 11 && kind_ != kRoughness) style.scale = 0;
  style.height = RealAt(stored, "CharHeight", 0, -1);
  style.bold = IntAt(stored, "Bold", 0, -1);
  style.italic = IntAt(stored, "Italic", 0, -1);
  style.fontName = ViewOf(TextAt(stored, "PoliceName"));
  if (const auto color = Object::FindInt(stored, "Color"))
    style.color = {*color >> 24 & 0xFF, *color >> 16 & 0xFF, *color >> 8 & 0xFF};
  const std::int32_t scoring = kind_ == kCoordDimension ? IntAt(feature_, "GlobalTextScoring") : 0;
  style.underline = scoring == 1;
  style.strikeThrough = scoring == 2;
  style.overline = scoring == 3;
  return CKV_DONE;
}
