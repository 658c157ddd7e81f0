// A whole CGR around its scene graph: a file of its own, or the stream of a part, whose offsets count from
// where it begins.
//
// The first two releases are flat: a header, the scene graph, zeros up to a page. Later ones have streams and
// a directory as other documents do, see containers/container_directory.h.
#pragma once

#include <functional>

#include "norvlumo/cgr/scene_writer.h"

class CCatiaV5File;

namespace norvlumo {

// Appends it to the document's output, with the document's annotations. Throws when it cannot.
void AppendCgr(CCatiaV5File& document, const std::function<void(SceneWriter&)>& writeScene);

}  // namespace norvlumo
