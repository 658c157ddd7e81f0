// A random host that writes one CGR document: of entities side by side, or of a tree of collections.
#include <algorithm>
#include <list>
#include <memory>
#include <span>

#include "tests/memory/cgr/annotations.h"
#include "tests/memory/cgr/mesh.h"
#include "tests/memory/frame.h"
#include "tests/memory/hosts.h"

namespace norvlumo::memory {
namespace {

// What a body shows where it stands. What a collection says goes before all below it.
struct Shown {
  // Points into the mesh of a node. The nodes stand in lists and outlive the comparison, so the
  // pointer stays good.
  const SaidMesh* mesh = nullptr;
  Frame place = {};
  // Empty as long as no collection on the way down has said one, and then nothing is expected of
  // the body either.
  std::optional<KvWColor> color = {};
  std::optional<int> transparency = {};
  std::optional<KvWCGRMaterial> material = {};
};

// A mesh or wire, or a collection of others.
struct Node {
  int id = 0;      // that of the step that made it
  // The first collection keeps 0, since it is added to no other, and AddInstance passes over such
  // nodes.
  int number = 0;  // under which the document knows it; 0 until it is added to another
  std::optional<SaidMesh> mesh = {};
  std::shared_ptr<KvWRepCollection> collection = {};
  // Not owned. The same node may stand here twice, or under several parents, once it has been
  // added as an instance.
  std::vector<const Node*> children = {};
  Shown looks = {};
  std::optional<KvWBoundingSphere> sphere = {};

  // True for the node itself too. The recursion ends because AddInstance turns down a node that
  // already holds its new parent.
  bool Holds(const Node& other) const {
    return this == &other ||
           std::ranges::any_of(children, [&](const Node* child) { return child->Holds(other); });
  }
  // What it shows, in the order of the file.
  void Show(Shown above, std::vector<Shown>& shown) const {
    // Above is a copy, so what one child adds to it does not reach its siblings. Places are
    // chained, while the looks below are only filled in where they are still empty.
    above.place = Frame::Within(above.place, looks.place);
    // The outermost colour wins: if the root says red and a collection in it says blue, the meshes
    // of both are expected in red.
    if (!above.color) above.color = looks.color;
    if (!above.transparency) above.transparency = looks.transparency;
    // A mesh brings its own material, which counts only if no collection above has one. SayLooks
    // is for collections, so the looks of a mesh node stay empty.
    if (!above.material) above.material = mesh ? mesh->material : looks.material;
    if (mesh) above.mesh = &*mesh, shown.push_back(above);
    for (const Node* child : children) child->Show(above, shown);
  }
};

class CgrHost {
public:
  // Opens the document in one of two ways, and the later calls tell them apart by whether
  // interface_ is null. The members are drawn in the order of their declaration, so moving one
  // changes what the same choices lead to.
  explicit CgrHost(Host& host)
      : story_(host.story),
        path_(host.folder + "/Picture.cgr"),
        ofCollections_(host.choices.Once(2)),
        choosesRoot_(host.choices.Once(2)),
        release_(host.choices.Number(10, 32)) {
    // The enumeration is entered by its distance from release 10: 10 becomes 0, and 32 becomes 22.
    const auto forRelease = static_cast<KvWV5Rx>(release_ - 10);
    const bool byInterface = host.choices.Once(3);
    const std::string what =
        Text("a CGR file of V5R", release_, ofCollections_ ? ", of collections" : ", of entities",
             byInterface ? ", by its interface" : ", in session mode");
    if (byInterface) {
      KvWCgrOpt options;
      options.filePath = CopyText(path_.c_str());
      options.release = forRelease;
      options.representationMode = ofCollections_;
      story_.Call(what, Host::Module().CreateV5Cgr(&options, interface_));
    } else {
      // In session mode the release and the kind of document are not arguments of CreateV5File, so
      // they are set before it.
      Host::Module().InitializeCATCGR(forRelease, ofCollections_);
      document_ = story_.Call(what, Host::Module().CreateV5File(path_.c_str(), false));
    }
    // Makes the root, with id 0. Step, Close and Compare rely on it when they take the first
    // collection or choose among them.
    if (ofCollections_) AddCollection(0);
  }

  // Does one random thing to the open document. The id names whatever the step makes, so that the
  // story can refer to it later.
  void Step(int id, Choices& choices) {
    if (choices.Once(6)) return Annotate(choices);
    if (choices.Once(12)) return SayOfScene(choices);
    if (!ofCollections_) return AddEntity(id, choices);
    Node& collection = *choices.Among(collections_);
    switch (choices.Number(1, 6)) {
      case 1:
        return AddCollection(id, collection);
      case 2:
        return AddInstance(collection, choices);
      case 3:
        return SayLooks(collection, choices);
      // The numbers 4 to 6 end here, so half of the draws add a mesh or a wire and the tree does
      // not consist of empty collections alone.
      default:
        return AddMesh(id, collection, choices);
    }
  }

  // The order matters: the root is chosen while its handle still exists, then the handles go back,
  // and only then is the document closed.
  void Close() {
    if (ofCollections_ && choosesRoot_)
      story_.Call("show the first collection", collections_.front().collection->SetAsRootRep());
    // With an interface, the deleter of a handle calls that interface, so this has to happen
    // before it is closed. The nodes themselves stay, because Compare still needs what they say.
    for (Node& node : collections_) node.collection.reset();
    story_.Call("close", interface_ != nullptr ? Host::Module().CloseV5CATCgr(interface_)
                                               : Host::Module().CloseV5File(document_));
  }

  // Reads the file again and holds it against the nodes, so it has to come after Close. The
  // expected bodies are listed in the order of the file and then compared one by one.
  void Compare() {
    std::vector<Shown> said;
    if (ofCollections_) {
      collections_.front().Show({}, said);
    } else {
      for (const Node& node : meshes_) node.Show({}, said);
      // Curves stand after all bodies.
      std::ranges::stable_partition(said, [](const Shown& shown) { return !shown.mesh->patches.empty(); });
    }
    WholeDocument document(path_);
    story_.Compare("CGR file: whole", path_, "", document.GetFailure());
    CKvCgr* cgr = document.GetCgr();
    std::vector<const CKvBodyTess*> bodies;
    for (int i = 0; cgr != nullptr && i < cgr->GetBodyCount(); ++i) {
      const CKvBodyTess* body = cgr->GetBody(i);
      // Bodies without faces, edges and points are left out here. Their number is checked below as
      // that of the default planes.
      if (body->GetFaceCount() + body->GetEdgeCount() + body->GetPointCount() > 0) bodies.push_back(body);
    }
    if (cgr != nullptr) CompareScene(*cgr);
    // Before V5R12 they are no bodies.
    if (cgr != nullptr && release_ > 11) {
      // With 7 bodies in the file, 4 of them with geometry, the other 3 have to be the planes.
      // After SetDefaultPlanesOff none may be left over.
      story_.Compare("CGR file: default planes", path_, showsPlanes_ ? 3 : 0,
                     cgr->GetBodyCount() - static_cast<int>(bodies.size()));
    }
    story_.Compare("CGR file: number of bodies", path_, said.size(), bodies.size());
    // A wrong number has been told above. The shorter list sets the end, so that the bodies both
    // sides have are still compared.
    for (std::size_t i = 0; i < std::min(said.size(), bodies.size()); ++i) {
      const std::string where = Text("body ", i);
      const CKvBodyTess& body = *bodies[i];
      CgrPlacement matrix;
      body.GetMatrix(matrix);
      // The matrix lies row by row, four values to a row, so a column takes every fourth value.
      // Column 3 is made of the values 3, 7 and 11, and is the origin.
      const auto column = [&](std::size_t at) {
        return KvWVector{matrix[at], matrix[at + 4], matrix[at + 8]};
      };
      const auto& [origin, x, y, z] = said[i].place;
      // A frame begins with its origin, the matrix ends with it, hence the other order here.
      story_.Compare("mesh: place", where, std::array{x, y, z, origin},
                     std::array{column(0), column(1), column(2), column(3)});
      story_.Compare("mesh: colour from above", where, said[i].color,
                     body.HasColor() ? std::optional(body.GetColor()) : std::nullopt);
      std::uint32_t transparency = 0;
      const bool hasTransparency = body.GetTransparency(transparency);
      story_.Compare("mesh: transparency from above", where, said[i].transparency,
                     hasTransparency ? std::optional(transparency) : std::nullopt);
      // The namespace is needed: inside the class, its own Compare hides the free functions of
      // that name.
      memory::Compare(story_, where, *said[i].mesh, body);
      if (!said[i].mesh->patches.empty())
        memory::Compare(story_, where, said[i].material, body.GetMaterial());
    }
  }

private:
  // Compares what belongs to the document and not to a single body: the annotations, the sphere of
  // the scene, and those of the collections.
  void CompareScene(CKvCgr& cgr) {
    const CKvCGRAnnotationSet* annotations = nullptr;
    cgr.GetAnnotationSet(annotations);
    memory::Compare(story_, annotations_, annotations);
    if (sphere_) memory::Compare(story_, "scene", *sphere_, cgr.GetBoundingSphere());

    std::vector<Value> spheres;
    if (ofCollections_) FindSpheres(*cgr.GetRootRep(), spheres);
    for (const Node& node : collections_) {
      // It may not hold another one below it.
      const bool holdsOther = std::ranges::any_of(collections_, [&](const Node& other) {
        // A collection is passed over if another one with a sphere lies anywhere below it, not
        // only directly.
        return other.sphere && &other != &node && node.Holds(other);
      });
      if (!node.sphere || holdsOther || !collections_.front().Holds(node)) continue;
      // As its parent sees it, unless it shows nothing. The root has planes, or is left out.
      std::vector<Shown> shown;
      node.Show({}, shown);
      if (shown.empty() && &node == &collections_.front()) continue;
      const auto& [x, y, z] = node.sphere->center;
      // The centre was said in the collection's own axes. With a place that only shifts by 10
      // along x, a centre of (1, 0, 0) is looked for at (11, 0, 0).
      const KvWVector center = shown.empty() ? KvWVector{x, y, z} : node.looks.place.At(x, y, z);
      // The array takes a single type, so the radius is widened to the double of the coordinates.
      const Value sphere(std::array{double{node.sphere->radius}, center.x, center.y, center.z});
      // The spheres are gathered without the collections they belong to, so it is enough that one
      // of them has these four values.
      const bool isFound = std::ranges::any_of(spheres, [&](const Value& read) { return sphere == read; });
      story_.Compare("collection: sphere", Text("collection ", node.id), sphere, isFound ? sphere : "others");
    }
  }
  // Those of all collections.
  static void FindSpheres(const CKvRep& rep, std::vector<Value>& spheres) {
    // Meshes and other leaves end the recursion here, so only collections add a sphere.
    const auto* collection = dynamic_cast<const CKvRepCollection*>(&rep);
    if (collection == nullptr) return;
    const CKvBoundingSphere* sphere = nullptr;
    collection->GetBoundingSphere(sphere);
    const float* center = sphere->GetCenter();
    spheres.emplace_back(std::array{sphere->GetFirstValue(), center[0], center[1], center[2]});
    const CKvRep* child = nullptr;
    // The number of children is not asked for: the loop runs until GetChild returns something
    // other than 1.
    for (int i = 0; collection->GetChild(i, child) == 1; ++i) FindSpheres(*child, spheres);
  }

  // An interface takes back what it has made.
  std::shared_ptr<KvWRepCollection> NewCollection() {
    // Without an interface the handle is an ordinary object, which its last shared pointer
    // deletes.
    if (interface_ == nullptr) return std::make_shared<KvWRepCollection>();
    KvWRepCollection* made = nullptr;
    story_.Call("new collection", interface_->CreateKvWRepCollection(made));
    // The deleter uses this host and its interface, so a handle must be gone before either of them
    // is. Close sees to it for the collections in the tree.
    return {made, [this](KvWRepCollection* collection) {
              story_.Call("remove a collection's handle", interface_->RemoveRepCollection(collection));
            }};
  }
  // The callers keep the entity in a local variable, so its handle is given back at the end of the
  // step, long before the document is closed.
  std::shared_ptr<CKvWEntity> NewEntity(int kind) {
    if (interface_ != nullptr) {
      CKvWEntity* made = nullptr;
      // The number is cast as it is, so the order of EntityKind has to agree with that of the
      // library's enumeration.
      story_.Call("new entity", interface_->CreateKvWCGREntity(static_cast<KvW_CGREntityType>(kind), made));
      return {made, [this](CKvWEntity* entity) {
                story_.Call("remove its handle", interface_->RemoveEntity(entity));
              }};
    }
    if (kind == kCurve) return std::make_shared<CKvWCurve>();
    if (kind == kSheet) return std::make_shared<CKvWSheetBody>();
    return std::make_shared<CKvWSolidBody>();
  }

  // Solids and collections take annotations, whatever the file holds.
  void Annotate(Choices& choices) {
    // Such a step does nothing for releases 10 to 13, and nothing is expected of the file then.
    if (release_ < 14) return;
    const bool isNew = choices.Once(3), bySolid = choices.Once(2);
    // Both are made though only one of them speaks, which also tries handles that are made and
    // given back unused. The collection does not enter the tree.
    const std::shared_ptr<CKvWEntity> entity = NewEntity(kSolid);
    const std::shared_ptr<KvWRepCollection> collection = NewCollection();
    auto& solid = dynamic_cast<CKvWSolidBody&>(*entity);
    auto& [planes, annotations] = annotations_;
    // An annotation needs a plane to stand on, so the first one brings a plane whatever was drawn.
    if (isNew || planes.empty()) {
      KvWCGRViewPlane& plane = planes.emplace_back(AnyViewPlane(choices));
      const int number =
          story_.Call(Text("view plane ", planes.size()), bySolid ? solid.CreateCGRAnnotViewPlane(&plane)
                                                                  : collection->CreateCGRViewPlane(&plane));
      // Planes are numbered from 1 over the whole document, whether a solid or a collection made
      // them: the list has already grown, so the first plane is compared with 1.
      story_.Compare("number of a new view plane", "CGR file", planes.size(), number);
    }
    KvWCGRAnnotation& annotation =
        annotations.emplace_back(AnyAnnotation(choices, static_cast<int>(planes.size())));
    story_.Call(Text("annotation ", annotations.size(), " on view plane ", annotation.viewPlaneId),
                bySolid ? solid.SetCGRAnnotation(&annotation) : collection->SetAnnotation(0, &annotation));
  }
  void SayOfScene(Choices& choices) {
    // The interface and the module are different types with functions of the same names. Generic
    // lambdas let one operation serve both.
    const auto call = [&](const char* what, auto operation) {
      story_.Call(what, interface_ != nullptr ? operation(*interface_) : operation(Host::Module()));
    };
    choices.Perhaps("sphere", 2, [&](Choices& part) {
      if (ofCollections_) return;  // each has its own
      // A later sphere replaces an earlier one, here as in the document, so only the last is
      // compared.
      sphere_ = AnySphere(part);
      call("visualise", [](auto& document) { return document.EnableVisualization(); });
      call("sphere", [&](auto& document) { return document.SetBoundingSphere(*sphere_); });
    });
    choices.Perhaps("no planes", 2, [&](Choices&) {
      showsPlanes_ = false;
      call("no planes", [](auto& document) { return document.SetDefaultPlanesOff(); });
    });
  }

  Node& AddCollection(int id) {
    Node& node = collections_.emplace_back();
    node.id = id;
    // Its number stays 0 here. The overload with a parent fills it in from what AddRep returns.
    node.collection = NewCollection();
    return node;
  }
  void AddCollection(int id, Node& parent) {
    Node& node = AddCollection(id);
    node.number = story_.Call(Text("collection ", id, " in ", parent.id),
                              parent.collection->AddRep(node.collection.get()));
    parent.children.push_back(&node);
  }
  void AddInstance(Node& parent, Choices& choices) {
    const Node* node = choices.Among(choices.Once(2) ? meshes_ : collections_);
    // The last condition keeps the tree free of circles: if A holds B, putting A into B would send
    // Show and Holds round without end.
    if (node == nullptr || node->number == 0 || node->Holds(parent)) return;
    story_.Call(Text("once more ", node->id, " in ", parent.id),
                parent.collection->AddRepInstance(node->number));
    // The same node, not a copy: what is later said of it holds wherever it stands, and Show
    // gathers it only at the end.
    parent.children.push_back(node);
  }
  void SayLooks(Node& node, Choices& choices) {
    KvWRepCollection& collection = *node.collection;
    const std::string of = Text(" of collection ", node.id);
    choices.Perhaps("place", 2, [&](Choices& part) {
      node.looks.place = Frame::Turned({part.Real(-99, 99), part.Real(-99, 99), part.Real(-99, 99)},
                                       part.Real(0, 6), part.Real(0, 6));
      KvWTransform nowhere = WithoutAxes(node.looks.place.origin);
      // The refused matrix comes before the good one. It must leave nothing behind, or the place
      // read later would differ.
      story_.ExpectRefusal("no axes" + of, collection.SetTransformationMatrix(&nowhere));
      KvWTransform matrix = node.looks.place.Matrix();
      story_.Call("place" + of, collection.SetTransformationMatrix(&matrix));
    });
    choices.Perhaps("sphere", 3, [&](Choices& part) {
      node.sphere = AnySphere(part);
      story_.Call("sphere" + of, collection.SetBoundingSphere(&*node.sphere));
    });
    choices.Perhaps("colour", 2, [&](Choices& part) {
      node.looks.color = part.Color();
      story_.Call(Text("colour", of, ": ", *node.looks.color), collection.SetColor(*node.looks.color));
    });
    choices.Perhaps("transparency", 3, [&](Choices& part) {
      node.looks.transparency = part.Number(0, 255);
      story_.Call(Text("transparency", of, ": ", *node.looks.transparency),
                  collection.SetTransparency(*node.looks.transparency));
    });
    choices.Perhaps("material", 3, [&](Choices& part) {
      node.looks.material = AnyCgrMaterial(part);
      // The library is handed a copy, so the fields kept for the comparison are not the ones it
      // works on.
      KvWCGRMaterial material = *node.looks.material;
      story_.Call("material" + of, collection.SetMaterial(&material));
    });
  }
  // A polyline, or some points.
  void AddWire(int id, Node& parent, Choices& choices) {
    testing::HostMesh host;
    SaidMesh wire;
    KvWWireTess tessellation;
    std::vector<KvWVector> points;
    if (choices.Once(2)) {
      wire.edges.push_back(AnyPolyline(choices, host));
      tessellation.nEdges = 1;
      // Taken once the edge is in the list, since a growing vector moves its elements. The same
      // goes for the points below.
      tessellation.EdgeData = host.edges.data();
    } else {
      for (int i = choices.Number(1, 5); i > 0; --i) {
        const KvWVector& at = points.emplace_back(
            KvWVector{choices.Real(-99, 99), choices.Real(-99, 99), choices.Real(-99, 99)});
        // Kept as float, so that it can be compared exactly with the floats that the reader
        // returns.
        wire.points.push_back({static_cast<float>(at.x), static_cast<float>(at.y), static_cast<float>(at.z)});
      }
      tessellation.nPoints = static_cast<int>(points.size());
      tessellation.Points = points.data();
    }
    Keep(id, std::move(wire), &parent, parent.collection->AddRep(&tessellation));
  }
  void AddMesh(int id, Node& parent, Choices& choices) {
    if (choices.Once(4)) return AddWire(id, parent, choices);
    testing::HostMesh host;
    SaidMesh mesh = AnyMesh(choices, kNoColorInCollection, host);
    // Each face may have been left out by the choices. A mesh without faces is dropped, even if it
    // has edges or a material.
    if (!mesh.patches.empty()) Keep(id, std::move(mesh), &parent, parent.collection->AddRep(host.Body()));
  }
  // The entity and the host's arrays live until SetVisualData has returned, and Keep records only
  // its result and what was said.
  void AddEntity(int id, Choices& choices) {
    const int kind = choices.Number(kCurve, kSolid);
    const std::shared_ptr<CKvWEntity> entity = NewEntity(kind);
    testing::HostMesh host;
    if (kind == kCurve) {
      SaidMesh curve{.edges = {AnyPolyline(choices, host)}};
      return Keep(id, std::move(curve), nullptr,
                  dynamic_cast<CKvWCurve&>(*entity).SetVisualData(host.edges.data()));
    }
    SaidMesh mesh = AnyMesh(choices, kNoColor, host);
    if (!mesh.patches.empty()) {
      Keep(id, std::move(mesh), nullptr, dynamic_cast<CKvWBody&>(*entity).SetVisualData(host.Body()));
    }
  }
  void Keep(int id, SaidMesh mesh, Node* parent, int result) {
    Node& node = meshes_.emplace_back();
    node.id = id;
    // The text counts the faces and edges, so it has to be made before the mesh is moved into the
    // node.
    node.number = story_.Call(Text("mesh ", id, " of ", mesh.patches.size(), " faces and ", mesh.edges.size(),
                                   " edges", parent != nullptr ? Text(" in collection ", parent->id) : ""),
                              result);
    node.mesh = std::move(mesh);
    if (parent != nullptr) parent->children.push_back(&node);
  }

  // AddEntity draws from the first to the last of these, so a new kind in between is drawn as
  // well.
  enum EntityKind { kCurve, kSheet, kSolid };

  StoryTeller& story_;
  const std::string path_;
  const bool ofCollections_;
  const bool choosesRoot_;           // else the file shows what no other collection holds
  const int release_;                // 10 to 32
  CKvWCATCgr* interface_ = nullptr;  // null in session mode
  int document_ = 0;
  // Lists, because children, Shown and the references in use point at nodes, which must not move
  // when others are added.
  std::list<Node> collections_, meshes_;  // the first collection is the root
  SaidAnnotations annotations_;
  std::optional<KvWBoundingSphere> sphere_;
  bool showsPlanes_ = true;
};

}  // namespace

// The host is destroyed after the session has ended, so Close must already have let go of its
// collections. The file is read while the session still runs.
void RememberCgr(Host& host) {
  CCatiaV5Session::InitializeV5Session();
  CgrHost cgr(host);
  Speak(cgr, host.choices, 1, 20);
  cgr.Close();
  cgr.Compare();
  CCatiaV5Session::TerminateV5Session();
}

}  // namespace norvlumo::memory
