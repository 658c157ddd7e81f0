/*
 * Holds the default parameters of twenty kinds of shader and node as constant tables, and finds a
 * kind by its number. Each table is an array of rows, and kKinds pairs it with the name under
 * which the kind is written. FindShaderKind turns a type into a place in kKinds, so the order
 * there must follow the numbers of KvWShaderType. The literal in a row picks its constructor and
 * so its value type: 1.0 makes a scalar, 3 an integer, false a boolean, and no literal a void
 * value. An index names a parameter only within its own table.
 */
#include "norvlumo/api/values/shader_tables.h"

#include <iterator>

namespace norvlumo {
namespace {

using Color = KvWColor;
using Vector = KvWVector;

// Names the value type outright. A text written straight into a row would be matched with the
// constructor for booleans, since a pointer converts to bool, and never become a string.
constexpr ShaderRow Text(int index, const char* name, const char* text) {
  return {index, name, kStringValue, {.text = text}};
}
// Uses the same member as Text, so only kTextureValue tells a file name from a plain string.
constexpr ShaderRow Texture(int index, const char* name, const char* file) {
  return {index, name, kTextureValue, {.text = file}};
}

// A row a line.
// clang-format off
constexpr ShaderRow kMiaMaterial[] = {
    {1, "diffuse_weight", 1.0},
    {2, "diffuse", Color{255, 255, 255}},
    {3, "diffuse_roughness", 1.0},
    {5, "reflectivity", 0.6},
    {6, "refl_color", Color{255, 255, 255}},
    {7, "refl_gloss", 1.0},
    {8, "refl_gloss_samples", 8.0},
    {9, "refl_interpolate", false},
    {10, "refl_hl_only", false},
    {11, "refl_is_metal", false},
    {12, "transparency", 0.0},
    {13, "refr_color", Color{255, 255, 255}},
    {14, "refr_gloss", 1.0},
    {15, "refr_ior", 1.4},
    {16, "refr_gloss_samples", 8.0},
    {17, "refr_interpolate", false},
    {18, "refr_translucency", false},
    {19, "refr_trans_color", Color{179, 153, 128}},
    {20, "refr_trans_weight", 0.5},
    {21, "anisotropy", 1.0},
    {22, "anisotropy_rotation", 1.0},
    {23, "anisotropy_channel", false},
    {24, "brdf_fresnel", false},
    {25, "brdf_0_degree_refl", 0.2},
    {26, "brdf_90_degree_refl", 1.0},
    {27, "brdf_curve", 5.0},
    {28, "brdf_conserve_energy", true},
    {29, "intr_grid_density", 2.0},
    {30, "intr_refl_samples", 2.0},
    {31, "intr_refl_ddist_on", false},
    {32, "intr_refl_ddist", 0.0},
    {33, "intr_refr_samples", 2.0},
    {34, "single_env_sample", false},
    {35, "refl_falloff_on", false},
    {36, "refl_falloff_dist", 0.0},
    {37, "refl_falloff_color_on", false},
    {38, "refl_falloff_color", Color{0, 0, 0}},
    {39, "refl_depth", 5.0},
    {40, "refl_cutoff", 0.01},
    {41, "refr_falloff_on", false},
    {42, "refr_falloff_dist", 0.0},
    {43, "refr_falloff_color_on", false},
    {44, "refr_falloff_color", Color{0, 0, 0}},
    {45, "refr_depth", 5.0},
    {46, "refr_cutoff", 0.01},
    {47, "indirect_multiplier", 1.0},
    {48, "fg_quality", 1.0},
    {49, "fg_quality_w", 1.0},
    {50, "ao_on", false},
    {51, "ao_samples", 16.0},
    {52, "ao_distance", 10.0},
    {53, "ao_dark", Color{51, 51, 51}},
    {54, "ao_ambient", Color{51, 51, 51}},
    {55, "ao_do_details", true},
    {0, "thin_walled", false},
    {56, "no_visible_area_hl", false},
    {57, "skip_inside_refl", true},
    {58, "do_refractive_caustics", false},
    {59, "backface_cull", false},
    {60, "propagate_alpha", false},
    {61, "hl_vs_refl_balance", 1.0},
    {62, "cutout_opacity", 1.0},
    {63, "additional_color", Color{0, 0, 0}},
    {97, "bump"},
    {64, "no_diffuse_bump", false},
    {0, "mode", false},
};

// Shares the indices 2 and 3 with kMiaMaterial but not the defaults: the roughness is 0.3 here and
// 1.0 there. The bump row has no value, so its type is void.
constexpr ShaderRow kMiaPhenDiffuse[] = {
    {2, "diffuse", Color{128, 127, 127}},
    {3, "diffuse_roughness", 0.3},
    {97, "bump"},
};

// The weight of diffuse has index 4 here, while kMiaMaterial has it at 1. An index must therefore
// be looked up in the table of the kind that is being set.
constexpr ShaderRow kMiaPhenPolishedMetal[] = {
    {2, "diffuse", Color{255, 255, 255}},
    {4, "diffuse_weight", 0.0},
    {5, "reflectivity", 1.0},
    {15, "refr_ior", 8.0},
    {97, "bump"},
};

// Begins like polished metal, with a higher refr_ior, then adds gloss and samples. Index 15 stands
// before 7 and 8: rows keep the order of writing and must not be sorted by index.
constexpr ShaderRow kMiaPhenSatinatedMetal[] = {
    {2, "diffuse", Color{255, 255, 255}},
    {4, "diffuse_weight", 0.0},
    {5, "reflectivity", 1.0},
    {15, "refr_ior", 10.0},
    {7, "refl_gloss", 0.4},
    {8, "refl_gloss_samples", 32.0},
    {97, "bump"},
};

// The last two rows have index 0, so they stay at 0.0 whatever a host sends. In kCatNoise the same
// two names have indices of their own and can be set.
constexpr ShaderRow kMiaPhenAnisotropicMetal[] = {
    {2, "diffuse", Color{255, 255, 255}},
    {4, "diffuse_weight", 0.3},
    {6, "refl_color", Color{179, 178, 178}},
    {15, "refr_ior", 10.0},
    {21, "anisotropy", 0.13},
    {8, "refl_gloss_samples", 32.0},
    {97, "bump"},
    {0, "flatness", 0.0},
    {0, "global_scale", 0.0},
};

// A host can reach just these two rows; a parameter with another index, such as 2, has no row to
// change.
constexpr ShaderRow kMiaPhenClearGlass[] = {
    {15, "refr_ior", 1.45},
    {97, "bump"},
};

// Index 6 is refl_color in kMiaMaterial but refr_falloff_color here, and 36 likewise moves from
// the reflection's distance to the refraction's. The 1000.0 is in metres.
constexpr ShaderRow kMiaPhenColoredGlass[] = {
    {6, "refr_falloff_color", Color{230, 242, 230}},
    {36, "refr_falloff_dist", 1000.0},
    {15, "refr_ior", 1.45},
    {97, "bump"},
};

// Index 7 sets refr_gloss here, which is 14 in kMiaMaterial, whereas 8 still means the samples of
// the reflection.
constexpr ShaderRow kMiaPhenFrostedGlass[] = {
    {6, "refr_falloff_color", Color{255, 255, 255}},
    {36, "refr_falloff_dist", 1000.0},
    {15, "refr_ior", 1.45},
    {7, "refr_gloss", 0.7},
    {8, "refl_gloss_samples", 32.0},
    {97, "bump"},
};

// Scalars run from 0 to 1 where they are weights, but colours are whole numbers up to 255: 153 is
// a grey of 0.6.
constexpr ShaderRow kMiaPhenPolishedPlastic[] = {
    {2, "diffuse", Color{153, 153, 153}},
    {4, "diffuse_weight", 0.8},
    {6, "refl_color", Color{255, 255, 255}},
    {5, "reflectivity", 0.6},
    {15, "refr_ior", 2.0},
    {97, "bump"},
};

// The first five rows are those of polished plastic, except that refr_ior is 2.2 instead of 2.0.
// Gloss and samples are added before the bump.
constexpr ShaderRow kMiaPhenSoftPlastic[] = {
    {2, "diffuse", Color{153, 153, 153}},
    {4, "diffuse_weight", 0.8},
    {6, "refl_color", Color{255, 255, 255}},
    {5, "reflectivity", 0.6},
    {15, "refr_ior", 2.2},
    {7, "refr_gloss", 0.45},
    {8, "refl_gloss_samples", 16.0},
    {97, "bump"},
};

// Diffuse has index 66 here, not 2, and index 4 is the transparency, not a weight of diffuse. The
// refl_color row has neither an index nor a value, so it is void and out of a host's reach.
constexpr ShaderRow kMiaPhenReflectiveTranslucent[] = {
    {66, "diffuse", Color{255, 255, 255}},
    {67, "refr_trans_color", Color{255, 255, 255}},
    {4, "transparency", 0.8},
    {69, "refr_trans_weight", 0.5},
    {5, "reflectivity", 0.0},
    {15, "refr_ior", 1.3},
    {7, "refr_gloss", 1.0},
    {8, "refl_gloss_samples", 8.0},
    {97, "bump"},
    {0, "refl_color"},
};

// Indices 70 to 75 follow the order of the rows here; kMipCarPaint repeats these six rows with the
// same defaults.
constexpr ShaderRow kMipMetallicPaint[] = {
    {70, "ambient", Color{0, 0, 0}},
    {71, "base_color", Color{204, 27, 0}},
    {72, "edge_color", Color{0, 0, 0}},
    {73, "lit_color", Color{153, 0, 51}},
    {74, "spec_weight", 0.2},
    {75, "spec_exp", 60.0},
    {97, "bump"},
};

// Metallic paint with reflection and flakes added. Index 5, the reflectivity of other kinds, sets
// reflection_base_weight here.
constexpr ShaderRow kMipCarPaint[] = {
    {70, "ambient", Color{0, 0, 0}},
    {71, "base_color", Color{204, 27, 0}},
    {72, "edge_color", Color{0, 0, 0}},
    {73, "lit_color", Color{153, 0, 51}},
    {74, "spec_weight", 0.2},
    {75, "spec_exp", 60.0},
    {5, "reflection_base_weight", 0.2},
    {76, "reflection_edge_weight", 1.0},
    {77, "flake_color", Color{255, 255, 255}},
    {78, "flake_exp", 45.0},
    {79, "flake_density", 0.5},
    {80, "flake_scale", 0.04},
    {97, "bump"},
};

constexpr ShaderRow kMisssFastSimplePhen[] = {
    Text(81, "lightmap_group", "A"),
    {82, "lightmap_size", 100.0},
    {83, "samples", 128.0},
    {70, "ambient", Color{77, 76, 76}},
    {84, "overall_color", Color{255, 255, 255}},
    {2, "diffuse_color", Color{255, 255, 255}},
    {1, "diffuse_weight", 0.1},
    {85, "front_sss_color", Color{255, 255, 255}},
    {86, "front_sss_weight", 1.0},
    {87, "front_sss_radius", 40.0},
    {88, "back_sss_color", Color{255, 255, 255}},
    {89, "back_sss_weight", 1.0},
    {90, "back_sss_radius", 40.0},
    {91, "specular", Color{128, 127, 127}},
    {92, "exponent", 33.0},
    {93, "lightmap_gamma", 0.75},
    {94, "indirect", true},
    {95, "scatter_bias", 0.1},
    {96, "falloff", 2.0},
    {6, "refl_color", Color{255, 255, 255}},
    {5, "reflectivity", 0.0},
    {15, "ior", 2.0},
    {97, "bump"},
};

// Here bump is a scalar with index 1020, unlike the void bump with index 97 in other tables. From
// tex on, the rows equal those of kCatPhenTexture.
constexpr ShaderRow kCatPhenBump[] = {
    {1020, "bump", 10.0},
    {1021, "alpha", false},
    Texture(1008, "tex", "chessboard.jpg"),
    {1009, "type", 3},
    {1010, "offset_u", 0.0},
    {1011, "offset_v", 0.0},
    {1012, "scale_u", 1.0},
    {1013, "scale_v", 1.0},
    {1014, "angle", 0.0},
    {1015, "repeat_u", true},
    {1016, "repeat_v", true},
    {1017, "flip_u", false},
    {1018, "flip_v", false},
};

// The one value of its own is the radius; the bump row is void and has the index that the shaders
// use for it.
constexpr ShaderRow kMiaPhenRoundcorners[] = {
    {1019, "radius", 1.0},
    {97, "bump"},
};

// Indices 1008 to 1018 mean the same in each table that has them. The rows are repeated there, so
// a new default has to be entered in every one. The angle is in radians.
constexpr ShaderRow kCatPhenTexture[] = {
    Texture(1008, "tex", "chessboard.jpg"),
    {1009, "type", 3},
    {1010, "offset_u", 0.0},
    {1011, "offset_v", 0.0},
    {1012, "scale_u", 1.0},
    {1013, "scale_v", 1.0},
    {1014, "angle", 0.0},
    {1015, "repeat_u", true},
    {1016, "repeat_v", true},
    {1017, "flip_u", false},
    {1018, "flip_v", false},
};

// The coord row must spell out Vector, since its three zeros would otherwise not say whether they
// are a vector or a colour.
constexpr ShaderRow kCatNoise[] = {
    {1000, "color1", Color{140, 140, 140}},
    {1001, "color2", Color{115, 115, 115}},
    {1002, "global_scale", 0.2},
    {1003, "flatness", 0.9},
    {1004, "coord", Vector{0, 0, 0}},
};

// Three rows for the range of the scalar, 0.0 to 1.0 and not inverted, come before the same eleven
// rows as in kCatPhenTexture.
constexpr ShaderRow kCatPhenScalar[] = {
    {1005, "min", 0.0},
    {1006, "max", 1.0},
    {1007, "invert", false},
    Texture(1008, "tex", "chessboard.jpg"),
    {1009, "type", 3},
    {1010, "offset_u", 0.0},
    {1011, "offset_v", 0.0},
    {1012, "scale_u", 1.0},
    {1013, "scale_v", 1.0},
    {1014, "angle", 0.0},
    {1015, "repeat_u", true},
    {1016, "repeat_v", true},
    {1017, "flip_u", false},
    {1018, "flip_v", false},
};

// The rows of kCatPhenTexture without the file: where a texture lies, but not which one.
constexpr ShaderRow kCatTextureCoord[] = {
    {1009, "type", 3},
    {1010, "offset_u", 0.0},
    {1011, "offset_v", 0.0},
    {1012, "scale_u", 1.0},
    {1013, "scale_v", 1.0},
    {1014, "angle", 0.0},
    {1015, "repeat_u", true},
    {1016, "repeat_v", true},
    {1017, "flip_u", false},
    {1018, "flip_v", false},
};

// Types count from 1.
constexpr ShaderKind kKinds[] = {
    {"mia_material", kMiaMaterial},
    {"mia_phen_diffuse", kMiaPhenDiffuse},
    {"mia_phen_polished_metal", kMiaPhenPolishedMetal},
    {"mia_phen_satinated_metal", kMiaPhenSatinatedMetal},
    {"mia_phen_anisotropic_metal", kMiaPhenAnisotropicMetal},
    {"mia_phen_clear_glass", kMiaPhenClearGlass},
    {"mia_phen_colored_glass", kMiaPhenColoredGlass},
    {"mia_phen_frosted_glass", kMiaPhenFrostedGlass},
    {"mia_phen_polished_plastic", kMiaPhenPolishedPlastic},
    {"mia_phen_soft_plastic", kMiaPhenSoftPlastic},
    {"mia_phen_reflective_translucent", kMiaPhenReflectiveTranslucent},
    {"mip_metallic_paint", kMipMetallicPaint},
    {"mip_car_paint", kMipCarPaint},
    {"misss_fast_simple_phen", kMisssFastSimplePhen},
    {"cat_phen_bump", kCatPhenBump},
    {"mia_phen_roundcorners", kMiaPhenRoundcorners},
    {"cat_phen_texture", kCatPhenTexture},
    {"cat_noise", kCatNoise},
    {"cat_phen_scalar", kCatPhenScalar},
    {"cat_texture_coord", kCatTextureCoord},
};

// clang-format on

}  // namespace

// The result points into a constant table, so it stays valid for the whole run and must not be
// deleted.
const ShaderKind* FindShaderKind(KvWShaderType type) {
  // The enum can hold any int, so both ends are checked before the shift by one: type 20 gives
  // kKinds[19], while 0 and 21 give null.
  return type >= 1 && type <= int(std::size(kKinds)) ? &kKinds[type - 1] : nullptr;
}

}  // namespace norvlumo
