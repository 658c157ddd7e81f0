// The places and looks that a product document has for nodes two and more levels below it. Those of its own
// children are no overrides.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/product/product_values.h"

class NORVLUMO_API CKvOverrideProp : public CKvObject {
public:
  enum Type : std::int32_t { kAll, kColor, kMatrix, kTransparency, kVisibility, kLineType, kLineThickness };

  // Tells which of the classes below it is.
  virtual std::int32_t GetOverrideType() const = 0;
  // That of the node.
  virtual std::vector<std::int32_t> GetInstancePath() const = 0;
};

class NORVLUMO_API CKvOverrideColor : public CKvOverrideProp {
public:
  virtual KvRgb GetColor() const = 0;
};

class NORVLUMO_API CKvOverrideTransMatrix : public CKvOverrideProp {
public:
  virtual KvPlacement GetMatrix() const = 0;
};

class NORVLUMO_API CKvOverrideTransparency : public CKvOverrideProp {
public:
  virtual std::int32_t GetTransparency() const = 0;  // 0 opaque to 255
};

class NORVLUMO_API CKvOverrideVisibility : public CKvOverrideProp {
public:
  virtual bool GetVisibility() const = 0;
};

class NORVLUMO_API CKvOverrideLineType : public CKvOverrideProp {
public:
  virtual std::int32_t GetLineType() const = 0;
};

class NORVLUMO_API CKvOverrideLineThickness : public CKvOverrideProp {
public:
  virtual std::int32_t GetLineThickness() const = 0;
};

class NORVLUMO_API CKvOverrideManager : public CKvObject {
public:
  // The CKvOverrideProp objects of one type or of all, by type and then depth first. Null without any.
  virtual std::unique_ptr<CKvObjectCollection> GetOverrides(std::int32_t type) const = 0;
};
