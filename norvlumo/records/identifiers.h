// Time stamps and identifiers of documents and spec objects.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

struct SpecObjectRecord;

namespace norvlumo {

// Seconds since 1970, the low 32 bits.
std::uint32_t CurrentTimeStamp();

// Running numbers by key: 1 the first time a key is asked, then 2, 3 ...
class SequenceNumbers {
public:
  int Next(int key) { return ++numbers_[key]; }

private:
  std::map<int, int> numbers_;
};

// What an object's identity is made of. Each writer has a fixed pair of code and prefix for each kind of
// object.
struct ObjectIdentity {
  int streamKind;
  std::uint32_t timeStamp;
  std::uint32_t code;
  std::string_view prefix;  // 16 hex digits
};

// Hands out object identifiers: in full for the first object of an hour, afterwards as a short code that
// extends the identifier of that hour. Only eight hours of a stream kind can be extended.
class ObjectIdentifiers {
public:
  // Fills objectId, idFlag and identifier.
  void Assign(SpecObjectRecord& object, const ObjectIdentity& identity, SequenceNumbers& sequence);

private:
  std::map<int, std::map<int, std::uint32_t>> hours_;  // by stream kind, then sequence number
};

}  // namespace norvlumo

// A random identifier: 32 lower-case hexadecimal digits, the time among them.
std::string MakeRandomId();
