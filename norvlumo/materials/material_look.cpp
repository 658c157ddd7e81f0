/*
 * Turns the lighting of a material into the values of a tessellation, with colours from 0 to 1
 * instead of 0 to 255.
 */
#include "norvlumo/materials/material_look.h"

#include <cmath>
#include <utility>

#include "norvlumo/session/display_ranges.h"

// Mode 2 holds against outer materials; other modes give way.
norvlumo::MaterialLook norvlumo::LookOf(const KvWLighting& light, KvWMaterialInheritanceMode mode) {
  MaterialLook look{.inheritance = mode == 2 ? MaterialInheritance::kHolds : MaterialInheritance::kGivesWay};
  KvWCGRMaterial& material = look.material;
  for (const auto& [color, floats] : {std::pair{&light.ambientColor, material.AmbientColor},
                                      {&light.diffuseColor, material.DiffuseColor},
                                      {&light.specularColor, material.SpecularColor}}) {
    // A colour that is not valid counts as white.
    const KvWColor& shown = IsColor(*color) ? *color : kWhite;
    floats[0] = static_cast<float>(shown.r) / 255;
    floats[1] = static_cast<float>(shown.g) / 255;
    floats[2] = static_cast<float>(shown.b) / 255;
  }
  // Rougher means a lower value: roughness 0 gives 1, 0.125 gives 0.5 and 1 gives 0.
  material.SpecularExpt = static_cast<float>(1 - std::cbrt(light.roughness));
  material.AmbientCoef = static_cast<float>(light.ambientCoefficient);
  material.DiffuseCoef = static_cast<float>(light.diffuseCoefficient);
  material.SpecularCoef = static_cast<float>(light.specularCoefficient);
  material.TransparencyCoef = static_cast<float>(light.transparencyCoefficient);
  material.ReflectivityCoef = static_cast<float>(light.reflectivity);
  // Index 2 is left out on purpose and keeps the zero it was initialized with.
  for (const int option : {0, 1, 3, 4}) material.furtherValues[option] = 1;  // as of all without an image
  return look;
}
