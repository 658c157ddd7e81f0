// Stands in for operations that are being written, so that everything links meanwhile. Each refuses. A
// definition elsewhere takes the place of the one here; remove the row with it.
#include <stdexcept>

#include "norvlumo/part/part_document.h"
#include "norvlumo/session/session_state.h"

#define PENDING [[gnu::weak]]

class CCatV5Material {};

namespace {
[[noreturn]] void Refuse() { throw std::logic_error("not written yet"); }
}  // namespace

// clang-format off
PENDING int CCatiaV5File::CreateV5File(const char*, const char*, int&, bool) { Refuse(); }
PENDING int CCatiaV5File::CreateV5File(const char*, bool) { Refuse(); }
PENDING int CCatiaV5File::CloseV5File(int) { Refuse(); }
PENDING int CCatiaV5File::AddExistingComponent(const char*, const KvWTransform*, int) { Refuse(); }
PENDING int CCatiaV5File::SetComponentColor(int, const KvWColor&) { Refuse(); }
PENDING int CCatiaV5File::SetComponentVisibility(int, KvWVisibility) { Refuse(); }
PENDING int CCatiaV5File::SetComponentTransparency(int, const int&) { Refuse(); }
PENDING int CCatiaV5File::SetComponentLineType(int, const int&) { Refuse(); }
PENDING int CCatiaV5File::SetComponentLineThickness(int, const int&) { Refuse(); }
PENDING int CCatiaV5File::EnableVisualization() { Refuse(); }
PENDING int CCatiaV5File::SetBoundingSphere(const KvWBoundingSphere&) { Refuse(); }
PENDING int CCatiaV5File::CreateFilter(int, const int*, const char*, KvWVisibility) { Refuse(); }
PENDING int CCatiaV5File::SetFileProperties(const KvWFileProperties&) { Refuse(); }
PENDING int CCatiaV5File::SetDefaultPlanesOff() { Refuse(); }
PENDING int CCatiaV5File::CreateV5LogFile(const char*) { Refuse(); }
PENDING int CCatiaV5File::InitializeCATPart(KvWBodyProp*, KvWV5Rx, bool) { Refuse(); }
PENDING int CCatiaV5File::InitializeCATProduct(KvWV5Rx) { Refuse(); }
PENDING int CCatiaV5File::ProcessScenes() { Refuse(); }
PENDING int CCatiaV5File::CreateCurrentBody(KvWBodyProp*, int) { Refuse(); }
PENDING int CCatiaV5File::SetCurrentBody(int) { Refuse(); }
PENDING int CCatiaV5File::InitializeCATCGR(KvWV5Rx, bool) { Refuse(); }
PENDING int CCatiaV5File::CreateLayers(int, const int*, const char* const*) { Refuse(); }
PENDING int CCatiaV5File::GetDatumElementID(const char*) { Refuse(); }
PENDING int CCatiaV5File::CreateNamedView(KvWProductNamedView*) { Refuse(); }
PENDING int CCatiaV5File::CreateNamedView(KvWPartNamedView*) { Refuse(); }
PENDING int CCatiaV5File::SetComponentMaterial(int, KvWMaterialGeneric*) { Refuse(); }
PENDING int CCatiaV5File::CreateSection(KvWSectionPlane*) { Refuse(); }
PENDING int CCatiaV5File::GetSubCompData(int, int&, char**&, int*&, int*&) { Refuse(); }
PENDING int CCatiaV5File::FreeSubCompData(int, char***, int**, int**) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompColor(int, int, const KvWColor&) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompTransparency(int, int, const int&) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompVisibility(int, int, KvWVisibility) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompLineType(int, int, const int&) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompLineThickness(int, int, const int&) { Refuse(); }
PENDING int CCatiaV5File::SetPreview(const char*, int) { Refuse(); }
PENDING int CCatiaV5File::ConvertUnicodeToUTF8String(const unsigned short*, unsigned char*&) { Refuse(); }
PENDING int CCatiaV5File::KvWMemoryFree(void**) { Refuse(); }
PENDING int CCatiaV5File::ValidateUTF8String(const unsigned char*) { Refuse(); }
PENDING int CCatiaV5File::CreateScene(const KvWScene*) { Refuse(); }
PENDING int CCatiaV5File::CreateSelectionSet(const char*) { Refuse(); }
PENDING int CCatiaV5File::CreateCapture(const KvWCapture*) { Refuse(); }
PENDING int CCatiaV5File::UpdateCaptureWithBodies(int, int, const int*) { Refuse(); }
PENDING int CCatiaV5File::UpdateCaptureWithAnnotations(int, int, const int*) { Refuse(); }
PENDING int CCatiaV5File::PublishBody(int, const char*) { Refuse(); }
PENDING int CCatiaV5File::SetComponentProductProp(int, const KvWFileProperties*) { Refuse(); }
PENDING int CCatiaV5File::SetComponentInstanceName(int, const char*) { Refuse(); }
PENDING int CCatiaV5File::SetSubCompTransformationMatrix(int, int, const KvWTransform*) { Refuse(); }
PENDING int CCatiaV5File::CreateV5CATPart(KvWPartOpt*, CKvWCATPart*&) { Refuse(); }
PENDING int CCatiaV5File::CreateV5CATProduct(KvWProdOpt*, CKvWCATProduct*&) { Refuse(); }
PENDING int CCatiaV5File::CreateV5Cgr(KvWCgrOpt*, CKvWCATCgr*&) { Refuse(); }
PENDING int CCatiaV5File::CloseV5CATPart(CKvWCATPart*&) { Refuse(); }
PENDING int CCatiaV5File::CloseV5CATProduct(CKvWCATProduct*&) { Refuse(); }
PENDING int CCatiaV5File::CloseV5CATCgr(CKvWCATCgr*&) { Refuse(); }
PENDING int CCatiaV5File::SetParameterDetails(const KvWParameterSet&) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwDatumTarget*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwDatumElement*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwRoughness*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwGeometricalTolerance*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwNoteObjectAttribute*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwFlagNote*) { Refuse(); }
PENDING int CCatiaV5File::SetAnnotation(KvWDrwText*) { Refuse(); }
PENDING int CCatiaV5File::SetDefaultCameraView(KvWCamera*) { Refuse(); }
PENDING int CCatiaV5File::CreateLinkedMaterialDoc(const char*) { Refuse(); }
PENDING int CCatiaV5File::AddMaterialToLinkedFile(KvWMaterial*, bool) { Refuse(); }
PENDING int CCatiaV5File::SetBodyLevelParameter(const KvWParameter&, int) { Refuse(); }

CCatiaV5File::CCatiaV5File() = default;
CCatiaV5File::~CCatiaV5File() = default;
PENDING int CCatiaV5File::OpenJournal(CCatiaV5File&, const char*, const char*) { Refuse(); }
PENDING void CCatiaV5File::WriteJournalEntity(std::string_view, int, std::string_view, std::string_view) { Refuse(); }
PENDING int CCatiaV5File::CloseJournal() { Refuse(); }
PENDING int CCatiaV5File::BeginWrite() { Refuse(); }
PENDING int CCatiaV5File::WriteContent() { Refuse(); }
PENDING int CCatiaV5File::WriteMainContainers() { Refuse(); }
PENDING int CCatiaV5File::WriteOptionalContainers() { Refuse(); }
PENDING int CCatiaV5File::WriteContainerDirectory() { Refuse(); }
PENDING int CCatiaV5File::WriteAndCloseDocument() { Refuse(); }

PENDING void norvlumo::JournalFile::Close() { Refuse(); }
PENDING std::string DuplicateTextBlankControls(std::string_view) { Refuse(); }
PENDING CCatiaV5File* FindSessionDocument(int) { Refuse(); }

PENDING void CCatV5Part::BuildDefaultSpecTree() { Refuse(); }
PENDING int CCatV5Part::WriteMainContainers() { Refuse(); }
PENDING int CCatV5Part::WriteOptionalContainers() { Refuse(); }
PENDING int CCatV5Part::WriteContainerDirectory() { Refuse(); }
// clang-format on
