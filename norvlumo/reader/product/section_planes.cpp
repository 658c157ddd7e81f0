#include "norvlumo/reader/product/section_planes.h"

#include <algorithm>

#include "norvlumo/reader/core/base/stream_decoding.h"
#include "norvlumo/reader/product/product_managers.h"

namespace norvlumo::assembly {
namespace {

CKv_ERROR StatusOf(const Object* object, const char* name) {
  return Has(object, name) ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR ReadMode(const Object* object, const char* name, std::int32_t index, std::int32_t& mode) {
  mode = CKvSpecVal::GetInt(Object::FindValue(object, name), index);
  return StatusOf(object, name);
}

void CollectSelection(const Object* group, std::vector<std::int32_t>& ids) {
  const CKvSpecAttribute* members = Object::FindAttribute(group, "explicit_in");
  for (std::int32_t i = 0; i < CKvSpecAttribute::GetRawDataCount(members); ++i) {
    ids.push_back(CKvRawData::GetReferencedId(CKvSpecAttribute::GetRawData(members, i)));
  }
}

// What the object does not tell stays.
void ReadResultGraphics(const Object* object, SectionResultGraphicsStruct& graphics) {
  if (KvRgb color; Object::FindMeshColor(object, color, false)) graphics.meshColor = color;
  if (KvRgb color; Object::GetLineColor(object, color)) graphics.lineColor = color;
  if (std::int32_t type = 0; Object::GetLineType(object, type)) graphics.lineType = type;
  if (std::int32_t width = 0; Object::GetLineThickness(object, width)) graphics.lineThickness = width;
  graphics.shown = Object::IsShown(object);
  Object::FindLayer(object, graphics.layer);
}

class CKvSectionPlaneInside final : public CKvSectionPlane {
public:
  CKvSectionPlaneInside(const Object* plane, const CKvProdApp& document)
      : plane_(plane), result_(Referenced(plane, "SectionResult")), document_(document) {}

  CKv_ERROR GetName(const char*& name) const override {
    const bool isRenamed =
        Object::IsOfType(result_, spec_type::kSectionResult) && NameOf(result_) != "SECTION_RESULT";
    name = Object::GetName(isRenamed ? result_ : plane_);
    return result_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
  }

  CKv_ERROR GetGraphicProperties(SectionPlaneGraphicsStruct& graphics) const override {
    graphics = {.planeName = Object::GetName(plane_), .planeShown = Object::IsShown(plane_)};
    Object::FindLayer(plane_, graphics.planeLayer);
    if (result_ == nullptr) return CKV_OBJECT_MISSING;
    SectionResultGraphicsStruct result{.meshColor = kUnsetColor, .lineColor = kUnsetColor};
    ReadResultGraphics(result_, result);
    graphics.resultMeshColor = result.meshColor;
    graphics.resultName = Object::GetName(result_);
    graphics.resultShown = result.shown;
    graphics.resultLineColor = result.lineColor;
    graphics.resultLineType = result.lineType;
    graphics.resultLineThickness = result.lineThickness;
    graphics.resultLayer = result.layer;
    return CKV_DONE;
  }

  CKv_ERROR GetSelection(std::string& text, std::vector<std::int32_t>& ids) const override {
    text.clear();
    ids.clear();
    if (Object::FindValue(plane_, "SectionPlaneList") == nullptr) return CKV_OBJECT_MISSING;
    if (Listed(plane_, "SectionPlaneList").empty()) return CollectLinkedSelections(text, ids);
    const Object* group = Referenced(plane_, "SectionPlaneList");
    if (!Has(group, "explicit_in")) return CKV_OBJECT_MISSING;
    CollectSelection(group, ids);
    text = ids.empty() ? "No selection"
                       : std::to_string(ids.size()) + (ids.size() == 1 ? " product" : " products");
    return CKV_DONE;
  }

  CKv_ERROR GetHeight(double& height) const override { return ReadLength("SectionPlaneHeight", height); }
  CKv_ERROR GetWidth(double& width) const override { return ReadLength("SectionPlaneWidth", width); }
  CKv_ERROR GetThickness(double& thickness) const override {
    return ReadLength("SectionPlaneThickness", thickness);
  }

  CKv_ERROR GetPosition(std::array<double, 3>& origin, std::array<double, 9>& axes) const override {
    origin = {};
    axes = {};
    if (const auto reals = RealsOf(plane_, "SectionPlanePos"); reals.size() == axes.size() + origin.size()) {
      std::ranges::copy(reals.first(axes.size()), axes.begin());
      std::ranges::copy(reals.last(origin.size()), origin.begin());
    }
    return StatusOf(plane_, "SectionPlanePos");
  }

  CKv_ERROR GetPlaneMode1(std::int32_t& mode) const override {
    return ReadMode(plane_, "SectionPlaneModes", 1, mode);
  }
  CKv_ERROR GetPlaneMode3(std::int32_t& mode) const override {
    return ReadMode(plane_, "SectionPlaneModes", 3, mode);
  }
  CKv_ERROR GetCutMode(std::int32_t& mode) const override {
    constexpr std::int32_t kFrozen = 3;
    const CKv_ERROR status = ReadMode(plane_, "SectionPlaneModes", 2, mode);
    std::int32_t freezeMode = 0;
    ReadMode(result_, "FreezeMode", 0, freezeMode);
    if (mode != -1 && freezeMode == 1) mode = kFrozen;
    return status;
  }

  CKv_ERROR GetResultMode2(std::int32_t& mode) const override {
    return ReadMode(result_, "SectionResultModes", 2, mode);
  }
  CKv_ERROR GetResultMode1(std::int32_t& mode) const override {
    GetResultMode2(mode);
    return ReadMode(result_, "SectionResultModes", mode == 0 ? -1 : 1, mode);
  }
  CKv_ERROR GetResultVisuLow(std::int32_t& flag) const override { return ReadVisuDigit(1, flag); }
  CKv_ERROR GetResultVisuHigh(std::int32_t& flag) const override { return ReadVisuDigit(10, flag); }

  CKv_ERROR GetGridValues(SectionGridStruct& grid) const override {
    grid = {};
    std::int32_t mode = -1;
    GetResultMode1(mode);
    if (mode != 1) return CKV_DONE;
    if (const auto values = RealsOf(result_, "GridValues"); values.size() == 5) {
      grid = {TruncateToInt(values[0]), TruncateToInt(values[1]), values[2] == 1.0, values[3], values[4]};
    }
    return StatusOf(result_, "GridValues");
  }

  CKv_ERROR GetResultCount(std::int32_t& count) const override {
    count = CountOf(Listed(result_, "SectionResultList"));
    if (count == 0) count = -1;
    return StatusOf(result_, "SectionResultList");
  }

  CKv_ERROR GetResultProductId(std::int32_t index, std::int32_t& id) const override {
    id = -1;
    return WithEntry(index, [&](const Object* entry) {
      if (RawLinkOf(entry, "InterfPathElem2") == nullptr) return CKV_OBJECT_MISSING;
      id = RawIdOf(entry, "InterfPathElem2");
      return CKV_DONE;
    });
  }

  // The third real counts those that follow.
  CKv_ERROR GetResultCoordinates(std::int32_t index, std::vector<double>& values) const override {
    values.clear();
    return WithEntry(index, [&](const Object* entry) {
      const auto reals = RealsOf(entry, "InterfCoord");
      if (reals.size() < 2) return CKV_DONE;
      const std::int32_t count = reals.size() > 2 ? TruncateToInt(reals[2]) : -1;
      if (count < 0) return CKV_OBJECT_MISSING;
      const auto rest = reals.subspan(3);
      values.assign(rest.begin(), rest.begin() + std::min(count, CountOf(rest)));
      return CKV_DONE;
    });
  }

  CKv_ERROR GetResultGraphicProperties(std::int32_t index,
                                       SectionResultGraphicsStruct& graphics) const override {
    graphics = {};
    return WithEntry(index, [&](const Object* entry) {
      ReadResultGraphics(entry, graphics);
      if (const auto infos = IntegersOf(entry, "InterfInfos"); infos.size() >= 3)
        graphics.meshColor = {infos[0], infos[1], infos[2]};
      return CKV_DONE;
    });
  }

  // Each number is stored negated, and a 0 ends them. A damaged file may claim more points than there are.
  CKv_ERROR GetResultLineSizes(std::int32_t index, std::vector<std::int32_t>& sizes) const override {
    sizes.clear();
    std::vector<double> coordinates;
    GetResultCoordinates(index, coordinates);
    return WithEntry(index, [&](const Object* entry) {
      std::int32_t left = CountOf(coordinates) / 3;
      for (const std::int32_t stored : IntegersOf(entry, "InterfNbPt")) {
        if (stored >= 0 || left == 0) break;
        sizes.push_back(stored < -left ? left : -stored);
        left -= sizes.back();
      }
      return StatusOf(entry, "InterfNbPt");
    });
  }

private:
  CKv_ERROR ReadLength(const char* name, double& length) const {
    length = FirstRealOf(plane_, name).value_or(0);
    return StatusOf(plane_, name);
  }

  // The mode is two decimal digits, each 0 or 1.
  CKv_ERROR ReadVisuDigit(std::int32_t digit, std::int32_t& flag) const {
    const auto mode = Object::FindInt(result_, "ResultVisuMode");
    flag = mode ? *mode == digit || *mode == 11 : -1;
    return StatusOf(result_, "ResultVisuMode");
  }

  template <typename Read>
  CKv_ERROR WithEntry(std::int32_t index, Read read) const {
    std::int32_t count = -1;
    GetResultCount(count);
    if (index < 0 || index > count) return CKV_OUT_OF_RANGE;
    const Object* entry = ObjectAt(Listed(result_, "SectionResultList"), index);
    return entry == nullptr ? CKV_OBJECT_MISSING : read(entry);
  }

  // A group of "CATSimListCont" with the groups inside it.
  CKv_ERROR CollectLinkedSelections(std::string& text, std::vector<std::int32_t>& ids) const {
    const auto container = ContainerOf(BytesOf(RawLinkOf(plane_, "SectionPlaneList")));
    if (!container || container != document_.GetIdentifier(ContainerSlot::kSimulationLists)) return CKV_DONE;
    const Object* top = ObjectWithId(document_.GetBlock(ContainerSlot::kSimulationLists),
                                     RawIdOf(plane_, "SectionPlaneList"));
    if (top == nullptr) return CKV_OBJECT_MISSING;
    const ObjectTree groups(top, "links_list");
    for (const Object* group : groups.All()) CollectSelection(group, ids);
    text = NameOf(top);
    if (top->GetInstanceNumber() != 0) text += '.' + std::to_string(top->GetInstanceNumber());
    return CKV_DONE;
  }

  const Object* plane_;
  const Object* result_;
  const CKvProdApp& document_;
};

class CKvSectionPlaneFactoryInside final : public CKvSectionPlaneFactory {
public:
  explicit CKvSectionPlaneFactoryInside(const CKvProdApp& document)
      : document_(document),
        planes_(FeaturesOfType(document.GetBlock(ContainerSlot::kSections), spec_type::kSectionPlane)) {}

  std::int32_t GetCount() const override { return CountOf(planes_); }
  std::unique_ptr<CKvSectionPlane> GetSectionPlane(std::int32_t index) const override {
    const Object* plane = ObjectAt(planes_, index);
    return plane == nullptr ? nullptr : std::make_unique<CKvSectionPlaneInside>(plane, document_);
  }

private:
  const CKvProdApp& document_;
  Objects planes_;
};

}  // namespace

std::unique_ptr<CKvSectionPlaneFactory> MakeSectionPlaneFactory(const CKvProdAsm& node) {
  if (node.GetLoader()->GetBlock(ContainerSlot::kSections) == nullptr) return nullptr;
  return std::make_unique<CKvSectionPlaneFactoryInside>(*node.GetLoader());
}

}  // namespace norvlumo::assembly
