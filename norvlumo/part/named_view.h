// Turns a host's camera into an entry of the part's stream of views.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatV5Part;

class CNamedView {
public:
  explicit CNamedView(CCatV5Part& part) : part_(part) {}
  // The object number of the view, which is one more than its place among the views.
  int Create(const KvWPartNamedView& view);

private:
  int AddCameraEntry(const KvWPartNamedView& view);

  CCatV5Part& part_;
};
