#include "norvlumo/part/feature_record.h"

#include "norvlumo/format/texts.h"
#include "norvlumo/part/part_document.h"

CCatV5Part::operator norvlumo::FeatureStream() {
  return {.stream = specStreams.main,
          .release = release,
          .typeIds = partSpecTypeIds,
          .identifiers = objectIdentifiers,
          .sequenceNumbers = sequenceNumbers,
          .identity = {.streamKind = 1, .timeStamp = 0, .code = 0x8E020000, .prefix = "F04075B50000052C"},
          .rootName = "CATPart1"};
}

namespace norvlumo {

std::string TakeDisplayName(CCatV5Part& part, const char* name, std::string_view defaultName) {
  if (HasText(name)) return part.aliases.Take(name);
  part.aliases.Add(defaultName);
  return std::string(defaultName);
}

void NameMaterialContainer(SpecObjectRecord& object) {
  object.referenceKind = SpecObjectRecord::kHasReferencedName;
  object.referencedName = "MaterialDataCont";
  object.osmxKind |= 8;  // a name follows, from V5R19
}

void AddMaterialLiteralLink(SpecObjectRecord& object, const KvWMaterialGeneric& material, Release release) {
  // The end of the attributes moves on to the new last one.
  std::string& last = object.attributes.back().value;
  last.resize(last.size() - 2);
  const bool hasOlderCode = release < kR17 && dynamic_cast<const KvWMaterialAsLink*>(&material) == nullptr;
  object.AddAttribute("MaterialLiteral", hasOlderCode ? "800D390000E8C017" : "809F2B0100E8C017", "FEFEFE");
  NameMaterialContainer(object);
}

}  // namespace norvlumo
