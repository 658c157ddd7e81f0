// An open product document.
#pragma once

#include <cstdint>
#include <memory>

#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/spec/part_product_info.h"

class CKvProduct : public CKvObject {
public:
  virtual std::int32_t GetChildCount() const = 0;
  virtual std::unique_ptr<CKvProduct> GetChild(std::int32_t index) const = 0;
  // 1 a product document, 2 a component inside one, 3 a part document, 0 any other linked file, -1 nothing.
  virtual std::int32_t GetDocumentKind() const = 0;
  // The link status is 0 when the linked file was found, else -1.
  virtual const char* GetDocumentPath(std::int32_t& linkStatus) const = 0;
  virtual const char* GetPartNumber() const = 0;
  virtual std::int32_t GetProductObjectId() const = 0;
  virtual std::unique_ptr<CKvPartProductInfo> GetPartProductInfo() const = 0;
  virtual std::int32_t GetRepresentationCount() const = 0;
  virtual const char* GetRepresentation(std::int32_t index, bool& isDefault, const char*& name) const = 0;
};
