// A camera of a part or product: a named view, or the view that the document opens with. Points are in
// millimetres, in the document's coordinates. It lives no longer than its document.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/spec_property.h"

class CKvSpecBlock;
class CKvSpecObject;

class NORVLUMO_API CKvNamedView : public CKvObject {
public:
  using Triple = std::array<double, 3>;

  explicit CKvNamedView(const CKvSpecObject* camera) : camera_(camera) {}

  // Each gives CKV_DONE, CKV_NOTHING where the camera does not say, or CKV_OBJECT_MISSING without a camera.
  CKv_ERROR GetName(std::string& name) const;
  CKv_ERROR GetOrigin(Triple& eye) const;
  CKv_ERROR GetTarget(Triple& point) const;
  // From the eye towards the target. It also tells what is wrong with the camera's matrix.
  CKv_ERROR GetSight(Triple& direction) const;
  CKv_ERROR GetZenith(Triple& up) const;
  // From the eye to the target.
  CKv_ERROR GetFocus(double& distance) const;
  // 0 perspective, 1 parallel.
  CKv_ERROR GetType(std::int32_t& projection) const;
  // Half of what a perspective camera sees from top to bottom, in degrees.
  CKv_ERROR GetViewAngle(double& angle) const;
  // From top to bottom a parallel camera sees 2 / zoom millimetres.
  CKv_ERROR GetZoom(double& zoom) const;
  // The layer is -1 and the colour (1, 1, 1) where the camera has none.
  CKv_ERROR GetDisplay(bool& shown, std::int32_t& layer, KvRgb& color) const;

private:
  const CKvSpecObject* camera_;
};

namespace norvlumo {

// Of the block of "CATCameraContainer", in its order; the block may be null.
std::vector<CKvNamedView> NamedViewsOf(const CKvSpecBlock* cameras);
// Of the block of "CameraStartupContainer"; null without a camera.
std::unique_ptr<CKvNamedView> StartupViewOf(const CKvSpecBlock* cameras);

}  // namespace norvlumo
