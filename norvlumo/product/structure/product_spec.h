// CProductSPEC makes the structure stream of a product from what its host gave:
//
//   catalog manager, root, its bag; the objects of each component; the bags of placed sub-components;
//   geometry; the literal of its material, added properties and parameters
//
// A product, be it a reference or an instance, has a bag ("3DIC") with its position and its shapes. An
// instance and its bag name as their prototype the object that they repeat, in this document or in a linked
// one.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/product_record.h"

class CProductSPEC {
public:
  explicit CProductSPEC(CCatV5Product& product);

  void WriteRecords();
  // Empties the stream.
  std::vector<std::uint8_t> ComposeSpecBlock();

private:
  using Component = norvlumo::Component;
  using Record = norvlumo::ProductRecord;

  // ---- What all records share ----

  // Links in values end differently from V5R17 on.
  template <typename Value>
  Value Code(Value older, Value newer) const {
    return release_ < norvlumo::kR17 ? older : newer;
  }

  // Gives the number of the link.
  int LinkDocument(const norvlumo::ExistingFile& file);
  std::string LinkTo(const norvlumo::ExistingFile& file, std::uint32_t object);

  // ---- Object numbers ----

  // A product that is written anew gives the objects of the older one their numbers again.
  void NumberObjects();
  void KeepNumbers(Component& component);
  void NumberInstances();
  // That lists a component's instance at a depth.
  int FatherOf(const Component& component, int depth) const;

  // ---- Root and components ----

  void RenewFiles();
  void WriteCatalogManager() const;
  std::string RootPartNumber() const;
  void WriteRootProduct();
  void WriteRootBagRep();
  void NameInstances();
  void WriteComponent(const Component& component);
  // A product that this document defines for a neutral file, with its bag and shape.
  struct Reference {
    const Component* component;  // the first of its instances, whose properties it has
    std::string partNumber;
    bool standsApart;  // after all components, not before its own
    int product = 0, bag = 0, shape = 0;
  };
  void SettleReferences();
  void NumberParts();
  // That of a component which it stands before, or null.
  Reference* ReferenceBefore(const Component& component);
  void WriteReference(const Reference& reference);
  // The attributes may be null.
  Record BeginInstance(int object, std::string_view name, int instanceNumber,
                       const std::vector<norvlumo::InstanceAttribute>* attributes = nullptr);
  void WriteComponentProduct(const Component& component, int depth);
  void WriteSubProductReferences(const Component& component, int depth);
  void WriteComponentLists();
  static const std::vector<norvlumo::InstanceAttribute>* FindAttributes(const Component& component,
                                                                        int depth);
  static void WriteInstanceAttributes(Record& record,
                                      const std::vector<norvlumo::InstanceAttribute>* attributes);
  void WriteDescriptions(Record& record, const KvWFileProperties& properties);
  void WriteLook(Record& record, const norvlumo::InstanceLook& look);
  // What the host has said of an instance, and how that looks below.
  void WriteInstanceLook(Record& record, norvlumo::InstanceLook said, const norvlumo::InstanceLook& below);
  void WriteText(Record& record, std::string_view attribute, const norvlumo::AttributeHead& head,
                 std::string text);

  // ---- Bags, shapes, geometry ----

  Record BeginBag(int object, const std::optional<KvWTransform>& position);
  // A bag without a shape has none with number 0.
  void AppendBag(Record& bag, const norvlumo::ProductRelations& relations, int shape);
  void WriteLinkInstance(const Component& component);
  void WriteShapeRep(int object, int bag, std::string prototype);
  // By their places: those that get a bag in this product.
  enum class Placing : std::uint8_t { kNone, kInherited, kOwn };
  static std::vector<Placing> FindPlacings(const Component& component);
  void WriteInstances(const Component& component);
  void WriteComponentGeometry(int product);

  // ---- Materials ----

  // Drops links that lead nowhere, and tells whether a material is left.
  bool SettleMaterials();
  // Fills the material stream.
  void WriteMaterials();
  // Of the product's own material. Gives its number, or 0 without one.
  int WriteMaterialLiteral();

  // ---- Literals ----

  void WriteBomManager(const KvWFileProperties& properties, int owner, std::string_view name);
  // Gives the number of the set.
  int WriteParameterSet();
  // Lists the parameter set and the material literal in the root; 0 stands for none.
  void SetRootLiteralLinks(int materialLiteral, int parameterSet);

  CCatV5Product& product_;
  const norvlumo::Release release_;
  norvlumo::ProductStructure structure_;
  std::map<const norvlumo::ExistingFile*, int> linkNumbers_;
  std::vector<int> geometryTargets_;
  std::vector<Reference> references_;
};
