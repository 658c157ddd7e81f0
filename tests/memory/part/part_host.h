// A random host that writes one part.
#pragma once

#include <memory>
#include <string>

#include "tests/memory/contents.h"
#include "tests/memory/hosts.h"
#include "tests/memory/part/model.h"

namespace norvlumo::memory {

class PartHost : DocumentHost<CKvWCATPart, KvWPartNamedView> {
public:
  explicit PartHost(Host& host);

  // Says something at random.
  void Step(int id, Choices& choices);
  void Close();
  void Compare();

private:
  KvWBodyProp AnyBody(SaidBody& body, Choices& choices);
  void AddBodyOfTheLibrary(int kind, int parent);
  int BodyFor(const std::string& kind, int body);

  void MakeBody(int id, Choices& choices);
  void ChooseBody(Choices& choices);
  void Draw(int id, Choices& choices);
  void DrawShape(Feature& feature, Choices& choices);
  void DrawBox(Feature& feature, Choices& choices);
  void DrawAxes(Feature& feature, Choices& choices);
  void DrawCloud(Feature& feature, Choices& choices);
  // Attributes that it has not yet, each once in so many times.
  void SayMore(Feature& feature, Choices& choices, int onceIn);
  // Publication, selection set and note of a feature or cell. The place goes before the names of the choices.
  void SayLinks(const Attributes& attributes, Named& named, const std::string& text, const std::string& place,
                Choices& choices, int onceIn);
  void SayOfPart(int id, Choices& choices);
  static SeenContents ContentsOf(CKvPart& part);

  void SayOfCell(const Attributes& attributes, Cell& cell, const std::string& text, const std::string& place,
                 Choices& choices);
  void GivePicture(CKvWBody& handle, Feature& feature, const testing::Polyhedron& box,
                   const std::vector<int>& faces, Choices& choices);
  static KvWVector PlaceFor(const Feature& feature, Choices& choices);
  static const char* NameOf(const Feature& feature) { return feature.name ? feature.name->c_str() : nullptr; }

  SaidPart said_;
  int currentBody_ = 0;
};

}  // namespace norvlumo::memory
