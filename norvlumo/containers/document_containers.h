// The containers of a document beside its two outermost ones, which stand in "Data" alone. Each has a storage
// in the file, named after its identifier, such as "f04075b5_52c_4163d934_28c":
//
//   Cont_IDENTIFIER       its data
//   "CATStorageProperty"  its class, name and identifier
//   "CATPropertySets"     of most containers
//   Cont_IDENTIFIER ...   the data of the containers inside it
#pragma once

#include <span>
#include <vector>

#include "norvlumo/containers/project_marks.h"
#include "norvlumo/containers/storage_tree.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/content_flags.h"

class CCatiaV5File;

namespace norvlumo {

// Scenes have their newer form, and a container of their own, from this release on.
inline constexpr Release kFirstNewScenes = kR13;

struct HeldContainer {
  const ContainerClass& container;
  const ProjectFlags* propertySets = nullptr;  // none: it has no such stream
  std::span<const ContainerClass> inner = {};

  // Where not every document has it: either kind of content brings it, in these releases.
  bool ContentFlags::*content = nullptr;
  bool ContentFlags::*otherContent = content;
  Release from = kFirstWritten;
  Release last = kLastWritten;

  bool IsIn(const ContentFlags& flags, Release release) const;
};

// In the order in which the directory, "Data" and the file hold them.
std::vector<const HeldContainer*> ContainersOf(const CCatiaV5File& document);

// All storages and streams of the document.
StorageTree StoragesOf(const CCatiaV5File& document);

// Appends what stands in the file after the data of a container: its properties and the list of its storage.
void AppendFrame(CCatiaV5File& document, const ContainerClass& container);

}  // namespace norvlumo
