// NORVLUMOExtension::AddInstanceSpecAttribute and its two ways to a product.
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
  if (product == nullptr) return -6204;
  return HasName(attribute) ? product->AddInstanceSpecAttribute(component, *attribute) : -11001;
}

}  // namespace

int NORVLUMOExtension::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute,
                                                CKvWCATProduct* product) {
  if (product != nullptr) {
    return static_cast<CKvWCATProductInside*>(product)->AddInstanceSpecAttribute(component, attribute);
  }
  return norvlumo::Guarded(
      -5603, [&] { return AddSessionInstanceSpecAttribute(norvlumo::WorkDocument(), component, attribute); });
}

int CKvWCATProductInside::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute) {
  return norvlumo::Guarded(-5603, [&] {
    return HasName(attribute) ? document_->AddInstanceSpecAttribute(component, *attribute) : -11001;
  });
}
