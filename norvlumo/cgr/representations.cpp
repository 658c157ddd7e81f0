#include "norvlumo/cgr/representations.h"

#include <algorithm>

#include "norvlumo/cgr/cgr_document.h"
#include "norvlumo/cgr/tessellation_values.h"
#include "norvlumo/format/backwards.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/bounds.h"
#include "norvlumo/session/display_ranges.h"

using norvlumo::HostItems;

namespace {

constexpr int kRepRefused = -1;
constexpr KvWColor kNoColorOfRep{255, 0, 255};

// The next push_back cannot fail.
template <typename Item>
void MakeRoomForOne(std::vector<Item>& items) {
  if (items.size() == items.capacity()) items.reserve(2 * items.size() + 1);
}

}  // namespace

// A collection has more levels than all that it shows. So the walk up stops where nothing changes, and a
// cycle leads it to what was to be shown.
bool CRepCollectionInside::Raise(int levels, const CRep* shown, std::vector<Raised>& raised) {
  if (levels <= levels_) return true;
  if (this == shown || levels > norvlumo::kDeepestCollection) return false;
  raised.push_back({this, levels_});
  levels_ = levels;
  return std::ranges::all_of(holders_,
                             [&](auto* holder) { return holder->Raise(levels + 1, shown, raised); });
}

template <typename Make>
CRep* CRepCollectionInside::Adopt(CRep* shown, int levels, Make make) {
  struct Undo {
    std::vector<Raised> raised;
    ~Undo() {
      for (const Raised& step : norvlumo::Backwards(raised)) step.collection->levels_ = step.levelsBefore;
    }
  } undo;
  if (!Raise(levels + 1, shown, undo.raised)) return nullptr;

  auto* collection = dynamic_cast<CRepCollectionInside*>(shown);
  if (collection != nullptr) MakeRoomForOne(collection->holders_);
  MakeRoomForOne(children_);
  children_.push_back(&make());
  if (collection != nullptr) collection->holders_.push_back(this);
  undo.raised.clear();
  return children_.back();
}

int CRepCollectionInside::AddRep(CRepCollectionInside* child) {
  if (child == nullptr || &child->document_ != &document_) return kRepRefused;
  return Adopt(child, child->levels_, [&]() -> CRep& { return *child; }) == nullptr ? kRepRefused
                                                                                    : child->id_;
}

int CRepCollectionInside::AddRepInstance(int id) {
  CRep* target = document_.FindRep(id);
  if (target == nullptr || target->GetKind() == kInstance) return kRepRefused;
  const auto make = [&]() -> CRep& { return document_.MakeRep<KvWRepInstanceInside>(*target); };
  if (Adopt(target, target->levels_, make) == nullptr) return kRepRefused;
  target->SetInstanced();
  return id;
}

int CRepCollectionInside::AddRep(const KvWBodyTess* body) {
  if (const int refusal = norvlumo::CheckTessellation(body, true)) return refusal;
  const auto make = [&]() -> CRep& {
    return document_.MakeRep<norvlumo::BodyRepresentation>(
        norvlumo::TakeTessellation(document_, *body, {kNoColorOfRep}));
  };
  return Adopt(nullptr, 0, make)->id_;
}

int CRepCollectionInside::AddRep(const KvWWireTess* wire) {
  if (const int refusal = norvlumo::CheckTessellation(wire)) return refusal;
  const CRep* made = Adopt(nullptr, KvWWireTessInside::kLevels,
                           [&]() -> CRep& { return document_.MakeRep<KvWWireTessInside>(*wire); });
  return made == nullptr ? kRepRefused : made->id_;
}

int CRepCollectionInside::SetAsRootRep() {
  document_.rootRep = this;
  return id_;
}

int CRepCollectionInside::SetBoundingSphere(const KvWBoundingSphere* sphere) {
  if (sphere == nullptr || !norvlumo::AreFinite(*sphere)) return kRepRefused;
  sphere_ = *sphere;
  return 0;
}

int CRepCollectionInside::SetColor(const KvWColor& color) {
  if (!norvlumo::IsColor(color)) return kRepRefused;
  norvlumo::Paint(color_, color);
  hasColor_ = true;
  return 0;
}

int CRepCollectionInside::SetTransparency(int transparency) {
  if (!norvlumo::IsTransparency(transparency)) return kRepRefused;
  color_[0] = static_cast<std::uint8_t>(255 - transparency);
  hasTransparency_ = true;
  return 0;
}

int CRepCollectionInside::SetMaterial(const KvWCGRMaterial* material) {
  if (material == nullptr) return kRepRefused;
  if (const int refusal = norvlumo::CheckMaterial(*material)) return refusal;
  material_ = std::make_unique<KvWCGRMaterial>(*material);
  return 0;
}

int CRepCollectionInside::SetTransformationMatrix(const KvWTransform* matrix) {
  if (matrix == nullptr) return kRepRefused;
  norvlumo::SceneWriter::Matrix stored;
  std::ranges::transform(matrix->elements, stored.begin(),
                         [](double element) { return static_cast<float>(element); });
  if (!norvlumo::AreFinite(stored) || !norvlumo::IsPlacement(stored)) return kRepRefused;
  // Hosts that set axes and origin alone leave a 0 in the corner.
  stored[3] = stored[7] = stored[11] = 0;
  stored[15] = 1;
  matrix_ = stored;
  return 0;
}

// Meant: the transparency is stored in the place of the opacity.
KvWWireTessInside::KvWWireTessInside(const KvWWireTess& wire)
    : CRep(kWire, kLevels), color_{wire.Transparency} {
  norvlumo::Paint(color_, norvlumo::ColorOf(wire.Color));
  for (const KvWEdgeTess& edge : HostItems(wire.EdgeData, wire.nEdges))
    norvlumo::Paint(polylines_.emplace_back(norvlumo::PolylineOf(edge)).color, norvlumo::ColorOf(edge.Color));
  for (const KvWVector& point : HostItems(wire.Points, wire.nPoints))
    points_.push_back(norvlumo::ToFloats(point));
  const auto extent = norvlumo::PointBounds().AddAll(polylines_).Add(points_);
  const KvWBoundingSphere* ofHost = wire.BodyBoundingSphereData;
  sphere_ = ofHost != nullptr && extent.IsReachedBy(*ofHost) ? *ofHost : extent.Sphere();
}
