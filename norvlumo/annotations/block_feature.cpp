/*
 * Builds the entry of one feature block by block: the object part keeps the blocks in a list, the
 * data part keeps the owner and the lists of features that blocks refer to or hold. Block appends,
 * while Lists, Inputs and Finish work on the block added last, so they need one to exist, and
 * Lists and Inputs must come before the next is added. Finish closes the last block and moves the
 * entry out, after which the builder is spent.
 */
#include "norvlumo/annotations/block_feature.h"

#include <cstdint>
#include <memory>
#include <utility>

#include "norvlumo/format/texts.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {

std::string FeatureList(std::span<const int> features) {
  std::string list = EncodeInteger(static_cast<std::int32_t>(features.size()));
  for (const int feature : features) list += EncodeInteger(feature);
  return list;
}

BlockFeature::BlockFeature(Release release, int objectNumber, std::string name, std::string_view className)
    : number(objectNumber), release_(release) {
  SpecObjectRecord& object = entry_.object;
  object.kind = ObjectKind::kList;
  object.name = std::move(name);
  object.objectNumber = static_cast<std::uint32_t>(number);
  object.list = std::make_unique<SpecList>();
  object.list->secondName = className;
}

SpecValueRecord& BlockFeature::Block(std::string_view name, std::string_view type, std::string_view older,
                                     std::string_view newer) {
  // The reference returned holds only until the next block is added, as the vector may then move
  // its records.
  SpecValueRecord& block = entry_.object.list->values.emplace_back();
  block.name = name;
  block.secondName = type;
  block.type = HasOlderForm() ? older : newer;
  return block;
}

void BlockFeature::ListBlock(std::string_view name, std::string_view type, std::string_view declaration) {
  Block(name, type, "", "81818181818100").type += declaration;
}

void BlockFeature::TextBlock(const char* text, std::string_view declaration) {
  SpecValueRecord& block = Block("TextBloc", "CATTPSTextData", HasText(text) ? "82" : "8201", "818182");
  // Without a text, the older form stores none and the newer one stores an empty string.
  if (HasText(text) || !HasOlderForm()) block.texts = {std::string(TextOrEmpty(text))};
  block.value.assign(HasOlderForm() ? "" : "81818108").append(declaration.empty() ? "81" : declaration);
}

void BlockFeature::IntegerBlock(std::string_view name, std::string_view type, int value) {
  const std::string hex = "82" + EncodeInteger(value);
  Block(name, type, hex, hex + "818181818102").type += "D500818182";
}

void BlockFeature::Lists(std::string_view referred, std::string_view held) {
  const std::size_t place = entry_.object.list->values.size();
  if (HasOlderForm()) {
    for (const std::string_view list : {referred, held}) {
      if (!list.empty()) entry_.data.AddHex("", EncodeInteger(static_cast<std::int32_t>(place)).append(list));
    }
    return;
  }
  const char* const which = held.empty() ? "02" : referred.empty() ? "04" : "06";
  // The newer form finds a list by position: for the third block the values grow to three, and
  // earlier blocks without lists keep empty ones. The older form writes the place out instead.
  entry_.data.values.resize(place);
  entry_.data.values.back()
      .assign(referred.empty() ? kEmptyList : referred)
      .append(held.empty() ? kEmptyList : held)
      .append(which);
}

void BlockFeature::Inputs(std::span<const int> features) {
  SpecList& list = *entry_.object.list;
  const std::size_t block = list.values.size() - 1;
  list.values[block].type += "D5008282";
  // Inputs count blocks from 0, while Lists counts places from 1. Without features, a single input
  // 0 is recorded.
  for (const int feature : features) list.inputs.push_back({block, feature});
  if (features.empty()) list.inputs.push_back({block, 0});
}

void BlockFeature::SetOwner(int owner) {
  SpecDataRecord& data = entry_.data;
  // With no owner the result is FEFE below R18, FE from R18 to below R21, and empty from R21 on.
  data.firstHex = release_ < kR21 ? "FE" : "";
  if (owner != 0) {
    data.firstHex += EncodeInteger(owner);
    if (release_ >= kR18) data.size = RelationsByte(kWithOwner);
  } else if (release_ < kR18) {
    data.firstHex += "FE";
  }
}

SpecEntry BlockFeature::Finish() {
  std::vector<SpecValueRecord>& blocks = entry_.object.list->values;
  blocks.back().value += "81";
  blocks.shrink_to_fit();  // a document can hold very many
  return std::move(entry_);
}

}  // namespace norvlumo
