// New parts for tests.
#pragma once

#include <memory>
#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/part/part_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

// Makes initialized parts of a given release. Parts from one maker share the path a.CATPart, so a
// test that needs two files side by side needs two makers.
class PartMaker {
public:
  template <typename Document = CCatV5Part>
  std::unique_ptr<Document> Part(Release release, const KvWBodyProp& mainBody) {
    KvWPartOpt options;
    options.release = KvWV5Rx(IndexOf(release));
    // The options hold a pointer, so they get a copy on the heap and never point at the caller's
    // object.
    options.bodyProperties = new KvWBodyProp(mainBody);
    auto part = std::make_unique<Document>(scratch_.File("a.CATPart"), "");
    part->InitializePart(options, false);
    return part;
  }
  template <typename Document = CCatV5Part>
  std::unique_ptr<Document> Part(Release release, BodyKind mainBody = BodyKind::kPartBody) {
    // Apart from the body type, the properties keep their defaults.
    KvWBodyProp properties;
    properties.bodyType = static_cast<int>(mainBody);
    return Part<Document>(release, properties);
  }

private:
  ScratchDirectory scratch_;
};

// An object of the part's main spec stream.
inline SpecEntry& Feature(CCatV5Part& part, int number) {
  // The number must exist in the stream, since the result of the search is dereferenced at once.
  return *part.specStreams.main.Find(static_cast<std::uint32_t>(number));
}

// Where its links lead, in their order: "_FtrList 16 17;ResultOUT 17;".
inline std::string Links(const SpecEntry& entry) {
  std::string text;
  for (const SpecLinkRecord& link : entry.data.links) {
    text += link.name;
    // The space comes before each number, so a link without objects yields just its name and the
    // semicolon.
    link.ForEach([&](int object) { text += " " + std::to_string(object); });
    text += ";";
  }
  return text;
}

}  // namespace norvlumo::testing
