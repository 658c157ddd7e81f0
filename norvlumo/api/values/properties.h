// Properties of bodies, and of products and their components. A layer, line type, thickness or transparency
// of -1 is unset; their ranges are those of entities/entity.h.
#pragma once

#include "norvlumo/api/values/materials.h"
#include "norvlumo/api/values/parameters.h"

namespace norvlumo {
struct BodyPropertyFields {
  KvWMaterialGeneric* material = nullptr;  // made by SetMaterial
  char* name = nullptr;
  KvWColor color = kUnsetColor;
  int layer = -1;
  KvWVisibility visibility = KvW_SHOW;
  int bodyType = 2;  // 0 geometrical set, 1 hybrid body, 2 part body, 3 ordered geometrical set
  KvWMaterialGeneric* hostMaterial = nullptr;  // stands in for a material that SetMaterial never got
  int curveLineType = -1;
  int curveLineThickness = -1;
  int edgeLineType = -1;
  int edgeLineThickness = -1;
  char* layerName = nullptr;

  void ForEachOwned(auto own) {
    own(material);
    own(name);
    own(hostMaterial);
    own(layerName);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWBodyProp : norvlumo::OwningValue<norvlumo::BodyPropertyFields> {
  // Takes a copy, brought into range. 0; -1 for null and unknown materials; -6106 for a link without id.
  int SetMaterial(const KvWMaterialGeneric* newMaterial);
  KvWMaterialGeneric* GetMaterial() const { return material; }
  void ClearMaterial();
};

namespace norvlumo {
struct DisplayPropertyFields {
  KvWMaterialGeneric* hostMaterial = nullptr;  // stands in for a material that SetMaterial never got
  int visibility = KvW_SHOW;
  int transparency = -1;  // 0 to 255
  KvWColor color = kUnsetColor;
  int lineThickness = -1;
  int lineType = -1;
  KvWMaterialGeneric* material = nullptr;  // made by SetMaterial

  void ForEachOwned(auto own) { own(material); }
  void ForEachHeld(auto own) { own(hostMaterial); }  // owned within file properties only
};
}  // namespace norvlumo

struct NORVLUMO_API KvWDisplayProp : norvlumo::OwningValue<norvlumo::DisplayPropertyFields> {
  int SetMaterial(const KvWMaterialGeneric* newMaterial);  // as for bodies
  KvWMaterialGeneric* GetMaterial() const { return material; }
};

// A property that the user added to a product. The file properties own both texts.
struct NORVLUMO_API KvWAddedProperty {
  char* name = nullptr;
  KvWAPVal value;
  int valueType = KvW_INTEGER;  // a magnitude code; a value in the field of another type is lost

  void ForEachHeld(auto own) {
    own(name);
    own(value.textValue);
  }
};

// Where a product comes from.
enum { KvW_UNKNOWN = 0, KvW_MADE = 1, KvW_BOUGHT = 2 };

namespace norvlumo {
struct FilePropertyFields {
  char* partNumber = nullptr;
  char* revision = nullptr;
  char* definition = nullptr;
  char* nomenclature = nullptr;
  char* description = nullptr;  // the one text with several lines, which end with CR LF in V5
  int source = KvW_UNKNOWN;
  KvWAddedProperty* addedProperties = nullptr;
  int addedPropertyCount = 0;
  KvWDisplayProp* displayProperties = nullptr;  // a part leaves out the colour and the lines

  void ForEachOwned(auto own) {
    own(partNumber);
    own(revision);
    own(definition);
    own(nomenclature);
    own(description);
    own(addedProperties, addedPropertyCount);
    own(displayProperties);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWFileProperties : norvlumo::OwningValue<norvlumo::FilePropertyFields> {};
