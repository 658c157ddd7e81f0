#include <algorithm>
#include <charconv>
#include <map>

#include "norvlumo/reader/product/manikin/manikin_figure.h"

namespace norvlumo::assembly {
namespace {

// By the memo of the anthropometric database.
constexpr std::pair<std::string_view, const char*> kPopulations[] = {
    {"9ad832be-4f22-11d3-8048-005004d3fe74", "American"},
    {"be6ced7d-5ba9-4ccb-9854-72f86bd3beaf", "Canadian"},
    {"fc9a13f6-871e-4da1-92b8-3855cb7b3eb0", "Chinese"},
    {"25b4989e-82b3-11d5-9cb9-0060b0d00b55", "French"},
    {"e6843ad4-b7c4-4ed1-85f3-c833c47565c8", "German"},
    {"44fe4e58-7f7e-11d5-bc0d-0060b0d00b55", "Japanese"},
    {"82bc63c4-82b2-11d5-bce8-0060b0d00b55", "Korean"},
};

std::optional<std::string> MemoTextOf(const CKvSWKPart& record) {
  const auto* memo = record.First<CKvSWKMemo>();
  return memo == nullptr ? std::nullopt : memo->text;
}

// The records of a class in the manikin's list of them.
template <typename List, typename Record>
std::vector<const Record*> RecordsOf(const Figure& figure) {
  const List* list = figure.record.First<List>();
  return list == nullptr ? std::vector<const Record*>{} : list->template All<Record>();
}

// Two digits for each byte; nothing for other letters.
std::optional<std::vector<std::uint8_t>> BytesOfHex(std::string_view hex) {
  std::vector<std::uint8_t> bytes(hex.size() / 2);
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    const char* digits = hex.data() + 2 * i;
    if (std::from_chars(digits, digits + 2, bytes[i], 16).ptr != digits + 2) return std::nullopt;
  }
  return bytes;
}

// A property that is a spec object, which a damaged document can lack.
template <typename Interface>
class PropertyOf : public Interface {
public:
  PropertyOf(SharedFigure figure, const Object* object) : figure_(std::move(figure)), object_(object) {}

protected:
  std::int32_t Int(const char* name) const { return Object::FindInt(object_, name).value_or(-1); }
  std::unique_ptr<CKvManikinSegment> Segment(const char* name) const {
    return MakeSegment(figure_, Int(name));
  }
  CKv_ERROR Status() const { return object_ == nullptr ? CKV_NOTHING : CKV_DONE; }
  CKv_ERROR ReadActivity(std::int32_t& flag) const {
    flag = object_ == nullptr ? 1 : Int("_Active");
    return Status();
  }

  SharedFigure figure_;
  const Object* object_;
};

template <typename Property>
std::unique_ptr<CKvObjectCollection> PropertiesOf(const SharedFigure& figure, const Object* owner,
                                                  const char* list) {
  return CollectionOf(Listed(owner, list),
                      [&](const Object* object) { return std::make_unique<Property>(figure, object); });
}

class CKvManikinAnthroVariableInside final : public CKvManikinAnthroVariable {
public:
  explicit CKvManikinAnthroVariableInside(const CKvSWKAnthroVariable* record) : record_(*record) {}

  std::int32_t GetNumber() const override { return record_.number; }
  double GetValue() const override { return record_.value * 10; }

private:
  const CKvSWKAnthroVariable& record_;
};

class CKvManikinAnthroInside final : public CKvManikinAnthro {
public:
  CKvManikinAnthroInside(const CKvSWKAnthropometry& record, const CKvSWKAnthroDBReference& database)
      : record_(record), database_(database) {}

  std::unique_ptr<CKvObjectCollection> GetVariables() const override {
    return CollectionOf(record_.All<CKvSWKAnthroVariable>(), [](const auto* variable) {
      return std::make_unique<CKvManikinAnthroVariableInside>(variable);
    });
  }
  std::int32_t GetCategory() const override { return record_.category >= 0 ? record_.category : 1; }
  const char* GetPopulation() const override {
    const std::optional<std::string> memo = MemoTextOf(database_);
    const auto* row = std::ranges::find_if(kPopulations, [&](const auto& one) { return memo == one.first; });
    return (row == std::end(kPopulations) ? kPopulations[0] : *row).second;
  }

private:
  const CKvSWKAnthropometry& record_;
  const CKvSWKAnthroDBReference& database_;
};

class CKvManikinVisionInside final : public CKvManikinVision {
public:
  CKvManikinVisionInside(const CKvSWKVision& record, const Object* object)
      : record_(record), object_(object) {}

  std::int32_t GetVisionType() const override {
    return record_.type >= 0 && record_.type <= 4 ? record_.type : 0;
  }

  ManikinVisionStruct GetVisionData() const override {
    using Vision = ManikinVisionStruct;
    constexpr std::pair<const char*, std::int32_t Vision::*> kVisibilities[] = {
        {"_PeriphericContourVisibilityWnd", &Vision::peripheralContourVisible},
        {"_TitleVisibilityWnd", &Vision::titleVisible},
        {"_CentralSpotVisibilityWnd", &Vision::centralSpotVisible},
        {"_BlindSpotVisibilityWnd", &Vision::blindSpotVisible}};
    constexpr int kViewModeBits[] = {0, 1, 2, 3, 5, 6, 7, 10};

    Vision vision{.values = record_.values};
    if (const double scale = FirstRealOf(object_, "_ScaleWndSpec").value_or(-1); scale != -1)
      vision.scale = scale;
    for (const auto& [name, field] : kVisibilities) {
      if (const std::int32_t flag = Object::FindInt(object_, name).value_or(-1); flag != -1)
        vision.*field = flag;
    }
    const std::int32_t mode = Object::FindInt(object_, "_ViewModeWnd").value_or(-1);
    std::ranges::transform(kViewModeBits, vision.viewModeBits.begin(),
                           [&](int bit) { return (mode >> bit & 1) != 0; });
    return vision;
  }

private:
  const CKvSWKVision& record_;
  const Object* object_;
};

class CKvManikinPrefAngleInside final : public CKvManikinPrefAngle {
public:
  using Record = std::shared_ptr<const CKvSWKPrefAngle>;
  CKvManikinPrefAngleInside(SharedFigure figure, Record record)
      : figure_(std::move(figure)), record_(std::move(record)) {}

  std::int32_t GetSubIndex() const override { return record_->subIndex; }
  std::optional<std::string> GetName() const override { return record_->name; }
  KvRgb GetColor() const override { return record_->color; }
  double GetValue() const override { return record_->value; }
  double GetSecondAngle() const override { return record_->secondAngle; }
  double GetFirstAngle() const override { return record_->firstAngle; }
  std::optional<std::string> GetMemoText() const override { return MemoTextOf(*record_); }
  std::unique_ptr<CKvManikinSegment> GetSegment() const override {
    return MakeSegment(figure_, record_->segment);
  }

private:
  SharedFigure figure_;
  Record record_;
};

class CKvManikinCustomizedJointInside final : public PropertyOf<CKvManikinCustomizedJoint> {
public:
  using PropertyOf::PropertyOf;

  CKv_ERROR GetFirstSegment(std::unique_ptr<CKvManikinSegment>& segment) const override {
    return ReadSegment("_FirstShortName", segment);
  }
  CKv_ERROR GetSecondSegment(std::unique_ptr<CKvManikinSegment>& segment) const override {
    return ReadSegment("_SecondShortName", segment);
  }

  CKv_ERROR GetPrefAngles(std::unique_ptr<CKvObjectCollection>& angles) const override {
    angles.reset();
    const CKvSpecVal* texts = Object::FindValue(object_, "_PrefAngleList");
    // A list names a long text in one byte, again and again.
    std::map<const char*, CKvManikinPrefAngleInside::Record> read;
    std::vector<CKvManikinPrefAngleInside::Record> records;
    for (std::int32_t i = 0; i < CKvSpecVal::CountOfKind(texts, SpecValueKind::kString); ++i) {
      const char* text = CKvSpecVal::GetText(texts, i);
      auto& record = read[text];
      if (const auto bytes = record || text == nullptr ? std::nullopt : BytesOfHex(text))
        record = ReadSWKPrefAngle(*bytes);
      if (!record) return CKV_NOTHING;
      records.push_back(record);
    }
    angles = CollectionOf(
        records, [&](const auto& one) { return std::make_unique<CKvManikinPrefAngleInside>(figure_, one); });
    return Status();
  }

private:
  CKv_ERROR ReadSegment(const char* name, std::unique_ptr<CKvManikinSegment>& segment) const {
    const CKv_ERROR status = MakeSegment(figure_, Int(name), segment);
    return object_ == nullptr ? CKV_NOTHING : status;
  }
};

class CKvManikinColorInside final : public CKvManikinColor {
public:
  explicit CKvManikinColorInside(SharedFigure figure) : figure_(std::move(figure)) {}

  std::int32_t IsColoringActive() const override { return Setting("_ColoringActive"); }
  std::int32_t GetAnalysisType() const override {
    return figure_->ReadInt("_AnalysisTypeForColoring").value_or(kPreferredAngles);
  }
  std::int32_t GetShowColor() const override { return OfAnalysis("_ShowPrefAnglesColor", "_ShowRULAColor"); }
  std::int32_t GetDofColored() const override { return Setting("_DOFColored"); }
  std::int32_t GetRulaTypeColored() const override { return Setting("_RULATypeColored"); }
  std::int32_t GetObjectToColor() const override {
    return OfAnalysis("_ObjectToColor", "_ObjectToColorRULA");
  }

  CKv_ERROR GetColoredPrefAngles(std::int32_t selector,
                                 std::unique_ptr<CKvObjectCollection>& angles) const override {
    static constexpr std::array kSegments{24, 4, 9};
    static constexpr std::array kDofs{"_DOF0", "_DOF1", "_DOF2"};
    angles.reset();
    if (GetAnalysisType() == kRula) return CKV_NOTHING_TO_RESOLVE;
    const int* number = ElementAt(kSegments, selector);
    const char* const* dofName =
        ElementAt(kDofs, Object::FindInt(figure_->object, "_DOFColored").value_or(-1));
    if (number == nullptr || dofName == nullptr) return CKV_NOTHING;
    const Object* segment =
        ObjectAt(figure_->segments[0] ? figure_->segments : figure_->referenceSegments, *number);
    const Object* dof = Referenced(segment, *dofName);
    if (dof == nullptr) return CKV_NOTHING;

    const std::int32_t start = Object::FindInt(dof, "_StartSegmentNameOfCustomizedJoint").value_or(-1);
    const std::int32_t end = Object::FindInt(dof, "_EndSegmentNameOfCustomizedJoint").value_or(-1);
    if (start == -1 || end == -1) {
      angles = MakePrefAngles(figure_, *number);
      return figure_->record.First<CKvSWKPrefAngles>() == nullptr ? CKV_NOTHING : CKV_DONE;
    }
    for (const Object* joint : Listed(figure_->reference, "_CustomizedJoint")) {
      if (Object::FindInt(joint, "_FirstShortName") == start &&
          Object::FindInt(joint, "_SecondShortName") == end) {
        return CKvManikinCustomizedJointInside(figure_, joint).GetPrefAngles(angles);
      }
    }
    return CKV_NOTHING;
  }

private:
  std::int32_t Setting(const char* name) const { return figure_->ReadInt(name).value_or(0); }
  std::int32_t OfAnalysis(const char* ofAngles, const char* ofRula) const {
    const std::int32_t type = GetAnalysisType();
    return type == kPreferredAngles ? Setting(ofAngles) : type == kRula ? Setting(ofRula) : 0;
  }

  SharedFigure figure_;
};

class CKvManikinLoadInside final : public PropertyOf<CKvManikinLoad> {
public:
  using PropertyOf::PropertyOf;

  CKv_ERROR GetAlias(std::optional<std::string>& alias) const override { return ReadAlias(object_, alias); }
  CKv_ERROR GetMagnitudes(ManikinSides& sides) const override {
    return ReadSides("_LeftMagnitude", "_RightMagnitude", sides);
  }
  CKv_ERROR GetElevations(ManikinSides& sides) const override {
    return ReadSides("_LeftElevation", "_RightElevation", sides);
  }
  CKv_ERROR GetDeviations(ManikinSides& sides) const override {
    return ReadSides("_LeftDeviation", "_RightDeviation", sides);
  }
  CKv_ERROR IsActive(std::int32_t& flag) const override { return ReadActivity(flag); }
  std::unique_ptr<CKvManikinSegment> GetSegment() const override { return Segment("_SegmentIndex"); }

  CKv_ERROR IsSymmetric(std::int32_t& flag) const override {
    constexpr std::int32_t kWithoutSides[] = {1, 9, 24};
    flag = 0;
    const auto segment = GetSegment();
    if (!segment) return CKV_NOTHING;
    if (std::ranges::count(kWithoutSides, segment->GetNumber()) > 0) return CKV_NOTHING_TO_RESOLVE;
    flag = Int("_Symetric");
    return CKV_DONE;
  }

private:
  CKv_ERROR ReadSides(const char* left, const char* right, ManikinSides& sides) const {
    const double absent = object_ == nullptr ? 0 : -1;
    sides = {FirstRealOf(object_, left).value_or(absent), FirstRealOf(object_, right).value_or(absent)};
    return Status();
  }
};

class CKvManikinAngularLimitInside final : public CKvManikinAngularLimit {
public:
  CKvManikinAngularLimitInside(SharedFigure figure, const CKvSWKJointLimitsVariable* record)
      : figure_(std::move(figure)), record_(*record) {}

  CKv_ERROR GetSegment(std::unique_ptr<CKvManikinSegment>& segment) const override {
    return MakeSegment(figure_, record_.segment, segment);
  }
  std::int32_t GetSubIndex() const override { return record_.subIndex; }
  double GetPositiveLimit() const override { return record_.positiveLimit; }
  double GetNegativeLimit() const override { return record_.negativeLimit; }

private:
  SharedFigure figure_;
  const CKvSWKJointLimitsVariable& record_;
};

class CKvManikinSegOffsetInside final : public PropertyOf<CKvManikinSegOffset> {
public:
  using PropertyOf::PropertyOf;

  CKv_ERROR GetAlias(std::optional<std::string>& alias) const override { return ReadAlias(object_, alias); }
  std::unique_ptr<CKvManikinSegment> GetSegment() const override { return Segment("_ShortName"); }
  CKv_ERROR IsActive(std::int32_t& flag) const override { return ReadActivity(flag); }
  CKv_ERROR GetOffsetAxis(KvPlacement& axis) const override {
    axis = {};
    if (object_ == nullptr) return CKV_NOTHING;
    const auto reals = RealsOf(object_, "_OffsetAxis");
    std::copy_n(reals.begin(), std::min(reals.size(), axis.size()), axis.begin());
    return Has(object_, "_OffsetAxis") ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
  }
};

}  // namespace

std::unique_ptr<CKvManikinAnthro> MakeAnthro(const Figure& figure) {
  const auto* record = figure.record.First<CKvSWKAnthropometry>();
  const auto* database = figure.record.First<CKvSWKAnthroDBReference>();
  return record == nullptr || database == nullptr
             ? nullptr
             : std::make_unique<CKvManikinAnthroInside>(*record, *database);
}

std::unique_ptr<CKvManikinVision> MakeVision(const Figure& figure) {
  const auto* record = figure.record.First<CKvSWKVision>();
  const Object* object = Referenced(figure.object, "_Vision");
  return record == nullptr || object == nullptr ? nullptr
                                                : std::make_unique<CKvManikinVisionInside>(*record, object);
}

std::unique_ptr<CKvManikinColor> MakeColoring(const SharedFigure& figure) {
  return figure->reference == nullptr ? nullptr : std::make_unique<CKvManikinColorInside>(figure);
}

CKv_ERROR MakeSegmentOffsets(const SharedFigure& figure, std::unique_ptr<CKvObjectCollection>& offsets) {
  const Object* node =
      Referenced(Referenced(figure->object, "_ManikinSettingsNode"), "_PropSegmentsOffsetsNode");
  offsets = PropertiesOf<CKvManikinSegOffsetInside>(figure, node, "_SegmentOffsets");
  return !Has(node, "_SegmentOffsets") || ListsObjects(node, "_SegmentOffsets") ? CKV_DONE : CKV_NOTHING;
}

std::unique_ptr<CKvObjectCollection> MakeLoads(const SharedFigure& figure) {
  return PropertiesOf<CKvManikinLoadInside>(figure, Referenced(figure->object, "_LoadNode"), "_Loads");
}

std::unique_ptr<CKvObjectCollection> MakeCustomizedJoints(const SharedFigure& figure) {
  return PropertiesOf<CKvManikinCustomizedJointInside>(figure, figure->reference, "_CustomizedJoint");
}

std::unique_ptr<CKvObjectCollection> MakeAngularLimits(const SharedFigure& figure) {
  return CollectionOf(
      RecordsOf<CKvSWKJointLimits, CKvSWKJointLimitsVariable>(*figure),
      [&](const auto* record) { return std::make_unique<CKvManikinAngularLimitInside>(figure, record); });
}

std::unique_ptr<CKvObjectCollection> MakePrefAngles(const SharedFigure& figure,
                                                    std::optional<std::int32_t> segment) {
  auto records = RecordsOf<CKvSWKPrefAngles, CKvSWKPrefAngle>(*figure);
  std::erase_if(records,
                [&](const CKvSWKPrefAngle* record) { return segment && record->segment != segment; });
  return CollectionOf(records, [&](const CKvSWKPrefAngle* record) {
    return std::make_unique<CKvManikinPrefAngleInside>(figure,
                                                       CKvManikinPrefAngleInside::Record(figure, record));
  });
}

}  // namespace norvlumo::assembly
