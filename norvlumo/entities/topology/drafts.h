// The new method: hosts describe loops and faces by pcurves alone, and give attributes to the face or edge
// curve that they made last.
#pragma once

#include <span>
#include <string>

#include "norvlumo/entities/topology/edge_curve.h"

namespace norvlumo {

// Gives the loop's number; -1 without pcurves, or for one that has no edge curve; -5044 for one with edge
// curves of several stretches, and where some are those of neighbouring faces.
int AddLoopDraft(CCatV5Part& part, std::span<const int> pcurves, const bool* orientations, bool isOuter);
// Gives the face's number.
int AddFaceDraft(CCatV5Part& part, std::span<const int> loops, bool orientation);

// Makes an entity of the host's the last element.
void NoteEdgeCurve(CEdgeCurve& curve);
void NotePointOnEdgeCurve(const CPOEC& point);

// Attributes of the last element. Each gives 0; -1 in the old method, where only colours are taken; or the
// code of what is wrong. Of colours and transparencies the first stays.
int SetFaceColor(CCatV5Part& part, const KvWColor& color);
int SetFaceTransparency(CCatV5Part& part, int transparency);
int AddFaceEdgeToSelectionSet(CCatV5Part& part, int set, int codeWithoutElement);
int SetFaceEdgePublication(CCatV5Part& part, const std::string& name, int codeWithoutElement);
// Gives the number of annotations in the part, also where there is no element and this one is dropped.
int AddFaceEdgeAnnotation(CCatV5Part& part, AnnotationPointer annotation);

}  // namespace norvlumo
