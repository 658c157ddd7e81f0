// What the manager and the procedural interface do alike to open a drawing.
#pragma once

#include <memory>

#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/drawing/drw_document.h"
#include "norvlumo/reader/manager/reader_interface.h"

namespace norvlumo {

// Null for another kind. A caller that names the kind may try a release that the probe does not know.
inline std::unique_ptr<CKvDrwDocument> LoadDrawing(const char* path, DocumentKind kind) {
  if (kind == DocumentKind::kProbe) kind = static_cast<DocumentKind>(ProbeDocument(path).result);
  if (kind != DocumentKind::kDrawing) return nullptr;
  // This holds for documents that are opened later, too.
  if (GetDefaultLoadFeatures() == 0) EnableDefaultLoadFeatures();
  return std::make_unique<CKvDrwDocument>(path);
}

}  // namespace norvlumo
