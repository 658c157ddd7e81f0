// Writes a part into the folder that it is given, and reads it back.
#include <norvlumo/norvlumo.h>
#include <norvlumo/reader.h>

#include <cstdio>
#include <fstream>
#include <iterator>
#include <string>

// Whether an entry of the host's own, with a material of its own, reaches the journal of a document.
bool WritesIntoAJournal(const std::string& folder) {
  CCatiaV5Session::InitializeV5Session();
  int opened = -1;
  const std::string path = folder + "/journalled.CATPart";
  CCatiaV5Session::GetSessionObject()->CreateV5File(path.c_str(), nullptr, opened, false);
  KvWMaterial steel;
  steel.analysis = new KvWFiberMaterial;
  CLogFile::ComponentMatlProperties(7, &steel, 0, CCatiaV5Session::GetSessionObject());
  CCatiaV5Session::TerminateV5Session();

  std::ifstream file(folder + "/journalled.xml");
  const std::string journal(std::istreambuf_iterator<char>(file), {});
  return opened == 0 && journal.find("<Analysis Type = \"Fiber\">") != std::string::npos;
}

// Through each of the reader's doors: the whole document, the manager and the plain functions.
bool ReadsBack(const std::string& path) {
  const WholeDocument document(path);
  const CKvSpecObject* plane = CKvSpecBlock::FindFeature(document.FindBlock("CATPrtCont"), 3);
  const bool hasPlane = plane != nullptr && CKvSpecObject::GetName(plane) == std::string("xy-plane");
  const bool hasNumber = CKvPartProductInfo(document.FindBlock("CATProdCont")).GetPartNumber().has_value();

  CKvManager* manager = nullptr;
  std::int32_t release = 0, servicePack = 0, extensionStatus = 0, kind = -1;
  GetReaderManager(manager);
  manager->GetDocumentInfo(path.c_str(), release, servicePack, extensionStatus, kind);
  ReleaseReaderManager();

  bool isCaught = false;
  try {
    const std::uint8_t cut[] = {'S', 'P', 'E', 'C'};
    CKvSpecBlock block(document.GetRecord(), nullptr, false);
    block.AttachStream(cut, CKvSpecStream::kPart);
    block.Parse();
  } catch (const CKvException&) {
    isCaught = true;
  }
  return document.IsWhole() && hasPlane && hasNumber && kind == 0 && release == 19 && isCaught &&
         GetLastSaveVersionFile(path.c_str()).has_value();
}

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const std::string path = folder + "/host.CATPart";
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(9);
  options.bodyProperties = new KvWBodyProp;

  CCatiaV5Session::InitializeV5Session();
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  CKvWCATPart* part = nullptr;
  const int created = module->CreateV5CATPart(&options, part);
  const int closed = module->CloseV5CATPart(part);
  CCatiaV5Session::TerminateV5Session();

  std::printf("NORVLUMO %s: created %d, closed %d\n", CKvGetNORVLUMOVersion(), created, closed);
  return created == 0 && closed == 1 && ReadsBack(path) && WritesIntoAJournal(folder) ? 0 : 1;
}
