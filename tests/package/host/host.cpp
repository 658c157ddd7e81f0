#include <norvlumo/norvlumo.h>

#include <cstdio>

int main() {
  CCatiaV5Session::InitializeV5Session();
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();

  const unsigned short text[] = {0xE9, 0};
  unsigned char* utf8 = nullptr;
  const bool converted = module->ConvertUnicodeToUTF8String(text, utf8) == 2 && utf8[0] == 0xC3;
  module->KvWMemoryFree(reinterpret_cast<void**>(&utf8));

  CCatiaV5Session::TerminateV5Session();
  std::printf("NORVLUMO %s\n", CKvGetNORVLUMOVersion());
  return converted ? 0 : 1;
}
