// KvWRepCollection, a node in the tree of a CGR document that was created in representation mode.
//
//   KvWRepCollection root, wheel, second;
//   const int id = wheel.AddRep(&tessellation);
//   root.AddRep(&wheel);
//   second.AddRepInstance(id);  // it stands where its collection stands
//   second.SetTransformationMatrix(&place);
//   root.AddRep(&second);
//   root.SetAsRootRep();
//
// The file shows the root and what lies below it, without names. The document owns all representations: one
// outlives its handle. Arrays stay the host's, and are read during the call only.
//
// An operation gives 0 or an id, from 1. It gives -1 for null and for a value outside its range; -5006 for a
// count without its array, or an index without its vertex; -6014 in a document of another mode or kind, and
// in one that is closed.
#pragma once

#include <memory>

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CCatiaV5File;
class CKvWCATCgr;
class CKvWCATCgrInside;
class CRepCollectionInside;

class NORVLUMO_API KvWRepCollection {
public:
  // In the session's work document.
  KvWRepCollection();
  explicit KvWRepCollection(CKvWCATCgr* cgr);
  ~KvWRepCollection();

  // Each adds a child, and gives its id. -1 for a collection of another document, for one that holds this
  // one, and where collections would nest deeper than 256; a wire counts as one.
  int AddRep(KvWRepCollection* child);
  // At most 2^24 vertices; -7001 without faces, -5604 when the temporary file cannot be written. A face
  // coloured 255, 0, 255 has no colour of its own: V5 draws it light grey, unless a collection gives it one.
  int AddRep(KvWBodyTess* tessellation);
  int AddRep(KvWWireTess* tessellation);
  // Shows a collection, body or wire once more, or for the first time. The file holds it once.
  int AddRepInstance(int id);

  // Gives its id. The last call counts; without one the file shows the collections that no other holds.
  int SetAsRootRep();

  // In its own coordinates. One that does not hold all that the collection shows is replaced.
  int SetBoundingSphere(KvWBoundingSphere* sphere);
  // These go before the looks of all below it.
  int SetColor(KvWColor color);
  int SetTransparency(int transparency);  // 0, opaque, to 255
  int SetMaterial(KvWCGRMaterial* material);
  // Relative to its parent. Elements 12 to 14 are the translation.
  int SetTransformationMatrix(KvWTransform* matrix);

  // Of the document, in either mode; see CKvWSolidBody. The first argument of SetAnnotation is not used.
  int CreateCGRViewPlane(KvWCGRViewPlane* plane);
  int SetAnnotation(int, KvWCGRAnnotation* annotation);

private:
  friend class CKvWCATCgrInside;

  void Begin(CCatiaV5File& document);
  template <typename Work, typename Journal>
  int Run(const Work& work, const Journal& journal, bool needsTree = true) noexcept;

  std::weak_ptr<CCatiaV5File> document_;
  CRepCollectionInside* collection_ = nullptr;  // the document's; null outside representation mode
};
