// Holds what the reader tells of a part against what its host said.
#include <algorithm>
#include <cmath>
#include <memory>

#include "examples/solid_volume.h"
#include "tests/memory/part/links.h"
#include "tests/memory/part/looks.h"
#include "tests/memory/part/part_host.h"
#include "tests/memory/part/seen_part.h"

namespace norvlumo::memory {
namespace {

constexpr double kTolerance = 1e-3;

// The part starts as null and stays so unless the manager sets it, and PartHost::Compare reports
// an empty pointer as a part that did not open. Annotations, materials and selection sets are
// loaded as well, because later comparisons ask for them.
std::unique_ptr<CKvPart> Open(const std::string& path) {
  static constexpr LoadOptionsStruct kAll{.loadAnnotations = 1,
                                          .loadMaterials = 1,
                                          .loadSelectionSets = 1,
                                          .loadCgrAnnotations = 1,
                                          .loadCgr = 1,
                                          .loadFeatures = 1};
  CKvManager* manager = nullptr;
  GetReaderManager(manager);
  CKvPart* part = nullptr;
  manager->OpenPart(path.c_str(), nullptr, part, ::DocumentKind::kProbe, &kAll);
  return std::unique_ptr<CKvPart>(part);
}

// Walks the said bodies and the seen tree side by side. On the way it fills found and targets,
// which the comparisons of pictures, publications and selection sets need, so CompareMembers has
// to run before those. It keeps references and pointers into the story, the said part and the seen
// nodes, so none of these may go away or move while it is in use.
class Comparison {
public:
  Comparison(StoryTeller& story, const SaidPart& said) : story_(story), said_(said) {}

  FoundFeatures found;
  Targets targets;

  // What stands in a body, or at the part's root.
  void CompareMembers(int number, const std::vector<SeenNode>& nodes) {
    // Bodies are paired by their order under the same parent, not by name, so a wrong name is told
    // as such and does not look like a missing body.
    std::vector<const SaidBody*> bodies;
    for (const SaidBody& body : said_.bodies) {
      if (body.parent == number) bodies.push_back(&body);
    }
    std::vector<const SeenNode*> seenBodies;
    std::vector<int> features;
    for (const SeenNode& node : nodes) {
      if (node.isBody) {
        seenBodies.push_back(&node);
      } else {
        features.push_back(CompareFeature(node));
      }
    }
    // Both lists are sorted because the order of features is not compared. A seen feature that
    // nobody drew adds a 0, which makes the lists differ.
    std::ranges::sort(features);
    std::vector<int> saidFeatures;
    for (const Feature& feature : said_.features) {
      if (feature.body == number) saidFeatures.push_back(feature.id);
    }
    std::ranges::sort(saidFeatures);
    const std::string where = Text("body ", number);
    story_.Compare("tree: features in a body", where, saidFeatures, features);
    story_.Compare("tree: bodies in a body", where, bodies.size(), seenBodies.size());
    // Stops at the shorter list; the difference in number has been told just above.
    for (std::size_t i = 0; i < std::min(bodies.size(), seenBodies.size()); ++i) {
      CompareBody(*bodies[i], *seenBodies[i]);
    }
  }

private:
  // What the host did not say of a body is skipped, not compared with a default. The children lead
  // back into CompareMembers, so nested bodies are reached to any depth.
  void CompareBody(const SaidBody& body, const SeenNode& node) {
    const std::string where = body.Description();
    if (body.name) story_.CompareName("body: name", where, *body.name, node.name.c_str());
    story_.Compare("body: shown", where, said_.IsShown(body.number), node.isShown);
    if (body.looks.color) story_.Compare("body: colour", where, *body.looks.color, node.color);
    if (body.looks.layer) story_.Compare("body: layer", where, *body.looks.layer, node.layer);
    CompareMembers(body.number, node.children);
  }

  // Gives the feature's id; 0 for one that nobody drew.
  int CompareFeature(const SeenNode& node) {
    if (node.points.empty()) return 0;
    // Lines without end leave their place.
    const auto size = [](const KvWVector& point) { return std::hypot(point.x, point.y, point.z); };
    // The id comes from where the feature lies, as PartHost::PlaceFor puts it at x = kPlace * (id
    // + 0.5). The point nearest to the origin is taken because the far points of an endless line
    // may lie in another feature's place.
    const int place = PlaceOf(std::ranges::min(node.points, {}, size).x);
    // An axis line shares the place of its circle and has the negative id: the circle 7 has the
    // axis line -7.
    const int id = node.lineKind == CKvLine::Kind::kAxisLine ? -place : place;
    const auto feature = std::ranges::find(said_.features, id, &Feature::id);
    if (feature == said_.features.end()) return 0;
    // Links are resolved later by the tag of the owner, so a result that is not entered here would
    // be "something unknown" to Targets.
    if (node.result != nullptr) targets.Add(node.result->GetTag(), *feature);
    found.emplace_back(&*feature, &node);
    Compare(*feature, node);
    return id;
  }

  void Compare(const Feature& feature, const SeenNode& node) {
    const std::string where = feature.Label(), kind = feature.kind + ": ";
    if (feature.name) story_.CompareName(kind + "name", where, *feature.name, node.name.c_str());
    story_.Compare(kind + "shown", where, said_.IsShown(feature), node.isShown);

    // The farthest point decides, so one stray point is enough to report the geometry, and the
    // report tells how far off it is.
    double farthest = 0;
    for (const KvWVector& point : node.points) farthest = std::max(farthest, feature.shape.distance(point));
    if (farthest > kTolerance) story_.Compare(kind + "geometry", where, 0, farthest);
    if (!feature.shape.corners.empty())
      story_.Compare(kind + "corners", where, feature.shape.corners, node.corners);
    if (feature.shape.lineKind)
      story_.Compare(kind + "kind of line", where, *feature.shape.lineKind, node.lineKind);
    if (!feature.faces.empty() && !feature.IsCloud())
      story_.Compare(kind + "number of faces", where, feature.faces.size(), node.faces.size());
    if (const auto* solid = dynamic_cast<const CKvGroup*>(node.result); solid && feature.shape.volume) {
      constexpr double kRounding = 0.001;
      const double said = *feature.shape.volume, read = VolumeOf(BodyFaces(*solid));
      // The tolerance is relative: for a said volume of 2000 the read one must be less than 2
      // away. Written with a negation so that a NaN is reported too.
      if (!(std::abs(read - said) < kRounding * said)) story_.Compare(kind + "volume", where, said, read);
    }
    // The free function needs its namespace here, since the member of the same name hides it.
    if (const auto* cloud = dynamic_cast<const CKvCloudBody*>(node.result))
      memory::Compare(story_, where, feature.cloud, *cloud);
    CompareLooks(story_, said_, feature, node);
    CompareParameters(feature, node);
  }

  // Those of its body come after those of a solid.
  void CompareParameters(const Feature& feature, const SeenNode& node) {
    const auto* group = dynamic_cast<const CKvGroup*>(node.result);
    if (group == nullptr || feature.kind == "volume" || feature.IsAxisSystem()) return;
    std::vector<SaidParameter> said = feature.parameters;
    if (feature.givesToBody) {
      // The order counts: the feature's own parameters first, then those of its body.
      const std::vector<SaidParameter>& more = said_.Find(feature.body)->parameters;
      said.insert(said.end(), more.begin(), more.end());
    }
    std::unique_ptr<CKvObjectCollection> parameters;
    group->GetFeatureList(parameters);
    std::vector<const CKvUserParameter*> read;
    CKvObject* parameter = nullptr;
    // Without a collection the loop does not run and the list stays empty, so said parameters are
    // still compared. An object of another type becomes a null entry and keeps its position.
    for (int i = 0; parameters && parameters->GetItem(i, parameter); ++i) {
      read.push_back(dynamic_cast<const CKvUserParameter*>(parameter));
    }
    memory::Compare(story_, feature.Label(), said, read);
  }

  StoryTeller& story_;
  const SaidPart& said_;
};

}  // namespace

void PartHost::Compare() {
  said_.materialDocument = materialDocument_;
  const std::unique_ptr<CKvPart> part = Open(path_);
  if (!part) return story_.Compare("part: opens", path_, true, false);
  story_.Compare("part: error", path_, 0, static_cast<int>(part->GetError()));
  std::vector<SeenNode> nodes;
  for (int i = 0; i < part->GetNodeCount(); ++i) nodes.emplace_back(*part->GetNode(i));
  constexpr std::size_t kDefaultPlanes = 3;
  // The first node speaks for all the planes, and has to be asked before they are erased.
  if (!nodes.empty())
    story_.Compare("part: shows its planes", path_, said_.showsPlanes, nodes.front().isShown);
  // The planes are no features of the host and would count as unknown ones. With fewer than three
  // nodes, say two, just those two go.
  nodes.erase(nodes.begin(), nodes.begin() + std::min(kDefaultPlanes, nodes.size()));
  Comparison comparison(story_, said_);
  // 0 is the part's root. From here on found points into nodes, so the vector must not change any
  // more.
  comparison.CompareMembers(0, nodes);
  CompareAxisSystems(story_, *part, comparison.found);
  ComparePicture(story_, said_, *part, comparison.found);
  ComparePublications(story_, said_, *part, comparison.targets);
  CompareSelectionSets(story_, said_, *part, comparison.targets);
  CompareLayers(*part);
  SeenContents seen = ContentsOf(*part);
  // Holds the comparison by reference, so seen must not be asked for labels after this method
  // ends.
  seen.labelOf = [&](const CKvEntity* entity) { return comparison.targets.LabelOf(entity); };
  CompareContents(seen);
  CompareCaptures(seen.annotations.get(), comparison.targets);
}

}  // namespace norvlumo::memory
