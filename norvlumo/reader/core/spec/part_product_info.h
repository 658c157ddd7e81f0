// What a part or product says about itself: number, revision, definition, and the properties of its bill of
// material.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"

class CKvSpecBlock;
class CKvSpecObject;

class NORVLUMO_API CKvPartProductInfo : public CKvObject {
public:
  // Texts are the block's, null when absent or empty. A list can name one long text again and again. Of the
  // type "Boolean" 1 is true and 0 false.
  struct Property {
    const char* name = nullptr;
    const char* typeName = nullptr;
    std::variant<std::monostate, std::int32_t, double, const char*> value;
  };

  CKvPartProductInfo() = default;
  // Of the block's product root, or of the object itself.
  explicit CKvPartProductInfo(const CKvSpecBlock* block) : block_(block) {}
  explicit CKvPartProductInfo(const CKvSpecObject* object) : object_(object) {}

  // Nothing for an absent or empty text.
  std::optional<std::string> GetPartNumber() const;
  std::optional<std::string> GetRevision() const;
  std::optional<std::string> GetDefinition() const;
  std::optional<std::string> GetNomenclature() const;
  std::optional<std::string> GetDescriptionRef() const;
  // "made", "bought" or "Unknown"; "UnKnown" where it does not say.
  std::optional<std::string> GetSource() const;
  std::vector<Property> GetProperties() const;

private:
  const CKvSpecObject* DescribedObject() const;
  std::optional<std::string> Text(const char* attribute) const;

  const CKvSpecBlock* block_ = nullptr;
  const CKvSpecObject* object_ = nullptr;
};
