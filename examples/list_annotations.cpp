// Lists the 3D annotations of a part or product: name, view, what it says, and what it applies to.
//
//   list_annotations FILE.CATPart | FILE.CATProduct
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>

#include "norvlumo/reader.h"
#include "output.h"
#include "printable.h"

namespace {

// Shared by both ways of opening, so a part opened alone, a product, and the parts that a
// product's links name are read with the same options.
constexpr LoadOptionsStruct kOptions{.loadAnnotations = 1, .loadFeatures = 1};

// The status of the open call is not kept: a part that is still null is the only sign of failure,
// and main and CountEntities go by that. The caller owns the result.
std::unique_ptr<CKvPart> OpenPart(const char* path) {
  CKvManager* manager = nullptr;
  CKvPart* part = nullptr;
  GetReaderManager(manager);
  manager->OpenPart(path, nullptr, part, DocumentKind::kProbe, &kOptions);
  return std::unique_ptr<CKvPart>(part);
}

// Empty text leaves the line as it is, so no separator stands alone: "A", "" and "B" give "A | B".
void Append(std::string& line, const std::string& text) {
  if (!text.empty()) line += (line.empty() ? "" : " | ") + text;
}

void Append(std::string& line, const std::unique_ptr<CKvTPSFormattedText>& formatted) {
  std::string text;
  if (formatted) formatted->GetText(text);
  Append(line, text);
}

// The first cast that succeeds decides how the text is put together. A kind without a branch gives
// an empty line, and Print then leaves out the colon too.
std::string TextOf(const CKvTPSAnnotation& annotation) {
  std::string line, text;
  CKvTPSAnnotation::FormattedText formatted;
  if (const auto* framed = dynamic_cast<const CKvTPSFramedText*>(&annotation)) {
    TextDataStruct data;
    TextStyleStruct style;
    framed->GetTextData(data, style);
    Append(line, data.formatted);
  } else if (const auto* tolerance = dynamic_cast<const CKvTPSGeometricTolerance*>(&annotation)) {
    // Rows count from 1 but boxes from 0, and last is the index of the last box, not a count: with
    // last = 2, boxes 0, 1 and 2 are read. The first row that has no box count ends the loop.
    for (int row = 1, last = 0; tolerance->GetBoxCount(row, last) == CKV_DONE; ++row) {
      for (int box = 0; box <= last && tolerance->GetBoxFormattedText(row, box, formatted) == CKV_DONE; ++box)
        Append(line, formatted);
    }
  } else if (const auto* roughness = dynamic_cast<const CKvTPSRoughness*>(&annotation)) {
    for (int field = 1; field <= 8; ++field) {
      roughness->GetFieldFormattedText(field, formatted);
      Append(line, formatted);
    }
  } else if (const auto* datum = dynamic_cast<const CKvTPSSimpleDatum*>(&annotation)) {
    datum->GetLabel(line);
  } else if (const auto* target = dynamic_cast<const CKvTPSDatumTarget*>(&annotation)) {
    // The call needs a place for the symbol, but only the two texts are shown, joined by the usual
    // separator.
    int symbol = 0;
    target->GetUpperText(line, symbol);
    target->GetLowerText(text);
    Append(line, text);
  } else if (const auto* dimension = dynamic_cast<const CKvTPSLinearDimension*>(&annotation)) {
    // std::to_string writes six decimals, so 12.5 reads "12.500000". If the value cannot be had,
    // the line stays empty.
    if (TPSDimensionValue value; dimension->GetMainValue(value) == CKV_DONE)
      line = std::to_string(value.value);
  }
  return line;
}

// In a product, each link tells the part that its faces and edges lie in.
int CountEntities(const CKvLinkedEntity& link, CKvPart* part) {
  // Owns a part opened for this link alone. It is declared ahead of the entities, so it is
  // destroyed after them.
  std::unique_ptr<CKvPart> linked;
  if (std::unique_ptr<CKvProduct> instance; link.GetProduct(instance) == CKV_DONE) {
    int status = 0;
    // From here on the caller's part no longer counts, even if the open fails and leaves null. The
    // file is opened anew for each such link.
    linked = OpenPart(instance->GetDocumentPath(status));
    part = linked.get();
  }
  CKvTPSShape::Collection entities;
  int count = 0;
  if (link.GetEntities(part, entities) == CKV_DONE) entities->GetCount(count);
  return count;
}

// Of its components and of the surfaces below: a dimension between two elements has one for each. In a
// damaged document a surface can hold itself, so there is an end to them.
int CountEntities(const CKvUserSurface& surface, CKvPart* part, int& surfacesLeft) {
  std::unique_ptr<CKvGeometricComponent> component;
  std::unique_ptr<CKvLinkedEntity> link;
  int count = 0;
  for (int i = 0; surface.GetComponent(i, component) == CKV_DONE; ++i) {
    if (component->GetLinkedEntity(link) == CKV_DONE) count += CountEntities(*link, part);
  }
  CKvTPSShape::Surface below;
  // The budget is passed by reference, so it bounds the whole walk and not just its depth.
  // Starting from 100, a surface that holds itself is entered 101 times, the first included, and
  // then the walk ends.
  for (int i = 0; surfacesLeft > 0 && surface.GetSubSurface(i, below) == CKV_DONE; ++i) {
    --surfacesLeft;
    count += CountEntities(*below, part, surfacesLeft);
  }
  return count;
}

// Looks at the geometry of index 0 only, and gives each annotation a fresh budget of surfaces.
int CountEntities(const CKvTPSAnnotation& annotation, CKvPart* part) {
  CKvTPSShape::Surface surface;
  int surfacesLeft = 100;
  return annotation.GetGeometry(0, surface) == CKV_DONE ? CountEntities(*surface, part, surfacesLeft) : 0;
}

void Print(const CKvTPSShape& shape, CKvPart* part) {
  std::string name;
  shape.GetName(name);
  std::printf("%s", Printable(name).c_str());
  if (const auto* annotation = dynamic_cast<const CKvTPSAnnotation*>(&shape)) {
    if (std::unique_ptr<CKvTPSProjectedView> view; annotation->GetView(view) == CKV_DONE) {
      view->GetName(name);
      std::printf(" in %s", Printable(name).c_str());
    }
    // A count of 0 is left out, whether nothing is linked or the links could not be followed.
    if (const int count = CountEntities(*annotation, part)) std::printf(", on %d element(s)", count);
    if (const std::string text = TextOf(*annotation); !text.empty())
      std::printf(": %s", Printable(text).c_str());
  }
  std::printf("\n");
}

void List(const std::unique_ptr<CKvTPSSet>& set, CKvPart* part) {
  if (!set) std::printf("no annotations\n");
  CKvTPSShape::Shape shape;
  // A null set has been reported above, and the test in the condition then keeps the loop from
  // touching it. The index starts again at 0 for each kind, and a kind ends at the first call that
  // fails.
  for (int kind = KvTPSKind::kText; set && kind < KvTPSKind::kCount; ++kind) {
    for (int i = 0; set->GetAnnotation(kind, i, shape) == CKV_DONE; ++i) Print(*shape, part);
  }
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FILE.CATPart | FILE.CATProduct\n", arguments[0]);
    return EXIT_FAILURE;
  }
  if (const auto part = OpenPart(arguments[1])) {
    List(part->GetAnnotationSet(), part.get());
  } else if (const auto product = OpenProductFile(arguments[1], kOptions); product && product->IsLoaded()) {
    // A product has no single part to hand down, so null goes in its place, and CountEntities
    // opens the part that each link names.
    List(product->GetTPSSet(), nullptr);
  } else {
    std::fprintf(stderr, "%s: %s\n", arguments[1], FailureOf(arguments[1], "no part or product").c_str());
    return EXIT_FAILURE;
  }
  return Finish(EXIT_SUCCESS);
}
