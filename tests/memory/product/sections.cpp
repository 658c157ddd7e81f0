// Section planes, with what they cut.
#include <algorithm>
#include <memory>

#include "tests/memory/product/product_host.h"

namespace norvlumo::memory {

// Says one random section plane, remembers it in sections_ and has it made through Call.
// CompareSections later pairs the planes by position, so they must be created in the order in
// which they are remembered. Without a component nothing is said, since a cut has to name one.
void ProductHost::MakeSection(int id, Choices& choices) {
  if (components_.empty()) return;
  SaidSection& said = sections_.emplace_back();
  said.name = Text("Schnitt ", id);
  said.plane = Frame::Turned({choices.Real(-99, 99), choices.Real(-99, 99), choices.Real(-99, 99)},
                             choices.Real(0, 6), choices.Real(0, 6));
  said.size = {choices.Real(1, 500), choices.Real(1, 500), choices.Real(0, 50)};
  KvWSectionPlane section;
  section.name = CopyText(said.name.c_str());
  section.origin = said.plane.origin;
  section.uDirection = said.plane.x;
  section.vDirection = said.plane.y;
  section.wDirection = said.plane.z;
  section.width = said.size[0];
  section.height = said.size[1];
  section.thickness = said.size[2];
  // A layer that is not said stays empty in the memory and leaves the writer's own default in the
  // section.
  said.layer = choices.Perhaps("layer", 2, [](Choices& part) { return part.Number(0, 999); });
  if (said.layer) section.layer = *said.layer;
  said.color = choices.Perhaps("colour", 2, [](Choices& part) { return part.Color(); });
  if (said.color) section.color = *said.color;
  choices.Perhaps("cut", 2, [&](Choices& part) {
    const Component& component = *part.Among(components_);
    // Coordinates come in threes, so the count is a multiple of three: a draw of 2 gives 6
    // numbers, and pointCount below becomes 6 / 3 = 2.
    for (int i = 3 * part.Number(2, 5); i > 0; --i) said.cut.push_back(part.Real(-99, 99));
    section.interferenceCount = 1;
    section.interferences = new KvWInterference[1];
    KvWInterference& cut = section.interferences[0];
    cut.componentId = component.number;
    // A single segment holds all points, so its entry in pointsOnEachSegment equals pointCount.
    cut.segmentCount = 1;
    cut.pointCount = static_cast<int>(said.cut.size()) / 3;
    cut.pointsOnEachSegment = new int[1]{cut.pointCount};
    cut.pointCoordinates = new double[said.cut.size()];
    std::ranges::copy(said.cut, cut.pointCoordinates);
  });
  Call(said.name, [&](auto& product) { return product.CreateSection(&section); });
}

void ProductHost::CompareSections(const CKvProduct& product) {
  const std::unique_ptr<CKvSectionPlaneFactory> factory = product.GetSectionPlaneFactory();
  // No factory counts as no planes, which agrees with a product for which none was said.
  const int count = factory ? factory->GetCount() : 0;
  story_.Compare("sections: their number", "product", sections_.size(), count);
  // With differing numbers the pairs would be wrong and the index could run past the last plane
  // read. The difference in number is told already.
  if (static_cast<int>(sections_.size()) != count) return;
  for (int i = 0; const SaidSection& said : sections_) {
    const std::unique_ptr<CKvSectionPlane> section = factory->GetSectionPlane(i++);
    const char* name = nullptr;
    std::array<double, 3> size{}, origin{};
    std::array<double, 9> axes{};
    SectionPlaneGraphicsStruct graphics;
    section->GetName(name);
    section->GetWidth(size[0]);
    section->GetHeight(size[1]);
    section->GetThickness(size[2]);
    section->GetPosition(origin, axes);
    section->GetGraphicProperties(graphics);
    story_.Compare("section: name", said.name, said.name, name);
    story_.Compare("section: size", said.name, said.size, size);
    story_.Compare("section: origin", said.name, said.plane.origin, origin);
    story_.Compare("section: axes", said.name, std::array{said.plane.x, said.plane.y, said.plane.z}, axes);
    // A layer that was not said has to read as -1.
    story_.Compare("section: layer", said.name, said.layer.value_or(-1), graphics.resultLayer);
    // Without a said colour there is no expectation, so what the reader gives is not compared.
    if (said.color) story_.Compare("section: colour", said.name, *said.color, graphics.resultMeshColor);

    std::int32_t results = 0;
    section->GetResultCount(results);
    // MakeSection says one cut at most. A negative count from the reader is taken as none.
    story_.Compare("section: number of cuts", said.name, said.cut.empty() ? 0 : 1, std::max(results, 0));
    std::vector<double> cut;
    // The coordinates are fetched only if there is a result. A cut that got lost shows up in the
    // number above alone.
    if (results > 0) section->GetResultCoordinates(0, cut);
    if (results > 0) story_.Compare("section: points of a cut", said.name, said.cut, cut);
  }
}

}  // namespace norvlumo::memory
