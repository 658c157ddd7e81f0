// Elements that the journal entries of views, captures and 3D annotations share.
#pragma once

#include "norvlumo/api/values/annotations.h"
#include "norvlumo/journal/entry_text.h"

namespace norvlumo {

inline const char* CameraTypeWord(int type) {
  return type == KvW_PARALLEL ? "KvW_PARALLEL" : "KvW_PERSPECTIVE";
}

// The named views of parts put each of the first four elements on a line of its own.
inline void AddCamera(EntryText& text, const KvWCamera& camera, const char* lineEnd = "") {
  text.Element("Type", CameraTypeWord(camera.type)).Text(lineEnd);
  text.Element("Origin", camera.origin).Text(lineEnd);
  text.Element("Zenith", camera.zenith).Text(lineEnd);
  text.Element("Sight", camera.sight).Text(lineEnd);
  text.Element("Param", camera.param).Element("Focus", camera.focus);
}

// From the opening tag to the leader's flag. What follows, and the closing tag, depends on the entry, and so
// does the end of the shift distance: text annotations break the line within its tag.
inline EntryText& OpenViewSet(EntryText& text, const KvWViewSet& viewSet,
                              const char* shiftDistEnd = "</ShiftDist>\n") {
  return text.Open("ViewSet")
      .Line("ViewPlane", viewSet.viewPlane)
      .Open("ShiftDist")
      .Joined(viewSet.shiftDist)
      .Text(shiftDistEnd)
      .Line("LeaderPos", List(viewSet.leaderPos))
      .Line("AnnotPos", List(viewSet.annotPos))
      .Line("AnchorPos", viewSet.anchorPos)
      .Line("IsLeader", viewSet.isLeader);
}

// From the opening tag to the frame's colour; the rest depends on the entry.
inline EntryText& OpenTextProperties(EntryText& text, const KvWTextProperties& properties) {
  return text.Open("TextProperties")
      .Line("Font", properties.fontSize, properties.bold, properties.italic, properties.underline)
      .Line("Font_Type", properties.fontName)
      .Line("TextColor", properties.textColor)
      .Line("FrameColor", properties.frameColor);
}

}  // namespace norvlumo
