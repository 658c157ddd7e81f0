// What the containers of a document tell about it before any is loaded: its kind, and the release that wrote
// it.
#pragma once

#include <charconv>
#include <cstdint>
#include <string_view>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/document_links.h"

namespace norvlumo {

struct Survey {
  bool hasPart = false;
  bool hasProduct = false;
  bool hasDrawing = false;
  bool hasMaterials = false;
  ShapeCheck shape = ShapeCheck::kOther;
  ByteOrder order = ByteOrder::kLittle;  // of the document properties and the heads of feature containers

  DocumentKind Kind() const {
    if (hasPart) {
      return !hasProduct && shape == ShapeCheck::kShape ? DocumentKind::kShape : DocumentKind::kPart;
    }
    if (hasProduct) return DocumentKind::kProduct;
    if (hasDrawing) return DocumentKind::kDrawing;
    return hasMaterials ? DocumentKind::kMaterial : DocumentKind::kProduct;
  }
  // The container whose head tells the release.
  std::string_view ReleaseContainer() const {
    switch (Kind()) {
      case DocumentKind::kProduct:
        return "CATProdCont";
      case DocumentKind::kDrawing:
        return "CATDrwCont";
      case DocumentKind::kMaterial:
        return "CATMaterialCont";
      default:
        return "CGMGeom";
    }
  }
};

Survey SurveyContainers(const V5ContainerStruct& record);

// What a probe tells where there is no release, beside kUnknownRelease.
inline constexpr Release kUndetermined{-1};
inline constexpr Release kTooNew{-3};

// Those that are read.
inline constexpr Release kOldestRelease = kR6;
inline constexpr Release kLatestRelease = kLastWritten;

// Of a stream of the release container; kUndetermined where a feature container's code tells none. Throws a
// CKvException when the container does not hold the text that its code promises.
Release ReadRelease(std::int32_t stream, const Survey& survey, const V5ContainerStruct& record);

// The digits that a text begins with, 0 without any.
inline std::int32_t LeadingNumber(std::string_view text) {
  std::int32_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}  // namespace norvlumo
