// The diagnostic listings of a drafting standard.
#include <cstdio>
#include <utility>

#include "norvlumo/reader/core/standard/std_block.h"

using norvlumo::platform::FileHandle;

namespace {

// An absent text prints as an empty one, because %s needs a pointer to characters; the listing
// shows both alike.
const char* Printable(const StdString& text) { return text ? text->c_str() : ""; }

// The items of a value, and the end of their line.
void ListItems(std::FILE* file, const StdValueRecord& value) {
  // Measured integers are left out of the line: such a value has no other items, so it gives a
  // bare line end.
  if (value.tag != StdValueRecord::kMeasuredIntegers) {
    for (const std::uint32_t integer : value.integers) std::fprintf(file, "\t%d", static_cast<int>(integer));
  }
  for (const double real : value.reals) std::fprintf(file, "\t%lf", real);
  for (const StdString& text : value.strings) std::fprintf(file, "\t%s", Printable(text));
  // These pointers are followed unchecked because ReadStdValue adds an item only when it was
  // found.
  for (const StdString* item : value.enumItems) std::fprintf(file, "\t%s", Printable(*item));
  std::fputc('\n', file);
}

// Each key on a line, with its object below.
template <typename Map, typename ListObject>
bool ListMap(FileHandle file, const Map& objects, ListObject listObject) {
  if (!file) return false;
  for (const auto& [key, object] : objects) {
    std::fprintf(file.get(), "%s\n", key.c_str());
    listObject(file.get(), object);
  }
  // fprintf buffers its output, so a failed write may first show on closing; that is why the
  // result of closing is the result of the listing.
  return norvlumo::platform::CloseFile(std::move(file));
}

}  // namespace

bool CKvStdBlock::ListEnums(FileHandle file) const {
  return ListMap(std::move(file), GetStandards().enums, [](std::FILE* out, const CKvStdENM& enumeration) {
    for (const StdString& item : enumeration.items) std::fprintf(out, "\t%s\n", Printable(item));
  });
}

bool CKvStdBlock::ListTypes(FileHandle file) const {
  return ListMap(std::move(file), GetStandards().types, [](std::FILE* out, const CKvStdTYP& type) {
    // ListItems puts a tab before each item, so two tabs part the name from its first item: a
    // field "A" with the integer 5 gives "\tA\t\t5".
    for (const auto& [field, standard] : type.fields) {
      std::fprintf(out, "\t%s\t", field.c_str());
      ListItems(out, standard);
    }
  });
}

bool CKvStdBlock::ListValues(FileHandle file) const {
  return ListMap(std::move(file), GetStandards().values, [](std::FILE* out, const CKvStdVAL& option) {
    std::fprintf(out, "\t%s", Printable(option.typeName));
    ListItems(out, option.value);
  });
}
