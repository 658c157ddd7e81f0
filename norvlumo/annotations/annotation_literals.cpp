// The parameters that annotations hold: the text of a note, labels, the sizes of a target.
#include "norvlumo/annotations/annotation_writer.h"

#include <array>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/parameter_literal.h"

namespace norvlumo {
void AnnotationWriter::WriteTextLiteral(const char* text, int owner) {
  FeatureRecord record = LiteralRecord(features_, KvW_STRING, {.name = "Text"}, kGiven, *text != '\0');
  record.entry.object.literal->text = text;
  record.SetLiteralOwner(owner);
  if (HasOlderForm()) {
    // It names its type in the long form, whatever the number, and has no dates.
    record.entry.data.size = 0;
    record.entry.data.firstHex.insert(0, "04FD" + record.TypeNumber());
    record.entry.attributeValues.clear();
  }
  record.Append();
}

void AnnotationWriter::WriteLabelLiteral(const char* label, int owner) {
  FeatureRecord record = LiteralRecord(features_, KvW_STRING, {.name = "Label"}, kGiven, label != nullptr);
  record.entry.object.literal->text = TextOrEmpty(label);
  record.SetLiteralOwner(owner);
  record.Append();
}

void AnnotationWriter::WriteTargetDimension(std::string_view name, double value, int owner) {
  FeatureRecord record = LiteralRecord(features_, KvW_LENGTH, {.name = name, .objectClass = 16});
  record.Attributes({{"Range", {9070, kList | kReal}, RealsValue(std::array{0.0, 1.0, 1e12, 1.0})}});
  record.entry.object.literal->real = TargetDimension(value);
  record.SetLiteralOwner(owner);
  record.Append();
}

}  // namespace norvlumo
