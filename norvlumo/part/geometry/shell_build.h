// What a part knows of the shell that its host is building. Loops and faces of the new method are only drafts
// here, known by numbers: they become entities when their shell is assembled, see
// norvlumo/entities/topology/shell_assembly.h.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/annotation_kinds.h"

namespace norvlumo {

// What a host gave to a face or an edge curve. The draft or edge curve shares it with the face or edge that
// is made of it, and the body takes it from there.
struct CellAttributes {
  std::optional<KvWColor> color = {};
  std::optional<int> transparency = {};
  std::vector<int> selectionSets = {};
  std::shared_ptr<const std::string> publication = {};  // see CCatV5Part::ReserveName
  std::vector<FiledAnnotation> annotations = {};
};

struct LoopDraft {
  struct Use {
    int pcurve, edgeCurve;
    bool isForward;
  };
  std::vector<Use> uses = {};
  bool isOuter = true;
};

struct FaceDraft {
  int number = 0;
  std::vector<LoopDraft> loops = {};
  bool orientation = true;
  std::shared_ptr<CellAttributes> attributes = {};
};

// Ends with the next body, or with a shell that fails.
struct PendingShell {
  std::unordered_map<int, LoopDraft> loops = {};
  std::unordered_map<int, FaceDraft> faces = {};
  // Of the element made last, which receives the attributes; null unless it is a face or an edge curve.
  std::shared_ptr<CellAttributes> lastAttributes = {};
  // The old method, which begins with a vertex. Its colours go to the face entity made last.
  bool hasVertices = false;
  std::shared_ptr<CellAttributes> lastFace = {};
  // The position in the queue of geometry after the last shell: what follows belongs to the next one.
  std::size_t firstQueued = 0;
};

struct ShellBuild {
  PendingShell pending;

  // The id or number of the last edge curve, point on one, loop or face.
  int lastElement = 0;
  // The number of a new loop or face. Numbers only rise, and lie above the ids made so far.
  int TakeNumber();

  // The faces that the last split set apart; null before the first.
  KvWShellErrDetails* GetShellErrorDetails() { return errorDetails_ ? &*errorDetails_ : nullptr; }
  void SetShellErrorDetails(const std::vector<int>& faces, bool append);
  int splitCount = 0;

  // For the part's tessellation, in which hosts name faces by their numbers and edges by their edge curves.
  // An edge that its shell left out has the id 0.
  struct {
    std::map<int, int> faceIds, edgeIds;
    std::map<std::uint32_t, GraphicStyle> faceStyles;  // by the ids
  } visual;

private:
  int lastNumber_ = 0;
  std::vector<int> isolatedFaces_;
  std::optional<KvWShellErrDetails> errorDetails_;
};

}  // namespace norvlumo
