// An open part document. The handle clears what an operation hands out before it asks the document, so that a
// refusal never leaves a caller with its own old values.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/spec/part_product_info.h"

class CKvCgr;
class CKvEntity;
class CKvMaterialFeature;

class CKvPart : public CKvObject {
public:
  struct Parameter {
    std::optional<std::string> name;
    std::int32_t type = -1;  // 0 integer, 1 real, 2 string, 3 boolean, else the code of a magnitude
    // The present value, then those that it may take.
    std::variant<std::monostate, std::vector<std::int32_t>, std::vector<double>,
                 std::vector<std::optional<std::string>>>
        values;
    std::array<double, 2> tolerance{};
  };

  virtual std::int32_t GetType() const = 0;
  virtual std::int32_t Traverse() = 0;
  virtual std::int32_t GetBodyGroupCount() = 0;
  // Stays with the document.
  virtual CKvEntity* GetBodyGroup(std::int32_t index) = 0;
  virtual std::unique_ptr<CKvPartProductInfo> GetPartProductInfo() = 0;
  virtual bool HasPositionedMaterial() = 0;

  bool GetTransparency(std::int32_t& transparency) {
    transparency = 0;
    return FindTransparency(transparency);
  }
  // The material is the caller's.
  std::int32_t GetMaterial(CKvMaterialFeature*& material) {
    material = nullptr;
    return FindMaterial(material);
  }
  std::int32_t GetParameter(std::int32_t index, Parameter& parameter) {
    parameter = {};
    return FindParameter(index, parameter);
  }
  // The reader stays with the document.
  std::int32_t GetCgr(CKvCgr*& reader) {
    reader = nullptr;
    return FindCgr(reader);
  }

private:
  virtual bool FindTransparency(std::int32_t& transparency) = 0;
  virtual std::int32_t FindMaterial(CKvMaterialFeature*& material) = 0;
  virtual std::int32_t FindParameter(std::int32_t index, Parameter& parameter) = 0;
  virtual std::int32_t FindCgr(CKvCgr*& reader) = 0;
};
