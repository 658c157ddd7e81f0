// The core library of a host, whose registry of services outlives the libraries that the host links before
// it.
#include <cstdlib>

namespace {

struct Registry {
  ~Registry() {
    if (endService != nullptr && !endService()) std::_Exit(1);
  }
  bool (*endService)() = nullptr;
} registry;

}  // namespace

[[gnu::visibility("default")]] void RegisterService(bool (*end)()) { registry.endService = end; }
