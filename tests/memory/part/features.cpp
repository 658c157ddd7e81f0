// The features of a part: where they land, and what is said of them when they are made or later.
#include <algorithm>
#include <array>
#include <utility>

#include "tests/memory/part/part_host.h"
#include "tests/support/host_mesh.h"

namespace norvlumo::memory {

void PartHost::Draw(int id, Choices& choices) {
  // The feature joins the list before it is drawn, and the drawing functions fill it in place. The
  // list must keep its elements where they are, as DrawAxisLine adds another one while its circle
  // is still in use.
  Feature& feature = said_.features.emplace_back();
  feature.id = id;
  feature.isInPicture = said_.isVisualised;
  // With an interface the body is named for each shape and may be any; without one, features go
  // into the current body.
  feature.body = interface_ != nullptr ? choices.Among(said_.bodies)->number : currentBody_;
  feature.name = choices.Perhaps("name", 2, [](Choices& part) { return part.Word(); });
  // As often as they come.
  static constexpr void (PartHost::*kDrawings[])(Feature&, Choices&) = {
      &PartHost::DrawShape, &PartHost::DrawShape, &PartHost::DrawShape, &PartHost::DrawSolid,
      &PartHost::DrawSolid, &PartHost::DrawSolid, &PartHost::DrawAxes,  &PartHost::DrawCloud};
  (this->*choices.Of(kDrawings))(feature, choices);
  // A refused feature is taken out again, so that the comparison does not look for it. It is found
  // by its address, and the reference must not be used afterwards.
  if (feature.shape.result < 0) {
    said_.features.remove_if([&](const Feature& other) { return &other == &feature; });
  } else {
    SayMore(feature, choices, 6);
  }
}

// The body that takes the feature. In session mode the library makes one where the current one does not suit
// it; a solid still finds the host's own.
int PartHost::BodyFor(const std::string& kind, int number) {
  const SaidBody& body = *said_.Find(number);
  // A body takes one solid and a set takes none. Refused solids do not count, hence the look at
  // the result. Null is allowed, as Find may be asked for a body that does not exist.
  const auto takesSolid = [&](const SaidBody* other) {
    return other != nullptr && !other->IsSet() &&
           std::ranges::none_of(said_.features, [&](const Feature& feature) {
             return feature.IsSolid() && feature.shape.result >= 0 && feature.body == other->number;
           });
  };
  // With an interface a solid suits any body here. Volumes need a set, and all other kinds
  // anything but a part body.
  const bool suits = kind == "solid"    ? interface_ != nullptr || takesSolid(&body)
                     : kind == "volume" ? body.IsSet()
                                        : body.kind != kPartBody;
  if (suits) return number;
  // With an interface nothing is made in its place; 0 tells the caller not to draw.
  if (interface_ != nullptr) return 0;
  if (kind == "solid" && takesSolid(said_.Find(body.standsFor))) return body.standsFor;
  AddBodyOfTheLibrary(kind == "solid" ? kPartBody : kSet, 0);
  // A new set becomes the current body and takes the features that follow, while a part body made
  // for a solid does not.
  if (kind != "solid") currentBody_ = said_.bodies.back().number;
  return said_.bodies.back().number;
}

KvWVector PartHost::PlaceFor(const Feature& feature, Choices& choices) {
  // The middle of the stretch of x that belongs to the id: feature 2 lies at 2.5 times kPlace.
  // Comparison gets the id back from x, so x must not be random like y and z.
  return {kPlace * (feature.id + 0.5), choices.Real(-50, 50), choices.Real(-50, 50)};
}

void PartHost::DrawShape(Feature& feature, Choices& choices) {
  const ShapeKind& kind = choices.Of(choices.Once(3) ? kSurfaces : kCurves);
  feature.kind = kind.name;
  const bool isOldPoint = said_.release == 10 && feature.kind == "point";  // V5R10 has no pictures of points
  // Can take the feature out of the picture but not put it in, as said_.isVisualised has already
  // decided that.
  feature.isInPicture &= kind.hasPicture && !isOldPoint;
  feature.body = BodyFor(feature.kind, feature.body);
  if (feature.body == 0) return;
  const Frame frame = Frame::Turned(PlaceFor(feature, choices), choices.Real(0, 6), choices.Real(0, 6));
  feature.shape = kind.draw({testing::ShapeHost(interface_, feature.body), choices, frame, NameOf(feature)});
  story_.Call(Text("draw ", feature.Label(), " in body ", feature.body), feature.shape.result);
}

void PartHost::DrawAxes(Feature& feature, Choices& choices) {
  feature.kind = "axis system";
  const bool inBody = choices.Once(2);
  // An axis system that is not to go into a body, or would land in a part body, belongs to the
  // root. That is 0 in what is said, but -1 for the host just below.
  feature.body = inBody && said_.Find(feature.body)->kind != kPartBody ? feature.body : 0;
  const std::shared_ptr axes =
      testing::ShapeHost(interface_, feature.body > 0 ? feature.body : -1).New<CKvWAxisSystem>();
  const KvWVector at = PlaceFor(feature, choices);
  const Frame frame = Frame::Turned(at, choices.Real(0, 6), choices.Real(0, 6));
  feature.shape = {
      axes->CreateEntity(at, frame.x, frame.y, frame.z, NameOf(feature), inBody), Attributes(axes),
      [=](const KvWVector& other) { return std::hypot(other.x - at.x, other.y - at.y, other.z - at.z); }};
  story_.Call(Text("draw ", feature.Label(), " in body ", feature.body), feature.shape.result);
}

// The reader's picture has none.
void PartHost::DrawAxisLine(Feature& circle, Choices& choices) {
  Feature& feature = said_.features.emplace_back();
  // Shares the circle's place, and the minus sign tells the two apart when they are read.
  feature.id = -circle.id;
  feature.kind = "axis-line";
  feature.body = circle.body;
  KvWAxisLine axis;
  feature.name = choices.Perhaps("name", 2, [](Choices& part) { return part.Word(); });
  if (feature.name) axis.name = CopyText(feature.name->c_str());
  // The looks travel in the axis structure, so they have to be chosen before the call that draws
  // it.
  Looks& looks = feature.looks;
  looks.color = choices.Perhaps("colour", 2, [](Choices& part) { return part.Color(); });
  if (looks.color) axis.color = *looks.color;
  looks.layer = choices.Perhaps("layer", 2, [](Choices& part) { return part.Number(0, 999); });
  if (looks.layer) axis.layer = *looks.layer;
  choices.Perhaps("hide", 4, [&](Choices&) {
    looks.isHidden = true;
    axis.visibility = KvW_HIDE;
  });
  // Takes the function out of the circle, so that no second axis line is drawn for it, even if
  // this one is refused.
  feature.shape = std::exchange(circle.shape.drawAxisLine, nullptr)(axis, choices);
  story_.Call(Text("axis line of ", circle.Label()), feature.shape.result);
}

void PartHost::SayMore(int /*id*/, Choices& choices) {
  // There may be no feature yet, and then nothing is said.
  if (Feature* feature = choices.Among(said_.features)) SayMore(*feature, choices, 2);
}

void PartHost::SayMore(Feature& feature, Choices& choices, int onceIn) {
  const Attributes& attributes = feature.shape.attributes;
  Looks& looks = feature.looks;
  // Whether it has just been said.
  const auto say = [&](const char* name, const auto& set, auto& said, auto make) {
    if (!set || said) return false;
    const auto value = choices.Perhaps(name, onceIn, make);
    if (value && story_.Call(Text(name, " of ", feature.Label(), ": ", *value), set(*value)) >= 0)
      said = value;
    return said.has_value();
  };
  // Null unless the feature passes its looks on; then its layer and its material are expected of
  // the body too.
  Looks* const body = feature.givesToBody ? &said_.Find(feature.body)->looks : nullptr;
  say("colour", attributes.color, looks.color, [](Choices& part) { return part.Color(); });
  say("transparency", attributes.transparency, looks.transparency,
      [](Choices& part) { return part.Number(0, 255); });
  // A solid in a hybrid body gets no layer: the null setter makes say return at once.
  const bool takesLayer = !feature.IsSolid() || said_.Find(feature.body)->kind != kHybridBody;
  const bool saysLayer = say("layer", takesLayer ? attributes.layer : nullptr, looks.layer,
                             [](Choices& part) { return part.Number(0, 999); });
  if (saysLayer && body != nullptr) body->layer = looks.layer;
  say("lines", attributes.lines, looks.lines, AnyLines);
  say("edges", attributes.edges, looks.edges, AnyLines);
  // Hiding is kept only if the call succeeds, since the comparison expects the feature to be
  // hidden from then on.
  if (attributes.visibility && !looks.isHidden) {
    choices.Perhaps("hide", onceIn, [&](Choices&) {
      looks.isHidden = story_.Call("hide " + feature.Label(), attributes.visibility(KvW_HIDE)) >= 0;
    });
  }
  if (attributes.material && !looks.material) {
    looks.material = choices.Perhaps("material", onceIn, [&](Choices& part) {
      SaidMaterial material = AnyMaterialHere(part);
      story_.Call(Text("material of ", feature.Label(), ": ", material.Label()),
                  material.GiveTo(attributes.material));
      return material;
    });
    if (looks.material && body != nullptr) body->material = looks.material;
  }
  if (attributes.parameter) {
    choices.Perhaps("parameter", onceIn, [&](Choices& part) {
      // Named by how many there are, so the first is Par0 and the next Par1. A refused one is not
      // counted, and its name is used again.
      const SaidParameter parameter(part, Text("Par", feature.parameters.size()));
      if (story_.Call("parameter of " + feature.Label(), attributes.parameter(parameter.ForHost())) >= 0) {
        feature.parameters.push_back(parameter);
      }
    });
  }
  SayLinks(attributes, feature, feature.Label(), "", choices, onceIn);
  // The function is there for a circle that has no axis line yet.
  if (feature.shape.drawAxisLine && release_ >= 12)
    choices.Perhaps("axis", 2, [&](Choices& part) { DrawAxisLine(feature, part); });
}

}  // namespace norvlumo::memory
