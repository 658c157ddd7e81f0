// How the drafting standard writes the tolerances of a dimension. The meaning of the values is the
// standard's, so they go by their numbers in its record.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

struct DataBlockEntry;

class NORVLUMO_API CKvTolDisplayInfo : public CKvObject {
public:
  enum Type : std::int32_t { kSimple = 1, kCombination = 2 };
  explicit CKvTolDisplayInfo(const DataBlockEntry& entry) : entry_(entry) {}

  // It tells the class.
  CKv_ERROR GetType(std::int32_t& type) const;
  CKv_ERROR GetName(std::string& name) const;

protected:
  const DataBlockEntry& entry_;
};

class NORVLUMO_API CKvSimpleTolInfo final : public CKvTolDisplayInfo {
public:
  struct Values {
    std::int32_t flag1 = 0, flag2 = 0, flag3 = 0, flag4 = 0;
    double real4 = 0, real3 = 0, real2 = 0, real1 = 0, real6 = 0;
    std::int32_t integer1 = 0, integer2 = 0;
    double real5 = 0;
    std::int32_t integer3 = 0, integer4 = 0, integer5 = 0;
    double real8 = 0, real7 = 0;
    std::int32_t code4 = 0;  // 1 or 2; -1 for a blank; 0 where the third code switches it off
    std::int32_t code2 = 0;  // 1 or 2; -1 for a blank
    std::int32_t code1 = 0, code5 = 0;
  };
  using CKvTolDisplayInfo::CKvTolDisplayInfo;

  CKv_ERROR GetSimpleValues(Values& values) const;
};

class NORVLUMO_API CKvComboTolInfo final : public CKvTolDisplayInfo {
public:
  struct Values {
    std::int32_t flag2 = 0, flag1 = 0, integer1 = 0, integer3 = 0;
    double real1 = 0, real2 = 0;
    std::int32_t integer2 = 0;
    double real3 = 0;
  };
  using CKvTolDisplayInfo::CKvTolDisplayInfo;

  CKv_ERROR GetComboValues(Values& values) const;
};
