// The calls that announce the next document of session mode. Only one can be announced at a time; a refused
// call also refuses the document. After a refused creation, a close, and a call that was refused for what it
// gave, the next call takes the place of all before it.
#include "norvlumo/api/codes.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/part_bodies.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/session_state.h"

using norvlumo::Guarded;
using norvlumo::Trace;
using norvlumo::TraceReturn;
using namespace norvlumo::releases;

namespace {

void TracePartInitialization(const KvWBodyProp& properties, KvWV5Rx release) {
  Trace("CCatV5Module::InitializeCATPart\n");
  Trace("EntityName: %s\n", norvlumo::OrNull(properties.name));
  Trace("Color: %d %d %d\n", properties.color.r, properties.color.g, properties.color.b);
  Trace("Layer: %d\n", properties.layer);
  Trace("Visibility: %d\n", properties.visibility);
  Trace("BodyType: %d\n", properties.bodyType);
  Trace("Release: %d\n", release);
  Trace("CurveLineType: %d\n", properties.curveLineType);
  Trace("CurveLineThickness: %d\n", properties.curveLineThickness);
  Trace("EdgeLineType: %d\n", properties.edgeLineType);
  Trace("EdgeLineThickness: %d\n", properties.edgeLineThickness);
}

// Refused calls are journalled, too; what becomes of the entry changes nothing for the host.
int RefusePart(int code, const KvWBodyProp* properties, KvWV5Rx release) noexcept {
  // The code to return is also the fallback of the guard, so the host gets the same code whether
  // the journal entry succeeds or throws.
  return Guarded(code, [&] {
    CCatiaV5File& document = norvlumo::WorkDocument();
    if (document.IsJournalOn()) CLogFile::InitCatpart(release, properties, document);
    return code;
  });
}

// What does not fit stays at its default.
void KeepBodyProperties(const KvWBodyProp& given, KvWBodyProp& kept) {
  kept.visibility = given.visibility;
  kept.curveLineType = given.curveLineType;
  kept.curveLineThickness = given.curveLineThickness;
  kept.edgeLineType = given.edgeLineType;
  kept.edgeLineThickness = given.edgeLineThickness;
  if (norvlumo::IsColor(given.color)) kept.color = given.color;
  if (norvlumo::IsLayer(given.layer)) {
    kept.layer = given.layer;
    // Nested in the layer check, so a layer name is never kept beside a default layer that it does
    // not belong to.
    if (norvlumo::IsShortName(given.layerName)) kept.layerName = norvlumo::CopyText(given.layerName);
  }
  if (norvlumo::HasText(given.name)) kept.name = norvlumo::CopyText(given.name);
}

int KeepMaterial(const KvWBodyProp& given, Release release, KvWBodyProp& kept) {
  // No material is no error: the result is 0 and kept stays as it is. A material has to pass the
  // class, type and analysis tests before it is kept, so a refusal leaves kept unchanged, too.
  const KvWMaterialGeneric* material = norvlumo::MaterialOf(given);
  if (material == nullptr) return 0;
  const auto* full = dynamic_cast<const KvWMaterial*>(material);
  if (full == nullptr || full->GetType() != norvlumo::kFullMaterial) return codes::kNotAFullMaterial;
  if (!norvlumo::IsAnalysisAccepted(*full, release)) return codes::kAnalysisRefused;
  kept.SetMaterial(full);
  return 0;
}

}  // namespace

void CCatiaV5File::ForgetAnnouncement() {
  norvlumo::UseUpAnnouncement(false);
  // Only the value 2 is reset; any other setting outlives the announcement.
  if (g_bProcessScenes == 2) g_bProcessScenes = 0;
  g_bAnnouncementYields = false;
}

int CCatiaV5File::InitializeCATPart(KvWBodyProp* properties, KvWV5Rx releaseIndex, bool withVisualization) {
  // This has to come before the flags are read, or a call meant to replace a refused one would
  // itself be refused as a second announcement.
  if (g_bAnnouncementYields) ForgetAnnouncement();
  const auto initialize = [&] {
    if (properties != nullptr) TracePartInitialization(*properties, releaseIndex);
    // The defaults are reset for each call, even one that is refused later, so nothing of an
    // earlier body remains.
    g_DefaultBodyProp = {};
    g_DefaultBodyProp.bodyType = 0;
    // Checked before ReleaseOfIndex turns the index into a release, so that only a valid index is
    // converted.
    if (!norvlumo::IsReleaseIndex(releaseIndex)) {
      g_bAnnouncementYields = true;
      return RefusePart(codes::kNotInRelease, properties, releaseIndex);
    }
    const Release announced = norvlumo::ReleaseOfIndex(releaseIndex);

    int result = 0;
    if (g_bPartInitialized != 0) {
      g_refusedKinds.part = true;
      result = codes::kPartRefused;
    }
    if (g_bProductInitialized != 0 || g_bCgrInitialized != 0) {
      // A clash between kinds marks all three as refused, while a repeated part marks only its
      // own. This check comes second, so its code wins when both apply.
      g_refusedKinds = {true, true, true};
      result = codes::kAnnouncedOtherThanPart;
    }
    // With nothing announced before, a refusal below leaves this true and the next call starts
    // afresh. With an earlier announcement it is false, and that announcement keeps its place.
    g_bAnnouncementYields = result == 0;  // if it is refused below
    if (properties == nullptr) {
      g_refusedKinds.part = true;
      return TraceReturn(result == 0 ? codes::kPartRefused : result);
    }
    const auto body = static_cast<norvlumo::BodyKind>(properties->bodyType);
    constexpr Release kFirstReleaseOfTheseBodies = kR14;
    // For releases before R14 these two body kinds are refused. The test stands before the one on
    // result, so kPartRefused replaces a code found above, whereas null properties keep it.
    if (announced < kFirstReleaseOfTheseBodies &&
        (body == norvlumo::BodyKind::kHybridBody || body == norvlumo::BodyKind::kOrderedGeometricalSet)) {
      g_refusedKinds.part = true;
      return TraceReturn(codes::kPartRefused);
    }
    g_DefaultBodyProp.bodyType = properties->bodyType;
    if (result != 0) return TraceReturn(result);

    KeepBodyProperties(*properties, g_DefaultBodyProp);
    result = KeepMaterial(*properties, announced, g_DefaultBodyProp);
    // A refused material still announces the part, since the lines below run in either case, but
    // the next call may then replace it.
    g_bAnnouncementYields = result != 0;
    g_bPartInitialized = 1;
    g_nPartRelease = releaseIndex;
    if (CCatiaV5File* session = FindSessionDocument(0)) {
      session->SetVisualization(withVisualization && announced >= norvlumo::kFirstVisualizationRelease);
    }
    return TraceReturn(result);
  };
  const int result = Guarded(codes::kFailed, initialize);
  // Guarded gives kFailed when initialize throws. Such a call is journalled here, just as a wrong
  // release index is above.
  return result == codes::kFailed ? RefusePart(codes::kFailed, properties, releaseIndex) : result;
}

int CCatiaV5File::InitializeCATProduct(KvWV5Rx releaseIndex) {
  if (g_bAnnouncementYields) ForgetAnnouncement();
  Trace("CCatV5Module::InitializeCATProduct\n");
  Trace("Release: %d\n", releaseIndex);
  int result = 0;
  if (g_bProductInitialized != 0) {
    // There is no return here: the checks below still run and may replace this code with
    // kProductRefused.
    g_refusedKinds.product = true;
    result = codes::kProductAnnouncedBefore;
  }
  if (g_bPartInitialized != 0 || g_bCgrInitialized != 0) {
    g_refusedKinds = {true, true, true};
    result = codes::kProductRefused;
  } else if (norvlumo::IsReleaseIndex(releaseIndex)) {
    g_bProductInitialized = 1;
    g_nProductRelease = releaseIndex;
  } else {
    // A wrong index also withdraws a product that was announced before.
    g_bProductInitialized = 0;
    result = codes::kProductRefused;
  }
  return TraceReturn(result);
}

int CCatiaV5File::InitializeCATCGR(KvWV5Rx releaseIndex, bool representationMode) {
  if (g_bAnnouncementYields) ForgetAnnouncement();
  // Both refusals return at once, so the release and mode of an earlier CGR announcement stay
  // untouched.
  if (g_bCgrInitialized != 0) {
    g_refusedKinds.cgr = true;
    return codes::kCgrAnnouncedBefore;
  }
  if (g_bPartInitialized != 0 || g_bProductInitialized != 0) {
    g_refusedKinds = {true, true, true};
    return codes::kAnnouncedOtherThanCgr;
  }
  g_bCgrInitialized = 1;
  // Despite its name, g_nCgrOption holds the release index; the representation mode goes to
  // g_bCgrOption.
  g_nCgrOption = releaseIndex;
  g_bCgrOption = representationMode;
  return 0;
}
