// Its core library ends the session, when the loader has ended the library that writes.
//
//   core_host [FOLDER]   leaves a part with a journal and a product open there
#include <string>

#include "norvlumo/norvlumo.h"
#include "tests/support/scratch_directory.h"

void RegisterService(bool (*end)());

namespace {

std::string& journal = *new std::string;  // it outlives the static objects
int part = 0;

bool EndWithNothingOpen() { return CCatiaV5Session::TerminateV5Session() == 0; }

bool EndWithOpenDocuments() {
  return norvlumo::testing::ReadWholeFile(journal).ends_with("</part.CATPart>") &&
         CCatiaV5Session::GetSessionObject()->CloseV5File(part) == norvlumo::codes::kMainStepFailed &&
         CCatiaV5Session::TerminateV5Session() == norvlumo::codes::kMainStepFailed;
}

}  // namespace

int main(int argc, char** argv) {
  CCatiaV5Session::InitializeV5Session();
  RegisterService(EndWithNothingOpen);
  if (argc < 2) return 0;

  const std::string folder = std::string(argv[1]) + "/";
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  KvWBodyProp body;
  module.InitializeCATPart(&body, KvWV5Rx(12), false);
  journal = folder + "part.xml";
  int journalResult = -1;
  part = module.CreateV5File((folder + "part.CATPart").c_str(), nullptr, journalResult, false);
  module.InitializeCATProduct(KvWV5Rx(12));
  const int product = module.CreateV5File((folder + "product.CATProduct").c_str(), false);
  RegisterService(EndWithOpenDocuments);
  return part < 0 || journalResult < 0 || product < 0;
}
