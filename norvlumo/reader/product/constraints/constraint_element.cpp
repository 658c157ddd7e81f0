#include <optional>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/reader/naming/names/stored_name.h"
#include "norvlumo/reader/product/constraints/constraint_objects.h"
#include "norvlumo/reader/product/product_neighbours.h"
#include "norvlumo/reader/product/product_publications.h"

namespace norvlumo::assembly {
namespace {

// After its head a reference holds texts, each after its length.
std::string_view ReadConnectorText(std::span<const std::uint8_t> reference) {
  constexpr std::int64_t kHeadLength = 22;
  constexpr std::int16_t kTagLength = 4;

  ByteCursor texts(reference);
  if (!texts.Skip(kHeadLength)) return {};
  while (const auto length = texts.Read<std::int16_t>()) {
    const std::string_view text =
        *length > kTagLength ? texts.TakeText(static_cast<std::uint64_t>(*length)).value_or("") : "";
    if (IsNameOfCell(text)) return text;
  }
  return {};
}

class CKvConstraintElementInside final : public CKvConstraintElement {
public:
  CKvConstraintElementInside(const Object* family, const CKvProdAsm& root)
      : place_(FindHeldPlace(family, root)) {
    const CKvProdAsm* component = place_.Component();
    if (component != nullptr && component->GetKind() == CKvProduct::kPartDocument) part_ = component;
  }

  const char* GetComponentPath() const override {
    return HasFile() ? part_->GetSource().path.shown : nullptr;
  }
  std::int32_t GetComponentNodeId() const override { return part_ == nullptr ? -1 : part_->GetInstanceId(); }
  std::int32_t GetCellTag() const override { return FindTarget().tag; }
  const std::string& GetGeometryName() const override { return FindTarget().name; }

  CKv_ERROR GetGeometry(CKvEntity*& entity, std::int32_t& type) const override {
    entity = nullptr;
    type = kUnknownGeometry;
    if (!HasFile()) return CKV_FILE_MISSING;
    CKvPart* part = part_->GetLoader()->GetDocuments().OpenPart(part_->GetSource());
    if (part != nullptr) {
      const auto& [tag, name] = FindTarget();
      entity = ResolveConstraintElement(*part, tag, name, type);
    }
    return entity == nullptr ? CKV_NOTHING : CKV_DONE;
  }

private:
  bool HasFile() const { return part_ != nullptr && !part_->GetSource().isFileMissing; }

  // What the connector stands for: a cell by its tag, or else a name.
  struct Target {
    std::int32_t tag = -1;
    std::string name = {};
  };

  const Target& FindTarget() const {
    if (target_) return *target_;
    constexpr std::size_t kLengthOfTagName = 11;
    const Object* connector = FindNamingConnector(place_);
    const char* link = LinkTextOf(connector, "_TechnoLinkAttr");
    const std::string_view text = link != nullptr
                                      ? GeometryNameIn(link).value_or("")
                                      : ReadConnectorText(BytesOf(RawLinkOf(connector, "_ShapeConnector")));
    const auto tag = text.size() == kLengthOfTagName ? DecodeCellTag(text) : std::nullopt;
    return target_.emplace(tag ? Target{*tag} : Target{-1, std::string(text)});
  }

  PublishedPlace place_;
  const CKvProdAsm* part_ = nullptr;
  mutable std::optional<Target> target_;
};

}  // namespace

std::unique_ptr<CKvConstraintElement> MakeConstraintElement(const Object* family, const CKvProdAsm& root) {
  return std::make_unique<CKvConstraintElementInside>(family, root);
}

}  // namespace norvlumo::assembly
