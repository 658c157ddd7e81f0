// Every query of a spec block, of its objects and of what these hold.
#include "norvlumo/reader/core/spec_block.h"
#include "tests/reader/damaged/whole_reading.h"

namespace norvlumo::testing {

void AskEverything(CKvSpecBlock& block) {
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(&block); ++i)
    Touch(CKvSpecObject::GetName(CKvSpecBlock::GetObject(&block, i)));
}

}  // namespace norvlumo::testing
