// The 3D annotations of a part or product. Of what one annotation hands out, only its companions are asked:
// other annotations have their own turn.
#include <cmath>
#include <map>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// In a damaged file surfaces, leaders and groups of datums may hold themselves.
constexpr int kMostNestedParts = 200;

// Ask takes the annotations of the set in turn, AskShape puts the common questions, and AskAs
// picks the AskOwn overloads that fit the object's classes. Text and entity counts gather in
// members that Ask resets for each annotation; other answers mostly go to members that a later
// question overwrites. An object that is still being asked therefore has to be held in a local
// variable.
class AnnotationQuestions {
public:
  // The part is null for a product.
  AnnotationQuestions(CKvPart* part, Report& report) : part_(part), report_(report) {}

  // On a new object the set is asked while budget_ is still 0, so loops guarded by it do not run,
  // and what the set says is cleared before the first annotation. A set without annotations
  // reports two empty lists.
  void Ask(const CKvTPSSet& set) {
    AskSet(set);
    Json::Array all, captures;
    std::int32_t count = 0;
    for (std::int32_t kind = KvTPSKind::kView; kind < KvTPSKind::kCount; ++kind) {
      set.GetAnnotationCount(kind, count);
      for (std::int32_t i = 0; i < count; ++i) {
        CKvTPSShape::Shape shape;
        if (set.GetAnnotation(kind, i, shape) != CKV_DONE) continue;
        std::string name;
        shape->GetName(name);
        // AskShape adds to these, so they start afresh for each annotation. The budget is one for
        // the whole annotation, not one for each level of nesting.
        text_.clear();
        entities_ = 0;
        budget_ = kMostNestedParts;
        AskShape(*shape);
        // Views and construction geometry are asked like the others but not listed; a capture is
        // listed by its name alone.
        if (kind == KvTPSKind::kCapture) {
          captures.push_back(name);
        } else if (kind != KvTPSKind::kView && !dynamic_cast<CKvTPSConstructionGeometry*>(shape.get())) {
          all.push_back(Json::Object{{"name", name}, {"text", text_}, {"entities", entities_}});
        }
      }
    }
    report_.Set("annotations", std::move(all));
    report_.Set("captures", std::move(captures));
  }

private:
  // Asks the object as each of the given classes that it is, in the order given, so one object may
  // go through several overloads. The cast fixes the static type and with it the overload; a cast
  // that fails gives null and is passed over.
  template <typename... Classes>
  void AskAs(const CKvObject& object) {
    const auto ask = [&](const auto* typed) {
      if (typed != nullptr) AskOwn(*typed);
    };
    (ask(dynamic_cast<const Classes*>(&object)), ...);
  }

  void AskShape(const CKvTPSShape& shape) {
    shape.GetType(number_);
    shape.GetId(number_);
    shape.GetAssociatedPosition(shape_);
    shape.GetAssociatedOrientation(shape_);
    shape.GetLeaderStd(flag_);
    shape.GetPrincipalTPS(collection_);
    shape.IsManufacturingConsumable(flag_);
    if (std::unique_ptr<CKvTPSAnnotApplicationMode> mode;
        shape.GetApplicationMode(mode) == CKV_DONE && mode) {
      mode->GetMode(number_);
      mode->GetValue(number_);
      mode->GetParameter(parameters_[0]);
      mode->GetSurfaceCount(number_);
      mode->GetSurface(0, surface_);
    }
    // The order decides how the text reads, as the overloads join it in turn. The kinds of
    // construction geometry are told apart later, in the overload for CKvTPSConstructionGeometry.
    AskAs<CKvTPSProjectedView, CKvTPSAnnotation, CKvTPSFramedText, CKvTPSFlagNote, CKvTPSNOA, CKvTPSWeld,
          CKvTPSCapture, CKvTPSGeometricTolerance, CKvTPSRoughness, CKvTPSDatum, CKvTPSSimpleDatum,
          CKvTPSDatumTarget, CKvTPSReferenceFrame, CKvTPSDimension, CKvTPSLinearDimension,
          CKvTPSCoordDimension, CKvTPSConstructionGeometry, CKvTPSLeaderGeneric, CKvTPSLeader,
          CKvTPS3DLeader>(shape);
  }

  // It joins the annotation's text.
  void Say(std::string_view text) {
    // The blank goes before a text that has something in front of it, so empty answers leave no
    // double blanks.
    if (!text.empty()) text_.append(text_.empty() ? "" : " ").append(text);
  }
  // Takes the text from formatted_, which the caller fills beforehand; null says nothing. Runs,
  // symbols and frames are fetched and dropped, and the plain text alone is kept.
  void SayFormatted() {
    std::vector<TPSTextRun> runs;
    std::vector<TPSTextSymbol> symbols;
    std::vector<TPSInnerFrame> frames;
    if (!formatted_) return;
    formatted_->GetRuns(runs);
    formatted_->GetSymbols(symbols);
    formatted_->GetInnerFrames(frames);
    formatted_->GetText(string_);
    Say(string_);
  }

  void AskSet(const CKvTPSSet& set) {
    std::array<CKvTPSSet::DisplayValue, 10> display;
    std::unique_ptr<CKvTolDisplayInfo> info;
    CKvSimpleTolInfo::Values simple;
    CKvComboTolInfo::Values combined;
    AskShape(set);
    set.GetName(string_);
    set.GetVisibility(flag_);
    set.GetEditorVisu(flag_);
    set.GetSpecificationType(number_);
    set.GetStandardName(string_);
    set.GetStandardParentName(string_);
    set.GetDrwStandardVersion(number_);
    set.GetStandardVersion(number_);
    set.GetStandardDisplayValues(display);
    set.GetToleranceInfoCount(number_);
    // The count above is not used: the first index that fails or gives null ends the loop.
    for (std::int32_t i = 0; set.GetToleranceInfo(i, info) == CKV_DONE && info; ++i) {
      info->GetName(string_);
      if (const auto* one = dynamic_cast<CKvSimpleTolInfo*>(info.get())) one->GetSimpleValues(simple);
      if (const auto* one = dynamic_cast<CKvComboTolInfo*>(info.get())) one->GetComboValues(combined);
    }
  }

  void AskOwn(const CKvTPSProjectedView& view) {
    KvTPSPlane plane;
    if (view.GetAxis(plane) == CKV_DONE) {
      // The directions lie at 0 to 2 and 3 to 5. The test is negated so that NaN, which fails the
      // comparison, is a problem too. (0.6, 0.8, 0) has length 1 and passes; (1, 1, 0) has about
      // 1.414 and is reported.
      for (const std::size_t at : {0U, 3U}) {
        if (!(std::abs(std::hypot(plane[at], plane[at + 1], plane[at + 2]) - 1) < 1e-5))
          report_.Problem("a direction of an annotation view is not of unit length");
      }
    }
    view.GetVisibility(flag_);
    view.GetDisplayRatio(real_);
    view.GetMemberCount(number_);
    view.GetMember(0, shape_);
    view.GetAnnotationCount(KvTPSKind::kText, number_);
    view.GetAnnotation(KvTPSKind::kText, 0, shape_);
  }

  void AskOwn(const CKvTPSAnnotation& annotation) {
    KvTPSPlane plane;
    std::unique_ptr<CKvTPSProjectedView> view;
    std::unique_ptr<CKvEntity> entity;
    std::unique_ptr<CKvTPSLeaderGeneric> leader;
    CKvTPSShape::Surface surface;
    annotation.GetVisibility(flag_);
    annotation.GetLayer(number_);
    annotation.GetView(view);
    annotation.GetAxis(plane);
    annotation.GetGeometryCount(number_, false);
    // This count, taken with true, bounds the loop over the components; the one taken with false
    // is dropped.
    std::int32_t components = 0;
    annotation.GetGeometryCount(components, true);
    for (std::int32_t i = 0; i < components; ++i) annotation.GetGeometricComponent(i, entity);
    // The surface is held in a local variable, as AskSurface overwrites surface_ and could replace
    // the very object it is asking.
    for (std::int32_t i = 0; annotation.GetGeometry(i, surface) == CKV_DONE; ++i) AskSurface(*surface);
    annotation.GetLeaderCount(number_);
    for (std::int32_t i = 0; annotation.GetLeader(leader, i) == CKV_DONE; ++i) AskShape(*leader);
  }

  void AskSurface(const CKvUserSurface& surface) {
    std::array<double, 3> point;
    std::array<double, 6> line, plane;
    std::array<std::int32_t, 2> pair;
    CKvUserSurface::Parameters second;
    surface.GetCanonicalSurfaceCode(number_);
    surface.GetTTRSClass(number_);
    surface.GetNature(pair);
    surface.GetAdmissibilityType(pair);
    surface.GetMRGE(point, line, plane);
    surface.GetRespecParameter(number_, parameters_[0]);
    surface.GetRepresentedSurface(surface_, number_);
    surface.GetRepresentingSurface(surface_);
    surface.GetClass0Parameters(parameters_);
    surface.GetClass1Parameters(parameters_, second);
    surface.GetClass2Parameters(parameters_, second);
    std::unique_ptr<CKvGeometricComponent> component;
    for (std::int32_t i = 0; surface.GetComponent(i, component) == CKV_DONE; ++i) AskComponent(*component);
    CKvTPSShape::Surface below;
    // The budget is spent before the question, so of 200 at most 199 tries succeed in one
    // annotation, shared with leaders, tolerance boxes and datum items; a surface without parts
    // costs one as well. Once it is used up, the loops at every level of this recursion end. Each
    // level needs its own below, since the one above is still in use.
    for (std::int32_t i = 0; --budget_ > 0 && surface.GetSubSurface(i, below) == CKV_DONE; ++i)
      AskSurface(*below);
  }

  // In a product, geometry lies in the part of an instance.
  CKvPart* PartOf(const CKvProduct* instance) {
    std::int32_t status = 0;
    // Without an instance or a path the part at hand is used, which is null in a product.
    const char* path = instance == nullptr ? nullptr : instance->GetDocumentPath(status);
    if (path == nullptr) return part_;
    // The entry is made before the part is opened, so a path is tried once even when nothing comes
    // of it: a later call finds the null and returns it.
    const auto [entry, isNew] = linkedParts_.try_emplace(path);
    if (isNew) {
      constexpr LoadOptionsStruct kOptions{.loadAnnotations = 1, .loadFeatures = 1};
      CKvManager* manager = nullptr;
      CKvPart* opened = nullptr;
      GetReaderManager(manager);
      manager->OpenPart(path, nullptr, opened, ::DocumentKind::kProbe, &kOptions);
      // The map owns the part from here on and keeps it while the questions last.
      entry->second.reset(opened);
    }
    return entry->second.get();
  }

  void AskComponent(const CKvGeometricComponent& component) {
    std::unique_ptr<CKvProduct> product;
    std::unique_ptr<CKvLinkedEntity> link;
    std::unique_ptr<CKvLinkedConstructionGeometry> construction;
    component.GetType(number_);
    component.GetProduct(product);
    component.GetGeometryId(number_);
    if (component.GetLinkedConstructionGeometry(construction) == CKV_DONE) {
      construction->GetProduct(product);
      construction->GetConstructionGeometryInProduct(product.get(), shape_);
      construction->GetConstructionGeometry(PartOf(product.get()), shape_);
    }
    if (component.GetLinkedEntity(link) != CKV_DONE) return;
    link->GetProduct(product);
    CKvTPSShape::Collection entities;
    // Stays 0 when the entities cannot be had. The sum runs over the components of the
    // annotation's surfaces and sub-surfaces, and an entity reached twice counts twice.
    std::int32_t count = 0;
    if (link->GetEntities(PartOf(product.get()), entities) == CKV_DONE) entities->GetCount(count);
    entities_ += count;
  }

  void AskOwn(const CKvTPSLeaderGeneric& leader) {
    leader.GetSymbolType(number_);
    leader.HasTailSymbol(flag_);
    leader.GetTailSymbolType(number_);
    leader.GetPointCount(number_);
    leader.GetAnchorPoint(number_);
    leader.GetAnchorDelta(number_, real_);
  }

  void AskOwn(const CKvTPSLeader& leader) {
    LeaderStartStruct start;
    CKvTPSLeader::Pair pair{};
    std::array<double, 4> values;
    std::unique_ptr<CKvTPSLeaderGeneric> child;
    leader.GetStartPoint(start);
    leader.GetOrientation(shape_, values);
    // The index moves on in the body, and the first point that fails ends the loop; the points
    // themselves are dropped.
    for (std::int32_t i = 0; leader.GetPoint(pair, i) == CKV_DONE;) ++i;
    for (std::int32_t i = 0; leader.GetGap(pair, i) == CKV_DONE;) ++i;
    // A child goes through AskShape and may lead back here, so it draws on the same budget as the
    // surfaces. It is local because refilling a shared pointer would destroy the leader still
    // being asked.
    for (std::int32_t i = 0; --budget_ > 0 && leader.GetChildLeader(child, pair, i) == CKV_DONE && child; ++i)
      AskShape(*child);
  }

  void AskOwn(const CKvTPS3DLeader& leader) {
    std::array<double, 3> point;
    std::array<double, 6> values;
    leader.GetStartPoint3D(point);
    leader.GetOrientation3D(shape_, values);
    for (std::int32_t i = 0; leader.GetPoint3D(point, i) == CKV_DONE;) ++i;
  }

  void AskOwn(const CKvTPSFramedText& text) {
    TextDataStruct data;
    text.GetFrame(frame_);
    text.GetTextData(data, style_);
    // Moved to formatted_ because SayFormatted reads it from there.
    formatted_ = std::move(data.formatted);
    SayFormatted();
  }

  void AskOwn(const CKvTPSFlagNote& note) {
    const char* path = nullptr;
    note.GetTextBlocString(string_);
    // The number of links is not asked for; they are taken until one fails, and their paths go to
    // Touch.
    for (std::int32_t i = 0; note.GetLink(path, i) == CKV_DONE; ++i) Touch(path);
  }

  void AskOwn(const CKvTPSNOA& note) {
    const char* path = nullptr;
    // The strings are dropped, so this overload adds nothing to the annotation's text.
    note.GetNoaFirstString(string_);
    note.GetNoaSecondString(string_);
    note.GetNoaEditText(string_);
    note.GetNoaEditFlag(flag_);
    note.GetNoaEnhancedFlag(flag_);
    for (std::int32_t i = 0; note.GetLinkedDocumentPath(i, path) == CKV_DONE; ++i) Touch(path);
  }

  void AskOwn(const CKvTPSWeld& weld) {
    weld.GetIdentificationLineFlag1(flag_);
    weld.GetIdentificationLineFlag2(flag_);
    weld.GetIdentificationLineFlag3(flag_);
    weld.GetAnchorLeaderSymbolFlag1(flag_);
    weld.GetAnchorLeaderSymbolFlag2(flag_);
    weld.GetStaggered(number_);
    weld.GetStaggeredDisplay(number_);
    weld.GetStaggeredDisplayOffset(real_);
    for (std::int32_t i = 0; i < 4; ++i) {
      weld.GetWeldingSymbolCode(number_, i);
      weld.GetWeldingSymbolFirstModifier(number_, i);
      weld.GetWeldingSymbolSecondModifier(number_, i);
      weld.GetEncodedText(i, string_);
      weld.GetEncodedTextFlags(i, string_);
    }
    // Formatted texts are numbered 1 to 14 and join the annotation's text in that order, while the
    // encoded texts above, 0 to 3, are dropped.
    for (std::int32_t i = 1; i < 15; ++i) {
      weld.GetFormattedText(i, formatted_);
      SayFormatted();
    }
  }

  void AskOwn(const CKvTPSCapture& capture) {
    CKvTPSCapture::CachedCamera cached;
    std::unique_ptr<CKvNamedView> named;
    std::vector<CKvEntity*> entities;
    capture.GetText(string_);
    capture.GetCamera(number_, cached, named);
    AskNamedView(named.get());
    capture.Get3DViewFlag(flag_);
    capture.GetViewFlag1(flag_);
    capture.GetViewFlag2(flag_);
    capture.GetCaptureFlag(flag_);
    std::int32_t count = 0;
    capture.GetCapturedAnnotationCount(count);
    for (std::int32_t i = 0; i < count; ++i) capture.GetCapturedAnnotation(i, shape_);
    capture.GetCapturedViewCount(count);
    for (std::int32_t i = 0; i < count; ++i) capture.GetCapturedView(i, shape_);
    capture.GetPartBodyCount(count);
    for (std::int32_t i = 0; i < count; ++i) capture.GetPartBody(i, entities);
    capture.GetProductBodyCount(count);
    for (std::int32_t i = 0; i < count; ++i) capture.GetProductBody(i, number_);
  }

  void AskOwn(const CKvTPSGeometricTolerance& tolerance) {
    std::string flags;
    std::unique_ptr<CKvTPSAuxiliaryFeatureIndicator> indicator;
    std::unique_ptr<CKvTPSGDTSemantic> semantic;
    tolerance.GetPosition(placement_);
    tolerance.GetFrame(frame_);
    tolerance.GetTextStyle(style_);
    tolerance.GetDimension(shape_);
    tolerance.GetUpperText(string_, flags);
    tolerance.GetLowerText(string_, flags);
    tolerance.GetUpperFormattedText(formatted_);
    SayFormatted();
    // Rows count from 1 and end at the first without a box count. The answer is used as the last
    // index, not as a number of boxes: 2 stands for the boxes 0, 1 and 2.
    for (std::int32_t row = 1, last = 0; tolerance.GetBoxCount(row, last) == CKV_DONE; ++row) {
      tolerance.GetToleranceType(row, number_);
      // The budget bounds a last index that damage has made huge: after 199 boxes at most the loop
      // ends. It is tested second, so a row that ends by its index spends nothing more.
      for (std::int32_t box = 0; box <= last && --budget_ > 0; ++box) {
        tolerance.GetBoxText(row, box, string_, flags);
        tolerance.GetBoxFormattedText(row, box, formatted_);
        SayFormatted();
      }
      if (tolerance.GetAuxiliaryFeatureIndicator(row, indicator) != CKV_DONE || !indicator) continue;
      indicator->GetIndicationCaption(formatted_);
      // Results other than out of range let the loop go on, so an indicator without a type does
      // not hide the ones behind it. The captions fill formatted_ but are not said.
      for (std::int32_t i = 0; indicator->GetIndicatorType(i, number_) != CKV_OUT_OF_RANGE; ++i) {
        indicator->GetIndicatorSymbol(i, number_);
        indicator->GetIndicatorCaption(i, formatted_);
      }
    }
    // Said last, so the text runs from the upper text through the boxes to the lower text.
    tolerance.GetLowerFormattedText(formatted_);
    SayFormatted();
    if (tolerance.GetSemantic(semantic) == CKV_DONE) AskSemantic(*semantic);
  }

  void AskSemantic(const CKvTPSGDTSemantic& semantic) {
    // Names for the three entries of parameters_. The questions below reuse them, so a later
    // answer may overwrite an earlier one.
    auto& [first, second, third] = parameters_;
    CKvTPSShape::Surface surface;
    std::vector<std::int32_t> codes;
    semantic.GetToleranceType(number_);
    semantic.GetTolBlocCode(number_);
    semantic.GetZoneKind(number_);
    semantic.GetToleranceValue(first);
    // This takes two surfaces at once, so the second needs a place beside surface_.
    semantic.GetZoneBoundaries(surface_, surface);
    semantic.GetModifiers(codes);
    semantic.GetIntersectionPlane(number_, shape_);
    semantic.GetOrientationPlane(number_, shape_, first);
    semantic.GetOrientationPlaneGeometry(shape_, otherShape_);
    semantic.GetThreadSpecification(number_);
    semantic.GetControlledElement(number_, surface_);
    semantic.IsUnitBasisSet(flag_);
    semantic.GetUnitBasis(number_, first, second, otherNumber_, third);
    semantic.GetProjectedZone(surface_, first, second);
    semantic.GetProjectedZoneExtension(collection_, flag_);
    semantic.GetProjectedZoneDimensions(shape_, otherShape_);
    semantic.GetProfileShift(number_, first);
    semantic.GetReferenceFrame(shape_);
    semantic.GetBasicDimensions(collection_);
    std::unique_ptr<CKvGDTCompositeTolerance> composite;
    // The segment questions need a composite tolerance; without one the semantic is done.
    if (semantic.GetCompositeTolerance(composite) != CKV_DONE) return;
    std::array<bool, 3> three;
    std::array<bool, 2> two;
    composite->GetSecondSegmentValue(number_, first);
    composite->GetSecondSegmentDatums(three);
    composite->GetThirdSegmentValue(number_, first);
    composite->GetThirdSegmentDatums(two);
  }

  void AskOwn(const CKvTPSRoughness& roughness) {
    std::string flags;
    std::array<double, 4> values;
    roughness.GetPosition(placement_);
    roughness.GetFrame(frame_);
    roughness.GetTextStyle(style_);
    roughness.GetOrientation(shape_, values);
    roughness.GetRoughTypes(number_, otherNumber_);
    roughness.IsInverted(flag_);
    roughness.GetRoughMode(number_);
    roughness.GetExtensionLineSettings(values[0], values[1], flag_);
    roughness.GetLeaderAnchorSettings(flag_, real_);
    // Fields are numbered 1 to 8. They are asked as plain and as formatted text, and the formatted
    // one alone is said.
    for (std::int32_t field = 1; field <= 8; ++field) {
      roughness.GetFieldText(field, string_, flags);
      roughness.GetFieldFormattedText(field, formatted_);
      SayFormatted();
    }
  }

  void AskOwn(const CKvTPSDatum& datum) {
    std::array<double, 3> axis;
    datum.GetTextStyle(style_);
    datum.GetAnchoredPosition(number_, position_, otherNumber_);
    datum.GetRotation(real_, axis);
    datum.GetAngle(real_);
    datum.GetDisplayMode(number_);
  }

  void AskOwn(const CKvTPSSimpleDatum& datum) {
    std::unique_ptr<CKvTPSSimpleDatumSemantic> semantic;
    datum.GetLabel(string_);
    Say(string_);
    datum.GetVisualizedDimension(shape_);
    for (std::int32_t i = 0; datum.GetTarget(i, shape_) == CKV_DONE;) ++i;
    // Success and a pointer are tested apart, so a semantic that is null despite success is not
    // followed.
    if (datum.GetSemantic(semantic) != CKV_DONE || !semantic) return;
    semantic->GetLabelParameter(parameters_[0]);
    semantic->GetDatumFeature(surface_);
    semantic->GetDatumType(number_);
    semantic->GetTargetText(shape_);
    semantic->GetTheoreticallyExactDimensions(flag_, shape_, otherFlag_, otherShape_);
    semantic->GetBasicDimension(flag_, shape_);
    semantic->GetContactingFeature(surface_);
    semantic->GetProjectedExtension(flag_, otherFlag_, collection_);
    semantic->GetTextVisualization(number_, shape_);
  }

  void AskOwn(const CKvTPSDatumTarget& target) {
    std::unique_ptr<CKvTPSDatumTargetSemantic> semantic;
    target.GetUpperText(string_, number_);
    // The upper text has to be said before string_ takes the lower one.
    Say(string_);
    target.GetLowerText(string_);
    Say(string_);
    target.GetMovable(flag_);
    if (target.GetSemantic(semantic) != CKV_DONE || !semantic) return;
    semantic->GetLabel(flag_, string_);
    semantic->GetTargetParameter(parameters_[0]);
    semantic->GetTargetArea(number_, parameters_[0], parameters_[1]);
    semantic->GetSizeDisplay(number_);
    semantic->GetTextVisualization(shape_);
    semantic->GetMovableTarget(flag_, surface_);
    semantic->GetBasicDimensions(collection_);
  }

  void AskOwn(const CKvTPSReferenceFrame& frame) {
    std::array<std::string, 3> texts;
    std::unique_ptr<CKvTPSDRFSemantic> semantic;
    frame.GetFrameBoxTexts(texts);
    // Empty boxes drop out in Say, so a frame with A and B alone reads A B.
    for (const std::string& text : texts) Say(text);
    if (frame.GetSemantic(semantic) != CKV_DONE) return;
    semantic->GetReferenceSurface(surface_);
    semantic->GetBasicDimensions(collection_);
    // The three getters share a signature, so one loop serves them. A compartment that is missing
    // is passed over, and a third without a second is still asked.
    for (const auto get : {&CKvTPSDRFSemantic::GetPrimary, &CKvTPSDRFSemantic::GetSecondary,
                           &CKvTPSDRFSemantic::GetTertiary}) {
      CKvTPSDRFSemantic::Compartment compartment;
      CKvTPSShape::Collection datums;
      std::array<bool, 6> freedoms;
      if (((*semantic).*get)(compartment) != CKV_DONE || !compartment) continue;
      compartment->GetDegreesOfFreedom(freedoms);
      compartment->GetCompartmentFlag(flag_);
      compartment->GetDatums(datums);
      AskItems(datums);
    }
  }

  // Null is allowed and costs no budget, as it is tested first. Datums lead to their modifiers and
  // groups to their elements, both through this method again, and the shared budget ends a group
  // that holds itself.
  void AskItems(const CKvTPSShape::Collection& items) {
    CKvObject* item = nullptr;
    for (std::int32_t i = 0; items && --budget_ > 0 && items->GetItem(i, item); ++i)
      AskAs<CKvTPSDRFDatum, CKvTPSDRFSingleDatum, CKvTPSDRFDatumGroup, CKvTPSDatumModifier>(*item);
  }
  void AskOwn(const CKvTPSDRFDatum& datum) {
    CKvTPSShape::Collection modifiers;
    datum.GetModifiers(modifiers);
    AskItems(modifiers);
  }
  void AskOwn(const CKvTPSDRFSingleDatum& datum) { datum.GetDatum(shape_); }
  void AskOwn(const CKvTPSDRFDatumGroup& group) {
    // Has to be local: nested groups fill their own while this one is still walked.
    CKvTPSShape::Collection datums;
    group.GetElements(datums);
    AskItems(datums);
  }
  void AskOwn(const CKvTPSDatumModifier& modifier) {
    modifier.GetModifierType(number_);
    modifier.GetSurface(surface_);
    modifier.GetValue(number_, real_);
  }

  void AskOwn(const CKvTPSDimension& dimension) {
    std::array<double, 3> axis;
    std::vector<std::int32_t> codes;
    std::unique_ptr<CKvTPSDimensionSemantic> semantic;
    dimension.GetRotation(real_, axis);
    dimension.GetDisplayMode(number_);
    dimension.GetDimensionKind(number_);
    dimension.HasToleranceKind5(flag_);
    if (dimension.GetSemantic(semantic) != CKV_DONE) return;
    semantic->GetToleranceKind(number_);
    semantic->GetLimits(parameters_[0], parameters_[1], flag_);
    semantic->GetToleranceParameter(parameters_[0]);
    semantic->GetToleranceWithFlag(parameters_[0], flag_);
    semantic->GetGeneralTolerance(string_);
    semantic->GetThread(flag_, real_, parameters_[0], otherFlag_);
    semantic->GetOrientation(surface_);
    semantic->GetModifiers(codes, shape_);
  }

  void AskOwn(const CKvTPSLinearDimension& dimension) {
    using Linear = CKvTPSLinearDimension;
    TPSDimensionValue value;
    TPSDimensionTolerance tolerance;
    TPSValueDisplay display;
    TPSDimensionLines lines;
    TPSExtensionLines extensions;
    TPSShortLine shortLine;
    // Getters with the same signature are gone through as member pointers: six for numbers, three
    // for flags and three for values.
    for (const auto get :
         {&Linear::GetDimensionType, &Linear::GetValueFrame, &Linear::GetChamferRepresentation,
          &Linear::GetLineMode, &Linear::GetStyleMode, &Linear::GetStyleIndex})
      (dimension.*get)(number_);
    for (const auto get : {&Linear::IsStyleFlagSet, &Linear::GetSizeFlag, &Linear::GetMultipleFlag})
      (dimension.*get)(flag_);
    for (const auto get : {&Linear::GetChamferMainValue, &Linear::GetChamferDualValue, &Linear::GetDualValue})
      (dimension.*get)(value);
    // The main value joins the text in the form that Json prints for a number; the dual and
    // chamfer values above and the tolerances below are dropped.
    if (dimension.GetMainValue(value) == CKV_DONE) Say(Json(value.value).Print());
    dimension.GetMainTolerance(tolerance);
    dimension.GetDualTolerance(tolerance);
    dimension.GetValueDisplay(display);
    dimension.GetLines(lines);
    dimension.GetExtensionLines(extensions);
    dimension.GetShortLine(flag_, shortLine);
    dimension.GetStandardValueData(flag_, position_);
  }

  void AskOwn(const CKvTPSCoordDimension& dimension) {
    std::array<std::string, 3> texts;
    dimension.GetTexts(texts);
    for (const std::string& text : texts) Say(text);
    dimension.GetPosition(number_, position_);
    dimension.GetAngle(real_);
    dimension.GetTextStyle(style_);
  }

  void AskOwn(const CKvTPSConstructionGeometry& geometry) {
    geometry.GetVisibility(flag_);
    geometry.GetGeomType(number_);
    geometry.GetRepresentedTTRS(surface_);
    // The second step of the dispatch: the kinds below are left out of the list in AskShape and
    // reached from here alone.
    AskAs<CKvTPSCGPoint, CKvTPSCGLine, CKvTPSCGCircle, CKvTPSCGCylinder, CKvTPSCGPlane, CKvTPSCGThread,
          CKvTPSCGExtendedCylinder>(geometry);
  }
  void AskOwn(const CKvTPSCGPoint& point) {
    std::array<double, 3> position;
    point.GetPosition(position);
  }
  void AskOwn(const CKvTPSCGLine& line) { line.GetStartAndEnd(parameters_[0], parameters_[1]); }
  void AskOwn(const CKvTPSCGCircle& circle) { circle.GetAssociatedPlane(shape_); }
  void AskOwn(const CKvTPSCGCylinder& cylinder) {
    cylinder.GetStartAndEnd(parameters_[0], parameters_[1]);
    cylinder.GetReferencedTTRS(surface_);
    cylinder.GetThreadPitch(real_, flag_, true);
  }
  void AskOwn(const CKvTPSCGPlane& plane) {
    auto& [first, second, third] = parameters_;
    // A place for the fourth limit, as parameters_ holds three.
    CKvTPSShape::Parameter fourth;
    CKvTPSShape::Surface surface;
    plane.GetAngle(first);
    plane.GetRotation(first);
    plane.GetLimits(first, second, third, fourth);
    plane.GetPlaneType(number_);
    plane.GetOffsetDefinition(surface_, first, number_);
    plane.GetReferences(surface_, surface);
    plane.GetDiameters(first, second, third);
  }
  void AskOwn(const CKvTPSCGThread& thread) {
    CKvTPSCGThread::Geometry geometry;
    thread.GetFirstComponent(shape_);
    thread.GetSecondComponent(shape_);
    thread.GetThirdComponent(shape_);
    thread.GetThreadGeometry(geometry);
    thread.GetThreadPitch(real_, flag_, true);
  }
  void AskOwn(const CKvTPSCGExtendedCylinder& cylinder) {
    cylinder.GetReferencePlaneTTRS(surface_);
    cylinder.GetRepresentedSurface(surface_);
    cylinder.GetOffset(parameters_[0]);
    cylinder.GetLength(parameters_[0]);
    cylinder.GetBasicDimensions(shape_, otherShape_);
  }

  // Not owned; it has to outlive the questions.
  CKvPart* part_;
  Report& report_;
  // Declared ahead of the answers below, so it is destroyed after them; shape_ may hold what was
  // asked of one of these parts.
  std::map<std::string, std::unique_ptr<CKvPart>> linkedParts_;  // by path
  // Of the annotation at hand.
  std::string text_;
  std::int32_t entities_ = 0;
  // What is left of kMostNestedParts. It may go below 0, as the loops count down before they
  // compare.
  int budget_ = 0;
  // For answers that are dropped.
  bool flag_ = false, otherFlag_ = false;
  std::int32_t number_ = 0, otherNumber_ = 0;
  double real_ = 0;
  std::string string_;
  std::array<double, 2> position_{};
  CKvTPSAnnotation::Placement placement_;
  TextStyleStruct style_;
  TextFrameStruct frame_;
  CKvTPSAnnotation::FormattedText formatted_;
  CKvTPSShape::Shape shape_, otherShape_;
  CKvTPSShape::Surface surface_;
  CKvTPSShape::Collection collection_;
  CKvUserSurface::Parameters parameters_;
};

}  // namespace

void AskAnnotations(CKvPart& part, Report& report) {
  // Without a set nothing is written to the report. The object lasts for this statement, and the
  // linked parts it opened end with it.
  if (const auto set = part.GetAnnotationSet()) AnnotationQuestions(&part, report).Ask(*set);
}

void AskAnnotations(const CKvProduct& product, Report& report) {
  // With no part at hand, geometry is looked up in the part at its instance's document path;
  // without such a path PartOf gives null.
  if (const auto set = product.GetTPSSet()) AnnotationQuestions(nullptr, report).Ask(*set);
}

}  // namespace norvlumo::testing
