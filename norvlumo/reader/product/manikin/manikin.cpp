#include "norvlumo/reader/product/manikin/manikin.h"

#include <algorithm>

#include "norvlumo/reader/product/manikin/manikin_figure.h"
#include "norvlumo/reader/product/product_managers.h"

namespace norvlumo::assembly {
namespace {

// It follows the skeleton, so no list leads it astray.
void FillSegments(const Object* segment, std::int32_t number, Figure::SegmentTable& table) {
  table[static_cast<std::size_t>(number)] = segment;
  const auto objects = Listed(segment, "_ChildrenSegments");
  const std::vector<std::int32_t> numbers = skeleton::ChildrenOf(number);
  if (objects.size() != numbers.size()) return;
  for (std::size_t i = 0; i < numbers.size(); ++i) FillSegments(objects[i], numbers[i], table);
}

class CKvManikinInside final : public CKvManikin {
public:
  explicit CKvManikinInside(SharedFigure figure) : figure_(std::move(figure)) {}

  CKv_ERROR IsForearmModel(std::int32_t& flag) const override {
    flag = 0;
    if (figure_->reference == nullptr) return CKV_NOTHING;
    flag = figure_->ReadInt("_IsForearmModel").value_or(0);
    return CKV_DONE;
  }

  CKv_ERROR GetDisplayFlags(ManikinDisplayStruct& flags) const override {
    flags = {};
    auto word = figure_->ReadInt("_DisplayFlag");
    if (!word) word = figure_->ReadInt("_DisplayFlagBeforeHide");
    if (figure_->reference == nullptr) return CKV_NOTHING;
    const auto any = [&](int first, int count = 1) {
      return (word.value_or(0) >> first & ((1 << count) - 1)) != 0;
    };
    flags = {.bit0 = any(0),
             .bit1 = any(1),
             .bit2 = any(2),
             .bit3 = any(3),
             .bits4to6 = any(4, 3),
             .bits7to9 = any(7, 3),
             .bits10to12 = any(10, 3),
             .mode = any(16)   ? 2
                     : any(17) ? 3
                               : 1,
             .bit18 = any(18),
             .bit19 = any(19)};
    return CKV_DONE;
  }

  CKv_ERROR GetBodyNode(std::unique_ptr<CKvManikinSegmentNode>& node) const override {
    node = MakeSegmentNode(figure_, Referenced(figure_->object, "_BodyNode"));
    return node ? CKV_DONE : CKV_OBJECT_MISSING;
  }
  CKv_ERROR GetRootSegment(std::unique_ptr<CKvManikinSegment>& segment) const override {
    segment = MakeSegment(figure_, 0);
    return segment ? CKV_DONE : CKV_OBJECT_MISSING;
  }
  CKv_ERROR GetSegment(std::int32_t number, std::unique_ptr<CKvManikinSegment>& segment) const override {
    return MakeSegment(figure_, number, segment);
  }

  KvRgb GetEyesColor() const override { return Appearance("_EyesColor", {51, 107, 134}); }
  KvRgb GetLipsColor() const override { return Appearance("_LipsColor", {255, 183, 183}); }
  void GetHairColors(KvRgb& hair, KvRgb& eyebrows, KvRgb& eyelids) const override {
    constexpr KvRgb kBrown{69, 58, 44};
    hair = Appearance("_HairColor", kBrown);
    eyebrows = Appearance("_EyebrowsColor", kBrown);
    eyelids = Appearance("_EyelidsColor", kBrown);
  }

  std::unique_ptr<CKvManikinAnthro> GetAnthro() const override { return MakeAnthro(*figure_); }
  std::unique_ptr<CKvManikinVision> GetVision() const override { return MakeVision(*figure_); }
  std::unique_ptr<CKvManikinColor> GetColoring() const override { return MakeColoring(figure_); }
  CKv_ERROR GetSegmentOffsets(std::unique_ptr<CKvObjectCollection>& offsets) const override {
    return MakeSegmentOffsets(figure_, offsets);
  }
  std::unique_ptr<CKvObjectCollection> GetLoads() const override { return MakeLoads(figure_); }
  std::unique_ptr<CKvObjectCollection> GetAngularLimits() const override {
    return MakeAngularLimits(figure_);
  }
  std::unique_ptr<CKvObjectCollection> GetPrefAngles() const override {
    return MakePrefAngles(figure_, std::nullopt);
  }
  CKv_ERROR GetCustomizedJoints(std::unique_ptr<CKvObjectCollection>& joints) const override {
    joints = MakeCustomizedJoints(figure_);
    return figure_->reference == nullptr ? CKV_NOTHING : CKV_DONE;
  }

private:
  KvRgb Appearance(const char* name, KvRgb byDefault) const {
    const Object* properties = Referenced(figure_->object, "_ManikinPropertiesNode");
    return ReadColor(Referenced(properties, "_PropAppearanceNode"), name).value_or(byDefault);
  }

  SharedFigure figure_;
};

}  // namespace

Figure::Figure(const Object& itsObject, const Object* itsReference, const CKvSWKManikin& itsRecord,
               const CKvProdAsm* itsRoot)
    : object(&itsObject),
      reference(itsReference),
      record(itsRecord),
      root(itsRoot),
      nodes(Referenced(object, "_BodyNode"), "_ChildrenSegmentNodes") {
  FillSegments(Referenced(object, "_RootSegment"), 0, segments);
  FillSegments(Referenced(reference, "_RootSegment"), 0, referenceSegments);
  for (const Object* node : nodes.All()) {
    for (const Object* segment : Listed(node, "_ChildrenSegments")) {
      if (const std::int32_t number = IndexOfSegment(segment); number >= 0) {
        segmentNodes[static_cast<std::size_t>(number)] = node;
      }
    }
  }
}

std::int32_t Figure::IndexOfSegment(const Object* segment) const {
  const auto found = std::ranges::find(segments, segment);
  return segment == nullptr || found == segments.end() ? -1
                                                       : static_cast<std::int32_t>(found - segments.begin());
}

std::optional<std::int32_t> Figure::ReadInt(const char* name) const {
  const auto own = Object::FindInt(object, name);
  return own ? own : Object::FindInt(reference, name);
}

std::optional<KvRgb> ReadColor(const Object* object, const char* name) {
  const auto packed = Object::FindInt(object, name);
  if (!packed) return std::nullopt;
  return KvRgb{*packed >> 24 & 255, *packed >> 16 & 255, *packed >> 8 & 255};
}

CKv_ERROR ReadAlias(const Object* object, std::optional<std::string>& alias) {
  const bool isOne = CKvSpecVal::GetValueCount(Object::FindValue(object, "_Alias")) == 1;
  alias = isOne ? Object::FindString(object, "_Alias") : std::nullopt;
  if (object == nullptr) return CKV_NOTHING;
  return Has(object, "_Alias") ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}

bool ListsObjects(const Object* object, const char* name) {
  return CKvSpecVal::GetValueKind(Object::FindValue(object, name)) == SpecValueKind::kObject;
}

std::unique_ptr<CKvManikin> MakeManikin(const Object& object, const Object* reference,
                                        const CKvSWKManikin& record, const CKvProdAsm* root) {
  return std::make_unique<CKvManikinInside>(std::make_shared<const Figure>(object, reference, record, root));
}

}  // namespace norvlumo::assembly
