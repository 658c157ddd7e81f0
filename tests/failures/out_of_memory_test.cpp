// No exception reaches a host, wherever it arises. A host's whole work runs again and again, and each time
// memory runs out at another of its allocations.
#include <functional>

#include "norvlumo/reader.h"
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/failures/shortages.h"
#include "tests/module/host_part.h"
#include "tests/reader/annotations/made_set.h"
#include "tests/support/annotated_part.h"
#include "tests/support/cgr_builder.h"
#include "tests/support/document_property_stream.h"
#include "tests/support/host_mesh.h"
#include "tests/support/made_camera.h"
#include "tests/support/part_of_product.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

// Hosts that write and programs that read are run with allocation number 0 failing, then number 1,
// and so on, until a run meets no failure. The parameter tells whether memory returns after one
// failure or stays away until allocationsLeft is set to -1. For writing, ExpectToSurvive repeats
// the work and checks which files remain. For reading, the tests ask under shortage, mostly
// through IsRefused, and then often ask the same object again, which must answer in full. Files
// and values are prepared before the count begins, so that only the library's allocations are hit.
class OutOfMemory : public ::testing::TestWithParam<bool> {
protected:
  OutOfMemory() {
    staysShort = GetParam();
    CKvWSetTemporaryDir(folder_.Path().c_str());
    options_.journal = true;
    body_.bodyType = 0;
    body_.name = CopyText("A name too long to be kept without allocating");
    view_.name = CopyText(body_.name);
    view_.camera = kPlainCamera;
    properties_.partNumber = CopyText(body_.name);
    properties_.addedProperties = new KvWAddedProperty[1]{{CopyText("Supplier"), {}, 0}};
    properties_.addedPropertyCount = 1;
    properties_.displayProperties = new KvWDisplayProp;
  }

  // What the module and a part's interface have in common.
  void Fill(auto& part) {
    const int layer = 5;
    part.CreateLayers(1, &layer, &body_.name);
    part.CreateFilter(1, &layer, body_.name, KvW_SHOW);
    part.CreateSelectionSet(body_.name);
    part.PublishBody(1, body_.name);
    part.CreateNamedView(&view_);
    part.SetDefaultCameraView(&view_.camera);
    part.SetFileProperties(properties_);
    part.SetPreview("image", 5);
    part.SetDefaultPlanesOff();
    part.SetParameterDetails({&parameter_, 1});
    part.SetBodyLevelParameter(parameter_, 1);
    part.CreateLinkedMaterialDoc(materialPath_.c_str());
  }

  // Comes after Fill, which has made the selection set that the line joins.
  void Draw(CKvWLine3D& line) {
    line.CreateEntity({0, 0, 0}, {1, 0, 0}, body_.name);
    line.SetColor({1, 2, 3});
    line.AddToSelectionSet(1);
    line.SetPublication("Line");
    line.SetParameter(parameter_);
  }

  // The work tells whether its part was closed to a file.
  void ExpectToSurvive(const std::function<bool()>& work) {
    // Has no condition of its own: the loop ends in the round where nothing failed, and that round
    // must have written its file. An assertion that fails also leaves it.
    for (long allocation = 0;; ++allocation) {
      hasFailed = false;
      allocationsLeft = allocation;
      const bool written = work();
      allocationsLeft = -1;
      // Work that gave up early has closed nothing, so the session is ended before the folder is
      // looked at.
      CCatiaV5Session::TerminateV5Session();

      std::set<std::string> files = FilesIn(folder_);
      // The material document takes its place before the part. Where it stays, it is whole.
      if (files.contains("a.CATMaterial")) {
        ASSERT_EQ(WholeDocument(materialPath_).GetFailure(), "") << "allocation " << allocation;
      }
      // Removed in every round, also the last, so that a file from one round is never taken for
      // the result of the next.
      for (const std::string& name : files) std::filesystem::remove(folder_.File(name));
      if (!hasFailed) {
        EXPECT_TRUE(written);
        EXPECT_GT(allocation, 1000) << "the library must have used this allocator";
        return;
      }
      // These three may stay whether or not the part was written, and so say nothing about it. Of
      // the rest, the part must be there exactly when the work reported it, and nothing else may
      // be.
      files.erase("a.CATMaterial");
      files.erase("a.xml");
      files.erase("a.PREVIEW");
      ASSERT_EQ(files, written ? std::set<std::string>{"a.CATPart"} : std::set<std::string>{})
          << "allocation " << allocation;
    }
  }

  ScratchDirectory folder_;
  // Made from folder_, as options_ is from path_; the order of these members must stay.
  std::string path_ = folder_.File("a.CATPart");
  std::string materialPath_ = folder_.File("a.CATMaterial");
  KvWPartOpt options_ = PartOptions(path_, kR23);
  KvWBodyProp body_;
  KvWPartNamedView view_;
  KvWFileProperties properties_;
  KvWParameter parameter_ = IntegerParameter("Count");
};

TEST_P(OutOfMemory, BehindAnInterface) {
  ExpectToSurvive([&] {
    // Without a session or a part there is nothing to go on with. After that, failed calls no
    // longer stop the work.
    if (CCatiaV5Session::InitializeV5Session() < 0) return false;
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    CKvWCATPart* part = nullptr;
    if (module.CreateV5CATPart(&options_, part) < 0) return false;
    part->CreateBody(&body_, 0);
    Fill(*part);
    CKvWEntity* entity = nullptr;
    // Draws only on an entity that was really made; the cast relies on kind 1 being a line.
    if (part->CreateKvWEntity(1, entity, 2) == 0) Draw(static_cast<CKvWLine3D&>(*entity));
    part->RemoveEntity(entity);
    return module.CloseV5CATPart(part) == 1;
  });
}

TEST_P(OutOfMemory, InSessionMode) {
  ExpectToSurvive([&] {
    if (CCatiaV5Session::InitializeV5Session() < 0) return false;
    CCatiaV5Session::GetSessionObject()->InitializeCATPart(&body_, KvWV5Rx(4), false);
    int journal = 0;
    if (CCatiaV5Session::GetSessionObject()->CreateV5File(path_.c_str(), nullptr, journal, false) < 0)
      return false;
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    module.SetCurrentBody(module.CreateCurrentBody(&body_, 0));
    Fill(module);
    CKvWLine3D line;
    Draw(line);
    // In session mode a successful close answers 0, behind the interface 1.
    return module.CloseV5File(-1) == 0;
  });
}

// A host that never asks its handles learns of it when it closes.
TEST_P(OutOfMemory, WhileAHandleIsMade) {
  const RunningSession session;
  // Only the first allocation inside make fails. Memory is back before the close, so a close that
  // fails must do so because of what was noted earlier.
  const auto makeShort = [](const auto& make) {
    allocationsLeft = 0;
    make();
    allocationsLeft = -1;
  };

  CKvWEntity* entity = nullptr;
  CKvWCATPart* part = nullptr;
  ASSERT_EQ(session.Module().CreateV5CATPart(&options_, part), 0);
  // The answer is dropped, as by a host that never looks at it.
  makeShort([&] { part->CreateKvWEntity(1, entity, 2); });
  EXPECT_LT(session.Module().CloseV5CATPart(part), 0);

  KvWCgrOpt options;
  options.filePath = CopyText(folder_.File("a.cgr").c_str());
  KvWRepCollection* collection = nullptr;
  const std::function<void(CKvWCATCgr*)> handlesOfCgr[] = {
      [&](CKvWCATCgr* cgr) { cgr->CreateKvWCGREntity({}, entity); },
      [&](CKvWCATCgr* cgr) { cgr->CreateKvWRepCollection(collection); },
      [](CKvWCATCgr* cgr) { KvWRepCollection own(cgr); }};
  for (const auto& make : handlesOfCgr) {
    // Compares addresses to single out the first entry, which makes a plain entity and needs the
    // mode off. The two others make collections and need it on.
    options.representationMode = &make != handlesOfCgr;
    CKvWCATCgr* cgr = nullptr;
    ASSERT_EQ(session.Module().CreateV5Cgr(&options, cgr), 0);
    makeShort([&] { make(cgr); });
    EXPECT_LT(session.Module().CloseV5CATCgr(cgr), 0) << &make - handlesOfCgr;
  }

  ASSERT_GT(session.Module().CreateV5File(path_.c_str(), false), 0);
  // The handle is a temporary, gone at once. Its constructor can return no code, so the failure
  // has to reach the close by way of the session.
  makeShort([] { CKvWCloudGeomEntity(); });
  EXPECT_LT(session.Module().CloseV5File(0), 0);
  session.Module().InitializeCATCGR({}, true);
  ASSERT_GT(session.Module().CreateV5File(options.filePath, false), 0);
  makeShort([] { KvWRepCollection(); });
  EXPECT_LT(session.Module().CloseV5File(0), 0);
}

// Whatever a failed call has left of the tree, a file that is closed can be read.
TEST_P(OutOfMemory, InACgrDocument) {
  KvWCgrOpt options;
  options.filePath = CopyText(folder_.File("a.cgr").c_str());
  options.release = KvWV5Rx(9);
  options.representationMode = true;
  HostMesh mesh(3);
  mesh.AddFace({0, 1, 2});
  mesh.AddEdge({0, 0, 0, 1, 1, 1});
  KvWWireTess wire{.nEdges = 1, .EdgeData = mesh.edges.data()};
  KvWCGRViewPlane plane;
  KvWCGRAnnotation annotation;
  annotation.annotationType = annotation.viewPlaneId = 1;
  const RunningSession session;
  hasFailed = true;
  for (long allocation = 0; std::exchange(hasFailed, false); ++allocation) {
    allocationsLeft = allocation;
    // The calls go on even if no document was made and this stays null: the host checks nothing
    // before the close.
    CKvWCATCgr* cgr = nullptr;
    session.Module().CreateV5Cgr(&options, cgr);
    KvWRepCollection root(cgr), child(cgr);
    child.AddRep(mesh.Body());
    child.AddRep(&wire);
    root.AddRepInstance(root.AddRep(&child));
    root.SetAsRootRep();
    root.CreateCGRViewPlane(&plane);
    root.SetAnnotation(0, &annotation);
    const bool written = session.Module().CloseV5CATCgr(cgr) == 1;
    allocationsLeft = -1;
    // A reported success must have left a whole file, even if memory ran out on the way. No
    // success is excused only by an allocation that failed.
    ASSERT_TRUE(written ? WholeDocument(options.filePath).IsWhole() : hasFailed) << allocation;
    // remove answers whether there was a file. It must exist exactly when the close succeeded, and
    // it is gone for the next round.
    ASSERT_EQ(std::filesystem::remove(options.filePath), written) << allocation;
  }
}

// Whether a question throws for want of memory.
bool IsRefused(long allocation, const std::function<void()>& ask) {
  // The shortage covers the question alone, since it is lifted on both ways out. Other exceptions
  // are not caught, and so fail the test.
  allocationsLeft = allocation;
  bool isRefused = false;
  try {
    ask();
  } catch (const std::bad_alloc&) {
    isRefused = true;
  }
  allocationsLeft = -1;
  return isRefused;
}

TEST_P(OutOfMemory, WhileAnAnnotationSetIsAsked) {
  WriteAnnotatedPart(path_, kR23);
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    const auto part = OpenAnnotated(path_);
    // A failed allocation must come out as bad_alloc: a question that swallowed it would seem
    // answered. ASSERT_EQ takes hasFailed by reference, and so compares its value after the
    // question.
    ASSERT_EQ(IsRefused(allocation, [&] { part->GetAnnotationSet(); }), hasFailed) << allocation;
    const auto set = part->GetAnnotationSet();
    ASSERT_TRUE(set) << allocation;
    std::int32_t count = 0, all = 0;
    // The count is added in the loop's step, after the body has fetched it for that kind.
    for (int kind = KvTPSKind::kText; kind < KvTPSKind::kCount; ++kind, all += count)
      set->GetAnnotationCount(kind, count);
    ASSERT_EQ(all, kAnnotationsOfPart) << allocation;
  }
  EXPECT_GT(allocation, 1);
}

// These questions allocate nothing themselves.
void AskAnnotation(const CKvTPSAnnotation& annotation, CKvPart& part) {
  std::string text, flags;
  std::unique_ptr<CKvTPSProjectedView> view;
  std::unique_ptr<CKvTPSLeaderGeneric> leader;
  std::unique_ptr<CKvGeometricComponent> component;
  std::unique_ptr<CKvLinkedEntity> link;
  CKvTPSShape::Surface surface;
  CKvTPSShape::Collection entities;
  CKvTPSShape::Shape shape;
  annotation.GetName(text);
  annotation.GetView(view);
  annotation.GetLeader(leader, 0);
  // Each step needs what the one before has delivered. The chain therefore stops at the first that
  // is not done, as happens when memory runs out.
  if (annotation.GetGeometry(0, surface) == CKV_DONE && surface->GetComponent(0, component) == CKV_DONE &&
      component->GetLinkedEntity(link) == CKV_DONE)
    link->GetEntities(&part, entities);
  if (const auto* framed = dynamic_cast<const CKvTPSFramedText*>(&annotation)) {
    TextDataStruct data;
    TextStyleStruct style;
    if (framed->GetTextData(data, style) == CKV_DONE && data.formatted) data.formatted->GetText(text);
  }
  const char* path = nullptr;
  if (const auto* note = dynamic_cast<const CKvTPSFlagNote*>(&annotation)) note->GetLink(path, 0);
  if (const auto* frame = dynamic_cast<const CKvTPSGeometricTolerance*>(&annotation))
    frame->GetBoxText(1, 0, text, flags);
  if (const auto* capture = dynamic_cast<const CKvTPSCapture*>(&annotation))
    capture->GetCapturedAnnotation(0, shape);
}

TEST_P(OutOfMemory, WhileAnnotationsAreRead) {
  WriteAnnotatedPart(path_, kR23);
  const auto part = OpenAnnotated(path_);
  const auto set = part->GetAnnotationSet();
  std::size_t asked = 0;
  hasFailed = true;
  for (long allocation = 0; std::exchange(hasFailed, false); ++allocation) {
    allocationsLeft = allocation;
    asked = 0;
    // Nothing is caught here: these questions answer with a status, and an exception that got out
    // would end the test.
    for (int kind = KvTPSKind::kText; kind < KvTPSKind::kCount; ++kind) {
      CKvTPSShape::Shape shape;
      if (set->GetAnnotation(kind, 0, shape) != CKV_DONE) continue;
      AskAnnotation(static_cast<const CKvTPSAnnotation&>(*shape), *part);
      ++asked;
    }
    allocationsLeft = -1;
  }
  // Holds the count of the last round, which met no failure. Only annotation 0 of each kind is
  // asked for, so each kind that the part has must have been reached.
  EXPECT_EQ(asked, kAnnotationsOfPart);
}

// A want of memory on the way to what an annotation applies to is no annotation without geometry.
TEST_P(OutOfMemory, WhileTheGeometryOfAnnotationsIsAsked) {
  WriteAnnotatedPart(path_, kR23);
  const auto part = OpenAnnotated(path_);
  const auto datum = Listed<CKvTPSDatum>(*part->GetAnnotationSet(), KvTPSKind::kDatum);
  const auto product = OpenProductFile(WriteProductOfBox(folder_).c_str(), {.loadAnnotations = 1});
  SpecGraph graph;
  SpecNode& made = graph.Loose({catalogs::kTolerancing, "TPSCGThread"});
  CKvSpecAttribute& feature = made.Attribute("ExtLinkPartThread");
  feature.SetValue(made.New<CKvSpecValInt>()).AddInt(1);
  feature.AddRawData(ReferenceTo(2));
  graph.Finish();
  const CKvTPSCGThread thread(made,
                              tps::Context::Of(*dynamic_cast<CKvProductInside&>(*product).GetRootNode()));
  const tps::SharedContext context = tps::Context::Of(*part);

  CKvTPSShape::Collection cells;
  // Each answers with a status and throws nothing. The objects they ask are made once and serve in
  // all rounds, so a failed round must not leave a wrong answer behind.
  const std::function<CKv_ERROR()> questions[] = {
      [&] {
        CKvTPSShape::Surface surface;
        std::unique_ptr<CKvGeometricComponent> component;
        std::unique_ptr<CKvLinkedEntity> link;
        CKv_ERROR status = datum->GetGeometry(0, surface);
        if (status == CKV_DONE) status = surface->GetComponent(0, component);
        if (status == CKV_DONE) status = component->GetLinkedEntity(link);
        // The first step that is not done decides the answer, so that a failure at any point of
        // the chain reaches the comparison below.
        return status == CKV_DONE ? link->GetEntities(part.get(), cells) : status;
      },
      [&] {
        CKvTPSCGThread::Geometry geometry;
        return thread.GetThreadGeometry(geometry);
      },
      [&] {
        double pitch = 0;
        bool isStandard = false;
        return thread.GetThreadPitch(pitch, isStandard, true);
      },
      [&] {
        CKvTPSShape::Shape construction;
        return context->Build(made, construction);
      },
  };
  for (const auto& ask : questions) {
    long allocation = 0;
    for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
      allocationsLeft = allocation;
      const CKv_ERROR status = ask();
      allocationsLeft = -1;
      // A shortage must come out as CKV_NOT_BUILT. Any other status would pass for a fact about
      // the annotation.
      ASSERT_EQ(status, hasFailed ? CKV_NOT_BUILT : CKV_DONE)
          << "question " << &ask - questions << ", allocation " << allocation;
    }
    EXPECT_GT(allocation, 1);
  }
  // The collection was handed to every round, so a single face also shows that failed rounds have
  // left nothing in it.
  EXPECT_EQ(ItemsOf<CKvFace>(cells).size(), 1U);
}

// A part decodes its records as they are asked for, also by questions that make nothing.
TEST_P(OutOfMemory, WhileTheGeometryIsAsked) {
  constexpr int kFaces = 9;  // of the box and the reference planes
  WriteAnnotatedPart(path_, kR23);
  const auto countFaces = [](const V5ContainerStruct& record) {
    int faces = 0;
    // Asks every record for its face sense, which is 0 for those that are no faces. This makes the
    // part decode them all.
    for (std::int32_t i = 0; i < std::ssize(record.entities); ++i) faces += GetFaceSense(i, record) != 0;
    return faces;
  };
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    const auto part = CKvPartInside::Open(path_, {}, ::DocumentKind::kPart, {});
    ASSERT_EQ(IsRefused(allocation, [&] { countFaces(part->GetRecord()); }), hasFailed) << allocation;
    // The same part is asked again: records that could not be decoded before must be decoded now,
    // and not count as empty.
    ASSERT_EQ(countFaces(part->GetRecord()), kFaces) << "allocation " << allocation;
    // A want of memory must not be kept as an error of the document.
    ASSERT_EQ(part->GetError(), ReaderError::kNone) << "allocation " << allocation;
  }
  // With 9 faces, at least 9 allocations must have failed in turn, so the shortage has struck
  // throughout the decoding.
  EXPECT_GT(allocation, kFaces);
}

TEST_P(OutOfMemory, WhileTheTessellationIsAsked) {
  constexpr int kBodies = 20;
  SceneBytes scene;
  scene.Collection(kBodies);
  for (int i = 0; i < kBodies; ++i) scene.Body();
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    // Opened anew and with memory to spare, so that the bodies are first counted under shortage.
    OpenedCgr cgr(CgrFile(scene));
    ASSERT_EQ(IsRefused(allocation, [&] { cgr->GetBodyCount(); }), hasFailed) << allocation;
    ASSERT_EQ(cgr->GetBodyCount(), kBodies) << "allocation " << allocation;
    ASSERT_EQ(cgr.record.error, ReaderError::kNone) << "allocation " << allocation;
  }
  EXPECT_GT(allocation, 1);
}

// The product opens the part for these questions. A lack of memory is no missing part, and nothing stays
// half.
TEST_P(OutOfMemory, WhileAProductIsAskedOfItsPart) {
  const std::string path = WriteProductOfBox(folder_);
  const auto open = [&] { return OpenProductFile(path.c_str(), {.loadConstraints = 1}); };
  // What an undisturbed product tells. Each later round must tell the same once memory is back,
  // although its first try broke off.
  const std::string whole = TellOfBox(*open());
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    const auto product = open();
    ASSERT_EQ(IsRefused(allocation, [&] { TellOfBox(*product); }), hasFailed) << allocation;
    ASSERT_EQ(TellOfBox(*product), whole) << "allocation " << allocation;
  }
  EXPECT_GT(allocation, 1000);
}

TEST_P(OutOfMemory, WhileAFileIsAskedWithoutTheManager) {
  WriteAnnotatedPart(path_, kR23);
  V5ContainerStruct open;
  ASSERT_EQ(OpenDocumentContainer(path_, open), OpenResult::kOpened);
  const std::int32_t stream = open.propertySetStream;
  V5ContainerStruct record;
  // Each tells whether there was an answer. None may throw, as nothing is caught below. The last
  // three read from the container opened above, which stays open throughout.
  const std::function<bool()> questions[] = {
      [&] { return ProbeDocument(path_).result >= 0; },
      [&] { return ReadLastSaveVersion(path_).has_value(); },
      [&] { return ReadDocumentProperties(path_).identifier.has_value(); },
      [&] { return OpenAndReadHeaderFields(path_, record).has_value(); },
      [&] { return ReadContainerStream(stream, open).has_value(); },
      [&] { return !ReadContainerStreamPrefix(stream, 20, open).empty(); },
      [&] { return ReadFileBytes(0, 64, open).has_value(); },
  };
  for (const auto& question : questions) {
    long allocation = 0;
    for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
      allocationsLeft = allocation;
      const bool isAnswered = question();
      allocationsLeft = -1;
      // An inner step that has failed must not pass for a stream that is missing.
      ASSERT_NE(isAnswered, hasFailed)
          << "question " << &question - questions << ", allocation " << allocation;
    }
    EXPECT_GT(allocation, 1);
  }
}

// The using-declaration makes KeepPropertyStream public here, so that the test can hand over a
// stream without a file.
struct LinkingDocument : DocumentContents {
  using DocumentContents::KeepPropertyStream;
};

// An open document keeps what it could not read, and answers when there is memory again.
TEST_P(OutOfMemory, WhileLinksAreAsked) {
  LinkingDocument document;
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    // Handing over the stream again makes the next question start afresh. The stream itself is
    // built before the shortage begins.
    document.KeepPropertyStream(DocumentPropertyStream({{.name = "Own"}, {.name = "Other", .id = 7}}));
    allocationsLeft = allocation;
    try {
      document.GetDocProp();
    } catch (const std::bad_alloc&) {
    }
    allocationsLeft = -1;
    // Asks for the second link by its number 7, not its position. It is found only if the whole
    // list was read this time.
    ASSERT_STREQ(CKvDocProp::GetLinkName(document.GetDocProp(), 7), "Other") << "allocation " << allocation;
  }
  EXPECT_GT(allocation, 2);
}

TEST_P(OutOfMemory, WhileAFolderIsListed) {
  std::set<std::string> files;
  // Both names are too long for a string's inner buffer, so that each needs an allocation and the
  // list can break off between them.
  for (const char* name : {"A name too long to be kept without allocating", "A second one that is as long"}) {
    WriteWholeFile(folder_.File(name), "");
    files.insert(name);
  }
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    std::vector<std::string> names;
    allocationsLeft = allocation;
    try {
      // When this throws, names stays empty, which is what the comparison below expects after a
      // failure.
      names = platform::ListFolder(folder_.Path());
    } catch (const std::bad_alloc&) {
    }
    allocationsLeft = -1;
    // A part of the list would make files seem to be missing.
    ASSERT_EQ(std::set<std::string>(names.begin(), names.end()), hasFailed ? std::set<std::string>() : files)
        << "allocation " << allocation;
  }
  EXPECT_GT(allocation, 2);
}

// Bool gives false and then true, so each test runs once with memory that returns and once with
// memory that stays away.
INSTANTIATE_TEST_SUITE_P(, OutOfMemory, ::testing::Bool(),
                         [](const auto& test) { return test.param ? "ForGood" : "Once"; });

}  // namespace
}  // namespace norvlumo::testing
