/*
 * Answers for a capture from the data blocks of its specification object, mostly anew at each
 * call. "CaptureViewBloc" is shared by several questions: its ids, links and integers give the
 * active view, the named camera, two flags and the captured views, so a change in how one reads it
 * concerns the others. The captured annotations and views are left to CapturedLists, which keeps
 * its lists and opened documents as long as the capture lives. Bodies are read by one pair of
 * methods in a part and by another in a product.
 */
#include "norvlumo/reader/annotations/kinds/capture.h"

#include "norvlumo/reader/annotations/kinds/captured_lists.h"
#include "norvlumo/reader/part/part_inside.h"

using namespace norvlumo::tps;

namespace {

constexpr std::size_t kBodyRecordSize = 51;

CKv_ERROR ReadCaptureFlag(const Object* capture, const char* blockName, std::int32_t index, bool& flag) {
  flag = Data(capture, blockName).Int(index) == 1;
  return CKV_DONE;
}

}  // namespace

CKvTPSCapture::CKvTPSCapture(const CKvSpecObject* object, SharedContext context)
    : CKvTPSFramedText(object, std::move(context)),
      lists_(std::make_unique<CapturedLists>(object, context_)) {}

CKvTPSCapture::~CKvTPSCapture() = default;

// This override and the next three name CKvTPSShape to pass over those of CKvTPSAnnotation, which
// a capture would inherit otherwise.
CKv_ERROR CKvTPSCapture::GetAssociatedPosition(Shape& shape) const {
  return CKvTPSShape::GetAssociatedPosition(shape);
}
CKv_ERROR CKvTPSCapture::GetAssociatedOrientation(Shape& shape) const {
  return CKvTPSShape::GetAssociatedOrientation(shape);
}
CKv_ERROR CKvTPSCapture::GetPrincipalTPS(Collection& annotations) const {
  return CKvTPSShape::GetPrincipalTPS(annotations);
}
CKv_ERROR CKvTPSCapture::IsManufacturingConsumable(bool& flag) const {
  return CKvTPSShape::IsManufacturingConsumable(flag);
}

CKv_ERROR CKvTPSCapture::GetVisibility(bool& isShown) const {
  // A capture need not be drawn: without a drafting feature its own object decides, so there is
  // always an answer.
  isShown = Object::IsShown(feature_ != nullptr ? feature_ : object_);
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetView(std::unique_ptr<CKvTPSProjectedView>& view) const {
  view.reset();
  const Data views(object_, "CaptureViewBloc");
  if (!views) return CKV_ATTRIBUTE_MISSING;
  // The flag says that the first id is the active view. Without it that id is an ordinary entry of
  // the captured views, and CapturedLists::Views starts its list there.
  if (!CKvSpecDataBlock::GetSecondLinkFlag(views.Get()) || views.Ids() == 0) return CKV_VALUE_MISSING;
  // The oldest captures name a view also where they make none active.
  if (Object::GetDataBlockCount(object_) == 2 && views.Int(1) != 1) return CKV_OBJECT_MISSING;
  const Object* found = context_->Reference(views.Id(0));
  if (found == nullptr) return CKV_OBJECT_MISSING;
  if (GetAnnotationKind(found) == KvTPSKind::kView) view = New<CKvTPSProjectedView>(found, context_);
  return DoneIf(view != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSCapture::GetText(std::string& text) const {
  return CopyText(Data(object_, "TextBloc").Text(0), text);
}

CKv_ERROR CKvTPSCapture::GetCamera(std::int32_t& kind, CachedCamera& cached,
                                   std::unique_ptr<CKvNamedView>& named) const {
  kind = kNoCamera;
  cached = {};
  named.reset();
  // A link rules out the cached camera, even if it names no camera but belongs to a captured view
  // in another document. The answer is then kNoCamera with CKV_DONE, and "CacheCam" is not read.
  if (Data(object_, "CaptureViewBloc").Links() > 0) {
    const Object* camera = NamedCameraOf(object_, *context_);
    if (camera != nullptr) named = New<CKvNamedView>(camera);
    if (named) kind = kNamedView;
    return DoneIf(named || camera == nullptr, CKV_NOT_BUILT);
  }
  const Data stored(object_, "CacheCam");
  cached.flag = stored.Ints() >= 2 && stored.Int(0) == 1;
  // The cache counts only if its second integer is 1 and it has exactly as many reals as the
  // array, 14. The flag is set before this test: integers 1 and 0 give a true flag with kNoCamera.
  if (stored.Int(1) != 1 || stored.Reals() != CountOf(cached.values)) return CKV_DONE;
  kind = kCachedCamera;
  for (std::int32_t i = 0; double& value : cached.values) value = stored.Real(i++);
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::Get3DViewFlag(bool& flag) const {
  return ReadCaptureFlag(object_, "3DView", 0, flag);
}
CKv_ERROR CKvTPSCapture::GetViewFlag1(bool& flag) const {
  return ReadCaptureFlag(object_, "CaptureViewBloc", 1, flag);
}
CKv_ERROR CKvTPSCapture::GetViewFlag2(bool& flag) const {
  return ReadCaptureFlag(object_, "CaptureViewBloc", 2, flag);
}
CKv_ERROR CKvTPSCapture::GetCaptureFlag(bool& flag) const {
  return ReadCaptureFlag(object_, "CaptureBloc", 0, flag);
}

CKv_ERROR CKvTPSCapture::GetCapturedAnnotationCount(std::int32_t& count) const {
  count = 0;
  // Making the list can throw for want of memory, so it runs in Guarded; the count was set before
  // and stays 0 if that fails.
  return Guarded([&] {
    count = CountOf(lists_->Annotations());
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSCapture::GetCapturedAnnotation(std::int32_t index, Shape& annotation) const {
  annotation.reset();
  return Guarded([&] { return lists_->BuildAnnotation(index, annotation); });
}

CKv_ERROR CKvTPSCapture::GetCapturedViewCount(std::int32_t& count) const {
  count = 0;
  return Guarded([&] {
    count = CountOf(lists_->Views());
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSCapture::GetCapturedView(std::int32_t index, Shape& view) const {
  view.reset();
  return Guarded([&] { return lists_->BuildView(index, view); });
}

bool CKvTPSCapture::ManagesBodies() const { return PropertyNumber(object_, "TPSManageHideShowBody", 0) == 1; }

CKv_ERROR CKvTPSCapture::GetManageHideShowBody(bool& flag) const {
  flag = ManagesBodies();
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetPartBodyCount(std::int32_t& count) const {
  // A null object stands for a capture that manages no bodies, or for a product, and makes the
  // count 0.
  const Data bodies(ManagesBodies() && context_->part != nullptr ? object_ : nullptr, "PartBodyBloc");
  count = bodies.Buffers() > 0 ? bodies.Buffers() : bodies.Ids();
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetPartBody(std::int32_t index, std::vector<CKvEntity*>& entities) const {
  entities.clear();
  const Data bodies(object_, "PartBodyBloc");
  // Records come before ids, as in GetPartBodyCount. The two must choose alike, or an index would
  // run over another list than the one counted.
  const std::int32_t id = bodies.Buffers() > 0 ? bodies.BufferId(index, kBodyRecordSize) : bodies.Id(index);
  if (context_->part == nullptr || id == 0) return CKV_DONE;
  return Guarded([&] {
    entities = context_->part->Cells().CollectSubtreeResultEntities(id);
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSCapture::GetProductBodyCount(std::int32_t& count) const {
  const Data bodies(ManagesBodies() && context_->part == nullptr ? object_ : nullptr, "PartBodyBloc");
  // Here links come before records, and GetProductBody has the same order so that its indices fit
  // this count.
  count = bodies.Links() > 0 ? bodies.Links() : bodies.Buffers();
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetProductBody(std::int32_t index, std::int32_t& id) const {
  const Data bodies(context_->part == nullptr ? object_ : nullptr, "PartBodyBloc");
  id = bodies.Links() > 0 ? bodies.Link(index) : bodies.BufferId(index, kBodyRecordSize);
  return CKV_DONE;
}
