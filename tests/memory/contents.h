// What parts and products say alike, beside what they hold: views, file properties, parameters, annotations,
// a material document. Each thing stands with the call that says it and the question that reads it back.
#pragma once

#include <algorithm>
#include <array>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "tests/memory/annotations.h"
#include "tests/memory/cameras.h"
#include "tests/memory/hosts.h"
#include "tests/memory/materials.h"
#include "tests/memory/parameters.h"
#include "tests/memory/properties.h"

namespace norvlumo::memory {

// As the reader has it.
struct SeenContents {
  std::vector<std::unique_ptr<CKvNamedView>> views = {};
  std::unique_ptr<CKvNamedView> firstView;
  std::unique_ptr<CKvPartProductInfo> properties;
  std::unique_ptr<CKvTPSSet> annotations = {};
  // Names the thing to which an annotation is tied, in the words of SaidAnnotation::target. Unless
  // it is replaced, each entity, and null as well, is "nothing".
  std::function<std::string(const CKvEntity*)> labelOf = [](const CKvEntity*) { return "nothing"; };
  std::vector<std::unique_ptr<CKvUserParameter>> parameters = {};
};

// By which other documents know a part or product; nothing where there is no file.
inline std::optional<std::array<std::uint8_t, 16>> IdentifierOf(const std::string& path) {
  // Gives nothing as well when the file has no container of the name looked for below, so an empty
  // result does not prove that the file is missing.
  if (!std::filesystem::exists(path)) return std::nullopt;
  // Must live until the end of the function, because the record is a reference taken from it.
  const WholeDocument document(path);
  const V5ContainerStruct& record = document.GetRecord();
  const auto main = std::ranges::find(record.containers, "CATProdCont", &ContainerEntry::name);
  return main == record.containers.end() ? std::nullopt : ReadContainerIdentifier(*main, record);
}

// A random host that writes one document, through its interface or, without one, as the session's work
// document.
template <typename Interface, typename NamedView>
class DocumentHost {
protected:
  using View = std::pair<std::string, KvWCamera>;

  // Some documents must take the place of the older one, since others link to it.
  DocumentHost(StoryTeller& story, std::string path, int release, Choices& choices, bool isLinked = false)
      : story_(story),
        path_(std::move(path)),
        release_(release),
        hasJournal_(choices.Once(4)),
        olderIdentifier_(IdentifierOf(path_)),
        keepsIdentifier_(olderIdentifier_ && (isLinked || choices.Once(2))) {}

  // Without a slash in the path, rfind gives npos, and npos + 1 wraps round to 0, so the whole
  // path serves as the name.
  std::string Description(bool byInterface) const {
    return Text(path_.substr(path_.rfind('/') + 1), " of V5R", release_, hasJournal_ ? " with a journal" : "",
                keepsIdentifier_ ? " in place of the older one" : "",
                byInterface ? ", by its interface" : ", in session mode");
  }
  // In session mode, once it is announced.
  void Create() {
    // Filled by the call that creates the document with a journal, and handed to the story only
    // after that call has been told.
    int journal = 0;
    document_ = story_.Call(
        Description(false),
        hasJournal_ ? Host::Module().CreateV5File(path_.c_str(), nullptr, journal, keepsIdentifier_)
                    : Host::Module().CreateV5File(path_.c_str(), keepsIdentifier_));
    if (hasJournal_) story_.Call("its journal", journal);
    // Creating a document makes its module the current one. It is noted here so that GoOn can tell
    // whether another document has taken its place.
    module_ = CCatiaV5Session::m_dsV5Write;
  }
  // Of several documents that are open in session mode, calls go to one.
  void GoOn() {
    // Must come before calls to this document when others are open. It does nothing with an
    // interface, which belongs to one document anyway, or when the module is already the current
    // one.
    if (interface_ != nullptr || CCatiaV5Session::m_dsV5Write == module_) return;
    story_.Call("go on with " + path_.substr(path_.rfind('/') + 1), CCatiaV5Session::SetWorkPart(document_));
    // Read again after the switch, so that the next comparison is with the module now in use.
    module_ = CCatiaV5Session::m_dsV5Write;
  }

  // The interface has the operations of the module.
  template <typename Operation>
  int Call(const std::string& what, Operation operation) {
    // The operation is compiled for both the interface and the module, so a lambda given here
    // takes auto& and may use only what both offer. Its result comes back through the story, as
    // with the link id of a material.
    return story_.Call(what, interface_ != nullptr ? operation(*interface_) : operation(Host::Module()));
  }
  template <typename Operation>
  void ExpectRefusal(const std::string& what, Operation operation) {
    story_.ExpectRefusal(what, interface_ != nullptr ? operation(*interface_) : operation(Host::Module()));
  }

  // The id is that of the step.
  void SayOfDocument(int id, Choices& choices) {
    using D = DocumentHost;
    // All sayings have one signature, so that they can stand in one table and be drawn with equal
    // chance. Some return without a call, when the thing was said before or the release is too old
    // for it; a step may therefore say nothing.
    static constexpr void (DocumentHost::*kSayings[])(int, Choices&) = {
        &D::SayView,           &D::SayFirstView,  &D::SayProperties, &D::SayParameters,
        &D::AddLinkedMaterial, &D::AddAnnotation, &D::SayPreview};
    (this->*choices.Of(kSayings))(id, choices);
  }

  // Call it when the document is written: it opens the file again for its failure, identifier and
  // preview, while the rest comes from what the reader has already gathered. What the host left
  // unsaid of the first view, the properties, the linked materials and the preview is not asked
  // for.
  void CompareContents(const SeenContents& seen) {
    story_.Compare("document: what is wrong with it", path_, "", WholeDocument(path_).GetFailure());
    // Checked both ways: the identifier must be the older one if it was to be kept, and must
    // differ if it was not.
    if (olderIdentifier_)
      story_.Compare("document: keeps the identifier of the older one", path_, keepsIdentifier_,
                     IdentifierOf(path_) == olderIdentifier_);
    story_.Compare("views: their number", "document", views_.size(), seen.views.size());
    for (const auto& view : seen.views) {
      std::string name;
      view->GetName(name);
      // Views are matched by name, so their order is free. SayView ends each name with the id of
      // its step, which tells apart views that drew the same word.
      const auto said = std::ranges::find(views_, name, &View::first);
      story_.Compare("views: name", "document", "one of its views",
                     said != views_.end() ? "one of its views" : name);
      if (said != views_.end()) Compare(story_, "view " + name, said->second, view.get());
    }
    if (firstView_) Compare(story_, "view to open with", *firstView_, seen.firstView.get());
    if (properties_) Compare(story_, "document", *properties_, seen.properties.get());
    // The comparison takes bare pointers; the objects stay with the caller's SeenContents.
    std::vector<const CKvUserParameter*> parameters;
    for (const auto& parameter : seen.parameters) parameters.push_back(parameter.get());
    Compare(story_, "document", parameters_, parameters);
    if (!linkedMaterials_.empty()) Compare(story_, materialDocument_, linkedMaterials_);
    if (!preview_.empty()) {
      // A document without a preview gives an empty one here, which differs from what was said, as
      // that is not empty.
      const auto preview = GetPreviewFile(path_.c_str()).value_or(std::vector<std::uint8_t>());
      story_.Compare("preview", "document", preview_, std::string(preview.begin(), preview.end()));
    }
    Compare(story_, release_, annotations_, seen.annotations.get(), seen.labelOf);
  }

  void AddAnnotation(int /*id*/, Choices& choices) {
    // Parts take annotations in every release, products from V5R19 on.
    if (!kIsPart && release_ < 19) return;
    // The number is worked out before the list grows, so the first annotation gets 1. The
    // reference holds only until the next one is added.
    const SaidAnnotation& said = annotations_.emplace_back(choices, NextAnnotation(), release_, kIsPart);
    Call(said.Label(), [&](auto& document) { return said.GiveTo(document); });
  }
  int NextAnnotation() const { return static_cast<int>(annotations_.size()) + 1; }

  // One of its own, or one of the material document.
  SaidMaterial AnyMaterialHere(Choices& choices) const {
    // Its own material is a new one; a linked one needs the material document to hold something
    // already, so without any the choice is not drawn.
    if (linkedMaterials_.empty() || choices.Once(2)) return {AnyMaterial(choices, release_)};
    SaidMaterial linked = choices.Of(linkedMaterials_);
    // Changes a copy. The list keeps what was said of the material document, against which
    // CompareContents holds it later.
    linked.material.inheritanceMode = static_cast<KvWMaterialInheritanceMode>(choices.Number(0, 2));
    return linked;
  }

  StoryTeller& story_;
  const std::string path_;
  const int release_;  // 10 to 32
  const bool hasJournal_;
  // Read when the host is made, before a new document overwrites the file. It must stay declared
  // before keepsIdentifier_, since members are initialised in this order and that one looks at it.
  const std::optional<std::array<std::uint8_t, 16>> olderIdentifier_;
  const bool keepsIdentifier_;
  Interface* interface_ = nullptr;  // null in session mode
  int document_ = 0;                // its id there
  CCatV5Module* module_ = nullptr;  // that of the document
  // Empty until the first linked material is said; AddLinkedMaterial takes that as the sign to
  // create the document.
  std::string materialDocument_;
  std::optional<KvWFileProperties> properties_;
  std::vector<SaidAnnotation> annotations_;
  std::vector<View> views_;

private:
  static constexpr bool kIsPart = std::is_same_v<Interface, CKvWCATPart>;

  void SayView(int id, Choices& choices) {
    const auto& [name, camera] =
        views_.emplace_back(choices.Word() + '-' + std::to_string(id), AnyCamera(choices));
    NamedView view;
    view.name = CopyText(name.c_str());
    view.camera = camera;
    Call("named view " + name, [&](auto& document) { return document.CreateNamedView(&view); });
  }
  void SayFirstView(int /*id*/, Choices& choices) {
    if (firstView_) return;
    firstView_ = AnyCamera(choices);
    Call("view to open with", [&](auto& document) { return document.SetDefaultCameraView(&*firstView_); });
  }
  void SayProperties(int /*id*/, Choices& choices) {
    if (properties_) return;
    properties_ = AnyProperties(choices);
    // Parts get no display properties, and for them this branch is not compiled.
    if constexpr (std::is_same_v<Interface, CKvWCATProduct>) {
      if (const auto display = AnyDisplay(choices))
        properties_->displayProperties = new KvWDisplayProp(*display);
    }
    Call("file properties", [&](auto& document) { return document.SetFileProperties(*properties_); });
  }
  // A document takes them in one set.
  void SayParameters(int /*id*/, Choices& choices) {
    // Later steps are turned away once a parameter is there.
    if (!parameters_.empty()) return;
    std::vector<KvWParameter> parameters;
    for (int i = choices.Number(1, 4); i > 0; --i) {
      // Once in one time is certain, so a parameter is missing only if the story leaves it out.
      // Each draws from a place of its own, "parameter3" or "parameter2", and so the others stay
      // as they were when one is dropped.
      choices.Perhaps("parameter" + std::to_string(i), 1, [&](Choices& part) {
        parameters.push_back(parameters_.emplace_back(part, "Länge " + std::to_string(i)).ForHost());
      });
    }
    // If the story left out all of them, no call is made, and a later step may try again.
    if (parameters.empty()) return;
    Call(Text(parameters.size(), " parameters"), [&](auto& document) {
      return document.SetParameterDetails({parameters.data(), static_cast<int>(parameters.size())});
    });
  }
  void AddLinkedMaterial(int /*id*/, Choices& choices) {
    if (release_ < 19) return;
    if (materialDocument_.empty()) {
      materialDocument_ = path_ + " Werkstoffe ü.CATMaterial";
      Call("material document",
           [&](auto& document) { return document.CreateLinkedMaterialDoc(materialDocument_.c_str()); });
    }
    SaidMaterial linked{AnyMaterial(choices, release_)};
    // The call gives back the id of the material in its document. It is kept, since
    // AnyMaterialHere hands it on with the material.
    linked.linkId = Call("linked material " + linked.Label(), [&](auto& document) {
      // Decided at compile time for each type of document: where the call takes the material alone
      // it is made so, else with false as a second argument.
      if constexpr (requires { document.AddMaterialToLinkedFile(&linked.material); }) {
        return document.AddMaterialToLinkedFile(&linked.material);
      } else {
        return document.AddMaterialToLinkedFile(&linked.material, false);
      }
    });
    linkedMaterials_.push_back(std::move(linked));
  }

  void SayPreview(int /*id*/, Choices& choices) {
    if (!preview_.empty()) return;
    // Between the bytes that open and close a JPEG stand 1 to 300 letters, so the whole has 5 to
    // 304 bytes. It is never empty, which lets an empty preview_ mean that none was said.
    preview_ = "\xFF\xD8" + std::string(static_cast<std::size_t>(choices.Number(1, 300)), 'p') + "\xFF\xD9";
    Call("preview", [&](auto& document) {
      return document.SetPreview(preview_.data(), static_cast<int>(preview_.size()));
    });
  }
  std::optional<KvWCamera> firstView_;
  std::vector<SaidParameter> parameters_;
  std::vector<SaidMaterial> linkedMaterials_;
  std::string preview_;  // the bytes of an image file
};

}  // namespace norvlumo::memory
