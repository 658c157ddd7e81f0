// CCatV5Material, a material document: a library with the materials that parts and products link to. It
// belongs to the document that links to it and is written when that one closes.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/format/release.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/session/document.h"

class CCatV5Material : public CCatiaV5File {
public:
  // setUpStatus is negative when the document could not be set up. The session registers it,
  // not this constructor.
  CCatV5Material(std::string_view outputPath, norvlumo::Release ofDocument, bool registered);

  // Gives the new material's id.
  int AddMaterial(const KvWMaterial& material);
  // An id keeps its first name.
  int SetMaterialName(int id, std::string_view name);
  // Null for an id without a name.
  const std::string* GetMaterialName(int id) const;
  std::map<int, std::string> TakeMaterialNames() { return std::move(names_); }

  int WriteMainContainers() override;
  int WriteOptionalContainers() override;

private:
  std::optional<norvlumo::MaterialRecords> records_;  // from the end of the constructor on
  std::map<int, std::string> names_;
};
