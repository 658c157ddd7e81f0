// Writes a part into the folder that it is given.
#include <norvlumo/norvlumo.h>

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
  return created == 0 && closed == 1 && WritesIntoAJournal(folder) ? 0 : 1;
}
