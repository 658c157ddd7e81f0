// Journal entries of the components of products, and of the properties of files.
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::SixDecimals;
using norvlumo::VisibilityWord;

namespace {

// The Transform element is written even without a transform, with words in place of numbers, so a
// reader always finds it.
void AddTransform(EntryText& text, const KvWTransform* transform) {
  text.Open("Transform");
  if (transform == nullptr) {
    text.Text("No Transform");
  } else {
    // The separator is empty for the first element and set after it, so the numbers a, b and c
    // come out as "a , b , c" with nothing before the first or after the last.
    const char* separator = "";
    for (const double element : transform->elements) {
      text.Text(separator).Joined(SixDecimals{element});
      separator = " , ";
    }
  }
  text.Close("Transform");
}

// What is set on a component, or on one of its sub-components.
template <typename Value>
void WriteComponentValue(CLogFile::Document document, const char* type, int id, int component,
                         const char* tag, const Value& value) {
  // The component's tag is ComponentID here but CompID in the entries of sub-components, so a
  // reader of the journal has to look for both.
  document.WriteJournalEntity(type, id, {},
                              EntryText().Element("ComponentID", component).Element(tag, value));
}
template <typename Value>
void WriteSubComponentValue(CLogFile::Document document, const char* type, int id, int component,
                            int subComponent, const char* tag, const Value& value) {
  // Value is a template parameter because thicknesses, line types and transparencies are numbers
  // while visibility is a word.
  document.WriteJournalEntity(
      type, id, {},
      EntryText().Element("CompID", component).Element("SubCompID", subComponent).Element(tag, value));
}

// Any source other than bought or made is written as KvW_UNKNOWN, including numbers outside the
// enumeration.
const char* SourceWord(int source) {
  return source == KvW_BOUGHT ? "KvW_BOUGHT" : source == KvW_MADE ? "KvW_MADE" : "KvW_UNKNOWN";
}

// The first field that is set is the value, whatever the property's type says.
void AddPropertyValue(EntryText& text, const KvWAPVal& value) {
  // The order of the tests decides the outcome. With real 0.0, integer 5 and a text, 5 is written
  // and the text is passed over.
  if (value.realValue != 0.0) {
    text.Element("Value", value.realValue);
  } else if (value.integerValue != 0) {
    text.Element("Value", value.integerValue);
  } else if (value.textValue != nullptr) {
    text.Element("Value", value.textValue);
  } else {
    // This is reached when both numbers are zero and there is no text. A number property whose
    // value is 0 therefore appears as FALSE, or as TRUE if its boolean is set.
    text.Element("Value", value.booleanValue ? "TRUE" : "FALSE");
  }
}

}  // namespace

void CLogFile::AddedExistingCompDetails(const char* fileName, const KvWTransform* transform, int parent,
                                        int id, Document document) {
  // The text is built with Open and Close because parts of it are optional: a null file name
  // leaves its element out, while a null transform is still written in words.
  EntryText text;
  text.Open("AddedExistingCompDetails");
  if (fileName != nullptr) text.Element("FileName", fileName);
  AddTransform(text, transform);
  text.Element("ParentCompID", parent).Close("AddedExistingCompDetails");
  document.WriteJournalEntity("AddExistingComponent", id, {}, text);
}

// The same block as in AddedExistingCompDetails, here as an entry of its own with no component
// named.
void CLogFile::TransformationMatrix(const KvWTransform* transform, int id, Document document) {
  EntryText text;
  AddTransform(text, transform);
  document.WriteJournalEntity("KvWTransform", id, {}, text);
}

void CLogFile::ComponentColor(int component, const KvWColor* color, int id, Document document) {
  // Without a colour the entry has no text, not even the component, and only its id tells what
  // came of the call. SubComponentColor differs: it keeps both ids and leaves out just the colour.
  if (color == nullptr) {
    document.WriteJournalEntity("KvWColor", id, {}, {});
  } else {
    WriteComponentValue(document, "KvWColor", id, component, "Color", *color);
  }
}

void CLogFile::ComponentLineThickness(int component, int thickness, int id, Document document) {
  WriteComponentValue(document, "SetComponentLineThickness", id, component, "LineThickness", thickness);
}

void CLogFile::ComponentLineType(int component, int lineType, int id, Document document) {
  WriteComponentValue(document, "SetComponentLineType", id, component, "LineType", lineType);
}

// The entry's type is plain "Transparency", while a sub-component's is "SetSubCompTransparency".
// Thickness and line type use one name for both.
void CLogFile::ComponentTransparency(int component, int transparency, int id, Document document) {
  WriteComponentValue(document, "Transparency", id, component, "Value", transparency);
}

// Every value other than KvW_HIDE counts as visible.
void CLogFile::ComponentVisibility(int component, KvWVisibility visibility, int id, Document document) {
  WriteComponentValue(document, "KvWVisibility", id, component, "Visibility",
                      VisibilityWord(visibility != KvW_HIDE));
}

void CLogFile::SubComponentColor(int component, int subComponent, const KvWColor* color, int id,
                                 Document document) {
  EntryText text;
  text.Element("CompID", component).Element("SubCompID", subComponent);
  if (color != nullptr) text.Element("SubCompColor", *color);
  document.WriteJournalEntity("KvWColor", id, {}, text);
}

// The type is the same as for a whole component; only the SubCompID element tells the two entries
// apart.
void CLogFile::SubComponentLineThickness(int component, int subComponent, int thickness, int id,
                                         Document document) {
  WriteSubComponentValue(document, "SetComponentLineThickness", id, component, subComponent, "LineThickness",
                         thickness);
}

void CLogFile::SubComponentLineType(int component, int subComponent, int lineType, int id,
                                    Document document) {
  WriteSubComponentValue(document, "SetComponentLineType", id, component, subComponent, "LineType", lineType);
}

void CLogFile::SubComponentTransparency(int component, int subComponent, int transparency, int id,
                                        Document document) {
  WriteSubComponentValue(document, "SetSubCompTransparency", id, component, subComponent, "Value",
                         transparency);
}

// As for components, anything but KvW_HIDE is visible, but the value's tag is SubCompVisibility.
void CLogFile::SubComponentVisibility(int component, int subComponent, KvWVisibility visibility, int id,
                                      Document document) {
  WriteSubComponentValue(document, "KvWVisibility", id, component, subComponent, "SubCompVisibility",
                         VisibilityWord(visibility != KvW_HIDE));
}

// Nothing marks where a sub-component begins; what is zero or missing is left out.
void CLogFile::GetSubCompData(int component, int count, const char* const* names, const int* levels,
                              const int* ids, int id, Document document) {
  EntryText text;
  text.Element("ComponentID", component).Element("nSubComp", count).Open("SubCompData");
  // With all three arrays missing there is nothing to list, so the loop is skipped however large
  // the count is. The count itself has already been written as nSubComp.
  const bool listed = ids != nullptr || levels != nullptr || names != nullptr;
  for (int i = 0; listed && i < count; ++i) {
    // Each array may be missing on its own, and those given must hold count items. Ids 5 and 0
    // with levels 1 and 2 and no names give ID 5, Level 1, Level 2, so the second level stands
    // without an id.
    if (ids != nullptr && ids[i] != 0) text.Element("ID", ids[i]);
    if (levels != nullptr && levels[i] != 0) text.Element("Level", levels[i]);
    if (names != nullptr && names[i] != nullptr) text.Element("Name", names[i]);
  }
  text.Close("SubCompData");
  document.WriteJournalEntity("GetSubCompData", id, {}, text);
}

// The result is 0 on every path and tells nothing about the journal.
int CLogFile::SetFilePropLogFile(const KvWFileProperties& properties, int id, Document document) {
  EntryText text;
  text.Element("PartNumber", properties.partNumber)
      .Element("Revision", properties.revision)
      .Element("Definition", properties.definition)
      .Element("Nomenclature", properties.nomenclature)
      .Element("KvSource", SourceWord(properties.source))
      .Element("Description", properties.description)
      .Element("NumberofAddedProp", properties.addedPropertyCount);
  // The properties follow one another without a block around each. AddPropertyValue writes exactly
  // one Value whatever the property holds, which closes each group of name, type and value.
  for (const KvWAddedProperty& property : List(properties.addedPropertyCount, properties.addedProperties)) {
    text.Element("AddedPropName", property.name).Element("Type", property.valueType);
    AddPropertyValue(text, property.value);
  }
  document.WriteJournalEntity("FileProperties", id, {}, text);
  return 0;
}
