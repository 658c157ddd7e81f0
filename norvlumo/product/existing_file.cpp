/*
 * Reads the product structure of component files and works out from which linked document an
 * instance takes its bag, position and look. ExistingFiles holds a list of versions for a path and
 * adds one when the file's status differs from the last; for parts and products a fresh
 * StructureReader then parses the product container and fills the ExistingFile. Versions stay in
 * the list, so pointers handed out remain valid. Instances refer to each other by their places in
 * one vector, parents before children, and both the merge in Renew and the walk in FindOrigin
 * build on these places.
 */
#include "norvlumo/product/existing_file.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "norvlumo/format/backwards.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/product/assembly/instance_attributes.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

using Object = CKvSpecObject;

// Of prototypes within a document, and of documents that link each other. Either may be a cycle.
constexpr int kLongestChain = 100;

// Later than every release that has a name.
constexpr Release kAnyLaterRelease{std::numeric_limits<int>::max()};

// One extension with its kind; the suffix goes to the end of a neutral file's product name, and V5
// documents leave it empty.
struct KindOfFile {
  std::string_view extension;
  ComponentKind kind;
  std::string_view suffix = {};
};
// Several extensions may share a kind. ProductName takes the first row of a kind without testing
// that there is one, so a new kind needs a row here, and rows of one kind need the same suffix.
constexpr KindOfFile kKindsOfFile[] = {
    {".CATPart", ComponentKind::kPart},      {".CATProduct", ComponentKind::kProduct},
    {".cgr", ComponentKind::kCgr, "_cgr"},   {".igs", ComponentKind::kIges, "_igs"},
    {".iges", ComponentKind::kIges, "_igs"}, {".model", ComponentKind::kModel, "_mdl"},
    {".stp", ComponentKind::kStep, "_stp"},  {".step", ComponentKind::kStep, "_stp"}};

const Object* FirstIn(const Object* object, const char* list) {
  const auto members = Object::GetReferencedObjects(object, list);
  return members.empty() ? nullptr : members.front();
}

BagIds IdsOfBag(const Object* bag) {
  const Object* shape = FirstIn(bag, "_Reps");
  return {bag == nullptr ? 0 : Object::GetId(bag), shape == nullptr ? 0 : Object::GetId(shape)};
}

// Nothing unless there are exactly 12 numbers. They come in groups of three and the matrix has
// groups of four, so number 3 goes to element 4 and number 11 to element 14; elements 3, 7, 11 and
// 15 keep their values from the identity.
std::optional<KvWTransform> PositionInBag(const Object* bag) {
  const CKvSpecVal* reals = CKvSpecAttribute::GetValue(Object::FindAttribute(bag, "_Position"));
  if (CKvSpecVal::GetValueCount(reals) != 12) return std::nullopt;
  KvWTransform matrix = kIdentity;
  for (int i = 0; i < 12; ++i) matrix.elements[i / 3 * 4 + i % 3] = CKvSpecVal::GetDouble(reals, i);
  return matrix;
}

// Visibility is read before the rest, so an instance without a stored look still tells whether it
// is shown.
InstanceLook LookOf(const Object* instance) {
  InstanceLook look;
  if (const auto visibility = assembly::VisibilityRecord::Of(instance)) look.isShown = visibility->shown;
  const auto stored = assembly::Look::Of(instance);
  if (!stored) return look;
  GraphicStyle& style = look.style;
  if (stored->color) style.color = {stored->color->red, stored->color->green, stored->color->blue};
  if (stored->isTransparencySet == true) style.opacity = kOpaque - *stored->transparency;
  // A missing line type counts as 0, which lies outside the range, so the style then keeps no line
  // type from here.
  if (IsInRange(stored->lineType.value_or(0), 1, 127)) style.lineType = stored->lineType;
  if (IsLineThickness(stored->lineThickness.value_or(0))) style.lineThickness = stored->lineThickness;
  look.deniedFields = stored->fields;
  if (stored->mode == assembly::Look::kNoMode) look.deniedFields |= kWithColor;
  if (!stored->isTransparencySet) look.deniedFields &= ~kWithOpacity;
  return look;
}

// The product structure of a document, and nothing else of it.
class StructureReader {
public:
  // On false the file may be partly filled, and Find drops it. A root without a bag is refused. A
  // part is done once its root is read; its list of instances stays empty.
  bool Read(ExistingFile& file) {
    const Object* root = Open(file) ? CKvSpecBlock::GetProductRoot(block_.get()) : nullptr;
    if (root == nullptr) return false;
    file.root = Object::GetId(root);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block_.get()); ++i) {
      const Object* object = CKvSpecBlock::GetObject(block_.get(), i);
      // Should an id occur twice, emplace keeps the date of the first object.
      if (object != nullptr) file.dates.emplace(Object::GetId(object), object->GetChangeDate());
    }
    file.partNumber = Object::FindString(root, "_PartNumber").value_or("");
    file.bag = IdsOfBag(FirstIn(root, "_BagRepsList"));
    file.isRepresented = FirstIn(root, "_RepresentedBy") != nullptr;
    file.look = LookOf(root);
    if (file.bag.bag == 0) return false;
    return file.kind == ComponentKind::kPart || ReadInstances(root, file);
  }

  // Collects what a rewritten document can take over. The result is empty when the file cannot be
  // opened or its root has another number than kRootProduct, since the numbers of the rest are
  // compared with fixed ones too.
  KeptObjects ReadKept(std::string_view path, ComponentKind kind) {
    ExistingFile file{.path = std::string(path), .kind = kind};
    const Object* root = Open(file) ? CKvSpecBlock::GetProductRoot(block_.get()) : nullptr;
    KeptObjects kept;
    if (root == nullptr || Object::GetId(root) != kRootProduct) return kept;
    // A negative id must become 0 before the conversion: -1 would turn into 4294967295, exceed
    // kHighestNumber and keep the places of a product from being read.
    auto highest = static_cast<std::uint32_t>(std::max(block_->GetHighestId(), 0));
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block_.get()); ++i) {
      const Object* object = CKvSpecBlock::GetObject(block_.get(), i);
      highest = std::max(highest, Object::GetId(object));
      kept.Add(Object::GetId(object), {.date = object->GetChangeDate(),
                                       .name = StoredName(object),
                                       .instanceNumber = object->GetInstanceNumber()});
    }
    kept.Keep(kRootProduct);
    const BagIds bag = IdsOfBag(FirstIn(root, "_BagRepsList"));
    // The bag, and below the shape of a part, are kept only where they already have the fixed
    // number; under another one they are left out.
    if (bag.bag == kRootBag) kept.Keep(kRootBag);
    if (kind == ComponentKind::kPart) {
      if (bag.shape == kPartShape) kept.Keep(kPartShape);
    } else if (highest <= KeptObjects::kHighestNumber) {
      // Only for a product whose ids all fit below the limit. One id beyond it, and just the root
      // and perhaps its bag are kept.
      kept.SetHighest(highest);
      for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block_.get()); ++i)
        AddPlacesIn(CKvSpecBlock::GetObject(block_.get(), i), kept);
    }
    return kept;
  }

private:
  // Notes where the owner refers to other objects. A place is the owner's id, the attribute and a
  // name; the name tells members of a list apart and is empty for attributes with a single object.
  void AddPlacesIn(const Object* owner, KeptObjects& kept) const {
    const auto owning = static_cast<int>(Object::GetId(owner));
    // The first few have the same numbers in all products: whoever tells others is damaged.
    const auto add = [&](std::string_view attribute, std::string name, const Object* object) {
      if (object == nullptr || Object::GetId(object) <= kRootBag) return;
      kept.AddPlace({owning, attribute, std::move(name)}, Object::GetId(object));
    };
    for (const Object* instance : Object::GetReferencedObjects(owner, "_Component")) {
      if (instance == nullptr) continue;
      add("_Component", InstanceNameOf(instance), instance);
      // An instance that stands for another object gets a second place under that object's name,
      // besides the one under its instance name.
      if (const std::string name = StandInName(instance); !name.empty()) add(kStandIns, name, instance);
    }
    for (const char* single :
         {"_BagRepsList", "_Reps", "_RepresentedBy", "_BOMRefLiterals", "MaterialLiteral"}) {
      add(single, "", Object::GetReferencedObject(owner, single, 0));
    }
    for (const char* literals : {"_AttrForLiterals", "Components"}) {
      for (const Object* literal : Object::GetReferencedObjects(owner, literals)) {
        // The literal's own "name" text goes first; the name of the object serves when there is
        // none.
        if (literal != nullptr)
          add(literals, Object::FindString(literal, "name").value_or(StoredName(literal)), literal);
      }
    }
    // A reference record means that the prototype is reached through a link, where the id would
    // tell nothing in this block. Only a reference without one is looked up here.
    if (Object::GetReferenceRecord(owner) == nullptr)
      add(kReferencePlace, "", CKvSpecBlock::FindObject(block_.get(), Object::GetReferenceId(owner)));
  }

  static std::string StoredName(const Object* object) {
    return std::string(TextOrEmpty(Object::GetName(object)));
  }

  // Some programs store none: then readers make one.
  static std::string InstanceNameOf(const Object* instance) {
    const auto stored = Object::FindString(instance, "_InstanceName");
    return stored ? *stored : assembly::MakeInstanceName(*instance);
  }

  // Empty for an object that stands for none.
  static std::string StandInName(const Object* instance) {
    // Without a link the object is in this document and its id alone names it. With one, the name
    // is made from the linked document's bytes in hexadecimal and the id there, so equal ids in
    // two documents stay apart.
    const CKvRawData* link = Object::GetReferenceRecord(instance);
    if (link == nullptr) return NameOfStandIn({}, Object::GetReferenceId(instance));
    const auto document = assembly::ContainerOf(assembly::BytesOf(link));
    return document ? NameOfStandIn(BytesToHex(*document),
                                    static_cast<std::uint32_t>(CKvRawData::GetReferencedId(link)))
                    : "";
  }

  // Fills document_, bytes_ and block_ for one file. Whoever calls it may use block_ only after
  // true.
  bool Open(ExistingFile& file) {
    // A lack of memory is the failure of the host's call, not of the file.
    return ReaderCall::LetThrow([&] {
      V5ContainerStruct& record = document_.GetRecord();
      record.kind = file.kind == ComponentKind::kPart ? ::DocumentKind::kPart : ::DocumentKind::kProduct;
      record.release = file.release;
      record.options.loadFeatures = 1;
      const auto keptOpen = OpenContainerFile(file.path, {}, record);
      if (!keptOpen || !ReadV5Document(record, document_, LoadMode::kPropertiesOnly)) return false;
      // Linked products are looked for as a reader does, also beside this one.
      if (CKvDocProp::GetLinkSearchMode(document_.GetDocProp()) == 0)
        document_.GetDocProp()->SetLinkSearchMode(1);
      for (const ContainerEntry& container : record.containers) {
        if (container.name != "CATProdCont") continue;
        auto bytes = ReadContainerData(container, record);
        // A container that is unreadable or empty is passed over, and a later one of the same name
        // may still serve. The first with content decides the result.
        if (!bytes || bytes->empty()) continue;
        // The bytes move into the member before they are parsed, so that they last as long as the
        // block made from them.
        bytes_ = *std::move(bytes);
        block_ = std::make_unique<CKvSpecBlock>(record, &document_, false);
        return ParseContainer(container.name, bytes_, *block_, document_) ==
               CKvSpecBlock::ParseResult::kParsed;
      }
      return false;
    });
  }

  // False when the lists reach an object twice.
  bool ReadInstances(const Object* root, ExistingFile& file) {
    // A stack in place of recursion, so deep structures cannot exhaust the call stack. Children
    // are pushed backwards and thus popped in their stored order: a root with A and B, where A
    // holds C, gives A place 0, C place 1 and B place 2.
    std::vector<std::pair<const Object*, int>> pending;
    const auto open = [&](const Object* object, int place) {
      const auto children = Object::GetReferencedObjects(object, "_Component");
      for (const Object* child : Backwards(children)) pending.emplace_back(child, place);
    };
    for (open(root, ExistingInstance::kTop); !pending.empty();) {
      const auto [object, parent] = pending.back();
      pending.pop_back();
      if (object == nullptr) continue;
      const int place = static_cast<int>(file.instances.size());
      // The root has no entry in instancesById and is tested by itself. Any other object that
      // comes again fails at emplace, which also ends the walk when the structure is a cycle.
      if (object == root || !file.instancesById.emplace(Object::GetId(object), place).second) return false;
      // The reference holds until the vector grows again, which happens in the next round at the
      // earliest.
      ExistingInstance& instance = file.instances.emplace_back(Describe(object));
      instance.parent = parent;
      if (parent == ExistingInstance::kTop) {
        file.topInstances.push_back(place);
      } else {
        // The parent was popped earlier and so already has its place and level.
        instance.level = file.instances[parent].level + 1;
        file.instances[parent].children.push_back(place);
      }
      open(object, place);
    }
    return true;
  }

  // Goes from the instance along its prototypes within this document. The nearest object that has
  // a bag, a position or a part of the look decides it, and those further on only fill what is
  // still open.
  ExistingInstance Describe(const Object* object) {
    ExistingInstance instance;
    if (const char* name = Object::GetName(object)) instance.name = name;
    instance.instanceName = InstanceNameOf(object);
    instance.id = Object::GetId(object);
    instance.instanceNumber = std::max(object->GetInstanceNumber(), 0);
    instance.isRepresented = FirstIn(object, "_RepresentedBy") != nullptr;
    // The limit ends the walk when prototypes form a cycle; what was gathered until then is kept.
    for (int step = 0; object != nullptr && step < kLongestChain; ++step) {
      const Object* bag = FirstIn(object, "_BagRepsList");
      if (instance.bag.bag == 0) instance.bag = IdsOfBag(bag);
      // Bag and position are settled separately: a near bag without a position leaves it to the
      // bag of a later prototype.
      if (!instance.position) instance.position = PositionInBag(bag);
      Complete(instance.look, LookOf(object));
      object = FollowPrototype(object, instance);
    }
    return instance;
  }

  // Null for one in another document, which the instance then notes.
  const Object* FollowPrototype(const Object* object, ExistingInstance& instance) {
    const std::uint32_t number = Object::GetReferenceId(object);
    const CKvRawData* link = Object::GetReferenceRecord(object);
    if (link == nullptr) link = Object::GetExternalLink(object);
    if (link == nullptr) return CKvSpecBlock::FindObject(block_.get(), number);

    bool found = false, match = false;
    const char* path =
        CKvDocProp::ResolveLinkPath(document_.GetDocProp(), static_cast<std::int32_t>(number), found, match);
    // An unresolved link, or one whose document does not match, leaves linkedPath empty.
    // FindOrigin then stops at this instance, as an empty path has no kind.
    if (path != nullptr && found && match) {
      instance.linkedPath = path;
      instance.linkedId = static_cast<std::uint32_t>(CKvRawData::GetReferencedId(link));
    }
    return nullptr;
  }

  // The block is given the address of the document and is parsed from the bytes. Members are
  // destroyed in reverse order, so the block goes first; keep it last.
  DocumentContents document_;
  std::vector<std::uint8_t> bytes_;
  std::unique_ptr<CKvSpecBlock> block_;
};

// The instances of the older file as the newest has them. In another document ids tell nothing: there an
// instance is known by its name, and has the id 0 when it is gone.
ExistingFile WithInstancesOf(const ExistingFile& older, const ExistingFile& newest) {
  const bool isSameDocument = older.identifier == newest.identifier;
  std::map<std::pair<std::uint32_t, std::string>, std::uint32_t> ids;
  // An instance is known by the id of its parent and its own name, so equal names under different
  // parents do not clash. The root's id stands for the parent at the top.
  const auto keyOf = [&](const std::vector<ExistingInstance>& all, const ExistingInstance& one) {
    return std::pair(one.parent == ExistingInstance::kTop ? newest.root : all[one.parent].id,
                     one.instanceName);
  };
  if (!isSameDocument) {
    for (const ExistingInstance& instance : newest.instances)
      ids.emplace(keyOf(newest.instances, instance), instance.id);
  }

  // What concerns the file as a whole comes from the newest version; the instances, and with them
  // the places that the host's components refer to, come from the older one.
  ExistingFile file = newest;
  file.instances = older.instances;
  file.topInstances = older.topInstances;
  file.instancesById.clear();
  // The order matters: parents stand before their children, so a parent's id is already that of
  // the newest document when the key of a child is made from it.
  for (int place = 0; ExistingInstance & instance : file.instances) {
    if (!isSameDocument) {
      const auto known = ids.find(keyOf(file.instances, instance));
      instance.id = known == ids.end() ? 0 : known->second;
    }
    if (const auto found = newest.instancesById.find(instance.id); found != newest.instancesById.end()) {
      // The newest data of the instance is put at its old place. Level, parent and children must
      // stay the older ones, since those of the newest version count places in another vector.
      ExistingInstance now = newest.instances[found->second];
      now.level = instance.level;
      now.parent = instance.parent;
      now.children = std::move(instance.children);
      instance = std::move(now);
    } else {
      // An instance that is gone keeps its place, so those after it do not shift. Without bag and
      // link, FindOrigin finds no file for it.
      instance.bag = {};
      instance.linkedPath.clear();
    }
    file.instancesById.emplace(instance.id, place++);
  }
  return file;
}

}  // namespace

std::optional<ComponentKind> FindComponentKind(std::string_view path) {
  // The last dot counts: "a.b.igs" gives ".igs". Without a dot rfind gives npos, which min turns
  // into the length, so the extension is empty and matches no row.
  const std::string_view extension = path.substr(std::min(path.rfind('.'), path.size()));
  for (const KindOfFile& row : kKindsOfFile) {
    if (EqualIgnoringCase(row.extension, extension)) return row.kind;
  }
  return std::nullopt;
}

KeptObjects ReadKeptObjects(std::string_view path) {
  const auto kind = FindComponentKind(path);
  // The comparison relies on the order of the enum: parts and products are at or below kProduct,
  // neutral files above it and have nothing to keep.
  return kind && *kind <= ComponentKind::kProduct ? StructureReader().ReadKept(path, *kind) : KeptObjects();
}

Release ReadExistingRelease(std::string_view path) {
  const DocumentProbe probe = ReaderCall::LetThrow([&] { return ProbeDocument(path); });
  const bool isUnknown = probe.result == DocumentProbe::kReleaseNotRead && probe.release < 0;
  return isUnknown ? kAnyLaterRelease : Release{std::max(probe.release, 0)};
}

std::string ExistingFile::ProductName() const {
  if (!partNumber.empty()) return partNumber;
  return DocumentFiles::SplitPath(path).name.append(
      std::ranges::find(kKindsOfFile, kind, &KindOfFile::kind)->suffix);
}

const ExistingFile* ExistingFiles::Find(std::string_view path, ComponentKind kind) {
  if (!platform::IsRegularFile(path)) return nullptr;
  // The status is taken before the content is read. If the file changes in between, the stored
  // status is the old one, and the next call sees a difference and reads again.
  const platform::FileStatus status = platform::StatusOf(path);
  const std::string fullPath = platform::AbsolutePath(path);
  // This makes an entry even when the reading below fails, so a list may be empty; hence the tests
  // for that here and in FindLinked.
  auto& known = files_[fullPath];
  if (!known.empty() && known.back()->status == status) return known.back().get();
  auto file = std::make_unique<ExistingFile>(
      ExistingFile{.path = fullPath, .place = platform::PlaceIdentity(path), .kind = kind, .status = status});
  // A neutral file is not read here; it keeps the default release and identifier. For the others
  // the release comes first, so a document of an unknown later one is not parsed.
  if (!file->IsNeutral()) {
    file->release = ReadExistingRelease(path);
    if (file->release == kAnyLaterRelease ||
        CCatiaV5File::ReadExistingDocumentId(path, file->identifier) != 0 || !StructureReader().Read(*file)) {
      // The entry and its earlier versions stay, which lets Renew fall back to the last one that
      // could be read.
      return nullptr;
    }
  }
  return known.emplace_back(std::move(file)).get();
}

const ExistingFile& ExistingFiles::Renew(const ExistingFile& known) {
  const auto [entry, isNew] = renewed_.try_emplace(&known);
  // Only the first call for a version looks at the disk. If that yields nothing, the last version
  // in the list serves; it exists because known itself came from Find.
  const ExistingFile* newest = isNew ? Find(known.path, known.kind) : nullptr;
  if (newest == nullptr) newest = files_.at(known.path).back().get();
  // Without instances on either side there are no places to preserve, so the version that was read
  // can be returned as it is.
  if (newest == &known || (newest->instances.empty() && known.instances.empty())) return *newest;
  if (isNew) entry->second = std::make_unique<ExistingFile>(WithInstancesOf(known, *newest));
  return *entry->second;
}

// Unlike Find, this takes a version already read without asking the disk for changes, and
// remembers failures, so many links to a missing file cost one attempt.
const ExistingFile* ExistingFiles::FindLinked(const std::string& path) {
  if (unreadable_.contains(path)) return nullptr;
  if (const auto known = files_.find(path); known != files_.end() && !known->second.empty())
    return known->second.back().get();
  const ExistingFile* file = Find(path, ComponentKind::kProduct);
  if (file == nullptr) unreadable_.insert(path);
  return file;
}

InstanceOrigin ExistingFiles::FindOrigin(const ExistingFile& outermost, int place) {
  InstanceOrigin origin;
  const ExistingFile* file = &outermost;
  // Place and file change together in each step, as a place has meaning only in its own file. The
  // limit ends the walk when documents link each other in a circle.
  for (int step = 0; step < kLongestChain; ++step) {
    const ExistingInstance& instance = file->instances[place];
    // The file is noted with the bag because the ids in it hold only within that document.
    if (origin.file == nullptr && instance.bag.bag != 0) {
      origin.file = file;
      origin.bag = instance.bag;
    }
    if (!origin.position) origin.position = instance.position;
    Complete(origin.look, instance.look);
    if (FindComponentKind(instance.linkedPath) != ComponentKind::kProduct) break;
    file = FindLinked(instance.linkedPath);
    if (file == nullptr) break;
    // A link to the root of a product adds the root's look. The root is not among the instances,
    // so the search below fails and the walk ends there.
    if (instance.linkedId == file->root) Complete(origin.look, file->look);
    const auto found = file->instancesById.find(instance.linkedId);
    if (found == file->instancesById.end()) break;
    place = found->second;
  }
  return origin;
}

}  // namespace norvlumo
