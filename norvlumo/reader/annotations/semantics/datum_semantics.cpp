/*
 * Answers questions on datums and datum targets from the data blocks of a semantic object. A block
 * holds integers, ids and texts; the ids are turned into shapes, surfaces, parameters or
 * annotations through the context. Several datum getters apply only to newer ISO standards and
 * otherwise return CKV_NOTHING_TO_RESOLVE with empty outputs. The target getters share
 * "TargetBloc", where several entries are found by counting from the end.
 */
#include "norvlumo/reader/annotations/semantics/datum_semantics.h"

#include "norvlumo/reader/annotations/semantics/listed_objects.h"

using namespace norvlumo::tps;

namespace {

constexpr std::int32_t kSurfaceWithExactSizes = 4;

// Both conditions must hold: another family is refused whatever its version number.
bool HasIsoDatums(const Context& context) { return context.IsIsoFamily() && context.StandardVersion() >= 3; }

}  // namespace

CKv_ERROR CKvTPSSimpleDatumSemantic::GetLabelParameter(Parameter& label) const {
  return ValueOfKind(*context_, Data(object_, "LabelBloc"), 0, 0, label);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetDatumFeature(Surface& surface) const {
  const Object* ttrs = context_->Reference(Data(object_, "TTRSBloc").Id(0));
  // A TTRS without represented ones is treated like a missing one: Build gets null, along with
  // CKV_DONE.
  return context_->Build(Data(ttrs, "RepresentedTTRS").Ids() > 0 ? ttrs : nullptr, surface, CKV_DONE);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetDatumType(std::int32_t& code) const {
  const std::int32_t stored = Data(object_, "DatumType").Int(0);
  // Keeps 0 to 3 and turns everything else into 0.
  code = IsInside(stored, 4) ? stored : 0;
  return CKV_DONE;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTargetText(Shape& text) const {
  return BuildListed(*context_, Data(object_, "TextVisuDatumTargetBloc"), 0, text);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTheoreticallyExactDimensions(bool& hasFirst, Shape& first,
                                                                     bool& hasSecond, Shape& second) const {
  // Cleared before the checks, so that an early return leaves no old values with the caller.
  hasFirst = hasSecond = false;
  first.reset();
  second.reset();
  CKv_ERROR status = HasIsoDatums(*context_) ? RequireSurface(*context_, object_, kSurfaceWithExactSizes)
                                             : CKV_NOTHING_TO_RESOLVE;
  if (status != CKV_DONE) return status;
  hasFirst = Data(object_, "DatumTheoExactBloc").Int(0) != 0;
  hasSecond = Data(object_, "DatumTheoExactBloc").Int(1) != 0;
  const Data dimensions(object_, "BasicDimBloc");
  if (hasFirst) status = BuildListed(*context_, dimensions, 0, first);
  // The dimensions are stored without gaps: with both flags the second is at place 1, with the
  // second flag alone at 0. It is not built if the first one failed, though hasSecond stays true.
  return hasSecond && status == CKV_DONE ? BuildListed(*context_, dimensions, hasFirst ? 1 : 0, second)
                                         : status;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetBasicDimension(bool& flag, Shape& dimension) const {
  dimension.reset();
  // Only a number above 0 counts here, while GetTheoreticallyExactDimensions accepts any but 0.
  flag = HasIsoDatums(*context_) && Data(object_, "DatumTheoExactBloc").Int(0) > 0;
  // With a flag of false under ISO the call is done and the dimension empty.
  return flag ? BuildListed(*context_, Data(object_, "BasicDimBloc"), 0, dimension)
              : DoneIf(HasIsoDatums(*context_), CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetContactingFeature(Surface& surface) const {
  const Data data(object_, "DatumCFBloc");
  surface.reset();
  if (!HasIsoDatums(*context_)) return CKV_NOTHING_TO_RESOLVE;
  // The default of 1 lets a block with ids but no integer count as having a feature. An explicit
  // 0, or no ids, is a success without a surface.
  if (data.Int(0, 1) == 0 || data.Ids() == 0) return CKV_DONE;
  return context_->Build(context_->Any(data.Id(0)), surface);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetProjectedExtension(bool& flag, bool& secondFlag,
                                                           Collection& annotations) const try {
  // Outside ISO the block is read from a null object, and the return at the end reports that case.
  const Data data(HasIsoDatums(*context_) ? object_ : nullptr, "DatumProjExtBloc");
  annotations.reset();
  flag = data.Int(0) != 0;
  secondFlag = data.Int(1) != 0;
  std::vector<std::unique_ptr<CKvObject>> entries;
  for (std::int32_t i = 0; flag && i < data.Ids(); ++i) {
    // All or nothing: one annotation that can't be created ends the call with an empty collection,
    // though both flags are already set.
    if (!entries.emplace_back(context_->CreateAnnotation(context_->Any(data.Id(i))))) return CKV_NOTHING;
  }
  annotations = Collect(std::move(entries));
  return DoneIf(HasIsoDatums(*context_), CKV_NOTHING_TO_RESOLVE);
} catch (...) {
  // Catches what the body throws, such as a failed allocation while the entries grow.
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTextVisualization(std::int32_t& code, Shape& text) const {
  code = 0;
  text.reset();
  const CKv_ERROR status =
      HasIsoDatums(*context_) ? RequireSurface(*context_, object_, kThreadSurface) : CKV_NOTHING_TO_RESOLVE;
  if (status != CKV_DONE) return status;
  const Data data(object_, "TextVisuBloc");
  // Without a text the code stays 0, and the shape is still looked up.
  if (data.Texts() > 0) code = ThreadDiameterCode(data.Text(0), 1);
  return BuildListed(*context_, data, 0, text);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetLabel(bool& flag, std::string& label) const {
  const Data data(object_, "TargetBloc");
  // The last integer is the flag and the one before it the area's kind, so a single integer is not
  // taken for the flag.
  flag = data.Ints() >= 2 && data.Int(data.Ints() - 1) != 0;
  // Whatever CopyText reports on failure is reduced to DoneIf's one status.
  return DoneIf(CopyText(Data(object_, "TargetLabelBloc").Text(0), label) == CKV_DONE);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTargetParameter(Parameter& parameter) const {
  const Data data(object_, "TargetBloc");
  // The third id from the end: place 2 of five. GetTargetArea uses the one after it.
  return ValueOfKind(*context_, data, data.Ids() - 3, 0, parameter);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTargetArea(std::int32_t& kind, Parameter& first,
                                                   Parameter& second) const {
  const Data data(object_, "TargetBloc");
  kind = IsInside(data.Int(data.Ints() - 2), 4) ? data.Int(data.Ints() - 2) : 0;
  first.reset();
  second.reset();
  // Kind 1 has one value and kind 2 has two, both from the same id. Their statuses are dropped, so
  // a value that can't be read shows only as an empty parameter.
  if (data.Ids() >= 4 && IsOneOf(kind, 1, 2)) ValueOfKind(*context_, data, data.Ids() - 2, 0, first);
  if (data.Ids() >= 4 && kind == 2) ValueOfKind(*context_, data, data.Ids() - 2, 1, second);
  return CKV_DONE;
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetSizeDisplay(std::int32_t& code) const {
  const std::int32_t stored = Data(object_, "TargetSizeDisplayBloc").Int(0);
  // Anything but 2 and 3, a missing number included, means 1.
  code = IsOneOf(stored, 2, 3) ? stored : 1;
  return CKV_DONE;
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTextVisualization(Shape& text) const {
  return BuildListed(*context_, Data(object_, "TextVisuBloc"), 0, text);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetMovableTarget(bool& isMovable, Surface& support) const {
  const Object* feature = context_->DisplayOf(object_);
  const Data data(object_, "TargetBloc");
  isMovable = false;
  support.reset();
  // The flag is stored with the drawn feature, not in the block, so without a feature there is no
  // answer.
  if (feature == nullptr) return CKV_NOTHING;
  if (context_->StandardVersion() < 4) return CKV_NOTHING_TO_RESOLVE;
  isMovable = Object::IsOfType(feature, drafting_type::kDatumTarget) && IntAt(feature, "Movable") != 0;
  support = TtrsOf(*context_, data.Id(1));
  // Fewer than two ids means no support and is no failure; a second id that leads to no object is
  // one.
  return DoneIf(data.Ids() < 2 || context_->Any(data.Id(1)) != nullptr);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetBasicDimensions(Collection& dimensions) const {
  return context_->GetBasicDimensions(object_, dimensions);
}
