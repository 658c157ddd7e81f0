// The spec objects of one container: read from its stream by Parse, then asked for as long as the block
// lives. Objects, names and values live in the block; callers keep pointers into it.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/platform/lock.h"
#include "norvlumo/platform/windows_macros.h"
#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/hash_index.h"
#include "norvlumo/reader/core/base/id_map.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/spec/spec_document.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/core/spec/spec_stream.h"
#include "norvlumo/reader/core/spec/spec_tool_tree.h"

class NORVLUMO_API CKvSpecBlock : public CKvObject {
public:
  enum class ParseResult { kParsed, kTooOld, kFailed };

  // Where the sections of the stream stand, for writers that change it in place.
  struct SectionOffsets {
    std::array<std::uint32_t, 16> places{};
    std::map<std::string, std::uint32_t> componentStartups;  // per component name of the product root
    std::map<std::string, std::uint32_t> typeStartups;       // per type name
  };

  // The document may be null. Offsets are recorded on request.
  CKvSpecBlock(const V5ContainerStruct& record, SpecDocument* document, bool recordOffsets);
  ~CKvSpecBlock() override;
  CKvSpecBlock(const CKvSpecBlock&) = delete;
  CKvSpecBlock& operator=(const CKvSpecBlock&) = delete;

  // Borrows the bytes until Parse returns.
  void AttachStream(std::span<const std::uint8_t> bytes, std::int32_t kind);
  // Throws a CKvException for a malformed stream. The block can be asked or deleted in any state.
  ParseResult Parse();
  // The record that made Parse answer kFailed.
  const ReadingPlace& GetDamagedPlace() const { return damage_; }

  const CKvSpecStream& GetStream() const { return stream_; }
  norvlumo::SpecVersion GetSpecVersion() const { return stream_.GetSpecVersion(); }
  norvlumo::Release GetRelease() const { return stream_.GetRelease(); }
  const V5ContainerStruct& GetRecord() const { return *record_; }
  SpecDocument* GetDocument() const { return document_; }
  // Read for a drawing: its features inherit nothing from a part container.
  bool IsDrawing() const { return isDrawing_; }
  // The document's part container; null without a document and for a drawing.
  static const CKvSpecBlock* GetPartBlock(const CKvSpecBlock* block);
  SectionOffsets* GetSectionOffsets() const { return offsets_.get(); }

  bool HasPartDesign() const { return hasPartDesign_; }

  // These answer on a null block too. Missing objects are null.
  static std::int32_t GetObjectCount(const CKvSpecBlock* block);
  static CKvSpecObject* GetObject(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecObject* FindObject(const CKvSpecBlock* block, std::uint32_t id);
  static std::int32_t FindObjectIndex(const CKvSpecBlock* block, std::uint32_t id);  // 0 when absent
  // That the document ever gave to an object, which may be gone.
  std::int32_t GetHighestId() const { return highestId_; }
  static std::int32_t GetFeatureCount(const CKvSpecBlock* block);
  static CKvSpecObject* GetFeature(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecObject* FindFeature(const CKvSpecBlock* block, std::uint32_t id);
  static std::int32_t GetLiteralCount(const CKvSpecBlock* block);
  static CKvSpecObject* GetLiteral(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecObject* FindLiteral(const CKvSpecBlock* block, std::uint32_t id);
  static std::int32_t GetReferenceCount(const CKvSpecBlock* block);
  static CKvSpecObject* GetReference(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecObject* FindReference(const CKvSpecBlock* block, std::uint32_t id);
  static std::int32_t GetStartupObjectCount(const CKvSpecBlock* block);
  static CKvSpecObject* GetStartupObject(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecObject* FindStartupObject(const CKvSpecBlock* block, std::uint32_t id);

  // The part's or product's root, the part's main body, the first feature marked "IsRoot".
  static CKvSpecObject* GetRootObject(const CKvSpecBlock* block);
  static CKvSpecObject* GetMainTool(const CKvSpecBlock* block);
  static CKvSpecObject* GetProductRoot(const CKvSpecBlock* block);
  // The feature in work: the body and the position in its list, -1 for the body itself.
  static void GetCurrentFeature(CKvSpecBlock* block, std::int32_t& index, std::int32_t& id);

  // Bodies and geometrical sets, and for each the path of those that use it, outermost first.
  static std::int32_t GetBodyListCount(const CKvSpecBlock* block);
  static std::int32_t GetBodyListId(const CKvSpecBlock* block, std::int32_t index);
  static std::int32_t GetToolPathLength(const CKvSpecBlock* block, std::int32_t id);  // -1 without a path
  static std::int32_t GetToolPathId(const CKvSpecBlock* block, std::int32_t id, std::int32_t index);
  // Its innermost step; null without one.
  static const SpecToolTree::PathStep* FindPath(const CKvSpecBlock* block, std::int32_t id);
  // The last id of the path, -1 without one.
  static std::int32_t GetEnclosingToolId(const CKvSpecBlock* block, std::int32_t id);
  static std::int32_t FindVisibleTool(const CKvSpecBlock* block, std::int32_t id);
  static std::int32_t GetMechanicalToolCount(const CKvSpecBlock* block);
  static CKvSpecMechanicalTool* GetMechanicalTool(const CKvSpecBlock* block, std::int32_t index);
  static CKvSpecMechanicalTool* FindMechanicalTool(const CKvSpecBlock* block, std::int32_t bodyId);
  static CKvSpecMechanicalTool* FindMechanicalToolOfFeature(const CKvSpecBlock* block,
                                                            std::int32_t featureId);
  static const CKvSpecObject* FindParentToolBody(const CKvSpecBlock* block, const CKvSpecObject* object);
  static std::int32_t GetFtrListCount(const CKvSpecBlock* block);
  static CKvSpecFtrList* FindFtrList(const CKvSpecBlock* block, std::int32_t id);
  // Operations by the body that they use up, and the reverse.
  const CKvIdMap& GetOperands() const { return toolTree_.operands; }
  const CKvIdMap& GetConsumers() const { return toolTree_.consumers; }

  static std::int32_t FindTechnoResult(CKvSpecBlock* block, std::int32_t bodyId);  // 0 when absent
  // From the external link of an object with annotation sets to its id.
  void BuildRedirectionMap();
  static std::int32_t FindMappedId(const CKvSpecBlock* block, std::int32_t linkId);  // -1 when absent

  // Ids that the block keeps for its readers.
  bool IsInIdList(std::int32_t id) const { return idList_.contains(id); }
  void AddToIdList(std::int32_t id) { idList_.insert(id); }

  // The two steps of Parse: all objects are added, then roots and tool tree are derived from them, once.
  norvlumo::ArenaPtr<CKvSpecObject> NewObject(CKvSpecObject::Kind kind) {
    return objectArena_.Make<CKvSpecObject>(this, kind);
  }
  CKvSpecObject& AddObject(norvlumo::ArenaPtr<CKvSpecObject> object);
  void BuildDerivedStructures();
  // For the attributes and values of its objects.
  norvlumo::Arena& GetArena() { return contentArena_; }
  // Adds an entry for the object to the block, or gives null when it has one.
  CKvSpecFtrList* AddFtrList(CKvSpecObject* object);

private:
  friend class SpecParser;

  // The objects of one kind.
  struct ObjectList {
    std::vector<CKvSpecObject*> objects;
    // Those with the id of an earlier object of any kind; of several, the first.
    std::map<std::uint32_t, CKvSpecObject*> namesakes;
  };
  static ObjectList CKvSpecBlock::*ListOf(const CKvSpecObject* object);
  static std::int32_t CountOf(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list);
  static CKvSpecObject* At(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list, std::int32_t index);
  static CKvSpecObject* Find(const CKvSpecBlock* block, ObjectList CKvSpecBlock::*list, std::uint32_t id);

  // What is derived after parsing.
  void SetRootObject();
  void FindProductRoot();
  void CollectComponentOffsets();
  void CollectTypeOffsets();
  void BuildToolTree();
  void BuildToolFtrLists();
  CKvIdMap ListTechnoResults() const;
  bool FindCurrentFeature();

  const V5ContainerStruct* record_;
  SpecDocument* document_;
  CKvSpecStream stream_;
  norvlumo::Arena objectArena_;
  norvlumo::Arena contentArena_;
  std::vector<norvlumo::ArenaPtr<CKvSpecObject>> objects_;
  std::int32_t highestId_ = 0;
  // The first object of each id, unless the id is its place among all, counted from 1.
  norvlumo::HashIndex displaced_;
  ObjectList features_;
  ObjectList literals_;
  ObjectList references_;
  ObjectList startupObjects_;
  std::unique_ptr<SectionOffsets> offsets_;

  CKvSpecObject* rootObject_ = nullptr;
  CKvSpecObject* mainTool_ = nullptr;
  CKvSpecObject* productRoot_ = nullptr;
  SpecToolTree toolTree_;
  std::unordered_map<std::int32_t, CKvSpecFtrList> ftrLists_;  // by the id of their object
  std::unordered_set<std::int32_t> idList_;
  CKvIdMap redirections_;
  std::optional<CKvIdMap> technoResults_;  // made on first use
  struct CurrentFeature {
    std::int32_t index = -2;
    std::int32_t id = -1;

    friend bool operator==(const CurrentFeature&, const CurrentFeature&) = default;
  };
  CurrentFeature currentFeature_;
  norvlumo::platform::Lock currentFeatureLock_;  // threads ask for it side by side

  bool isDrawing_;
  bool hasPartDesign_ = false;
  ReadingPlace damage_;
};
