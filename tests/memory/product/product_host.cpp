/*
 * Writes products at random through one of two programming interfaces, keeps a model of what was
 * said, and reads each file back to compare it with that model. A ProductHost is constructed, then
 * told things by Step or Repeat, then closed, and compared only after that, since Compare opens
 * the finished file. Its File() hands path, look and components on, so that a later product can
 * take it as a component and know what to expect below. RememberProduct builds such a chain from
 * the inside out, then writes lower products anew and checks that those above, which are not
 * written again, show the change.
 */
#include "tests/memory/product/product_host.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <utility>

#include "tests/memory/frame.h"

namespace norvlumo::memory {

// Fills twelve numbers in the order that MatrixOf relies on: the axes x, y and z at 0 to 8, then
// the origin at 9 to 11.
KvPlacement AnyPlacement(Choices& choices) {
  const Frame frame =
      Frame::Turned({choices.Real(-999, 999), choices.Real(-999, 999), choices.Real(-999, 999)},
                    choices.Real(0, 6), choices.Real(0, 6));
  KvPlacement placement{};
  auto to = placement.begin();
  for (const KvWVector& row : {frame.x, frame.y, frame.z, frame.origin}) {
    for (const double value : {row.x, row.y, row.z}) *to++ = value;
  }
  return placement;
}
// Spreads twelve numbers over sixteen, row by row: placement 3 to 5 goes to elements 4 to 6, and
// the origin from 9 to 11 goes to elements 12 to 14. Elements 3, 7 and 11 keep what a new
// KvWTransform has there.
KvWTransform MatrixOf(const KvPlacement& placement) {
  KvWTransform matrix;
  for (std::size_t row = 0; row < 4; ++row) std::copy_n(&placement[3 * row], 3, &matrix.elements[4 * row]);
  matrix.elements[15] = 1;
  return matrix;
}

// Without properties, or without display properties in them, the default look is returned.
// Otherwise -1 in a number means that nothing was said, which becomes an empty optional, so that a
// transparency of 0 still counts as said.
Look LookOf(const std::optional<KvWFileProperties>& properties) {
  Look look;
  if (!properties || properties->displayProperties == nullptr) return look;
  const KvWDisplayProp& said = *properties->displayProperties;
  const auto given = [](int value) { return value == -1 ? std::nullopt : std::optional(value); };
  // The red part alone tells whether a colour was given.
  if (said.color.r != kUnsetColor.r) look.color = said.color;
  look.transparency = given(said.transparency);
  look.lineType = given(said.lineType);
  look.lineThickness = given(said.lineThickness);
  look.isShown = said.visibility != KvW_HIDE;
  return look;
}

// Opens the product in one of two ways, and Close later tells them apart by whether interface_ is
// set. Scenes are asked for in both: by an option here, by ProcessScenes there. Names in newNames
// mark a product that is written to replace an older one.
ProductHost::ProductHost(Host& host, const std::string& name, int release, bool byInterface,
                         std::vector<ComponentFile> files, Choices& choices, std::string newNames)
    : DocumentHost(host.story, host.folder + '/' + name, release, choices, !newNames.empty()),
      newNames_(std::move(newNames)),
      files_(std::move(files)) {
  const auto forRelease = static_cast<KvWV5Rx>(release - 10);
  if (byInterface) {
    KvWProdOpt options;
    options.filePath = path_.c_str();
    options.release = forRelease;
    options.scenes = true;
    options.existingDocument = keepsIdentifier_;
    options.journal = hasJournal_;
    story_.Call(Description(true), Host::Module().CreateV5CATProduct(&options, interface_));
  } else {
    Host::Module().InitializeCATProduct(forRelease);
    Host::Module().ProcessScenes();
    Create();
  }
}

// Draws one of twelve kinds: 1 to 3 add a component, 4, 11 and 12 say something of the whole
// product, and 5 to 10 speak of a component that is there. Of these, 5 to 7 go to a part below it
// if it has any, otherwise to the component itself.
void ProductHost::Step(int id, Choices& choices) {
  GoOn();
  const int kind = choices.Number(1, 12);
  if (kind <= 3) return Add(id, choices);
  if (kind == 4 || kind > 10) {
    // SayOfDocument fills three of the six places so that it is drawn more often than the others.
    static constexpr void (ProductHost::*kSayings[])(int, Choices&) = {
        &ProductHost::MakeSection,   &ProductHost::AddAttribute,  &ProductHost::BeginPart,
        &ProductHost::SayOfDocument, &ProductHost::SayOfDocument, &ProductHost::SayOfDocument};
    return (this->*choices.Of(kSayings))(id, choices);
  }
  Component* component = choices.Among(components_);
  // Before the first component was added there is nothing to speak of, and the step passes without
  // a call.
  if (component == nullptr) return;
  if (kind <= 7 && !component->children.empty()) return SayOfPartOf(*component, choices);
  SayOfComponent(*component, choices);
}

// Scenes come first because they need the product open and refer to components by the numbers it
// gave them. CloseParts then runs exactly once, before or after the product is closed, and its
// argument must say which: on that depends whether components count as lost.
void ProductHost::Close(Choices& choices) {
  GoOn();
  for (int i = choices.Number(0, 2); i > 0; --i) {
    choices.Perhaps(Text("scene", i), 1, [&](Choices& part) { MakeScene(i, part); });
  }
  const bool closesPartsFirst = choices.Once(2);
  if (closesPartsFirst) CloseParts(true);
  story_.Call("close", interface_ != nullptr ? Host::Module().CloseV5CATProduct(interface_)
                                             : Host::Module().CloseV5File(document_));
  if (!closesPartsFirst) CloseParts(false);
}

// Takes over the look and the components of the chosen file, since a component shows what its file
// says until something else is said of it here.
void ProductHost::Add(int id, Choices& choices) {
  const ComponentFile& file = choices.Of(files_);
  Component component;
  component.id = id;
  component.file = file.path;
  // Assigns only the Look within the component, so the id and file set above stay.
  static_cast<Look&>(component) = file.look;
  component.children = file.components;
  // The refused component is not put into the model. Had the product kept it after all, the number
  // of components would differ in CompareAll.
  choices.Perhaps("no axes", 6, [&](Choices& part) {
    const KvWTransform matrix = WithoutAxes({part.Real(-99, 99), 0, 0});
    ExpectRefusal("add a component without axes",
                  [&](auto& product) { return product.AddExistingComponent(file.path.c_str(), &matrix, 0); });
  });
  const auto placement = choices.Perhaps("placement", 2, AnyPlacement);
  if (placement) component.placement = *placement;
  Add(std::move(component), placement.has_value());
  // In a product written anew each new component is named at once, from the prefix and its id:
  // "neu1-" and 3 give "neu1-3". Marking the name as said keeps SayOfComponent from changing it
  // later.
  if (newNames_.empty()) return;
  Component& added = components_.back();
  added.saidOnce.insert("name");
  added.name = Text(newNames_, id);
  Call("name of " + added.Label() + ": " + *added.name,
       [&](auto& product) { return product.SetComponentInstanceName(added.number, added.name->c_str()); });
}

// Without a placement the product gets a null matrix, and the model keeps the default placement,
// which CompareComponent then expects. The number that the product returns is what later calls
// must use for this component, so it is stored before the component moves into the list.
void ProductHost::Add(Component component, bool isPlaced) {
  const KvWTransform matrix = MatrixOf(component.placement);
  component.number =
      Call("add " + component.Label() + ", " + std::filesystem::path(component.file).filename().string(),
           [&](auto& product) {
             return product.AddExistingComponent(component.file.c_str(), isPlaced ? &matrix : nullptr, 0);
           });
  components_.push_back(std::move(component));
}

// Stands in for the random steps when a product is written anew: file properties first, then those
// components of the older one that can be recognised, shuffled, then up to three new ones. The
// older host must still exist, since its components are read here.
void ProductHost::Repeat(const ProductHost& older, Choices& choices) {
  GoOn();
  properties_ = older.properties_;
  if (properties_)
    Call("file properties again", [&](auto& product) { return product.SetFileProperties(*properties_); });
  std::vector<const Component*> repeated;
  for (const Component& component : older.components_) {
    // A name tells a component apart only if it occurs once in the older product. Two components
    // called "Same" are both left out.
    const bool isKnown =
        component.name && std::ranges::count(older.components_, component.name, &Component::name) == 1;
    // Left out as well are components whose parts were spoken of, those with a material and those
    // of a foreign format, because the calls below repeat only name, placement and look.
    if (isKnown && !component.isSaidInside && !component.IsForeign() && !component.material)
      repeated.push_back(&component);
  }
  // Shuffles from the end: with three components, the last changes places with one of 0 to 2, then
  // the middle one with one of 0 to 1. Either may stay where it is.
  for (std::size_t i = repeated.size(); i > 1; --i)
    std::swap(repeated[i - 1],
              repeated[static_cast<std::size_t>(choices.Number(0, static_cast<int>(i) - 1))]);
  for (const Component* said : repeated) {
    choices.Perhaps("again" + *said->name, 1, [&](Choices& part) {
      // Works on a copy, so the older model stays as it was. The new component is added from the
      // file as it is now, so an earlier loss no longer applies.
      Component changed = *said;
      changed.isLost = false;
      if (release_ >= 14 && part.Once(3)) {
        changed.color = part.Color();
        changed.transparency = part.Number(0, 255);
        // Marked as said, or the calls below would skip the new values and the model would expect
        // a look that the product was never told.
        changed.saidOnce.insert({"colour", "transparency"});
      }
      // Always passes a matrix, even where the older component was added without one, because its
      // placement is known from the model.
      Add(std::move(changed), true);
      const Component& again = components_.back();
      const int number = again.number;
      // Repeats only what was said of the component itself. A colour that merely came from its
      // file is in the model too, but not in saidOnce, and must come from the file again.
      const auto say = [&](const char* what, const auto& value, auto set) {
        if (again.saidOnce.contains(what) && value)
          Call(Text(what, " again: ", *value), [&](auto& product) { return set(product, *value); });
      };
      say("name", again.name, [&](auto& product, const std::string& name) {
        return product.SetComponentInstanceName(number, name.c_str());
      });
      say("colour", again.color,
          [&](auto& product, const KvWColor& color) { return product.SetComponentColor(number, color); });
      say("transparency", again.transparency,
          [&](auto& product, int value) { return product.SetComponentTransparency(number, value); });
      say("line-type", again.lineType,
          [&](auto& product, int value) { return product.SetComponentLineType(number, value); });
      say("line-thickness", again.lineThickness,
          [&](auto& product, int value) { return product.SetComponentLineThickness(number, value); });
      // Visibility always has a value, so it is wrapped in an optional to suit the same test, and
      // saidOnce alone decides.
      say("visibility", std::optional(again.isShown), [&](auto& product, bool isShown) {
        return product.SetComponentVisibility(number, isShown ? KvW_SHOW : KvW_HIDE);
      });
    });
  }
  // These go through the ordinary Add and so get names with the prefix in newNames_.
  for (int id = choices.Number(0, 3); id > 0; --id) {
    choices.Perhaps("new" + std::to_string(id), 1, [&](Choices& part) { Add(id, part); });
  }
}

// May say several things of one component in a single step, each at most once in its life. What is
// not chosen now stays open for a later step.
void ProductHost::SayOfComponent(Component& component, Choices& choices) {
  const std::string of = " of " + component.Label();
  // Runs make to get a value, if one is chosen, and set to tell the product. The model and
  // saidOnce are brought up to date before the call, and a value taken from the file is
  // overwritten, since what is said here comes first.
  const auto say = [&](const char* name, auto& value, auto make, auto set) {
    if (component.saidOnce.contains(name)) return;
    const auto said = choices.Perhaps(name, 3, make);
    if (!said) return;
    component.saidOnce.insert(name);
    value = said;
    Call(Text(name, of, ": ", *said), [&](auto& product) { return set(product, component.number, *said); });
  };
  say(
      "colour", component.color, [](Choices& part) { return part.Color(); },
      [](auto& product, int number, const KvWColor& color) {
        return product.SetComponentColor(number, color);
      });
  say(
      "transparency", component.transparency, [](Choices& part) { return part.Number(0, 255); },
      [](auto& product, int number, int value) { return product.SetComponentTransparency(number, value); });
  say(
      "line-type", component.lineType, [](Choices& part) { return part.Number(1, 7); },
      [](auto& product, int number, int value) { return product.SetComponentLineType(number, value); });
  say(
      "line-thickness", component.lineThickness, [](Choices& part) { return part.Number(1, 55); },
      [](auto& product, int number, int value) { return product.SetComponentLineThickness(number, value); });
  // Some components get the same name on purpose. Names need not be unique in a product, and
  // Repeat has to cope with that.
  say(
      "name", component.name, [](Choices& part) { return part.Once(4) ? "Same" : part.Word(); },
      [](auto& product, int number, const std::string& name) {
        return product.SetComponentInstanceName(number, name.c_str());
      });
  // Does not use say, because the new value is not free but the opposite of the present one: a
  // component that its file hides is shown, another is hidden.
  if (!component.saidOnce.contains("visibility")) {
    choices.Perhaps("visibility", 4, [&](Choices&) {
      component.saidOnce.insert("visibility");
      component.isShown = !component.isShown;
      const KvWVisibility visibility = component.isShown ? KvW_SHOW : KvW_HIDE;
      Call((component.isShown ? "show " : "hide ") + component.Label(),
           [&](auto& product) { return product.SetComponentVisibility(component.number, visibility); });
    });
  }
  // Here the material itself, not saidOnce, records that it was said, so a component gets no
  // second one.
  if (!component.material) {
    component.material = choices.Perhaps("material", 4, [&](Choices& part) { return AnyMaterialHere(part); });
    if (component.material) {
      // Kept for each component as it is now, since CompareComponent needs the document that
      // belonged to this material.
      component.materialDocument = materialDocument_;
      Call("material" + of + ": " + component.material->Label(), [&](auto& product) {
        return component.material->GiveTo(
            [&](KvWMaterialGeneric* value) { return product.SetComponentMaterial(component.number, value); });
      });
    }
  }
  // Product properties are given only to components of a foreign format, and once each.
  if (component.IsForeign() && !component.properties) {
    component.properties = choices.Perhaps("properties", 2, AnyProperties);
    if (component.properties) {
      Call("properties" + of, [&](auto& product) {
        return product.SetComponentProductProp(component.number, &*component.properties);
      });
    }
  }
}

// Pairs the parts in the model with the ids that the product lists, by position: the first part
// that ForEachBelow visits gets ids[0], and so on. The returned pointers lead into
// component.children and hold as long as those lists are left alone.
std::vector<ProductHost::Part> ProductHost::PartsOf(Component& component) {
  int count = 0, *levels = nullptr, *ids = nullptr;
  char** names = nullptr;
  Call("parts of " + component.Label(),
       [&](auto& product) { return product.GetSubCompData(component.number, count, names, levels, ids); });
  std::vector<Part> parts;
  std::vector<std::size_t> saidLevels;
  ForEachBelow(component, [&](Component& part, const ComponentPath& path) {
    // If the model has more parts than the product lists, the rest get no id, which keeps the
    // reading within the array. The comparison of levels below reports the difference.
    if (parts.size() < static_cast<std::size_t>(count)) parts.push_back({&part, ids[parts.size()], path});
    // A path has one index for each level, so {0} stands on level 1 and {0, 2} on level 2.
    saidLevels.push_back(path.size());
  });
  story_.Compare("component: levels of its parts", component.Label(), saidLevels,
                 std::vector(levels, levels + count));
  // Ids and levels have been copied by now. The arrays belong to the product and must go back to
  // it, not to delete.
  Call("release them", [&](auto& product) { return product.FreeSubCompData(count, &names, &levels, &ids); });
  return parts;
}

// Needs at least one component, which MakeScene makes sure of.
ProductHost::Target ProductHost::AnyPart(Choices& choices) {
  Component& component = *choices.Among(components_);
  Target target{component.number, -1, {0}};
  // Counts the components before the chosen one to get its index: for the third, the path starts
  // with 2. The addresses are compared, because two components can be alike in everything else.
  for (const Component& other : components_) {
    if (&other == &component) break;
    ++target.path.front();
  }
  if (component.children.empty() || choices.Once(3)) return target;
  // Copied, since the vector from PartsOf ends with this statement. Its path starts below the
  // component, so it is appended: {0, 1} below the third component gives {2, 0, 1}.
  const Part part = choices.Of(PartsOf(component));
  target.subComponent = part.id;
  target.path.insert(target.path.end(), part.path.begin(), part.path.end());
  return target;
}

// Of what stands below a component each look can be set again. A colour or transparency of -1 takes it back.
void ProductHost::SayOfPartOf(Component& component, Choices& choices) {
  // Step comes here only for a component that has children, so there is a part to choose. The
  // structured binding holds a copy, but said still points into the model.
  const auto [said, id, path] = choices.Of(PartsOf(component));
  Component& part = *said;
  // Keeps Repeat from taking this component, as it would not say again what is said of its parts
  // here.
  component.isSaidInside = true;
  const int number = component.number;
  const std::string of = Text(" of part ", path, " of ", component.Label());
  // Matters only for colour and transparency. The product then gets the unset value, while the
  // model gets an empty optional, which is how CompareLook sees a look that is not set.
  const bool back = choices.Once(6);
  switch (choices.Number(1, 6)) {
    case 1: {
      const KvWColor color = back ? kUnsetColor : choices.Color();
      part.saidAbove.insert("colour");
      part.color = back ? std::nullopt : std::optional(color);
      Call(Text("colour", of, ": ", color),
           [&](auto& product) { return product.SetSubCompColor(number, id, color); });
      break;
    }
    case 2: {
      const int transparency = back ? -1 : choices.Number(0, 255);
      part.saidAbove.insert("transparency");
      part.transparency = back ? std::nullopt : std::optional(transparency);
      Call(Text("transparency", of, ": ", transparency),
           [&](auto& product) { return product.SetSubCompTransparency(number, id, transparency); });
      break;
    }
    case 3: {
      part.isShown = !choices.Once(2);
      part.saidAbove.insert("visibility");
      const KvWVisibility visibility = part.isShown ? KvW_SHOW : KvW_HIDE;
      Call(Text(part.isShown ? "show" : "hide", of),
           [&](auto& product) { return product.SetSubCompVisibility(number, id, visibility); });
      break;
    }
    case 4:
      part.lineType = choices.Number(1, 7);
      part.saidAbove.insert("line-type");
      Call(Text("line type", of, ": ", *part.lineType),
           [&](auto& product) { return product.SetSubCompLineType(number, id, *part.lineType); });
      break;
    case 5:
      part.lineThickness = choices.Number(1, 55);
      part.saidAbove.insert("line-thickness");
      Call(Text("line thickness", of, ": ", *part.lineThickness),
           [&](auto& product) { return product.SetSubCompLineThickness(number, id, *part.lineThickness); });
      break;
    case 6: {
      // The refused move leaves the model untouched. The valid one after it always takes place, so
      // the comparison has a definite placement to expect.
      choices.Perhaps("no axes", 3, [&](Choices& more) {
        const KvWTransform nowhere = WithoutAxes({0, more.Real(-99, 99), 0});
        ExpectRefusal("no axes" + of, [&](auto& product) {
          return product.SetSubCompTransformationMatrix(number, id, &nowhere);
        });
      });
      part.placement = AnyPlacement(choices);
      const KvWTransform matrix = MatrixOf(part.placement);
      Call("move" + of,
           [&](auto& product) { return product.SetSubCompTransformationMatrix(number, id, &matrix); });
      break;
    }
  }
}

// Must run after Close. The look of the product itself comes from its file properties, the looks
// below from the components. Views, parameters and annotations are gathered into one SeenContents
// for the comparison shared with other documents.
void ProductHost::Compare() {
  static constexpr LoadOptionsStruct kAll{
      .loadAnnotations = 1, .loadMaterials = 1, .loadScenes = 1, .loadFeatures = 1, .loadConstraints = 1};
  const std::unique_ptr<CKvProduct> product = OpenProductFile(path_.c_str(), kAll);
  story_.Compare("product: opens", path_, true, product->IsLoaded());
  story_.Compare("product: error", path_, 0, static_cast<int>(product->GetErrorCode()));
  CompareLook("product", LookOf(properties_), *product);
  CompareAll("product", components_, *product);
  SeenContents seen{.firstView = product->GetDefaultNamedView(), .properties = product->GetPartProductInfo()};
  seen.annotations = product->GetTPSSet();
  for (int i = 0; i < product->GetNamedViewCount(); ++i) seen.views.push_back(product->GetNamedView(i));
  for (int i = 0; i < product->GetParameterCount(); ++i) seen.parameters.push_back(product->GetParameter(i));
  CompareContents(seen);
  CompareScenes(*product);
  CompareSections(*product);
  CompareAttributes(*product);
}

// For a product whose file stays as it was while one below it was written anew. Follow must have
// changed the model first. Only components are compared, so scenes and annotations are not loaded.
void ProductHost::CompareComponents() {
  const std::unique_ptr<CKvProduct> product =
      OpenProductFile(path_.c_str(), {.loadMaterials = 1, .loadFeatures = 1});
  story_.Compare("product above one that was written anew: opens", path_, true, product->IsLoaded());
  CompareAll("product above one that was written anew", components_, *product);
}

// Goes down the tree together with CompareComponent, which calls it again for the children. Parts
// are matched by index alone, so a different number ends the comparison of this level: further
// pairs would be wrong or missing.
void ProductHost::CompareAll(const std::string& where, const std::list<Component>& components,
                             const CKvProduct& read) {
  story_.Compare("component: number of its parts", where, components.size(), read.GetChildCount());
  if (static_cast<int>(components.size()) != read.GetChildCount()) return;
  for (int i = 0; const Component& component : components) CompareComponent(component, *read.GetChild(i++));
}

void ProductHost::CompareLook(const std::string& where, const Look& look, const CKvProduct& read) {
  story_.Compare("look: shown", where, look.isShown, read.IsShown());

  // The getter returns whether the look is set at all. If not, its value is dropped, so a
  // transparency of 0 that was set differs from none.
  const auto ask = [&]<typename T>(const char* question, const auto& said,
                                   bool (CKvProduct::*get)(T&) const) {
    T value{};
    const bool isSet = (read.*get)(value);
    story_.Compare(question, where, said, isSet ? std::optional(value) : std::nullopt);
  };
  ask("look: colour", look.color, &CKvProduct::GetColor);
  ask("look: transparency", look.transparency, &CKvProduct::GetTransparency);
  ask("look: line type", look.lineType, &CKvProduct::GetLineType);
  ask("look: line thickness", look.lineThickness, &CKvProduct::GetLineThickness);
}

void ProductHost::CompareComponent(const Component& component, const CKvProduct& read) {
  const std::string where = component.Label();
  std::int32_t status = 0, kind = 0;
  // A foreign file is found through the active representation, a CATIA document through its own
  // path. Both calls also fill in the status that is compared below.
  const char* path =
      component.IsForeign() ? read.GetActiveRepresentation(kind, status) : read.GetDocumentPath(status);
  story_.Compare("component: its file", where, component.file, path);
  story_.Compare("component: status of its file", where, component.isLost ? -1 : 0, status);
  // A component that nobody named has no expected name, so nothing is compared.
  if (component.name) story_.CompareName("component: name", where, *component.name, read.GetInstanceName());
  story_.Compare("component: placement", where, component.placement, read.GetPosition());
  CompareLook(where, component, read);

  const std::unique_ptr<CKvMaterialFeature> material = read.GetMaterial();
  if (component.material) {
    memory::Compare(story_, where, *component.material, material.get(), component.materialDocument);
  } else {
    story_.Compare("component: a material that nobody gave it", where, false, material != nullptr);
  }
  const std::unique_ptr<CKvPartProductInfo> says = read.GetPartProductInfo();
  if (component.properties) memory::Compare(story_, where, *component.properties, says.get());
  if (component.file.ends_with(".CATPart")) {
    // The part number is the file name without its extension: "a b.CATPart" should give "a b". A
    // lost part should give no information at all, which reads as "none", while information
    // without a number reads as an empty string and fails in both cases.
    const std::string number = std::filesystem::path(component.file).stem().string();
    story_.Compare("component: part number", where, component.isLost ? "none" : number,
                   says ? says->GetPartNumber().value_or("") : "none");
  }
  CompareAll(where, component.children, read);
}

// One release and one of the two interfaces hold for all products of a run. The session is opened
// before the first file and ended after the last comparison.
void RememberProduct(Host& host) {
  CCatiaV5Session::InitializeV5Session();
  const int release = host.choices.Number(10, 32);
  const bool byInterface = host.choices.Once(3);
  std::vector<ComponentFile> files;
  for (const char* name : {"Träger.CATPart", "a b.CATPart"}) {
    files.push_back({host.folder + '/' + name});
    KvWPartOpt options;
    options.filePath = files.back().path.c_str();
    options.release = static_cast<KvWV5Rx>(release - 10);
    CKvWCATPart* part = nullptr;
    Host::Module().CreateV5CATPart(&options, part);
    Host::Module().CloseV5CATPart(part);
  }
  // Only the extension speaks of another format. The file has to exist, but its text is no real
  // geometry.
  files.push_back({host.folder + "/Other.igs"});
  std::ofstream(files.back().path) << "of another format";

  // Each product can have those before in it.
  std::list<ProductHost> products;
  // Tells all others that files have become other documents: the entries from which later products
  // are made, and the products already written. The writer is left out, since its own CloseParts
  // has settled that by the order of closing.
  const auto lose = [&](const ProductHost& writer) {
    for (const std::string& path : writer.LostFiles()) {
      for (ComponentFile& file : files) Lose(path, file.components);
      for (ProductHost& product : products) {
        if (&product != &writer) product.Lose(path);
      }
    }
  };
  // From the inside out: files grows by each finished product, so a product can hold those before
  // it but never itself.
  for (const char* name : {"Inner.CATProduct", "Middle.CATProduct", "Outer.CATProduct"}) {
    host.choices.Perhaps(name, 1, [&](Choices& choices) {
      const auto write = [&](Choices& own, int mostSteps) {
        ProductHost& product = products.emplace_back(host, name, release, byInterface, files, own);
        Speak(product, own, 2, mostSteps);
        product.Close(own);
        product.Compare();
        lose(product);
        return product.File();
      };
      // Sometimes a product of the same name is written first, so that the real one meets an
      // existing file. The older one is compared too, then dropped, and never gets into files.
      choices.Perhaps("older", 4, [&](Choices& older) {
        write(older, 9);
        products.pop_back();
      });
      files.push_back(write(choices, 20));
    });
  }

  // Those below others are written anew, several times.
  for (int i = host.choices.Number(0, 3); i > 0 && products.size() > 1; --i) {
    host.choices.Perhaps(Text("anew", i), 1, [&](Choices& choices) {
      // With three products this gives 0 or 1, so the outermost is never chosen.
      const auto place =
          std::next(products.begin(), choices.Number(0, static_cast<int>(products.size()) - 2));
      const std::string path = place->File().path;
      const auto file = std::ranges::find(files, path, &ComponentFile::path);
      // Goes in before the old one, which must live on until Repeat has read it. In a std::list
      // the iterators and references to the others stay valid. The files end before its own entry,
      // so the new product cannot hold itself or one that stands above it.
      ProductHost& anew =
          *products.emplace(place, host, path.substr(path.rfind('/') + 1), release, byInterface,
                            std::vector(files.begin(), file), choices, Text("neu", i, "-"));
      anew.Repeat(*place, choices);
      anew.Close(choices);
      anew.Compare();
      lose(anew);
      *file = anew.File();
      // Starts after the old host, so neither it nor the new one is visited. The products above
      // are read again without being written.
      for (auto above = std::next(place); above != products.end(); ++above) {
        above->Follow(anew.File());
        above->CompareComponents();
      }
      // Only now is the old host needed no more, and the list has one host for each file again.
      products.erase(place);
    });
  }
  CCatiaV5Session::TerminateV5Session();
}

}  // namespace norvlumo::memory
