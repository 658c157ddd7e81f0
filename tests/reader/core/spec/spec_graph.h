// Spec objects linked by hand, in ways that the writer never would.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <ostream>
#include <string_view>
#include <vector>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/reader/core/spec/spec_block.h"

// Lets GoogleTest print a colour in a failure message. It has to stay in the namespace of KvRgb,
// where the lookup by argument finds it.
inline void PrintTo(const KvRgb& color, std::ostream* out) {
  *out << color.red << ' ' << color.green << ' ' << color.blue;
}

namespace norvlumo::testing {

// The name may be null, which gives a record without a name.
inline CKvSpecProperty GraphicRecord(const char* name, std::string_view hex) {
  CKvSpecProperty property;
  property.SetName(name);
  property.SetBytes(HexToBytes(hex));
  return property;
}

// One object with all that it is to hold.
class SpecNode {
public:
  // The node does not own the object. It collects attributes and properties, which reach the
  // object only in Finish.
  explicit SpecNode(CKvSpecObject& object) : object_(&object) {}

  // Lets a node stand wherever a query or a list of links wants an object pointer.
  operator CKvSpecObject*() const { return object_; }
  CKvSpecObject* operator->() const { return object_; }
  std::int32_t Id() const { return CKvSpecObject::GetSignedId(object_); }

  // Values come from the arena of the object's own block, so the object must have been added to a
  // block before.
  template <typename Value>
  ArenaPtr<Value> New() {
    return GetArena().Make<Value>();
  }
  // The reference holds only until the next attribute is added, since the vector may then move its
  // elements. A repeated name gives a second attribute.
  CKvSpecAttribute& Attribute(const char* name) {
    CKvSpecAttribute& attribute = attributes_.emplace_back();
    attribute.SetName(name);
    return attribute;
  }
  SpecNode& Ints(const char* name, const std::vector<std::int32_t>& elements) {
    return Fill(name, elements, &CKvSpecValInt::AddInt);
  }
  SpecNode& Reals(const char* name, const std::vector<double>& elements) {
    return Fill(name, elements, &CKvSpecValDouble::AddDouble);
  }
  SpecNode& Texts(const char* name, const std::vector<const char*>& elements) {
    return Fill(name, elements, &CKvSpecValString::AddString);
  }
  SpecNode& Links(const char* name, const std::vector<CKvSpecObject*>& elements) {
    return Fill(name, elements, &CKvSpecValSpecObject::AddObject);
  }
  // Appends to the feature list.
  SpecNode& Lists(CKvSpecObject* feature) {
    // The first call makes the attribute and later ones extend it. The pointer goes to the value
    // in the arena, so it survives the growth of attributes_.
    if (features_ == nullptr) features_ = &Attribute("_FtrList").SetValue(New<CKvSpecValSpecObject>());
    features_->AddObject(feature);
    return *this;
  }
  SpecNode& Record(const char* name, std::string_view hex) { return Property(GraphicRecord(name, hex)); }
  // Records keep the order of the calls, which matters to queries that stop at the first one.
  SpecNode& Property(CKvSpecProperty property) {
    properties_.push_back(std::move(property));
    return *this;
  }

  // Attributes and properties added after this call stay in the node and are not seen by queries.
  void Finish() {
    object_->SetAttributes(GetArena().Take(attributes_));
    object_->SetProperties(std::move(properties_));
  }

private:
  Arena& GetArena() const { return CKvSpecObject::GetBlock(object_)->GetArena(); }
  // Without a name it is the value of a literal.
  template <typename Value, typename T>
  SpecNode& Fill(const char* name, const std::vector<T>& elements, void (Value::*add)(T)) {
    Value& value =
        name == nullptr ? object_->SetLiteralValue(New<Value>()) : Attribute(name).SetValue(New<Value>());
    for (const T& element : elements) (value.*add)(element);
    return *this;
  }

  CKvSpecObject* object_;
  std::vector<CKvSpecAttribute> attributes_;
  std::vector<CKvSpecProperty> properties_;
  CKvSpecValSpecObject* features_ = nullptr;
};

// A document of one container. Objects can be asked after Finish.
class SpecGraph : public SpecDocument {
public:
  static constexpr SpecType kPoint{catalogs::kHybridShape, "GSMPoint"};
  static constexpr SpecType kPad{catalogs::kPartDesign, "Pad"};
  static constexpr SpecType kAdd{catalogs::kPartDesign, "Add"};

  struct Options {
    SpecVersion specVersion = kSpecR18;
    Release release = kR22;
    std::int32_t streamKind = CKvSpecStream::kPart;
    bool drawing = false;
  };

  SpecGraph() : SpecGraph(Options{}) {}
  // The record must be filled before the block is made from it. The block also receives the
  // address of this graph, so the graph has to stay where it is.
  explicit SpecGraph(const Options& options) {
    record.release = options.release;
    record.drawing = options.drawing;
    block_.emplace(record, this, false);
    block_->AttachStream({}, options.streamKind);
    const_cast<CKvSpecStream&>(block_->GetStream()).SetSpecVersion(options.specVersion);
    Loose({});  // stands for the catalog manager
  }

  // An object that no feature list names. It is its own startup.
  SpecNode& Loose(const SpecType& type, CKvSpecObject* father = nullptr,
                  CKvSpecObject::Kind kind = CKvSpecObject::kFeature) {
    auto made = block_->NewObject(kind);
    // Ids count from 1 without gaps. The constructor uses up 1, so the first object that a test
    // makes has id 2.
    made->SetId(static_cast<std::uint32_t>(nodes_.size() + 1));
    CKvSpecObject& object = block_->AddObject(std::move(made));
    object.SetStartup(&object);
    object.SetStartupType(type);
    object.SetFather(father);
    // A deque keeps references to its elements when it grows at the end, so tests can hold a
    // SpecNode& while they add more.
    return nodes_.emplace_back(object);
  }
  SpecNode& Part() { return Loose(spec_type::kMechanicalPart); }
  SpecNode& Literal(std::int32_t type) {
    return Loose({catalogs::kLiterals, type}, nullptr, CKvSpecObject::kLiteral);
  }
  // Links both ways, the child to its father and the father's feature list to the child, while
  // Loose sets only the father.
  SpecNode& Add(SpecNode& father, const SpecType& type) {
    SpecNode& node = Loose(type, father);
    father.Lists(node);
    return node;
  }
  // An operation in the one body that uses the other up.
  SpecNode& Consume(SpecNode& body, SpecNode& operand) {
    // The operand keeps its old father and place. The node returned is that of the operation.
    return Add(body, kAdd).Links("ToolList", {operand});
  }

  CKvSpecBlock* Finish() {
    // Every node must hand over its attributes first, since the derived structures are built from
    // the finished objects.
    for (SpecNode& node : nodes_) node.Finish();
    block_->BuildDerivedStructures();
    return &*block_;
  }

  CKvSpecBlock* GetPartBlock() const override { return &*block_; }
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t) const override { return {}; }
  void NoteAxisSystem(std::uint32_t) override {}

  V5ContainerStruct record;

private:
  // Mutable because GetPartBlock is const but gives out a block that can be changed. Being
  // declared after record, it is destroyed before it.
  mutable std::optional<CKvSpecBlock> block_;
  std::deque<SpecNode> nodes_;
};

}  // namespace norvlumo::testing
