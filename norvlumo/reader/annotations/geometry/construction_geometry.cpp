/*
 * Reads the stored attributes of construction geometry and turns references into parameters,
 * surfaces or shapes through the shared context. Questions for one value mostly pass on the status
 * of that read. Questions for several put all reads into one braced list, which the language
 * evaluates completely and from left to right before FirstFailure sees any status, so one failed
 * read does not keep the others from filling their outputs. Threads and extended cylinders go
 * further and search lists of referenced objects for the one that fits.
 */
#include "norvlumo/reader/annotations/geometry/construction_geometry.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

CKv_ERROR CKvTPSConstructionGeometry::GetVisibility(bool& isShown) const {
  isShown = Object::IsShown(object_);
  return CKV_DONE;
}
CKv_ERROR CKvTPSConstructionGeometry::GetGeomType(std::int32_t& code) const {
  // The assignment yields the caller's variable, so ReadInt receives it already set to -1 and no
  // earlier value can pass for a stored code.
  return ReadInt(object_, "GeomType", code = -1);
}

CKv_ERROR CKvTPSConstructionGeometry::GetRepresentedTTRS(Surface& surface) const {
  return context_->GetUserSurface(object_, "RepresentedTTRS", surface);
}

CKv_ERROR CKvTPSCGLine::GetStartAndEnd(Parameter& start, Parameter& end) const {
  // Both reads run whatever the first one gives. Chaining them with a short-circuit would leave
  // start untouched when End is missing.
  return FirstFailure(
      {context_->GetParameter(object_, "End", end), context_->GetParameter(object_, "Start", start)});
}

CKv_ERROR CKvTPSCGCylinder::GetStartAndEnd(Parameter& start, Parameter& end) const {
  return FirstFailure(
      {context_->GetParameter(object_, "End", end), context_->GetParameter(object_, "Start", start)});
}

CKv_ERROR CKvTPSCGCylinder::GetReferencedTTRS(Surface& surface) const {
  return context_->GetUserSurface(object_, "ReferencedTTRS", surface);
}

CKv_ERROR CKvTPSCGPlane::GetAngle(Parameter& angle) const {
  // The comparison folds every failure of GetParameter into the one status of DoneIf. GetRotation,
  // in contrast, passes the original status on.
  return DoneIf(context_->GetParameter(object_, "Angle", angle) == CKV_DONE);
}

CKv_ERROR CKvTPSCGPlane::GetRotation(Parameter& rotation) const {
  return context_->GetParameter(object_, "Rotation", rotation);
}

CKv_ERROR CKvTPSCGPlane::GetLimits(Parameter& up, Parameter& down, Parameter& left, Parameter& right) const {
  return FirstFailure(
      {context_->GetParameter(object_, "Right", right), context_->GetParameter(object_, "Left", left),
       context_->GetParameter(object_, "Down", down), context_->GetParameter(object_, "Up", up)});
}

CKv_ERROR CKvTPSCGPlane::GetReferences(Surface& first, Surface& second) const {
  return FirstFailure({context_->GetUserSurface(object_, "SecondReference", second),
                       context_->GetUserSurface(object_, "FirstReference", first)});
}

CKv_ERROR CKvTPSCGPlane::GetDiameter(Parameter& diameter) const {
  return context_->GetParameter(object_, "Diameter", diameter);
}

CKv_ERROR CKvTPSCGPlane::GetDiameters(Parameter& diameter, Parameter& up, Parameter& down) const {
  // The main diameter is read last, so its status is also the last in the list.
  return FirstFailure({context_->GetParameter(object_, "DownDiameter", down),
                       context_->GetParameter(object_, "UpDiameter", up), GetDiameter(diameter)});
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetReferencePlaneTTRS(Surface& surface) const {
  return context_->Build(Referenced(object_, "ReferencePlaneTTRS"), surface);
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetRepresentedSurface(Surface& surface) const {
  return context_->Build(Referenced(object_, "RepresentedTTRS"), surface);
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetOffset(Parameter& offset) const {
  return DoneIf(context_->GetParameter(object_, "Offset", offset) == CKV_DONE);
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetLength(Parameter& length) const {
  return DoneIf(context_->GetParameter(object_, "Length", length) == CKV_DONE);
}

CKv_ERROR CKvTPSCGPoint::GetPosition(std::array<double, 3>& position) const {
  position = RealsFrom<3>(object_, "Position");
  // The status rests on the presence of the attribute and not on the numbers, so a point stored at
  // 0, 0, 0 is still done. The array has been overwritten by then, also when the attribute is
  // missing.
  return DoneIf(Object::FindValue(object_, "Position") != nullptr);
}

CKv_ERROR CKvTPSCGCircle::GetAssociatedPlane(Shape& plane) const {
  // The status handed to Build tells an attribute that leads to no object from one that is absent.
  return context_->Build(Referenced(object_, "AssocPlane"), plane,
                         Has(object_, "AssocPlane") ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING, CKV_DONE);
}

CKv_ERROR CKvTPSCGPlane::GetPlaneType(std::int32_t& code) const {
  return ReadInt(object_, "Type", code = -1);
}

CKv_ERROR CKvTPSCGPlane::GetOffsetDefinition(Surface& reference, Parameter& offset,
                                             std::int32_t& direction) const {
  // The direction is 1 unless a stored value replaces it, and it is set before the other two
  // reads.
  return FirstFailure({ReadInt(object_, "Direction", direction = 1),
                       context_->GetParameter(object_, "Offset", offset),
                       context_->GetUserSurface(object_, "FirstReference", reference)});
}

CKv_ERROR CKvTPSCGThread::GetComponent(std::int32_t geomType, Shape& component) const {
  component.reset();
  for (const Object* listed : Object::GetReferencedObjects(object_, "Component")) {
    // The first component with the wanted code ends the search, so the order of the stored list
    // decides between two of the same code.
    if (IntAt(listed, "GeomType") == geomType) {
      component = context_->CreateAnnotation(listed);
      return CKV_DONE;
    }
  }
  return Has(object_, "Component") ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetBasicDimensions(Shape& own, Shape& relative) const try {
  own.reset();
  relative.reset();
  const Object* plane = Referenced(object_, "ReferencePlaneTTRS");
  const Object* cylinder = Referenced(object_, "TTRS");
  for (const Object* dimension : Object::GetReferencedObjects(object_, "BasicDim")) {
    // The test stands inside the loop on purpose of the result: without any dimension the answer
    // is CKV_DONE with both shapes null, even if plane or cylinder is missing.
    if (plane == nullptr || cylinder == nullptr) return CKV_NOTHING;
    if (Data(dimension, "TTRSBloc").Ids() == 0) continue;
    const Object* measured = context_->Any(Data(dimension, "TTRSBloc").Id(0));
    const Data components(measured, "Components");
    if (!components) return CKV_NOTHING;
    Objects surfaces;
    for (std::int32_t i = 0; i < components.Ids(); ++i) {
      // Components of other sorts are dropped, but the order of the surfaces is kept, which is why
      // both orders are compared below.
      if (IsTtrs(context_->Reference(components.Id(i))))
        surfaces.push_back(context_->Reference(components.Id(i)));
    }
    // The lists must match in full. Components that leave plane and cylinder, in either order,
    // make the dimension relative; a third surface matches neither list. With no surface left, the
    // dimension is the cylinder's own only if the measured object is that cylinder.
    const bool isRelative = surfaces == Objects{plane, cylinder} || surfaces == Objects{cylinder, plane};
    if (!isRelative && !(surfaces.empty() && measured == cylinder)) continue;
    const CKv_ERROR status = context_->Build(dimension, isRelative ? relative : own);
    if (status != CKV_DONE) return status;
  }
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}
