// A sheet of a drawing. The paper has its origin in the lower left corner, and is measured in millimetres.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/drawing/drw_view.h"

class NORVLUMO_API CKvDrwSheet final : public CKvObject {
public:
  enum Orientation : std::int32_t { kPortrait = 0, kLandscape = 1 };
  enum ProjectionMethod : std::int32_t { kFirstAngle = 0, kThirdAngle = 1 };

  CKvDrwSheet(const CKvSpecObject& sheet, const CKvDrwDocument& document);
  CKvDrwSheet(const CKvDrwSheet&) = delete;
  CKvDrwSheet& operator=(const CKvDrwSheet&) = delete;

  CKv_ERROR IsValid() const { return CKV_DONE; }
  CKv_ERROR GetId(std::int32_t& id) const;
  // Empty in a document that has an error.
  CKv_ERROR GetName(std::string& name) const;
  // A detail sheet holds the components that other sheets show. V5 does not print it.
  CKv_ERROR IsDetail(bool& isDetail) const;

  // Of the paper; CKV_OBJECT_MISSING for a sheet without a format.
  CKv_ERROR GetStandard(std::string& standard) const;
  CKv_ERROR GetFormatName(std::string& name) const;
  CKv_ERROR GetOrientation(std::int32_t& orientation) const;
  // In portrait the width is the shorter side.
  CKv_ERROR GetFormatSize(double& width, double& height) const;

  // As stored; a sheet without one has that of the first sheet.
  CKv_ERROR GetProjectionMethod(std::int32_t& method) const;
  // What new views start with. It is no part of their matrices.
  CKv_ERROR GetScale(double& scale) const;

  // The list of views can have holes, which are not counted, and give CKV_DONE without a view. So does the
  // position that equals the count; those after the list give CKV_OUT_OF_RANGE.
  CKv_ERROR GetViewCount(std::int32_t& count) const;
  CKv_ERROR GetView(std::int32_t position, std::unique_ptr<CKvDrwView>& view) const;
  CKv_ERROR GetCurrentViewId(std::int32_t& id) const;

  // The generated and the sketched items of all views, with the matrices of these. They stay the sheet's.
  CKv_ERROR GetGeometryCount(std::int32_t& count) const;
  CKv_ERROR GetGeometry(std::int32_t index, const CKvDrwGeomEntity*& item, DrwMatrix& matrix) const;

private:
  struct Geometry {
    struct Item {
      std::unique_ptr<CKvDrwGeomEntity> entity;
      std::size_t matrix;
    };
    std::vector<Item> items;
    std::vector<DrwMatrix> matrices;
  };
  CKv_ERROR CollectGeometry() const;
  CKv_ERROR GetFormatText(const char* name, std::string& text) const;

  const CKvSpecObject* sheet_;
  const CKvSpecObject* format_;
  const CKvDrwDocument& document_;
  std::int32_t viewCount_ = 0;
  std::unordered_map<const CKvSpecObject*, const CKvSpecObject*> makeUps_;  // by view
  mutable std::optional<Geometry> geometry_;                                // made on first use
};
