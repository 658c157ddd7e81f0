// File properties, preview, bounding sphere, default planes.
#include <algorithm>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

void StoreDisplayProperties(CCatiaV5File& document, const KvWDisplayProp& given) {
  const KvWMaterialGeneric* material = MaterialOf(given);
  if (auto* product = dynamic_cast<CCatV5Product*>(&document)) {
    KvWDisplayProp display = given;
    display.SetMaterial(material);
    product->SetRootDisplayProperties(display);
  } else if (auto* part = dynamic_cast<CCatV5Part*>(&document)) {
    if (auto accepted = AcceptMaterial(material, part->release)) {
      part->pendingMaterials[kPartRoot] = std::move(accepted);
      part->content.materials = true;
    }
    KvWDisplayProp& display = part->displayProperties.emplace();
    display.visibility = given.visibility;
    display.transparency = given.transparency;
  }
}

bool AreAddedPropertiesSound(const KvWFileProperties& properties) {
  if (properties.addedPropertyCount > 0 && properties.addedProperties == nullptr) return false;
  return std::ranges::all_of(AddedProperties(properties),
                             [](const KvWAddedProperty& added) { return IsSound(added); });
}

int TakeFileProperties(CCatiaV5File& document, const KvWFileProperties& properties) {
  if (!document.IsPart() && !document.IsProduct()) return codes::kWrongDocumentKind;
  if (document.content.fileProperties || !AreAddedPropertiesSound(properties))
    return codes::kFilePropertiesRefused;
  const KvWDisplayProp* display = properties.displayProperties;
  if (display != nullptr && IsAnalysisRefused(MaterialOf(*display), document.release))
    return codes::kAnalysisRefused;
  document.StoreFileProperties(properties);
  document.content.fileProperties = true;
  return 0;
}

// The preview is kept beside the journal, too: doc.PREVIEW beside doc.xml.
void JournalPreview(CCatiaV5File& document) {
  document.journal->WriteSideFile(".PREVIEW", document.preview);
  document.WriteJournalEntity("SETPREVIEW", -1, "", "");
}

int TakeBoundingSphere(CCatiaV5File& document, const KvWBoundingSphere& sphere) {
  if (!document.visualization && !document.embeddedVisualization) return codes::kSphereRefused;
  if (sphere.radius < 0.0F || !AreFinite(sphere)) return codes::kSphereRefused;
  if (document.cgrOption) return codes::kNotWithCollections;
  document.boundingSphere = sphere;
  return 0;
}

}  // namespace

int SetFileProperties(const Call& call, const KvWFileProperties& properties) {
  CCatiaV5File& document = call.document;
  call.Trace("CCatV5Module::SetFileProperties\n");
  const int result =
      GuardedChange(document, codes::kFailed, [&] { return TakeFileProperties(document, properties); });
  if (document.IsJournalOn()) CLogFile::SetFilePropLogFile(properties, result == 0 ? 1 : result, document);
  return result == codes::kFailed ? result : call.Return(result);
}

int SetPreview(const Call& call, const char* bytes, int count) {
  CCatiaV5File& document = call.document;
  if (document.kind == DocumentKind::kNone || document.IsCgr()) return codes::kWrongDocumentKind;
  if (!document.preview.empty()) return codes::kPreviewSetBefore;
  if (bytes == nullptr || count < 1) return codes::kNoPreview;
  document.preview.assign(bytes, bytes + count);
  if (document.IsJournalOn()) JournalPreview(document);
  return 0;
}

int SetBoundingSphere(const Call& call, const KvWBoundingSphere& sphere) {
  CCatiaV5File& document = call.document;
  call.Trace("CCatV5Module::SetBoundingSphere\n");
  call.Trace("BoundingSphere: %14.8f %14.8f %14.8f %14.8f\n", sphere.center[0], sphere.center[1],
             sphere.center[2], sphere.radius);
  const int result = TakeBoundingSphere(document, sphere);
  if (document.IsJournalOn()) CLogFile::BoundingSphere(&sphere, result, document);
  return result == codes::kNotWithCollections ? result : call.Return(result);
}

int SetDefaultPlanesOff(const Call& call) {
  call.Trace("CCatV5Module::SetDefaultPlanesOff\n");
  if (call.document.kind == DocumentKind::kNone) return call.Return(codes::kWrongDocumentKind);
  call.Return(0);
  call.document.defaultPlanesOff = true;
  call.document.WriteJournalEntity("DEFAULTPLANESOFF", -1, "", EntryText().Element("DtmPlane", 1));
  return 0;
}

}  // namespace norvlumo

// An empty text is none, except in an added property, where it is a value.
void CCatiaV5File::StoreFileProperties(const KvWFileProperties& given) {
  KvWFileProperties stored = given;
  for (char** text : {&stored.partNumber, &stored.revision, &stored.definition, &stored.nomenclature,
                      &stored.description}) {
    if (!norvlumo::HasText(*text)) norvlumo::ReleaseText(std::exchange(*text, nullptr));
  }
  for (int i = 0; i < stored.addedPropertyCount; ++i) {
    char*& text = stored.addedProperties[i].value.textValue;
    if (text == nullptr) text = norvlumo::CopyText("");
  }
  norvlumo::ReleaseOwned()(stored.displayProperties);
  if (given.displayProperties != nullptr) norvlumo::StoreDisplayProperties(*this, *given.displayProperties);
  fileProperties = std::move(stored);
}

int CCatiaV5File::SetFileProperties(const KvWFileProperties& properties) {
  return norvlumo::OnWorkDocument(norvlumo::SetFileProperties, properties);
}
int CCatiaV5File::SetPreview(const char* bytes, int count) {
  return norvlumo::OnWorkDocument(norvlumo::SetPreview, bytes, count);
}
int CCatiaV5File::SetBoundingSphere(const KvWBoundingSphere& sphere) {
  return norvlumo::OnWorkDocument(norvlumo::SetBoundingSphere, sphere);
}
int CCatiaV5File::SetDefaultPlanesOff() { return norvlumo::OnWorkDocument(norvlumo::SetDefaultPlanesOff); }
