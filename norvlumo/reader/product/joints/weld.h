// A weld: an element of a joint, whose data are the attributes of an extension in "CATAsdWeldCont".
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "norvlumo/reader/product/joints/connection.h"

namespace norvlumo::assembly {

// The node that instance names lead to, each followed by '!'. Null unless all documents on the way are there.
const CKvProdAsm* FindLinkedPartPath(const CKvProdAsm& root, std::string_view instances);

class CKvWeldInside final : public ConnectionOf<CKvWeld> {
public:
  CKvWeldInside(const Object& connection, const CKvProdAsm& root, std::int32_t groupLinkCount);

  CKv_ERROR GetElementKind(std::int32_t& kind) const override;
  std::int32_t GetId() const override;
  CKv_ERROR GetWeldType(std::int32_t& type) const override;
  std::int32_t GetPreparationMode() const override;
  CKv_ERROR GetParameters(WeldParametersStruct& parameters) const override;
  CKv_ERROR GetDash(WeldDashStruct& dash) const override;
  CKv_ERROR GetAnnotationName(std::string& name) const override;
  bool IsActive() const override;
  std::int32_t GetPartCount() const override;
  CKv_ERROR LoadPart(std::int32_t part, std::int32_t& cellCount) override;
  CKv_ERROR GetPartCell(std::int32_t index, CKvEntity*& cell, std::int32_t part) override;
  std::int32_t GetLinkCount() const override;
  CKv_ERROR LoadLink(std::int32_t link, std::int32_t& resultCount) override;
  CKv_ERROR GetLinkResult(std::int32_t index, CKvEntity*& result, std::int32_t link) override;
  CKv_ERROR GetResultShape(CKvEntity*& body, CKvMaterialFeature*& material) override;
  CKv_ERROR GetResultTessellation(const CKvBodyTess*& body) override;

private:
  // The entities of the parts or links that were loaded.
  struct Loaded {
    CKv_ERROR Get(std::int32_t index, CKvEntity*& entity) const;

    std::map<std::int32_t, std::vector<CKvEntity*>> entities;
    std::int32_t current = -1;
  };

  bool IsValid() const { return type_ != kUnknownType; }
  void SetDefaults(WeldParametersStruct& parameters, bool isEarly) const;
  CKvPart* OpenPart(const CKvProdAsm* node) const;
  CKv_ERROR CollectCellTags(std::int32_t part, std::int32_t& componentId,
                            std::vector<std::int32_t>& tags) const;
  CKv_ERROR OpenResultPart(CKvPart*& part, std::int32_t& shapeId) const;

  const Object* connection_;
  const Object* extension_;
  std::int32_t type_ = kUnknownType;
  std::int32_t groupLinkCount_;
  Loaded parts_;
  Loaded links_;
  std::unique_ptr<CKvMaterialFeature> material_;
};

}  // namespace norvlumo::assembly
