#include "norvlumo/reader/drafting/drafting_standard.h"

#include "norvlumo/reader/core/standard/std_block.h"

namespace norvlumo::drafting {

Standard::Standard(const Block* drafting, const CKvStdBlock* settings, std::weak_ptr<const void> document)
    : drafting_(drafting), settings_(settings), document_(std::move(document)) {
  for (std::int32_t i = 0; feature_ == nullptr && i < Block::GetFeatureCount(drafting); ++i) {
    const Object* feature = Block::GetFeature(drafting, i);
    if (TextOrEmpty(Object::GetName(feature)) == "DrwStandard") feature_ = feature;
  }
}

CKv_ERROR Standard::GetName(std::string& name) const {
  name.clear();
  if (feature_ == nullptr) return DoneIf(drafting_ != nullptr);
  return Name().empty() ? CKV_NOTHING : CopyText(Name(), name);
}

CKv_ERROR Standard::GetParentName(std::string& name) const {
  name.clear();
  if (feature_ == nullptr) return drafting_ == nullptr ? CKV_NOTHING : CKV_OBJECT_MISSING;
  return Has(feature_, "ParentName") ? CopyText(ParentName(), name) : CKV_NOTHING;
}

CKv_ERROR Standard::GetVersion(std::int32_t& version) const {
  version = Version();
  return DoneIf(drafting_ != nullptr);
}

const StdValueRecord* Standard::FindSetting(std::string_view name) const {
  const CKvStdVAL* value = settings_ == nullptr ? nullptr : settings_->FindValue(name);
  return value == nullptr ? nullptr : &value->GetValue();
}

std::optional<double> Standard::RealSetting(std::string_view name) const {
  const StdValueRecord* value = FindSetting(name);
  if (value == nullptr || value->tag != StdValueRecord::kReal || value->reals.size() != 1)
    return std::nullopt;
  return value->reals.front();
}

std::string_view Standard::ChoiceSetting(std::string_view name) const {
  const StdValueRecord* value = FindSetting(name);
  if (value == nullptr || value->tag != StdValueRecord::kEnumItem || value->enumItems.size() != 1) return "";
  const StdString* item = value->enumItems.front();
  return item == nullptr || !*item ? std::string_view() : std::string_view(**item);
}

CKv_ERROR Standard::Format(const char* rtf, std::unique_ptr<CKvTPSFormattedText>& formatted,
                           const TextStyleStruct& style) const {
  formatted.reset();
  if (rtf == nullptr) return CKV_DONE;
  return Guarded([&] {
    formatted = std::make_unique<CKvTPSFormattedText>(CKvTPSFormattedText::Source{
        rtf, false, settings_, Version(), style.slant, style.globalFlag, document_.lock()});
    return CKV_DONE;
  });
}

}  // namespace norvlumo::drafting
