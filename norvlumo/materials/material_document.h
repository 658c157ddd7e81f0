// CCatV5Material, a material document: a library with the materials that parts and products link to. It
// belongs to the document that links to it and is written when that one closes.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "norvlumo/materials/material_records.h"
#include "norvlumo/session/document.h"

class CCatV5Material : public CCatiaV5File {
public:
  // setUpStatus is negative when the document could not be set up. The session registers it,
  // not this constructor.
  CCatV5Material(std::string_view outputPath, int release, bool registered);

  std::string documentIdentifier;
  norvlumo::OwnIdentifiers GetOwnIdentifiers() const override { return {documentIdentifier}; }

  // The new material's id, or a negative code.
  int AddMaterial(const KvWMaterial& material);
  // An id keeps its first name.
  int SetMaterialName(int id, std::string_view name);
  // Null for an id without a name.
  const std::string* GetMaterialName(int id) const;

  int WriteMainContainers() override;
  int WriteOptionalContainers() override;
  int WriteContainerDirectory() override;

private:
  int LinkImage(std::string_view image);

  norvlumo::TypeIds typeIds_{0};
  norvlumo::MaterialRecords records_;
  int shaderCatalog_ = 0;  // the link to it, from the first shader on
  std::map<int, std::string> names_;
};
