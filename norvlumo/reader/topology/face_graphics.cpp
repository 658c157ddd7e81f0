// The colour and the transparency of a face: first the tessellation's, then what the part's history tells.
#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/topology/kv_face.h"

using namespace norvlumo;

namespace {

std::int32_t TagAbove(const CKvEntity& entity, int steps) {
  const CKvEntity* owner = entity.GetOwnerAbove(steps);
  return owner != nullptr ? owner->GetTag() : kNotFound;
}

// Of a face in a solid, its group is four steps up.
constexpr int kToSkin = 1, kToHolder = 2, kToSolidGroup = 4;

bool IsInVolume(const CKvFace& face) { return IsOfType(face.GetOwnerAbove(kToHolder), entity_type::kBody); }

// Of the body record above the volume and its solid.
std::int32_t BodyTagOf(const CKvFace& face) {
  return GetGrandParentTag(face.GetOwnerAbove(kToHolder)->GetId(), face.Table());
}

bool HasUnreadableTessellation(const CKvFace& face) {
  CellGraphics* graphics = face.Document().GetCellGraphics();
  return graphics != nullptr && graphics->HasUnreadableHeader();
}

const CKvEntity* SurfaceGroupOf(const CKvFace& face) {
  for (const int steps : {kToSkin, kToHolder}) {
    if (IsOfType(face.GetOwnerAbove(steps), entity_type::kSurfaceGroup)) return face.GetOwnerAbove(steps);
  }
  return nullptr;
}

std::optional<std::uint32_t> FindFaceColorWord(const CKvFace& face, CellGraphics& graphics) {
  const auto word = graphics.FindCellColorWord(face.GetTag(), face.GetRootOwner().GetTag());
  return word ? word : graphics.FindEntityColorWord(face.GetCreatingFeatureId());
}

bool FindTessellatedColor(const CKvFace& face, KvRgb& color) {
  CellGraphics* graphics = face.Document().GetCellGraphics();
  const std::int32_t root = face.GetRootOwner().GetTag();
  return graphics != nullptr && (TakeColorOfWord(FindFaceColorWord(face, *graphics), color) ||
                                 (graphics->GetCellColor(face.GetTag(), color, 0) && IsWholeColor(color)) ||
                                 (graphics->GetCellColor(root, color, 0) && IsWholeColor(color)));
}

bool FindTessellatedTransparency(const CKvFace& face, std::int32_t& transparency) {
  CellGraphics* graphics = face.Document().GetCellGraphics();
  return graphics != nullptr &&
         (TakeTransparencyOfWord(FindFaceColorWord(face, *graphics), transparency) ||
          graphics->GetCellTransparency(face.GetTag(), transparency, 0) ||
          graphics->GetCellTransparency(face.GetRootOwner().GetTag(), transparency, 0));
}

// The colour or the transparency of a face that has an owner, from the naming stream.
template <typename Value>
Value FindCellValue(const CKvFace& face, Value (CellNaming::*ofCell)(std::int32_t, std::int32_t),
                    Value (CellNaming::*ofFeature)(std::int32_t, VisualKind), const Value& unset) {
  CellNaming& naming = face.Document().GetCellNaming();
  const CKvEntity* holder = face.GetOwnerAbove(kToHolder);
  const std::int32_t skin = TagAbove(face, kToSkin);
  if (IsOfType(holder, entity_type::kSurfaceGroup)) {
    const Value value = (naming.*ofCell)(holder->GetTag(), face.GetTag());
    return value != unset ? value : (naming.*ofFeature)(skin, VisualKind::kMesh);
  }
  if (holder != nullptr) return (naming.*ofCell)(TagAbove(face, kToSolidGroup), face.GetTag());
  if (IsOfType(face.GetParent(), entity_type::kSurfaceGroup)) return (naming.*ofCell)(skin, face.GetTag());
  return (naming.*ofFeature)(skin, face.HasBoundedDomain() ? VisualKind::kMesh : VisualKind::kLine);
}

KvRgb FindCellColor(const CKvFace& face) {
  return FindCellValue(face, &CellNaming::GetCellColor, &CellNaming::GetFeatureColor, kMissingColor);
}

KvRgb VisuColorInSurfaceGroup(const CKvFace& face, KvColorSource& source) {
  constexpr std::int32_t kVersionWithForms = 15;
  CellNaming& naming = face.Document().GetCellNaming();
  const std::int32_t group = TagAbove(face, kToHolder);
  if (IsOfType(face.GetParent(), entity_type::kSurfaceGroup)) return naming.GetCellColor(0, face.GetTag());
  if (!face.HasBoundedDomain()) return naming.GetFeatureColor(group, VisualKind::kLine);
  const CellNaming::ColorRecord record = naming.GetCellColorRecord(group, face);
  const bool isWithheld = record.form == 1 && naming.GetStreamVersion() == kVersionWithForms;
  source = isWithheld ? KvColorSource::kBodyDefault : record.source;
  return source == KvColorSource::kBodyDefault ? kPresetSurfaceColor : record.color;
}

// That of its group.
const CKvSpecObject* FeatureOf(const CKvFace& face) {
  return CKvSpecBlock::FindFeature(face.Document().GetPartBlock(),
                                   static_cast<std::uint32_t>(face.GetCreatingFeatureId()));
}

struct HistoryColor {
  KvRgb color = kMissingColor;
  KvColorSource source{};
  bool isPreset = true;  // nobody has chosen it

  bool Take(KvRgb& taken) const {
    if (isPreset || !IsWholeColor(color)) return false;
    taken = color;
    return true;
  }
};

// For a face that the tessellation does not have: who coloured it, else who coloured what holds its feature.
HistoryColor FindColorInHistory(const CKvFace& face) {
  HistoryColor found;
  bool isSet = false;
  const KvColorSource& source = found.source;
  face.GetVisuColor(found.color, isSet, found.source);
  // Of ordered sets in each other it tells the outermost, but the nearest wins.
  const bool isOfSet = source == KvColorSource::kBody && !IsInVolume(face);
  const bool isChosen = source != KvColorSource::kBodyDefault && source != KvColorSource::kSetDefault;
  const bool isInherited = (!isChosen || isOfSet) && face.HasBoundedDomain();
  found.isPreset =
      isInherited && !CKvSpecObject::FindMeshColor(FeatureOf(face), found.color, true) && !isOfSet;
  return found;
}

bool TakeTransparencyOfHistory(const CKvFace& face, std::int32_t& transparency) {
  CellNaming& naming = face.Document().GetCellNaming();
  const std::int32_t root = face.GetRootOwner().GetTag();
  const std::int32_t ofCell =
      naming.FindTransparency(root, face).value_or(naming.GetCellTransparency(root, face.GetTag()));
  if (ofCell == -1) return CKvSpecObject::FindMeshTransparency(FeatureOf(face), transparency, true);
  transparency = ofCell;
  return true;
}

// Older documents keep no graphics for the faces of solids in their tessellation.
constexpr Release kFirstWithFaceGraphics = kR6;

}  // namespace

std::int32_t CKvFace::GetColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = {243, 254, 255};
  if (!AreGraphicsLoaded()) return 0;
  EntityContext& document = Document();
  if (document.ShouldUseCgrGeometry()) {
    color = FindColorInHistory(*this).color;
    isSet = IsWholeColor(color);
    return 1;
  }
  const bool hasDefaults = Table().release >= kFirstWithDefaultColors;
  EntityFeatures& features = document.GetEntityFeatures();
  if (IsInVolume(*this)) {
    HistoryColor history;
    isSet = (Table().release >= kFirstWithFaceGraphics && FindTessellatedColor(*this, color)) ||
            (history = FindColorInHistory(*this)).Take(color) ||
            document.GetCellNaming().GetCellFeatureColor(GetTag(), BodyTagOf(*this), color) ||
            GetCellColor(color);
    if (isSet) return 1;
    color = history.source == KvColorSource::kSetDefault ? history.color
            : hasDefaults                                ? features.GetDefaultColors().solid
                                                         : kPresetSolidColor;
    return 1;
  }
  if (SurfaceGroupOf(*this) == nullptr) return 0;
  color = kPresetSurfaceColor;
  if (HasUnreadableTessellation(*this)) return 0;
  isSet = FindTessellatedColor(*this, color) || FindColorInHistory(*this).Take(color);
  if (!isSet && hasDefaults) color = features.GetDefaultColors().surface;
  return 1;
}

bool CKvFace::GetTransparency(std::int32_t& transparency) const {
  transparency = 0;
  if (!AreGraphicsLoaded()) return false;
  const bool isInVolume = IsInVolume(*this) && Table().release >= kFirstWithFaceGraphics;
  if (!isInVolume && !Document().ShouldUseCgrGeometry() &&
      (SurfaceGroupOf(*this) == nullptr || HasUnreadableTessellation(*this))) {
    return false;
  }
  const bool isFound =
      FindTessellatedTransparency(*this, transparency) || TakeTransparencyOfHistory(*this, transparency) ||
      (isInVolume &&
       Document().GetCellNaming().GetCellFeatureTransparency(GetTag(), BodyTagOf(*this), transparency));
  if (!isFound) transparency = 0;
  return true;
}

bool CKvFace::GetCellColor(KvRgb& color) const {
  color = kPresetSurfaceColor;
  if (!AreGraphicsLoaded() || GetParent() == nullptr) return false;
  color = FindCellColor(*this);
  return color != kMissingColor;
}

bool CKvFace::GetCellTransparency(std::int32_t& transparency) const {
  transparency = 0;
  if (!AreGraphicsLoaded() || GetParent() == nullptr) return false;
  transparency = FindCellValue<std::int32_t>(*this, &CellNaming::GetCellTransparency,
                                             &CellNaming::GetFeatureTransparency, -1);
  return transparency != -1;
}

std::int32_t CKvFace::GetVisuColor(KvRgb& color, bool& isSet) const {
  KvColorSource source{};
  return GetVisuColor(color, isSet, source);
}

std::int32_t CKvFace::GetVisuColor(KvRgb& color, bool& isSet, KvColorSource& source) const {
  isSet = false;
  source = KvColorSource::kBodyDefault;
  color = kMissingColor;
  if (!AreGraphicsLoaded()) return -1;
  if (GetParent() == nullptr) return -2;
  const CKvEntity* holder = GetOwnerAbove(kToHolder);
  if (holder == nullptr) {
    color = FindCellColor(*this);
  } else if (IsOfType(holder, entity_type::kSurfaceGroup)) {
    color = VisuColorInSurfaceGroup(*this, source);
  } else {
    const std::int32_t scope = TagAbove(*this, holder->GetParent() != nullptr ? kToSolidGroup : kToHolder);
    if (const auto record = Document().GetCellNaming().GetCellColorWord(scope, *this)) {
      color = record->color;
      source = record->source;
    }
  }
  isSet = color != kMissingColor;
  return 1;
}
