// Writes a part into the folder that it is given, and reads it back.
#define slots  // as headers of Qt do, which hosts may include first
#include <norvlumo/norvlumo.h>
#include <norvlumo/reader.h>

#include <cstdio>
#include <fstream>
#include <iterator>
#include <sstream>
#include <string>

// A name that hosts may have themselves.
namespace codes {
// The library's codes are reached by their full name, so its headers must leave the global name
// codes free for the host.
constexpr int kNoBody = norvlumo::codes::kNoSuchBody;
}

// Whether an entry of the host's own, with a material of its own, reaches the journal of a document.
bool WritesIntoAJournal(const std::string& folder) {
  CCatiaV5Session::InitializeV5Session();
  // Starts at -1, so that the 0 expected at the end can come only from the call.
  int opened = -1;
  const std::string path = folder + "/journalled.CATPart";
  CCatiaV5Session::GetSessionObject()->CreateV5File(path.c_str(), nullptr, opened, false);
  KvWMaterial steel;
  // The journal names the kind of analysis by the type of this object, which is how the search
  // below finds "Fiber".
  steel.analysis = new KvWFiberMaterial;
  CLogFile::ComponentMatlProperties(7, &steel, 0, CCatiaV5Session::GetSessionObject());
  // Ends the session before the journal is read, so that the file is complete by then.
  CCatiaV5Session::TerminateV5Session();

  std::ifstream file(folder + "/journalled.xml");
  const std::string journal(std::istreambuf_iterator<char>(file), {});
  return opened == 0 && journal.find("<Analysis Type = \"Fiber\">") != std::string::npos;
}

// Through each of the reader's doors: the whole document, the manager and the plain functions.
bool ReadsBack(const std::string& path) {
  const WholeDocument document(path);
  // Feature 3 of the part container has to be the plane named xy-plane.
  const CKvSpecObject* plane = CKvSpecBlock::FindFeature(document.FindBlock("CATPrtCont"), 3);
  const bool hasPlane = plane != nullptr && CKvSpecObject::GetName(plane) == std::string("xy-plane");
  const bool hasNumber = CKvPartProductInfo(document.FindBlock("CATProdCont")).GetPartNumber().has_value();

  CKvManager* manager = nullptr;
  // kind starts at -1 because 0 is the expected answer and must not be there beforehand.
  std::int32_t release = 0, servicePack = 0, extensionStatus = 0, kind = -1;
  GetReaderManager(manager);
  manager->GetDocumentInfo(path.c_str(), release, servicePack, extensionStatus, kind);
  ReleaseReaderManager();

  bool isCaught = false;
  try {
    // Four bytes are too few for a stream, so Parse must throw. The handler also shows that a host
    // can catch the library's exception by its type.
    const std::uint8_t cut[] = {'S', 'P', 'E', 'C'};
    CKvSpecBlock block(document.GetRecord(), nullptr, false);
    block.AttachStream(cut, CKvSpecStream::kPart);
    block.Parse();
  } catch (const CKvException&) {
    isCaught = true;
  }
  // main writes this part with KvWV5Rx(9), which the reader reports as release 19.
  return document.IsWhole() && hasPlane && hasNumber && kind == 0 && release == 19 && isCaught &&
         GetLastSaveVersionFile(path.c_str()).has_value();
}

// Counts the point groups that a traversal meets. It does so while being asked for a visitor and
// supplies none, so nothing else happens for an entity.
struct CountingFactory : CKvVisitorFactory {
  std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) override {
    points += type == norvlumo::entity_type::kPointGroup;
    return nullptr;
  }
  int points = 0;
};

// A point with a name, a colour and a parameter, selected and published, and a view.
bool WritesAPoint(const std::string& path) {
  CCatiaV5Session::InitializeV5Session();
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  KvWBodyProp mainBody;
  mainBody.bodyType = 2;
  // The main body and the release are set before the document is created, as they apply to the
  // file that CreateV5File starts.
  module.InitializeCATPart(&mainBody, KvWV5Rx(12), false);
  const int document = module.CreateV5File(path.c_str(), false);
  KvWBodyProp set;
  set.bodyType = 0;
  KvWParameter weight;
  weight.type = 1;
  weight.currentValue = 1;
  weight.values.valueCount = 1;
  weight.values.realValues = new double[]{12.5};
  weight.name = norvlumo::CopyText("Weight");
  KvWPartNamedView view;
  view.name = norvlumo::CopyText("Front");
  // Sight along x and zenith along z are perpendicular, as a named view demands.
  view.camera = {300.0, 0.01, KvW_PARALLEL, {-500, 0, 0}, {1, 0, 0}, {0, 0, 1}};
  CKvWPoint3D point;
  // The chain stops at the first refusal, and its order matters: the new set becomes the current
  // body before the point is created, and the point must exist before it gets a colour, parameter,
  // publication or selection set.
  const bool isFilled = module.SetCurrentBody(module.CreateCurrentBody(&set, 0)) >= 0 &&
                        point.CreateEntity({1, 2, 3}, "Corner") >= 0 && point.SetColor({255, 0, 0}) >= 0 &&
                        point.SetParameter(weight) >= 0 && point.SetPublication("The corner") >= 0 &&
                        point.AddToSelectionSet(module.CreateSelectionSet("Marks")) >= 0 &&
                        module.CreateNamedView(&view) >= 0;
  // No body has the number 99, so the call must be refused with the code for a missing body.
  const bool isRefused = module.SetCurrentBody(99) == codes::kNoBody;
  // Closing is not part of the chain above, so the document and the session are ended even when
  // filling it failed.
  const bool isClosed = module.CloseV5File(document) >= 0;
  CCatiaV5Session::TerminateV5Session();
  return isFilled && isRefused && isClosed;
}

// Looks up what WritesAPoint has stored, each item through its own part of the reader. Missing
// items leave their strings empty, so the comparison at the end fails without a separate check for
// each.
bool ReadsThePart(CKvPart& part) {
  // The geometrical set was added after the main body and is therefore the last node, with the
  // point as its first child.
  const auto set = part.GetNode(part.GetNodeCount() - 1);
  const auto corner = set ? set->GetChild(0) : nullptr;
  const auto* group = corner ? dynamic_cast<const CKvGroup*>(corner->GetResultEntity()) : nullptr;
  // group is null whenever the set, the child or its entity is missing. It is tested first, so
  // corner is not used unless it exists.
  if (group == nullptr || corner->GetName() != "Corner" || corner->IsShown() != 1) return false;
  KvRgb color;
  part.GetFeatureColor(corner->GetFeatureId(), color);
  CountingFactory factory;
  part.SetVisitorFactory(&factory);
  // The factory has to be set before the traversal, which is what makes it count; exactly one
  // point group is expected.
  part.Traverse();

  std::string weight, view, selection, publication;
  std::unique_ptr<CKvObjectCollection> parameters;
  group->GetFeatureList(parameters);
  if (CKvObject* item = nullptr; parameters && parameters->GetItem(0, item)) {
    // Casts to a reference, so an item of another type would throw std::bad_cast instead of giving
    // null.
    dynamic_cast<CKvUserParameter&>(*item).GetAliasName(weight);
  }
  if (const CKvNamedView* first = part.GetNamedView(0)) first->GetName(view);
  std::unique_ptr<CKvSelectionSetFactory> sets;
  std::unique_ptr<CKvSelectionSet> marks;
  if (part.GetSelectionSetFactory(sets) && sets->GetSelectionSet(0, marks) == CKV_DONE)
    marks->GetName(selection);
  std::unique_ptr<CKvPublicationManager> publications;
  std::unique_ptr<CKvPublication> first;
  if (part.GetPublicationManager(publications) && publications->GetPublication(0, first) == CKV_DONE)
    first->GetName(publication);

  std::unique_ptr<CKvMaterialFeature> material;
  std::unique_ptr<CKvMassProperty> measure;
  // What was not written has to be reported as absent, and each query says so in its own way: an
  // empty list, a null pointer, -1, or a result other than CKV_DONE.
  const bool lacksTheRest = part.GetAxes().empty() && !part.GetDesignTable(0) &&
                            part.GetMaterial(material) == -1 && part.GetMassProperty(0, measure) != CKV_DONE;
  return color == KvRgb{255, 0, 0} && factory.points == 1 && weight == "Weight" && view == "Front" &&
         selection == "Marks" && publication == "The corner" && lacksTheRest;
}

bool OpensAsAPart(const std::string& path) {
  // The defaults apply to documents opened later, so they are set first. Without them the
  // selection set that ReadsThePart expects might not be loaded.
  EnableDefaultLoadFeatures();
  SetDefaultLoadMaterials(1);
  SetDefaultLoadSelectionSets(1);
  CKvPart* part = OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe);
  const bool isRead = part != nullptr && ReadsThePart(*part);
  // The release takes the address of a pointer to the base class, which part itself cannot
  // provide. The part has been read by then and is not used again.
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return isRead;
}

// Calls free functions and operators, which a library has to export one by one, unlike the members
// of an exported class. A missing export would already stop the host from linking.
bool LinksWhatStandsBesideClasses() {
  std::stringstream stream;
  CUtString text;
  // Covers the sums with a plain string on the left, a plain string on the right and two library
  // strings.
  stream << "a" + (CUtString("b") + "c") + CUtString("d");
  stream >> text;
  KvWMaterial nameless, kept;
  // Copying a material without a name gives the copy the name "New Material".
  CopyMaterialGeneric(&nameless, &kept);
  const V5ContainerStruct nothing;
  std::unique_ptr<CKvStdBlock> standard;
  // The container is empty, so its readers must report failure, and no standard has been loaded
  // either.
  return text == "abcd" && GetAccessModeName(8) == std::string("PRIVATE") &&
         GetDirectionName(1) == std::string("SP_IN") && kept.name == std::string("New Material") &&
         !ReadContainerIdentifier({}, nothing) && !ReadDataBlocks(nothing, true) &&
         !GetLoadedStdBlock(standard);
}

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const std::string path = folder + "/host.CATPart";
  // The options hold a pointer into path, so path must stay alive and unchanged until the part has
  // been created.
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(9);
  options.bodyProperties = new KvWBodyProp;

  CCatiaV5Session::InitializeV5Session();
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  CKvWCATPart* part = nullptr;
  // Success is 0 when creating but 1 when closing, as the condition at the end expects.
  const int created = module->CreateV5CATPart(&options, part);
  const int closed = module->CloseV5CATPart(part);
  CCatiaV5Session::TerminateV5Session();

  std::printf("NORVLUMO %s: created %d, closed %d\n", CKvGetNORVLUMOVersion(), created, closed);
  const std::string point = folder + "/point.CATPart";
  // The point's document has to be written before it can be opened; if writing fails, opening is
  // skipped.
  const bool hasPoint = WritesAPoint(point) && OpensAsAPart(point);
  // ReadsBack uses the part created above, whose session has ended by now. The first check that
  // fails skips the rest and makes the exit code 1.
  return created == 0 && closed == 1 && hasPoint && LinksWhatStandsBesideClasses() && ReadsBack(path) &&
                 WritesIntoAJournal(folder)
             ? 0
             : 1;
}
