#include "norvlumo/reader/product/assembly/representations.h"

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/product/assembly/part_structure.h"

namespace norvlumo::assembly {
namespace {

Representations ReadShapes(const Object* bag, CKvDocProp* links, const char* ownPath, TextPool& texts) {
  Representations shapes;
  const std::int32_t defaultId = RawIdOf(bag, "_DftRep");
  for (const Object* shape : ListedOnce(bag, "_Reps")) {
    const CKvSpecVal* value = Object::FindValue(shape, "_Shapes");
    if (value == nullptr) continue;
    const std::int32_t link = CKvSpecVal::GetInt(value, 0);
    bool found = false;
    bool match = false;
    const char* path = CKvDocProp::ResolveLinkPath(links, link, found, match);
    if (defaultId < 1 ? shapes.list.empty() : Object::GetSignedId(shape) == defaultId) {
      shapes.defaultIndex = CountOf(shapes.list);
    }
    shapes.list.push_back({texts.KeepPath(path == nullptr || *path == '\0' ? ownPath : path),
                           texts.KeepShown(TextAt(shape, "_Name")),
                           texts.KeepShown(CKvDocProp::GetLinkName(links, link))});
  }
  if (shapes.list.size() == 1) shapes.defaultIndex = 0;
  return shapes;
}

}  // namespace

const char* TextPool::Keep(const char* text) {
  return text == nullptr ? nullptr : texts_.insert(text).first->c_str();
}

const char* TextPool::KeepShown(const char* text) {
  return text != nullptr && foldsLatin1_ ? Keep(FoldUtf8ToLatin1(text).c_str()) : Keep(text);
}

Representations ReadRepresentations(const Object* product, CKvDocProp* links, TextPool& texts) {
  const Object* bag = Referenced(product, "_BagRepsList");
  const bool isUsable =
      Has(bag, "_DftRep") ? RawLinkOf(bag, "_DftRep") != nullptr : Listed(bag, "_Reps").size() == 1;
  return isUsable ? ReadShapes(bag, links, "", texts) : Representations{};
}

std::optional<Representations> ReadLinkedPartRepresentations(const char* path, TextPool& texts,
                                                             FileFinder& finder, ReaderError& error) {
  const PartStructure part(path);
  CKvDocProp* links = part.GetDocProp();
  if (part.GetRecord().error == ReaderError::kPropertyStream)
    KeepFirstError(error, ReaderError::kPropertyStream);
  if (links == nullptr || part.Root() == nullptr) return std::nullopt;
  links->SetFinder(finder);
  return ReadShapes(Referenced(part.Root(), "_BagRepsList"), links, path, texts);
}

}  // namespace norvlumo::assembly
