// Added properties and parameters. Each list is one object, which its literals follow.
#include <map>
#include <utility>

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/records/parameter_literal.h"

using namespace norvlumo;

// Writes the added properties and the parameters of a product and ties the literals to its root.
// WriteParameterSet writes the list object, then its literals, and returns the list's number.
// SetRootLiteralLinks takes that number and the material literal's, drops those that are 0, and
// links the rest from the root's data.
void CProductSPEC::WriteBomManager(const KvWFileProperties& properties, int owner, std::string_view name) {
  structure_.WriteBom({.manager = product_kinds::kBomManager, .laterLiteralClass = 4}, properties, owner,
                      name);
}

int CProductSPEC::WriteParameterSet() {
  Record set(structure_, product_kinds::kParameterSet, "ParameterSet",
             structure_.NumberOf({kRootProduct, "_AttrForLiterals", "ParameterSet"}));
  std::vector<int> numbers;
  for (const KvWParameter& parameter : product_.parameters) {
    // The set is written before its literals, so their numbers are settled here. The loop below
    // must skip the same parameters to stay in step with them.
    if (HasParameterType(parameter.type, release_))
      numbers.push_back(structure_.NumberOf({set.number, "Components", HostText(parameter.name)}));
  }
  set.entry.object.instanceNumber = 1;
  set.Attributes({{"Components", {6, kList | kPrivate | kComponent}}});
  set.entry.data.Link("Components", numbers);
  set.Append({.father = kRootProduct});

  std::map<std::string, int> instances;
  auto number = numbers.begin();
  for (const KvWParameter& parameter : product_.parameters) {
    if (!HasParameterType(parameter.type, release_)) continue;
    std::string name(MagnitudeOfCode(parameter.type).name);
    if (parameter.type >= kFirstGeneralMagnitude) name.insert(0, "nls://LiteralsNLS/");
    Record literal = Record::Literal(structure_, parameter.type, name, kNumbered, *number++);
    literal.entry.object.objectClass = 1;
    // Counted for each name: two parameters of one type and then one of another get 1, 2 and 1.
    literal.entry.object.instanceNumber = ++instances[name];
    SetParameter(literal.entry.object, parameter, release_);
    literal.Append({.father = set.number});
    if (release_ >= kR18) {
      // It names the root, too.
      SpecDataRecord& data = structure_.stream.At(literal.number).data;
      // This changes the record in the stream, so it has to come after Append.
      data.size += 64;
      data.firstHex += EncodeInteger(kRootProduct);
    }
  }
  return set.number;
}

void CProductSPEC::SetRootLiteralLinks(int materialLiteral, int parameterSet) {
  std::vector<int> literals{parameterSet, materialLiteral};
  std::erase(literals, 0);
  if (literals.empty()) return;
  // It follows the bag and the geometry.
  structure_.DataOf(kRootProduct)
      .LinkAt(geometryTargets_.empty() ? 1 : 2, "_AttrForLiterals", std::move(literals));
  // The material literal is linked twice, in the list and by a link of its own.
  if (materialLiteral != 0) structure_.Link(kRootProduct, "MaterialLiteral", materialLiteral);
}
