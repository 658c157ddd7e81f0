// Cameras: the one with which a document opens, and those of named views and scenes.
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/records/feature_record.h"
#include "norvlumo/session/document.h"

namespace norvlumo::cameras {

struct Camera {
  std::string_view name;
  const KvWCamera& view;
  int scene = 0;  // the object number of the one that it belongs to
  bool isDefault = false;
};

// Tells whether the directions of a host's camera are at right angles. Their lengths don't matter, but one
// without a length is none.
bool HasAxes(const KvWCamera& camera);
// The camera of a host as it is written: without rounding, and with the usual values where it gives none.
KvWCamera Completed(KvWCamera camera);

// Begins a stream of cameras. From V5R11 to V5R23 its manager lists their catalog.
void BeginStream(CCatiaV5File& document, SpecStream& stream);
// Gives the camera's object number. From V5R11 on, parameters that hold its values once more follow it; the
// default camera has them from V5R23 on.
int Write(CCatiaV5File& document, SpecStream& stream, const Camera& camera);

// Counts a new view, and gives its name. One without a name is numbered.
std::string TakeViewName(CCatiaV5File& document, const char* given);

}  // namespace norvlumo::cameras
