// The 3D annotations of a part.
#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// The number of entities that the components of its first surface lead to.
int AskAnnotatedEntities(const CKvTPSAnnotation& annotation, CKvPart& part) {
  int total = 0;
  std::unique_ptr<CKvUserSurface> surface;
  std::unique_ptr<CKvGeometricComponent> component;
  annotation.GetGeometry(0, surface);
  for (int i = 0; surface && surface->GetComponent(i, component) == CKV_DONE; ++i) {
    std::unique_ptr<CKvLinkedEntity> link;
    std::unique_ptr<CKvObjectCollection> entities;
    int count = 0;
    if (component->GetLinkedEntity(link) == CKV_DONE && link->GetEntities(&part, entities) == CKV_DONE)
      entities->GetCount(count);
    total += count;
  }
  return total;
}

}  // namespace

void AskAnnotations(CKvPart& part, Report& report) {
  const std::unique_ptr<CKvTPSSet> set(part.GetAnnotationSet());
  Json::Array all;
  for (int kind = KvTPSKind::kText; set && kind < KvTPSKind::kCount; ++kind) {
    CKvTPSShape::Shape shape;
    for (int i = 0; set->GetAnnotation(kind, i, shape) == CKV_DONE; ++i) {
      std::string name;
      TextDataStruct data;
      TextStyleStruct style;
      TextFrameStruct frame;
      shape->GetName(name);
      if (const auto* text = dynamic_cast<CKvTPSFramedText*>(shape.get())) {
        text->GetTextData(data, style);
        text->GetFrame(frame);
      }
      const auto* drawn = dynamic_cast<CKvTPSAnnotation*>(shape.get());
      all.push_back(Json::Object{
          {"name", name}, {"text", data.text}, {"entities", drawn ? AskAnnotatedEntities(*drawn, part) : 0}});
    }
  }
  report.Set("annotations", std::move(all));
}

}  // namespace norvlumo::testing
