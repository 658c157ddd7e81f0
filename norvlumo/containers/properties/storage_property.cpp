/*
 * Composes the storage property of a document, application or container: its kind, then type and
 * name as two text objects, then the identifiers. The release chooses between two forms, which
 * differ in how the kind and the identifiers are written.
 */
#include "norvlumo/containers/properties/storage_property.h"

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

constexpr std::uint32_t kIdentifierSize = 16;
constexpr Release kFirstOfSecondForm = kR14;

// Containers have the identifier of a container, documents that of a document after an empty one.
void WriteIdentifiers(PropertyWriter& writer, const StorageProperty& property) {
  const std::vector<std::uint8_t> identifier = HexToBytes(property.identifier);
  if (property.release >= kFirstOfSecondForm) {
    // A container writes its own identifier, an application 16 zeros, and a document 16 zeros
    // followed by its own.
    if (property.kind != Stored::kContainer) writer.Bytes(std::vector<std::uint8_t>(kIdentifierSize));
    if (property.kind != Stored::kApplication) writer.Bytes(identifier);
    return;
  }
  // The root object has number 1 and the texts 2, so identifiers begin at 3. In a document the
  // null pointer takes 3 and the identifier 4, in a container the identifier takes 3.
  std::uint8_t number = 3;
  if (property.kind != Stored::kContainer) writer.Class("__NULL_POINTER").Begin(0xE0, number++);
  if (property.kind != Stored::kApplication) {
    writer.Class("CATOctetArray").Begin(0xE0, number).Number(kIdentifierSize).SingleBytes(identifier).End();
  }
}

}  // namespace

std::vector<std::uint8_t> Compose(const StorageProperty& property) {
  const auto kind = static_cast<std::uint8_t>(property.kind);
  PropertyWriter writer(property.release);
  writer.Class("CATStorageProperty").Begin(0x80, 1);
  if (property.release >= kFirstOfSecondForm) {
    // The second form stores the kind as a text of one byte: a document gives 34 01 02.
    writer.Number(12).Text(std::string_view(reinterpret_cast<const char*>(&kind), 1));
  } else {
    writer.Number(1).Number(kind);
  }
  // Named once for both texts, since only the first object of a class is preceded by its name.
  writer.Class("CATUnicodeString");
  for (const std::string_view text : {property.type, property.name}) {
    writer.Begin(0xA0, 2);
    (property.kind == Stored::kContainer ? writer.ContainerName(text) : writer.Text(text)).End();
  }
  WriteIdentifiers(writer, property);
  return writer.End().Finish();
}

}  // namespace norvlumo
