// The feature of an annotated face or edge has a result of its own only once the part has been updated, which
// a part that this library wrote has not. Its label still names the cell, within the result of its support.
#pragma once

#include <memory>
#include <vector>

class CKvEntity;
class CKvPartInside;
class CKvSpecObject;

namespace norvlumo::tps {

// Faces or segments, which stay the part's. None for a feature of another sort.
std::vector<CKvEntity*> FindLabelledCells(CKvPartInside& part, const CKvSpecObject* feature);
// Null unless there is exactly one.
std::unique_ptr<CKvEntity> CreateLabelledCell(CKvPartInside& part, const CKvSpecObject* feature);

}  // namespace norvlumo::tps
