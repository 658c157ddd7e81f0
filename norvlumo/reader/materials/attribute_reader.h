// Reads the attributes of a material's object one after the other, and stops at the first that is faulty.
// An attribute that is absent or empty gives the value that is named for that case.
#pragma once

#include <cstdint>
#include <string>

#include "norvlumo/format/rendering_attributes.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/core/spec/spec_object.h"

namespace norvlumo {

class AttributeReader {
public:
  // A lenient one takes a value of another kind for an empty one.
  explicit AttributeReader(const CKvSpecObject* object, bool isLenient = false)
      : object_(object), isLenient_(isLenient), status_(object == nullptr ? CKV_OBJECT_MISSING : CKV_DONE) {}

  CKv_ERROR Status() const { return status_; }
  bool IsGood() const { return status_ == CKV_DONE; }
  bool Has(const char* name) const { return CKvSpecObject::FindAttribute(object_, name) != nullptr; }

  // Null unless the attribute holds an element of that kind.
  const CKvSpecVal* Find(const char* name, SpecValueKind kind) {
    if (!IsGood() || !Has(name)) return nullptr;
    const CKvSpecVal* value = CKvSpecObject::FindValue(object_, name);
    if (value == nullptr) {
      status_ = CKV_VALUE_MISSING;
    } else if (CKvSpecVal::GetValueKind(value) != kind && !isLenient_) {
      status_ = CKV_WRONG_VALUE;
    }
    return CKvSpecVal::CountOfKind(value, kind) > 0 ? value : nullptr;
  }
  // The same for one that must be there.
  const CKvSpecVal* Require(const char* name, SpecValueKind kind) {
    if (IsGood() && !Has(name)) status_ = CKV_ATTRIBUTE_MISSING;
    return Find(name, kind);
  }

  void Read(const char* name, double& target, double otherwise = 0.0) {
    const CKvSpecVal* value = Find(name, SpecValueKind::kDouble);
    if (IsGood()) target = value == nullptr ? otherwise : CKvSpecVal::GetDouble(value, 0);
  }
  void Read(const char* name, std::int32_t& target, std::int32_t otherwise = 0) {
    const CKvSpecVal* value = Find(name, SpecValueKind::kInt);
    if (IsGood()) target = value == nullptr ? otherwise : CKvSpecVal::GetInt(value, 0);
  }
  void Read(const char* name, std::string& target) {
    target = CKvSpecVal::GetString(Find(name, SpecValueKind::kString), 0).value_or("");
  }
  template <typename Number>
  void Read(const rendering::Attribute& attribute, Number& target) {
    Read(attribute.name, target, static_cast<Number>(attribute.absent));
  }
  // The attribute holds the number of a link. An unknown one, and the one that stands for no file,
  // leave the target.
  void ReadFileName(const char* name, const CKvDocProp* properties, std::string& target) {
    const CKvSpecVal* link = Find(name, SpecValueKind::kInt);
    if (link == nullptr) return;
    const char* file = CKvDocProp::GetLinkName(properties, CKvSpecVal::GetInt(link, 0));
    if (CKvDocProp::NamesFile(file)) target = file;
  }

private:
  const CKvSpecObject* object_;
  bool isLenient_;
  CKv_ERROR status_;
};

}  // namespace norvlumo
