// Parts that are written anew while a product is open that has them.
#include <algorithm>
#include <filesystem>

#include "tests/memory/product/product_host.h"

namespace norvlumo::memory {

// Picks one of files_ and leaves at once when it is not a .CATPart or already stands in parts_, so
// a product has each path open at most once. The part then stays open until CloseParts.
void ProductHost::BeginPart(int /*id*/, Choices& choices) {
  const std::string& path = choices.Of(files_).path;
  if (!path.ends_with(".CATPart") || std::ranges::count(parts_, path, &OpenPart::path) > 0) return;
  OpenPart& part = parts_.emplace_back(OpenPart{path, !choices.Once(3)});
  const int release = choices.Number(10, release_);
  const std::string what = Text(std::filesystem::path(path).filename().string(), " anew, as a part of V5R",
                                release, part.keepsIdentifier ? "" : " that is another document");
  if (interface_ != nullptr) {
    KvWPartOpt options;
    options.filePath = path.c_str();
    // The enumeration starts at V5R10: release 14 becomes 4. The constructor reckons likewise.
    options.release = static_cast<KvWV5Rx>(release - 10);
    options.existingDocument = part.keepsIdentifier;
    story_.Call(what, Host::Module().CreateV5CATPart(&options, part.interface));
  } else {
    KvWBodyProp body;
    Host::Module().InitializeCATPart(&body, static_cast<KvWV5Rx>(release - 10), false);
    part.document = story_.Call(what, Host::Module().CreateV5File(path.c_str(), part.keepsIdentifier));
    story_.Call("a point in it", CKvWPoint3D().CreateEntity({1, 2, 3}, nullptr));
  }
}

void ProductHost::CloseParts(bool isProductOpen) {
  for (OpenPart& part : parts_) {
    story_.Call("close " + std::filesystem::path(part.path).filename().string(),
                part.interface != nullptr ? Host::Module().CloseV5CATPart(part.interface)
                                          : Host::Module().CloseV5File(part.document));
    // A part with its old identifier is still the document that the products know, so nothing gets
    // lost.
    if (part.keepsIdentifier) continue;
    lostFiles_.push_back(part.path);
    for (Component& component : components_) {
      // A component is lost when the product was closed before this part was. The |= keeps an
      // earlier loss. What stands below the component is told in both cases, whichever was closed
      // first.
      component.isLost |= !isProductOpen && component.file == part.path;
      memory::Lose(part.path, component.children);
    }
  }
}

}  // namespace norvlumo::memory
