#include "norvlumo/reader/brep/geometry_attributes.h"

#include <algorithm>

#include "norvlumo/format/geometry_types.h"

namespace norvlumo {
namespace {

// Releases before this one give each attribute a head of its own.
constexpr Release kPackedAttributes = kR23;

// The head of the section's tables.
void SkipTableHead(CheckedCursor& section) { section.Skip(12); }

// From V5R22 on, lengths are little-endian in every stream.
template <typename Read>
auto ReadStored(CheckedCursor& section, Release release, Read read) {
  const ByteOrder order = section.Order();
  if (release >= kR22) section.SetOrder(ByteOrder::kLittle);
  auto value = read(section);
  section.SetOrder(order);
  return value;
}

std::string ReadDomainName(CheckedCursor& section) {
  return std::string(section.TakeText(section.Read<std::uint32_t>()));
}

CellAttributeTable::Domain ReadDomain(CheckedCursor& section, Release release) {
  section.Skip(8);
  const auto size = section.Read<std::uint32_t>();
  CellAttributeTable::Domain domain = ReadStored(section, release, [](CheckedCursor& stored) {
    std::string first = ReadDomainName(stored);
    return CellAttributeTable::Domain{std::move(first), ReadDomainName(stored)};
  });
  // A size without room for a plain number tells that a short one follows.
  const bool isShort = size < domain.firstName.size() + domain.secondName.size() + 12;
  if (isShort && release >= kR20 && release != kR21) {
    section.ReadCompactInt();
  } else {
    section.Skip(4);
  }
  return domain;
}

std::uint32_t ReadPackedNumber(CheckedCursor& sizes) {
  const auto first = sizes.Read<std::uint8_t>();
  if ((first & 1) != 0) return first >> 1;
  const auto low = sizes.Read<std::uint8_t>();
  if ((first & 6) != 4) return low;
  return low | sizes.Read<std::uint8_t>() << 8;
}

// A domain number, then data up to the size.
void ReadAttributeBody(CheckedCursor& section, std::uint32_t size, GeometryAttributes::Attribute& attribute) {
  CheckedCursor body = section.Part(size);
  attribute.domain = body.ReadMaskedCompactInt();
  attribute.data = body.Rest();
}

std::vector<GeometryAttributes::Attribute> ReadAttributes(CheckedCursor& section, Release release) {
  const auto count =
      ReadStored(section, release, [](CheckedCursor& stored) { return stored.Read<std::int32_t>(); });
  std::vector<GeometryAttributes::Attribute> attributes;
  if (release < kPackedAttributes) {
    for (std::int32_t i = 0; i < count; ++i) {
      GeometryAttributes::Attribute& attribute = attributes.emplace_back();
      attribute.number = section.Read<std::uint32_t>();
      attribute.type = section.Read<std::int16_t>();
      section.Skip(2);
      ReadAttributeBody(section, section.Read<std::uint32_t>(), attribute);
    }
    return attributes;
  }
  if (count < 1) return attributes;
  const auto length =
      ReadStored(section, release, [](CheckedCursor& stored) { return stored.Read<std::uint32_t>(); });
  CheckedCursor bodies = section.Part(length);
  section.Skip(4);
  for (std::int32_t i = 0; i < count; ++i) {
    const std::uint32_t size = ReadPackedNumber(section);
    ReadPackedNumber(section);
    ReadPackedNumber(section);
    GeometryAttributes::Attribute& attribute = attributes.emplace_back();
    attribute.number = static_cast<std::uint32_t>(i) + 1;
    attribute.type = record_type::kAttribute;
    ReadAttributeBody(bodies, size, attribute);
  }
  return attributes;
}

const CellAttributeTable::Domain* FindDomain(const GeometryAttributes& attributes, std::uint32_t number) {
  return number - 1 < attributes.domains.size() ? &attributes.domains[number - 1] : nullptr;
}

std::vector<std::uint32_t> ReadNumbers(CheckedCursor& data) {
  std::vector<std::uint32_t> numbers;
  for (auto count = data.ReadMaskedCompactInt(); count > 0; --count) {
    numbers.push_back(data.ReadMaskedCompactInt());
  }
  return numbers;
}

CellAttributeRecord::Class CloudAttributeClass(const CellAttributeTable::Domain& domain) {
  if (domain.firstName == "CATCldDisplayModesDomain" && domain.secondName == "CATCldDisplayModesAttr") {
    return CellAttributeRecord::kDisplayModes;
  }
  const bool isOfCells =
      domain.firstName == "CATCldCellAttributesId" && domain.secondName == "CATCldCellAttributes";
  return isOfCells ? CellAttributeRecord::kCellAttributes : CellAttributeRecord::kOfOtherDomain;
}

}  // namespace

GeometryAttributes ReadGeometryAttributes(CheckedCursor section, Release release) {
  GeometryAttributes read;
  SkipTableHead(section);
  for (auto count = section.ReadMaskedCompactInt(); count > 0; --count) {
    read.domains.push_back(ReadDomain(section, release));
  }
  SkipTableHead(section);
  section.ReadMaskedCompactInt();
  read.attributes = ReadAttributes(section, release);
  return read;
}

std::vector<EntityRecord> AxisSystemRecords(const GeometryAttributes& attributes, Release release) {
  const std::size_t unused = release < kPackedAttributes ? 4 : 0;  // a word before the data
  const auto isAxisSystem = [&](const GeometryAttributes::Attribute& attribute) {
    const auto* domain = FindDomain(attributes, attribute.domain);
    return domain != nullptr && domain->secondName == "CATCGMCoordSystemBodyAttr";
  };
  std::vector<EntityRecord> records;
  records.reserve(static_cast<std::size_t>(std::ranges::count_if(attributes.attributes, isAxisSystem)));
  for (const GeometryAttributes::Attribute& attribute : attributes.attributes) {
    if (!isAxisSystem(attribute)) continue;
    if (attribute.data.size() < unused) throw CKvException("Axis system without data");
    EntityRecord& record = records.emplace_back();
    record.type = attribute.type;
    record.tag = attribute.number;
    record.raw = attribute.data.subspan(unused);
  }
  return records;
}

CellAttributeTable CloudCellAttributes(const GeometryAttributes& attributes, Release release,
                                       ByteOrder order) {
  const std::int64_t unused = release < kPackedAttributes ? 4 : 0;  // a word on either side of the numbers
  const auto classOf = [&](const GeometryAttributes::Attribute& attribute) {
    const auto* domain = FindDomain(attributes, attribute.domain);
    return domain == nullptr ? CellAttributeRecord::kOfOtherDomain : CloudAttributeClass(*domain);
  };
  CellAttributeTable table;
  table.domains = attributes.domains;
  table.attributes.reserve(static_cast<std::size_t>(std::ranges::count_if(attributes.attributes, classOf)));
  for (const GeometryAttributes::Attribute& attribute : attributes.attributes) {
    const std::int32_t attributeClass = classOf(attribute);
    if (attributeClass == CellAttributeRecord::kOfOtherDomain) continue;
    try {
      CheckedCursor data(attribute.data, order);
      CellAttributeRecord cells;
      data.Skip(unused);
      cells.tags = ReadNumbers(data);
      cells.members = ReadNumbers(data);
      data.Skip(unused);
      cells.domain = static_cast<std::int32_t>(attribute.domain) - 1;
      cells.attributeClass = attributeClass;
      cells.record.type = attribute.type;
      cells.record.tag = attribute.number;
      cells.record.raw = attribute.data;
      cells.record.headerLength = static_cast<std::uint32_t>(data.Position());
      table.attributes.push_back(std::move(cells));
    } catch (const CKvException&) {
      continue;
    }
  }
  return table;
}

}  // namespace norvlumo
