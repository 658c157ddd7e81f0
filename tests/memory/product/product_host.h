// A random host that writes one product of files that are there.
#pragma once

#include <string>
#include <vector>

#include "tests/memory/contents.h"
#include "tests/memory/product/model.h"

namespace norvlumo::memory {

// A file, and what it shows where it is a product.
struct ComponentFile {
  std::string path;
  Look look = {};
  std::list<Component> components = {};
};

// As file properties say it.
Look LookOf(const std::optional<KvWFileProperties>& properties);

class ProductHost : DocumentHost<CKvWCATProduct, KvWProductNamedView> {
public:
  ProductHost(Host& host, const std::string& name, int release, bool byInterface,
              std::vector<ComponentFile> files, Choices& choices, std::string newNames = {});

  // Says something at random.
  void Step(int id, Choices& choices);
  // Its scenes show what was said before.
  void Close(Choices& choices);
  void Compare();

  // Says again, in any order, what another host has said of some components: of those whose names tell them
  // apart, and which hold no more than their files. From V5R14 on some look otherwise: before, the
  // products above keep the looks that they know. There are some new components, too.
  void Repeat(const ProductHost& older, Choices& choices);
  // A component's file was written anew.
  void Follow(const ComponentFile& file) { memory::Follow(file.path, file.components, components_); }
  // Another document has taken the place of a file.
  void Lose(const std::string& file) { memory::Lose(file, components_); }
  void CompareComponents();

  ComponentFile File() const { return {path_, LookOf(properties_), components_}; }
  // Files that have become other documents since.
  const std::vector<std::string>& LostFiles() const { return lostFiles_; }

private:
  void Add(int id, Choices& choices);
  void Add(Component component, bool isPlaced);
  void SayOfComponent(Component& component, Choices& choices);
  void SayOfPartOf(Component& component, Choices& choices);
  // The parts of a component as the product lists them, with their ids.
  struct Part {
    Component* component;
    int id;
    ComponentPath path;  // from the component's first level on
  };
  std::vector<Part> PartsOf(Component& component);
  // A component (with the sub-component -1) or a part of one.
  struct Target {
    int component, subComponent;
    ComponentPath path;
  };
  Target AnyPart(Choices& choices);
  void MakeScene(int id, Choices& choices);
  void MakeSection(int id, Choices& choices);
  // It is written when the product is.
  void BeginPart(int id, Choices& choices);
  // Before the product is closed, which then finds them, or afterwards.
  void CloseParts(bool isProductOpen);
  void AddAttribute(int id, Choices& choices);
  void CompareAttributes(const CKvProduct& product);
  void CompareScenes(const CKvProduct& product);
  void CompareSections(const CKvProduct& product);
  void CompareLook(const std::string& where, const Look& look, const CKvProduct& read);
  void CompareComponent(const Component& component, const CKvProduct& read);
  void CompareAll(const std::string& where, const std::list<Component>& components, const CKvProduct& read);

  // Below others new components have names of their own, since those without one are counted anew.
  const std::string newNames_;
  std::vector<ComponentFile> files_;
  std::list<Component> components_;
  std::list<SaidScene> scenes_;
  std::list<SaidSection> sections_;
  std::vector<SaidAttribute> attributes_;
  struct OpenPart {
    std::string path;
    bool keepsIdentifier;
    int document = 0;
    CKvWCATPart* interface = nullptr;
  };
  std::vector<OpenPart> parts_;
  std::vector<std::string> lostFiles_;
};

}  // namespace norvlumo::memory
