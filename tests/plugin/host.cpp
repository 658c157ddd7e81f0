// Its manager of plugins is older than what they load, and ends their work after main.
//
//   late_host PLUGIN FOLDER [forget]
#include <dlfcn.h>

#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <thread>

// Of the same name as a function of the library.
[[gnu::visibility("default")]] const char* GetSearchPath(std::int32_t) { std::abort(); }

namespace {

struct Manager {
  ~Manager() {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // the plugin's thread still reads
    if (end != nullptr && !end()) std::_Exit(1);
  }
  bool (*end)() = nullptr;
} manager;

}  // namespace

int main(int argc, char** argv) {
  void* const plugin = argc > 2 ? dlopen(argv[1], RTLD_NOW | RTLD_LOCAL) : nullptr;
  if (plugin == nullptr) return 2;
  const auto begin = reinterpret_cast<bool (*)(const char*)>(dlsym(plugin, "Begin"));
  if (!begin(argv[2])) return 3;
  if (argc == 3) {
    reinterpret_cast<void (*)()>(dlsym(plugin, "GoOnReading"))();
    manager.end = reinterpret_cast<bool (*)()>(dlsym(plugin, "End"));
  }
  return 0;
}
