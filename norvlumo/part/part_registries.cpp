// Lookups in the part's bodies.
#include "norvlumo/part/part_document.h"

using norvlumo::Body;
using norvlumo::BodyKind;

// A number without a body reads as the part body, so this result alone does not show that the body
// exists.
BodyKind CCatV5Part::LookupBodyType(int number) const {
  const Body* body = bodies.Find(number);
  return body == nullptr ? BodyKind::kPartBody : body->kind;
}

int CCatV5Part::GetBodyFeatureId(int number) const {
  const Body* body = bodies.Find(number);
  return body == nullptr ? -1 : body->featureId;
}

// An unknown body counts as shown.
bool CCatV5Part::GetBodyVisibility(int number) const {
  const Body* body = bodies.Find(number);
  return body == nullptr || body->shown;
}

// An unknown number is ignored, and HasBodyHandle goes on answering false for it.
void CCatV5Part::AddBodyHandle(int number) {
  if (Body* body = bodies.Find(number)) body->hasSolidHandle = true;
}

bool CCatV5Part::HasBodyHandle(int number) const {
  const Body* body = bodies.Find(number);
  return body != nullptr && body->hasSolidHandle;
}
