// The line between an annotation and what it is about. It starts at the geometry, with its tip. Real leaders
// have no further points: V5 draws them on to the annotation.
//   to the circle of a balloon, towards its centre, a radius to the right of the text's place and one below
//   under ISO to 3 mm beside the nearer lower corner of a text, and from there along below all of it
//   under ANSI to 5 mm beside the middle of a text's first line, and then 3 mm straight towards it
// These lengths are those on the paper. A leader may have gaps, and others that branch off it.
#pragma once

#include <array>

#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

using TPSLeaderStart = LeaderStartStruct;

class NORVLUMO_API CKvDrwLeader final : public CKvDrwAnnotationEntity {
public:
  explicit CKvDrwLeader(const Source& source) : CKvDrwAnnotationEntity(source, kLeader) {}

  // It has none: CKV_NOTHING_TO_RESOLVE.
  CKv_ERROR GetName(std::string& name) const override { return name.clear(), CKV_NOTHING_TO_RESOLVE; }
  // Of its tip, at the start, of KvLineEnd. The code stays where none is stored.
  CKv_ERROR GetSymbolType(std::int32_t& code) const;
  CKv_ERROR HasTailSymbol(bool& hasSymbol) const;
  CKv_ERROR GetTailSymbolType(std::int32_t& code) const;

  // Where on the owner's frame it ends, counted from 1; 0 where V5 chooses, -100 where that is not stored.
  CKv_ERROR GetAnchorPoint(std::int32_t& anchor) const;
  // The offset of an anchor, counted from 1, along the owner's frame.
  CKv_ERROR GetAnchorDelta(std::int32_t anchor, double& delta) const;
  // The tip, at the geometry.
  CKv_ERROR GetStartPoint(TPSLeaderStart& start) const;
  // Those after the start.
  CKv_ERROR GetPointCount(std::int32_t& count) const;
  CKv_ERROR GetPoint(DrwPoint& point, std::int32_t index) const;
  // A gap is two lengths.
  CKv_ERROR GetGapCount(std::int32_t& count) const;
  CKv_ERROR GetGap(std::array<double, 2>& gap, std::int32_t index) const;

  // With the point of this one at which it starts, (0, 0) without one. In a damaged document a leader can be
  // its own descendant.
  CKv_ERROR GetChildLeaderCount(std::int32_t& count) const;
  CKv_ERROR GetChildLeader(Annotation& child, DrwPoint& start, std::int32_t index) const;
  // What it takes its direction from: a text or a leader, else null; and two points of that direction, or
  // zeros.
  CKv_ERROR GetOrientation(Annotation& reference, std::array<DrwPoint, 2>& points) const;

  // With its descendants. CKV_NOTHING for a leader without points.
  CKv_ERROR GetBoundingBox(DrwBox& box) const;
};
