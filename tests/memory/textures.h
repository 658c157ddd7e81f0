// The textures of a material: an image or a pattern.
#pragma once

#include <string>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

void SetAnyTexture(Choices& choices, KvWRendering& rendering);
void CompareTexture(StoryTeller& story, const std::string& where, const KvWRendering& said,
                    const CKvRenderingMaterial& read);

}  // namespace norvlumo::memory
