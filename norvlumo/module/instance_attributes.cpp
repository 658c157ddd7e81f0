// NORVLUMOExtension::AddInstanceSpecAttribute and its two ways to a product.
#include "norvlumo/api/codes.h"
#include "norvlumo/api/extension.h"
#include "norvlumo/api/session.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/session_state.h"

using NORVLUMOExtension::SPECAttributeType;

namespace {

bool HasName(const SPECAttributeType* attribute) {
  return attribute != nullptr && norvlumo::HasText(attribute->name);
}

int AddSessionInstanceSpecAttribute(CCatiaV5File& document, int component,
                                    const SPECAttributeType* attribute) {
  auto* product = dynamic_cast<CCatV5Product*>(&document);
  if (product == nullptr) return codes::kNotAProduct;
  return HasName(attribute) ? product->AddInstanceSpecAttribute(component, *attribute)
                            : codes::kBadInstanceAttribute;
}

}  // namespace

int NORVLUMOExtension::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute,
                                                CKvWCATProduct* product) {
  if (product != nullptr) {
    return static_cast<CKvWCATProductInside*>(product)->AddInstanceSpecAttribute(component, attribute);
  }
  return norvlumo::Guarded(codes::kFailed, [&] {
    return AddSessionInstanceSpecAttribute(norvlumo::WorkDocument(), component, attribute);
  });
}

int CKvWCATProductInside::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute) {
  return norvlumo::Guarded(codes::kFailed, [&] {
    return HasName(attribute) ? document_->AddInstanceSpecAttribute(component, *attribute)
                              : codes::kBadInstanceAttribute;
  });
}
