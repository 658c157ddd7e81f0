// Questions to annotations, as expressions.
#pragma once

#include <gmock/gmock.h>

#include <source_location>
#include <stdexcept>

#include "norvlumo/reader.h"
#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo::testing {

using ::testing::ElementsAre;
using Shape = CKvTPSShape::Shape;
using Parameter = CKvTPSShape::Parameter;

inline constexpr LoadOptionsStruct kWithAnnotations{.loadAnnotations = 1, .loadFeatures = 1};

inline std::unique_ptr<CKvPartInside> OpenAnnotated(const std::string& path) {
  return CKvPartInside::Open(path, {}, ::DocumentKind::kPart, kWithAnnotations);
}

// The one output of a query that must answer the status.
template <typename Object, typename Class, typename Value>
Value Ask(const Object& object, CKv_ERROR (Class::*query)(Value&) const, CKv_ERROR status = CKV_DONE,
          std::source_location place = std::source_location::current()) {
  // Starting from an empty value means a query that fails without writing still returns something
  // defined.
  Value value{};
  // The default argument is evaluated where Ask is called, so a failure names the line of the test
  // and not this one.
  EXPECT_EQ((object.*query)(value), status) << "asked in line " << place.line();
  return value;
}

template <typename Class, typename Base>
std::unique_ptr<Class> As(std::unique_ptr<Base> object) {
  // The cast is tried before the release: when it throws, the pointer still owns the object and
  // frees it. An empty pointer throws as well.
  if (dynamic_cast<Class*>(object.get()) == nullptr) throw std::runtime_error("not of the class");
  return std::unique_ptr<Class>(static_cast<Class*>(object.release()));
}

template <typename Class>
std::unique_ptr<Class> Listed(const CKvTPSSet& set, std::int32_t kind, std::int32_t index = 0) {
  Shape shape;
  EXPECT_EQ(set.GetAnnotation(kind, index, shape), CKV_DONE);
  return As<Class>(std::move(shape));
}

inline std::int32_t CountOfKind(const CKvTPSSet& set, std::int32_t kind) {
  // The status is ignored, so -1 remains if the query writes no count.
  std::int32_t count = -1;
  set.GetAnnotationCount(kind, count);
  return count;
}

template <typename Pointer>
std::string NameOfShape(const Pointer& shape) {
  return shape ? Ask(*shape, &CKvTPSShape::GetName) : "none";
}

template <typename Pointer>
std::int32_t IdOf(const Pointer& shape) {
  return shape ? Ask(*shape, &CKvTPSShape::GetId) : 0;
}

inline double RealOf(const Parameter& parameter) {
  // The -1 marks a missing parameter, so it can't be confused with a length of 0.
  return parameter ? CKvSpecVal::GetDouble(CKvSpecObject::GetLiteralValue(parameter->GetObject()), 0) : -1;
}

template <typename Item>
std::vector<Item*> ItemsOf(const CKvTPSShape::Collection& collection) {
  std::vector<Item*> items;
  CKvObject* item = nullptr;
  // The number of items so far is the next index, and the first refused index ends the list. An
  // item of another class is kept as null, so positions still match those of the collection.
  while (collection && collection->GetItem(static_cast<int>(items.size()), item))
    items.push_back(dynamic_cast<Item*>(item));
  return items;
}

}  // namespace norvlumo::testing
