// What a host has said of the components of a product, kept until the product is closed.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/api/values/properties.h"
#include "norvlumo/product/existing_file.h"
#include "norvlumo/records/product_record.h"

namespace norvlumo {

// The objects of a component in the product structure, in the order in which they get their numbers:
//
//   part or neutral file  instance, bag, shape if there is one; a further instance for each level
//   product               instance, sub-components, bag; a further instance with its sub-components for each
//                         level
//
// The instance stands in the parent's reference, each further one in the parent's next instance. The last is
// the one that the root of the product sees.
struct ComponentLayout {
  int level = 0;  // 0 for a child of the root
  bool hasShape = true;
  int subComponents = 0;
  std::vector<int> numbers = {};  // known when the product is closed: see CProductSPEC::NumberObjects

  int Instance(int depth) const { return numbers[PlaceOf(depth)]; }
  int Last() const { return Instance(level); }
  int Bag() const { return numbers[SizeOfInstance()]; }
  int Shape() const { return numbers[SizeOfInstance() + 1]; }
  // That in front of the first is the instance itself.
  int SubComponent(int place, int depth) const {
    return numbers[PlaceOf(depth) + static_cast<std::size_t>(place + 1)];
  }
  std::vector<int> SubComponents(std::vector<int> places, int depth) const {
    for (int& place : places) place = SubComponent(place, depth);
    return places;
  }
  std::size_t Size() const { return PlaceOf(level + 1); }

private:
  std::size_t SizeOfInstance() const { return 1 + static_cast<std::size_t>(subComponents); }
  std::size_t PlaceOf(int depth) const {
    return depth == 0 ? 0 : 1 + std::size_t{hasShape} + static_cast<std::size_t>(depth) * SizeOfInstance();
  }
};

// A host's changes to one instance of an existing product.
struct SubComponent {
  InstanceLook look = {};
  std::optional<KvWTransform> position = {};
};

struct InstanceAttribute {
  static constexpr int kOfReference = -1;  // a depth

  std::string name;
  std::variant<int, double, std::string, std::vector<int>, std::vector<double>, std::vector<std::string>>
      value;
};

struct Component {
  const ExistingFile* file = nullptr;  // null for the product itself
  int parent = 0;
  std::vector<int> children = {};
  ComponentLayout layout = {};
  std::optional<KvWTransform> position = {};
  InstanceLook look = {};                            // what the host changes
  std::optional<std::string> instanceName = {};      // none is without one when they are written
  int instanceNumber = 0;                            // among the instances of products of one name
  std::optional<KvWFileProperties> properties = {};  // these two are those of a neutral file's reference
  int reference = 0;  // of a neutral file, the place of its product in CProductSPEC::references_
  std::map<int, std::vector<InstanceAttribute>> attributes = {};  // of its instance at that depth
  std::unique_ptr<KvWMaterialGeneric> material = {};

  std::map<int, SubComponent> changes = {};  // by the place among the file's instances
  std::vector<InstanceOrigin> origins = {};  // of all instances, once one of them is placed

  bool HasPlacedSubComponents() const { return !origins.empty(); }
  const SubComponent& ChangeAt(int place) const {
    static const SubComponent kUnchanged;
    const auto found = changes.find(place);
    return found == changes.end() ? kUnchanged : found->second;
  }
};

}  // namespace norvlumo
