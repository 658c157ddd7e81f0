#include "tests/memory/part/part_host.h"

#include <algorithm>
#include <filesystem>
#include <list>
#include <map>
#include <ranges>
#include <utility>

#include "tests/support/scratch_directory.h"

namespace norvlumo::memory {
namespace {

// Kinds of bodies that may stand in a body of each kind. Hybrid bodies and ordered sets came with V5R14.
bool MayStandIn(int kind, int parent) {
  switch (parent) {
    case kSet:
      return kind == kSet;
    case kHybridBody:
      return kind == kOrderedSet;
    case kOrderedSet:
      return kind == kOrderedSet || kind == kHybridBody;
    default:
      return false;
  }
}
int AnyKind(Choices& choices, int release) {
  static constexpr int kOldKinds[] = {kSet, kPartBody};
  return release < 14 ? choices.Of(kOldKinds) : choices.Number(0, 3);
}

using Files = std::map<std::string, std::string>;  // their contents by their paths

Files FilesIn(const std::string& folder) {
  Files files;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    const std::string path = entry.path().string();
    files[path] = testing::ReadWholeFile(path);
  }
  return files;
}

}  // namespace

std::string SaidBody::Description() const {
  static constexpr const char* kKinds[] = {"geometrical set", "hybrid body", "part body", "ordered set"};
  std::string text = Text(kKinds[kind], " ", number, " in ", parent);
  const auto add = [&](const char* what, const auto& value) {
    if (value) text += Text(", ", what, " ", *value);
  };
  add("named", name);
  add("colour", looks.color);
  add("layer", looks.layer);
  add("lines", looks.lines);
  add("edges", looks.edges);
  if (looks.material) text += ", material " + looks.material->Label();
  return looks.isHidden ? text + ", hidden" : text;
}

PartHost::PartHost(Host& host, const std::string& name, bool byInterface, Choices& choices)
    : DocumentHost(host.story, host.folder + '/' + name, choices.Number(10, 32), choices) {
  said_.release = release_;
  // Interfaces tessellate from V5R19 on.
  said_.isVisualised = choices.Once(2) && (!byInterface || release_ >= 19);
  const auto release = static_cast<KvWV5Rx>(release_ - 10);

  SaidBody first{.kind = AnyKind(choices, release_)};
  if (first.IsSet()) AddBodyOfTheLibrary(first.kind == kSet ? kPartBody : kHybridBody, 0);
  if (first.kind == kOrderedSet) first.parent = 1;
  KvWBodyProp properties = AnyBody(first, choices);
  if (byInterface) {
    KvWPartOpt options;
    options.filePath = path_.c_str();
    options.release = release;
    options.bodyProperties = new KvWBodyProp(properties);
    options.visualisation = said_.isVisualised;
    options.existingDocument = keepsIdentifier_;
    options.journal = hasJournal_;
    story_.Call(Description(true), Host::Module().CreateV5CATPart(&options, interface_));
  } else {
    Host::Module().InitializeCATPart(&properties, release, false);
    Create();
    if (said_.isVisualised) Host::Module().EnableVisualization();
  }
  first.number = currentBody_ = static_cast<int>(said_.bodies.size()) + 1;
  story_.Note(
      Text(said_.isVisualised ? "it shows itself, and " : "it ", "begins with ", first.Description()));
  said_.bodies.push_back(std::move(first));
}

void PartHost::Step(int id, Choices& choices) {
  using P = PartHost;
  // As often as they come.
  static constexpr void (PartHost::*kSteps[])(int, Choices&) = {
      &P::MakeBody,      &P::MakeBody,         &P::MakeBody,    &P::ChooseBody,
      &P::ChooseBody,    &P::AddAnnotation,    &P::MakeCapture, &P::FillCapture,
      &P::SayOfDocument, &P::PublishBody,      &P::MakeLayers,  &P::RemoveHandle,
      &P::RemoveHandle,  &P::AddBodyParameter, &P::HidePlanes,  &P::MakeSelectionSet};
  if (choices.Once(8)) return SayMore(id, choices);  // whichever document is at work: features know their own
  GoOn();
  if (choices.Once(2)) return Draw(id, choices);
  (this->*choices.Of(kSteps))(id, choices);
}

void PartHost::Close() {
  story_.Call("close", interface_ != nullptr ? Host::Module().CloseV5CATPart(interface_)
                                             : Host::Module().CloseV5File(document_));
}

KvWBodyProp PartHost::AnyBody(SaidBody& body, Choices& choices) {
  KvWBodyProp properties;
  properties.bodyType = body.kind;
  const auto say = [&](const char* name, auto& said, auto make, auto take) {
    said = choices.Perhaps(name, 4, make);
    if (said) take(*said);
  };
  Looks& looks = body.looks;
  say(
      "name", body.name, [](Choices& part) { return part.Word(); },
      [&](const std::string& name) { properties.name = CopyText(name.c_str()); });
  say(
      "colour", looks.color, [](Choices& part) { return part.Color(); },
      [&](const KvWColor& color) { properties.color = color; });
  say(
      "layer", looks.layer, [](Choices& part) { return part.Number(0, 999); },
      [&](int layer) { properties.layer = layer; });
  say("lines", looks.lines, AnyLines, [&](const LineStyle& lines) {
    properties.curveLineType = lines[0];
    properties.curveLineThickness = lines[1];
  });
  say("edges", looks.edges, AnyLines, [&](const LineStyle& edges) {
    properties.edgeLineType = edges[0];
    properties.edgeLineThickness = edges[1];
  });
  say(
      "material", looks.material, [&](Choices& part) { return AnyMaterialHere(part); },
      [&](const SaidMaterial& material) {
        material.GiveTo([&](KvWMaterialGeneric* value) { return properties.SetMaterial(value); });
      });
  choices.Perhaps("hidden", 6, [&](Choices&) {
    looks.isHidden = true;
    properties.visibility = KvW_HIDE;
  });
  return properties;
}

void PartHost::AddBodyOfTheLibrary(int kind, int parent) {
  const int number = static_cast<int>(said_.bodies.size()) + 1;
  const int standsFor = kind == kSet ? currentBody_ : 0;
  said_.bodies.push_back(
      {.id = -number, .number = number, .kind = kind, .parent = parent, .standsFor = standsFor});
}

void PartHost::MakeBody(int id, Choices& choices) {
  SaidBody body{.id = id, .kind = AnyKind(choices, release_)};
  if (const SaidBody* parent = choices.Among(said_.bodies); parent != nullptr && choices.Once(2)) {
    if (MayStandIn(body.kind, parent->kind)) body.parent = parent->number;
  }
  KvWBodyProp properties = AnyBody(body, choices);
  body.number = static_cast<int>(said_.bodies.size()) + 1;
  const int number = Call("make " + body.Description(), [&](auto& part) {
    if constexpr (requires { part.CreateBody(&properties, 0); }) {
      return part.CreateBody(&properties, body.parent);
    } else {
      return part.CreateCurrentBody(&properties, body.parent);
    }
  });
  if (number < 0) return;
  story_.Compare("number of a new body", body.Label(), body.number, number);
  said_.bodies.push_back(std::move(body));
}

void PartHost::ChooseBody(int /*id*/, Choices& choices) {
  if (interface_ != nullptr) return;
  currentBody_ = choices.Among(said_.bodies)->number;
  story_.Call(Text("go on in body ", currentBody_), Host::Module().SetCurrentBody(currentBody_));
}

void RememberPart(Host& host) {
  CCatiaV5Session::InitializeV5Session();
  const bool byInterface = host.choices.Once(3);
  host.choices.Perhaps("older", 4, [&](Choices& choices) {
    PartHost older(host, "Part.CATPart", byInterface, choices);
    Speak(older, choices, 1, 9);
    older.Close();
    older.Compare();
    testing::WriteWholeFile(host.folder + "/Part.cgr", "the picture of another program");
  });
  Files before = FilesIn(host.folder);

  std::list<PartHost> parts;
  std::list<Speaker<PartHost>> speakers;
  const auto open = [&](const char* name, Choices& choices) {
    speakers.emplace_back(parts.emplace_back(host, name, byInterface, choices), choices, 3, 30);
  };
  open("Part.CATPart", host.choices);
  host.choices.Perhaps("other", 4, [&](Choices& choices) { open("Other.CATPart", choices); });
  // In turns.
  while (!speakers.empty()) speakers.remove_if([](auto& speaker) { return !speaker.Step(); });
  for (PartHost& part : parts) part.Close();
  for (PartHost& part : parts) part.Compare();
  Files after = FilesIn(host.folder);
  for (const PartHost& part : parts) {
    for (const std::string& path : part.Files()) before.erase(path), after.erase(path);
  }
  host.story.Compare("files beside a part", host.folder, std::views::keys(before), std::views::keys(after));
  host.story.Compare("files beside a part: as they were", host.folder, true, before == after);
  CCatiaV5Session::TerminateV5Session();
}

}  // namespace norvlumo::memory
