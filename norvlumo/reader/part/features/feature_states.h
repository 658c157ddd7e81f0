// Which features of a part are used up, and which are shown, as far as the features tell. In an ordered body
// or set an operation uses up what it changes, and stands for it. The builder of the tree has the features of
// each body and set examined, in the order in which it meets them. After that no question changes an answer.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "norvlumo/reader/core/spec/spec_object.h"

class CKvPartFeatureModel;

class FeatureStates {
public:
  using Feature = CKvSpecObject;

  explicit FeatureStates(CKvPartFeatureModel& model) : model_(model) {}

  // The members of a body or set, and those of the bodies and sets among them. Each is examined once.
  void Examine(const Feature* body);
  void MarkExamined(const Feature* body) { examined_.insert(body); }
  // What a surface is built on. Gives those of its inputs that it holds itself, and that are examined
  // already.
  std::vector<const Feature*> ExamineInputs(const Feature* feature);

  // The operation that has used a feature up, or null. A plain set, one without "_Type", goes on showing what
  // is used up in it.
  const Feature* FindUser(const Feature* feature, bool alsoInPlainSet) const;
  // Neither hidden nor used up, nor hidden with what holds it or with what it stands for.
  bool IsShown(const Feature* feature);

private:
  using FeatureSet = std::unordered_set<const Feature*>;
  using Answers = std::unordered_map<const Feature*, bool>;

  struct Use {
    const Feature* operation;
    bool isInPlainSet;
  };

  // Which of the features above one hide it, too. Each value includes those before it.
  enum Reach : std::uint8_t { kNothing, kBodiesAndSets, kAllButOperations, kEveryFeature, kReachCount };

  void UseUp(const Feature* input, const Use& use);
  void KeepUnused(const Feature* feature);
  void ExamineMember(const Feature* member);
  void ExamineSolidOperation(const Feature* operation);
  const Feature* FindChangedSurface(const Feature* operation) const;
  void FollowOperands(const Feature* operation);

  std::optional<Reach> FindReach(const Feature* feature);
  const Feature* FindReplaced(const Feature* operation) const;
  bool IsMarkedShown(const Feature* feature);
  bool AreSolidsShown(const Feature* body);
  bool HidesItsBody(const Feature* solid) const;
  bool AreHoldersShown(const Feature* first, Reach reach);

  CKvPartFeatureModel& model_;
  FeatureSet examined_;
  FeatureSet followed_;  // operands whose own operands are known
  std::unordered_map<const Feature*, Use> uses_;

  // Answers that are kept.
  Answers markedShown_;                            // by operation
  Answers solidsShown_;                            // by body
  std::array<Answers, kReachCount> holdersShown_;  // from a feature upwards
};
