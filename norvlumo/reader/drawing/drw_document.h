// A drawing: sheets, on which views lie, which hold geometry and annotations.
//
//   const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(path, DocumentKind::kProbe));
//   std::unique_ptr<CKvDrwSheet> sheet;
//   for (int i = 0; drawing && drawing->GetSheet(i, sheet) == CKV_DONE; ++i) ...
//
// What it hands out lives no longer than it. Calls come from one thread at a time.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "norvlumo/reader/drafting/drafting_standard.h"
#include "norvlumo/reader/drawing/drw_sheet.h"
#include "norvlumo/reader/loader/document_contents.h"

class CKvDrw2DBSplineCurve;
class CKvDrw2DSplineCurve;
class CKvPartFeatureModel;

class NORVLUMO_API CKvDrwDocument final : public CKvObject {
public:
  static constexpr ReaderError kNotRead{0xFFFFFFFF};

  // A file that cannot be read gives a drawing with that error and without a root: it answers
  // CKV_OBJECT_MISSING.
  explicit CKvDrwDocument(std::string_view path);
  // Of contents that are loaded.
  explicit CKvDrwDocument(std::unique_ptr<DocumentContents> contents);
  ~CKvDrwDocument() override;

  ReaderError GetErrorCode() const { return contents_->GetRecord().error; }
  CKv_ERROR GetRootObjectId(std::int32_t& id) const;
  CKv_ERROR GetSheetCount(std::int32_t& count) const;
  // CKV_NOTHING for a position outside the list.
  CKv_ERROR GetSheet(std::int32_t position, std::unique_ptr<CKvDrwSheet>& sheet) const;
  CKv_ERROR GetCurrentSheetId(std::int32_t& id) const;

  // The drafting standard, such as "ISO". A drawing without one has an empty name and the version 0.
  CKv_ERROR GetStandardName(std::string& name) const;
  CKv_ERROR GetStandardParentName(std::string& name) const;
  CKv_ERROR GetStandardVersion(std::int32_t& version) const;

  // The links to other documents; null where they cannot be read.
  CKvDocProp* GetDocProp() const { return contents_->GetDocProp(); }
  // Of the container of the features.
  CKv_ERROR GetContainerIdentifier(std::array<std::uint8_t, 16>& identifier) const;

  // The curve through the spline's points, with their tangents and curvatures; its parameter is the length of
  // the polygon through them. Each call adds a record to the document. CKV_NOTHING for fewer than two points,
  // an unusable one, neighbours that coincide, and conditions that cannot be met.
  CKv_ERROR ConvertSplineToBSpline(const CKvDrw2DSplineCurve& spline,
                                   std::unique_ptr<CKvDrw2DBSplineCurve>& curve);

  // For what the document hands out. The block is null where the features cannot be read.
  const CKvSpecBlock* GetBlock() const { return contents_->GetContainers().Get(ContainerSlot::kDrawing); }
  const V5ContainerStruct& GetRecord() const { return contents_->GetRecord(); }
  const CKvPartFeatureModel& GetFeatureModel() const { return *model_; }
  const norvlumo::drafting::Standard& GetStandard() const { return standard_; }
  norvlumo::drawing::ListHolders& GetListHolders() const { return listHolders_; }

private:
  std::unique_ptr<DocumentContents> contents_;
  std::unique_ptr<CKvPartFeatureModel> model_;
  const CKvSpecObject* root_ = nullptr;
  norvlumo::drafting::Standard standard_;
  mutable norvlumo::drawing::ListHolders listHolders_;
};
