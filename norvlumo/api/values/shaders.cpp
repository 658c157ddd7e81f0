/*
 * Turns the shader that a host describes into one with a full parameter table. SetShader and
 * SetConnectingParameter take the same path: the host's parameters are checked, a table of
 * defaults is made for the type, and the host's values are laid over it. The finished table is
 * shared and constant. Nodes have to be made before the parameter that refers to them is passed
 * on, since the table takes over the connection as it is then.
 */
#include "norvlumo/api/values/shaders.h"

#include <algorithm>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/values/rendering.h"
#include "norvlumo/format/shader_tables.h"

namespace {

// Divides the types between the two entry points: SetShader makes tables below it,
// SetConnectingParameter from it upwards.
constexpr KvWShaderType kFirstNode{15};

std::span<const KvWRMAParameter> HostParameters(const KvWShader& shader) {
  // A shader made here has a count but no parameters, so the pointer is checked as well as the
  // count.
  if (shader.parameters == nullptr || shader.parameterCount <= 0) return {};
  return {shader.parameters, std::size_t(shader.parameterCount)};
}

void SetValue(KvWShaderParameterEntry& entry, int valueType, const KvWRMAValue& value) {
  const bool isText = valueType == norvlumo::kStringValue || valueType == norvlumo::kTextureValue;
  entry.valueType = valueType;
  entry.value = isText ? KvWRMAValue() : value;
  // Copies the text and leaves the union empty, so the entry doesn't depend on how long the host
  // keeps its string.
  entry.text = isText && value.text != nullptr ? value.text : "";
}

KvWRMAValue HostValue(const norvlumo::ShaderValue& value) {
  const auto [x, y, z, unused] = value.numbers;
  switch (value.type) {
    case norvlumo::kIntegerValue:
      return {.integer = int(x)};
    case norvlumo::kBooleanValue:
      return {.boolean = x != 0};
    case norvlumo::kScalarValue:
      return {.scalar = x};
    case norvlumo::kColorValue:
      return {.color = {int(x), int(y), int(z)}};
    case norvlumo::kStringValue:
    case norvlumo::kTextureValue:
      return {.text = value.text};
    default:
      // Also takes void values, which come out as a vector.
      return {.vector = {x, y, z}};
  }
}

std::vector<KvWShaderParameterEntry> MakeTable(std::span<const norvlumo::ShaderRow> rows) {
  std::vector<KvWShaderParameterEntry> table;
  table.reserve(rows.size());
  for (const norvlumo::ShaderRow& row : rows) {
    if (row.index == norvlumo::ShaderRow::kNotWritten) continue;
    KvWShaderParameterEntry& entry = table.emplace_back();
    entry.name = row.name;
    entry.index = row.index;
    SetValue(entry, row.written.type, HostValue(row.written));
  }
  return table;
}

// Lays a host's parameters over the rows of their index; of two with the same index the first counts.
void ApplyShaderParameters(const KvWShader& host, std::vector<KvWShaderParameterEntry>& table) {
  const std::span<const KvWRMAParameter> parameters = HostParameters(host);
  for (KvWShaderParameterEntry& entry : table) {
    // Matches by index alone; a host's parameter whose index is not in the table has no effect.
    const auto parameter = std::ranges::find(parameters, entry.index, &KvWRMAParameter::index);
    if (parameter == parameters.end()) continue;
    // The type comes from the host along with the value, because it tells which member of the
    // union was filled.
    SetValue(entry, parameter->valueType, parameter->value);
    entry.connectedNode = parameter->connectedNode;
  }
}

// Gives the host's shader its type. 0, or the code of what is wrong with it.
int AcceptHostShader(KvWShaderType type, KvWShader* shader) {
  if (shader == nullptr) return -1;
  // Written into the host's own object, and before the check, so the type is set even when the
  // shader is refused.
  shader->shaderType = type;
  const auto isIncomplete = [](const KvWRMAParameter& parameter) {
    return parameter.index == 0 || parameter.valueType == 0;
  };
  return std::ranges::any_of(HostParameters(*shader), isIncomplete) ? codes::kIncompleteShaderParameter : 0;
}

// An empty shader where the type has no table.
KvWShader MakeShader(const KvWShader& host, bool hasTable) {
  KvWShader shader;
  shader.shaderType = host.shaderType;
  const norvlumo::ShaderKind* kind = norvlumo::FindShaderKind(host.shaderType);
  if (hasTable && kind != nullptr) {
    std::vector<KvWShaderParameterEntry> table = MakeTable(kind->rows);
    ApplyShaderParameters(host, table);
    shader.parameterCount = int(table.size());
    shader.table = std::make_shared<const std::vector<KvWShaderParameterEntry>>(std::move(table));
  }
  return shader;
}

}  // namespace

std::span<const KvWShaderParameterEntry> KvWShader::Entries() const {
  if (table == nullptr) return {};
  return *table;
}

int KvWRMAParameter::SetConnectingParameter(KvWShaderType type, KvWShader* node) {
  if (const int refusal = AcceptHostShader(type, node); refusal != 0) return refusal;
  // A type below 15 still connects a node, but one without entries.
  connectedNode = std::make_shared<KvWShader>(MakeShader(*node, type >= kFirstNode));
  return 1;
}

int KvWRendering::SetShader(KvWShaderType type, KvWShader* hostShader) {
  if (const int refusal = AcceptHostShader(type, hostShader); refusal != 0) return refusal;
  // The new shader is complete before the old one is deleted, so hostShader may be the shader that
  // is being replaced.
  delete std::exchange(shader, new KvWShader(MakeShader(*hostShader, type < kFirstNode)));
  return 0;
}
