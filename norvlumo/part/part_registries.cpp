// Lookups in the part's bodies and names.
#include "norvlumo/part/part_document.h"

using norvlumo::Body;
using norvlumo::BodyKind;

int CCatV5Part::LookupBodyType(int number) const {
  int bodyKind = static_cast<int>(BodyKind::kPartBody);
  GetBodyType(number, bodyKind);
  return bodyKind;
}

int CCatV5Part::GetBodyType(int number, int& bodyKind) const {
  const Body* body = bodies.Find(number);
  if (body == nullptr) return -1;
  bodyKind = static_cast<int>(body->kind);
  return 0;
}

int CCatV5Part::GetBodyFeatureId(int number) const {
  const Body* body = bodies.Find(number);
  return body == nullptr ? -1 : body->featureId;
}

bool CCatV5Part::GetBodyVisibility(int number) const {
  const Body* body = bodies.Find(number);
  return body == nullptr || body->shown;
}

void CCatV5Part::AddBodyHandle(int number) {
  if (Body* body = bodies.Find(number)) body->hasSolidHandle = true;
}

bool CCatV5Part::HasBodyHandle(int number) const {
  const Body* body = bodies.Find(number);
  return body != nullptr && body->hasSolidHandle;
}

int CCatV5Part::GetNameCounter(int nameIndex) const {
  const auto found = nameCounters_.find(nameIndex);
  return found == nameCounters_.end() ? -1 : found->second;
}
