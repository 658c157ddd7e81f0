// The parameters that annotations hold: the text of a note, labels, the sizes of a target.
#include "norvlumo/annotations/annotation_writer.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/part/feature_record.h"

namespace norvlumo {
namespace {

constexpr std::string_view kNewerString =
    "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E400000F70452BC6F700000023000C"
    "000000000000000000000400000000";

constexpr FeatureKind kTextLiteral{.kind = ObjectKind::kLiteral,
                                   .name = "Text",
                                   .className = "String",
                                   .type = {"Text",
                                            kLiteralCatalog,
                                            {{kR10,
                                              "2E00000011038086F01C00006EF135DAEBC0000B71B7070000000500090500"
                                              "0000000C00000000000000000000046EA95E36"},
                                             {kR23, kNewerString}}}};
constexpr FeatureKind kLabelLiteral{.kind = ObjectKind::kLiteral,
                                    .name = "Label",
                                    .className = "String",
                                    .type = {"Label",
                                             kLiteralCatalog,
                                             {{kR10,
                                               "2E00000011038086F01C00006EF135DAEBC0000B71B707000000050009050"
                                               "00000000C000000000000000000000400000000"},
                                              {kR23, kNewerString}}}};
constexpr FeatureKind kDimensionLiteral{
    .kind = ObjectKind::kLiteral,
    .name = "FirstDim",
    .className = "LENGHT",
    .objectClass = 16,
    .type = {"FirstDim",
             kLiteralCatalog,
             {{kR10,
               "2E00000011038086F01C00006EF135DAEBC0000B71B70700000005000938000000000C00000000000000000000040"
               "0000000"},
              {kR23,
               "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E400000F70452BC6F7000000370"
               "00C000000000000000000000400000000"}}}};

// By which a part keeps the ids of their types.
constexpr int kLabelType = 42, kDimensionType = 43, kTextType = 53;

}  // namespace

void AnnotationWriter::WriteTextLiteral(const char* text, int owner) {
  const bool isFirst = features_.stream.dictionary.types.Find(kTextLiteral.type.name) < 0;
  FeatureRecord record(features_, kTextLiteral);
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex = HasOlderForm() && !isFirst ? "849382" : "849381";
  literal.typeName = "String";
  literal.secondText = text;
  record.SetLiteralOwner(owner, kTextType);
  if (HasOlderForm()) {
    // It names its type in the long form, whatever the number, and has no dates.
    record.entry.data.size = 0;
    record.entry.data.firstHex.insert(0, "04FD" + record.TypeNumber());
    record.entry.attributeValues.clear();
  }
  record.Append();
}

void AnnotationWriter::WriteLabelLiteral(const char* label, int owner) {
  FeatureRecord record(features_, kLabelLiteral);
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex = label != nullptr ? "849382FE" : "849381FE01";
  if (label != nullptr) literal.text = label;
  record.SetLiteralOwner(owner, kLabelType);
  record.Append();
}

void AnnotationWriter::WriteTargetDimension(std::string_view name, double value, int owner) {
  FeatureRecord record(features_, kDimensionLiteral, name);
  record.entry.object.name = name;
  record.Attributes({{"Range", {9070, "E007"}, "8581E8E7E6000000A2941A6D42E7FE"}});
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex = "849682";
  literal.typeName = "LENGHT";
  literal.real = TargetDimension(value);
  record.SetLiteralOwner(owner, kDimensionType);
  record.Append();
}

}  // namespace norvlumo
