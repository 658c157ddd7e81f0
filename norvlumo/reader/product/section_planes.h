// The planes that cut a product, and their results. Lengths are millimetres.
//
// Queries give CKV_OBJECT_MISSING where the result or an attribute is missing. An attribute of another kind,
// or with too few values, leaves the defaults and gives CKV_DONE.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/graphics/preset_colors.h"
#include "norvlumo/reader/product/product_values.h"

// Names are the document's.
struct SectionPlaneGraphicsStruct {
  const char* planeName = nullptr;
  std::int32_t planeShown = -1;
  std::int32_t planeLayer = -1;
  KvRgb resultMeshColor = kUnsetColor;
  const char* resultName = nullptr;
  std::int32_t resultShown = -1;
  KvRgb resultLineColor = kUnsetColor;
  std::int32_t resultLineType = 1;
  std::int32_t resultLineThickness = 1;
  std::int32_t resultLayer = -1;
};

struct SectionResultGraphicsStruct {
  KvRgb meshColor = norvlumo::kPresetSolidColor;
  KvRgb lineColor{255, 255, 255};
  std::int32_t lineType = 1;
  std::int32_t lineThickness = 1;
  std::int32_t shown = 1;
  std::int32_t layer = -1;
};

// The five values of a result's grid, as they are stored.
struct SectionGridStruct {
  std::int32_t firstMode = 0;
  std::int32_t secondMode = 0;
  bool flag = false;
  double firstStep = 100;
  double secondStep = 100;
};

class NORVLUMO_API CKvSectionPlane : public CKvObject {
public:
  // That of the result where it has one of its own.
  virtual CKv_ERROR GetName(const char*& name) const = 0;
  virtual CKv_ERROR GetGraphicProperties(SectionPlaneGraphicsStruct& graphics) const = 0;
  // The products that it cuts, by their object ids, and the name of that group or a text such as "3
  // products".
  virtual CKv_ERROR GetSelection(std::string& text, std::vector<std::int32_t>& ids) const = 0;

  virtual CKv_ERROR GetHeight(double& height) const = 0;
  virtual CKv_ERROR GetWidth(double& width) const = 0;
  virtual CKv_ERROR GetThickness(double& thickness) const = 0;
  // The middle of the plane; its x and y axes, then its normal.
  virtual CKv_ERROR GetPosition(std::array<double, 3>& origin, std::array<double, 9>& axes) const = 0;

  // Modes are as stored, -1 by default.
  // Whether the section also cuts the products that are shown: 1 if it does, 0 if it only draws its lines.
  virtual CKv_ERROR GetPlaneMode1(std::int32_t& mode) const = 0;
  // How the section is frozen: 3 where its result stays as it is; the other values are as stored.
  virtual CKv_ERROR GetCutMode(std::int32_t& mode) const = 0;
  virtual CKv_ERROR GetPlaneMode3(std::int32_t& mode) const = 0;
  // The first is told only where the second is not 0, and the grid only where the first is 1.
  virtual CKv_ERROR GetResultMode1(std::int32_t& mode) const = 0;
  virtual CKv_ERROR GetResultMode2(std::int32_t& mode) const = 0;
  virtual CKv_ERROR GetResultVisuLow(std::int32_t& flag) const = 0;
  virtual CKv_ERROR GetResultVisuHigh(std::int32_t& flag) const = 0;
  virtual CKv_ERROR GetGridValues(SectionGridStruct& grid) const = 0;

  // One result for each product that is cut; the count is -1 without any. An index outside gives
  // CKV_OUT_OF_RANGE, but that after the last result CKV_OBJECT_MISSING.
  virtual CKv_ERROR GetResultCount(std::int32_t& count) const = 0;
  virtual CKv_ERROR GetResultProductId(std::int32_t index, std::int32_t& id) const = 0;
  // x, y and z of the points of all its lines, in the product's coordinates, one line after the other:
  // GetResultLineSizes tells where each ends.
  virtual CKv_ERROR GetResultCoordinates(std::int32_t index, std::vector<double>& values) const = 0;
  // The cut is drawn in the mesh colour.
  virtual CKv_ERROR GetResultGraphicProperties(std::int32_t index,
                                               SectionResultGraphicsStruct& graphics) const = 0;
  // The number of points of each line, never more than there are.
  virtual CKv_ERROR GetResultLineSizes(std::int32_t index, std::vector<std::int32_t>& sizes) const = 0;
};

class NORVLUMO_API CKvSectionPlaneFactory : public CKvObject {
public:
  virtual std::int32_t GetCount() const = 0;
  // Null outside 0 to count - 1.
  virtual std::unique_ptr<CKvSectionPlane> GetSectionPlane(std::int32_t index) const = 0;
};
