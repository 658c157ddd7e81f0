// Opening, and the structure of the assembly.
#include "norvlumo/reader/product/product_inside.h"

#include <algorithm>

#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/open_documents.h"

using namespace norvlumo::assembly;
using norvlumo::CountOf;
using norvlumo::ElementAt;

std::unique_ptr<CKvProduct> OpenProductFile(const char* path, const LoadOptionsStruct& options) {
  return ReaderCall::Try([&]() -> std::unique_ptr<CKvProduct> {
    return std::make_unique<CKvProductInside>(path, DocumentKind::kProbe, OpenSettings{options});
  });
}

CKvProductInside::CKvProductInside(const char* path, DocumentKind kind, const OpenSettings& settings) {
  refusal_ = ReaderCall::Guarded(ReaderError::kOpenProduct, [&] {
    if (path == nullptr || !norvlumo::platform::IsRegularFile(path)) return ReaderError::kProductFileMissing;
    const auto probe = [&] { return static_cast<DocumentKind>(ProbeDocument(path).result); };
    if (kind == DocumentKind::kProbe) kind = probe();
    if (kind != DocumentKind::kProduct) return ReaderError::kOpenProduct;
    auto assembly = std::make_unique<Assembly>(path, settings);
    // A host may take any file for a product, and a part loads as one. What does not is refused, unless it is
    // a product that is damaged.
    if (!assembly->GetRootNode().GetSource().isLoaded && probe() != DocumentKind::kProduct)
      return ReaderError::kOpenProduct;
    assembly_ = std::move(assembly);
    node_ = &assembly_->GetRootNode();
    return ReaderError::kNone;
  });
}

CKvProductInside::~CKvProductInside() { ForgetDocument(*this); }

bool CKvProductInside::IsLoaded() const { return node_ != nullptr && (!assembly_ || IsDocumentLoaded()); }

ReaderError CKvProductInside::GetErrorCode() const {
  if (refusal_ != ReaderError::kNone) return refusal_;
  if (assembly_) return assembly_->GetError();
  const CKvProdAsm* parent = node_ == nullptr ? nullptr : node_->GetParent();
  while (parent != nullptr && parent->GetLoader() == nullptr) parent = parent->GetParent();
  return parent == nullptr ? ReaderError::kNone : parent->GetLoader()->GetDocuments().GetError();
}

const CKvSpecBlock* CKvProductInside::GetBlock(ContainerSlot slot) const {
  return GetLoader() == nullptr ? nullptr : GetLoader()->GetBlock(slot);
}

std::int32_t CKvProductInside::GetChildCount() const {
  return node_ == nullptr ? 0 : CountOf(node_->GetChildren());
}

std::unique_ptr<CKvProduct> CKvProductInside::GetChild(std::int32_t index) const {
  const CKvProdAsm* child = node_ == nullptr ? nullptr : node_->GetChild(index);
  return child == nullptr ? nullptr : std::make_unique<CKvProductInside>(*child);
}

std::int32_t CKvProductInside::GetDocumentKind() const {
  return node_ == nullptr ? kNothing : node_->GetKind();
}

const char* CKvProductInside::GetDocumentPath(std::int32_t& linkStatus) const {
  if (node_ == nullptr) return nullptr;
  linkStatus = node_->GetSource().isFileMissing ? -1 : 0;
  return node_->GetSource().path.shown;
}

bool CKvProductInside::IsDocumentLoaded() const { return node_ != nullptr && node_->GetSource().isLoaded; }

std::optional<KvIdentifier> CKvProductInside::GetDocumentIdentifier() const {
  return node_ == nullptr ? std::nullopt : node_->GetSource().GetDocumentIdentifier();
}

std::optional<KvLinkNames> CKvProductInside::GetLinkNames() const {
  const CKvProdApp* linking = node_ == nullptr ? nullptr : node_->GetSource().linkingLoader;
  if (linking == nullptr || linking->GetDocProp() == nullptr) return std::nullopt;
  KvLinkNames names;
  if (const char* own = CKvDocProp::GetLinkName(linking->GetDocProp(), node_->GetSource().linkIndex)) {
    names.own = linking->GetDocuments().GetTexts().KeepShown(own);
  }
  for (const Representation& shape : GetRepresentations().list) {
    if (shape.linkName != nullptr) names.representations.emplace_back(shape.linkName);
  }
  return names;
}

std::string CKvProductInside::GetReleaseText() const {
  return node_ != nullptr && node_->IsOwner() ? GetLoader()->GetReleaseText() : "Unknown Version";
}

std::int32_t CKvProductInside::GetProductObjectId() const {
  return node_ == nullptr ? -1 : node_->GetInstanceId();
}

std::vector<std::int32_t> CKvProductInside::GetInstancePath() const {
  return node_ == nullptr ? std::vector<std::int32_t>{} : node_->GetInstancePath();
}

const char* CKvProductInside::GetPartNumber() const {
  return node_ == nullptr ? nullptr : node_->GetPartNumber();
}

const char* CKvProductInside::GetInstanceName() const {
  return node_ == nullptr ? nullptr : node_->GetInstanceName();
}

const char* CKvProductInside::GetDescription() const {
  return node_ == nullptr ? nullptr : node_->GetDescription();
}

std::unique_ptr<CKvPartProductInfo> CKvProductInside::GetPartProductInfo() const {
  if (node_ == nullptr) return nullptr;
  const Object* object = node_->GetProductObject();
  if (object == nullptr && GetLoader() != nullptr)
    object = GetLoader()->GetDocuments().ProductOf(node_->GetSource());
  return object == nullptr ? nullptr : std::make_unique<CKvPartProductInfo>(object);
}

// Those of the node's own document and of its instance; products further up attach none.
std::vector<ExtensionAttributeStruct> CKvProductInside::GetExtensionAttributes() const {
  if (node_ == nullptr) return {};
  std::map<std::string_view, ExtensionAttributeStruct> byName;
  for (const auto& [scope, attributes] : node_->GetLayers()) {
    attributes->document->ReadInstanceExtensions(attributes->id, byName);
    if (scope != node_) break;
  }
  std::vector<ExtensionAttributeStruct> attributes;
  for (const auto& [name, attribute] : byName) attributes.push_back(attribute);
  return attributes;
}

std::int32_t CKvProductInside::GetPreview(const std::uint8_t*& bytes) const {
  bytes = nullptr;
  if (node_ == nullptr) return 0;
  if (node_->GetKind() != kProductDocument) return -1;
  if (!node_->IsOwner() || GetLoader()->GetPreview().empty()) return -2;
  bytes = GetLoader()->GetPreview().data();
  return CountOf(GetLoader()->GetPreview());
}

const Representations& CKvProductInside::GetRepresentations() const {
  static const Representations kNone;
  const Representations* shapes = node_ == nullptr ? nullptr : node_->GetSource().representations;
  return shapes == nullptr ? kNone : *shapes;
}

std::int32_t CKvProductInside::GetRepresentationCount() const { return CountOf(GetRepresentations().list); }

const char* CKvProductInside::GetRepresentation(std::int32_t index, bool& isDefault,
                                                const char*& name) const {
  const Representation* shape = ElementAt(GetRepresentations().list, index);
  isDefault = shape != nullptr && index == GetRepresentations().defaultIndex;
  name = shape == nullptr ? nullptr : shape->name;
  return shape == nullptr ? nullptr : shape->path.shown;
}

const char* CKvProductInside::GetActiveRepresentation(std::int32_t& kind, std::int32_t& access) const {
  constexpr std::pair<std::string_view, RepresentationKind> kKinds[] = {
      {".cgr", kCgr}, {".model", kModel}, {".igs", kIgs}, {".iges", kIges}};
  kind = kNoExtension;
  access = -1;
  const Representation* shape = ElementAt(GetRepresentations().list, GetRepresentations().defaultIndex);
  if (shape == nullptr) return nullptr;
  const std::string_view path = shape->path.stored;
  if (norvlumo::platform::IsRegularFile(path)) access = 0;
  if (const std::size_t dot = path.rfind('.'); dot != std::string_view::npos) {
    const auto* known = std::ranges::find_if(
        kKinds, [&](const auto& row) { return EqualIgnoringCase(path.substr(dot), row.first); });
    kind = known == std::end(kKinds) ? kOtherExtension : known->second;
  }
  return shape->path.shown;
}
