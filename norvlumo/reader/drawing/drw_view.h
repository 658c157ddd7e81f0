// A view on a sheet. Its items are in its own coordinates, in millimetres of the model.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/reader/drawing/annotations/drw_annotation.h"
#include "norvlumo/reader/drawing/view_items.h"

// Where a view lies on its sheet. That of a view which has none answers CKV_OBJECT_MISSING. Outputs stay as
// they are where nothing is stored.
class NORVLUMO_API CKvDrwViewMakeUp final : public CKvObject {
public:
  CKvDrwViewMakeUp(const CKvSpecObject* makeUp, const CKvSpecObject& view) : makeUp_(makeUp), view_(&view) {}

  CKv_ERROR GetVisibility(bool& isShown) const;
  // In degrees, counter-clockwise.
  CKv_ERROR GetAngle(double& angle) const { return GetReal("Angle", angle); }
  // Lengths on the paper to those of the model.
  CKv_ERROR GetScale(double& scale) const { return GetReal("Scale", scale); }
  CKv_ERROR GetScaleFactor(double& scale) const { return GetScale(scale); }
  // On the paper.
  CKv_ERROR GetPosition(DrwPoint& position) const;

private:
  CKv_ERROR GetReal(const char* name, double& value) const;

  const CKvSpecObject* makeUp_;
  const CKvSpecObject* view_;
};

class NORVLUMO_API CKvDrwView final : public CKvObject {
public:
  enum Type : std::int32_t {
    kBackground = 0,
    kFront = 1,  // and some sections
    kLeft = 2,
    kRight = 3,
    kTop = 4,
    kBottom = 5,
    kRear = 6,
    kAuxiliary = 7,
    kIsometric = 8,
    kSection = 9,
    kSectionCut = 10,
    kMain = 13,
    kUnfolded = 15,
  };
  using Item = std::unique_ptr<CKvDrwGeomEntity>;

  // The make-up may be null.
  CKvDrwView(const CKvSpecObject& view, const CKvSpecObject& sheet, const CKvSpecObject* makeUp,
             const CKvDrwDocument& document);

  CKv_ERROR GetId(std::int32_t& id) const;
  CKv_ERROR GetName(std::string& name) const;
  CKv_ERROR GetType(std::int32_t& type) const;

  // The documents that it was generated from; CKV_NOTHING for a view that was not. Their files are looked
  // for: `found` tells whether one is there, `matches` whether it is the one that was linked.
  CKv_ERROR GetLinkedDocumentCount(std::int32_t& count) const;
  CKv_ERROR GetLinkedDocument(std::int32_t index, std::string& path, bool& found, bool& matches) const;

  // The directions in space of the view's x and y, and three more values.
  CKv_ERROR GetAxis(std::array<double, 9>& axis) const;
  CKv_ERROR GetMakeUp(std::unique_ptr<CKvDrwViewMakeUp>& makeUp) const;
  // What is added to the view's coordinates before they are turned and scaled.
  CKv_ERROR GetVector2D(DrwPoint& vector) const;
  // From the view onto the paper. Position, angle, scale and vector alone don't place all views: a detail has
  // the middle of what it shows at its position. The identity and CKV_NOTHING where the view's type or place
  // is damaged.
  CKv_ERROR GetMatrix(DrwMatrix& matrix) const;

  // The generated items, the polylines of a generated representation, the sketched items. The points are ends
  // and centres of sketched curves, and V5 doesn't draw them. One that has no class gives CKV_ITEM_NOT_BUILT.
  // A shaded view is a picture, which is left out: it looks empty. Tables and centre lines are not among them
  // either, nor among the annotations.
  CKv_ERROR GetGeometryCount(std::int32_t& count) const;
  CKv_ERROR GetGeometry(std::int32_t index, Item& item) const;
  // The same by their origin. The polylines are not counted, but follow the generated items.
  CKv_ERROR GetGeneratedCount(std::int32_t& count) const;
  CKv_ERROR GetGeneratedGeometry(std::int32_t index, Item& item) const;
  CKv_ERROR GetSketchCount(std::int32_t& count) const;
  CKv_ERROR GetSketchGeometry(std::int32_t index, Item& item) const;
  // Generated items without a line style, which are none of the above. V5 doesn't draw them, though IsShown
  // gives true.
  CKv_ERROR GetSecondaryGeneratedCount(std::int32_t& count) const;
  CKv_ERROR GetSecondaryGeneratedGeometry(std::int32_t index, Item& item) const;

  // Texts, tolerances and datums; dimensions; texts among the sketched items; the dimensions of systems.
  CKv_ERROR GetAnnotationCount(std::int32_t& count) const;
  CKv_ERROR GetAnnotation(std::int32_t index, std::unique_ptr<CKvDrwAnnotationEntity>& annotation) const;

private:
  CKv_ERROR CreateItem(const std::vector<norvlumo::drawing::ViewItem>& list, std::int32_t index,
                       Item& item) const;
  // Null for a view that has no list of links.
  const std::vector<std::int32_t>* GetLinks() const;

  const CKvSpecObject* view_;
  const CKvSpecObject* sheet_;
  const CKvSpecObject* makeUp_;
  const CKvDrwDocument& document_;
  norvlumo::drawing::ViewItems items_;
  mutable std::optional<std::vector<std::int32_t>> links_;  // looked for on first use
};
