// Named views of parts and products, and the camera with which a document opens. A builder turns the host's
// camera into an entry of the document's stream of views; the first view also brings the entry that links the
// stream to the catalog of cameras.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatiaV5File;
class CCatV5Part;
class CCatV5Product;

class CNamedView {
public:
  explicit CNamedView(CCatV5Part& part) : part_(part) {}
  // The object number of the view, which is one more than its place among the views.
  int Create(const KvWPartNamedView& view);

private:
  void AddCatalogManagerEntry();
  int AddCameraEntry(const KvWPartNamedView& view);

  CCatV5Part& part_;
};

class CProductNamedView {
public:
  explicit CProductNamedView(CCatV5Product& product) : product_(product) {}
  int Create(const KvWProductNamedView& view);

private:
  void AddCatalogManagerEntry();
  void AddCameraEntry(const KvWProductNamedView& view);

  CCatV5Product& product_;
};

// "* Document Default Camera" of a part or product.
class CDefaultNamedView {
public:
  explicit CDefaultNamedView(CCatiaV5File& document) : document_(document) {}
  // The object number of the camera.
  int Create(const KvWCamera& camera);
  // The camera of a product that has scenes, which need one, and got none from its host.
  void CreateForScenes();

private:
  void AddCatalogManagerEntry(int catalogLink);
  int AddCameraEntry(const KvWVector& target, const KvWCamera& reversed, bool repeatsName);

  CCatiaV5File& document_;
};
