// 3D annotations of documents, features, faces and edges.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "norvlumo/session/annotation_kinds.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

// From this release on roughness symbols have eight fields with symbols, and a frame.
inline constexpr int kFirstWithWholeRoughness = 13;

// Symbols as hosts say them, and as they are shown. V5's font has some at the places of letters and control
// characters.
using SaidSymbol = std::pair<std::string_view, const char*>;
inline constexpr SaidSymbol kSymbols[] = {{"⌀", "⌀"},  {"↧", "↧"},  {"D", "⌀"},   {"M", "Ⓜ"},
                                          {"\t", "∥"}, {"\n", "⌯"}, {"\xF2", "≥"}};

struct SaidAnnotation {
  int number;  // under which the document knows it
  Annotation value;
  std::string target = "nothing";  // the label of what it stands on
  std::string datum = {};          // the label of the one that a semantic target establishes

  // Of any kind but semantic targets, which need a datum.
  SaidAnnotation(Choices& choices, int number, int release, bool isInPart);

  std::string Kind() const;
  std::string Label() const { return Text(Kind(), " ", number); }
  // A document, its interface or an entity.
  template <typename Receiver>
  int GiveTo(Receiver& receiver) const {
    Annotation copy = value;
    return std::visit([&](auto& annotation) { return Give(receiver, &annotation); }, copy);
  }

private:
  // Interfaces have a name for each kind.
  template <typename Receiver, typename Kind>
  static int Give(Receiver& to, Kind* annotation) {
    if constexpr (requires { to.SetAnnotation(annotation); }) {
      return to.SetAnnotation(annotation);
    } else if constexpr (requires { to.SetAnnotationText(annotation); }) {
      return to.SetAnnotationText(annotation);
    } else if constexpr (requires { to.SetAnnotationFlagNote(annotation); }) {
      return to.SetAnnotationFlagNote(annotation);
    } else if constexpr (requires { to.SetAnnotationNoteObjectAttribute(annotation); }) {
      return to.SetAnnotationNoteObjectAttribute(annotation);
    } else if constexpr (requires { to.SetAnnotationGeometricalTolerance(annotation); }) {
      return to.SetAnnotationGeometricalTolerance(annotation);
    } else if constexpr (requires { to.SetAnnotationRoughness(annotation); }) {
      return to.SetAnnotationRoughness(annotation);
    } else if constexpr (requires { to.SetAnnotationDatumElement(annotation); }) {
      return to.SetAnnotationDatumElement(annotation);
    } else if constexpr (requires { to.SetAnnotationDatumTarget(annotation); }) {
      return to.SetAnnotationDatumTarget(annotation);
    } else {
      return -1;
    }
  }
};

// What a host may say of any text, and where any annotation may stand. Each has a plane of its own, by which
// it is found again.
KvWTextProperties AnyTextProperties(Choices& choices);
KvWViewSet AnyView(Choices& choices, int number, bool hasPlainLeaders);
// As a document has it: hosts count some oblongs and the ellipses otherwise.
int FrameOf(int said);
// 0 for null.
int NumberOf(const CKvTPSShape* annotation);

void Compare(StoryTeller& story, const std::string& where, const KvWTextProperties& said,
             const TextStyleStruct& read);
// The function gives the label of what an annotation stands on.
void Compare(StoryTeller& story, int release, const std::vector<SaidAnnotation>& said, const CKvTPSSet* read,
             const std::function<std::string(const CKvEntity*)>& labelOf);

}  // namespace norvlumo::memory
