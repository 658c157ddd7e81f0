// All that a product asks of the readers of parts, parameters, design tables and annotations. Entities stay
// with their part.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/reader/product/assembly/assembly_node.h"

class CKvBodyTess;
class CKvEntity;

namespace norvlumo::assembly {

ParameterOwner ParameterOwnerOf(const CKvProdAsm& node);
// Of an object of the node's product.
std::unique_ptr<CKvUserParameter> MakeParameter(const Object& literal, const CKvProdAsm& node);
std::unique_ptr<CKvDesignTable> MakeDesignTable(const Object& table, const CKvProdAsm& node);
// Null for a product that publishes nothing.
std::unique_ptr<CKvPublicationManager> MakePublicationManager(const CKvProdAsm& node);
std::unique_ptr<CKvTPSSet> MakeAnnotationSet(const CKvProdAsm& node);
CKv_ERROR CollectPartParameters(CKvPart& part, const CKvProdAsm& node,
                                std::unique_ptr<CKvObjectCollection>& parameters);

// With its features, materials and tessellation. Null for a file that is no part.
std::unique_ptr<CKvPart> OpenPartWithGeometry(const char* path);
// Null for a part without such a container.
const CKvSpecBlock* FeaturesOf(CKvPart& part);
const CKvSpecBlock* ProductObjectsOf(CKvPart& part);

// By the tag of a feature or, for -1, by a coded name. Null when the part has no such geometry.
CKvEntity* ResolveConstraintElement(CKvPart& part, std::int32_t tag, std::string_view name,
                                    std::int32_t& type);
// What a coded name stands for.
std::vector<CKvEntity*> ResolveGeometryName(CKvPart& part, std::string_view name);

// A feature that prepares a part for a weld, and its result.
struct WeldPreparation {
  std::int32_t resultId = 0;
  std::int32_t featureId = 0;
};
// The cells that they make. CKV_SCOPE_MISSING for a feature that the B-rep does not know.
CKv_ERROR SelectPreparedCells(CKvPart& part, std::span<const WeldPreparation> preparations,
                              std::vector<CKvEntity*>& cells);
// Of the body that a feature makes; null without one.
CKvEntity* FindResultBody(CKvPart& part, std::int32_t featureId);
const CKvBodyTess* FindResultTessellation(CKvPart& part, std::int32_t featureId);

}  // namespace norvlumo::assembly
