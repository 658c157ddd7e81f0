// Selection sets of a part: list objects in a stream of their own, after the catalog manager first the sets,
// then one object for each member. The members are known when the part is closed.
#include <string>
#include <utility>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry/cell_names.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/container_classes.h"

using norvlumo::ElementReference;
using namespace norvlumo::releases;

namespace {

void AddValue(std::vector<SpecValueRecord>& values, std::string_view name, std::string type) {
  SpecValueRecord& value = values.emplace_back();
  value.name = value.secondName = name;
  value.type = std::move(type);
}

// Neither prototype nor owner.
constexpr norvlumo::ByRelease<std::string_view> kNothingRelated{{kR10, "FEFE"}, {kR18, "FE"}, {kR21, ""}};

SpecEntry ListObject(Release release, std::string_view name, std::string_view secondName,
                     std::uint32_t objectNumber) {
  SpecEntry entry;
  entry.data.firstHex = kNothingRelated[release];
  SpecObjectRecord& object = entry.object;
  object.kind = norvlumo::ObjectKind::kList;
  object.name = name;
  object.objectNumber = objectNumber;
  object.isDated = false;
  object.list = std::make_unique<SpecList>();
  object.list->secondName = secondName;
  return entry;
}

// The path to a cell: its body's feature and the steps after the container that knows the cells.
std::string CellPath(Release release, const ElementReference& member, std::string_view container) {
  std::string steps;
  norvlumo::AppendHexNumber(steps, static_cast<std::uint32_t>(member.featureId));
  steps += norvlumo::BytesToHex(CellSteps(release, member));
  const auto size = static_cast<std::uint32_t>(steps.size() / 2);

  std::string path = "1103";
  path += container;
  norvlumo::AppendHexNumber(path, size + 2);
  norvlumo::AppendHexNumber(path, static_cast<std::uint16_t>(size));
  path += steps + "054341544941";
  std::string length;
  norvlumo::AppendHexNumber(length, static_cast<std::uint32_t>(path.size() / 2));
  return "E5" + length + path;
}

}  // namespace

int CCatV5Part::CreateSelectionSet(std::string_view name) {
  norvlumo::SpecStream& stream = specStreams.selectionSets;
  if (++selectionSetCount_ == 1)
    norvlumo::WriteCatalogManager(FeaturesIn(stream), {norvlumo::catalogs::kLiterals});
  SpecEntry set =
      ListObject(release, name.empty() ? "Set" + std::to_string(selectionSetCount_) : std::string(name),
                 "CATEarlySelSetSpec", stream.NextObjectNumber());
  AddValue(set.object.list->values, "Set", "");
  if (release < kR17) {
    set.data.links.emplace_back();
  } else {
    set.data.values.emplace_back();
  }
  SetSelectionSetMembers(stream.Append(std::move(set)), "", 0);
  return 0;
}

void CCatV5Part::SetSelectionSetMembers(SpecEntry& set, const std::string& members,
                                        std::int32_t count) const {
  const std::string number = EncodeInteger(count);
  const bool newer = release >= kR17;
  set.object.list->values.front().type = "82" + number + "8181" + (newer ? "818181028181" : "");
  if (newer) {
    set.data.values.front() = number + members + "8102";
  } else {
    set.data.links.front().hex = "82" + number + members;
  }
}

int CCatV5Part::CompleteSelectionSetMembers() {
  for (int set = 1; set <= selectionSetCount_; ++set) {
    std::string members;
    std::int32_t count = 0;
    for (auto [member, end] = selectionSetMembers.equal_range(set); member != end; ++member, ++count) {
      members += EncodeInteger(static_cast<std::int32_t>(specStreams.selectionSets.NextObjectNumber()));
      CreateSelectionSetMemberRecord(member->second);
    }
    if (count > 0) SetSelectionSetMembers(specStreams.selectionSets.At(set + 1), members, count);
  }
  return 0;
}

int CCatV5Part::CreateSelectionSetMemberRecord(const ElementReference& member) {
  const bool isCell = member.kind != ElementReference::kWhole;
  const bool newer = release >= kR17;
  SpecEntry entry = ListObject(release, "SetPathSpec", "CATEarlySelSetPathSpec",
                               specStreams.selectionSets.NextObjectNumber());

  std::string steps = isCell ? "8282" : "8280FFFFFFFF";
  if (newer) steps += "81818181";
  steps += isCell ? "8681" + CellPath(release, member,
                                      identity.Of(norvlumo::part_containers::kGraphicAttributes).hex)
                  : "86FE";
  steps += newer ? "81FE81FE81FE81FE814281" : "FEFEFEFE81";
  std::vector<SpecValueRecord>& values = entry.object.list->values;
  AddValue(values, "SetPath", std::move(steps));

  if (!isCell) {
    AddValue(values, "SetObject", newer ? "8181818181810081" : "81");
    const std::string link = identity.LinkTo(norvlumo::part_containers::kSpec, member.featureId);
    if (newer) {
      entry.data.values = {"", "82" + link + "818102"};
    } else {
      entry.data.AddHex("", "8382" + link + "81");
    }
  }
  constexpr std::string_view kEndOfList = "81";
  values.back().type += kEndOfList;
  specStreams.selectionSets.Append(std::move(entry));
  return 0;
}
