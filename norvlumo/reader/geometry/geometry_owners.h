// What curves and surfaces ask the cell that owns them: which piece of them it uses.
#pragma once

#include <cstdint>

struct UvBox;

namespace norvlumo {

class CurveOwner {
public:
  // kMissingReal for one that cannot be found.
  virtual double GetStartParameter() const = 0;
  virtual double GetEndParameter() const = 0;

protected:
  ~CurveOwner() = default;
};

class SurfaceOwner {
public:
  // 1, or 0 without a box.
  virtual std::int32_t GetUVBox(UvBox& box) const = 0;

protected:
  ~SurfaceOwner() = default;
};

}  // namespace norvlumo
