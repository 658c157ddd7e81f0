// Turns a host's camera into one of the part's views.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatV5Part;

class CNamedView {
public:
  explicit CNamedView(CCatV5Part& part) : part_(part) {}
  // The place of the view among the views, counted from 1.
  int Create(const KvWPartNamedView& view);

private:
  CCatV5Part& part_;
};
