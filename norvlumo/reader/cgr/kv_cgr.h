// A CGR: the tessellated picture of a component, from a ".cgr" file or from the "CATCGRCont" of a part.
//
//   WholeDocument document("wheel.CATPart");
//   if (CKvCgr* cgr = document.GetCgr()) Show(cgr->GetBody(0));
//
// Lengths are millimetres. All that is handed out stays with the CGR. After a failure, what was read before
// it can still be asked.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/reader/cgr/annotations/annotation_set.h"
#include "norvlumo/reader/cgr/cgr_owner.h"
#include "norvlumo/reader/cgr/model/body_rep.h"
#include "norvlumo/reader/cgr/model/curved_pipe.h"
#include "norvlumo/reader/cgr/model/material.h"
#include "norvlumo/reader/cgr/model/plain_body.h"
#include "norvlumo/reader/core/base/kv_exception.h"

class NORVLUMO_API CKvTesselation {
public:
  // A body that instances show several times counts each time. The default planes of a part are bodies
  // without content, and an axis system is a single point: CKvPart::GetAxes has the axes that V5 draws.
  virtual std::int32_t GetBodyCount() = 0;
  virtual const CKvBodyTess* GetBody(std::int32_t index) = 0;
  // Only below V5R9, where GetBody answers null for it afterwards.
  virtual void DeleteBody(std::int32_t index) = 0;
  virtual std::int32_t GetCurvedPipeRepCount() = 0;
  virtual bool GetCurvedPipeRep(const CKv3DCurvedPipeRep*& rep, std::int32_t index) = 0;
  // From V5R9.
  virtual const CKvRep* GetRootRep() const = 0;
  // It leaves out lines without end, which reach 10,000,000 mm to each side: fit a view to it, not to the
  // vertices.
  virtual const CKvBoundingSphere* GetBoundingSphere() const = 0;
  // In V5R14 to V5R19, with the load option loadCgrAnnotations. False and null where there are none, or
  // they are damaged.
  virtual bool GetAnnotationSet(const CKvCGRAnnotationSet*& set) = 0;
  // Of the CGR in a part, the part's release.
  virtual std::uint8_t GetRelease() const = 0;
  // After Open, null unless it failed. After a parse, the kind of record read last, or "NO ERROR".
  virtual const char* GetErrorMessage() const = 0;

protected:
  ~CKvTesselation() = default;
};

// The stream says some numbers twice, and the reader needs only one of each. In a sound file they agree.
struct CgrConsistency {
  std::size_t unreadBytes = 0;  // after the root node, without the zeros at the end
  std::size_t wrongIndexTotals = 0;
  std::size_t wrongFloatCounts = 0;
  std::size_t wrongIdentifierSizes = 0;
};

class NORVLUMO_API CKvCgr final : public CKvTesselation {
public:
  static constexpr std::int32_t kFailed = -1;
  // The modes of GetCellColor.
  static constexpr std::int32_t kFace = 0;
  static constexpr std::int32_t kEdge = 1;
  static constexpr std::int32_t kPoint = 2;

  // A byte order of 0 is big-endian, 1 little-endian. The owner outlives the CGR.
  // The bytes of a ".cgr" file, read whole; the status tells whether that failed.
  static std::unique_ptr<CKvCgr> CreateFromFile(std::vector<std::uint8_t> data, norvlumo::Release release,
                                                std::int32_t byteOrder, CgrOwner& owner);
  // The container of a part, opened and parsed; null for one of zeros. CollectPartFaceTags completes it.
  static std::unique_ptr<CKvCgr> CreateFromContainer(std::vector<std::uint8_t> data,
                                                     norvlumo::Release release, std::int32_t byteOrder,
                                                     CgrOwner& owner);
  // When the part's bodies are loaded: finds the colours of their faces, from V5R14 the ids of faces and
  // edges. False where that fails, which the owner's record is told.
  bool CollectPartFaceTags();

  // The steps of the above, in their order. Each does its work once.
  CKvCgr(std::vector<std::uint8_t> data, norvlumo::Release release, std::uint8_t byteOrder, CgrOwner& owner);
  virtual ~CKvCgr();
  void Open();
  bool IsOpen() const { return isOpen_; }
  // 0 for the CGR of a part, whose cells' attributes are recorded; 1 for a file. Answers 1 or kFailed.
  std::int32_t ParseSceneGraph(std::uint8_t attributeSwitch);
  // Gives faces and edges their ids and bounds. False without that block, or where it is damaged.
  bool ReadSurfacicReps();

  std::int32_t GetBodyCount() override;
  const CKvBodyTess* GetBody(std::int32_t index) override;
  void DeleteBody(std::int32_t index) override;
  std::int32_t GetCurvedPipeRepCount() override;
  bool GetCurvedPipeRep(const CKv3DCurvedPipeRep*& rep, std::int32_t index) override;
  const CKvRep* GetRootRep() const override;
  const CKvBoundingSphere* GetBoundingSphere() const override;
  bool GetAnnotationSet(const CKvCGRAnnotationSet*& set) override;
  std::uint8_t GetRelease() const override;
  const char* GetErrorMessage() const override { return errorText_; }

  // The representation nodes of a document below V5R9.
  std::int32_t GetCgrRepCount() const;
  const CKvCgrRep* GetCgrRep(std::int32_t index) const;

  // kFailed for a CGR that its part is not to hand out.
  std::int32_t GetStatus() const { return status_; }
  void SetStatus(std::int32_t status) { status_ = status; }
  // What failed first, in any step, and where; empty while all is well.
  std::string GetFailure() const { return failure_ ? failure_->Describe() : ""; }
  const CgrConsistency& GetConsistency() const;
  // Whether the parse of a release below 14 ended with the last byte.
  bool IsStreamComplete() const { return isComplete_; }
  // The sag of the mesh; 0 below V5R12.
  float GetHeaderValue() const { return headerValue_; }
  std::uint8_t GetByteOrder() const;
  std::span<const std::uint8_t> GetData() const { return data_; }

  // What the scene graph of a part says of its cells and entities, by tag. The owner decides only between
  // several attributes of one cell. False leaves the set.
  bool FindCellGraphicAttribute(CKvGraphicAttributeSet& set, std::uint32_t cell, std::uint32_t owner) const;
  bool FindEntityGraphicAttribute(CKvGraphicAttributeSet& set, std::uint32_t entity) const;
  // Below V5R14, what stands near the tag in the bytes. A false may leave the default colour of
  // surfaces.
  bool GetCellColor(std::uint32_t cell, std::array<std::uint32_t, 3>& rgb, std::int32_t mode) const;
  // Mode 0 for a face of a solid, 1 for one of a surface.
  bool GetCellTransparency(std::uint32_t cell, std::uint32_t& transparency, std::int32_t mode) const;

private:
  struct Contents;

  // False when the step throws; the failure is kept.
  template <typename Step>
  bool Attempt(Step step);
  void OpenBlocks();
  void DispatchParse(bool isOfPart);
  void PlaceBodies();

  CgrOwner& owner_;
  std::vector<std::uint8_t> data_;
  std::unique_ptr<Contents> contents_;
  const char* errorText_ = nullptr;
  std::optional<CKvException> failure_;
  std::int32_t status_ = 0;
  float headerValue_ = 0;
  bool isOpen_ = false;
  bool isComplete_ = false;
};
