// A host on Windows as most are: it includes <windows.h>, and has no manifest that makes its texts UTF-8. Its
// user's name is in no code page. Into each folder given, such as a share, it writes an assembly and reads it
// back. Where Windows refuses a document, no file may be lost nor left behind.
//
//   windows_host FOLDER...
#include <windows.h>

#include <clocale>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"

namespace {

void Check(bool isRight, const std::string& what) {
  if (!isRight) throw std::runtime_error(what);
}

// The first definition of these names that a host sees is the system's.
void CallNamesakes() {
  LOGBRUSH brush{};
  Check(GetObject(GetStockObject(WHITE_BRUSH), sizeof brush, &brush) != 0, "the system's GetObject");
  Check(CKvSpecBlock::GetObject(nullptr, 0) == nullptr && CKvSpecVal::GetObject(nullptr, 0) == nullptr,
        "the library's GetObject");
}

// Temporary files and the log of the session go to the folder.
void ChooseFolder(const std::wstring& folder) {
  CreateDirectoryW(folder.c_str(), nullptr);
  SetEnvironmentVariableW(L"TMP", folder.c_str());
  SetEnvironmentVariableW(L"TRB_NORVLUMO_LOGFILE", L"TRUE");
  SetEnvironmentVariableW(L"TRB_NORVLUMO_LOGFILE_PATH", folder.c_str());
}

// Numbers in it have a point, whatever the locale.
void ReadLog(const std::wstring& folder) {
  std::ifstream log(std::filesystem::path(folder) / "TRB_NORVLUMO_LOGFILE.log");
  const std::string text(std::istreambuf_iterator<char>(log), {});
  Check(text.find(" 1.00000000 ") != std::string::npos, "the log");
}

int Create(const std::string& path, bool isProduct = false) {
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  KvWBodyProp partBody;
  if (isProduct) {
    module.InitializeCATProduct(KvWV5Rx(11));
  } else {
    module.InitializeCATPart(&partBody, KvWV5Rx(11), false);
  }
  return module.CreateV5File(path.c_str(), false);
}

void Write(const std::string& path, const std::vector<std::string>& components = {}) {
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  const int document = Create(path, !components.empty());
  Check(document > 0, "creating " + path);
  if (components.empty()) Check(CKvWPoint3D().CreateEntity({1, 2, 3}, "Corner") > 0, "making a point");
  for (const std::string& component : components)
    Check(module.AddExistingComponent(component.c_str(), nullptr, 0) > 0, "adding " + component);
  Check(module.CloseV5File(document) >= 0, "closing " + path);
}

// Each part has the shape in its own file.
void ReadPair(const CKvProduct& pair, const std::vector<std::string>& parts) {
  Check(pair.GetChildCount() == static_cast<int>(parts.size()), "the parts of the inner product");
  for (int i = 0; i < pair.GetChildCount(); ++i) {
    std::int32_t kind = 0, access = -1;
    const char* shape = pair.GetChild(i)->GetActiveRepresentation(kind, access);
    Check(access == 0 && std::string(shape).ends_with(parts[i]), "the shape of " + parts[i]);
  }
}

void RefuseDevices() {
  constexpr int kBadPath = -5002;
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  Check(module.CreateV5File("NUL.CATPart", false) == kBadPath, "refusing a device");
}

// Windows may neither replace nor cut a file that a program has in its memory.
void KeepAMappedFile(const std::string& path) {
  const std::string earlier(1 << 20, 'x');
  std::ofstream(path, std::ios::binary) << earlier;
  const HANDLE file =
      CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr);
  const HANDLE mapping = CreateFileMappingA(file, nullptr, PAGE_READONLY, 0, 0, nullptr);
  const void* const view = MapViewOfFile(mapping, FILE_MAP_READ, 0, 0, 0);
  CloseHandle(file);
  Check(view != nullptr, "mapping " + path);
  const bool isReplaced = CCatiaV5Session::GetSessionObject()->CloseV5File(Create(path)) >= 0;
  UnmapViewOfFile(view);
  CloseHandle(mapping);
  std::ifstream kept(path, std::ios::binary);
  const std::string content(std::istreambuf_iterator<char>(kept), {});
  Check(isReplaced ? WholeDocument(path).IsWhole() : content == earlier, "keeping " + path);
}

// The host has as many files open as it may, but for one.
void LeaveNothingWhereFilesRunOut(const std::string& path, const std::filesystem::path& temporaryFolder) {
  const auto countFiles = [&] {
    return std::distance(std::filesystem::directory_iterator(temporaryFolder), {});
  };
  const auto count = countFiles();
  std::vector<std::FILE*> files;
  while (std::FILE* file = std::fopen("NUL", "rb")) files.push_back(file);
  std::fclose(files.back());
  files.pop_back();
  const int document = Create(path);
  for (std::FILE* file : files) std::fclose(file);
  Check(document < 0 && countFiles() == count, "leaving nothing of " + path);
}

void WriteAndReadAssembly(const std::string& folder) {
  const std::vector<std::string> parts = {"Bolt.CATPart", "Nut.CATPart"};
  for (const std::string& part : parts) Write(folder + part);
  Write(folder + "Pair.CATProduct", {folder + parts[0], folder + parts[1]});
  Write(folder + "Pairs.CATProduct", {folder + "Pair.CATProduct"});
  const auto pairs = OpenProductFile((folder + "Pairs.CATProduct").c_str());
  Check(pairs && pairs->GetChildCount() == 1, "the product in " + folder);
  ReadPair(*pairs->GetChild(0), parts);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    CallNamesakes();
    const std::wstring folder = L"Иван";
    ChooseFolder(folder);
    Check(std::setlocale(LC_ALL, "German") != nullptr, "choosing a locale");
    CCatiaV5Session::InitializeV5Session();
    RefuseDevices();
    for (int i = 1; i < count; ++i) {
      const std::string target = arguments[i];
      WriteAndReadAssembly(target);
      KeepAMappedFile(target + "Mapped.CATPart");
      LeaveNothingWhereFilesRunOut(target + "Refused.CATPart", folder);
    }
    CCatiaV5Session::TerminateV5Session();
    ReadLog(folder);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s failed\n", error.what());
    return 1;
  }
}

#if defined(GetObject) || defined(GetMessage)
#error "A macro of the system hides a member of the library."
#endif
