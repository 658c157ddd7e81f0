// Shaders of a rendering. A host names a kind of shader and the few parameters that it changes; the library
// makes the whole parameter table of that kind from them. A parameter can be connected to a node, which is a
// shader of the kinds 15 to 20 with parameters of its own. Angles are radians; offsets of textures and the
// distances of a falloff are metres.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/shader_value_type.h"

// Shaders:  1 general, 2 diffuse, 3 polished metal, 4 satinated metal, 5 anisotropic metal, 6 clear glass,
//           7 coloured glass, 8 frosted glass, 9 polished plastic, 10 soft plastic, 11 translucent,
//           12 metallic paint, 13 car paint, 14 scattering below the surface
// Nodes:    15 bump, 16 round corners, 17 texture, 18 noise, 19 scalar texture, 20 texture coordinates
enum KvWShaderType : int {};

struct KvWRMAParameter;
struct KvWShaderParameterEntry;

struct NORVLUMO_API KvWShader {
  KvWShaderType shaderType{};
  int parameterCount = 0;
  KvWRMAParameter* parameters = nullptr;  // a host's, which keeps them

  // What SetShader and SetConnectingParameter make of a host's shader. It never changes, so copies share it.
  std::shared_ptr<const std::vector<KvWShaderParameterEntry>> table;
  std::span<const KvWShaderParameterEntry> Entries() const;
};

// The value of a parameter: the member that its value type names.
union KvWRMAValue {
  double vector[3] = {};
  int integer;
  unsigned char boolean;  // 0 false, else true
  double scalar;
  const char* text;  // of a string or texture; the host's own
  int color[3];      // red, green and blue, 0 to 255
};

struct NORVLUMO_API KvWRMAParameter {
  std::shared_ptr<KvWShader> connectedNode;
  int index = 0;      // names the parameter within its shader; never 0
  int valueType = 0;  // a ShaderValueType
  KvWRMAValue value;

  // Connects a new node of the given kind: its defaults, with the parameters of node laid over them. 1; -1
  // for null; -6103 for a parameter without index or value type.
  int SetConnectingParameter(KvWShaderType type, KvWShader* node);
  void* GetData() const { return connectedNode.get(); }
};

// One row of a parameter table, in the order in which the rows are written.
struct KvWShaderParameterEntry {
  std::string name;
  int index = 0;
  int valueType = 0;
  KvWRMAValue value;  // of every type but string and texture
  std::string text;   // of a string or texture
  std::shared_ptr<const KvWShader> connectedNode;
};
