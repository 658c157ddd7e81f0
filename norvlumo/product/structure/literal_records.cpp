// Added properties and parameters. Each list is one object, which its literals follow.
#include <algorithm>
#include <numeric>

#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/records/parameter_literal.h"

using namespace norvlumo;

namespace {

std::vector<int> ObjectsBehind(int object, std::ptrdiff_t count) {
  std::vector<int> objects(static_cast<std::size_t>(count));
  std::iota(objects.begin(), objects.end(), object + 1);
  return objects;
}

}  // namespace

FeatureRecord CProductSPEC::BeginLiteral(int type, std::string_view name, std::uint8_t classFlags,
                                         std::uint8_t objectClass) {
  const ParamTypeInfo info = GetParamTypeInfo(type, release_);
  const std::string definition = DefineParameterType(info, release_);
  const bool isGeneral = type >= kFirstGeneralMagnitude;
  Record literal = Begin({.kind = ObjectKind::kLiteral,
                          .name = {},
                          .className = isGeneral ? "Magnitude" : info.magnitudeName,
                          .classFlags = classFlags,
                          .objectClass = objectClass,
                          .type = {info.enumerator, 0, {{0, definition}}}},
                         name, product_.streams.LiteralCatalog());
  if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = info.magnitudeName;
  return literal;
}

void CProductSPEC::LinkLiteral(int owner, std::string_view attribute, int literal) {
  SpecAttributeRecord link;
  link.name = attribute;
  link.typeCode = EncodeInteger(literal);
  DataOf(owner).insert(std::ranges::find(DataOf(owner), "_RefProduct", &SpecAttributeRecord::name),
                       std::move(link));
}

void CProductSPEC::WriteBomManager(const KvWFileProperties& properties, int owner, std::string_view name) {
  const auto isKnown = [&](const KvWAddedProperty& property) {
    return HasParameterType(property.valueType, release_);
  };
  Record manager = Begin(product_kinds::kBomManager, std::string(name) + "-BOM-Properties");
  const bool isFirst = manager.entry.object.typeDetail != 0;
  manager.Identify("803DD96341", "803DD96341", isFirst ? "8099288B0E" : "FE");
  if (!isFirst) {
    manager.entry.object.idFlag = 0xF6;
    manager.entry.object.identifier = "2258615400000D344DE3649F00000698";
  }
  manager.Attributes({{"Components", "E0EBE8E01A", "FEFE"}});
  manager.entry.data.attributes.push_back(
      ListOf("Components",
             ObjectsBehind(manager.number, std::ranges::count_if(AddedProperties(properties), isKnown))));
  Append(manager, {.father = owner});

  LinkLiteral(owner, "_BOMRefLiterals", manager.number);

  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (!isKnown(property)) continue;
    Record literal = BeginLiteral(property.valueType, HostText(property.name), 0, 0);
    if (literal.entry.object.typeDetail == 0) literal.entry.object.objectClass = 4;
    SetProperty(literal.entry.object, property, HostText(property.value.textValue), release_);
    Append(literal, {.father = manager.number});
  }
}

int CProductSPEC::WriteParameterSet() {
  const auto isKnown = [&](const KvWParameter& parameter) {
    return HasParameterType(parameter.type, release_);
  };
  FeatureKind kind = product_kinds::kParameterSet;
  kind.classFlags = release_ < 11 ? 4 : 8;
  Record set = Begin(kind, kind.name, product_.streams.LiteralCatalog());
  set.Identify("803DD96341", "803DD96341", "803453D37D");
  set.entry.object.rootMark = 1;
  set.Attributes({{"Components", "80AE170000E8E11A", "FEFE"}});
  set.entry.data.attributes.push_back(
      ListOf("Components", ObjectsBehind(set.number, std::ranges::count_if(product_.parameters, isKnown))));
  Append(set, {.father = kRootObject});

  std::map<std::string_view, std::uint32_t> uses;
  for (const KvWParameter& parameter : product_.parameters) {
    if (!isKnown(parameter)) continue;
    std::string name = parameter.name;
    if (parameter.type >= kFirstGeneralMagnitude)
      name = "nls://LiteralsNLS/" + std::string(GetParamTypeInfo(parameter.type, release_).magnitudeName);
    Record literal = BeginLiteral(parameter.type, name, kind.classFlags, release_ < 9 ? 1 : 0);
    literal.entry.object.rootMark = ++uses[parameter.name];
    SetParameter(literal.entry.object, parameter,
                 parameter.name + ("." + std::to_string(literal.entry.object.rootMark)), release_,
                 stream_.dictionary.names);
    Append(literal, {.father = set.number});
    if (release_ >= 11) {
      // It names the root, too.
      SpecDataRecord& data = stream_.At(literal.number).data;
      data.size += 64;
      data.firstHex += EncodeInteger(kRootObject);
    }
  }
  return set.number;
}

void CProductSPEC::SetRootLiteralLinks(int materialLiteral, int parameterSet) {
  std::vector<int> literals{parameterSet, materialLiteral};
  std::erase(literals, 0);
  if (literals.empty()) return;
  DataOf(kRootObject).insert(DataOf(kRootObject).begin() + 1, ListOf("_AttrForLiterals", literals));
  if (materialLiteral != 0) LinkLiteral(kRootObject, "MaterialLiteral", materialLiteral);
}
