/*
 * Checks a document that was read back: its drafting records among themselves, then its features
 * against the drafting records that they lead to. For the records, one pass gathers the links and
 * a second looks up each father among them. Most expectations let the check run on after a
 * failure. The two assertions on sizes leave it at once, because the lines after them index the
 * first element.
 */
#include "tests/annotations/annotated_file.h"

namespace norvlumo::testing {
namespace {

using Names = std::set<std::string>;

// Allowed in two places: in a DrwTextList, and as the record that an annotation of a set leads to.
const Names kDrawn = {"DrwText", "DrwDatumFeature", "DrwDatumTarget", "DftDatumTarget",
                      "DftGDT",  "DrwRough",        "DftRough"};
const Names kSupports = {"SketchSupport", "AbsoluteAxis"};
const Names kAxes = {"Origin", "HDirection", "VDirection"};

// What an attribute of any record may link to.
const std::map<std::string, Names> kLinks = {
    {"_FtrList", {"SolveManager", "SketchSupport", "AbsoluteAxis", "Origin", "HDirection", "VDirection"}},
    {"DrwDressUp", {"DrwDressUp"}},
    {"SolveManager", {"SolveManager"}},
    {"AbsoluteAxis", kSupports},
    {"PlanarSupport", kSupports},
    {"OutputGeoms", kAxes},
    {"DrwTextList", kDrawn},
    {"AssocPos", {"DrwAssociativePosition"}},
    {"PointAssoc", {"DrwAssociativePosition"}},
    {"AssocOri", {"DrwAssociativeOrientation"}},
    {"LeaderList", {"DrwLeader"}},
    {"GlobalTextFrame", {"DrwAnnFrame"}},
    {"InactivationFlag", {"Activity"}},
    {"TextStyle", {"DrwTextStyle"}},
    {"SubtextList", {"DrwSubText"}},
    {"TextString", {"LittSubText"}},
};

// The names by which the reader's table knows the types, where they are not those of the records.
const std::map<std::string, std::string> kTypes = {{"Activity", "Boolean"},
                                                   {"LittSubText", "String"},
                                                   {"SolveManager", "Geometry"},
                                                   {"AbsoluteAxis", "SketchSupport"}};

// Only the counts are compared, so a failure tells that the two lists differ but not by which
// property.
void ExpectNamedProperties(Object object) {
  EXPECT_EQ(CKvSpecObject::GetNamedProperties(object).size(), CKvSpecObject::GetProperties(object).size());
}

}  // namespace

// Every record but the roots is linked to by its owner, and each link ends at a record of the right name.
void AnnotatedFile::ExpectSoundRecords() const {
  // Pairs of the linking record and the linked one. Two attributes that link the same pair count
  // once.
  std::set<std::pair<Object, Object>> links;
  for (Object record : AllOf(drafting)) {
    for (const auto& [attribute, names] : kLinks) {
      for (Object linked : Linked(record, attribute.c_str())) {
        // An empty entry is no failure, and it does not count as a link either.
        if (linked == nullptr) continue;
        // What is allowed depends on the attribute alone, whatever record has it.
        EXPECT_TRUE(names.contains(NameOf(linked)))
            << NameOf(record) << "." << attribute << ": " << NameOf(linked);
        links.emplace(record, linked);
      }
    }
  }
  // This needs a pass of its own: a father may come later in the block than its record, and its
  // links would not be known yet.
  for (Object record : AllOf(drafting)) {
    const std::string name = NameOf(record);
    SCOPED_TRACE(name);
    ExpectNamedProperties(record);
    if (name == "catalogManager") continue;
    // An Activity must have the type Boolean, while a DrwText, which the table lacks, must have
    // the type DrwText.
    EXPECT_EQ(OrEmpty(CKvSpecObject::GetLateTypeName(record)),
              kTypes.contains(name) ? kTypes.at(name) : name);
    if (name == "DrwStandard" || name == "View") continue;
    // The father comes first, as in the pairs gathered above. A link from some other record is not
    // enough.
    EXPECT_TRUE(links.contains({CKvSpecObject::GetFather(record), record}));
  }
}

void AnnotatedFile::ExpectSoundFeatures() const {
  for (Object feature : AllOf(features)) ExpectNamedProperties(feature);
  const Objects sets = Features("CATTPSSet");
  ASSERT_EQ(sets.size(), 1U);
  for (Object annotation : Listed(sets[0], "SetBloc")) {
    SCOPED_TRACE(NameOf(annotation));
    EXPECT_TRUE(kDrawn.contains(NameOf(RecordOf(annotation))));
    // An annotation that lists no surface passes.
    for (Object surface : Listed(annotation, "TTRSBloc")) {
      EXPECT_EQ(ClassOf(surface), "CATMmrTTRS");
      const Objects components = Listed(surface, "Components");
      ASSERT_EQ(components.size(), 1U);
      EXPECT_EQ(ClassOf(components[0]), "CATMmrRGE");
    }
  }
  const Objects views = Listed(sets[0], "SetViewBloc");
  // A view may be listed repeatedly, so only different ones are counted: v1, v1, v2 agree with two
  // CATTPSView features.
  EXPECT_EQ(std::set(views.begin(), views.end()).size(), Features("CATTPSView").size());
  for (Object view : views) EXPECT_EQ(NameOf(RecordOf(view, "ViewBloc")), "View");
  // Compared as sequences: each capture once, in the order in which the features block has them.
  EXPECT_EQ(Listed(sets[0], "SetCaptureBloc"), Features("CATTPSCapture"));
}

}  // namespace norvlumo::testing
