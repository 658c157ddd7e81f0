// The file properties of parts and products, and those of components.
#pragma once

#include <optional>
#include <string>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

KvWFileProperties AnyProperties(Choices& choices);
// The look of a product. That of a part is one of all that it shows.
std::optional<KvWDisplayProp> AnyDisplay(Choices& choices);

// A part number that nobody said is not asked for.
void Compare(StoryTeller& story, const std::string& where, const KvWFileProperties& said,
             const CKvPartProductInfo* read);

}  // namespace norvlumo::memory
