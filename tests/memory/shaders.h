// The shader of a material, with the nodes that feed its parameters.
#pragma once

#include <string>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

void SetAnyShader(Choices& choices, KvWRendering& rendering);
// Either may be null.
void Compare(StoryTeller& story, const std::string& where, const KvWShader* said, const CKvRmaShader* read);

}  // namespace norvlumo::memory
