#include "norvlumo/entities/bodies/cell_references.h"

#include <string>
#include <utility>
#include <vector>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/geometry/cell_names.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/algorithms.h"
#include "norvlumo/records/attribute_values.h"

namespace norvlumo {
namespace {

constexpr CatalogObject kFaceType{catalogs::kMechanicalModeler, "FeatureRSUR"};
constexpr CatalogObject kEdgeType{catalogs::kMechanicalModeler, "FeatureREDGE"};
constexpr CatalogObject kBorderEdgeType{catalogs::kMechanicalModeler, "FeatureBORDERREDGE"};
constexpr CatalogObject kIntersectionType{catalogs::kBrepAccess, "BrpIRedge"};
constexpr CatalogObject kBorderType{catalogs::kBrepAccess, "BrpBRedge"};
constexpr CatalogObject kSupportType{catalogs::kBrepAccess, "BrpRsur"};
constexpr CatalogObject kShortLocationType{catalogs::kBrepAccess, "ShortBrpLocation"};

FeatureKind KindOf(const CatalogObject& type, std::uint8_t objectClass, std::uint8_t classFlags = kNumbered) {
  return {.name = type.name,
          .className = type.name,
          .classFlags = classFlags,
          .objectClass = objectClass,
          .type = type};
}

// ---- Locations ----

std::string LocationText(std::uint32_t label) {
  const std::string bytes = LabelBytes(label);
  const std::string count = EncodeInteger(static_cast<int>(bytes.size()));
  std::string text = count;
  for (const char byte : bytes) text += EncodeInteger(byte);
  text += bytes.empty() ? "DD008182" : "DD0081838B" + count;
  for (std::size_t i = 0; i < bytes.size(); ++i) text += "84";
  return text + "98828481" + EncodeInteger(static_cast<int>(bytes.size()) + 1) + "81";
}

void AddEarlyLocation(CCatV5Part& part, std::uint32_t label, int body) {
  constexpr ByRelease<std::string_view> kName{{kR10, ""}, {kR11, kLocationName}};
  SpecEntry entry;
  SpecObjectRecord& object = entry.object;
  object.kind = norvlumo::ObjectKind::kList;
  object.objectNumber = part.specStreams.main.NextObjectNumber();
  object.list = std::make_unique<SpecList>();
  object.name = kName[part.release];
  object.list->secondName = kLocationType;
  object.list->location = LocationText(label);
  object.isDated = false;
  entry.data.firstHex =
      "FE" + EncodeInteger(static_cast<int>(object.objectNumber) - 1) + "8282" + EncodeInteger(body) + "8281";
  part.specStreams.main.Append(std::move(entry));
}

// The name of the cell without the feature, which the list has.
std::string LabelValue(std::uint32_t label) {
  const std::string name = label == 0 ? "2(E)" : "2(E," + std::to_string(label) + ")";
  return EncodeInteger(static_cast<int>(name.size())) + "81" + BytesToHex(name) + "FE";
}

// Of the reference in front of it.
void AddLocation(CCatV5Part& part, std::uint32_t label, int body) {
  if (part.release < kR14) return AddEarlyLocation(part, label, body);
  constexpr ByRelease<std::uint32_t> kLabelChanges{{kR14, 34}, {kR25, 1}};
  constexpr ByRelease<AttributeForm> kSpecList{{kR14, kList | kReference},
                                               {kR18, kList | kReference | kFlag08}};
  FeatureRecord location(part, KindOf(kShortLocationType, 5, kNumbered | kUnused));
  location.entry.object.instanceNumber = 1;
  location.SetLiteralOwner(location.number - 1);
  location.Attributes({{"_Label", {kLabelChanges[part.release], kList | kByte}, LabelValue(label)},
                       {"_SpecList", {1, kSpecList[part.release]}}});
  location.entry.data.Link("_SpecList", std::vector{body});
  location.Append();
}

// ---- References ----

FeatureRecord BeginReference(CCatV5Part& part, const CatalogObject& type, int holder) {
  LinkBrepAccess(part);
  FeatureRecord reference(part, KindOf(type, 1));
  reference.entry.object.instanceNumber = 1;
  reference.SetLiteralOwner(holder);
  reference.Attributes({{"_Algo", {1, kInteger}, IntegerValue(kNamingVersion[part.release])}});
  return reference;
}

// Supports are told by how far after the reference they stand.
void AddSupport(FeatureRecord& reference, std::string_view name, int distance) {
  reference.Attributes({{name, {1, kComponent}}});
  reference.entry.data.Link(name, reference.number + distance);
}

void AddText(FeatureRecord& reference, std::string_view name, std::string_view text) {
  reference.entry.object.AddAttribute(name, {1, kString}, "FE").valueName = text;
}
void AddStrategy(FeatureRecord& reference) { AddText(reference, "_Strategy", "None"); }

void AddSurfaceRef(CCatV5Part& part, int holder, std::uint32_t label, int body) {
  FeatureRecord surface = BeginReference(part, kSupportType, holder);
  AddSupport(surface, "_Support", 1);
  AddStrategy(surface);
  surface.Attributes({{"_Limits", {0, kList | kComponent}}});
  surface.Append();
  AddLocation(part, label, body);
}

constexpr FeatureAttribute kBeginLimits{"_BeginLimits", {0, kList | kComponent}};
constexpr FeatureAttribute kEndLimits{"_EndLimits", {0, kList | kComponent}};

void AddBorderRef(CCatV5Part& part, int holder, std::uint32_t label, int body) {
  FeatureRecord border = BeginReference(part, kBorderType, holder);
  AddSupport(border, "_Support", 1);
  AddStrategy(border);
  border.Attributes({kBeginLimits, kEndLimits, {"_RelativeSens", {0, kInteger}, IntegerValue(1)}});
  border.Append();
  AddLocation(part, label, body);
}

void AddIntersectionRef(CCatV5Part& part, int holder, const std::array<std::uint32_t, 2>& faces, int body) {
  constexpr Release kFirstWithSupports = kR24;
  constexpr int kLeft = 1, kRight = 3;
  FeatureRecord edge = BeginReference(part, kIntersectionType, holder);
  const bool listsSupports = part.release >= kFirstWithSupports;
  if (!listsSupports) {
    AddSupport(edge, "_LeftSupport", kLeft);
    AddSupport(edge, "_RightSupport", kRight);
  }
  AddStrategy(edge);
  edge.Attributes({kBeginLimits, kEndLimits});
  if (listsSupports) {
    edge.Attributes({{"_Supports", {2, kList | kComponent}}});
    edge.entry.data.Link("_Supports", std::vector{edge.number + kLeft, edge.number + kRight});
    AddText(edge, "_ManifoldType", "Edge");
  }
  edge.Append();
  for (const std::uint32_t face : faces) AddSurfaceRef(part, edge.number, face, body);
}

// ---- Features of annotated cells ----

struct AnnotatedCell {
  const CatalogObject& type;
  std::uint8_t objectClass;
  FeatureAttribute brepType;
  int groupSize = 3;
};
constexpr FeatureAttribute kBrepType{"BRepType", {947, kInteger}, "8040224000FE"};
constexpr AnnotatedCell kSolidFace{kFaceType, 1, kBrepType};
constexpr AnnotatedCell kSheetFace{kFaceType, 17, kBrepType};
constexpr AnnotatedCell kInnerEdge{kEdgeType, 1, kBrepType, 6};
constexpr AnnotatedCell kBorderEdge{kBorderEdgeType, 17, {"BRepType", {947, kInteger}, "8080224000FE"}};

int AddCellFeature(CCatV5Part& part, const AnnotatedCell& kind, int body) {
  const bool isFace = &kind.type == &kFaceType;
  const std::string algorithms = AlgorithmConfiguration(ComputedFeature::kCell, part.release);
  FeatureRecord feature(part, KindOf(kind.type, kind.objectClass));
  SpecObjectRecord& object = feature.entry.object;
  object.instanceNumber = SpecObjectRecord::kUncounted;
  feature.Attributes({{"Label", {0, kSource | kComponent}},
                      {"Support", {0, kSource | kReference}},
                      kind.brepType,
                      {kCellScope, {949, kInteger}},
                      {"SuperBRep", {950, kSource | kReference | kUnset}},
                      {"IntersectionBRepShape1", {952, kSource | kReference | kUnset}},
                      {"IntersectionBRepShape2", {954, kSource | kReference | kUnset}}});
  if (isFace) feature.Attributes({{"AdjacentsLabels", {0, kList | kSource | kString | kUnset}}});
  feature.Attributes({{"_AlgorithmConfiguration", {2, kList | kByte}, algorithms}});
  feature.SetLiteralOwner(feature.number + kind.groupSize);
  feature.entry.data.Link("Label", feature.number + 1);
  feature.entry.data.Link("Support", body);
  return part.annotatedCells.emplace_back(feature.Append());
}

}  // namespace

void LinkBrepAccess(CCatV5Part& part) { part.LinkFeatureCatalog(catalogs::kBrepAccess); }

int AddColoredFace(CCatV5Part& part, int body, std::uint32_t label, const GraphicStyle& style) {
  constexpr FeatureAttribute kColoredBrepType{"BRepType", {947, kInteger}, "8040228000FE"};
  FeatureRecord feature(part, KindOf(kFaceType, 21));
  if (part.release < kR19) {
    feature.Attributes({{"Label", {0, kInput | kComponent}},
                        kColoredBrepType,
                        {"_AlgorithmConfiguration", {2, kList | kByte}}});
  } else {
    feature.Attributes({{"_AlgorithmConfiguration", {1, kList | kByte}},
                        {"Label", {1, kInput | kComponent}},
                        kColoredBrepType,
                        {"Support", {1, kInput | kReference}}});
  }
  feature.SetOwner(body);
  feature.entry.data.Link("Label", feature.number + 1);
  feature.entry.AddValue("FeatureForColor", "81");
  feature.entry.AddValue("VPMesh", EncodeGraphicStyle(style));
  const int number = feature.Append();
  AddSurfaceRef(part, number, label, body);
  return number;
}

int AddAnnotatedFace(CCatV5Part& part, int body, bool isOfSolid, std::uint32_t label) {
  const int feature = AddCellFeature(part, isOfSolid ? kSolidFace : kSheetFace, body);
  AddSurfaceRef(part, feature, label, body);
  return feature;
}

int AddAnnotatedBorder(CCatV5Part& part, int body, std::uint32_t label) {
  const int feature = AddCellFeature(part, kBorderEdge, body);
  AddBorderRef(part, feature, label, body);
  return feature;
}

int AddAnnotatedInnerEdge(CCatV5Part& part, int body, const std::array<std::uint32_t, 2>& faces) {
  const int feature = AddCellFeature(part, kInnerEdge, body);
  AddIntersectionRef(part, feature, faces, body);
  return feature;
}

}  // namespace norvlumo
