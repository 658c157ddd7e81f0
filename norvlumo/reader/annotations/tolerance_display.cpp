#include "norvlumo/reader/annotations/tolerance_display.h"

#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/drafting/feature_values.h"

namespace {

std::int32_t SignedByte(std::uint8_t byte) { return static_cast<std::int8_t>(byte); }
std::int32_t SignedWord(std::uint32_t word) { return static_cast<std::int32_t>(word); }
std::int32_t ChoiceOf(std::uint8_t stored, std::uint8_t first) {
  return stored == first ? 1 : stored == ' ' ? -1 : 2;
}

}  // namespace

CKv_ERROR CKvTolDisplayInfo::GetType(std::int32_t& type) const {
  type = entry_.kind;
  return CKV_DONE;
}

CKv_ERROR CKvTolDisplayInfo::GetName(std::string& name) const {
  return norvlumo::drafting::CopyText(entry_.name, name);
}

CKv_ERROR CKvSimpleTolInfo::GetSimpleValues(Values& values) const {
  const auto& [name, kind, words, flags, reals, indexes, codes] = entry_;
  values = {.flag1 = SignedByte(flags[0]),
            .flag2 = SignedByte(flags[1]),
            .flag3 = SignedByte(flags[2]),
            .flag4 = SignedByte(flags[3]),
            .real4 = reals[3],
            .real3 = reals[2],
            .real2 = reals[1],
            .real1 = reals[0],
            .real6 = reals[5],
            .integer1 = SignedWord(indexes[0]),
            .integer2 = SignedWord(indexes[1]),
            .real5 = reals[4],
            .integer3 = SignedWord(indexes[2]),
            .integer4 = SignedWord(indexes[3]),
            .integer5 = SignedWord(indexes[4]),
            .real8 = reals[7],
            .real7 = reals[6],
            .code4 = codes[2] == 1 ? 0 : ChoiceOf(codes[3], 2),
            .code2 = ChoiceOf(codes[1], 1),
            .code1 = SignedByte(codes[0]),
            .code5 = codes[4] == 0 ? 1 : SignedByte(codes[4])};
  return CKV_DONE;
}

// A combination fills only some fields of its entry. They count in the order of their places in the file.
CKv_ERROR CKvComboTolInfo::GetComboValues(Values& values) const {
  values = {.flag2 = SignedByte(entry_.flags[3]),
            .flag1 = SignedByte(entry_.flags[2]),
            .integer1 = SignedWord(entry_.words[0]),
            .integer3 = SignedWord(entry_.words[1]),
            .real1 = entry_.reals[0],
            .real2 = entry_.reals[1],
            .integer2 = SignedWord(entry_.indexes[0]),
            .real3 = entry_.reals[4]};
  return CKV_DONE;
}
