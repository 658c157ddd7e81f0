// The numbers by which a product's records refer to the catalogs among its links. They shift with
// what the product holds.
#pragma once

namespace norvlumo {

struct ProductStreams {
  int documentLinks = 0;
  int materialLinks = 0;  // to images, the catalog of shaders and the material document
  bool namedViews = false;
  bool materials = false;
  bool sections = false;
  bool scenes = false;
  bool addedProperties = false;
  bool parameters = false;
  bool annotations = false;

  // The links to catalogs by their names; that by its identifier follows each.
  constexpr int CameraCatalog() const { return 6 + documentLinks; }
  constexpr int MaterialCatalogs() const { return CameraCatalog() + (namedViews ? 2 : 0); }
  constexpr int SectionCatalog() const { return MaterialCatalogs() + (materials ? 10 + materialLinks : 0); }
  constexpr int SceneCatalog() const { return SectionCatalog() + (sections ? 2 : 0); }
  // By its identifier. Materials bring it along.
  constexpr int LiteralCatalog() const {
    return materials ? MaterialCatalogs() + 9 : SceneCatalog() + (scenes ? 2 : 0);
  }

  // Kinds 0 to 7; -1 for any other.
  constexpr int Number(int kind) const {
    if (kind < 0 || kind > 7) return -1;
    int first = SceneCatalog() - 1 + (scenes ? 2 : 0);
    if ((addedProperties && !materials) || parameters || annotations) first += 1;

    constexpr int kWithout[] = {2, 3, 4, 1, 5, 7, 6, 0};
    if (!materials) return first + kWithout[kind];
    constexpr struct {
      bool isAmongMaterials;
      int offset;
    } kWith[] = {{true, 2}, {true, 3}, {false, 1}, {true, 7}, {false, 2}, {false, 4}, {false, 3}, {false, 0}};
    return (kWith[kind].isAmongMaterials ? MaterialCatalogs() : first) + kWith[kind].offset;
  }
};

}  // namespace norvlumo
