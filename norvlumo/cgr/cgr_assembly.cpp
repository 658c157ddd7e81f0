// The assembly steps of a CGR file; see norvlumo/containers/assembly.h.
#include "norvlumo/cgr/cgr_containers.h"
#include "norvlumo/containers/assembly.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/session/document.h"

namespace {

using Registry = DocumentRegistries::ContainerMap DocumentRegistries::*;

template <typename Container>
int Step(CCatiaV5File& document, Registry registry = &DocumentRegistries::cgrContainers) {
  const int kind = Container::KindIn(document.cgrReleaseIndex);
  if (kind == norvlumo::kNoCgrContainer) return -1;
  Container container;
  container.Write(document);
  return norvlumo::WriteRegistered(document.output, document.*registry, kind);
}

int AppendHexText(CCatiaV5File& document, std::string_view hex) {
  const std::vector<std::uint8_t> bytes = norvlumo::HexToBytes(hex);
  document.output.Append(bytes);
  return static_cast<int>(bytes.size());
}

}  // namespace

int CCatiaV5File::WriteCgrMainContainer() { return Step<CCGRMain>(*this); }
int CCatiaV5File::WriteCgrSceneGraph1Container() { return Step<CCGRSceneGraph1>(*this); }
int CCatiaV5File::WriteCgrSceneGraph2Container() { return Step<CCGRSceneGraph2>(*this); }
int CCatiaV5File::WriteCgrDescribeContainer() { return Step<CCGRDescribe>(*this); }
int CCatiaV5File::WriteCgrDescribe2Container() { return Step<CCGRDescribe2>(*this); }
int CCatiaV5File::WriteCgrMainDataStream1Container() { return Step<CCGRMainDataStream1>(*this); }
int CCatiaV5File::WriteCgrMainDataStream2Container() { return Step<CCGRMainDataStream2>(*this); }
int CCatiaV5File::WriteCgrHeaderContainer() { return Step<CCGRHeader>(*this); }
int CCatiaV5File::WriteCgrHeader2Container() { return Step<CCGRHeader2>(*this); }
int CCatiaV5File::WriteCgrAnnotationContainer() { return Step<CCGRAnnotation>(*this); }
int CCatiaV5File::WriteCgrAnnotBlock3Container() { return Step<CCGRAnnotMainDataStream3Block>(*this); }
int CCatiaV5File::WriteCgrAnnotBlock4Container() { return Step<CCGRAnnotMainDataStream4Block>(*this); }
int CCatiaV5File::WriteCgrAnnotBlock5Container() { return Step<CCGRAnnotMainDataStream5Block>(*this); }
int CCatiaV5File::WriteCgrGuidFileContainer() {
  return Step<CCGRGUID_File>(*this, &DocumentRegistries::cgrHeaderContainers);
}

int CCatiaV5File::WriteCgrZeroByte() { return AppendHexText(*this, "00"); }
int CCatiaV5File::WriteCgrRepresentationText() { return AppendHexText(*this, cgrRepresentationText); }
