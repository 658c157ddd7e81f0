// A product of one part, to which its texts and a constraint and a publication in it lead.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "norvlumo/reader.h"
#include "norvlumo/reader/naming/part_naming.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/support/made_product.h"
#include "tests/support/running_session.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {

// It publishes a point.
inline void WriteBox(const std::string& path) {
  // The session lasts until the function returns, after the document is closed. WriteProductOfBox
  // thus opens the file when this session has ended.
  const RunningSession session;
  CCatV5Module& module = session.Module();
  KvWBodyProp body;
  body.bodyType = 0;
  module.InitializeCATPart(&body, KvWV5Rx(12), false);
  const int document = module.CreateV5File(path.c_str(), false);
  CKvWPoint3D corner;
  corner.CreateEntity({}, nullptr);
  corner.SetPublication("Corner");
  // Without a part the host works in session mode, so its solid goes into the document opened
  // above. The properties are set before the close, too.
  const ShapeHost host;
  host.Solid(host.Shell(host.Faces(Box())));
  KvWFileProperties properties;
  properties.partNumber = CopyText("Box");
  module.SetFileProperties(properties);
  module.CloseV5File(document);
}

// As documents store it, in letter pairs: the feature whose result has the face, and the face's own name.
inline std::string StoredNameOfFace(CKvPartInside& part) {
  // Takes the last scope and the first of its nodes, so the block must have at least one scope and
  // that scope at least one node.
  const CKvMfBrpScope& solid = part.GetMfBrpBlock().GetScopes().back();
  const std::string name = part.GetPartNaming().GetNames().GenerateNodeText(solid.GetNodes().front(), true);
  std::string letters;
  // The signed identifier comes first, as a number in bytes, and then text in which the length
  // precedes the name: a name "Face" would give "B11.S.4.Face0.".
  for (const std::uint8_t byte : ByteBuffer()
                                     .I32(CKvSpecObject::GetSignedId(solid.GetFeature()))
                                     .Text("B11.S." + std::to_string(name.size()) + '.' + name + "0.")
                                     .Take()) {
    // High half first, with A for 0 and P for 15. The letter B, byte 0x42, becomes "EC".
    letters += {static_cast<char>('A' + byte / 16), static_cast<char>('A' + byte % 16)};
  }
  return letters;
}

// Writes the box beside it, too.
inline std::string WriteProductOfBox(const ScratchDirectory& folder) {
  // The part has to be on disk before the product is made, as its document identifier and the
  // stored name of its face are read back from it.
  const std::string box = folder.File("box.CATPart");
  WriteBox(box);
  const auto part = CKvPartInside::Open(box, {}, ::DocumentKind::kPart, {.loadFeatures = 1});
  std::array<std::uint8_t, 16> identifier;
  part->GetDocumentId(identifier);

  MadeProduct top("top");
  // The link carries the identifier read from the part itself, so product and part agree on it
  // however the part was written.
  top.Link("box.CATPart", {identifier.begin(), identifier.end()});
  MadeObject& instance = top.Instance(top.root, "box", "box.CATPart");
  top.Add(top.root, "_PubConnectors", "Publication", {catalogs::kProductModel, 30})
      .Text("_PubName", "Corner")
      .Text("_Etiquette", "box.1!Corner");
  const MadeObject& feature =
      top.containers["CATMechProdCont"].Add("c", {catalogs::kMechanicalModeler, 1}).References("ftype", {4});
  MadeObject& discipline =
      top.Add(top.root, "_RepresentedBy", "geometry", {catalogs::kProductModel, "ASMGEOMETRY"});
  MadeObject& connection =
      top.Add(discipline, "_hasConnections", "Cx_Coincidence.1", {catalogs::kProductModel, "CONNECTION"});
  // The constraint leads two ways: this reference goes to the feature in the other container, and
  // the connector below goes to the face.
  connection.References("_ShapeConnector", {feature.id});
  // The connector belongs to the instance, while the family that lists it belongs to the
  // connection. Its link text holds the stored name of the face in the part.
  top.Add(connection, "_ToConnectorsFamily", "f", {catalogs::kProductModel, "CONNECTORSFAMILY"})
      .Lists("_ToConnectors", top.Add(instance, "_Connectors", "c", {catalogs::kProductModel, "CONNECTOR"})
                                  .LinkText("_TechnoLinkAttr", "Geometry:" + StoredNameOfFace(*part)));
  return top.Save(folder.File("top.CATProduct"));
}

// The number of the part, the tag of the face that the constraint holds, that of the published point.
inline std::string TellOfBox(const CKvProduct& product) {
  // The three results are parted by spaces, as in "Box 12 7". A missing number shows as "-" and a
  // missing entity as 0, so a test can compare one string and see which path failed.
  const auto info = product.GetChild(0)->GetPartProductInfo();
  std::string text = info ? info->GetPartNumber().value_or("-") : "-";
  const auto add = [&](const CKvEntity* entity) {
    text += ' ' + std::to_string(entity == nullptr ? 0 : entity->GetTag());
  };

  const auto constraint = product.GetConstraintManager()->GetConstraint(0);
  std::unique_ptr<CKvConstraintElement> element;
  CKvEntity* entity = nullptr;
  std::int32_t kind = 0;
  // The cast is to a reference, so a constraint of another class throws std::bad_cast instead of
  // giving a wrong text.
  dynamic_cast<const CKvConstraint&>(*constraint).GetElement(0, element);
  element->GetGeometry(entity, kind);
  add(entity);

  const auto publications = product.GetPublicationManager();
  std::unique_ptr<CKvPublication> publication;
  publications->GetPublication(0, publication);
  publication->GetElement(0, entity);
  add(entity);
  return text;
}

}  // namespace norvlumo::testing
