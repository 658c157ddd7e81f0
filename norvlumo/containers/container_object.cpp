#include "norvlumo/containers/container_object.h"

#include "norvlumo/session/output_file.h"

std::uint32_t norvlumo::AppendStreams(OutputFile& output, const std::vector<ContainerStream>& streams) {
  const std::uint32_t start = output.Size();
  for (const ContainerStream& stream : streams) output.AppendStream(stream.name, stream.bytes);
  return output.Size() - start;
}
