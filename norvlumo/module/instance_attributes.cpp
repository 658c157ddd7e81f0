// NORVLUMOExtension::AddInstanceSpecAttribute and its two ways to a product.
#include "norvlumo/api/extension.h"
#include "norvlumo/api/session.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/session_state.h"

using NORVLUMOExtension::SPECAttributeType;

namespace {

bool HasName(const SPECAttributeType* attribute) {
  return attribute != nullptr && attribute->name != nullptr && *attribute->name != '\0';
}

int AddSessionInstanceSpecAttribute(CCatiaV5File& document, int component,
                                    const SPECAttributeType* attribute) {
  return norvlumo::Guarded(-5603, [&] {
    if (!document.IsProduct()) return -6204;
    if (!HasName(attribute)) return -11001;
    return static_cast<CCatV5Product&>(document).AddInstanceSpecAttribute(component, *attribute);
  });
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
