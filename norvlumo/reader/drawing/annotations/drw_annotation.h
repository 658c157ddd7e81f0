// What the annotations of a drawing view have in common. Places are in the coordinates of the view, but sizes
// and the angles of texts are those on the paper. Codes are handed out as they are stored.
#pragma once

#include <memory>
#include <string>

#include "norvlumo/reader/drafting/text_records.h"
#include "norvlumo/reader/drawing/drw_entity.h"

class CKvDrwDocument;

using DrwTextStyle = TextStyleStruct;

class NORVLUMO_API CKvDrwAnnotationEntity : public CKvDrwEntity {
public:
  enum Type : std::int32_t {
    kText = 0,  // this and the next are a CKvDrwText
    kBalloon = 1,
    kLeader = 2,
    kGeometricTolerance = 3,
    kSimpleDatum = 4,
    kDatumTarget = 5,
    kDimension = 6,
  };
  using Annotation = std::unique_ptr<CKvDrwAnnotationEntity>;
  // What an annotation is made of. Only texts and leaders apply the transform: with that of the view,
  // CKvDrwText({*text.GetSpecObject(), drawing, toPaper}) has its place, box and leaders as on the paper.
  struct Source {
    const CKvSpecObject& object;
    const CKvDrwDocument& document;
    DrwViewTransform transform = {};
  };

  CKv_ERROR GetAnnotationType(Type& type) const { return type = type_, CKV_DONE; }
  // Its own, or that of its dimension system.
  virtual CKv_ERROR GetName(std::string& name) const;
  // The text or leader that it follows, by the attribute that ties them, such as "OrientAssoc". Done with
  // null where it follows something else.
  CKv_ERROR GetPositionalReference(const char* association, Annotation& reference) const;

protected:
  CKvDrwAnnotationEntity(const Source& source, Type type);
  // CKV_OBJECT_MISSING for null, CKV_NOT_BUILT for a feature that is no annotation.
  CKv_ERROR CreateRelated(const CKvSpecObject* feature, Annotation& annotation) const;

  const CKvDrwDocument& document_;
  DrwViewTransform transform_;

private:
  Type type_;
};

// Texts, tolerances and datums.
class NORVLUMO_API CKvDrwLeaderOwner : public CKvDrwAnnotationEntity {
public:
  virtual CKv_ERROR GetLeaderCount(std::int32_t& count) const;
  // A CKvDrwLeader, unless the document is damaged.
  virtual CKv_ERROR GetLeader(std::int32_t index, Annotation& leader) const;

protected:
  using CKvDrwAnnotationEntity::CKvDrwAnnotationEntity;
};
