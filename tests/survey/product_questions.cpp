// A product: every node of its assembly, and all that its managers hand out.
#include <cmath>
#include <map>
#include <set>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Walks a collection until GetItem fails and passes on the items that are of the wanted type,
// skipping others. A null collection does nothing. A collection returned by value may be passed
// directly, as the temporary lives until the call ends.
template <typename Item, typename Ask>
void AskItems(const std::unique_ptr<CKvObjectCollection>& collection, Ask ask) {
  CKvObject* item = nullptr;
  for (std::int32_t i = 0; collection && collection->GetItem(i, item); ++i) {
    if (const auto* typed = dynamic_cast<const Item*>(item)) ask(*typed);
  }
}

// Reads the first nine values as three axes of three and takes the dot product of each pair: 1 is
// expected for an axis with itself and 0 for two different ones. Handedness is not tested, so a
// mirrored placement passes.
bool IsOrthonormal(const KvPlacement& axes) {
  for (std::size_t a = 0; a < 9; a += 3) {
    // The product of two axes is the same in either order, so pairs with b up to a are enough: six
    // products instead of nine.
    for (std::size_t b = 0; b <= a; b += 3) {
      const double product = axes[a] * axes[b] + axes[a + 1] * axes[b + 1] + axes[a + 2] * axes[b + 2];
      // Written as a negated "less than" so that a NaN fails too, since every comparison with it
      // is false. An axis (0, 0, 2) gives 4 with itself, is off by 3 and fails; one of length
      // 1.000001 is off by about 0.000002 and passes.
      if (!(std::abs(product - (a == b ? 1 : 0)) < 1e-5)) return false;
    }
  }
  return true;
}

// How many elements of constraints are of each type.
using ElementTypes = std::map<std::int32_t, std::int32_t>;

void AskConstraint(const CKvConstraint& constraint, ElementTypes& types) {
  bool flag = false;
  std::int32_t number = 0, other = 0;
  KvRgb color;
  std::vector<double> values;
  std::vector<std::int32_t> ids;
  constraint.IsVisible();
  constraint.IsActive(flag);
  constraint.GetOrientation(number);
  constraint.GetSide(number);
  constraint.GetPosition(values);
  constraint.GetGraphicProperties(color, number, other);
  constraint.GetFixedElement(ids);
  for (std::int32_t i = 0; i < constraint.GetElementCount(); ++i) {
    std::unique_ptr<CKvConstraintElement> element;
    if (constraint.GetElement(i, element) != CKV_DONE) continue;
    CKvEntity* entity = nullptr;
    Touch(element->GetComponentPath());
    // The type is the number GetGeometry has just written, so it is tallied only on success.
    // Otherwise it could be left over from an earlier query.
    if (element->GetGeometry(entity, number) == CKV_DONE) ++types[number];
  }
}

// Flattens sets of constraints with a stack and returns the number of constraints, not counting
// the sets. A manager with one constraint and one set of two gives 3. The element types are added
// to the caller's tally.
std::int32_t AskConstraints(const CKvConstraintManager& manager, ElementTypes& types, Report& report) {
  std::vector<std::unique_ptr<CKvConstraintObject>> open;
  for (std::int32_t i = 0; i < manager.GetCount(); ++i) open.push_back(manager.GetConstraint(i));
  std::int32_t count = 0;
  while (!open.empty()) {
    // Taken off the stack before its children are pushed: the set must stay alive while it is
    // asked for them, and a push may move the stack's storage.
    const std::unique_ptr<CKvConstraintObject> member = std::move(open.back());
    open.pop_back();
    const std::string name = member ? member->GetName().value_or("") : "";
    // A cast of a null member gives null, so a missing member falls through both branches and is
    // not counted.
    if (const auto* set = dynamic_cast<const CKvConstraintSet*>(member.get())) {
      // Children go on the same stack, so sets within sets are opened to any depth.
      for (std::int32_t i = 0; i < set->GetCount(); ++i) open.push_back(set->GetConstraint(i));
    } else if (const auto* constraint = dynamic_cast<const CKvConstraint*>(member.get())) {
      ++count;
      if (constraint->GetType() == CKvConstraint::kUnknownType)
        report.Problem("the constraint " + name + " has no type");
      AskConstraint(*constraint, types);
    }
  }
  return count;
}

void AskScene(const CKvScene& scene) {
  scene.GetName();
  scene.GetImage();
  scene.GetShow();
  scene.GetCamera();
  std::vector<std::unique_ptr<CKvSceneProduct>> open;
  // Depth-first over the products of the scene, starting at the root. Missing products, the root
  // included, are dropped when they are taken off the stack.
  for (open.push_back(scene.GetRootProduct()); !open.empty();) {
    const std::unique_ptr<CKvSceneProduct> entry = std::move(open.back());
    open.pop_back();
    if (!entry) continue;
    KvPlacement position;
    entry->GetProduct();
    entry->GetPosition(position);
    for (std::int32_t i = 0; i < entry->GetChildCount(); ++i) open.push_back(entry->GetChild(i));
  }
}

void AskSection(const CKvSectionPlane& plane) {
  using Plane = CKvSectionPlane;
  std::int32_t number = 0, count = 0;
  // All these queries write to the same variable, and GetResultCount has to stay last: the value
  // it leaves there bounds the loop over the results below.
  for (const auto ask :
       {&Plane::GetPlaneMode1, &Plane::GetCutMode, &Plane::GetPlaneMode3, &Plane::GetResultMode1,
        &Plane::GetResultVisuLow, &Plane::GetResultVisuHigh, &Plane::GetResultCount}) {
    (plane.*ask)(count);
  }
  double length = 0;
  for (const auto ask : {&Plane::GetHeight, &Plane::GetWidth, &Plane::GetThickness}) (plane.*ask)(length);
  const char* name = nullptr;
  std::string text;
  std::vector<std::int32_t> ids;
  std::array<double, 3> origin;
  std::array<double, 9> axes;
  SectionPlaneGraphicsStruct graphics;
  SectionGridStruct grid;
  plane.GetName(name);
  Touch(name);
  plane.GetSelection(text, ids);
  plane.GetPosition(origin, axes);
  plane.GetGraphicProperties(graphics);
  plane.GetGridValues(grid);
  for (std::int32_t i = 0; i < count; ++i) {
    std::vector<double> values;
    SectionResultGraphicsStruct look;
    plane.GetResultProductId(i, number);
    plane.GetResultCoordinates(i, values);
    plane.GetResultLineSizes(i, ids);
    plane.GetResultGraphicProperties(i, look);
  }
}

void AskWeld(CKvWeld& weld) {
  std::string text;
  std::int32_t count = 0;
  AsmGraphicPropertiesStruct graphics;
  WeldParametersStruct parameters;
  WeldDashStruct dash;
  CKvEntity* entity = nullptr;
  CKvMaterialFeature* material = nullptr;
  const CKvBodyTess* mesh = nullptr;
  weld.GetName(text);
  weld.GetGraphicProperties(graphics);
  weld.GetParameters(parameters);
  weld.GetDash(dash);
  weld.GetAnnotationName(text);
  // The number that LoadPart hands out goes to a separate variable, and the bound is asked for
  // again on each pass.
  for (std::int32_t i = 0; i < weld.GetPartCount(); ++i) weld.LoadPart(i, count);
  for (std::int32_t i = 0; i < weld.GetLinkCount(); ++i) weld.LoadLink(i, count);
  weld.GetResultShape(entity, material);
  weld.GetResultTessellation(mesh);
}

// Goes through groups, their joints and the elements of these, and returns the number of welds.
// Elements that have no weld do not count.
std::int32_t AskJoints(const CKvAssemblyJointManager& manager) {
  std::int32_t welds = 0;
  for (std::int32_t g = 0; g < manager.GetGroupCount(); ++g) {
    const auto group = manager.GetGroup(g);
    std::string text;
    // LoadLinks sits in the loop condition, so it runs before the first path is asked for and
    // again before each further one.
    for (std::int32_t i = 0; i < group->LoadLinks(); ++i) group->GetLinkPath(i, text);
    for (std::int32_t j = 0; j < group->GetJointCount(); ++j) {
      const auto joint = group->GetJoint(j);
      for (std::int32_t i = 0; i < joint->GetElementCount(); ++i) {
        // The comma puts the count under the same condition as the questions, so only a weld that
        // exists is counted.
        if (const auto weld = joint->GetWeld(i)) AskWeld(*weld), ++welds;
      }
    }
  }
  return welds;
}

void AskManikin(const CKvManikin& manikin) {
  std::unique_ptr<CKvManikinSegment> segment;
  std::unique_ptr<CKvObjectCollection> list;
  // No count is asked for: segments are numbered from 0, and the first that fails or comes back
  // null ends the loop.
  for (std::int32_t number = 0; manikin.GetSegment(number, segment) == CKV_DONE && segment; ++number) {
    segment->GetChildSegments(list);
    segment->GetAttaches(list);
    segment->GetDofs();
    if (const auto node = segment->GetSegmentNode()) node->GetSegments(list);
  }
  if (const auto anthro = manikin.GetAnthro()) anthro->GetVariables();
  if (const auto vision = manikin.GetVision()) vision->GetVisionData();
  if (const auto coloring = manikin.GetColoring()) coloring->GetColoredPrefAngles(0, list);
  AskItems<CKvManikinLoad>(manikin.GetLoads(), [](const auto& load) { load.GetSegment(); });
  std::unique_ptr<CKvObjectCollection> offsets, joints;
  manikin.GetSegmentOffsets(offsets);
  manikin.GetCustomizedJoints(joints);
  AskItems<CKvManikinSegOffset>(offsets, [](const auto& offset) { offset.GetSegment(); });
  // The segment variable is free for reuse here, as the loop over the segments has ended.
  AskItems<CKvManikinAngularLimit>(manikin.GetAngularLimits(),
                                   [&](const auto& limit) { limit.GetSegment(segment); });
  AskItems<CKvManikinPrefAngle>(manikin.GetPrefAngles(), [](const auto& angle) { angle.GetSegment(); });
  // The angles must go into another collection than the one being walked, which has to stay intact
  // until the walk ends.
  AskItems<CKvManikinCustomizedJoint>(joints, [&](const auto& joint) { joint.GetPrefAngles(list); });
}

// Walks the assembly by recursion, adding up nodes and missing links in its fields, and then asks
// the managers of the top product. It holds references only, so the product and the report must
// outlive it.
class AssemblyQuestions {
public:
  AssemblyQuestions(const CKvProduct& top, Report& report) : top_(top), report_(report) {}

  void Ask() {
    // Has to come first, as the two counts reported next are gathered during this walk.
    AskNode(top_);
    SetCount("nodes", nodes_);
    // Unlike the counts that go through SetCount, this one is written even when it is 0, provided
    // the assembly has nodes.
    if (nodes_ > 0) report_.Set("missingLinks", missingLinks_);
    if (const auto scenes = top_.GetScenesManager()) {
      SetCount("scenes", scenes->GetSceneCount());
      for (std::int32_t i = 0; i < scenes->GetSceneCount(); ++i) AskScene(*scenes->GetScene(i));
    }
    if (const auto sections = top_.GetSectionPlaneFactory()) {
      SetCount("sections", sections->GetCount());
      for (std::int32_t i = 0; i < sections->GetCount(); ++i) AskSection(*sections->GetSectionPlane(i));
    }
    for (std::int32_t i = 0; i < top_.GetNamedViewCount(); ++i) top_.GetNamedView(i);
    top_.GetDefaultNamedView();
  }

private:
  void SetCount(const char* key, std::int32_t count) {
    if (count > 0) report_.Set(key, count);
  }

  void AskNode(const CKvProduct& node) {
    std::int32_t number = 0, other = 0;
    const char* path = node.GetDocumentPath(number);
    // The number has to be looked at right here, because the query for the active representation
    // below writes to the same variable. The top product is included in this count, though not in
    // the number of nodes.
    if (number != 0) ++missingLinks_;
    for (const char* text : {path, node.GetPartNumber(), node.GetInstanceName(), node.GetDescription(),
                             node.GetActiveRepresentation(number, other)}) {
      Touch(text);
    }
    if (!IsOrthonormal(node.GetPosition())) report_.Problem("a rotation is not orthonormal");
    KvRgb color;
    const std::uint8_t* preview = nullptr;
    node.GetColor(color);
    // The color is asked for a second time as seen from the top product, whatever the depth of the
    // node.
    node.GetColorInContext(color, &top_);
    node.GetPreview(preview);
    node.GetDocumentIdentifier();
    node.GetLinkNames();
    node.GetInstancePath();
    node.GetExtensionAttributes();
    if (const auto info = node.GetPartProductInfo()) info->GetProperties();
    if (std::string label; const auto material = node.GetMaterial()) material->GetLabel(label);
    // All instances of a product hold the same.
    if (products_.emplace(path, node.GetPartNumber()).second) AskContents(node);
    // Each child adds one after its own subtree is done, and the top product adds nothing: two
    // children with three each give 8. Repeated instances are walked and counted in full; only
    // their contents are asked once.
    for (std::int32_t i = 0; i < node.GetChildCount(); ++i, ++nodes_) AskNode(*node.GetChild(i));
  }

  void AskContents(const CKvProduct& node) {
    const auto constraints = node.GetConstraintManager();
    const auto joints = node.GetAssemblyJointManager();
    ElementTypes types;
    const std::int32_t constraintCount = constraints ? AskConstraints(*constraints, types, report_) : 0;
    const std::int32_t weldCount = joints ? AskJoints(*joints) : 0;
    // Recognized by address. Products further down are asked the same questions, but their counts
    // are dropped. Problems found in their constraints are still reported.
    if (&node == &top_) {
      SetCount("constraints", constraintCount);
      Json::Object elements;
      // The map is sorted by type, so the keys come out in rising order; five elements of type 2
      // give "2": 5.
      for (const auto& [type, count] : types) elements.emplace_back(std::to_string(type), count);
      if (!elements.empty()) report_.Set("constraintElements", std::move(elements));
      SetCount("welds", weldCount);
    }
    if (const auto overrides = node.GetOverrideManager()) {
      AskItems<CKvOverrideColor>(overrides->GetOverrides(CKvOverrideProp::kAll),
                                 [](const auto& one) { one.GetColor(); });
    }
    for (std::int32_t i = 0; i < node.GetParameterCount(); ++i) node.GetParameter(i);
    for (std::int32_t i = 0; i < node.GetDesignTableCount(); ++i) node.GetDesignTable(i);
    if (std::unique_ptr<CKvManikin> manikin; node.GetManikin(manikin) == CKV_DONE && manikin)
      AskManikin(*manikin);
  }

  const CKvProduct& top_;
  Report& report_;
  std::int32_t nodes_ = 0;
  std::int32_t missingLinks_ = 0;
  // The addresses of path and part number, compared as pointers and not as texts. Two nodes count
  // as one product only if they hand out the very same pointers.
  std::set<std::pair<const void*, const void*>> products_;
};

}  // namespace

void AskProduct(const std::string& path, Report& report) {
  const LoadOptionsStruct everything{.loadAnnotations = 1,
                                     .loadMaterials = 1,
                                     .loadConnections = 1,
                                     .loadScenes = 1,
                                     .loadFeatures = 1,
                                     .loadConstraints = 1};
  const std::unique_ptr<CKvProduct> product = OpenProductFile(path.c_str(), everything);
  // Relies on getting an object even for a file that does not open, since the error code is read
  // from it.
  if (!product->IsLoaded()) {
    return report.Problem("the product does not open: error " +
                          std::to_string(static_cast<int>(product->GetErrorCode())));
  }
  AssemblyQuestions(*product, report).Ask();
  AskAnnotations(*product, report);
  // The manager is a temporary that lives until the end of this statement, and so throughout the
  // call. It may be null.
  AskPublications(product->GetPublicationManager().get(), report);
}

}  // namespace norvlumo::testing
