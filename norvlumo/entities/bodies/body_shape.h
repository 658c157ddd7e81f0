// What the faces and edges of a sheet or solid look like: for its box, and for pictures of it.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "norvlumo/cgr/mesh_cells.h"

class CCatV5Part;

namespace norvlumo {

std::optional<std::array<float, 6>> BoxAround(const CCatV5Part& part, std::span<const std::uint32_t> shells);
SolidCells CellsInPicture(const CCatV5Part& part, std::span<const std::uint32_t> shells);

}  // namespace norvlumo
