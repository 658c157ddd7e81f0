// Composes product documents of V5R18 object by object, also in ways that no program would save them.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/core/spec/spec_types.h"
#include "tests/support/document_property_stream.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/v5_file_builder.h"

namespace norvlumo::testing {

// Numbers, texts and buffers begin with a byte that tells them apart; texts and buffers then have
// their length in four bytes. The methods return this type instead of the base, so that calls can
// be chained.
struct SpecBytes : ByteBuffer {
  SpecBytes& Int(std::int32_t value) { return U8(128).I32(value), *this; }
  SpecBytes& String(std::string_view text) {
    return U8(0).U32(static_cast<std::uint32_t>(text.size())).Text(text), *this;
  }
  SpecBytes& Buffer(const testing::Bytes& bytes) {
    return U8(229).U32(static_cast<std::uint32_t>(bytes.size())).Raw(bytes), *this;
  }
  SpecBytes& Byte(std::uint8_t byte) { return U8(byte), *this; }
  SpecBytes& End() { return Byte(254); }
  SpecBytes& Section() { return Raw(testing::Bytes(6)), *this; }
  SpecBytes& Add(const SpecBytes& more) { return Raw(more.Bytes()), *this; }
};

// Of the container with that number in a V5FileBuilder's file.
inline Bytes MadeIdentifier(std::uint32_t family, std::uint32_t container) {
  return ByteBuffer(ByteOrder::kBig).U32(family).U32(2).U32(3).U32(container).Take();
}

inline Bytes MadeReference(std::int32_t id, const Bytes& container = Bytes(16)) {
  // 17 counts the 3 and the 16 bytes of the container. Zeros then fill up to offset 25, where the
  // id begins, which makes 29 bytes in all.
  return ByteBuffer().U8(17).U8(3).Raw(container).ZerosUpTo(25).I32(id).Take();
}

// The methods encode what they are given at once, while the public numbers are read only in Write
// and may be set until then. Write spreads the object over three sections and leaves it unchanged,
// so it can be repeated.
class MadeObject {
public:
  MadeObject(std::int32_t itsId, std::string name, SpecType type)
      : id(itsId), name_(std::move(name)), type_(type) {}

  MadeObject& Ints(const char* name, const std::vector<std::int32_t>& values) {
    return List(name, 8, values, [&](std::int32_t value) { definitions_.Int(value); });
  }
  MadeObject& Reals(const char* name, const std::vector<double>& values) {
    return List(name, 7, values, [&](double value) { definitions_.U8(230).F64(value); });
  }
  MadeObject& Texts(const char* name, const std::vector<std::string>& values) {
    return List(name, 18, values, [&](const std::string& value) { definitions_.String(value); });
  }
  MadeObject& Text(const char* name, const std::string& value) { return Texts(name, {value}); }
  MadeObject& References(const char* name, const std::vector<std::int32_t>& ids,
                         const Bytes& container = Bytes(16), std::int32_t inLink = 0) {
    return List(name, 24, ids, [&](std::int32_t one) {
      definitions_.Int(inLink).Buffer(MadeReference(one, container)).Int(0);
    });
  }
  MadeObject& LinkText(const char* name, std::string_view text) {
    definitions_.String(name).Int(0).Buffer({0, 23, 2}).End().String(text).End();
    return *this;
  }
  MadeObject& Lists(const char* name, const MadeObject& other) {
    // Within the container the id alone will do; the entry goes to the relations, not to the
    // definitions.
    lists_[name].push_back(SpecBytes().Int(other.id));
    return *this;
  }
  // An object of another container.
  MadeObject& ListsOutside(const char* name, const MadeObject& other) {
    lists_[name].push_back(SpecBytes().Buffer(MadeReference(other.id)).Int(0));
    return *this;
  }
  MadeObject& Property(const char* name, std::string_view hex) {
    ++propertyCount_;
    const Bytes record = HexToBytes(hex);
    // The length is part of the type byte: the record 00 gives 231 and then 00. That leaves room
    // for at most 25 bytes.
    properties_.String(name).Int(13).U8(static_cast<std::uint8_t>(230 + record.size())).Raw(record);
    return *this;
  }

  void Write(SpecBytes& objects, SpecBytes& relations, SpecBytes& properties) const {
    Bytes identifier(16);
    identifier[0] = static_cast<std::uint8_t>(id);
    objects.Section().Byte(0).Section().String(name_).Int(0).Int(0).Int(0).End().Buffer(identifier);
    objects.Byte(1).Byte(0).Int(number).Buffer(ByteBuffer().I32(id).Take()).Byte(0).Int(1).String(extendedIn);
    const Bytes catalog = HexToBytes("03" + std::string(kCatalogFiles[type_.catalog].identifier));
    // A type has the layout of a reference, with the catalog's identifier for the container and
    // the index for the id.
    objects.Buffer(ByteBuffer().U8(17).Raw(catalog).ZerosUpTo(25).I32(type_.index).Take()).Int(0);
    objects.Section().Add(definitions_);
    // The lists are only named here; their entries follow in the relations. Both loops take the
    // map's order, sorted by name, so they agree.
    for (const auto& [name, links] : lists_) objects.String(name).Int(0).Buffer({32, 11}).End().End().End();
    objects.End();

    // The byte goes by standsFor first, then by link or reference, but the parts below are written
    // for each one that is set. With two set, both would follow a byte chosen for one.
    relations.Section().Byte(standsFor != 0 ? 30 : link != 0 || reference != 0 ? 22 : 18).Int(id);
    if (standsFor != 0) relations.Buffer(MadeReference(standsFor)).Int(1).Int(numberThere);
    if (link != 0) relations.Buffer(MadeReference(linkedId)).Int(link);
    if (reference != 0) relations.Int(reference);
    // The object that this one extends takes the place of the father.
    if (extends != 0) {
      relations.Buffer(MadeReference(extends)).Int(0);
    } else {
      relations.Int(father);
    }
    relations.Section();
    for (const auto& [name, links] : lists_) {
      relations.String(name).Int(static_cast<std::int32_t>(links.size())).Int(0);
      for (const SpecBytes& listed : links) relations.Byte(1).Add(listed).End().Int(0);
    }
    relations.End();
    properties.Int(propertyCount_).Add(properties_);
  }

  std::int32_t id;  // also the first byte of its identifier
  std::int32_t number = 1;
  std::int32_t father = 0;
  // One of these: the link or the object that it is an instance of, the instance in another document that it
  // stands for, the object of another container that it extends.
  std::int32_t link = 0, reference = 0, standsFor = 0, extends = 0;
  std::int32_t linkedId = 2;     // in the document of the link
  std::int32_t numberThere = 1;  // of the instance that it stands for
  std::string extendedIn;        // the name of a container

private:
  template <typename Values, typename Add>
  MadeObject& List(const char* name, std::uint8_t type, const Values& values, Add add) {
    definitions_.String(name).Int(0).Buffer({32, type}).End().Int(static_cast<std::int32_t>(values.size()));
    // An empty list has its count of 0 and the end, without this extra 0.
    if (!values.empty()) definitions_.Int(0);
    for (const auto& value : values) add(value);
    definitions_.End();
    return *this;
  }

  std::string name_;
  SpecType type_;
  SpecBytes definitions_;
  std::map<std::string, std::vector<SpecBytes>> lists_;
  SpecBytes properties_;
  std::int32_t propertyCount_ = 0;
};

class MadeContainer {
public:
  // Takes the id 1, so the next object added has 2; in a MadeProduct that is the root, and 2 is
  // also the default of linkedId.
  MadeContainer() { Add("catalogManager", {catalogs::kProductModel, 1}); }

  // Ids are places in the list, counted from 1. The returned reference stays good while more
  // objects are added, since a deque does not move them.
  MadeObject& Add(std::string name, SpecType type) {
    return objects_.emplace_back(static_cast<std::int32_t>(objects_.size() + 1), std::move(name), type);
  }
  MadeObject& Add(MadeObject& father, const char* list, std::string name, SpecType type) {
    MadeObject& object = Add(std::move(name), type);
    // The tie is written from both sides: the child names its father, and the father lists the
    // child.
    object.father = father.id;
    father.Lists(list, object);
    return object;
  }

  Bytes Stream() const {
    SpecBytes stream, relations, properties;
    stream.Text("OSMX").U8(159).U8(130);
    stream.End().String("V5R18SP0").Buffer({});
    // The number is the position right behind itself. It is written as 0 first, since its own four
    // bytes count: with 30 bytes before it, it becomes 34.
    stream.U32(0).Patch(stream.Size() - 4, static_cast<std::uint32_t>(stream.Size()));
    // The section of the texts is empty, and stands where that of the types does.
    stream.Section().End().Int(0).Section();
    // Objects go straight into the stream, while relations and properties are gathered aside to
    // follow behind the last object.
    for (const MadeObject& object : objects_) object.Write(stream, relations, properties);
    return stream.Byte(222).Section().Add(relations).Section().Add(properties).U32(0).Take();
  }

private:
  std::deque<MadeObject> objects_;
};

// All documents have one identifier, unless they are told another family.
class MadeProduct : public MadeContainer {
public:
  explicit MadeProduct(const std::string& partNumber) : root(Define(partNumber).Property("IsRoot", "00")) {}

  MadeObject& Define(const std::string& partNumber) {
    MadeObject& product = Add(partNumber, spec_type::kProduct).Text("_PartNumber", partNumber);
    // Noted by the product's id, so that instances of it can refer to its bag later.
    bags_[product.id] = Add(product, "_BagRepsList", "3DIC", kBag).id;
    return product;
  }
  std::int32_t Link(const std::string& file, const Bytes& identifier = MadeIdentifier(1, 1)) {
    // A file asked for again gives its first number, and the identifier passed then is ignored.
    const auto [entry, isNew] = linkIds_.try_emplace(file, static_cast<std::int32_t>(links_.size()));
    if (isNew) links_.push_back({file, {identifier.begin(), identifier.end()}, "", "File", entry->second});
    return entry->second;
  }
  // Instances, at a place on the x axis.
  MadeObject& Instance(MadeObject& product, const std::string& name, const std::string& file, double x = 0) {
    MadeObject& instance = Add(product, "_Component", name, spec_type::kProduct);
    Place(instance, x).link = instance.link = Link(file);
    return instance;
  }
  MadeObject& Instance(MadeObject& product, const std::string& name, const MadeObject& component,
                       double x = 0, SpecType type = spec_type::kProduct) {
    MadeObject& instance = Add(product, "_Component", name, type);
    instance.reference = component.id;
    // The bag of the instance refers to the bag of the component; for an id without a noted bag,
    // at throws.
    Place(instance, x).reference = bags_.at(component.id);
    return instance;
  }
  // What an instance says of one inside it.
  MadeObject& Inner(MadeObject& instance, const std::string& name, const MadeObject& partner) {
    MadeObject& inner = Add(instance, "_Component", name, spec_type::kProduct);
    inner.standsFor = partner.id;
    return inner;
  }
  // Returns the bag, not the instance, so that callers can give it a link or reference.
  MadeObject& Place(MadeObject& instance, double x) {
    return Add(instance, "_BagRepsList", "3DIC", kBag)
        .Reals("_Position", {1, 0, 0, 0, 1, 0, 0, 0, 1, x, 0, 0});
  }

  // The other containers are numbered from 2, in the order of their names.
  std::string Save(const std::string& path, std::uint32_t family = 1) {
    // Has to come before the links are written below; a second Save finds the entry and adds no
    // other.
    Link("catalog.feat");
    V5FileBuilder file(ByteOrder::kLittle, family);
    // The octal escape ends before the C: one byte 5, then the name. CATProdCont is the first
    // container added and so has the number 1.
    file.Add("\5CATDocumentProperty", DocumentPropertyStream(links_)).AddContainer("CATProdCont", Stream());
    for (const auto& [name, container] : containers) file.AddContainer(name, container.Stream());
    for (const auto& [name, bytes] : rawContainers) file.AddContainer(name, bytes);
    const Bytes bytes = file.Build();
    WriteWholeFile(path, std::string(bytes.begin(), bytes.end()));
    return path;
  }

private:
  static constexpr SpecType kBag{catalogs::kProductModel, "PRDBAGREP"};
  std::map<std::int32_t, std::int32_t> bags_;
  std::map<std::string, std::int32_t> linkIds_;
  // The document itself takes the number 0, so the links made later start at 1 and 0 can stand for
  // none in a MadeObject.
  std::vector<TestLink> links_{{"C:\\old\\top\\own.CATProduct"}};

public:
  // Declared below the private fields because Define fills bags_ while root is initialised, so
  // bags_ has to exist by then. In a copy of the product, root would still refer into the
  // original.
  MadeObject& root;
  std::map<std::string, MadeContainer> containers;
  std::map<std::string, Bytes> rawContainers;
};

}  // namespace norvlumo::testing
