#include "norvlumo/session/document_dictionaries.h"

using norvlumo::SpecDictionary;
using norvlumo::SpecStream;

SpecDictionary* DocumentDictionaries::OfKind(int kind) {
  switch (kind) {
    case 1:
      return &specStreams.main.dictionary;
    case 2:
      return &specStreams.selectionSets.dictionary;
    default:
      return nullptr;
  }
}

std::string DocumentDictionaries::NameAt(const SpecStream& stream, std::size_t position) {
  const auto& names = stream.dictionary.names.InOrder();
  return position < names.size() ? names[position] : std::string();
}

std::string DocumentDictionaries::GetSpecNameByIndex(int index) const {
  return std::string(specStreams.main.dictionary.names.TextOf(index));
}

bool DocumentDictionaries::AddSpecNameOfKind(int kind, std::string_view text) {
  SpecDictionary* dictionary = OfKind(kind);
  return dictionary != nullptr && AddNew(dictionary->names, text);
}

int DocumentDictionaries::FindSpecNameOfKind(int kind, std::string_view text) const {
  const SpecDictionary* dictionary = OfKind(kind);
  return dictionary == nullptr ? -1 : dictionary->names.Find(text);
}

std::string DocumentDictionaries::GetSpecNameOfKind(int kind, std::size_t position) const {
  const SpecDictionary* dictionary = OfKind(kind);
  if (dictionary == nullptr || position >= dictionary->names.InOrder().size()) return {};
  return dictionary->names.InOrder()[position];
}

int DocumentDictionaries::GetSpecNameCountOfKind(int kind) const {
  const SpecDictionary* dictionary = OfKind(kind);
  return dictionary == nullptr ? -1 : static_cast<int>(dictionary->names.Count());
}

bool DocumentDictionaries::AddSpecTypeOfKind(int kind, std::string_view text) {
  SpecDictionary* dictionary = OfKind(kind);
  return dictionary != nullptr && Add(dictionary->types, text);
}

int DocumentDictionaries::FindSpecTypeOfKind(int kind, std::string_view text) const {
  const SpecDictionary* dictionary = OfKind(kind);
  return dictionary == nullptr ? -1 : dictionary->types.Find(text);
}

bool DocumentDictionaries::AddSpecAttrKeyOfKind(int kind, std::string_view text) {
  SpecDictionary* dictionary = OfKind(kind);
  return dictionary != nullptr && Add(dictionary->attributeKeys, text);
}

int DocumentDictionaries::FindSpecAttrKeyOfKind(int kind, std::string_view text) const {
  const SpecDictionary* dictionary = OfKind(kind);
  return dictionary == nullptr ? -1 : dictionary->attributeKeys.Find(text);
}
