// What draws the 3D annotations of a part or a product. Each annotation has a view of its own, a drawing view
// with a sketch; its records follow:
//
//   View: SolveManager, SketchSupport: (Origin, HDirection, VDirection), DrwDressUp
//   the annotation's record, which the dress-up owns: Activity, texts, leaders, positions, frame
//
// Two more streams hold the table of fonts and the links to catalogs.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "norvlumo/annotations/annotation_fonts.h"
#include "norvlumo/annotations/drafting/drafting_record.h"
#include "norvlumo/api/values.h"
#include "norvlumo/session/drafting_content.h"

namespace norvlumo {

// What an annotation is tied to. V5 keeps its places in the axes of the surface, and moves it along with
// them.
struct UserSurface {
  int feature = 0;       // none without geometry
  KvWPlane inAxes = {};  // the plane in which the annotation lies

  bool IsThere() const { return feature != 0; }
};

// Of the attribute for a position or an orientation. What is tied to nothing has neither.
constexpr AttributeHead AssociationHead(bool isTied, std::uint32_t changes, std::uint32_t unchanged = 2208) {
  return isTied ? AttributeHead{changes, kInput | kComponent}
                : AttributeHead{unchanged, kSource | kComponent | kUnset};
}

// What the drafting records of parts and products differ in.
struct DraftingContext {
  // Identifiers of the containers of features, of drafting records and of older elements, 32 hex digits.
  std::string featureContainer;
  std::string_view draftingContainer;
  std::string_view elementContainer;
};

class DraftingWriter {
public:
  // Writes what the streams begin with.
  DraftingWriter(const FeatureStream& features, SpecStreams& streams, DraftingContent& content,
                 DraftingContext context);

  const DraftingContext& Context() const { return context_; }

  // Each writes a record with all that it owns, and gives its number. A view lists the record after it when
  // it is to have a text.
  int WriteViewRecord(const KvWPlane& plane, bool hasText);
  // Values out of range are mended in the annotation.
  int WriteDrwTextForText(KvWDrwText& text, const UserSurface& surface);
  int WriteDrwTextForFlagNote(KvWDrwFlagNote& note, const UserSurface& surface);
  int WriteDrwTextForNoa(KvWDrwNoteObjectAttribute& note, const UserSurface& surface);
  int WriteDrwDatumFeatureRecord(const KvWDrwDatumElement& datum, const UserSurface& surface);
  int WriteDrwDatumTargetRecord(const KvWDrwDatumTarget& target, const UserSurface& surface);
  int WriteDftGDTRecord(KvWDrwGeometricalTolerance& tolerance, const UserSurface& surface);
  int WriteDrwRoughRecord(KvWDrwRoughness& roughness, const UserSurface& surface);
  // Shows the capture's name.
  int WriteDrwTextForCapture(const KvWCapture& capture, std::string_view visibility);

  // The fonts of all annotations; last of all.
  void WriteDrwMappingTableRecord();

private:
  // The links of an annotation's record to what places it; empty for what it has not.
  struct Placement {
    std::string leader, position, frame, leaders;
  };
  enum class Positioned { kLeader, kSymbol, kAnnotation };
  enum class TextLayout { kText, kNote, kCapture };
  struct Leader {
    std::span<const double> x, y;
    int anchorPoint = 0;
    std::span<const double> gaps = {};
    bool isPositioned = true;
    bool isTied = false;
  };

  void WriteDrwStandardRecord();
  int WriteSolveManagerRecord(int view);
  int WriteSketchSupportRecord(const KvWPlane& plane, int view);
  int WriteAxisRecord(const DraftingKind& kind, int support);
  int WriteDrwDressUpRecord(int view, bool hasText);

  int WriteNote(const std::string& rtf, KvWTextProperties& properties, const KvWViewSet& view,
                TextLayout layout, const UserSurface& surface);
  int WriteDrwText(const std::string& rtf, const KvWTextProperties& properties, const KvWViewSet& view,
                   TextLayout layout, bool isTied, std::string_view visibility);
  void DescribeText(DraftingRecord& record, const std::string& rtf, const KvWTextProperties& properties,
                    const KvWViewSet& view, bool hasPosition, bool isTied) const;
  void DescribeOlderText(DraftingRecord& record, const std::string& rtf, const KvWTextProperties& properties,
                         const KvWViewSet& view, TextLayout layout, bool isTied) const;
  // These give the link to what they write.
  std::string WriteActivityRecord(int owner);
  std::string WriteDrwTextStyleRecord(const KvWTextProperties& properties, int owner);
  std::string WriteSubTexts(std::span<const char* const> texts, int owner);
  std::string WriteDrwAnnFrameRecord(int frameType, int owner);
  std::string WriteDrwAssociativePosition(Positioned what, const UserSurface& surface, double x, double y,
                                          int owner);
  std::string WriteDrwAssociativeOrientationRecord(const UserSurface& surface, const double (&point)[2],
                                                   int owner);
  std::string WriteLeaderList(std::span<const KvWLeader> leaders, int owner, const KvWViewSet* view,
                              const UserSurface& surface, int anchorPoint);

  Placement Place(int annotation, const KvWViewSet& view, const UserSurface& surface, int frameType = 0,
                  int anchorPoint = 0);
  int WriteDrwLeaderRecord(const Leader& leader, int owner);
  std::string FeatureLink(int feature) const;

  int NextElement() const;
  // The value that refers to it.
  std::string NextElementValue() const;
  // The number by which elements name the font.
  int UseFont(const KvWTextProperties& properties);

  const DraftingContext context_;
  DraftingStream stream_;
  DraftingStream standard_;
  DraftingContent& content_;
  int lastView_ = 0;
  std::vector<const AnnotationFont*> fonts_;
  std::unordered_map<std::string, int> fontNumbers_;  // by name in lower case
};

}  // namespace norvlumo
