#include "norvlumo/part/feature_record.h"

#include "norvlumo/format/texts.h"
#include "norvlumo/part/part_document.h"

namespace norvlumo {

std::string TakeDisplayName(CCatV5Part& part, const char* name, std::string_view defaultName) {
  if (HasText(name)) return part.aliases.Take(name);
  part.aliases.Add(defaultName);
  return std::string(defaultName);
}

void AddMaterialLiteralLink(SpecObjectRecord& object) {
  object.AddAttribute("MaterialLiteral", kMaterialLiteral);
  object.referencedName = "MaterialDataCont";
}

}  // namespace norvlumo
