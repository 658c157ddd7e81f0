/*
 * Checks how a host's loose list of shader parameters becomes the library's own table of rows.
 * SetShader of a rendering and SetConnectingParameter of a parameter take a kind and a host's
 * shader, build the whole table of that kind and lay the host's values over the rows of their
 * index. Kinds 1 to 14 are shaders, for the former, and 15 to 20 nodes, for the latter; nodes can
 * hang from rows of both. Success is 0 for the former but 1 for the latter, and refusals are
 * negative.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "norvlumo/api/values.h"

namespace {

KvWRMAParameter Scalar(int index, double value) {
  KvWRMAParameter parameter;
  parameter.index = index;
  parameter.valueType = norvlumo::kScalarValue;
  parameter.value.scalar = value;
  return parameter;
}

KvWRMAParameter Text(int index, int valueType, const char* text) {
  KvWRMAParameter parameter;
  parameter.index = index;
  parameter.valueType = valueType;
  parameter.value.text = text;
  return parameter;
}

// A host's shader over its parameters.
struct HostShader : KvWShader {
  // The base gets a bare pointer into kept, taken once, so the vector must not grow afterwards.
  explicit HostShader(std::vector<KvWRMAParameter> hostParameters = {}) : kept(std::move(hostParameters)) {
    parameterCount = int(kept.size());
    parameters = kept.data();
  }
  // A copied object would have its parameters pointing into the vector of the first.
  HostShader(const HostShader&) = delete;
  HostShader& operator=(const HostShader&) = delete;

  std::vector<KvWRMAParameter> kept;
};

// The reference points into the shader's rows, so the shader has to outlive it. An unknown name
// throws, so a misspelt one fails the test instead of yielding some other row.
const KvWShaderParameterEntry& Row(const KvWShader& shader, const std::string& name) {
  for (const KvWShaderParameterEntry& entry : shader.Entries()) {
    if (entry.name == name) return entry;
  }
  throw std::out_of_range(name);
}

TEST(Shader, EveryKindHasItsWholeTable) {
  const int rowsByKind[] = {66, 3, 5, 7, 9, 2, 4, 6, 6, 8, 10, 7, 13, 23};
  const int rowsByNodeKind[] = {13, 2, 11, 5, 14, 10};
  KvWRendering rendering;
  HostShader host;
  int kind = 0;
  // Counted up before use and carried on into the second loop, so the tables are matched by
  // position: 66 rows belong to kind 1, 23 to kind 14, and the first node table to kind 15.
  for (const int rows : rowsByKind) {
    EXPECT_EQ(rendering.SetShader(KvWShaderType(++kind), &host), 0);
    EXPECT_EQ(rendering.shader->shaderType, kind);
    EXPECT_EQ(rendering.shader->Entries().size(), rows) << kind;
    EXPECT_EQ(rendering.shader->parameterCount, rows);
  }
  KvWRMAParameter parameter;
  for (const int rows : rowsByNodeKind) {
    EXPECT_EQ(parameter.SetConnectingParameter(KvWShaderType(++kind), &host), 1);
    EXPECT_EQ(parameter.connectedNode->Entries().size(), rows) << kind;
  }
}

// One index names different parameters in different kinds.
TEST(Shader, AHostsParameterChangesTheRowsOfItsIndexOnly) {
  struct Case {
    int kind;
    int index;
    const char* name;
  };
  // Index 5 is reflectivity in kinds 1 and 11 but reflection_base_weight in 13. The null name says
  // that index 4 must change no row of kind 1.
  for (const Case& c :
       {Case{1, 5, "reflectivity"}, Case{11, 5, "reflectivity"}, Case{13, 5, "reflection_base_weight"},
        Case{8, 7, "refr_gloss"}, Case{7, 6, "refr_falloff_color"}, Case{1, 4, nullptr}}) {
    SCOPED_TRACE(c.kind);
    // Built without any parameters, this one supplies the defaults to compare with, so the test
    // need not spell out the tables.
    KvWRendering untouched;
    HostShader nothing;
    untouched.SetShader(KvWShaderType(c.kind), &nothing);

    KvWRendering rendering;
    // Gives the same index twice: the first value, 0.987, counts, and 0.123 is dropped.
    HostShader host({Scalar(c.index, 0.987), Scalar(c.index, 0.123)});
    ASSERT_EQ(rendering.SetShader(KvWShaderType(c.kind), &host), 0);
    for (std::size_t i = 0; i < rendering.shader->Entries().size(); ++i) {
      const KvWShaderParameterEntry& entry = rendering.shader->Entries()[i];
      const KvWShaderParameterEntry& plain = untouched.shader->Entries()[i];
      const bool isChanged = c.name != nullptr && entry.name == c.name;
      // A row that takes the host's value takes its type with it, whatever type the table had
      // there.
      EXPECT_EQ(entry.valueType, isChanged ? norvlumo::kScalarValue : plain.valueType) << entry.name;
      // The scalar says something only in a row of scalar type; other rows are compared by type
      // alone.
      if (entry.valueType != norvlumo::kScalarValue) continue;
      EXPECT_EQ(entry.value.scalar, isChanged ? 0.987 : plain.value.scalar) << entry.name;
    }
  }
}

TEST(Shader, KeepsTextsOfItsOwn) {
  std::string group = "B";
  std::string file = "wood.jpg";
  KvWRendering rendering;
  HostShader host(
      {Text(81, norvlumo::kStringValue, group.c_str()), Text(82, norvlumo::kTextureValue, file.c_str())});
  ASSERT_EQ(rendering.SetShader(KvWShaderType{14}, &host), 0);
  // Changes both buffers after the call, so rows that merely pointed at them would now begin with
  // a question mark.
  group[0] = file[0] = '?';
  EXPECT_EQ(Row(*rendering.shader, "lightmap_group").text, "B");
  EXPECT_EQ(Row(*rendering.shader, "lightmap_size").text, "wood.jpg");
  EXPECT_EQ(Row(*rendering.shader, "lightmap_size").valueType, norvlumo::kTextureValue);
}

TEST(Shader, NodesOutliveTheHostsParameters) {
  KvWRendering copy;
  {
    KvWRMAParameter corner;
    corner.index = 97;
    corner.valueType = norvlumo::kVoidValue;
    HostShader noise;
    ASSERT_EQ(corner.SetConnectingParameter(KvWShaderType{18}, &noise), 1);

    // Starts with the index, the type and the node of corner; the call below then replaces the
    // node, while corner keeps its own.
    KvWRMAParameter bump = corner;
    // Makes a chain: the bump row of the shader will lead to this node, and the bump row of this
    // node to the noise.
    HostShader corners({corner, Scalar(1019, 2.5)});
    ASSERT_EQ(bump.SetConnectingParameter(KvWShaderType{16}, &corners), 1);
    EXPECT_EQ(bump.GetData(), bump.connectedNode.get());

    KvWRendering rendering;
    HostShader host({bump});
    ASSERT_EQ(rendering.SetShader(KvWShaderType{1}, &host), 0);
    // Everything built in this block dies at its end, so the copy has to keep the whole chain
    // alive, not just its first shader.
    copy = rendering;
  }
  const KvWShader& corners = *Row(*copy.shader, "bump").connectedNode;
  EXPECT_EQ(Row(corners, "radius").value.scalar, 2.5);
  const KvWShader& noise = *Row(corners, "bump").connectedNode;
  // The noise was given no parameters, so this and the colour below are defaults from the table of
  // its kind.
  EXPECT_THAT(Row(noise, "coord").value.vector, testing::Each(0.0));
  EXPECT_EQ(Row(noise, "color2").value.color[0], 115);
}

TEST(Shader, RefusesIncompleteParametersAndKeepsWhatItHad) {
  KvWRendering rendering;
  HostShader host;
  // Puts a shader of kind 2 in place, which the refusals below must leave untouched.
  rendering.SetShader(KvWShaderType{2}, &host);

  EXPECT_EQ(rendering.SetShader(KvWShaderType{1}, nullptr), -1);
  // The first parameter is complete, so this shows that a single one with index 0 is enough to
  // refuse the whole list.
  HostShader withoutIndex({Scalar(1, 0.5), Scalar(0, 0.5)});
  EXPECT_EQ(rendering.SetShader(KvWShaderType{1}, &withoutIndex), -6103);
  HostShader withoutType({Text(1, 0, nullptr)});
  EXPECT_EQ(rendering.SetShader(KvWShaderType{1}, &withoutType), -6103);
  EXPECT_EQ(rendering.shader->shaderType, 2);
  // The host's own object carries the kind that was asked for even though the call was refused.
  EXPECT_EQ(withoutType.shaderType, 1);

  KvWRMAParameter parameter;
  EXPECT_EQ(parameter.SetConnectingParameter(KvWShaderType{15}, nullptr), -1);
  EXPECT_EQ(parameter.SetConnectingParameter(KvWShaderType{15}, &withoutIndex), -6103);
  EXPECT_EQ(parameter.GetData(), nullptr);
}

// Shaders are no nodes and nodes no shaders: both stay empty, under the kind that was asked for.
TEST(Shader, IsEmptyForAKindOfTheOtherSort) {
  KvWRendering rendering;
  KvWRMAParameter parameter;
  HostShader host;
  // The answer is the same as for a filled shader, so only the empty Entries tell a caller that
  // the kind did not fit.
  for (const int kind : {-1, 0, 15, 20, 21}) {
    EXPECT_EQ(rendering.SetShader(KvWShaderType(kind), &host), 0);
    EXPECT_EQ(rendering.shader->shaderType, kind);
    EXPECT_TRUE(rendering.shader->Entries().empty());
  }
  for (const int kind : {-1, 0, 14, 21}) {
    EXPECT_EQ(parameter.SetConnectingParameter(KvWShaderType(kind), &host), 1);
    EXPECT_EQ(parameter.connectedNode->shaderType, kind);
    EXPECT_TRUE(parameter.connectedNode->Entries().empty());
  }
}

}  // namespace
