// A random host that writes one CGR document: of entities side by side, or of a tree of collections.
#include <algorithm>
#include <list>
#include <memory>

#include "tests/memory/cgr/mesh.h"
#include "tests/memory/frame.h"
#include "tests/memory/hosts.h"

namespace norvlumo::memory {
namespace {

// What a body shows where it stands. What a collection says goes before all below it.
struct Shown {
  const SaidMesh* mesh = nullptr;
  Frame place = {};
  std::optional<KvWColor> color = {};
  std::optional<int> transparency = {};
  std::optional<KvWCGRMaterial> material = {};
};

// A mesh or wire, or a collection of others.
struct Node {
  int id = 0;      // that of the step that made it
  int number = 0;  // under which the document knows it; 0 until it is added to another
  std::optional<SaidMesh> mesh = {};
  std::unique_ptr<KvWRepCollection> collection = {};
  std::vector<const Node*> children = {};
  Shown looks = {};

  bool Holds(const Node& other) const {
    return this == &other ||
           std::ranges::any_of(children, [&](const Node* child) { return child->Holds(other); });
  }
  // What it shows, in the order of the file.
  void Show(Shown above, std::vector<Shown>& shown) const {
    above.place = Frame::Within(above.place, looks.place);
    if (!above.color) above.color = looks.color;
    if (!above.transparency) above.transparency = looks.transparency;
    if (!above.material) above.material = mesh ? mesh->material : looks.material;
    if (mesh) above.mesh = &*mesh, shown.push_back(above);
    for (const Node* child : children) child->Show(above, shown);
  }
};

class CgrHost {
public:
  explicit CgrHost(Host& host)
      : story_(host.story), path_(host.folder + "/Picture.cgr"), ofCollections_(host.choices.Once(2)) {
    const int release = host.choices.Number(10, 32);
    const auto forRelease = static_cast<KvWV5Rx>(release - 10);
    const bool byInterface = host.choices.Once(3);
    const std::string what =
        Text("a CGR file of V5R", release, ofCollections_ ? ", of collections" : ", of entities",
             byInterface ? ", by its interface" : ", in session mode");
    if (byInterface) {
      KvWCgrOpt options;
      options.filePath = CopyText(path_.c_str());
      options.release = forRelease;
      options.representationMode = ofCollections_;
      story_.Call(what, Host::Module().CreateV5Cgr(&options, interface_));
    } else {
      Host::Module().InitializeCATCGR(forRelease, ofCollections_);
      document_ = story_.Call(what, Host::Module().CreateV5File(path_.c_str(), false));
    }
    if (ofCollections_) AddCollection(0);
  }

  void Step(int id, Choices& choices) {
    if (!ofCollections_) return AddEntity(id, choices);
    Node& collection = *choices.Among(collections_);
    switch (choices.Number(1, 6)) {
      case 1:
        return AddCollection(id, collection);
      case 2:
        return AddInstance(collection, choices);
      case 3:
        return SayLooks(collection, choices);
      default:
        return AddMesh(id, collection, choices);
    }
  }

  void Close() {
    if (ofCollections_)
      story_.Call("show the first collection", collections_.front().collection->SetAsRootRep());
    for (Node& node : collections_) node.collection.reset();
    story_.Call("close", interface_ != nullptr ? Host::Module().CloseV5CATCgr(interface_)
                                               : Host::Module().CloseV5File(document_));
  }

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
      if (body->GetFaceCount() + body->GetEdgeCount() + body->GetPointCount() > 0) bodies.push_back(body);
    }
    story_.Compare("CGR file: number of bodies", path_, said.size(), bodies.size());
    for (std::size_t i = 0; i < std::min(said.size(), bodies.size()); ++i) {
      const std::string where = Text("body ", i);
      const CKvBodyTess& body = *bodies[i];
      CgrPlacement matrix;
      body.GetMatrix(matrix);
      const auto column = [&](std::size_t at) {
        return KvWVector{matrix[at], matrix[at + 4], matrix[at + 8]};
      };
      const auto& [origin, x, y, z] = said[i].place;
      story_.Compare("mesh: place", where, std::array{x, y, z, origin},
                     std::array{column(0), column(1), column(2), column(3)});
      story_.Compare("mesh: colour from above", where, said[i].color,
                     body.HasColor() ? std::optional(body.GetColor()) : std::nullopt);
      std::uint32_t transparency = 0;
      const bool hasTransparency = body.GetTransparency(transparency);
      story_.Compare("mesh: transparency from above", where, said[i].transparency,
                     hasTransparency ? std::optional(transparency) : std::nullopt);
      memory::Compare(story_, where, *said[i].mesh, body);
      if (!said[i].mesh->patches.empty())
        memory::Compare(story_, where, said[i].material, body.GetMaterial());
    }
  }

private:
  Node& AddCollection(int id) {
    Node& node = collections_.emplace_back();
    node.id = id;
    node.collection = interface_ != nullptr ? std::make_unique<KvWRepCollection>(interface_)
                                            : std::make_unique<KvWRepCollection>();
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
    if (node == nullptr || node->number == 0 || node->Holds(parent)) return;
    story_.Call(Text("once more ", node->id, " in ", parent.id),
                parent.collection->AddRepInstance(node->number));
    parent.children.push_back(node);
  }
  void SayLooks(Node& node, Choices& choices) {
    KvWRepCollection& collection = *node.collection;
    const std::string of = Text(" of collection ", node.id);
    choices.Perhaps("place", 2, [&](Choices& part) {
      node.looks.place = Frame::Turned({part.Real(-99, 99), part.Real(-99, 99), part.Real(-99, 99)},
                                       part.Real(0, 6), part.Real(0, 6));
      KvWTransform matrix = node.looks.place.Matrix();
      story_.Call("place" + of, collection.SetTransformationMatrix(&matrix));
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
      KvWCGRMaterial material = *node.looks.material;
      story_.Call("material" + of, collection.SetMaterial(&material));
    });
  }
  void AddMesh(int id, Node& parent, Choices& choices) {
    testing::HostMesh host;
    if (choices.Once(4)) {
      SaidMesh wire{.edges = {AnyPolyline(choices, host)}};
      KvWWireTess tessellation;
      tessellation.nEdges = 1;
      tessellation.EdgeData = host.edges.data();
      return Keep(id, std::move(wire), &parent, parent.collection->AddRep(&tessellation));
    }
    SaidMesh mesh = AnyMesh(choices, kNoColorInCollection, host);
    if (!mesh.patches.empty()) Keep(id, std::move(mesh), &parent, parent.collection->AddRep(host.Body()));
  }
  void AddEntity(int id, Choices& choices) {
    const int kind = choices.Number(0, 2);  // curve, sheet or solid
    CKvWEntity* handle = nullptr;
    std::unique_ptr<CKvWEntity> entity;
    if (interface_ != nullptr) {
      story_.Call("entity", interface_->CreateKvWCGREntity(static_cast<KvW_CGREntityType>(kind), handle));
      entity.reset(handle);
    } else if (kind == 0) {
      entity = std::make_unique<CKvWCurve>();
    } else if (kind == 1) {
      entity = std::make_unique<CKvWSheetBody>();
    } else {
      entity = std::make_unique<CKvWSolidBody>();
    }
    testing::HostMesh host;
    if (kind == 0) {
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
    node.number = story_.Call(Text("mesh ", id, " of ", mesh.patches.size(), " faces and ", mesh.edges.size(),
                                   " edges", parent != nullptr ? Text(" in collection ", parent->id) : ""),
                              result);
    node.mesh = std::move(mesh);
    if (parent != nullptr) parent->children.push_back(&node);
  }

  StoryTeller& story_;
  const std::string path_;
  const bool ofCollections_;
  CKvWCATCgr* interface_ = nullptr;  // null in session mode
  int document_ = 0;
  std::list<Node> collections_, meshes_;  // the first collection is the root
};

}  // namespace

void RememberCgr(Host& host) {
  CCatiaV5Session::InitializeV5Session();
  CgrHost cgr(host);
  Speak(cgr, host.choices, 1, 20);
  cgr.Close();
  cgr.Compare();
  CCatiaV5Session::TerminateV5Session();
}

}  // namespace norvlumo::memory
