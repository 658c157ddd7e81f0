// Writes a part into the folder that it is given.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <string>

int main(int argc, char** argv) {
  const std::string path = std::string(argc > 1 ? argv[1] : ".") + "/host.CATPart";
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
  return created == 0 && closed == 1 ? 0 : 1;
}
