/*
 * Finds what hangs on an annotation's feature: its name, the annotation that it follows and its
 * leaders. Related features are reached through references in attributes, and CreateRelated turns
 * them into annotations with the document and transform of this one, so that a leader is mapped as
 * its owner is. The name, reference and leader are emptied before the lookups, so a failure leaves
 * no earlier result in them.
 */
#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

#include "norvlumo/reader/drawing/annotations/annotation_factory.h"
#include "norvlumo/reader/drawing/drawing_features.h"

using namespace norvlumo::drawing;

CKvDrwAnnotationEntity::CKvDrwAnnotationEntity(const Source& source, Type type)
    : CKvDrwEntity(&source.object, kAnnotation),
      document_(source.document),
      transform_(source.transform),
      type_(type) {}

CKv_ERROR CKvDrwAnnotationEntity::GetName(std::string& name) const {
  name.clear();
  const Object* father = Object::GetFather(object_);
  if (father == nullptr) return CKV_OBJECT_MISSING;
  const std::int32_t fatherType = Object::GetTypeIndex(father);
  if (!IsOneOf(fatherType, drafting_type::kDimensionSystem.index, drafting_type::kDressUp.index))
    return CKV_NOTHING;
  return Guarded([&] {
    // Below a dress-up the feature's own name counts, below a dimension system that of the father.
    return Answer(Object::GetDisplayName(fatherType == drafting_type::kDressUp.index ? object_ : father),
                  name, CKV_DONE);
  });
}

CKv_ERROR CKvDrwAnnotationEntity::GetPositionalReference(const char* association,
                                                         Annotation& reference) const {
  constexpr const char* kReference = "PositionnalReference";  // so it is stored

  reference.reset();
  const Object* tie = Referenced(object_, association);
  if (!Has(tie, kReference)) return CKV_OBJECT_MISSING;
  const Object* followed = Referenced(tie, kReference);
  // Tested before CreateRelated, which would answer CKV_NOT_BUILT for followed geometry, although
  // that is a valid case.
  if (!Is(followed, drafting_type::kText) && !Is(followed, drafting_type::kLeader)) return CKV_DONE;
  return CreateRelated(followed, reference);
}

CKv_ERROR CKvDrwAnnotationEntity::CreateRelated(const CKvSpecObject* feature, Annotation& annotation) const {
  return HandOut(annotation, feature == nullptr ? CKV_OBJECT_MISSING : CKV_NOT_BUILT,
                 [&] { return CreateAnnotation(feature, document_, transform_); });
}

CKv_ERROR CKvDrwLeaderOwner::GetLeaderCount(std::int32_t& count) const {
  count = CKvSpecVal::GetValueCount(Object::FindValue(object_, "LeaderList"));
  return CKV_DONE;
}

CKv_ERROR CKvDrwLeaderOwner::GetLeader(std::int32_t index, Annotation& leader) const {
  leader.reset();
  std::int32_t count = 0;
  // The call is virtual, so an override also sets the range for the index. Its status is dropped,
  // as the count alone decides.
  GetLeaderCount(count);
  if (!IsInside(index, count)) return CKV_OUT_OF_RANGE;
  if (KindOf(object_, "LeaderList") != SpecValueKind::kObject) return CKV_NOTHING;
  return CreateRelated(Referenced(object_, "LeaderList", index), leader);
}
