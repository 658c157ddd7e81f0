// The tree of a CGR document in representation mode: collections, bodies, wires and instances. The document
// owns them all, by their ids from 1; collections only name their children.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/scene_writer.h"
#include "norvlumo/session/visual_record.h"

class CCatV5CGR;
class CRepCollectionInside;

class CRep {
public:
  enum Kind { kCollection, kBody, kWire, kInstance };

  virtual ~CRep() = default;
  CRep(const CRep&) = delete;
  CRep& operator=(const CRep&) = delete;

  Kind GetKind() const { return kind_; }
  int GetId() const { return id_; }
  bool IsInstanced() const { return isInstanced_; }
  void SetInstanced() { isInstanced_ = true; }

  // Adds one child to the scene. What instances show is written in full where it is met first.
  void Write(norvlumo::SceneWriter& scene);

protected:
  // The levels are those of the collections that it is written as.
  CRep(Kind kind, int levels) : kind_(kind), levels_(levels) {}

private:
  friend class CCatV5CGR;
  friend class CRepCollectionInside;

  virtual void WriteNode(norvlumo::SceneWriter& scene) = 0;

  Kind kind_;
  int id_ = 0;
  int levels_;
  bool isInstanced_ = false;
  std::optional<std::uint32_t> nodeId_;
};

// Each operation gives 0 or an id; -1 for an argument that is null or outside its range.
class CRepCollectionInside final : public CRep {
public:
  explicit CRepCollectionInside(CCatV5CGR& document) : CRep(kCollection, 1), document_(document) {}

  // -1 also where the tree would get a cycle, or more levels than readers take.
  int AddRep(CRepCollectionInside* child);
  int AddRepInstance(int id);
  // Or the codes of tessellation_values.h.
  int AddRep(const KvWBodyTess* body);
  int AddRep(const KvWWireTess* wire);

  int SetAsRootRep();
  int SetBoundingSphere(const KvWBoundingSphere* sphere);
  int SetColor(const KvWColor& color);
  int SetTransparency(int transparency);
  int SetMaterial(const KvWCGRMaterial* material);
  int SetTransformationMatrix(const KvWTransform* matrix);

  // It shows something, and no other collection holds it.
  bool IsOutermost() const { return holders_.empty() && !children_.empty(); }

  // With the default planes in front of its children, unless the document has none.
  void WriteAsRoot(norvlumo::SceneWriter& scene);

private:
  struct Raised {
    CRepCollectionInside* collection;
    int levelsBefore;
  };

  // Makes the child only when what it shows fits into the tree. Null when it doesn't.
  template <typename Make>
  CRep* Adopt(CRep* shown, int levels, Make make);
  bool Raise(int levels, const CRep* shown, std::vector<Raised>& raised);

  void WriteNode(norvlumo::SceneWriter& scene) override;
  norvlumo::NodeHeader WithLooks(norvlumo::NodeHeader header, bool isOldLayout) const;

  CCatV5CGR& document_;
  std::vector<CRep*> children_;
  std::vector<CRepCollectionInside*> holders_;  // as a child or through an instance
  std::optional<KvWBoundingSphere> sphere_;
  std::optional<norvlumo::SceneWriter::Matrix> matrix_;
  std::unique_ptr<KvWCGRMaterial> material_;
  norvlumo::VisualColor color_{10, 210, 210, 235};
  bool hasColor_ = false;
  bool hasTransparency_ = false;
};

namespace norvlumo {

class BodyRepresentation final : public CRep {
public:
  explicit BodyRepresentation(CBodyCGR body) : CRep(kBody, 0), body_(std::move(body)) {}

private:
  void WriteNode(SceneWriter& scene) override;

  CBodyCGR body_;
};

}  // namespace norvlumo

class KvWWireTessInside final : public CRep {
public:
  static constexpr int kLevels = 1;

  // Of a wire that has been checked. One without a sphere that reaches its points gets theirs.
  explicit KvWWireTessInside(const KvWWireTess& wire);

private:
  void WriteNode(norvlumo::SceneWriter& scene) override;

  std::vector<CgrPolyline> polylines_;
  std::vector<norvlumo::VisualPoint> points_;
  KvWBoundingSphere sphere_;
  norvlumo::VisualColor color_;
};

class KvWRepInstanceInside final : public CRep {
public:
  explicit KvWRepInstanceInside(CRep& target) : CRep(kInstance, 0), target_(target) {}

private:
  void WriteNode(norvlumo::SceneWriter& scene) override { target_.Write(scene); }

  CRep& target_;
};
