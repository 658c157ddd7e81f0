// Who made a document, and when: the one source of the identifiers, dates and numbers of changes in it.
//
// An object or a container is known by four words: the machine and the process that made it, the time, and a
// running number. No two of a document have the same number, whatever their time.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/kept_objects.h"

namespace norvlumo {

struct Identifier {
  std::uint32_t machine = 0;
  std::uint32_t process = 0;  // a multiple of 4
  std::uint32_t time = 0;     // seconds since 1970
  std::uint32_t number = 0;

  std::string Hex() const;  // 32 digits, as streams hold it
  // The name of a file's outermost storage: a dot, then each word in lower-case hexadecimal, its lowest byte
  // first and without leading zeros.
  std::string StorageName() const;
};

// The identifier of a container in the forms in which streams and the directory hold it.
struct ContainerIdentifier {
  std::string hex;   // 32 digits
  std::string text;  // the four words in lower-case hexadecimal: "f04075b5_52c_4163d934_28c"

  ContainerIdentifier() = default;
  explicit ContainerIdentifier(std::string_view hexDigits);

  // The names of the list of the container's streams, and of that with its data.
  const std::string& StreamName() const { return text; }
  std::string DataStreamName() const { return "Cont_" + text; }
};

// Where documents take the time and their random numbers from. Tests put fixed ones in their place.
struct IdentitySource {
  std::uint32_t (*time)();  // seconds since 1970
  std::uint32_t (*random)();
};
extern IdentitySource identitySource;

class DocumentIdentity {
public:
  DocumentIdentity();

  // That of the next object or container.
  Identifier Take() { return {machine_, process_, madeAt_, ++number_}; }
  // The number of the next change: objects that were changed later have higher ones.
  std::uint32_t TakeChange() { return ++change_; }
  // When the document's objects were made.
  std::uint32_t MadeAt() const { return madeAt_; }

  // The time of the save, from which all its dates are made. It is taken once, when the document is closed.
  void BeginSave();
  std::uint32_t SavedAt() const { return savedAt_; }
  // Names the outermost storage of the file.
  Identifier OfSave() const { return {machine_, process_, savedAt_, kNumberOfSave}; }

  // That of a container, made when it is first asked for.
  const ContainerIdentifier& Of(const ContainerClass& container) const;
  // A link to one of its objects, hex.
  std::string LinkTo(const ContainerClass& container, int object) const;
  // A document that is written anew keeps that of its outermost container.
  void Keep(const ContainerClass& container, std::string_view hexDigits);
  // And what it knows of the objects there.
  KeptObjects kept;
  // When such an object was made; 0 for one that is made with the document.
  std::uint32_t KeptDate(int object) const;

private:
  std::uint32_t machine_, process_, madeAt_, savedAt_;
  static constexpr std::uint32_t kNumberOfSave = 1;
  mutable std::uint32_t number_ = kNumberOfSave;
  std::uint32_t change_;
  mutable std::map<const ContainerClass*, ContainerIdentifier> containers_;
  const ContainerClass* keptContainer_ = nullptr;
  std::string keptIdentifier_;
};

}  // namespace norvlumo
