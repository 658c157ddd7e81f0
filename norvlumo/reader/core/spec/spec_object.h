// One object of a spec container: a feature, a literal, a startup, a location in the B-rep, a named
// reference. The parser makes and fills it; everything else in the reader asks it. The static queries answer
// on a null object too, so that callers chain lookups without testing every step.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/kv_raw_data.h"
#include "norvlumo/reader/core/spec/spec_attribute.h"
#include "norvlumo/reader/core/spec/spec_data_block.h"
#include "norvlumo/reader/core/spec/spec_property.h"
#include "norvlumo/reader/core/spec/spec_types.h"
#include "norvlumo/reader/core/spec/spec_value.h"

class CKvSpecBlock;

class NORVLUMO_API CKvSpecObject : public CKvObject {
public:
  enum Kind : std::int32_t {
    kFeature = 0,  // so are 1 and 7
    kLiteral = 2,
    kReference = 3,  // locations in the B-rep and named references
    kStartup = 8,
  };

  // What the record of a literal says of its state. The meaning of the last two is not known.
  enum StateFlag : std::uint8_t { kParameterFlag = 2, kStateFlag4 = 4, kStateFlag8 = 8 };

  // What few objects carry.
  struct Details {
    const char* secondName = nullptr;
    const char* lateType = nullptr;
    const char* headerString = nullptr;
    const char* extraText = nullptr;
    const char* inheritedName = nullptr;
    CKvByteBuffer idRecordTail;  // what follows the id
    CKvSpecObject* relatedObject = nullptr;
    std::unique_ptr<CKvRawData> headerRecord;
    std::unique_ptr<CKvRawData> referenceRecord;
    std::unique_ptr<CKvRawData> externalLink;
    std::optional<CKvByteBuffer> extraData;
    std::vector<CKvSpecDataBlock> dataBlocks;
    std::vector<std::int32_t> locationInts;
    std::vector<std::int32_t> listedIds;
    // Where the object's records stand in the stream, for writers that change a stream in place.
    std::unique_ptr<std::array<std::uint32_t, 10>> offsets;
    std::vector<CKvSpecObject*> parameters;  // by key
  };

  // A parameter of a feature with its values: the present one first, then those of its list.
  struct ParameterValues {
    std::optional<std::string> name;
    SpecValueKind kind = SpecValueKind::kInt;
    std::int32_t count = 0;
    // Texts are the block's, null for empty ones. A list names a text of any length in one byte, again and
    // again.
    std::variant<std::monostate, std::vector<std::int32_t>, std::vector<double>, std::vector<const char*>>
        values;
  };

  CKvSpecObject(CKvSpecBlock* block, Kind kind) : block_(block), kind_(kind) {}

  // Identity.
  static std::uint32_t GetId(const CKvSpecObject* object);
  // As attributes and maps hold ids; -1 for null.
  static std::int32_t GetSignedId(const CKvSpecObject* object) {
    return static_cast<std::int32_t>(GetId(object));
  }
  // The bytes that the id is taken from: its own four, and in rare records more. Empty for null.
  static std::vector<std::uint8_t> GetIdRecord(const CKvSpecObject* object);
  static std::int32_t GetKind(const CKvSpecObject* object);
  static const char* GetName(const CKvSpecObject* object);
  static const char* GetLateType(const CKvSpecObject* object);
  static const char* GetTypeName(const CKvSpecObject* object);
  static const char* GetSecondName(const CKvSpecObject* object);
  // Before V5R18: the name that stands in its relations in place of a startup, else that of the startup.
  static const char* GetInheritedName(const CKvSpecObject* object);
  static const char* GetLiteralName(const CKvSpecObject* object);
  static std::int32_t GetRelationNumber(const CKvSpecObject* object);
  static CKvSpecBlock* GetBlock(const CKvSpecObject* object);

  // Links.
  static CKvSpecObject* GetFather(const CKvSpecObject* object);
  static CKvSpecObject* GetStartup(const CKvSpecObject* object);
  static CKvSpecObject* GetPrototype(const CKvSpecObject* object);
  // The others of its block that have it as startup, prototype or related object, in the order of the stream.
  // Each call searches the block.
  static std::vector<CKvSpecObject*> GetInstances(const CKvSpecObject* object);
  static std::uint32_t GetReferenceId(const CKvSpecObject* object);
  static const CKvRawData* GetReferenceRecord(const CKvSpecObject* object);
  static const CKvRawData* GetExternalLink(const CKvSpecObject* object);

  // Type.
  static SpecType GetType(const CKvSpecObject* object);
  static std::int32_t GetCatalogIndex(const CKvSpecObject* object);
  static std::int32_t GetTypeIndex(const CKvSpecObject* object);
  static bool IsOfType(const CKvSpecObject* object, const SpecType& type);
  static bool IsOfAnyType(const CKvSpecObject* object, std::initializer_list<SpecType> types);
  // A "MechanicalTool" or a "HybridBody".
  static bool IsBody(const CKvSpecObject* object);
  static bool IsBooleanOperation(const CKvSpecObject* object);
  static const char* GetLateTypeName(const CKvSpecObject* object);
  // Of a literal in a bill of material: the name of its magnitude or kind.
  static const char* GetComponentTypeName(const CKvSpecObject* object);

  // Attributes.
  static std::int32_t GetAttributeCount(const CKvSpecObject* object);
  static CKvSpecAttribute* GetAttribute(const CKvSpecObject* object, std::int32_t index);
  static CKvSpecAttribute* FindAttribute(const CKvSpecObject* object, const char* name);
  static CKvSpecObject* GetReferencedObject(const CKvSpecObject* object, const char* name,
                                            std::int32_t index);
  // Empty unless the attribute lists objects. An element can be null.
  static std::span<CKvSpecObject* const> GetReferencedObjects(const CKvSpecObject* object, const char* name);
  static CKvSpecVal* FindValue(const CKvSpecObject* object, const char* name);
  // The first element of an attribute of that kind.
  static std::optional<std::int32_t> FindInt(const CKvSpecObject* object, const char* name);
  static std::optional<std::string> FindString(const CKvSpecObject* object, const char* name);
  // The number of elements when the value is of that kind, else 0. The value is handed out whatever its kind.
  static std::int32_t GetAttributeValues(const CKvSpecObject* object, const char* name, SpecValueKind kind,
                                         CKvSpecVal*& value);
  // -1 and -1.0 when there is no such number. The Get forms leave the target for a null object.
  static void ReadIntAttribute(const CKvSpecObject* object, const char* name, std::int32_t& value);
  static void GetIntAttribute(const CKvSpecObject* object, const char* name, std::int32_t& value);
  static void ReadDoubleAttribute(const CKvSpecObject* object, const char* name, double& value);
  static void GetDoubleAttribute(const CKvSpecObject* object, const char* name, double& value);
  static CKvSpecVal* GetLiteralValue(const CKvSpecObject* object);

  // Properties and data blocks.
  static std::span<const CKvSpecProperty> GetProperties(const CKvSpecObject* object);
  // Those before the first one without a name, where most searches give up.
  static std::span<const CKvSpecProperty> GetNamedProperties(const CKvSpecObject* object);
  static std::int32_t GetPropertyCount(const CKvSpecObject* object);
  static const CKvSpecProperty* GetProperty(const CKvSpecObject* object, std::int32_t index);
  static const CKvSpecProperty* FindProperty(const CKvSpecObject* object, const char* name);
  static bool HasProperty(const CKvSpecObject* object, const char* name);
  static std::int32_t GetDataBlockCount(const CKvSpecObject* object);
  static CKvSpecDataBlock* GetDataBlock(const CKvSpecObject* object, std::int32_t index);
  static CKvSpecDataBlock* FindDataBlock(const CKvSpecObject* object, const char* name);

  // Locations, references and startup objects. The flag tells an object with data blocks; -1 for null.
  static std::int32_t GetBrpLocationFlag(const CKvSpecObject* object);
  static std::int32_t GetLocationIntCount(const CKvSpecObject* object);
  static std::int32_t GetLocationInt(const CKvSpecObject* object, std::int32_t index);
  // A location's second list of integers, which no stream fills.
  static std::int32_t GetIntListCount(const CKvSpecObject*) { return 0; }
  static std::int32_t GetIntListValue(const CKvSpecObject*, std::int32_t) { return 0; }
  static std::int32_t GetListedIdCount(const CKvSpecObject* object);
  static std::int32_t GetListedId(const CKvSpecObject* object, std::int32_t index);
  static const char* GetExtraText(const CKvSpecObject* object);
  static const CKvByteBuffer* GetExtraData(const CKvSpecObject* object);

  // Place in the part. 0 and -1 when there is no body.
  static std::uint32_t GetOwningBodyId(const CKvSpecObject* object);
  static std::int32_t GetBodyId(const CKvSpecObject* object);
  static std::int32_t IsActive(const CKvSpecObject* object);
  // As the feature tree shows it: its alias, "PartBody", or name and number.
  static std::optional<std::string> GetDisplayName(const CKvSpecObject* object);
  static std::optional<std::string> GetNumberedName(const CKvSpecObject* object);

  // The parameters that a feature lists, by their position among them. The count is -1 without a list.
  static bool BuildParameterMap(CKvSpecObject* object, std::int32_t& count);
  static bool GetParameterValues(const CKvSpecObject* object, std::int32_t key, ParameterValues& parameter);

  // Graphic properties of product instances, with those of the connections above them.
  static bool GetAsmColor(const CKvSpecObject* object, KvRgb& color);
  static bool GetAsmColorInherited(const CKvSpecObject* object, KvRgb& color, bool& found);
  static bool HasValidAsmColor(const CKvSpecObject* object);
  static bool GetAsmLineThickness(const CKvSpecObject* object, std::int32_t& thickness);
  static bool GetAsmLineType(const CKvSpecObject* object, std::int32_t& type);
  static bool GetAsmTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool IsAsmShown(const CKvSpecObject* object);
  static bool IsAsmPickable(const CKvSpecObject* object);

  // Visibility.
  static std::int32_t GetShowPickCode(const CKvSpecObject* object);
  static bool IsShown(const CKvSpecObject* object);
  static bool GetShowState(const CKvSpecObject* object);
  static std::int32_t IsVisuOn(const CKvSpecObject* object);

  // Colour.
  static bool GetLineColor(const CKvSpecObject* object, KvRgb& color);
  static bool GetLineColorRecord(const CKvSpecObject* object, KvRgb& color);
  static bool GetMeshColorRecord(const CKvSpecObject* object, KvRgb& color);
  static bool GetMeshVisuColor(const CKvSpecObject* object, KvRgb& color);
  static bool FindMeshColor(const CKvSpecObject* object, KvRgb& color, bool inherit);
  static bool GetColor(const CKvSpecObject* object, KvRgb& color);
  static bool GetPointLineMeshColor(const CKvSpecObject* object, KvRgb& color);
  // True when the search is still open: these set the flag and give false with a colour.
  static bool GetBodyMeshColor(const CKvSpecObject* object, KvRgb& color, bool& done);
  static bool GetInheritedMeshColor(const CKvSpecObject* object, KvRgb& color, bool& done);
  static bool FindToolMeshColor(const CKvSpecObject* object, KvRgb& color);
  // Of the feature with that id in the part container.
  static void FindInheritedColor(const CKvSpecObject* object, std::uint32_t featureId,
                                 const char* propertyName, KvRgb& color, const char* alternateName);

  // Transparency.
  static std::int32_t GetTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool FindMeshTransparency(const CKvSpecObject* object, std::int32_t& transparency, bool inherit);
  static bool FindToolMeshTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool GetFeatureTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool FindTransparencyUpToOpenBody(const CKvSpecObject* object, std::int32_t& transparency);
  static bool GetMeshOrGlobalTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool GetBodyTransparency(const CKvSpecObject* object, std::int32_t& transparency);
  static bool GetInheritedTransparency(const CKvSpecObject* object, std::int32_t& transparency);

  // Layer.
  static void GetLayer(const CKvSpecObject* object, std::int32_t& layer);
  static void GetLayerChecked(const CKvSpecObject* object, std::int32_t& layer);
  static void GetFirstGlobalLayer(const CKvSpecObject* object, std::int32_t& layer);
  static void FindLayer(const CKvSpecObject* object, std::int32_t& layer);
  static void GetBodyLayer(const CKvSpecObject* object, std::int32_t& layer);
  static bool GetInheritedLayer(const CKvSpecObject* object, std::int32_t& layer, bool& found);

  // Line type and thickness.
  static bool GetLineThickness(const CKvSpecObject* object, std::int32_t& thickness);
  static bool GetLineType(const CKvSpecObject* object, std::int32_t& type);
  static bool GetInheritedLineThickness(const CKvSpecObject* object, bool edge, std::int32_t& thickness);
  static bool GetInheritedLineType(const CKvSpecObject* object, bool edge, std::int32_t& type);
  static bool ResolveLineThickness(const CKvSpecObject* object, bool edge, std::int32_t mode,
                                   std::int32_t& thickness);
  static bool ResolveLineType(const CKvSpecObject* object, bool edge, std::int32_t mode, std::int32_t& type);

  CKvSpecObject* GetRelatedObject() const { return details_ ? details_->relatedObject : nullptr; }
  std::int32_t GetExternalLinkId() const { return externalLinkId_; }
  std::uint32_t GetUpdateStamp() const { return updateStamp_; }
  std::uint32_t GetChangeDate() const { return changeDate_; }  // seconds since 1970
  std::int32_t GetInstanceNumber() const { return instanceNumber_; }
  std::span<const std::uint8_t, 16> GetIdentifierBytes() const { return identifier_; }
  const char* GetHeaderString() const { return details_ ? details_->headerString : nullptr; }
  std::uint8_t GetStateFlags() const { return stateFlags_; }
  bool IsParameter() const { return (stateFlags_ & kParameterFlag) != 0; }
  // Listed in the data block "CATTPSPrincipalTPSDataBloc" of another object.
  bool IsPrincipal() const { return isPrincipal_; }
  // Position among all objects of the block.
  std::uint32_t GetPosition() const { return position_; }

  void SetId(std::uint32_t id) { id_ = id; }
  // Sets the id.
  void SetIdRecord(std::span<const std::uint8_t> bytes);
  void SetPosition(std::uint32_t position) { position_ = position; }
  void SetName(const char* name) { name_ = name; }
  void SetFather(CKvSpecObject* father) { father_ = father; }
  void SetStartup(CKvSpecObject* startup) {
    if (startup != nullptr) startup_ = startup;
  }
  void SetPrototype(CKvSpecObject* prototype) { prototype_ = prototype; }
  // The type that the objects of this startup have.
  void SetStartupType(const SpecType& type) { startupType_ = type; }
  const SpecType& GetStartupType() const { return startupType_; }
  // The same from a type's record that stands outside any stream, as in the cells of a design table.
  void SetHeaderRecord(std::span<const std::uint8_t> bytes) {
    EnsureDetails().headerRecord = std::make_unique<CKvRawData>(bytes);
  }
  void ClassifyStartup(std::int32_t linkNumber, norvlumo::Release release, bool isBroken);
  void SetInstanceNumber(std::int32_t number) { instanceNumber_ = number; }
  void SetUpdateStamp(std::uint32_t stamp) { updateStamp_ = stamp; }
  void SetChangeDate(std::uint32_t date) { changeDate_ = date; }
  void SetIdentifierBytes(std::span<const std::uint8_t, 16> bytes);
  void SetReferenceId(std::uint32_t id) { referenceId_ = id; }
  void SetExternalLinkId(std::int32_t id) { externalLinkId_ = id; }
  void SetRelationNumber(std::int32_t number) { relationNumber_ = number; }
  void SetTypeName(const char* name) { typeName_ = name; }
  void SetLateType(const char* type) { EnsureDetails().lateType = type; }
  void SetSecondName(const char* name) { EnsureDetails().secondName = name; }
  void SetInheritedName(const char* name) {
    if (name != nullptr) EnsureDetails().inheritedName = name;
  }
  void SetExtraText(const char* text) { EnsureDetails().extraText = text; }
  void SetExtraData(std::span<const std::uint8_t> bytes) { EnsureDetails().extraData.emplace(bytes); }
  void SetRelatedObject(CKvSpecObject* related) { EnsureDetails().relatedObject = related; }
  void SetReferenceRecord(std::span<const std::uint8_t> bytes) {
    EnsureDetails().referenceRecord = std::make_unique<CKvRawData>(bytes);
  }
  void SetExternalLink(std::span<const std::uint8_t> bytes) {
    EnsureDetails().externalLink = std::make_unique<CKvRawData>(bytes);
  }
  void AddListedId(std::int32_t id) { EnsureDetails().listedIds.push_back(id); }
  void SetLiteralName(const char* name) { literalName_ = name; }
  // Gives the value back for filling.
  template <typename Value>
  Value& SetLiteralValue(norvlumo::ArenaPtr<Value> value) {
    Value& kept = *value;
    literalValue_ = std::move(value);
    return kept;
  }
  // From the number that a literal's record begins with.
  void SetStateFlags(std::int32_t stored);
  void SetBrpLocationFlag(bool hasDataBlocks) { isBrpLocation_ = hasDataBlocks; }
  void SetPrincipal() { isPrincipal_ = true; }
  void SetLocationFlag(bool hasLocations) { hasLocations_ = hasLocations; }
  bool HasLocations() const { return hasLocations_; }
  void SetAttributes(norvlumo::ArenaArray<CKvSpecAttribute> attributes) {
    attributes_ = std::move(attributes);
  }
  void SetProperties(std::vector<CKvSpecProperty> properties) { properties_ = std::move(properties); }
  // Made on first use.
  Details& EnsureDetails();
  const Details* GetDetails() const { return details_.get(); }

private:
  CKvSpecBlock* block_;
  const char* name_ = nullptr;
  const char* typeName_ = nullptr;
  const char* literalName_ = nullptr;
  norvlumo::ArenaPtr<CKvSpecVal> literalValue_;
  CKvSpecObject* father_ = nullptr;
  CKvSpecObject* startup_ = nullptr;
  CKvSpecObject* prototype_ = nullptr;
  norvlumo::ArenaArray<CKvSpecAttribute> attributes_;
  std::vector<CKvSpecProperty> properties_;
  std::unique_ptr<Details> details_;
  std::array<std::uint8_t, 16> identifier_{};
  SpecType startupType_;
  std::uint32_t id_ = 0;
  std::uint32_t position_ = 0;
  std::uint32_t referenceId_ = 0xFFFFFFFF;
  std::int32_t externalLinkId_ = -1;
  std::int32_t relationNumber_ = -1;
  std::int32_t instanceNumber_ = 0;
  std::uint32_t updateStamp_ = 0xFFFFFFFF;
  std::uint32_t changeDate_ = 0;
  Kind kind_;
  bool isBrpLocation_ = false;
  bool hasLocations_ = true;
  std::uint8_t stateFlags_ = 0;
  bool isPrincipal_ = false;
};
