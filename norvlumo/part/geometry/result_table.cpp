/*
 * Gathers the bodies of a part and the features in them, and writes them as lists that each follow
 * their length. A body has to be added before its features, since AddToBody looks it up to note
 * its result. features_ and holders_ grow together: what stands at one place in the first is held
 * by what stands there in the second. Compose changes nothing in the table and asks the spec
 * stream for the last changes only then.
 */
#include "norvlumo/part/geometry/result_table.h"

#include <algorithm>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr int kNone = -1;

void AppendList(ByteBuffer& out, const std::vector<int>& numbers) {
  out.U32(static_cast<std::uint32_t>(numbers.size()));
  for (const int number : numbers) out.I32(number);
}

}  // namespace

void ResultTable::AddBody(int feature, int father, int solid) {
  scopes_.push_back({feature, solid == 0 ? kNone : solid, solid != 0, father});
}

void ResultTable::Add(int feature, int holder) {
  if (release_ < kR11 && holder == kNone) return;
  features_.push_back(feature);
  holders_.push_back(holder);
}

void ResultTable::AddToBody(int feature, int body, bool isSolid, bool isHybrid) {
  const auto scope = std::ranges::find(scopes_, body, &Scope::feature);
  // A body with a solid keeps it as its result; in others a later feature replaces the earlier
  // one. This comes before the return for R10, which needs the results too.
  if (scope != scopes_.end() && !scope->hasSolid) scope->result = feature;
  if (release_ < kR11) return;

  if (release_ >= kR14) {
    // Feature 20 in body 9 adds -1, -1, 20, -1 to the features and -1, -1, 9, 9 to the holders.
    AddGroup({kNone, kNone, feature, kNone}, body);
    if (release_ == kR14 && isSolid) AddGroup({feature, kNone, feature, kNone}, body);
    if (release_ < kR17 && !isSolid && isHybrid) Add(feature, body);
  } else if (isSolid) {
    AddGroup({feature, kNone, feature, kNone}, body);
  } else {
    Add(feature, body);
  }
}

// Takes exactly four features, to match the four holders; otherwise the two lists would fall out
// of step.
void ResultTable::AddGroup(std::initializer_list<int> features, int body) {
  features_.insert(features_.end(), features);
  holders_.insert(holders_.end(), {kNone, kNone, body, body});
}

std::vector<std::uint8_t> ResultTable::Compose(const SpecStream& features, int current) const {
  std::vector<int> scopes, results, fathers, changes;
  for (const Scope& scope : scopes_) {
    scopes.push_back(scope.feature);
    results.push_back(scope.result);
    fathers.push_back(scope.father);
  }
  const auto addChanges = [&](const std::vector<int>& listed) {
    for (const int feature : listed) {
      // -1 names no feature and is passed on without a look into the stream, which keeps the
      // places in line.
      changes.push_back(feature == kNone ? kNone : static_cast<int>(features.ChangeOf(feature)));
    }
  };
  addChanges(scopes);
  if (release_ >= kR11) addChanges(features_);

  ByteBuffer out;
  out.U32(release_ < kR14 ? 2 : release_ < kR18 ? 3 : 4).U32(release_ < kR15 ? 0 : 2).U32(2);
  if (release_ >= kR14) out.U32(0);
  if (release_ >= kR18) out.I32(current);
  for (const std::vector<int>& list :
       {scopes, results, std::vector<int>(scopes.size(), kNone), fathers, changes, features_, holders_}) {
    AppendList(out, list);
  }
  if (release_ >= kR15) {
    constexpr std::uint32_t kOfSketches = 7;
    out.U32(kOfSketches);
    for (std::uint32_t list = 0; list < kOfSketches; ++list) out.U32(0);
  }
  return out.Take();
}

}  // namespace norvlumo
