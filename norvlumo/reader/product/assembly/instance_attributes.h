// What one object of a product container says of a node. A product lists its instances in "_Component"; an
// instance lists there objects that stand for the instances inside it, and so on down, and each of them may
// place, colour or hide the node that it stands for. An object is read once, however many nodes it serves.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "norvlumo/format/graphic_flags.h"
#include "norvlumo/reader/product/assembly/product_objects.h"

class CKvProdApp;

namespace norvlumo::assembly {

struct Visibility {
  static Visibility OfCode(std::int32_t showPickCode);

  bool shown = true;
  bool pickable = true;
  std::int32_t layer = -1;
};

// The property "VPGlobal". What a record leaves out is empty.
struct VisibilityRecord {
  static std::optional<VisibilityRecord> Of(const Object* object);

  std::optional<bool> shown;
  std::optional<bool> pickable;
  std::optional<std::int32_t> layer;  // -1 says that it has none
};

// The property "VPAsm".
struct Look {
  // Of a record in short form. Else the mode has the flags of the fields that are in force.
  static constexpr std::uint8_t kNoMode = 255;

  static std::optional<Look> Of(const Object* object);

  // Whether the record has that field, in force or not.
  bool Has(GraphicFlag field) const { return (fields & field) != 0; }

  std::optional<KvRgb> color;
  std::optional<std::int32_t> transparency;
  std::optional<bool> isTransparencySet;  // the short form does not say
  std::optional<std::int32_t> lineType;
  std::optional<std::int32_t> lineThickness;
  std::uint8_t mode = kNoMode;
  std::uint8_t fields = 0;
};

// For one that stores none.
std::string MakeInstanceName(const Object& instance);

struct InstanceAttributes {
  InstanceAttributes(CKvProdApp& itsDocument, const Object& itsObject);

  const char* InstanceName() const { return madeName.empty() ? storedName : madeName.c_str(); }

  CKvProdApp* document;
  const Object* object;
  std::int32_t id;
  std::int32_t partnerId;  // of the object that it stands for, in the document that defines the node's parent
  std::span<Object* const> components;

  const char* storedName;
  std::string madeName;  // without a stored one
  const char* partNumber;
  const char* description;
  bool isRoot;
  bool isActive;

  bool hasBag;
  std::optional<KvPlacement> position;
  bool hasPositionedComponents;
  std::optional<VisibilityRecord> visibility;
  std::optional<Look> look;
};

}  // namespace norvlumo::assembly
