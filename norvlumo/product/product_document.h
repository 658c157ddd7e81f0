// CCatV5Product, a CATProduct under construction. The operations of the module that it overrides do their
// work here; the module checks their arguments first.
#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "norvlumo/api/extension.h"
#include "norvlumo/format/release.h"
#include "norvlumo/product/components.h"
#include "norvlumo/product/scene.h"
#include "norvlumo/session/annotation_kinds.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/layers.h"

class CCatV5Product : public CCatiaV5File {
public:
  // Opens the output file; setUpStatus is negative when the document could not be set up. An existing
  // document's identifier is kept, so that links to it hold.
  CCatV5Product(std::string_view outputPath, norvlumo::Release ofDocument, bool withScenes,
                std::string_view existingIdentifier);

  // By their ids; 0 is the product itself.
  std::deque<norvlumo::Component> components;
  norvlumo::ExistingFiles existingFiles;

  bool HasComponent(int id) const { return id >= 0 && id < std::ssize(components); }
  // Of the object that stands for a component in the product's structure. Known when the product is closed.
  int GetInstanceNumber(int id) const;

  // The operations below are called by their namesakes of the module, which check, journal and catch. A
  // product is also the module that hosts get while it is the work document; by this type they do not
  // override those.
  struct ComponentId {
    ComponentId(int id) : value(id) {}
    operator int() const { return value; }
    int value;
  };

  int AddExistingComponent(const char* componentPath, const KvWTransform* placement, ComponentId parent);
  int SetComponentColor(ComponentId component, const KvWColor& color);
  int SetComponentVisibility(ComponentId component, KvWVisibility visibility);
  int SetComponentTransparency(ComponentId component, const int& transparency);
  int SetComponentLineType(ComponentId component, const int& lineType);
  int SetComponentLineThickness(ComponentId component, const int& thickness);
  int SetComponentProductProp(ComponentId component, const KvWFileProperties* properties);
  int SetComponentInstanceName(ComponentId component, const char* name);

  int GetSubCompData(ComponentId component, int& count, char**& names, int*& levels, int*& ids);
  int SetSubCompColor(ComponentId component, int subComponent, const KvWColor& color);
  int SetSubCompTransparency(ComponentId component, int subComponent, const int& transparency);
  int SetSubCompVisibility(ComponentId component, int subComponent, KvWVisibility visibility);
  int SetSubCompLineType(ComponentId component, int subComponent, const int& lineType);
  int SetSubCompLineThickness(ComponentId component, int subComponent, const int& thickness);
  int SetSubCompTransformationMatrix(ComponentId component, int subComponent, const KvWTransform* matrix);

  // A full material, or a link to one of the linked material document.
  using CCatiaV5File::SetComponentMaterial;
  int SetComponentMaterial(int component, const KvWMaterial* material);
  int SetComponentMaterialLink(int component, const KvWMaterialAsLink* material);
  // How the product itself is shown.
  int SetRootDisplayProperties(const KvWDisplayProp& properties);
  // -6212 when a section or one of its interferences names a component that the product does not have.
  int CheckSectionComponents(const KvWSectionPlane& plane) const;

  std::vector<KvWSectionPlane> sectionPlanes;
  int sectionCount = 0;  // of those that are written
  std::vector<norvlumo::Scene> scenes;
  norvlumo::DisplayNames sceneNames;

  // From V5R19; 0, or the code that refuses the annotation. Products have no note object attributes.
  using CCatiaV5File::SetAnnotation;
  int SetAnnotation(KvWDrwDatumTarget* annotation) override;
  int SetAnnotation(KvWDrwDatumElement* annotation) override;
  int SetAnnotation(KvWDrwRoughness* annotation) override;
  int SetAnnotation(KvWDrwGeometricalTolerance* annotation) override;
  int SetAnnotation(KvWDrwFlagNote* annotation) override;
  int SetAnnotation(KvWDrwText* annotation) override;
  std::deque<norvlumo::Annotation> annotations;
  // Only a product with annotations writes layers.
  std::vector<norvlumo::Layer> layers = norvlumo::StandardLayers();
  // For such a product. The first makes their records: once the links are settled, and before the
  // containers are listed. The second writes their containers, the last of the optional ones.
  void WriteStoredAnnotations();
  void WriteAnnotationGroup();

  int AddInstanceSpecAttribute(int component, const NORVLUMOExtension::SPECAttributeType& attribute);

  int BeginWrite() override;
  int WriteContent() override;
  int WriteMainContainers() override;
  int WriteOptionalContainers() override;

private:
  // Null for the product itself, too.
  norvlumo::Component* FindComponent(int id);

  std::int64_t mostObjects_ = 0;  // that the structure can have
};
