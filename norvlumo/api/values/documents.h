// What a host asks for when it creates a document.
#pragma once

#include "norvlumo/api/values/properties.h"

namespace norvlumo {
struct PartOptionFields {
  const char* filePath = nullptr;  // the host's own
  KvWV5Rx release{};
  KvWBodyProp* bodyProperties = nullptr;  // of the first body; null: a geometrical set
  bool existingDocument = false;          // the file exists, and its identity is kept
  bool journal = false;
  char* journalPath = nullptr;  // null: that of a.CATPart replaces a.xml, as does that of a.CATProduct
  bool visualisation = false;   // from V5R19 on

  void ForEachOwned(auto own) {
    own(bodyProperties);
    own(journalPath);
  }
};

struct ProductOptionFields {
  const char* filePath = nullptr;  // the host's own
  KvWV5Rx release{};
  bool scenes = false;  // scenes are written with their camera data
  bool existingDocument = false;
  bool journal = false;
  char* journalPath = nullptr;

  void ForEachOwned(auto own) { own(journalPath); }
};

struct CgrOptionFields {
  char* filePath = nullptr;  // owned, unlike those of parts and products
  KvWV5Rx release{};
  bool representationMode = false;  // it is built of KvWRepCollection, not of entities
  bool journal = false;
  char* journalPath = nullptr;

  void ForEachOwned(auto own) {
    own(filePath);
    own(journalPath);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWPartOpt : norvlumo::OwningValue<norvlumo::PartOptionFields> {};
struct NORVLUMO_API KvWProdOpt : norvlumo::OwningValue<norvlumo::ProductOptionFields> {};
struct NORVLUMO_API KvWCgrOpt : norvlumo::OwningValue<norvlumo::CgrOptionFields> {};
