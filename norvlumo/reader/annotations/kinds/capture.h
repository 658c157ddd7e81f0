// A saved presentation of a set: a camera, the annotations and views that it shows, the bodies that it shows.
#pragma once

#include "norvlumo/reader/annotations/kinds/texts.h"
#include "norvlumo/reader/part/named_view.h"

namespace norvlumo::tps {
class CapturedLists;
}

class NORVLUMO_API CKvTPSCapture final : public CKvTPSFramedText {
public:
  enum CameraKind : std::int32_t { kNoCamera = 0, kNamedView = 1, kCachedCamera = 2 };
  struct CachedCamera {
    std::array<double, 14> values{};  // as stored
    bool flag = false;
  };
  CKvTPSCapture(const CKvSpecObject* object, norvlumo::tps::SharedContext context);
  ~CKvTPSCapture() override;

  // These four mean nothing to a capture.
  CKv_ERROR GetAssociatedPosition(Shape& shape) const override;
  CKv_ERROR GetAssociatedOrientation(Shape& shape) const override;
  CKv_ERROR GetPrincipalTPS(Collection& annotations) const override;
  CKv_ERROR IsManufacturingConsumable(bool& flag) const override;

  CKv_ERROR GetVisibility(bool& isShown) const override;
  // The view that it makes the active one; CKV_VALUE_MISSING if it makes none.
  CKv_ERROR GetView(std::unique_ptr<CKvTPSProjectedView>& view) const override;
  CKv_ERROR GetText(std::string& text) const;
  // The kind tells which of the two is handed out.
  CKv_ERROR GetCamera(std::int32_t& kind, CachedCamera& cached, std::unique_ptr<CKvNamedView>& named) const;
  CKv_ERROR Get3DViewFlag(bool& flag) const;
  CKv_ERROR GetViewFlag1(bool& flag) const;
  CKv_ERROR GetViewFlag2(bool& flag) const;
  CKv_ERROR GetCaptureFlag(bool& flag) const;

  // CKV_NOTHING for an index outside. In a product an entry may lie in another document; a part is opened for
  // it, and closed with the last of this capture and what was built from the part. Its entities, paths and
  // named views do not keep it open. A dimension that a datum or tolerance displays is left out.
  CKv_ERROR GetCapturedAnnotationCount(std::int32_t& count) const;
  CKv_ERROR GetCapturedAnnotation(std::int32_t index, Shape& annotation) const;
  CKv_ERROR GetCapturedViewCount(std::int32_t& count) const;
  CKv_ERROR GetCapturedView(std::int32_t index, Shape& view) const;

  // Only then does it count bodies.
  CKv_ERROR GetManageHideShowBody(bool& flag) const;
  // In a part: the results of a body's features. They stay the part's.
  CKv_ERROR GetPartBodyCount(std::int32_t& count) const;
  CKv_ERROR GetPartBody(std::int32_t index, std::vector<CKvEntity*>& entities) const;
  // In a product: the id of an instance's object.
  CKv_ERROR GetProductBodyCount(std::int32_t& count) const;
  CKv_ERROR GetProductBody(std::int32_t index, std::int32_t& id) const;

private:
  bool ManagesBodies() const;

  std::unique_ptr<norvlumo::tps::CapturedLists> lists_;
};
