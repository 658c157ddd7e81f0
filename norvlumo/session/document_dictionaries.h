// The dictionaries of a document's spec streams under the names by which the writers know them. Each
// operation is one line over SpecDictionary. Adding always uses up a number; only AddSpecName, AddTpsExtName
// and AddSpecNameOfKind leave a known text alone. Finding gives -1 for an unknown text.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "norvlumo/records/spec_stream.h"

class DocumentDictionaries {
public:
  norvlumo::SpecStreams specStreams;

  // Main spec stream: the features of a part, the structure of a product.
  bool AddSpecName(std::string_view text) { return AddNew(specStreams.main.dictionary.names, text); }
  int FindSpecName(std::string_view text) const { return specStreams.main.dictionary.names.Find(text); }
  std::string GetSpecName(std::size_t position) const { return NameAt(specStreams.main, position); }
  int GetSpecNameCount() const { return static_cast<int>(specStreams.main.dictionary.names.Count()); }
  // The first name, in the order of the names, that has this number; empty when none has.
  std::string GetSpecNameByIndex(int index) const;
  bool AddSpecObject(std::string_view text) { return Add(specStreams.main.dictionary.objects, text); }
  int FindSpecObject(std::string_view text) const { return specStreams.main.dictionary.objects.Find(text); }
  bool AddSpecType(std::string_view text) { return Add(specStreams.main.dictionary.types, text); }
  int FindSpecType(std::string_view text) const { return specStreams.main.dictionary.types.Find(text); }
  int GetSpecTypeCount() const { return TypeCount(specStreams.main); }
  bool AddSpecAttrKey(std::string_view text) { return Add(specStreams.main.dictionary.attributeKeys, text); }
  int FindSpecAttrKey(std::string_view text) const {
    return specStreams.main.dictionary.attributeKeys.Find(text);
  }

  // By stream kind: 1 the main spec stream, 2 the selection-set stream of a part; any other kind is refused.
  bool AddSpecNameOfKind(int kind, std::string_view text);
  int FindSpecNameOfKind(int kind, std::string_view text) const;
  std::string GetSpecNameOfKind(int kind, std::size_t position) const;
  int GetSpecNameCountOfKind(int kind) const;
  bool AddSpecTypeOfKind(int kind, std::string_view text);
  int FindSpecTypeOfKind(int kind, std::string_view text) const;
  bool AddSpecAttrKeyOfKind(int kind, std::string_view text);
  int FindSpecAttrKeyOfKind(int kind, std::string_view text) const;

  // 3D annotation stream.
  bool AddAnnotName(std::string_view text) { return Add(specStreams.annotations.dictionary.names, text); }
  int FindAnnotName(std::string_view text) const {
    return specStreams.annotations.dictionary.names.Find(text);
  }
  std::string GetAnnotName(std::size_t position) const { return NameAt(specStreams.annotations, position); }
  int GetAnnotNameCount() const { return NameCount(specStreams.annotations); }
  bool AddAnnotObject(std::string_view text) { return Add(specStreams.annotations.dictionary.objects, text); }
  int FindAnnotObject(std::string_view text) const {
    return specStreams.annotations.dictionary.objects.Find(text);
  }
  bool AddAnnotType(std::string_view text) { return Add(specStreams.annotations.dictionary.types, text); }
  int FindAnnotType(std::string_view text) const {
    return specStreams.annotations.dictionary.types.Find(text);
  }
  bool AddAnnotAttrKey(std::string_view text) {
    return Add(specStreams.annotations.dictionary.attributeKeys, text);
  }
  int FindAnnotAttrKey(std::string_view text) const {
    return specStreams.annotations.dictionary.attributeKeys.Find(text);
  }

  // Annotation standard stream.
  bool AddAnnotStdName(std::string_view text) {
    return Add(specStreams.annotationStandard.dictionary.names, text);
  }
  int FindAnnotStdName(std::string_view text) const {
    return specStreams.annotationStandard.dictionary.names.Find(text);
  }
  std::string GetAnnotStdName(std::size_t position) const {
    return NameAt(specStreams.annotationStandard, position);
  }
  int GetAnnotStdNameCount() const { return NameCount(specStreams.annotationStandard); }

  // Annotation catalog stream.
  bool AddAnnotCatalogName(std::string_view text) {
    return Add(specStreams.annotationCatalog.dictionary.names, text);
  }
  int FindAnnotCatalogName(std::string_view text) const {
    return specStreams.annotationCatalog.dictionary.names.Find(text);
  }
  std::string GetAnnotCatalogName(std::size_t position) const {
    return NameAt(specStreams.annotationCatalog, position);
  }
  int GetAnnotCatalogNameCount() const { return NameCount(specStreams.annotationCatalog); }

  // Product structure inside a part.
  bool AddPartProdName(std::string_view text) { return Add(specStreams.partProduct.dictionary.names, text); }
  int FindPartProdName(std::string_view text) const {
    return specStreams.partProduct.dictionary.names.Find(text);
  }
  std::string GetPartProdName(std::size_t position) const {
    return NameAt(specStreams.partProduct, position);
  }
  int GetPartProdNameCount() const { return NameCount(specStreams.partProduct); }
  bool AddPartProdObject(std::string_view text) {
    return Add(specStreams.partProduct.dictionary.objects, text);
  }
  int FindPartProdObject(std::string_view text) const {
    return specStreams.partProduct.dictionary.objects.Find(text);
  }
  bool AddPartProdType(std::string_view text) { return Add(specStreams.partProduct.dictionary.types, text); }
  int FindPartProdType(std::string_view text) const {
    return specStreams.partProduct.dictionary.types.Find(text);
  }
  int GetPartProdTypeCount() const { return TypeCount(specStreams.partProduct); }
  bool AddPartProdAttrKey(std::string_view text) {
    return Add(specStreams.partProduct.dictionary.attributeKeys, text);
  }
  int FindPartProdAttrKey(std::string_view text) const {
    return specStreams.partProduct.dictionary.attributeKeys.Find(text);
  }

  // Materials of a part or material document.
  bool AddMatName(std::string_view text) { return Add(specStreams.materials.dictionary.names, text); }
  int FindMatName(std::string_view text) const { return specStreams.materials.dictionary.names.Find(text); }
  std::string GetMatName(std::size_t position) const { return NameAt(specStreams.materials, position); }
  int GetMatNameCount() const { return NameCount(specStreams.materials); }
  bool AddMatObject(std::string_view text) { return Add(specStreams.materials.dictionary.objects, text); }
  int FindMatObject(std::string_view text) const {
    return specStreams.materials.dictionary.objects.Find(text);
  }
  bool AddMatType(std::string_view text) { return Add(specStreams.materials.dictionary.types, text); }
  int FindMatType(std::string_view text) const { return specStreams.materials.dictionary.types.Find(text); }
  bool AddMatAttrKey(std::string_view text) {
    return Add(specStreams.materials.dictionary.attributeKeys, text);
  }
  int FindMatAttrKey(std::string_view text) const {
    return specStreams.materials.dictionary.attributeKeys.Find(text);
  }

  // Materials of a product.
  bool AddProdMatName(std::string_view text) {
    return Add(specStreams.productMaterials.dictionary.names, text);
  }
  int FindProdMatName(std::string_view text) const {
    return specStreams.productMaterials.dictionary.names.Find(text);
  }
  std::string GetProdMatName(std::size_t position) const {
    return NameAt(specStreams.productMaterials, position);
  }
  int GetProdMatNameCount() const { return NameCount(specStreams.productMaterials); }
  bool AddProdMatObject(std::string_view text) {
    return Add(specStreams.productMaterials.dictionary.objects, text);
  }
  int FindProdMatObject(std::string_view text) const {
    return specStreams.productMaterials.dictionary.objects.Find(text);
  }
  bool AddProdMatType(std::string_view text) {
    return Add(specStreams.productMaterials.dictionary.types, text);
  }
  int FindProdMatType(std::string_view text) const {
    return specStreams.productMaterials.dictionary.types.Find(text);
  }
  bool AddProdMatAttrKey(std::string_view text) {
    return Add(specStreams.productMaterials.dictionary.attributeKeys, text);
  }
  int FindProdMatAttrKey(std::string_view text) const {
    return specStreams.productMaterials.dictionary.attributeKeys.Find(text);
  }

  // Annotation extension of a product; a known name is left alone.
  bool AddTpsExtName(std::string_view text) {
    return AddNew(specStreams.annotationExtension.dictionary.names, text);
  }
  int FindTpsExtName(std::string_view text) const {
    return specStreams.annotationExtension.dictionary.names.Find(text);
  }
  std::string GetTpsExtName(std::size_t position) const {
    return NameAt(specStreams.annotationExtension, position);
  }
  int GetTpsExtNameCount() const { return NameCount(specStreams.annotationExtension); }
  bool AddTpsExtType(std::string_view text) {
    return Add(specStreams.annotationExtension.dictionary.types, text);
  }
  int FindTpsExtType(std::string_view text) const {
    return specStreams.annotationExtension.dictionary.types.Find(text);
  }
  int GetTpsExtTypeCount() const { return TypeCount(specStreams.annotationExtension); }

  // Named views of a product.
  bool AddProdViewName(std::string_view text) { return Add(specStreams.productViews.dictionary.names, text); }
  int FindProdViewName(std::string_view text) const {
    return specStreams.productViews.dictionary.names.Find(text);
  }
  bool AddProdViewType(std::string_view text) { return Add(specStreams.productViews.dictionary.types, text); }
  int FindProdViewType(std::string_view text) const {
    return specStreams.productViews.dictionary.types.Find(text);
  }
  bool AddProdViewAttrKey(std::string_view text) {
    return Add(specStreams.productViews.dictionary.attributeKeys, text);
  }
  int FindProdViewAttrKey(std::string_view text) const {
    return specStreams.productViews.dictionary.attributeKeys.Find(text);
  }

  // Scenes of a product.
  bool AddSceneName(std::string_view text) { return Add(specStreams.scenes.dictionary.names, text); }
  int FindSceneName(std::string_view text) const { return specStreams.scenes.dictionary.names.Find(text); }
  bool AddSceneType(std::string_view text) { return Add(specStreams.scenes.dictionary.types, text); }
  int FindSceneType(std::string_view text) const { return specStreams.scenes.dictionary.types.Find(text); }
  bool AddSceneAttrKey(std::string_view text) {
    return Add(specStreams.scenes.dictionary.attributeKeys, text);
  }
  int FindSceneAttrKey(std::string_view text) const {
    return specStreams.scenes.dictionary.attributeKeys.Find(text);
  }

  // Scene components of a product.
  bool AddSceneCompName(std::string_view text) {
    return Add(specStreams.sceneComponents.dictionary.names, text);
  }
  int FindSceneCompName(std::string_view text) const {
    return specStreams.sceneComponents.dictionary.names.Find(text);
  }
  bool AddSceneCompType(std::string_view text) {
    return Add(specStreams.sceneComponents.dictionary.types, text);
  }
  int FindSceneCompType(std::string_view text) const {
    return specStreams.sceneComponents.dictionary.types.Find(text);
  }
  bool AddSceneCompAttrKey(std::string_view text) {
    return Add(specStreams.sceneComponents.dictionary.attributeKeys, text);
  }
  int FindSceneCompAttrKey(std::string_view text) const {
    return specStreams.sceneComponents.dictionary.attributeKeys.Find(text);
  }

  // New scenes of a product.
  bool AddNewSceneName(std::string_view text) { return Add(specStreams.newScenes.dictionary.names, text); }
  int FindNewSceneName(std::string_view text) const {
    return specStreams.newScenes.dictionary.names.Find(text);
  }
  bool AddNewSceneType(std::string_view text) { return Add(specStreams.newScenes.dictionary.types, text); }
  int FindNewSceneType(std::string_view text) const {
    return specStreams.newScenes.dictionary.types.Find(text);
  }
  bool AddNewSceneAttrKey(std::string_view text) {
    return Add(specStreams.newScenes.dictionary.attributeKeys, text);
  }
  int FindNewSceneAttrKey(std::string_view text) const {
    return specStreams.newScenes.dictionary.attributeKeys.Find(text);
  }

  // Section views of a product.
  bool AddSectionName(std::string_view text) { return Add(specStreams.sections.dictionary.names, text); }
  int FindSectionName(std::string_view text) const {
    return specStreams.sections.dictionary.names.Find(text);
  }
  bool AddSectionType(std::string_view text) { return Add(specStreams.sections.dictionary.types, text); }
  int FindSectionType(std::string_view text) const {
    return specStreams.sections.dictionary.types.Find(text);
  }
  bool AddSectionAttrKey(std::string_view text) {
    return Add(specStreams.sections.dictionary.attributeKeys, text);
  }
  int FindSectionAttrKey(std::string_view text) const {
    return specStreams.sections.dictionary.attributeKeys.Find(text);
  }

  // Named views of a part.
  bool AddViewName(std::string_view text) { return Add(specStreams.partViews.dictionary.names, text); }
  int FindViewName(std::string_view text) const { return specStreams.partViews.dictionary.names.Find(text); }
  bool AddViewType(std::string_view text) { return Add(specStreams.partViews.dictionary.types, text); }
  int FindViewType(std::string_view text) const { return specStreams.partViews.dictionary.types.Find(text); }
  bool AddViewAttrKey(std::string_view text) {
    return Add(specStreams.partViews.dictionary.attributeKeys, text);
  }
  int FindViewAttrKey(std::string_view text) const {
    return specStreams.partViews.dictionary.attributeKeys.Find(text);
  }

  // The document default camera.
  bool AddDefaultViewName(std::string_view text) {
    return Add(specStreams.defaultView.dictionary.names, text);
  }
  int FindDefaultViewName(std::string_view text) const {
    return specStreams.defaultView.dictionary.names.Find(text);
  }
  bool AddDefaultViewType(std::string_view text) {
    return Add(specStreams.defaultView.dictionary.types, text);
  }
  int FindDefaultViewType(std::string_view text) const {
    return specStreams.defaultView.dictionary.types.Find(text);
  }
  bool AddDefaultViewAttrKey(std::string_view text) {
    return Add(specStreams.defaultView.dictionary.attributeKeys, text);
  }
  int FindDefaultViewAttrKey(std::string_view text) const {
    return specStreams.defaultView.dictionary.attributeKeys.Find(text);
  }

private:
  template <typename Table>
  static bool Add(Table& table, std::string_view text) {
    table.Add(text);
    return true;
  }
  static bool AddNew(norvlumo::NameTable& names, std::string_view text) {
    names.Number(text);
    return true;
  }
  static std::string NameAt(const norvlumo::SpecStream& stream, std::size_t position);
  static int NameCount(const norvlumo::SpecStream& stream) {
    return static_cast<int>(stream.dictionary.names.InOrder().size());
  }
  // -1 for an empty table.
  static int TypeCount(const norvlumo::SpecStream& stream) {
    return stream.dictionary.types.Count() == 0 ? -1 : static_cast<int>(stream.dictionary.types.Count());
  }
  norvlumo::SpecDictionary* OfKind(int kind);
  const norvlumo::SpecDictionary* OfKind(int kind) const {
    return const_cast<DocumentDictionaries*>(this)->OfKind(kind);
  }
};
