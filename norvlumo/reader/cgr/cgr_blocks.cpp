/*
 * Makes a list of streams from the block directory and a tree of named containers over it, then
 * finds streams by name and reads their bytes. ParseBlockDirectory comes first, and
 * ParseContainerTree must run before FindBlock or FindContainerStream can find anything below the
 * root. The data is only referred to, so the caller's bytes must outlive the object.
 */
#include "norvlumo/reader/cgr/cgr_blocks.h"

#include <algorithm>

#include "norvlumo/reader/cgr/cgr_limits.h"
#include "norvlumo/reader/core/container/container_file.h"

namespace norvlumo {
namespace {

// The stream of a container begins with its own size. Any other holds data, and has no children.
std::vector<NamedNumber> ReadContainerRecord(std::span<const std::uint8_t> data, const BlockStream& stream) {
  // Four bytes are enough to tell a container from data, so large data streams are not read whole
  // here.
  const auto head = ReadStreamSegments(data, stream, 4);
  if (!head || head->size() < 4 || LoadNumber<std::int32_t>(head->data(), ByteOrder::kBig) != stream.length) {
    return {};
  }
  try {
    return ReadNameList(*ReadStreamSegments(data, stream));
  } catch (const CKvException&) {
    // Data may begin with its own size by chance. If it then does not read as a name list, it
    // counts as a stream without children.
    return {};
  }
}

const CKvCGRContainer* FindMainStream(const CKvCGRContainer& parent, std::string_view containerName) {
  for (const CKvCGRContainer& child : parent.children) {
    const CKvCGRContainer* found =
        child.name == containerName ? child.FindChild(kMainDataStream) : FindMainStream(child, containerName);
    // A container of the right name without a main stream does not end the search; the next
    // siblings are still tried.
    if (found != nullptr) return found;
  }
  return nullptr;
}

}  // namespace

const CKvCGRContainer* CKvCGRContainer::FindChild(std::string_view childName) const {
  const auto child = std::ranges::find(children, childName, &CKvCGRContainer::name);
  return child == children.end() ? nullptr : &*child;
}

std::optional<CgrBlocks> CgrBlocks::ParseBlockDirectory(std::span<const std::uint8_t> data) {
  auto streams = ReadBlockDirectory(data);
  if (!streams) return std::nullopt;
  CgrBlocks blocks;
  blocks.data_ = data;
  blocks.streams_ = *std::move(streams);
  return blocks;
}

void CgrBlocks::ParseContainerTree() {
  std::vector<bool> visited(streams_.size());
  ParseChildren(root_, visited, 0);
}

void CgrBlocks::ParseChildren(CKvCGRContainer& container, std::vector<bool>& visited, int depth) const {
  // Each stream is opened at most once, so containers that name each other cannot lead in a
  // circle.
  if (container.id >= streams_.size() || visited[container.id]) return;
  visited[container.id] = true;
  for (NamedNumber& entry : ReadContainerRecord(data_, streams_[container.id])) {
    // Numbers in the list are two above the place in the directory: 2 is stream 0. A smaller one
    // fails the check against the number of streams.
    container.children.push_back({std::move(entry.name), entry.number - 2, {}});
    ParseChildren(container.children.back(), visited, Deeper(depth));
  }
}

const BlockStream* CgrBlocks::StreamOf(const CKvCGRContainer* container) const {
  return container != nullptr && container->id < streams_.size() ? &streams_[container->id] : nullptr;
}

const BlockStream* CgrBlocks::FindBlock(std::string_view name, std::string_view childName) const {
  const CKvCGRContainer* container = root_.FindChild(name);
  // An empty child name asks for the block itself. A child that is named but missing gives null,
  // not its parent.
  return StreamOf(container == nullptr || childName.empty() ? container : container->FindChild(childName));
}

const BlockStream* CgrBlocks::FindContainerStream(std::string_view containerName) const {
  return StreamOf(FindMainStream(root_, containerName));
}

const BlockStream* CgrBlocks::FindStreamFromEnd(std::string_view text) const {
  // The last match wins, and stream 0 is never looked at: of three streams, 2 and then 1 are
  // tried.
  for (std::size_t i = streams_.size(); i > 1; --i) {
    if (streams_[i - 1].name.find(text) != std::string::npos) return &streams_[i - 1];
  }
  return nullptr;
}

std::vector<std::uint8_t> CgrBlocks::ReadStreamData(const BlockStream* stream,
                                                    std::string_view container) const {
  const auto bytes = stream == nullptr ? std::nullopt : ReadStreamSegments(data_, *stream);
  if (!bytes) throw CKvException(kUnreadableCgr, {.container = std::string(container)});
  // One byte longer than the stream, so that a zero follows the data. Callers must not count it as
  // content.
  std::vector<std::uint8_t> terminated(bytes->size() + 1);
  std::ranges::copy(*bytes, terminated.begin());
  return terminated;
}

}  // namespace norvlumo
