// CCatV5Part, a CATPart under construction. It is created with its output file, initialised once with the
// host's options, which writes the default feature tree into its spec streams, and filled by the entities
// that the host creates. Closing it runs the write steps, which read everything collected here.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/part/part_bodies.h"
#include "norvlumo/part/part_counters.h"
#include "norvlumo/part/type_ids.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

// A feature of the standard layers container. Layers 0 and 1 exist in every part.
struct Layer {
  int number = 0;
  std::string name;
};
struct LayerFilter {
  std::string name;
  std::string expression;  // such as (Layer=2 + Layer=4)
};

// A body or entity that other documents can refer to by name.
struct Publication {
  int kind = 1;       // 1 for a body
  int featureId = 0;  // object number of what is published
  int body = 0;       // the host's body number
  std::string name;
};

// What a part shows of its annotations in one view.
struct CaptureMembers {
  std::vector<int> bodies;       // feature ids
  std::vector<int> annotations;  // annotation ids
};

// The plane of a named view: origin, side vector, zenith.
struct ViewFrame {
  KvWVector origin, side, zenith;
};

// A container's identifier: 32 hex digits, and the forms in which streams and the directory hold it.
struct ContainerIdentifier {
  std::string hex;
  std::string octets;  // every byte as 3B 01 and the byte
  std::string text;    // the four words in lower-case hexadecimal, joined by "_"
};

}  // namespace norvlumo

class CCatV5Part : public CCatiaV5File {
public:
  // Opens the output file and the temporary files; setUpStatus tells whether that worked: -1 without an
  // output file, -2 to -4 without a temporary file. An existing document's identifier is kept, so that links
  // to it hold.
  CCatV5Part(std::string_view outputPath, std::string_view existingIdentifier);
  ~CCatV5Part() override;

  // Takes release and first body from the options and builds the default content. A part of session mode also
  // takes over the journal and the visualisation switch of the session's own object.
  int InitializePart(const KvWPartOpt& options, bool fromSession);

  // ---- Bodies ----

  norvlumo::PartBodies bodies;
  int currentBody = 0;          // receives new geometry
  int currentSolidFeature = 0;  // feature of the last hybrid or part body made current
  int currentOwnerFeature = 0;  // feature under which the next records are filed
  bool colorFromParent = false;
  KvWBodyProp mainBodyProperties;

  int GetBodyCount() const { return bodies.Count(); }
  // The kind of a body; that of a part body for an unknown number.
  int LookupBodyType(int number) const;
  int GetBodyType(int number, int& kind) const;
  int GetCurrentBodyType() const { return LookupBodyType(currentBody); }
  // Feature ids; both also make the body the owner of the records that follow.
  int GetCurrentBodyIndex();
  int UseBodyFeatureId(int number);
  int GetBodyFeatureId(int number) const;
  bool GetBodyVisibility(int number) const;
  void AddBodyHandle(int number);
  bool HasBodyHandle(int number) const;

  int CreateMechanicalBody(int parentFeature, const KvWBodyProp& properties);
  int CreateHybridBody(const KvWBodyProp& properties, int parentFeature, int parentNumber);
  int CreateGeometricalSet(const KvWBodyProp& properties, int parentFeature, int parentNumber, bool ordered);

  // ---- Names, types, counters ----

  norvlumo::PartCounters counters;
  norvlumo::TypeIds productTypeIds{52};
  norvlumo::TypeIds partSpecTypeIds{148};
  norvlumo::TypeIds materialTypeIds{52};
  norvlumo::TypeIds annotationTypeIds{132};

  // The number that the next repetition of a name gets; -1 for a name not repeated yet.
  int GetNameCounter(int nameIndex) const;
  void SetNameCounter(int nameIndex, int next) { nameCounters_[nameIndex] = next; }

  void RegisterProductTypeId(int code) { productTypeIds.Register(code); }
  int GetProductTypeId(int code) const { return productTypeIds.Find(code); }
  void RegisterPartSpecTypeId(int code) { partSpecTypeIds.Register(code); }
  int GetPartSpecTypeId(int code) const { return partSpecTypeIds.Find(code); }
  void RegisterMaterialTypeId(int code, int offset) { materialTypeIds.Register(code, offset); }
  int GetMaterialTypeId(int code) const { return materialTypeIds.Find(code); }
  void RegisterAnnotationTypeId(int code) { annotationTypeIds.Register(code); }
  int GetAnnotationTypeId(int code) const { return annotationTypeIds.Find(code); }

  // ---- Layers, views, selection sets, publications, captures ----

  std::vector<norvlumo::Layer> layers;
  std::vector<norvlumo::LayerFilter> filters;
  std::vector<norvlumo::Publication> publications;
  std::vector<std::string> selectionSetNames;
  std::multimap<int, int> selectionSetMembers;  // set id to the members' feature ids
  std::vector<norvlumo::CaptureMembers> captures;
  std::vector<norvlumo::ViewFrame> viewFrames;
  std::map<std::string, int, std::less<>> datumLabels;  // label to number, from 1

  int AddLayer(int number, const char* name);
  int CreateSelectionSet(std::string_view name);

  // ---- Identifiers and links ----

  norvlumo::ContainerIdentifier documentIdentifier;
  norvlumo::ContainerIdentifier productContainer;
  norvlumo::ContainerIdentifier specContainer;
  norvlumo::ContainerIdentifier cgrContainer;

  // ---- Streams of graphic attributes ----

  norvlumo::TemporaryStream attributeHeaders;
  norvlumo::TemporaryStream attributeCells;

  // ---- Journal; see norvlumo/journal/log_file.h ----

  // Materials and 3D annotations of the part (id 0) or of the entity with that geometry id. Always 0.
  int LogMaterial(const KvWMaterialGeneric& material, int id, bool toLinkedFile = false);
  int LogMaterialLinkToFirstBody(int linkedMaterial);
  int LogDatumElement(const KvWDrwDatumElement& element, int id);
  int LogDatumTarget(const KvWDrwDatumTarget& target, int id);
  int LogFlagNote(const KvWDrwFlagNote& note, int id);
  int LogNoteObjectAttribute(const KvWDrwNoteObjectAttribute& note, int id);
  int LogGeomTolerance(const KvWDrwGeometricalTolerance& tolerance, int id);
  int LogRoughness(const KvWDrwRoughness& roughness, int id);
  int LogText(const KvWDrwText& text, int id);

  // ---- Write steps ----

  int BeginWrite() override;
  int WriteContent() override;
  int WriteMainContainers() override;
  int WriteOptionalContainers() override;
  int WriteContainerDirectory() override;

private:
  std::map<int, int> nameCounters_;
  std::string existingIdentifier_;
};
