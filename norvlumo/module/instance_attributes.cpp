// NORVLUMOExtension::AddInstanceSpecAttribute and its two ways to a product.
#include "norvlumo/api/codes.h"
#include "norvlumo/api/extension.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/host_text.h"

using NORVLUMOExtension::SPECAttributeType;

namespace {

// Puts an attribute on one component of a product, by one of two ways. A given product interface
// works on the document it holds; without one, the session's work document is used and must turn
// out to be a product. Both ways test the attribute for null and for a name before they
// dereference it for the document's own AddInstanceSpecAttribute.
bool HasName(const SPECAttributeType* attribute) {
  return attribute != nullptr && norvlumo::HasText(attribute->name);
}

int AddSessionInstanceSpecAttribute(const norvlumo::Call& call, int component,
                                    const SPECAttributeType* attribute) {
  auto* product = dynamic_cast<CCatV5Product*>(&call.document);
  if (product == nullptr) return codes::kNotAProduct;
  // The document's kind was tested first, so a nameless attribute on a work document that is no
  // product gives kNotAProduct, not this code.
  return HasName(attribute) ? product->AddInstanceSpecAttribute(component, *attribute)
                            : codes::kBadInstanceAttribute;
}

}  // namespace

int NORVLUMOExtension::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute,
                                                CKvWCATProduct* product) {
  if (product != nullptr) {
    // The cast is unchecked: product must really be a CKvWCATProductInside, the class whose
    // document_ the call goes on to use.
    return static_cast<CKvWCATProductInside*>(product)->AddInstanceSpecAttribute(component, attribute);
  }
  return norvlumo::OnWorkDocument(AddSessionInstanceSpecAttribute, component, attribute);
}

int CKvWCATProductInside::AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute) {
  return norvlumo::GuardedChange(*document_, codes::kFailed, [&] {
    return HasName(attribute) ? document_->AddInstanceSpecAttribute(component, *attribute)
                              : codes::kBadInstanceAttribute;
  });
}
