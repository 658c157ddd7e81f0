// Lists the 3D annotations of a part.
#include <cstdio>

#include "norvlumo/reader.h"

int main(int argc, char** argv) {
  if (argc != 2) return std::fputs("usage: list_annotations FILE.CATPart\n", stderr), 2;
  const LoadOptionsStruct options{.loadAnnotations = 1, .loadFeatures = 1};
  CKvManager* manager = nullptr;
  CKvPart* opened = nullptr;
  GetReaderManager(manager);
  manager->OpenPart(argv[1], nullptr, opened, DocumentKind::kProbe, &options);
  const std::unique_ptr<CKvPart> part(opened);
  if (!part) return std::fprintf(stderr, "%s does not open as a part\n", argv[1]), 1;

  const std::unique_ptr<CKvTPSSet> set(part->GetAnnotationSet());
  for (int kind = KvTPSKind::kView; set && kind < KvTPSKind::kCount; ++kind) {
    CKvTPSShape::Shape shape;
    for (int i = 0; set->GetAnnotation(kind, i, shape) == CKV_DONE; ++i) {
      std::string name;
      TextDataStruct data;
      TextStyleStruct style;
      shape->GetName(name);
      if (const auto* text = dynamic_cast<CKvTPSFramedText*>(shape.get())) text->GetTextData(data, style);
      std::printf("%s\t%s\n", name.c_str(), data.text.c_str());
    }
  }
}
