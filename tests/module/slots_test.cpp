// Hosts that were built once call operations by their place in the table of virtual functions.
#include <gtest/gtest.h>

#include <array>
#include <bit>
#include <cstddef>

#include "norvlumo/norvlumo.h"

// On x86 with the Itanium C++ ABI, a pointer to a virtual member holds its offset in the table plus 1.
#if defined(__GXX_ABI_VERSION) && defined(__x86_64__)

namespace norvlumo::testing {
namespace {

// The destructor has two entries; it counts as place 0.
std::size_t Place(auto operation) {
  // A pointer to a virtual member fills two words, of which the first holds the byte offset plus
  // 1. The division drops that 1, and the subtraction folds the two destructor entries into place
  // 0. The first operation after them has the offset 16, stored as 17: 17 / 8 is 2, and 2 - 1
  // gives place 1.
  return std::bit_cast<std::array<std::size_t, 2>>(operation)[0] / sizeof(void*) - 1;
}

// Takes operations of differing types as a pack and turns each into its place. The expected place
// is raised before each comparison, so the first operation must stand at 1 and each later one
// directly behind its predecessor. A function inserted in the middle makes every check after it
// fail. One that is added behind the last operation goes unnoticed until it is listed here.
void ExpectInThisOrder(auto... operations) {
  std::size_t expected = 0;
  for (const std::size_t place : {Place(operations)...}) EXPECT_EQ(place, ++expected);
}

// Picks one overload by its parameters, since the address of an overloaded member is ambiguous
// until a target type is given.
template <typename... Arguments>
using With = int (CCatV5Module::*)(Arguments...);

// The order of this list is what hosts that are already built rely on. Inserting, removing or
// swapping a virtual function in the module would send their calls to another function.
TEST(Slots, OfTheModule) {
  using M = CCatV5Module;
  // Overloads have places of their own: CreateV5File with four parameters stands at 1, the one
  // with two parameters at 2, and CloseV5File follows at 3.
  ExpectInThisOrder(
      With<const char*, const char*, int&, bool>(&M::CreateV5File), With<const char*, bool>(&M::CreateV5File),
      &M::CloseV5File, &M::AddExistingComponent, &M::SetComponentColor, &M::SetComponentVisibility,
      &M::SetComponentTransparency, &M::SetComponentLineType, &M::SetComponentLineThickness,
      &M::EnableVisualization, &M::SetBoundingSphere, &M::CreateFilter, &M::SetFileProperties,
      &M::SetDefaultPlanesOff, &M::CreateV5LogFile, &M::InitializeCATPart, &M::InitializeCATProduct,
      &M::ProcessScenes, &M::CreateCurrentBody, &M::SetCurrentBody, &M::InitializeCATCGR, &M::CreateLayers,
      &M::GetDatumElementID, With<KvWProductNamedView*>(&M::CreateNamedView),
      With<KvWPartNamedView*>(&M::CreateNamedView), &M::SetComponentMaterial, &M::CreateSection,
      &M::GetSubCompData, &M::FreeSubCompData, &M::SetSubCompColor, &M::SetSubCompTransparency,
      &M::SetSubCompVisibility, &M::SetSubCompLineType, &M::SetSubCompLineThickness, &M::SetPreview,
      &M::ConvertUnicodeToUTF8String, &M::KvWMemoryFree, &M::ValidateUTF8String, &M::CreateScene,
      &M::CreateSelectionSet, &M::CreateCapture, &M::UpdateCaptureWithBodies,
      &M::UpdateCaptureWithAnnotations, &M::PublishBody, &M::SetComponentProductProp,
      &M::SetComponentInstanceName, &M::SetSubCompTransformationMatrix, &M::CreateV5CATPart,
      &M::CreateV5CATProduct, &M::CreateV5Cgr, &M::CloseV5CATPart, &M::CloseV5CATProduct, &M::CloseV5CATCgr,
      &M::SetParameterDetails, With<KvWDrwDatumTarget*>(&M::SetAnnotation),
      With<KvWDrwDatumElement*>(&M::SetAnnotation), With<KvWDrwRoughness*>(&M::SetAnnotation),
      With<KvWDrwGeometricalTolerance*>(&M::SetAnnotation),
      With<KvWDrwNoteObjectAttribute*>(&M::SetAnnotation), With<KvWDrwFlagNote*>(&M::SetAnnotation),
      With<KvWDrwText*>(&M::SetAnnotation), &M::SetDefaultCameraView, &M::CreateLinkedMaterialDoc,
      &M::AddMaterialToLinkedFile, &M::SetBodyLevelParameter);
}

// The same rule for the part, whose operations are also called through its table.
TEST(Slots, OfAPart) {
  using P = CKvWCATPart;
  // No operation here needs a cast, because the annotation setters have separate names instead of
  // overloads.
  ExpectInThisOrder(&P::CreateKvWEntity, &P::RemoveEntity, &P::SetDefaultPlanesOff, &P::CreateBody,
                    &P::CreateLayers, &P::GetDatumElementID, &P::CreateNamedView, &P::SetPreview,
                    &P::CreateSelectionSet, &P::CreateCapture, &P::UpdateCaptureWithBodies,
                    &P::UpdateCaptureWithAnnotations, &P::PublishBody, &P::CreateFilter,
                    &P::SetFileProperties, &P::SetParameterDetails, &P::SetAnnotationDatumTarget,
                    &P::SetAnnotationDatumElement, &P::SetAnnotationRoughness,
                    &P::SetAnnotationGeometricalTolerance, &P::SetAnnotationNoteObjectAttribute,
                    &P::SetAnnotationFlagNote, &P::SetAnnotationText, &P::SetDefaultCameraView,
                    &P::CreateLinkedMaterialDoc, &P::AddMaterialToLinkedFile, &P::SetBodyLevelParameter);
}

}  // namespace
}  // namespace norvlumo::testing

#endif
