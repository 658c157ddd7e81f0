// CContainerObject, the base of everything that a document writes from fixed templates: the streams that
// describe the document, and the frames that close its containers. A container lives for one assembly step:
// its Write operation composes the streams and registers it with the document, the step takes it out of the
// registry and appends the streams to the file.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

class CContainerObject;

namespace norvlumo {

class OutputFile;

struct ContainerStream {
  std::string name;
  std::vector<std::uint8_t> bytes;
};

// The numbers under which containers register, one sequence for each registry of a document.
enum HeaderContainerKind : int {
  kFormatContainer = 0,
  kGesTolerContainer = 1,
  kIndexeContainer = 2,
  kDataContainer = 3,
  kProjectContainer = 4,
  kProjectHeaderContainer = 5,
  kTimeStampContainer = 6,
};
enum PropertyContainerKind : int {
  kStorageProperty1Container = 0,
  kPropertySetsContainer = 2,
  kStorageProperty2Container = 3,
  kContainerListContainer = 6,
};

// The number of bytes appended.
std::uint32_t AppendStreams(OutputFile& output, const std::vector<ContainerStream>& streams);

}  // namespace norvlumo

class CContainerObject {
public:
  CContainerObject() = default;
  virtual ~CContainerObject() = default;
  CContainerObject(const CContainerObject&) = delete;
  CContainerObject& operator=(const CContainerObject&) = delete;

  // In the order in which they stand in the file.
  const std::vector<norvlumo::ContainerStream>& Streams() const { return streams_; }

protected:
  void AddStream(std::string name, std::vector<std::uint8_t> bytes) {
    streams_.push_back({std::move(name), std::move(bytes)});
  }

private:
  std::vector<norvlumo::ContainerStream> streams_;
};
