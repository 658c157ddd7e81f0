// Attributes of faces and edge curves. They go to the element that the part made last, and are journalled
// under its number.
#include "norvlumo/api/entities/topology.h"
#include "norvlumo/entities/topology/drafts.h"
#include "norvlumo/journal/attribute_entries.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

struct CellHandle {
  const char* name;
  TextSlot slot;
  int codeWithoutElement;
};
constexpr CellHandle kFaceHandle{"CKvWFace", TextSlot::kSecond, codes::kNoFaceMadeLast};
constexpr CellHandle kEdgeCurveHandle{"CKvWEdgeCurve", TextSlot::kFirst, codes::kNoEdgeCurveMadeLast};

template <typename Work, typename TraceCall>
int OnPartOf(CKvWEntity& handle, const Work& work, const TraceCall& trace) noexcept {
  return OnEntity(
      HandleAccess::Entity(handle),
      [&](CCatV5Entity& cell) { return work(static_cast<BrepEntity&>(cell).Part()); }, trace);
}

template <typename Value>
void JournalCell(CCatV5Part& part, const CellHandle& kind, const EntityAttribute& attribute,
                 const Value& value) {
  JournalAttribute(part, kind.name, attribute, part.shellBuild->lastElement, value, kind.slot);
}

int SelectCell(CKvWEntity& handle, const CellHandle& kind, int set) {
  return OnPartOf(
      handle,
      [&](CCatV5Part& part) {
        const int result = AddFaceEdgeToSelectionSet(part, set, kind.codeWithoutElement);
        JournalCell(part, kind, kSelectionSetAttribute, set);
        return result;
      },
      [](const char* name) { Trace("%s::AddToSelectionSet\n", name); });
}

int PublishCell(CKvWEntity& handle, const CellHandle& kind, const char* name) {
  const int result = OnPartOf(
      handle,
      [&](CCatV5Part& part) {
        // Only faces journal a name that is too long.
        const bool isKept = &kind == &kFaceHandle ? name != nullptr : IsShortName(name);
        const std::string stored = isKept ? DuplicateTextBlankControls(name) : "";
        const int outcome = IsShortName(name) ? SetFaceEdgePublication(part, stored, kind.codeWithoutElement)
                                              : codes::kBadPublicationName;
        // Faces leave out what had no name, no element, or a name or element that is taken.
        const bool isLeftOut = name == nullptr || (IsShortName(name) && outcome != 0 && outcome != -1);
        if (&kind != &kFaceHandle || !isLeftOut) JournalCell(part, kind, kPublicationAttribute, stored);
        return outcome;
      },
      [&](const char* handleClass) {
        Trace("%s::SetPublication - Pub Name : %s \n", handleClass, OrNull(name));
      });
  return &kind == &kFaceHandle || IsShortName(name) ? result : codes::kBadPublicationName;
}

}  // namespace
}  // namespace norvlumo

int CKvWEdgeCurve::AddToSelectionSet(const int& set) {
  return norvlumo::SelectCell(*this, norvlumo::kEdgeCurveHandle, set);
}
int CKvWEdgeCurve::SetPublication(const char* name) {
  return norvlumo::PublishCell(*this, norvlumo::kEdgeCurveHandle, name);
}
int CKvWFace::AddToSelectionSet(const int& set) {
  return norvlumo::SelectCell(*this, norvlumo::kFaceHandle, set);
}
int CKvWFace::SetPublication(const char* name) {
  return norvlumo::PublishCell(*this, norvlumo::kFaceHandle, name);
}

int CKvWFace::SetColor(const KvWColor& color) {
  return norvlumo::OnPartOf(
      *this,
      [&](CCatV5Part& part) {
        const int result = norvlumo::SetFaceColor(part, color);
        if (result == 0 && !part.shellBuild->pending.hasVertices) {
          norvlumo::JournalCell(part, norvlumo::kFaceHandle, norvlumo::kColorAttribute, color);
        }
        return result;
      },
      [&](const char* name) {
        norvlumo::Trace("%s::SetColor\nColor: %d %d %d\n", name, color.r, color.g, color.b);
      });
}

int CKvWFace::SetTransparency(const int& transparency) {
  return norvlumo::OnPartOf(
      *this,
      [&](CCatV5Part& part) {
        const int result = norvlumo::SetFaceTransparency(part, transparency);
        if (result == 0)
          norvlumo::JournalCell(part, norvlumo::kFaceHandle, norvlumo::kTransparencyAttribute, transparency);
        return result;
      },
      [](const char* name) { norvlumo::Trace("%s::SetTransparency\n", name); });
}
