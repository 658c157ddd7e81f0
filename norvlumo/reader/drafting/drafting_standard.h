// The drafting standard of a document: its feature "DrwStandard", and the settings that it keeps.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drafting/text_records.h"

struct StdValueRecord;

namespace norvlumo::drafting {

class Standard {
public:
  Standard() = default;
  // Both are borrowed and may be null. The block is searched here, once. A document that no host holds
  // is kept open by the formatted texts.
  Standard(const Block* drafting, const CKvStdBlock* settings, std::weak_ptr<const void> document = {});

  // Empty and 0 without the feature.
  std::string_view Name() const { return TextOrEmpty(TextAt(feature_, "StandardName")); }
  std::string_view ParentName() const { return TextOrEmpty(TextAt(feature_, "ParentName")); }
  std::int32_t Version() const { return IntAt(feature_, "Version"); }
  bool IsIsoFamily() const { return ParentName() == "ISO" || ParentName() == "JIS"; }

  // The same with the statuses that hosts get.
  CKv_ERROR GetName(std::string& name) const;
  CKv_ERROR GetParentName(std::string& name) const;
  CKv_ERROR GetVersion(std::int32_t& version) const;

  bool HasSettings() const { return settings_ != nullptr; }
  bool HasSetting(std::string_view name) const { return FindSetting(name) != nullptr; }
  // Of a setting that holds exactly one value of the kind.
  std::optional<double> RealSetting(std::string_view name) const;
  std::string_view ChoiceSetting(std::string_view name) const;

  // Done with null for a null text. The runs take slant and flag of the style.
  CKv_ERROR Format(const char* rtf, std::unique_ptr<CKvTPSFormattedText>& formatted,
                   const TextStyleStruct& style = {}) const;

private:
  const StdValueRecord* FindSetting(std::string_view name) const;

  const Block* drafting_ = nullptr;
  const CKvStdBlock* settings_ = nullptr;
  std::weak_ptr<const void> document_;
  const Object* feature_ = nullptr;
};

}  // namespace norvlumo::drafting
