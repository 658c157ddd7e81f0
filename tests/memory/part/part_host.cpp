#include "tests/memory/part/part_host.h"

#include <algorithm>
#include <utility>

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

PartHost::PartHost(Host& host)
    : DocumentHost(host.story, host.folder + "/Part.CATPart", host.choices.Number(10, 32)) {
  Choices& choices = host.choices;
  said_.release = release_;
  const bool byInterface = choices.Once(3);
  // Interfaces tessellate from V5R19 on.
  said_.isVisualised = choices.Once(2) && (!byInterface || release_ >= 19);
  const auto release = static_cast<KvWV5Rx>(release_ - 10);

  SaidBody first{.kind = AnyKind(choices, release_)};
  if (first.IsSet()) AddBodyOfTheLibrary(first.kind == kSet ? kPartBody : kHybridBody, 0);
  if (first.kind == kOrderedSet) first.parent = 1;
  KvWBodyProp properties = AnyBody(first, choices);
  const std::string what = Text("A part of V5R", release_, said_.isVisualised ? " with a picture" : "",
                                byInterface ? ", by its interface" : ", in session mode");
  if (byInterface) {
    KvWPartOpt options;
    options.filePath = path_.c_str();
    options.release = release;
    options.bodyProperties = new KvWBodyProp(properties);
    options.visualisation = said_.isVisualised;
    story_.Call(what, Host::Module().CreateV5CATPart(&options, interface_));
  } else {
    Host::Module().InitializeCATPart(&properties, release, false);
    document_ = story_.Call(what, Host::Module().CreateV5File(path_.c_str(), false));
    if (said_.isVisualised) Host::Module().EnableVisualization();
  }
  first.number = currentBody_ = static_cast<int>(said_.bodies.size()) + 1;
  story_.Note("it begins with " + first.Description());
  said_.bodies.push_back(std::move(first));
}

void PartHost::Step(int id, Choices& choices) {
  using P = PartHost;
  // As often as they come.
  static constexpr void (PartHost::*kSteps[])(int, Choices&) = {&P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::Draw,
                                                                &P::SayMore,
                                                                &P::SayMore,
                                                                &P::SayMore,
                                                                &P::MakeBody,
                                                                &P::MakeBody,
                                                                &P::MakeBody,
                                                                &P::ChooseBody,
                                                                &P::ChooseBody,
                                                                &P::AddAnnotation,
                                                                &P::MakeCapture,
                                                                &P::FillCapture,
                                                                &P::SayOfDocument,
                                                                &P::PublishBody,
                                                                &P::MakeLayers,
                                                                &P::AddBodyParameter,
                                                                &P::HidePlanes,
                                                                &P::MakeSelectionSet};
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
  said_.bodies.push_back({.id = -number, .number = number, .kind = kind, .parent = parent});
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
  PartHost part(host);
  Speak(part, host.choices, 3, 30);
  part.Close();
  part.Compare();
  CCatiaV5Session::TerminateV5Session();
}

}  // namespace norvlumo::memory
