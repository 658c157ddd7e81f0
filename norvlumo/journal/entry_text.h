// The text of a journal entry: elements that follow one another with nothing between them.
//
//   document.WriteJournalEntity("CKvWPoint3D", id, NameElement(name), EntryText().Element("Coord", point));
//
// writes <Coord>1.0000000000000000,2.0000000000000000,3.0000000000000000</Coord>. Texts stand in it as they
// are: nothing is escaped. Numbers have a point, whatever the host's locale.
#pragma once

#include <cstddef>
#include <cstdio>
#include <functional>
#include <string>
#include <string_view>

#include "norvlumo/api/values/cgr.h"
#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

// The first items of an array. None when the array is missing: a refused call is journalled as it came.
template <typename T, typename Member = std::identity>
class ItemList {
public:
  ItemList(std::ptrdiff_t count, const T* items, Member member = {})
      : items_(items), count_(items == nullptr || count < 0 ? 0 : count), member_(member) {}

  const T* begin() const { return items_; }
  const T* end() const { return items_ + count_; }
  // What is written of an item.
  decltype(auto) Value(const T& item) const { return std::invoke(member_, item); }

private:
  const T* items_;
  std::ptrdiff_t count_;
  Member member_;
};

template <typename T, typename Member = std::identity>
ItemList<T, Member> List(std::ptrdiff_t count, const T* items, Member member = {}) {
  return {count, items, member};
}
template <typename T, std::size_t kCount>
ItemList<T> List(const T (&items)[kCount]) {
  return {kCount, items};
}
// Coordinates of points, corners of triangles: three values each.
template <typename T>
ItemList<T> Triples(std::ptrdiff_t count, const T* items) {
  return {3 * count, items};
}

// Doubles that are written like floats, with six decimals in place of sixteen.
template <typename T>
struct SixDecimals {
  T value;
};
template <typename T>
SixDecimals(T) -> SixDecimals<T>;

// What a missing object counts as.
template <typename T>
const T& OrEmpty(const T* value) {
  static const T empty;
  return value == nullptr ? empty : *value;
}

inline const char* YesOrNo(bool value) { return value ? "Yes" : "No"; }
inline const char* VisibilityWord(bool shown) { return shown ? "KvW_SHOW" : "KvW_HIDE"; }

class EntryText {
public:
  // Text in memory.
  EntryText() = default;
  // Text that goes to a file as it grows, however long it becomes. Flush writes what is left.
  explicit EntryText(std::FILE* file) : file_(file) {}

  // <tag>value,value</tag>
  template <typename... Values>
  EntryText& Element(std::string_view tag, const Values&... values) {
    return Open(tag).Joined(values...).Close(tag);
  }
  // The same and a line feed.
  template <typename... Values>
  EntryText& Line(std::string_view tag, const Values&... values) {
    return Element(tag, values...).Text("\n");
  }
  EntryText& Open(std::string_view tag) { return Text("<").Text(tag).Text(">"); }
  EntryText& Close(std::string_view tag) { return Text("</").Text(tag).Text(">"); }
  EntryText& Text(std::string_view text) {
    text_ += text;
    return *this;
  }
  // The values with "," between them.
  template <typename... Values>
  EntryText& Joined(const Values&... values) {
    std::string_view separator;
    ((Text(separator), Add(values), separator = ","), ...);
    return *this;
  }

  operator std::string_view() const { return text_; }
  void Flush();

private:
  void Add(int value);
  void Add(double value) { AddReal(value, decimals_); }
  void Add(float value) { AddReal(value, 6); }
  void Add(bool value) { text_ += value ? '1' : '0'; }
  void Add(std::string_view text) { text_ += text; }
  void Add(const char* text) {
    if (text != nullptr) text_ += text;
  }
  void Add(const KvWVector& vector) { Joined(vector.x, vector.y, vector.z); }
  void Add(const KvWLimit& limit) { Joined(limit.first, limit.second); }
  void Add(const KvWPlane& plane) { Joined(plane.origin, plane.uVector, plane.vVector); }
  void Add(const KvWColor& color) { Joined(color.r, color.g, color.b); }
  void Add(const CgrMatrix& matrix) { Add(List(matrix.elements)); }

  template <typename T, typename Member>
  void Add(const ItemList<T, Member>& list) {
    for (const T& item : list) {
      if (&item != list.begin()) text_ += ',';
      Add(list.Value(item));
      if (file_ != nullptr && text_.size() > kBufferSize) Flush();
    }
  }
  template <typename T>
  void Add(const SixDecimals<T>& rounded) {
    decimals_ = 6;
    Add(rounded.value);
    decimals_ = 16;
  }

  void AddReal(double value, int decimals);

  static constexpr std::size_t kBufferSize = 1 << 16;

  std::string text_;
  std::FILE* file_ = nullptr;
  int decimals_ = 16;
};

// The first text of an entry with a name; a null name is "Default", an empty one stays empty.
std::string NameElement(const char* name);

}  // namespace norvlumo
