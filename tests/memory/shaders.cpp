/*
 * Gives a material a random shader, whose parameters may be fed by further shader nodes, and
 * compares the whole tree with the one read back. Building and comparing both recurse from a
 * shader through its parameters into the connected nodes. The said side is taken from the entries
 * that the writer's shader lists, so parameters left at their defaults are compared as well. Both
 * sides are turned into a Value first, which is where units, file paths and colours are brought
 * into line.
 */
#include "tests/memory/shaders.h"

#include <array>
#include <filesystem>
#include <functional>
#include <memory>
#include <type_traits>
#include <variant>
#include <vector>

namespace norvlumo::memory {
namespace {

// Sets the one member that fits the type. Types without a case of their own get a vector.
KvWRMAValue AnyValue(Choices& choices, int type) {
  static constexpr const char* kTexts[] = {"Holz.jpg", "Größe ü.png", "B"};
  switch (type) {
    case kIntegerValue:
      return {.integer = choices.Number(-99, 99)};
    case kBooleanValue:
      return {.boolean = choices.Once(2)};
    case kScalarValue:
      return {.scalar = choices.Real(-9, 9)};
    case kStringValue:
    case kTextureValue:
      return {.text = choices.Of(kTexts)};
    case kColorValue: {
      const KvWColor color = choices.Color();
      return {.color = {color.r, color.g, color.b}};
    }
    default:
      return {.vector = {choices.Real(-9, 9), choices.Real(-9, 9), choices.Real(-9, 9)}};
  }
}

// Has a shader taken as it is, and then with other values for some of its parameters.
void TakeShader(Choices& choices, int levels, const std::function<const KvWShader&(KvWShader*)>& take) {
  KvWShader shader;
  std::vector<KvWRMAParameter> parameters;
  // The first take has no parameters and serves to learn which entries this type of shader has,
  // with their indices and value types.
  for (const KvWShaderParameterEntry& entry : take(&shader).Entries()) {
    if (!choices.Once(5)) continue;
    KvWRMAParameter& parameter = parameters.emplace_back();
    parameter.index = entry.index;
    parameter.valueType = entry.valueType;
    parameter.value = AnyValue(choices, entry.valueType);
    // The levels limit the depth: from 2 in SetAnyShader, a node may have nodes of its own, but
    // those have none.
    if (levels == 0 || !choices.Once(5)) continue;
    const auto node = static_cast<KvWShaderType>(choices.Number(15, 20));
    TakeShader(choices, levels - 1, [&](KvWShader* host) -> const KvWShader& {
      // The nested call takes its node twice as well, so the second connection replaces the first.
      // The reference to the parameter stays valid, since the nested call fills its own vector.
      parameter.SetConnectingParameter(node, host);
      return *parameter.connectedNode;
    });
  }
  // The address is taken only now, because the vector may move its elements while it grows. The
  // vector outlives the take below.
  shader.parameterCount = static_cast<int>(parameters.size());
  shader.parameters = parameters.data();
  take(&shader);
}

Value ValueOf(const KvWShaderParameterEntry& said, const std::string& name) {
  // The writer's value carries no unit, so the name tells lengths and angles apart. A said "Offset
  // U" of 0.5 is expected as 500, and an "Angle" of 2 as 114.59738.
  const bool isLength = name == "Offset U" || name == "Offset V" || name == "Falloff Distance";
  constexpr double kMillimetres = 1000, kDegrees = 57.29869;  // as the reader has them
  switch (said.valueType) {
    case kIntegerValue:
      return said.value.integer;
    case kBooleanValue:
      return said.value.boolean;
    case kScalarValue:
      return said.value.scalar * (isLength ? kMillimetres : name == "Angle" ? kDegrees : 1);
    case kStringValue:
    case kTextureValue:
      return said.text;
    case kColorValue:
      return said.value.color;
    case kVectorValue:
      return said.value.vector;
    default:
      return "none";
  }
}

Value ValueOf(const CKvRmaParameter& read) {
  KvMaterialColor color{};
  double intensity = 0;
  // Colours have a getter of their own, so it is asked first, and the general value is used only
  // if that fails. The intensity is not compared.
  if (read.GetColor(color, intensity) == CKV_DONE) return color;
  KvRmaValue value;
  read.GetValue(value);
  return std::visit(
      []<typename Held>(const Held& held) -> Value {
        if constexpr (std::is_same_v<Held, std::monostate>) {
          return "none";
        } else if constexpr (std::is_same_v<Held, std::string>) {
          // Only the file name counts, so "some/folder/Holz.jpg" equals the said "Holz.jpg". Text
          // without a folder stays as it is.
          return std::filesystem::path(held).filename().string();
        } else {
          return held;
        }
      },
      value);
}

}  // namespace

void SetAnyShader(Choices& choices, KvWRendering& rendering) {
  // Types 1 to 14 go on the material itself, while TakeShader draws the connected nodes from 15 to
  // 20.
  const auto type = static_cast<KvWShaderType>(choices.Number(1, 14));
  TakeShader(choices, 2, [&](KvWShader* host) -> const KvWShader& {
    rendering.SetShader(type, host);
    return *rendering.shader;
  });
}

void Compare(StoryTeller& story, const std::string& where, const KvWShader* said, const CKvRmaShader* read) {
  story.Compare("shader: one", where, said != nullptr, read != nullptr);
  // Two nulls agree and end the recursion at a parameter without a node. A single null has been
  // told as a difference by now.
  if (said == nullptr || read == nullptr) return;
  // By the writer's numbers.
  static constexpr int kKinds[] = {-1, 12, 0,  1,  2,   3,   4,   5,   6,   7,  8,
                                   9,  10, 11, 13, 101, 102, 103, 104, 105, 100};
  std::int32_t kind = -1;
  read->GetShaderKind(kind);
  // The said type is the index into kKinds: type 1 is expected as kind 12, and node type 15 as
  // 101.
  story.Compare("shader: kind", where, kKinds[said->shaderType], kind);
  story.Compare("shader: number of parameters", where, said->Entries().size(), read->GetParameterCount());
  for (int i = 0; const KvWShaderParameterEntry& entry : said->Entries()) {
    std::unique_ptr<CKvRmaParameter> parameter;
    read->GetParameter(i++, parameter);
    // A parameter missing at the end has already shown in the number above.
    if (parameter == nullptr) return;
    // The place grows with the depth and names the path from the parameter back to the material.
    const std::string at = Text(entry.name, " of shader ", said->shaderType, " of ", where);
    std::string name;
    parameter->GetName(name);
    story.Compare("shader: value", at, ValueOf(entry, name), ValueOf(*parameter));
    std::unique_ptr<CKvRmaShader> node;
    parameter->GetConnectedShader(node);
    Compare(story, at, entry.connectedNode.get(), node.get());
  }
}

}  // namespace norvlumo::memory
