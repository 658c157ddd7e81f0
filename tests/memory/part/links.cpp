// What leads to a feature, a face or an edge from elsewhere: publications, selection sets and annotations.
#include "tests/memory/part/links.h"

#include <algorithm>
#include <map>
#include <memory>

#include "tests/memory/part/part_host.h"
#include "tests/memory/part/seen_part.h"

namespace norvlumo::memory {
namespace {

// From the names of what leads somewhere to the labels of where it leads.
using Links = std::multimap<std::string, std::string>;
using Names = std::vector<std::string>;

// Gathers the links that the host said. namesOf picks which names count, so publications and
// selection sets share the walk over features, faces and edges. The targets are labels, and must
// read exactly as Targets::LabelOf and CellAt write them, with faces and edges counted from 0.
template <typename NamesOf>
Links SaidLinks(const SaidPart& part, NamesOf namesOf) {
  Links links;
  const auto add = [&](const Named& named, const std::string& target) {
    for (const std::string& name : namesOf(named)) links.emplace(name, target);
  };
  for (const Feature& feature : part.features) {
    add(feature, feature.Label());
    for (int i = 0; const Cell& face : feature.faces) add(face, Text("face ", i++, " of ", feature.Label()));
    for (int i = 0; const Cell& edge : feature.edges) add(edge, Text("edge ", i++, " of ", feature.Label()));
  }
  return links;
}

std::string CellAt(const char* kind, const std::vector<Cell>& cells, const std::vector<KvWVector>& points,
                   const Feature& feature) {
  // No match gives a negative index. The label "another face of" a feature equals no said target,
  // so the mismatch is reported and still names the feature.
  const int at = FindCell(cells, points);
  return at < 0 ? Text("another ", kind, " of ", feature.Label())
                : Text(kind, " ", at, " of ", feature.Label());
}

// Looks for each said link among those read. Names may repeat, as a selection set leads to many
// targets, so one equal target under the name is enough.
void CompareLinks(StoryTeller& story, const std::string& question, const Links& said, const Links& read) {
  for (const auto& [name, target] : said) {
    const auto [first, last] = read.equal_range(name);
    if (std::ranges::any_of(first, last, [&](const auto& link) { return link.second == target; })) continue;
    // By the kind of the target: "face", "circle".
    story.Compare(question + " of a " + target.substr(0, target.find(' ')), name, target,
                  first != last ? first->second : "nothing");
  }
  // Catches what the loop cannot see: links that were read but not said.
  story.Compare(question + ": their number", "part", said.size(), read.size());
}

}  // namespace

void PartHost::SayLinks(const Attributes& attributes, Named& named, const std::string& text,
                        const std::string& place, Choices& choices, int onceIn) {
  // A thing is published once at most. Its name is made from its text, so the reader's name shows
  // what it should lead to.
  if (attributes.publication && !named.publication) {
    choices.Perhaps(place + "publication", onceIn, [&](Choices&) {
      named.publication = "Public " + text;
      story_.Call("publish " + text, attributes.publication(named.publication->c_str()));
    });
  }
  if (attributes.selectionSet && !said_.selectionSets.empty() && named.selectionSets.empty()) {
    choices.Perhaps(place + "selection", onceIn, [&](Choices& part) {
      // Sets are counted from 1: the third entry is number 3. CompareSelectionSets takes the 1 off
      // again.
      const auto set = static_cast<int>(part.Among(said_.selectionSets) - said_.selectionSets.data()) + 1;
      named.selectionSets.push_back(set);
      story_.Call(Text(text, " into selection set ", set), attributes.selectionSet(set));
    });
  }
  // Has no check for an earlier one, so the same target may get several annotations.
  if (attributes.annotation) {
    choices.Perhaps(place + "annotation", onceIn,
                    [&](Choices& part) { Annotate(attributes.annotation, text, part); });
  }
}

void PartHost::Annotate(const Attributes::Setter<const SaidAnnotation&>& give, const std::string& target,
                        Choices& choices) {
  SaidAnnotation& said = annotations_.emplace_back(choices, NextAnnotation(), release_, true);
  said.target = target;
  // A datum target can refer to a datum that was made before it, so this waits until there is a
  // label to choose from.
  if (auto* own = std::get_if<KvWDrwDatumTarget>(&said.value); own != nullptr && !datums_.empty()) {
    choices.Perhaps("semantic", 1, [&](Choices& part) {
      GoOn();  // the document knows the datum
      said.datum = part.Of(datums_);
      own->targetType = 1;
      own->semantic = {
          .datumId = Call("id of datum " + said.datum,
                          [&](auto& document) { return document.GetDatumElementID(said.datum.c_str()); }),
          .targetForm = part.Number(1, 3),
          .dimensions = {part.Real(1, 99), part.Real(1, 99)}};
    });
  }
  // Remembered for the datum targets that come later.
  if (const auto* datum = std::get_if<KvWDrwDatumElement>(&said.value)) datums_.emplace_back(datum->label);
  // The call is expected to return the number that the annotation was given in advance, so a
  // refusal shows up here as well.
  story_.Compare("annotations: number of a new one", said.Label(), said.number,
                 story_.Call(said.Label() + " on " + target, give(said)));
}

std::string Targets::LabelOf(const CKvEntity* entity) const {
  if (entity == nullptr) return "nothing";
  // Axis systems are not looked up by tag; the x of the origin gives the id, as it does for other
  // features.
  if (const auto* axis = dynamic_cast<const CKvAxis*>(entity)) {
    Coordinates origin{};
    axis->GetOrigin(origin);
    return Text("axis system ", PlaceOf(origin[0]));
  }
  // Filled while Comparison walks the tree, so labels can be asked for only after that. The tag is
  // that of the root owner, which leads from a face or an edge to its feature.
  const auto found = features_.find(entity->GetRootOwner().GetTag());
  if (found == features_.end()) return "something unknown";
  const Feature& feature = *found->second;
  std::vector<KvWVector> points;
  // Faces are recognised by their points, since the host's count of them need not be the reader's.
  if (const auto* face = dynamic_cast<const CKvFace*>(entity)) {
    memory::Add(*face, points);
    return CellAt("face", feature.faces, points, feature);
  }
  // A feature without said edges, such as a single curve, is itself the target, so its segment
  // falls through to the feature's label.
  if (const auto* edge = dynamic_cast<const CKvCurveSegment*>(entity);
      edge != nullptr && !feature.edges.empty()) {
    memory::Add(*edge, points);
    return CellAt("edge", feature.edges, points, feature);
  }
  return feature.Label();
}

void ComparePublications(StoryTeller& story, const SaidPart& said, CKvPart& part, const Targets& targets) {
  Links links = SaidLinks(
      said, [](const Named& named) { return named.publication ? Names{*named.publication} : Names{}; });
  for (const SaidBody& body : said.bodies) {
    // The target is just "body", so the comparison tells that a body was published, but not which
    // one.
    if (body.publication) links.emplace(*body.publication, "body");
  }
  Links read;
  std::unique_ptr<CKvPublicationManager> manager;
  std::int32_t count = 0;
  // Without a manager the count stays 0, and all said publications are reported as leading to
  // nothing.
  if (part.GetPublicationManager(manager) && manager) manager->GetCount(count);
  for (int i = 0; i < count; ++i) {
    std::unique_ptr<CKvPublication> publication;
    manager->GetPublication(i, publication);
    std::string name;
    std::int32_t type = -1;
    CKvEntity* target = nullptr;
    publication->GetName(name);
    publication->GetElementType(type);
    publication->GetElement(0, target);
    // The type decides for a body, whose target is not looked at.
    read.emplace(name, type == CKvPublication::kBody ? "body" : targets.LabelOf(target));
  }
  CompareLinks(story, "publication", links, read);
}

void CompareSelectionSets(StoryTeller& story, const SaidPart& said, CKvPart& part, const Targets& targets) {
  std::unique_ptr<CKvSelectionSetFactory> factory;
  std::int32_t count = 0;
  if (part.GetSelectionSetFactory(factory) && factory) factory->GetCount(count);
  story.Compare("selection sets: their number", "part", said.selectionSets.size(), count);
  // A feature has the numbers of its sets, and these are turned into names here, because names are
  // what the reader gives.
  const Links links = SaidLinks(said, [&](const Named& named) {
    Names names;
    for (const int set : named.selectionSets) {
      names.push_back(said.selectionSets[static_cast<std::size_t>(set) - 1].name);
    }
    return names;
  });
  Links read;
  for (int i = 0; i < count; ++i) {
    std::unique_ptr<CKvSelectionSet> set;
    factory->GetSelectionSet(i, set);
    std::string name;
    std::int32_t members = 0;
    set->GetName(name);
    set->GetCount(members);
    for (int k = 0; k < members; ++k) {
      std::unique_ptr<CKvSelectionSetElement> member;
      set->GetElement(k, member);
      std::int32_t tag = 0;
      CKvEntity* target = nullptr;
      if (member) member->GetItem(0, tag, target);
      // One link for each member, all under the name of the set. A member that cannot be had
      // leaves the target null and is entered as "nothing", so it still counts in the number of
      // links.
      read.emplace(name, targets.LabelOf(target));
    }
  }
  CompareLinks(story, "selection", links, read);
}

}  // namespace norvlumo::memory
