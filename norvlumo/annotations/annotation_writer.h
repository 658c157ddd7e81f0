// The 3D annotations of a part or a product. Each is a few features, which follow each other, and the
// drafting records that draw it:
//
//   [geometric component, user surface]  projected view  annotation  [literals]
//
// A set lists them all.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/annotations/annotated_geometry.h"
#include "norvlumo/annotations/annotation_values.h"
#include "norvlumo/annotations/block_feature.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// From here on texts, views and sets tell more of their version, and the surface set lists user surfaces,
// too.
inline constexpr Release kFirstWithVersions = kR29;

// From here on the distance between an annotation and its view has two parts; that of texts and datums one
// release earlier.
inline constexpr Release kFirstWithTwoDistances = kR19;

// From here on a capture has a text, bodies and a state in space.
inline constexpr Release kFirstWithFullCaptures = kR16;

// The numbers of the features that an annotation was given.
struct WrittenAnnotation {
  int component = 0;  // none without geometry
  int feature = 0;
};

class AnnotationWriter {
public:
  struct Context {
    FeatureStream features;
    SpecStreams& streams;
    DraftingContent& content;
    DraftingContext drafting;
    bool isProduct = false;
  };

  // Writes the set, which object 2 owns, and what the drafting streams begin with.
  explicit AnnotationWriter(const Context& context);

  int Set() const { return set_; }
  // The part's list of geometric components, 0 for none. It stands in front of them.
  int SurfaceSet() const { return surfaceSet_; }
  void WriteSurfaceSet();
  bool HasViews() const { return !views_.empty(); }

  // The annotation has passed its checks. A semantic target needs the feature of its datum, which has
  // geometry; without one it is written as a target that stands alone.
  WrittenAnnotation Write(AnnotationPointer annotation, const AnnotatedGeometry* geometry = nullptr,
                          int datum = 0);
  // Both give the feature's number. The capture is within its ranges, and has its final name; its camera is
  // the number of an object among the named views, 0 for none.
  int WriteTPSView(const KvWPlane& plane, bool hasText);
  int WriteTPSCapture(const KvWCapture& capture, int view, int camera);

  // Once, when everything is written.
  void CompleteAnnotationSet();

private:
  struct Kind;
  struct Setting {
    UserSurface surface;
    int datum;
  };

  Release GetRelease() const { return features_.release; }
  bool HasOlderForm() const { return GetRelease() < kR17; }
  int NextNumber() const { return static_cast<int>(features_.stream.NextObjectNumber()); }
  // The prefix with the next number of the class.
  std::string NextName(std::string_view className, std::string_view prefix);
  std::string NextName(const Kind& kind);
  std::string DraftingLink(int record) const;
  int Append(BlockFeature& feature);

  void CompleteSurfaceSet();
  int WriteGeometricComponent(const AnnotatedGeometry& geometry);
  // The annotation lies in the plane of its view, or so far in front of it.
  UserSurface WriteUserSurface(const AnnotatedGeometry& geometry, int component, const KvWPlane& view,
                               double shift);

  int WriteTPSText(KvWDrwText& text, const Setting& setting);
  int WriteTPSFlagNote(KvWDrwFlagNote& note, const Setting& setting);
  int WriteTPSNoa(KvWDrwNoteObjectAttribute& note, const Setting& setting);
  int WriteTPSNonSemanticGDT(KvWDrwGeometricalTolerance& tolerance, const Setting& setting);
  int WriteTPSRoughness(KvWDrwRoughness& roughness, const Setting& setting);
  int WriteTPSDatum(KvWDrwDatumElement& datum, const Setting& setting);
  int WriteTPSDatumTarget(KvWDrwDatumTarget& target, const Setting& setting);

  // With the two blocks that every annotation begins with: its surfaces, and its drafting record.
  BlockFeature Begin(const Kind& kind, std::string name, const std::vector<int>& surfaces,
                     const KvWViewSet& view, int record) const;
  BlockFeature Begin(const Kind& kind, const Setting& setting, const KvWViewSet& view, int record);
  std::vector<int> Surfaces(const Setting& setting) const;
  // The block of the record that draws it. Its newer type has a second distance.
  void AddDrawing(BlockFeature& feature, int record, double shift,
                  Release firstWithTwoDistances = kFirstWithTwoDistances) const;
  void AddStatusBlock(BlockFeature& feature) const;
  void AddReleaseBlock(BlockFeature& feature, int servicePackOfR18 = kServicePackOfR18) const;
  void AddHyperlinks(BlockFeature& feature, const LinkedNoteFields& note) const;
  int Finish(BlockFeature& feature, const Kind& kind, const KvWViewSet& view, int olderOwner = 0);

  void WriteTextLiteral(const char* text, int owner);
  void WriteLabelLiteral(const char* label, int owner);
  void WriteTargetDimension(std::string_view name, double value, int owner);

  const FeatureStream features_;
  const bool isProduct_;
  DraftingWriter drafting_;
  int set_, surfaceSet_ = 0;
  std::vector<int> annotations_, views_, captures_;
  std::vector<int> surfaces_;               // what the surface set lists
  std::map<std::string_view, int> counts_;  // by class
};

// Features of that name would be read as locations in the B-rep.
bool IsReservedFeatureName(std::string_view name);

}  // namespace norvlumo
