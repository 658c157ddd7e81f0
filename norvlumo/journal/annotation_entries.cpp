// Journal entries of 3D annotations. Products write them with the id 0, parts with that of the entity that
// carries the annotation.
#include <algorithm>
#include <iterator>
#include <string>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/view_blocks.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::OrEmpty;
using Document = CLogFile::Document;

namespace {

// <tag Size = "2"> and a line for each text, up to the closing tag.
EntryText& AddTexts(EntryText& text, const std::string& tag, int count, const KvWText* texts) {
  return text.Text("<" + tag + " Size = \"")
      .Text(CCatiaV5File::BuildAnnotationTextXml(count, texts))
      .Close(tag);
}

// ---- View set and text properties in the forms that the entries have ----

void AddViewSet(EntryText& text, const KvWViewSet& viewSet, const char* shiftDistEnd = "</ShiftDist>\n") {
  OpenViewSet(text, viewSet, shiftDistEnd)
      .Line("IsParallelToScreen", viewSet.isParallelToScreen)
      .Close("ViewSet");
}
void AddDatumViewSet(EntryText& text, const KvWViewSet& viewSet) {
  OpenViewSet(text, viewSet).Close("ViewSet");
}

void AddTextProperties(EntryText& text, const KvWTextProperties& properties) {
  OpenTextProperties(text, properties).Text("\n</TextProperties>\n");
}
EntryText& AddFramedTextProperties(EntryText& text, const KvWTextProperties& properties) {
  return OpenTextProperties(text, properties)
      .Line("Frame_Type", properties.frameType)
      .Close("TextProperties");
}

// ---- The entry of each kind ----

int Write(Document document, int id, const KvWDrwDatumElement& element) {
  EntryText text;
  text.Element("DatumLabel", element.label);
  AddDatumViewSet(text, element.viewSet);
  AddTextProperties(text, element.textProperties);
  document.WriteJournalEntity("KvWDrwDatumElement", id, {}, text);
  return 0;
}

int Write(Document document, int id, const KvWDrwDatumTarget& target) {
  EntryText text;
  text.Element("DatumLabel", target.label);
  AddDatumViewSet(text, target.viewSet);
  AddTextProperties(text, target.textProperties);
  text.Line("TargetType", target.targetType)
      .Open("Semantic")
      .Line("DatumID", target.targetType == 1 ? target.semantic.datumId : -1)
      .Line("TargetForm", target.semantic.targetForm)
      .Line("Dimensions", List(target.semantic.dimensions))
      .Text("</Semantic>\n")
      .Open("NonSemantic")
      .Line("UpperText", target.nonSemantic.upperText)
      .Line("Has_Diameter", target.nonSemantic.hasDiameter)
      .Line("SymbolType", target.nonSemantic.GetSymbolType())
      .Text("</NonSemantic>\n");
  document.WriteJournalEntity("KvWDrwDatumTarget", id, {}, text);
  return 0;
}

int WriteNote(Document document, const char* type, int id, const norvlumo::LinkedNoteFields& note,
              int nameCount, const KvWText* nameTexts) {
  const int linkCount = std::min<int>(note.linkCount, std::size(note.links));
  EntryText text;
  AddTexts(text, "Name", nameCount, nameTexts).Text("\n");
  AddViewSet(text, note.viewSet);
  AddFramedTextProperties(text, note.textProperties).Text("\n");
  text.Line("NLinks", linkCount)
      .Line("Links", List(linkCount, note.links))
      .Line("Hidden_Text", note.hiddenText);
  document.WriteJournalEntity(type, id, {}, text);
  return 0;
}
int Write(Document document, int id, const KvWDrwFlagNote& note) {
  return WriteNote(document, "KvWDrwFlagNote", id, note, note.nameCount, note.nameTexts);
}
// The name is a single plain text.
int Write(Document document, int id, const KvWDrwNoteObjectAttribute& note) {
  const KvWText name{false, note.name};
  return WriteNote(document, "KvWDrwNoteObjectAttribute", id, note, note.name == nullptr ? 0 : 1, &name);
}

int Write(Document document, int id, const KvWDrwGeometricalTolerance& tolerance) {
  EntryText text;
  AddViewSet(text, tolerance.viewSet);
  AddTextProperties(text, tolerance.textProperties);
  text.Open("ToleranceDetails");
  AddTexts(text, "UpperText", tolerance.upperTextCount, tolerance.upperTexts).Text("\n");
  AddTexts(text, "LowerText", tolerance.lowerTextCount, tolerance.lowerTexts).Text("\n");
  text.Line("NRows", tolerance.rowCount);
  int number = 0;
  for (const KvWToleranceDetails& row : List(tolerance.rowCount, tolerance.rows)) {
    const std::string rowTag = "Row" + std::to_string(++number);
    text.Open(rowTag).Line("ToleranceType", row.toleranceType);
    AddTexts(text, "ToleranceValve", row.valueCount, row.valueTexts).Text("\n");  // spelled like that
    for (int i = 0; i < 3; ++i) {
      AddTexts(text, "Reference" + std::to_string(i + 1), row.referenceCounts[i], row.referenceTexts[i])
          .Text("\n");
    }
    text.Close(rowTag);
  }
  text.Text("\n</ToleranceDetails>");
  document.WriteJournalEntity("KvWDrwGeometricalTolerance", id, {}, text);
  return 0;
}

int Write(Document document, int id, const KvWDrwRoughness& roughness) {
  EntryText text;
  AddViewSet(text, roughness.viewSet);
  AddTextProperties(text, roughness.textProperties);
  text.Text("<Roughness_Details>\n")
      .Line("SurfaceLay", roughness.surfaceLay)
      .Line("RoughnessContact", roughness.roughnessContact)
      .Line("RoughnessType", roughness.roughnessType);
  for (int i = 0; i < 8; ++i) {
    AddTexts(text, "Field" + std::to_string(i + 1), roughness.fieldCounts[i], roughness.fieldTexts[i]);
  }
  text.Text("</Roughness_Details>\n");
  document.WriteJournalEntity("KvWDrwRoughness", id, {}, text);
  return 0;
}

int Write(Document document, int id, const KvWDrwText& annotation) {
  EntryText text;
  AddTexts(text, "Text", annotation.textCount, annotation.texts).Text("\n");
  AddViewSet(text, annotation.viewSet, "</ShiftDist\n>");
  AddFramedTextProperties(text, annotation.textProperties);
  document.WriteJournalEntity("KvWDrwText", id, {}, text);
  return 0;
}

}  // namespace

int CLogFile::SetKvWDrwDatumElementLogFile(const KvWDrwDatumElement* element, Document document) {
  return Write(document, 0, OrEmpty(element));
}
int CCatiaV5File::LogDatumElement(const KvWDrwDatumElement& element, int id) {
  return Write(*this, id, element);
}

int CLogFile::SetKvWDrwDatumTargetLogFile(const KvWDrwDatumTarget* target, Document document) {
  return Write(document, 0, OrEmpty(target));
}
int CCatiaV5File::LogDatumTarget(const KvWDrwDatumTarget& target, int id) { return Write(*this, id, target); }

int CLogFile::SetKvWDrwFlagNoteLogFile(const KvWDrwFlagNote* note, Document document) {
  return Write(document, 0, OrEmpty(note));
}
int CCatiaV5File::LogFlagNote(const KvWDrwFlagNote& note, int id) { return Write(*this, id, note); }

int CCatiaV5File::LogNoteObjectAttribute(const KvWDrwNoteObjectAttribute& note, int id) {
  return Write(*this, id, note);
}

int CLogFile::SetKvWDrwGDTLogFile(const KvWDrwGeometricalTolerance* tolerance, Document document) {
  return Write(document, 0, OrEmpty(tolerance));
}
int CCatiaV5File::LogGeomTolerance(const KvWDrwGeometricalTolerance& tolerance, int id) {
  return Write(*this, id, tolerance);
}

int CLogFile::SetKvWDrwRoughnessLogFile(const KvWDrwRoughness* roughness, Document document) {
  return Write(document, 0, OrEmpty(roughness));
}
int CCatiaV5File::LogRoughness(const KvWDrwRoughness& roughness, int id) {
  return Write(*this, id, roughness);
}

int CLogFile::SetKvWDrwTextLogFile(const KvWDrwText* text, Document document) {
  return Write(document, 0, OrEmpty(text));
}
int CCatiaV5File::LogText(const KvWDrwText& text, int id) { return Write(*this, id, text); }
