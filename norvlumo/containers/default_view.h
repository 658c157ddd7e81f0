// The camera with which a document opens.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatiaV5File;

// "* Document Default Camera" of a part or product.
class CDefaultNamedView {
public:
  explicit CDefaultNamedView(CCatiaV5File& document) : document_(document) {}
  // The object number of the camera.
  int Create(const KvWCamera& camera);
  // The camera of a product that has scenes, which need one, and got none from its host.
  void CreateForScenes();

private:
  int Write(const KvWCamera& camera);

  CCatiaV5File& document_;
};
