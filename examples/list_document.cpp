// An example host that reads: lists the containers, streams, entities and spec objects of V5 documents. A
// file that does not open and parse whole gets one line on standard error, and the status is 1.
#include <norvlumo/reader.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "output.h"
#include "printable.h"

namespace {

using Block = CKvSpecBlock;
using Object = CKvSpecObject;
using Value = CKvSpecVal;

// All output passes here.
void Print(std::string_view line, std::FILE* target = stdout) {
  std::fprintf(target, "%s\n", Printable(line).c_str());
}

// The blank line sets a section off from the one before, so a section need not end with one.
void PrintHeading(std::string_view heading) {
  Print("");
  Print(heading);
}

// Building a std::string from a null pointer is undefined, so null becomes empty here.
std::string Text(const char* text) { return text == nullptr ? "" : text; }

// Text of 121 bytes shows its first 120, with the dots after the closing quote to tell them from
// dots in the text.
std::string Quoted(std::string_view text) {
  constexpr std::size_t kLongest = 120;
  return '"' + std::string(text.substr(0, kLongest)) + (text.size() > kLongest ? "\"..." : "\"");
}

// Only 1 takes the singular: "0 faces", "1 face", "2 faces".
std::string Count(std::size_t count, std::string_view one, std::string_view many) {
  return std::to_string(count) + ' ' + std::string(count == 1 ? one : many);
}

// Adds at least one space, so columns do not run together: at width 8 "shown" is filled up to 8,
// while a text of 40 characters at width 40 becomes 41.
std::string Left(std::string text, std::size_t width) {
  text.resize(std::max(text.size() + 1, width), ' ');
  return text;
}

// The inner minimum keeps the unsigned subtraction from wrapping. A number wider than its column
// gets no padding and is printed whole.
std::string Right(std::int64_t number, std::size_t width) {
  const std::string text = std::to_string(number);
  return std::string(width - std::min(width, text.size()), ' ') + text;
}

std::string Reference(const Object* object) {
  return object == nullptr ? "none" : '#' + std::to_string(Object::GetId(object));
}

// std::to_chars writes the shortest text that reads back as the same number, 0.1 as "0.1", and no
// terminating null, so the string is built from two pointers. That takes 24 characters at most, so
// 32 leave no failure to check for.
std::string Real(double number) {
  char text[32];
  return {text, std::to_chars(text, std::end(text), number).ptr};
}

// Any kind not named here is taken for an object and shown by its id.
std::string Element(const Value* value, std::int32_t index) {
  switch (Value::GetValueKind(value)) {
    case SpecValueKind::kInt:
      return std::to_string(Value::GetInt(value, index));
    case SpecValueKind::kDouble:
      return Real(Value::GetDouble(value, index));
    case SpecValueKind::kString:
      return Quoted(Value::GetString(value, index).value_or(""));
    default:
      return Reference(Value::GetObject(value, index));
  }
}

// " = 1, 2, 3", and nothing for an empty value.
std::string Assignment(const Value* value) {
  // Of 15 values the first 12 are written, then ", ... (15 in all)". At 12 or fewer nothing is
  // cut.
  constexpr std::int32_t kMost = 12;
  const std::int32_t count = Value::GetValueCount(value);
  std::string text;
  for (std::int32_t i = 0; i < std::min(count, kMost); ++i)
    text += (i == 0 ? " = " : ", ") + Element(value, i);
  return count > kMost ? text + ", ... (" + std::to_string(count) + " in all)" : text;
}

void ListObject(const Object* object) {
  const std::int32_t kind = Object::GetKind(object);
  std::string line = "  " + Reference(object) + ' ';
  // A kind that is none of the three constants reads as "feature".
  line += kind == Object::kLiteral     ? "literal"
          : kind == Object::kReference ? "reference"
          : kind == Object::kStartup   ? "startup"
                                       : "feature";
  if (const char* type = Object::GetLateTypeName(object)) line += ' ' + Text(type);
  // Text turns null into empty, so this one test leaves out both a missing and an empty name.
  if (const std::string name = Text(Object::GetName(object)); !name.empty()) line += ' ' + Quoted(name);
  if (const Object* father = Object::GetFather(object)) line += " in " + Reference(father);
  Print(line + Assignment(Object::GetLiteralValue(object)));

  for (std::int32_t i = 0; i < Object::GetAttributeCount(object); ++i) {
    const CKvSpecAttribute* attribute = Object::GetAttribute(object, i);
    Print("      " + Text(CKvSpecAttribute::GetName(attribute)) +
          Assignment(CKvSpecAttribute::GetValue(attribute)));
  }
}

void ListContainers(const V5ContainerStruct& record) {
  PrintHeading("Containers");
  for (const ContainerEntry& container : record.containers) {
    Print("  " + Left(container.name, 32) + container.identifier);
  }
}

void ListStreams(const V5ContainerStruct& record) {
  PrintHeading("Streams");
  // The number printed is the index by which the stream functions know the stream.
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    Print(Right(stream, 5) + "  " + Left(GetContainerStreamName(stream, record), 40) +
          Right(GetContainerStreamSize(stream, record), 10) + " bytes");
  }
}

void ListEntities(const V5ContainerStruct& record) {
  if (record.entities.empty()) return;
  // An ordered map, so the types come out in ascending order.
  std::map<std::int32_t, std::int64_t> counts;
  for (const EntityRecord& entity : record.entities) ++counts[entity.type];
  PrintHeading("Entities");
  for (const auto& [type, count] : counts) Print(Right(count, 9) + " of type " + std::to_string(type));
}

// Faces share their edges, and edges their vertices: each counts once, by the id of its record.
struct Cells {
  // Despite its name, holders takes the id of every entity visited, faces and edges too. The other
  // three sets are what ListBodies counts.
  std::set<std::int32_t> holders, faces, edges, vertices;

  void Add(const CKvEntity* entity) {
    // The insert tests and marks in one step, before going deeper. Shared entities are thus walked
    // once, and a cycle ends when it comes back to an id already seen.
    if (entity == nullptr || !holders.insert(entity->GetId()).second) return;
    // These are separate tests and not an else chain, so an entity that answers to several classes
    // is followed through each of them.
    if (const auto* group = dynamic_cast<const CKvGroup*>(entity)) Add(group->GetMembers());
    if (const auto* solid = dynamic_cast<const CKvSolid*>(entity)) Add(solid->GetBodies());
    if (const auto* volume = dynamic_cast<const CKvBody*>(entity)) Add(volume->GetSkins());
    if (const auto* skin = dynamic_cast<const CKvSkin*>(entity)) Add(skin->GetFaces());
    if (const auto* loop = dynamic_cast<const CKvLoop*>(entity)) Add(loop->GetSegments());
    if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(entity)) Add(wire->GetSegments());
    if (dynamic_cast<const CKvPointEntity*>(entity) != nullptr) vertices.insert(entity->GetId());
    if (const auto* face = dynamic_cast<const CKvFace*>(entity)) {
      faces.insert(face->GetId());
      Add(face->GetLoops());
    }
    if (const auto* segment = dynamic_cast<const CKvCurveSegment*>(entity)) {
      edges.insert(segment->GetId());
      // The ends come from the segment's own ids, with no vertex entity needed. A closed edge with
      // the same vertex at both ends adds one, and a vertex also met as a point entity is not
      // counted twice.
      vertices.insert({segment->GetStartVertexId(), segment->GetEndVertexId()});
    }
  }
  template <typename Member>
  void Add(const Members<Member>& members) {
    // Null members need no test here, as the other Add returns on null.
    for (const auto& member : members) Add(member.get());
  }
};

void ListBodies(WholeDocument& document) {
  // Indexed by the distance of the group's type from kPointGroup, so the order must follow that of
  // the type numbers.
  constexpr const char* kKinds[] = {"points", "curves", "surfaces", "solids", "mixed"};
  if (document.GetRecord().bodies.empty()) return;
  PrintHeading("Bodies");
  for (const std::int32_t body : document.GetRecord().bodies) {
    const auto group = NewGroup(body, document);
    if (!group) continue;
    // New for each body: a face or edge that two bodies share counts in both.
    Cells cells;
    cells.Add(group.get());
    Print(Right(group->GetTag(), 9) + "  " +
          Left(kKinds[group->GetType() - norvlumo::entity_type::kPointGroup], 10) +
          Left(group->IsShown() == 1 ? "shown" : "hidden", 8) + Count(cells.faces.size(), "face", "faces") +
          ", " + Count(cells.edges.size(), "edge", "edges") + ", " +
          Count(cells.vertices.size(), "vertex", "vertices"));
  }
}

// The box is that of the vertices as stored, without the bodies' matrices.
void ListMesh(CKvCgr* cgr) {
  if (cgr == nullptr) return;
  std::size_t triangles = 0;
  // Lowest corner, then highest. The infinities make the first vertex replace all six.
  float box[] = {INFINITY, INFINITY, INFINITY, -INFINITY, -INFINITY, -INFINITY};
  // The declaration is the condition: the first null body ends the loop, and the faces below work
  // the same way.
  for (std::int32_t i = 0; const CKvBodyTess* body = cgr->GetBody(i); ++i) {
    for (std::int32_t j = 0; const CKvFaceTess* face = body->GetFace(j); ++j) {
      triangles += static_cast<std::size_t>(face->GetTriangleCount());
      // A strip of n vertices makes n - 2 triangles, 5 making 3. Sizes are unsigned, so raising
      // them to at least 2 first keeps a strip of 1 at 0 instead of wrapping to a huge number.
      // Fans count alike.
      for (std::int32_t k = 0; k < face->GetStripCount(); ++k)
        triangles += std::max(face->GetStripSize(k), 2u) - 2;
      for (std::int32_t k = 0; k < face->GetFanCount(); ++k)
        triangles += std::max(face->GetFanSize(k), 2u) - 2;
    }
    // Vertices belong to the body and not to its faces, so the box takes in those that no triangle
    // uses too.
    for (std::int32_t j = 0; j < body->GetVertexCount(); ++j) {
      for (int axis = 0; axis < 3; ++axis) {
        box[axis] = std::min(box[axis], body->GetVertex(j)[axis]);
        box[axis + 3] = std::max(box[axis + 3], body->GetVertex(j)[axis]);
      }
    }
  }
  char corners[128] = "";
  // Without triangles the corners stay empty, and the heading ends after the count. A float takes
  // at most 12 characters with %g, so six of them and the 23 of fixed text fit in 128.
  if (triangles != 0) {
    std::snprintf(corners, sizeof corners, ", from (%g, %g, %g) to (%g, %g, %g)", box[0], box[1], box[2],
                  box[3], box[4], box[5]);
  }
  PrintHeading("Tessellation: " + Count(static_cast<std::size_t>(cgr->GetBodyCount()), "body", "bodies") +
               ", " + Count(triangles, "triangle", "triangles") + corners);
}

void ListNaming(const WholeDocument& document) {
  const auto [scopes, nodes] = document.CountNamingRecords();
  // The heading is the whole section, and it is left out only when both counts are 0.
  if (scopes == 0 && nodes == 0) return;
  PrintHeading("Naming stream: " + Count(scopes, "scope", "scopes") + ", " + Count(nodes, "node", "nodes"));
}

// The tree shows results, not history: under a body stand its solid and its sketches.
void ListTree(CKvPart& part) {
  // Counted in levels of two spaces: below level 40 the indent stays at 80, however deep the tree.
  constexpr std::size_t kDeepestIndent = 40;
  struct Level {
    std::unique_ptr<CKvNodeObject> node;  // null for the part
    // Index of the child to ask for next, kept here so that the walk can go on after a subtree is
    // done.
    std::int32_t next = 0;
  };
  if (part.GetNodeCount() == 0) return;
  PrintHeading("Tree");
  // A stack of its own takes the place of recursion, so a deep tree does not use up the call
  // stack. It starts with one level for the part. For nodes A with child B, then C, it prints A,
  // B, C at indents 2, 4, 2.
  for (std::vector<Level> levels(1); !levels.empty();) {
    Level& level = levels.back();
    // The index moves on before the push below, which can reallocate the vector and leave the
    // reference level dangling.
    if (auto node = level.node ? level.node->GetChild(level.next++) : part.GetNode(level.next++)) {
      const std::string indent(2 * std::min(levels.size(), kDeepestIndent), ' ');
      Print(indent + node->GetName().value_or("?") + (node->IsShown() == 0 ? " (hidden)" : ""));
      // The node is printed before it is moved from. The new level owns it, so it lives until its
      // children are done and the level is popped.
      levels.push_back({std::move(node)});
    } else {
      levels.pop_back();
    }
  }
}

void ListParameters(CKvPart& part) {
  std::int32_t count = 0;
  // Supplies the count for the loop. As count starts at 0, nothing is listed if the call leaves it
  // alone.
  part.CollectParameters(count);
  bool isFirst = true;
  for (std::int32_t i = 0; i < count; ++i) {
    CKvPart::Parameter parameter;
    if (part.GetParameter(i, parameter) != CKV_DONE) continue;
    // The heading waits for the first parameter that can be read: std::exchange gives true once
    // and false from then on, so a part with none shows no empty section.
    if (std::exchange(isFirst, false)) PrintHeading("Parameters");
    std::string value;
    // At most one of these three tests succeeds, as a variant holds one type at a time. Just the
    // first of the values is shown, and any other type leaves the text after the equals sign
    // empty.
    if (const auto* reals = std::get_if<std::vector<double>>(&parameter.values)) value = Real(reals->front());
    if (const auto* texts = std::get_if<std::vector<const char*>>(&parameter.values))
      value = Quoted(Text(texts->front()));
    if (const auto* integers = std::get_if<std::vector<std::int32_t>>(&parameter.values))
      value = std::to_string(integers->front());
    Print("  " + parameter.name + " = " + value);
  }
}

// Any other kind of document does not open as a part.
void ListPart(const std::string& path) {
  EnableDefaultLoadFeatures();
  CKvPart* part = OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe);
  // Not an error: List has already read the document whole, so the tree and the parameters are
  // just left out.
  if (part == nullptr) return;
  ListTree(*part);
  ListParameters(*part);
  // The release call takes the address of a base pointer, and a CKvPart** does not convert to
  // CKvObject**, hence the copy. It comes last, after both listings have let go of their nodes.
  CKvObject* object = part;
  ReleaseReaderObject(&object);
}

void ListObjects(const WholeDocument& document) {
  const auto& containers = document.GetRecord().containers;
  for (std::size_t container = 0; container < containers.size(); ++container) {
    const Block* block = document.GetBlock(container);
    // A null block alone means nothing to list, and the container is passed over in silence. Only
    // one that the document reports as unread gets a line.
    if (block == nullptr && !document.IsUnread(container)) continue;
    Print("");
    if (block == nullptr) {
      Print("Spec objects of " + containers[container].name + ": not read");
      continue;
    }
    Print("Spec objects of " + containers[container].name + ", version " +
          std::to_string(static_cast<int>(block->GetSpecVersion())));
    for (std::int32_t i = 0; i < Block::GetObjectCount(block); ++i) ListObject(Block::GetObject(block, i));
  }
}

std::string Summary(const WholeDocument& document) {
  // Indexed by the record's kind, so the order must stay that of the enumeration.
  constexpr const char* kKinds[] = {"part", "product", "CGR", "drawing", "shape", "material document"};
  const V5ContainerStruct& record = document.GetRecord();
  std::size_t objects = 0;
  for (std::size_t container = 0; container < record.containers.size(); ++container) {
    // Runs for containers without a block too, so the sum relies on GetObjectCount taking null.
    objects += static_cast<std::size_t>(Block::GetObjectCount(document.GetBlock(container)));
  }
  const std::int32_t release = document.GetProbe().release;
  // A negative release is left out of the line, while 20 gives "part of V5R20".
  return kKinds[static_cast<int>(record.kind)] + (release < 0 ? "" : " of V5R" + std::to_string(release)) +
         ", " + Count(record.containers.size(), "container", "containers") + ", " +
         Count(static_cast<std::size_t>(GetContainerStreamCount(record)), "stream", "streams") + ", " +
         Count(objects, "spec object", "spec objects") + ", " +
         Count(record.entities.size(), "entity", "entities");
}

bool List(const std::string& path, bool isBrief) {
  WholeDocument document(path);
  if (!document.IsWhole()) {
    // Standard output may be buffered: without the flush, the failure could show up ahead of
    // listings printed before it when both go to the same place.
    std::fflush(stdout);
    Print(path + ": " + document.GetFailure(), stderr);
    return false;
  }
  Print(path + ": " + Summary(document));
  // The summary above is all that the brief form prints. A document that is not whole has failed
  // by now in either form.
  if (isBrief) return true;
  ListContainers(document.GetRecord());
  ListStreams(document.GetRecord());
  ListEntities(document.GetRecord());
  ListBodies(document);
  ListMesh(document.GetCgr());
  ListNaming(document);
  ListPart(path);
  ListObjects(document);
  Print("");
  return true;
}

}  // namespace

int main(int argumentCount, char** arguments) {
  std::span<char*> paths(arguments + 1, arguments + argumentCount);
  const bool isBrief = !paths.empty() && paths[0] == std::string_view("--brief");
  // The bool counts as 0 or 1, so just the option is dropped. It is known only as the first
  // argument; later on it would be taken for a path.
  paths = paths.subspan(isBrief);
  if (paths.empty()) {
    Print("usage: list_document [--brief] FILE...", stderr);
    return 2;
  }
  bool areWhole = true;
  // Unlike &&, the &= does not stop at a failure: each path is listed, and one bad file is enough
  // to change the status.
  for (const char* path : paths) areWhole &= List(path, isBrief);
  return Finish(areWhole ? EXIT_SUCCESS : EXIT_FAILURE);
}
