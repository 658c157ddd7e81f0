// The names that place a user parameter in its document.
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace {

constexpr norvlumo::SpecVersion kFirstVersionWithNumberedSets = norvlumo::kSpecR13;
// Parameters get their numbers from a later version than sets do, so in between a numbered set can
// hold an unnumbered parameter.
constexpr norvlumo::SpecVersion kFirstVersionWithNumberedParameters = norvlumo::kSpecR14;

bool IsList(const CKvSpecObject* object) {
  return CKvSpecObject::IsOfType(object, norvlumo::literal_type::kList);
}
bool IsSetOrList(const CKvSpecObject* object) {
  return IsList(object) || CKvSpecObject::IsOfType(object, norvlumo::literal_type::kParameterSet);
}

struct SetStep {
  std::string name;  // empty when the set has none
  std::int32_t number = 0;
  bool isExternal = false;

  // Number 0 means no suffix: "Parameters" with 2 gives "Parameters.2", with 0 plain "Parameters".
  std::string Numbered() const { return number == 0 ? name : name + '.' + std::to_string(number); }
};

// An alias replaces the stored name and leaves the number at 0. Without one, the number is added
// only from kFirstVersionWithNumberedSets on.
SetStep StepOfSet(const CKvSpecObject* set, norvlumo::SpecVersion specVersion) {
  const auto has = [&](const char* name) { return CKvSpecObject::FindAttribute(set, name) != nullptr; };
  const auto text = [&](const char* name) { return CKvSpecObject::FindString(set, name).value_or(""); };
  const char* stored = CKvSpecObject::GetName(set);
  SetStep step{stored == nullptr ? "" : stored};
  if (has("CkeAliasName")) {
    step.name = text("CkeAliasName");
  } else if (specVersion >= kFirstVersionWithNumberedSets) {
    if (IsList(set) && has("Alias")) return {text("Alias")};
    step.number = set->GetInstanceNumber();
    // A list named "ListType" with instance number 3 reads "List.3". It returns here, so the
    // renaming of sets below does not touch it.
    if (IsList(set)) return {step.name == "ListType" ? "List" : step.name, step.number};
    if (step.name == "ParameterSet") step.name = "Parameters";
  }
  // Tested after both branches, since the name may come from the alias or from the store. The flag
  // must be taken before the name is replaced.
  step.isExternal = step.name == "ExternalParameterSet";
  if (step.isExternal) step.name = "External Parameters";
  return step;
}

// From the last step to the first.
std::string JoinSteps(const std::vector<std::string>& steps) {
  // Steps are collected from the parameter outwards: {"Length.1", "Parameters.2"} gives
  // "Parameters.2\Length.1".
  std::string path;
  for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
    if (step != steps.rbegin()) path += '\\';
    path += *step;
  }
  return path;
}

std::string PartNumberOf(const ParameterOwner& owner) {
  if (owner.isProduct) return owner.partNumber;
  const CKvSpecObject* root = CKvSpecBlock::GetProductRoot(owner.productBlock);
  // The part's own features are searched for a root only when there is no product block. A product
  // block without a root leaves the number empty.
  const std::int32_t candidates =
      owner.productBlock != nullptr ? 0 : CKvSpecBlock::GetFeatureCount(owner.block);
  for (std::int32_t i = 0; i < candidates && root == nullptr; ++i) {
    const CKvSpecObject* feature = CKvSpecBlock::GetFeature(owner.block, i);
    if (CKvSpecObject::HasProperty(feature, "IsRoot")) root = feature;
  }
  return CKvSpecObject::FindString(root, "_PartNumber").value_or("");
}

}  // namespace

// Each public getter calls this first, because the helpers dereference owner_.block and object_
// without a test.
CKv_ERROR CKvUserParameter::CheckOwner() const {
  if (owner_.block == nullptr) return owner_.isProduct ? CKV_NOTHING : CKV_OBJECT_MISSING;
  return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
}

std::string CKvUserParameter::GetOwnName(bool byMagnitude) const {
  const bool isNumbered = owner_.block->GetSpecVersion() >= kFirstVersionWithNumberedParameters;
  return SetStep{GetDisplayName(byMagnitude), isNumbered ? object_->GetInstanceNumber() : 0}.Numbered();
}

std::string CKvUserParameter::InItsSets(std::string name) const {
  std::vector<std::string> steps{std::move(name)};
  bool isExternal = false;
  // The climb ends at the first father that is neither set nor list, so sets beyond it do not
  // count.
  for (SpecWalk set(CKvSpecObject::GetFather(object_)); IsSetOrList(set); set.Up()) {
    const SetStep step = StepOfSet(set, owner_.block->GetSpecVersion());
    steps.push_back(step.Numbered());
    isExternal |= step.isExternal;
  }
  // By the text, not by the steps: a name outside any set loses what stands before its own backslash.
  const std::string path = JoinSteps(steps);
  // Drops the outermost step: "Parameters.1\Sizes.2\Length.3" becomes "Sizes.2\Length.3". One
  // external set among the steps keeps the whole path. Without a backslash, find gives npos, and
  // npos + 1 wraps to 0, which keeps all of the text.
  return isExternal ? path : path.substr(path.find('\\') + 1);
}

CKv_ERROR CKvUserParameter::GetFullName(std::string& name) const {
  name.clear();
  if (const CKv_ERROR result = CheckOwner(); result != CKV_DONE) return result;
  // A stored name is taken as it is, without part number or sets; GetAliasName puts the same name
  // into its sets.
  if (auto given = CKvSpecObject::FindString(object_, "name")) {
    name = *std::move(given);
    return CKV_DONE;
  }
  if (kind_ == kOfFeature && !owner_.isProduct) return GetFeaturePathName(name);
  name = PartNumberOf(owner_);
  if (!name.empty()) name += '\\';
  name += InItsSets(GetOwnName(IsNamedByResource()));
  return CKV_DONE;
}

CKv_ERROR CKvUserParameter::GetAliasName(std::string& name) const {
  name.clear();
  if (const CKv_ERROR result = CheckOwner(); result != CKV_DONE) return result;
  const auto given = CKvSpecObject::FindString(object_, "name");
  name = InItsSets(given ? *given
                         : GetOwnName(CKvSpecObject::GetTypeIndex(object_) == spec_type::kMagnitude.index));
  return CKV_DONE;
}

CKv_ERROR CKvUserParameter::GetFeaturePathName(std::string& name) const {
  // The one empty step is the slot that GetName fills, so the parameter's own name stays
  // innermost.
  std::vector<std::string> steps(1);
  GetName(steps.front());
  for (SpecWalk walk(CKvSpecObject::GetFather(object_)); walk; walk.Up()) {
    const CKvSpecObject* father = walk;
    // Without a nameFeature function only sets and lists add steps. Unlike InItsSets, this climb
    // passes over other fathers and goes on to the top.
    if (auto feature = owner_.nameFeature ? owner_.nameFeature(*father) : std::nullopt) {
      steps.push_back(*std::move(feature));
    } else if (IsSetOrList(father)) {
      const SetStep step = StepOfSet(father, owner_.block->GetSpecVersion());
      steps.push_back(IsList(father) ? step.name : step.Numbered());
    }
  }
  steps.push_back(PartNumberOf(owner_));
  // Empty names, a missing part number among them, would leave doubled or leading backslashes in
  // the path.
  std::erase(steps, std::string());
  name = JoinSteps(steps);
  return name.empty() ? CKV_NOTHING : CKV_DONE;
}
