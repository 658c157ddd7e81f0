// Makes the managers of a node. Each is null where the node has nothing of the kind.
#pragma once

#include <memory>

#include "norvlumo/reader/product/assembly/assembly_node.h"

class CKvSWKManikin;

namespace norvlumo::assembly {

std::unique_ptr<CKvOverrideManager> MakeOverrideManager(const CKvProdAsm& node);
std::unique_ptr<CKvScenesManager> MakeScenesManager(const CKvProdAsm& node);
std::unique_ptr<CKvSectionPlaneFactory> MakeSectionPlaneFactory(const CKvProdAsm& node);
std::unique_ptr<CKvConstraintManager> MakeConstraintManager(const CKvProdAsm& node);
std::unique_ptr<CKvAssemblyJointManager> MakeAssemblyJointManager(const CKvProdAsm& node);
// The reference object may be null. Attached components are looked for below the root.
std::unique_ptr<CKvManikin> MakeManikin(const Object& object, const Object* reference,
                                        const CKvSWKManikin& record, const CKvProdAsm* root);

}  // namespace norvlumo::assembly
