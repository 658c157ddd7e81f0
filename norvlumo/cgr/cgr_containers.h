// The containers of a CGR file, each with the kind under which it registers with its document. None can be
// composed yet: Write throws an UnsupportedError, which a write step turns into its code.
#pragma once

#include "norvlumo/containers/container_object.h"
#include "norvlumo/records/errors.h"

class CCatiaV5File;

namespace norvlumo {

// The kind of a container in releases that are without it.
inline constexpr int kNoCgrContainer = -1;

// Two of them had other kinds in CGR release index 2, the first with containers.
template <int Kind, int FirstKind = Kind>
class CgrContainer : public CContainerObject {
public:
  static constexpr int KindIn(int cgrReleaseIndex) {
    if (Kind == FirstKind || cgrReleaseIndex > 2) return Kind;
    return cgrReleaseIndex == 2 ? FirstKind : kNoCgrContainer;
  }
  void Write(CCatiaV5File&) { throw UnsupportedError("a CGR file cannot be written yet"); }
};

}  // namespace norvlumo

class CCGRMain : public norvlumo::CgrContainer<2> {};
class CCGRSceneGraph1 : public norvlumo::CgrContainer<3> {};
class CCGRSceneGraph2 : public norvlumo::CgrContainer<4> {};
class CCGRDescribe : public norvlumo::CgrContainer<5, 1> {};
class CCGRDescribe2 : public norvlumo::CgrContainer<6> {};
class CCGRMainDataStream1 : public norvlumo::CgrContainer<7> {};
class CCGRMainDataStream2 : public norvlumo::CgrContainer<8> {};
class CCGRHeader : public norvlumo::CgrContainer<9, 0> {};
class CCGRHeader2 : public norvlumo::CgrContainer<10> {};
class CCGRAnnotation : public norvlumo::CgrContainer<12> {};
class CCGRAnnotMainDataStream3Block : public norvlumo::CgrContainer<13> {};
class CCGRAnnotMainDataStream4Block : public norvlumo::CgrContainer<14> {};
class CCGRAnnotMainDataStream5Block : public norvlumo::CgrContainer<15> {};
// In a registry of its own.
class CCGRGUID_File : public norvlumo::CgrContainer<0> {};
