/*
 * Holds constant tables that describe kinds of shaders and their parameters, and looks things up
 * in them. A type number or a name leads to a kind, the kind to its rows, and the type of a value
 * to its form with the CATRma name and the attribute head. kKinds and kValueForms are indexed by
 * position, so the order of their lines carries meaning: a line put in between shifts the number
 * of all that follow. The tables are constexpr, so lookups need no set-up, and the pointers and
 * references returned stay valid while the program runs.
 */
#include "norvlumo/format/shader_tables.h"

#include <algorithm>
#include <iterator>

namespace norvlumo {
namespace {

// Every row with this index has kNone as the writer's default. Some still carry a default for the
// reader, so such a row cannot be dropped as empty.
constexpr int kNotWritten = ShaderRow::kNotWritten;
// Fills either default column where there is no value. It does not imply kNotWritten: most rows
// for bump have kNone in both columns and yet the index 97.
constexpr ShaderValue kNone;

// Channels run from 0 to 255. The writer's defaults leave the intensity at 0, while the reader's
// give the largest channel divided by 255, rounded to two places: for 179, 153, 128 that is 179 /
// 255 = 0.702, so 0.7. Whoever changes a reader's color has to work out its intensity anew, since
// nothing here derives it.
constexpr ShaderValue Color(double red, double green, double blue, double intensity = 0) {
  return {kColorValue, {red, green, blue, intensity}};
}
// Gives three numbers where Color gives four; the type, not the numbers, tells the two apart.
constexpr ShaderValue Vector(double x, double y, double z) { return {kVectorValue, {x, y, z}}; }
// The empty braces stand in the place of the numbers, so that the text reaches the member after
// them.
constexpr ShaderValue Text(const char* text) { return {kStringValue, {}, text}; }
// The file name goes into the same member as the text of Text. Only kTextureValue marks it as a
// file, so code has to look at the type before it uses the text.
constexpr ShaderValue Texture(const char* file) { return {kTextureValue, {}, file}; }

// A row a line: index, name, the writer's default, display name, the reader's default.
// clang-format off
constexpr ShaderRow kMiaMaterial[] = {
    {1, "diffuse_weight", 1.0, "Diffuse Weight", 1.0},
    {2, "diffuse", Color(255, 255, 255), "Diffuse Color", Color(255, 255, 255, 1.0)},
    {3, "diffuse_roughness", 1.0, "Diffuse Roughness", 1.0},
    {5, "reflectivity", 0.6, "Reflectivity", 0.6},
    {6, "refl_color", Color(255, 255, 255), "Reflectivity Color", Color(255, 255, 255, 1.0)},
    {7, "refl_gloss", 1.0, "Reflectivity Glossiness", 1.0},
    {8, "refl_gloss_samples", 8.0, "Reflectivity Glossiness Samples", 8},
    {9, "refl_interpolate", false, "Reflectivity Interpolation", 0},
    {10, "refl_hl_only", false, "Highlights only", 0},
    {11, "refl_is_metal", false, "Metal", 0},
    {12, "transparency", 0.0, "Transparency", 0.0},
    {13, "refr_color", Color(255, 255, 255), "Transparency Color", Color(255, 255, 255, 1.0)},
    {14, "refr_gloss", 1.0, "Transparency Glossiness", 1.0},
    {15, "refr_ior", 1.4, "IOR", 1.4},
    {16, "refr_gloss_samples", 8.0, "Transparency Glossiness Samples", 8},
    {17, "refr_interpolate", false, "Transparency Interpolation", 0},
    {18, "refr_translucency", false, "Translucency", 0},
    {19, "refr_trans_color", Color(179, 153, 128), "Translucency Color", Color(179, 153, 128, 0.7)},
    {20, "refr_trans_weight", 0.5, "Translucency Weight", 0.5},
    {21, "anisotropy", 1.0, "Anisotrophy", 1.0},
    {22, "anisotropy_rotation", 1.0, "Anisotropy Rotation", 1.0},
    {23, "anisotropy_channel", false, "anisotropy_channel", kNone},
    {24, "brdf_fresnel", false, "BRDF fresnel", 0},
    {25, "brdf_0_degree_refl", 0.2, "BRDF Facing Reflectivity", 0.2},
    {26, "brdf_90_degree_refl", 1.0, "BRDF Grazing Reflectivity", 1.0},
    {27, "brdf_curve", 5.0, "BRDF Curve", 5.0},
    {28, "brdf_conserve_energy", true, "BRDF Conserve Energy", 1},
    {29, "intr_grid_density", 2.0, "Interpolation Grid Density", 2},
    {30, "intr_refl_samples", 2.0, "Interpolation Reflectivity Samples", 2},
    {31, "intr_refl_ddist_on", false, "Use Reflectivity Detail Distance", 0},
    {32, "intr_refl_ddist", 0.0, "Reflectivity Detail Distance", 0.0},
    {33, "intr_refr_samples", 2.0, "Interpolation Refraction Samples", 2},
    {34, "single_env_sample", false, "Single Environment Sample", 0},
    {35, "refl_falloff_on", false, "Reflectivity Falloff", 0},
    {36, "refl_falloff_dist", 0.0, "Reflectivity Falloff Distance", 0.0},
    {37, "refl_falloff_color_on", false, "Use Reflectivity Falloff Color", 0},
    {38, "refl_falloff_color", Color(0, 0, 0), "Reflectivity Falloff Color", Color(0, 0, 0, 0.0)},
    {39, "refl_depth", 5.0, "Reflectivity Trace Depth", 5},
    {40, "refl_cutoff", 0.01, "Reflectivity Cutoff", 0.01},
    {41, "refr_falloff_on", false, "Transparency Falloff", 0},
    {42, "refr_falloff_dist", 0.0, "Transparency Falloff Distance", 0.0},
    {43, "refr_falloff_color_on", false, "Use Transparency Falloff Color", 0},
    {44, "refr_falloff_color", Color(0, 0, 0), "Transparency Falloff Color", Color(0, 0, 0, 0.0)},
    {45, "refr_depth", 5.0, "Transparency Trace Depth", 5},
    {46, "refr_cutoff", 0.01, "Transparency Cutoff", 0.01},
    {47, "indirect_multiplier", 1.0, "Indirect Illumination Multiplier", 1.0},
    {48, "fg_quality", 1.0, "FG Quality", 1.0},
    {49, "fg_quality_w", 1.0, "FG Quality Weight", 1.0},
    {50, "ao_on", false, "Ambient Occlusion", 0},
    {51, "ao_samples", 16.0, "AO Samples", 16},
    {52, "ao_distance", 10.0, "AO Distance", 10.0},
    {53, "ao_dark", Color(51, 51, 51), "AO Dark", Color(51, 51, 51, 0.2)},
    {54, "ao_ambient", Color(51, 51, 51), "AO Ambient", Color(51, 51, 51, 0.2)},
    {55, "ao_do_details", true, "AO Indirect Illumination Details", 1},
    {0, "thin_walled", false, "thin_walled", kNone},
    {56, "no_visible_area_hl", false, "No Visible Area Highlights", 1},
    {57, "skip_inside_refl", true, "Skip Inside Reflections", 1},
    {58, "do_refractive_caustics", false, "Do Refractive Caustics", 0},
    {59, "backface_cull", false, "Backface Culling", 0},
    {60, "propagate_alpha", false, "Propagate Alpha", 0},
    {61, "hl_vs_refl_balance", 1.0, "Highlight vs Reflectivity Balance", 1.0},
    {62, "cutout_opacity", 1.0, "Cutout Opacity", 1.0},
    {63, "additional_color", Color(0, 0, 0), "Additional Color", Color(0, 0, 0, 0.0)},
    {97, "bump", kNone, "Bump", kNone},
    {64, "no_diffuse_bump", false, "No Diffuse Bump", 0},
    {0, "mode", false, "mode", kNone},
};

// Indices are shared between kinds: 2 and 3 mean the same parameters as in kMiaMaterial, and 97 is
// bump wherever it occurs. The defaults are the kind's own, here a roughness of 0.3 instead of
// 1.0.
constexpr ShaderRow kMiaPhenDiffuse[] = {
    {2, "diffuse", Color(128, 127, 127), "Color", Color(128, 127, 127, 0.5)},
    {3, "diffuse_roughness", 0.3, "Roughness", 0.3},
    {97, "bump", kNone, "Bump", kNone},
};

// diffuse_weight has the index 4 here and in the other mia_phen tables that list it, but 1 in
// kMiaMaterial. An index therefore has to be taken from the table of the kind at hand, not found
// by name in another.
constexpr ShaderRow kMiaPhenPolishedMetal[] = {
    {2, "diffuse", Color(255, 255, 255), "Color", Color(255, 255, 255, 1.0)},
    {4, "diffuse_weight", 0.0, "Diffuse Level", 0.0},
    {5, "reflectivity", 1.0, "Reflectivity", 1.0},
    {15, "refr_ior", 8.0, "IOR", 8.0},
    {97, "bump", kNone, "Bump", kNone},
};

// The rows are not sorted by index: 15 comes before 7 and 8. A search by index has to go through
// them one by one.
constexpr ShaderRow kMiaPhenSatinatedMetal[] = {
    {2, "diffuse", Color(255, 255, 255), "Color", Color(255, 255, 255, 1.0)},
    {4, "diffuse_weight", 0.0, "Diffuse Level", 0.0},
    {5, "reflectivity", 1.0, "Reflectivity", 1.0},
    {15, "refr_ior", 10.0, "IOR", 10.0},
    {7, "refl_gloss", 0.4, "Glossiness", 0.4},
    {8, "refl_gloss_samples", 32.0, "Glossy Samples", 32},
    {97, "bump", kNone, "Bump", kNone},
};

// The last two rows both have the index 0, as thin_walled and mode do in kMiaMaterial. 0 therefore
// identifies no parameter, and such rows can be told apart only by name. They have no default for
// the reader, and their display name repeats the name.
constexpr ShaderRow kMiaPhenAnisotropicMetal[] = {
    {2, "diffuse", Color(255, 255, 255), "Color", Color(255, 255, 255, 1.0)},
    {4, "diffuse_weight", 0.3, "Diffuse Level", 0.3},
    {6, "refl_color", Color(179, 178, 178), "Reflection Color", Color(179, 178, 178, 0.7)},
    {15, "refr_ior", 10.0, "IOR", 10.0},
    {21, "anisotropy", 0.13, "Anisotrophy", 0.13},
    {8, "refl_gloss_samples", 32.0, "Glossy Samples", 32},
    {97, "bump", kNone, "Bump", kNone},
    {0, "flatness", 0.0, "flatness", kNone},
    {0, "global_scale", 0.0, "global_scale", kNone},
};

// The shortest sort of table, with one parameter beside bump. What else kMiaMaterial lists is not
// a parameter of this kind.
constexpr ShaderRow kMiaPhenClearGlass[] = {
    {15, "refr_ior", 1.45, "IOR", 1.45},
    {97, "bump", kNone, "Bump", kNone},
};

// The same names have other indices than in kMiaMaterial: refr_falloff_color is 6 here and 44
// there, refr_falloff_dist 36 here and 42 there, where 6 and 36 belong to refl_color and
// refl_falloff_dist. The distance also shows that the two default columns are independent: 1000
// for the writer, 10000 for the reader.
constexpr ShaderRow kMiaPhenColoredGlass[] = {
    {6, "refr_falloff_color", Color(230, 242, 230), "Color", Color(230, 242, 230, 0.95)},
    {36, "refr_falloff_dist", 1000.0, "Falloff Distance", 10000.0},
    {15, "refr_ior", 1.45, "IOR", 1.45},
    {97, "bump", kNone, "Bump", kNone},
};

// Two rows are displayed as "Glossy Samples": refl_gloss_samples with index 8, and
// refr_gloss_samples, which is kNotWritten. Both give the reader 32. A display name is thus no key
// within a kind, but the name is.
constexpr ShaderRow kMiaPhenFrostedGlass[] = {
    {6, "refr_falloff_color", Color(255, 255, 255), "Color", Color(255, 255, 255, 1.0)},
    {36, "refr_falloff_dist", 1000.0, "Falloff Distance", 10000.0},
    {15, "refr_ior", 1.45, "IOR", 1.45},
    {7, "refr_gloss", 0.7, "Glossiness", 0.7},
    {8, "refl_gloss_samples", 32.0, "Glossy Samples", 32},
    {97, "bump", kNone, "Bump", kNone},
    {kNotWritten, "refr_gloss_samples", kNone, "Glossy Samples", 32},
};

constexpr ShaderRow kMiaPhenPolishedPlastic[] = {
    {2, "diffuse", Color(153, 153, 153), "Diffuse Color", Color(153, 153, 153, 0.6)},
    {4, "diffuse_weight", 0.8, "Diffuse Level", 0.8},
    {6, "refl_color", Color(255, 255, 255), "Reflection Color", Color(255, 255, 255, 1.0)},
    {5, "reflectivity", 0.6, "Reflectivity", 0.6},
    {15, "refr_ior", 2.0, "IOR", 2.0},
    {97, "bump", kNone, "Bump", kNone},
};

// refr_gloss holds the index 7, which is refl_gloss in kMiaMaterial and kMiaPhenSatinatedMetal.
// refl_gloss itself is kNotWritten here, but has the same display name and gives the reader the
// same 0.45.
constexpr ShaderRow kMiaPhenSoftPlastic[] = {
    {2, "diffuse", Color(153, 153, 153), "Diffuse Color", Color(153, 153, 153, 0.6)},
    {4, "diffuse_weight", 0.8, "Diffuse Level", 0.8},
    {6, "refl_color", Color(255, 255, 255), "Reflection Color", Color(255, 255, 255, 1.0)},
    {5, "reflectivity", 0.6, "Reflectivity", 0.6},
    {15, "refr_ior", 2.2, "IOR", 2.2},
    {7, "refr_gloss", 0.45, "Glossiness", 0.45},
    {8, "refl_gloss_samples", 16.0, "Glossy Samples", 16},
    {97, "bump", kNone, "Bump", kNone},
    {kNotWritten, "refl_gloss", kNone, "Glossiness", 0.45},
};

// Here index 4 is transparency, not diffuse_weight, and diffuse has 66 instead of 2. refl_color
// and refl_gloss both lack a default for the writer, but differ in kind: the first has the index
// 0, the second is kNotWritten and still gives the reader 1.0.
constexpr ShaderRow kMiaPhenReflectiveTranslucent[] = {
    {66, "diffuse", Color(255, 255, 255), "Front Color", Color(255, 255, 255, 1.0)},
    {67, "refr_trans_color", Color(255, 255, 255), "Back Color", Color(255, 255, 255, 1.0)},
    {4, "transparency", 0.8, "Transparency", 0.8},
    {69, "refr_trans_weight", 0.5, "Attenuation", 0.5},
    {5, "reflectivity", 0.0, "Reflectivity", 0.0},
    {15, "refr_ior", 1.3, "IOR", 1.3},
    {7, "refr_gloss", 1.0, "Glossiness", 1.0},
    {8, "refl_gloss_samples", 8.0, "Glossy Samples", 8},
    {97, "bump", kNone, "Bump", kNone},
    {0, "refl_color", kNone, "refl_color", kNone},
    {kNotWritten, "refl_gloss", kNone, "Glossiness", 1.0},
};

// The green of base_color is 27 for the writer and 26 for the reader, here as in kMipCarPaint, so
// one column must not be filled by copying the other.
constexpr ShaderRow kMipMetallicPaint[] = {
    {70, "ambient", Color(0, 0, 0), "Ambient", Color(0, 0, 0, 0.0)},
    {71, "base_color", Color(204, 27, 0), "Base Color", Color(204, 26, 0, 0.8)},
    {72, "edge_color", Color(0, 0, 0), "Edge Color", Color(0, 0, 0, 0.0)},
    {73, "lit_color", Color(153, 0, 51), "Light Tone Color", Color(153, 0, 51, 0.6)},
    {74, "spec_weight", 0.2, "Specular", 0.2},
    {75, "spec_exp", 60.0, "Shininess", 60.0},
    {97, "bump", kNone, "Bump", kNone},
    {kNotWritten, "flake_bump", kNone, "flake_bump", kNone},
};

// The first six rows equal those of kMipMetallicPaint in index and defaults, and have to be
// changed together with them. Index 5, elsewhere reflectivity, goes with the name
// reflection_base_weight here; the display name stays "Reflectivity".
constexpr ShaderRow kMipCarPaint[] = {
    {70, "ambient", Color(0, 0, 0), "Ambient", Color(0, 0, 0, 0.0)},
    {71, "base_color", Color(204, 27, 0), "Base Color", Color(204, 26, 0, 0.8)},
    {72, "edge_color", Color(0, 0, 0), "Edge Color", Color(0, 0, 0, 0.0)},
    {73, "lit_color", Color(153, 0, 51), "Light Tone Color", Color(153, 0, 51, 0.6)},
    {74, "spec_weight", 0.2, "Specular", 0.2},
    {75, "spec_exp", 60.0, "Shininess", 60.0},
    {5, "reflection_base_weight", 0.2, "Reflectivity", 0.2},
    {76, "reflection_edge_weight", 1.0, "Edge Reflectivity", 1.0},
    {77, "flake_color", Color(255, 255, 255), "Flake Color", Color(255, 255, 255, 1.0)},
    {78, "flake_exp", 45.0, "Flake Exponent", 45.0},
    {79, "flake_density", 0.5, "Flake Density", 0.5},
    {80, "flake_scale", 0.04, "Flake Scale", 0.04},
    {97, "bump", kNone, "Bump", kNone},
};

// Some parameters keep a common index under another name: 2 is diffuse_color instead of diffuse,
// 15 is ior instead of refr_ior. diffuse_weight has 1 as in kMiaMaterial, not 4. lightmap_group is
// the only row with a Text default, and the reader has none for it. mode is kNotWritten here, but
// has the index 0 in kMiaMaterial.
constexpr ShaderRow kMisssFastSimplePhen[] = {
    {81, "lightmap_group", Text("A"), "LightMap Group", kNone},
    {82, "lightmap_size", 100.0, "LightMap Size", 100.0},
    {83, "samples", 128.0, "Samples", 128},
    {70, "ambient", Color(77, 76, 76), "Ambient", Color(77, 76, 76, 0.3)},
    {84, "overall_color", Color(255, 255, 255), "Overall Color", Color(255, 255, 255, 1.0)},
    {2, "diffuse_color", Color(255, 255, 255), "Diffuse Color", Color(255, 255, 255, 1.0)},
    {1, "diffuse_weight", 0.1, "Diffuse Weight", 0.1},
    {85, "front_sss_color", Color(255, 255, 255), "Front Scatter Color", Color(255, 255, 255, 1.0)},
    {86, "front_sss_weight", 1.0, "Front Scatter Weight", 1.0},
    {87, "front_sss_radius", 40.0, "Front Scatter Radius", 40.0},
    {88, "back_sss_color", Color(255, 255, 255), "Back Scatter Color", Color(255, 255, 255, 1.0)},
    {89, "back_sss_weight", 1.0, "Back Scatter Weight", 1.0},
    {90, "back_sss_radius", 40.0, "Back Scatter Radius", 40.0},
    {91, "specular", Color(128, 127, 127), "Specular Color", Color(128, 127, 127, 0.5)},
    {92, "exponent", 33.0, "Specular Exponent", 33.0},
    {93, "lightmap_gamma", 0.75, "Lightmap Gamma Curve", 0.75},
    {94, "indirect", true, "Indirect Illumination", 1},
    {95, "scatter_bias", 0.1, "Scatter Bias", 0.1},
    {96, "falloff", 2.0, "Fallof", 2.0},
    {6, "refl_color", Color(255, 255, 255), "Reflection Color", Color(255, 255, 255, 1.0)},
    {5, "reflectivity", 0.0, "Reflectivity", 0.0},
    {15, "ior", 2.0, "IOR", 2.0},
    {97, "bump", kNone, "Bump", kNone},
    {kNotWritten, "back_sss_depth", kNone, "back_sss_depth", kNone},
    {kNotWritten, "depthmap", kNone, "depthmap", kNone},
    {kNotWritten, "lightmap", kNone, "lightmap", kNone},
    {kNotWritten, "mode", kNone, "mode", kNone},
    {kNotWritten, "scale_conversion", kNone, "scale_conversion", kNone},
    {kNotWritten, "screen_composit", kNone, "screen_composit", kNone},
};

// bump is a number here, the height with index 1020 and default 10, and not the row with index 97
// and no value that other kinds have under this name. The rows from 1009 to 1018 stand with equal
// defaults in kCatPhenTexture, kCatPhenScalar and kCatTextureCoord too, so a change to the mapping
// concerns four tables.
constexpr ShaderRow kCatPhenBump[] = {
    {1020, "bump", 10.0, "Height", 10.0},
    {1021, "alpha", false, "Use Alpha", 0},
    {1008, "tex", Texture("chessboard.jpg"), "Texture", kNone},
    {1009, "type", 3, "Mapping", 3},
    {1010, "offset_u", 0.0, "Offset U", 0.0},
    {1011, "offset_v", 0.0, "Offset V", 0.0},
    {1012, "scale_u", 1.0, "Scale U", 1.0},
    {1013, "scale_v", 1.0, "Scale V", 1.0},
    {1014, "angle", 0.0, "Angle", 0.0},
    {1015, "repeat_u", true, "Repeat U", 1},
    {1016, "repeat_v", true, "Repeat V", 1},
    {1017, "flip_u", false, "Flip U", 0},
    {1018, "flip_v", false, "Flip V", 0},
    {kNotWritten, "matrix", kNone, "matrix", kNone},
    {kNotWritten, "step", kNone, "step", kNone},
};

// Has a bump of its own with index 97, although the kind itself yields a vector, as kCatPhenBump
// does.
constexpr ShaderRow kMiaPhenRoundcorners[] = {
    {1019, "radius", 1.0, "Radius", 1.0},
    {97, "bump", kNone, "Bump", kNone},
};

// invert, max and min are kNotWritten here, whereas kCatPhenScalar gives them indices. The
// reader's defaults are the same in both, 0, 1.0 and 0.0. For tex the writer has a file name and
// the reader nothing.
constexpr ShaderRow kCatPhenTexture[] = {
    {1008, "tex", Texture("chessboard.jpg"), "Texture", kNone},
    {1009, "type", 3, "Mapping", 3},
    {1010, "offset_u", 0.0, "Offset U", 0.0},
    {1011, "offset_v", 0.0, "Offset V", 0.0},
    {1012, "scale_u", 1.0, "Scale U", 1.0},
    {1013, "scale_v", 1.0, "Scale V", 1.0},
    {1014, "angle", 0.0, "Angle", 0.0},
    {1015, "repeat_u", true, "Repeat U", 1},
    {1016, "repeat_v", true, "Repeat V", 1},
    {1017, "flip_u", false, "Flip U", 0},
    {1018, "flip_v", false, "Flip V", 0},
    {kNotWritten, "invert", kNone, "Invert", 0},
    {kNotWritten, "matrix", kNone, "matrix", kNone},
    {kNotWritten, "max", kNone, "Max", 1.0},
    {kNotWritten, "min", kNone, "Min", 0.0},
};

// coord is the only row with a Vector default. The reader has none for it, so the zeros are the
// writer's alone. global_scale and flatness have indices of their own here, while in
// kMiaPhenAnisotropicMetal both have 0.
constexpr ShaderRow kCatNoise[] = {
    {1000, "color1", Color(140, 140, 140), "Color1", Color(140, 140, 140, 0.55)},
    {1001, "color2", Color(115, 115, 115), "Color2", Color(115, 115, 115, 0.45)},
    {1002, "global_scale", 0.2, "Global Scale", 0.2},
    {1003, "flatness", 0.9, "Flatness", 0.9},
    {1004, "coord", Vector(0, 0, 0), "coord", kNone},
    {kNotWritten, "use_coord", kNone, "use_coord", kNone},
};

// min, max and invert come before the texture rows and have the indices 1005 to 1007, just below
// 1008 for tex. matrix remains kNotWritten, as in the other tables with a mapping.
constexpr ShaderRow kCatPhenScalar[] = {
    {1005, "min", 0.0, "Min", 0.0},
    {1006, "max", 1.0, "Max", 1.0},
    {1007, "invert", false, "Invert", 0},
    {1008, "tex", Texture("chessboard.jpg"), "Texture", kNone},
    {1009, "type", 3, "Mapping", 3},
    {1010, "offset_u", 0.0, "Offset U", 0.0},
    {1011, "offset_v", 0.0, "Offset V", 0.0},
    {1012, "scale_u", 1.0, "Scale U", 1.0},
    {1013, "scale_v", 1.0, "Scale V", 1.0},
    {1014, "angle", 0.0, "Angle", 0.0},
    {1015, "repeat_u", true, "Repeat U", 1},
    {1016, "repeat_v", true, "Repeat V", 1},
    {1017, "flip_u", false, "Flip U", 0},
    {1018, "flip_v", false, "Flip V", 0},
    {kNotWritten, "matrix", kNone, "matrix", kNone},
};

// Only the mapping rows 1009 to 1018 have an index. tex, which has 1008 in the three other tables
// with a mapping, is kNotWritten here and has no default file.
constexpr ShaderRow kCatTextureCoord[] = {
    {1009, "type", 3, "Mapping", 3},
    {1010, "offset_u", 0.0, "Offset U", 0.0},
    {1011, "offset_v", 0.0, "Offset V", 0.0},
    {1012, "scale_u", 1.0, "Scale U", 1.0},
    {1013, "scale_v", 1.0, "Scale V", 1.0},
    {1014, "angle", 0.0, "Angle", 0.0},
    {1015, "repeat_u", true, "Repeat U", 1},
    {1016, "repeat_v", true, "Repeat V", 1},
    {1017, "flip_u", false, "Flip U", 0},
    {1018, "flip_v", false, "Flip V", 0},
    {kNotWritten, "invert", kNone, "Invert", 0},
    {kNotWritten, "matrix", kNone, "matrix", kNone},
    {kNotWritten, "max", kNone, "Max", 1.0},
    {kNotWritten, "min", kNone, "Min", 0.0},
    {kNotWritten, "tex", kNone, "Texture", kNone},
};

// By KvWShaderType, from 1.
constexpr ShaderKind kKinds[] = {
    {"mia_material", 0x25, kColorValue, 12, kMiaMaterial},
    {"mia_phen_diffuse", 0x0B, kColorValue, 0, kMiaPhenDiffuse},
    {"mia_phen_polished_metal", 0x0C, kColorValue, 1, kMiaPhenPolishedMetal},
    {"mia_phen_satinated_metal", 0x0D, kColorValue, 2, kMiaPhenSatinatedMetal},
    {"mia_phen_anisotropic_metal", 0x0E, kColorValue, 3, kMiaPhenAnisotropicMetal},
    {"mia_phen_clear_glass", 0x0F, kColorValue, 4, kMiaPhenClearGlass},
    {"mia_phen_colored_glass", 0x11, kColorValue, 5, kMiaPhenColoredGlass},
    {"mia_phen_frosted_glass", 0x10, kColorValue, 6, kMiaPhenFrostedGlass},
    {"mia_phen_polished_plastic", 0x12, kColorValue, 7, kMiaPhenPolishedPlastic},
    {"mia_phen_soft_plastic", 0x13, kColorValue, 8, kMiaPhenSoftPlastic},
    {"mia_phen_reflective_translucent", 0x14, kColorValue, 9, kMiaPhenReflectiveTranslucent},
    {"mip_metallic_paint", 0x15, kColorValue, 10, kMipMetallicPaint},
    {"mip_car_paint", 0x16, kColorValue, 11, kMipCarPaint},
    {"misss_fast_simple_phen", 0x27, kColorValue, 13, kMisssFastSimplePhen},
    {"cat_phen_bump", 0x18, kVectorValue, 101, kCatPhenBump},
    {"mia_phen_roundcorners", 0x23, kVectorValue, 102, kMiaPhenRoundcorners},
    {"cat_phen_texture", 0x17, kColorValue, 103, kCatPhenTexture},
    {"cat_noise", 0x2A, kScalarValue, 104, kCatNoise},
    {"cat_phen_scalar", 0x24, kScalarValue, 105, kCatPhenScalar},
    {"cat_texture_coord", 0x29, kVectorValue, 100, kCatTextureCoord},
};
// clang-format on

// By ShaderValueType, from 1.
constexpr ShaderValueForm kValueForms[] = {
    {"CATRmaVoid", 0x0A, {}},
    {"CATRmaInteger", 0x04, {47, kInteger}},
    {"CATRmaBoolean", 0x05, {1, kBoolean}},
    {"CATRmaScalar", 0x03, {0, kSource | kReal}},
    {"CATRmaString", 0x2B, {1, kString}},
    {"CATRmaColor", 0x06, {90, kList | kReal}},
    {"CATRmaTexture", 0x07, {4, kLink | kFlag40}},
    {"CATRmaVector", 0x09, {18, kList | kReal}},
};

}  // namespace

// Counts from 1: type 1 gives the first line of kKinds, mia_material, and 20 the last,
// cat_texture_coord. 0, a negative type and 21 give nullptr, so callers have to test the result.
const ShaderKind* FindShaderKind(int type) {
  // The range is tested before the table is touched. std::ssize is signed, so a negative type is
  // compared as such and not turned into a large unsigned number.
  return type >= 1 && type <= std::ssize(kKinds) ? &kKinds[type - 1] : nullptr;
}

// Goes through kKinds from the front and compares whole names, with case. The names there all
// differ, so at most one line fits, and its place plus 1 is the number the other overload takes.
const ShaderKind* FindShaderKind(std::string_view name) {
  const auto* found = std::ranges::find(kKinds, name, &ShaderKind::name);
  // The end of the array is no element, so it is turned into nullptr, the same answer that the
  // lookup by number gives for an unknown type.
  return found == std::end(kKinds) ? nullptr : found;
}

// Subtracting kVoidValue makes the enumerator an index, so kVoidValue gives the first line,
// CATRmaVoid. The type has to be one of those with a line in kValueForms, and the lines have to
// keep the order of the enumerators; nothing is checked here. A number from a document has to be
// tested before it becomes a ShaderValueType.
const ShaderValueForm& FormOfShaderValue(ShaderValueType type) { return kValueForms[type - kVoidValue]; }

// The way back from the CATRma name to the type. An unknown name gives an empty optional rather
// than kVoidValue, which is the proper answer for "CATRmaVoid".
std::optional<ShaderValueType> FindShaderValueType(std::string_view name) {
  const auto* found = std::ranges::find(kValueForms, name, &ShaderValueForm::name);
  // Has to come before the subtraction below, which for the end of the table would yield a number
  // one beyond the last type.
  if (found == std::end(kValueForms)) return std::nullopt;
  // The place in the table is added to kVoidValue: "CATRmaScalar" stands at place 3, so the result
  // is kVoidValue + 3. FormOfShaderValue undoes this and returns the same line.
  return static_cast<ShaderValueType>(kVoidValue + (found - kValueForms));
}

}  // namespace norvlumo
