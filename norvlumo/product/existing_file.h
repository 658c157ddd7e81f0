// What a product needs to know of the file of a component. Each file is read when it is first needed, so that
// nothing depends on it at close, and again when it has changed since.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/platform/file_status.h"
#include "norvlumo/product/look.h"
#include "norvlumo/records/kept_objects.h"

namespace norvlumo {

enum class ComponentKind { kPart = -1, kProduct = 0, kCgr = 1, kIges = 2, kModel = 3, kStep = 4 };

// By the extension, in any letter case.
std::optional<ComponentKind> FindComponentKind(std::string_view path);

// The bag of representations of a product or instance, and its first shape, by their ids; 0 for none.
struct BagIds {
  std::uint32_t bag = 0;
  std::uint32_t shape = 0;
};

// An instance at any level of an existing product.
struct ExistingInstance {
  static constexpr int kTop = -1;

  std::string name;          // of its product
  std::string instanceName;  // its own
  int level = 1;
  int parent = kTop;  // places among the file's instances
  std::vector<int> children;
  std::uint32_t id = 0;
  int instanceNumber = 0;
  bool isRepresented = false;  // it has geometry that constraints attach to

  // What the file itself says. The rest is said by the instance of that id in the linked document.
  InstanceLook look;
  BagIds bag;
  std::optional<KvWTransform> position;
  std::string linkedPath;
  std::uint32_t linkedId = 0;
};

struct ExistingFile {
  std::string path;        // in full
  std::string place = {};  // see platform::PlaceIdentity
  ComponentKind kind;
  platform::FileStatus status = {};  // when it was read
  Release release{};
  std::string identifier = std::string(32, 'F');  // as that of a neutral file
  std::string partNumber = {};
  std::uint32_t root = 0;
  BagIds bag = {};
  bool isRepresented = false;
  InstanceLook look = {};
  std::vector<ExistingInstance> instances = {};  // each before its children
  std::vector<int> topInstances = {};
  std::unordered_map<std::uint32_t, int> instancesById = {};
  std::unordered_map<std::uint32_t, std::uint32_t> dates = {};  // of the structure's objects

  std::uint32_t DateOf(std::uint32_t object) const {
    const auto found = dates.find(object);
    return found == dates.end() ? 0 : found->second;
  }
  // No V5 document, but a file that represents a component of the product's own.
  bool IsNeutral() const { return kind > ComponentKind::kProduct; }
  // Whether its instances have one, too. Some sound parts, such as standard ones, have none.
  bool HasShape() const { return IsNeutral() || (kind == ComponentKind::kPart && bag.shape != 0); }
  // The part number, or the file's name; that of a neutral file ends in its kind.
  std::string ProductName() const;
};

// Where an instance has its bag and its place, and how it looks, as all the documents that speak of it say.
// The outermost decides.
struct InstanceOrigin {
  const ExistingFile* file = nullptr;  // null when no document that is there gives it a bag
  BagIds bag = {};
  std::optional<KvWTransform> position = {};
  InstanceLook look = {};
};

class ExistingFiles {
public:
  // As it is now. Null for a part or product whose identifier or structure cannot be read. What was read
  // stays as long as this object.
  const ExistingFile* Find(std::string_view path, ComponentKind kind);
  // As it is now, or was when it could last be read. A product keeps the instances that its host has seen.
  const ExistingFile& Renew(const ExistingFile& known);
  InstanceOrigin FindOrigin(const ExistingFile& file, int instance);

private:
  // Any number of instances may link one product: it is tried once.
  const ExistingFile* FindLinked(const std::string& path);

  // By path; the newest stands last.
  std::map<std::string, std::vector<std::unique_ptr<ExistingFile>>> files_;
  // Null for what needs no change.
  std::map<const ExistingFile*, std::unique_ptr<ExistingFile>> renewed_;
  std::set<std::string> unreadable_;
};

// What a document that is written in the place of that file keeps of it: of a product all objects of its
// structure, of a part the product, its bag and its shape. Nothing for what cannot be read.
KeptObjects ReadKeptObjects(std::string_view path);

// The V5 release that saved a document; above every known one when it is none of them; 0 for what is no V5
// document.
Release ReadExistingRelease(std::string_view path);

}  // namespace norvlumo
