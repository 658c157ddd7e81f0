/*
 * Checks how JournalAttribute tells one attribute of an entity: the entry is named after the class
 * and the attribute together, and the value stands inside a tag.
 */
#include "norvlumo/journal/attribute_entries.h"

#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

using AttributeEntries = JournalTest;

// A publication stands in the first text, which leaves the second, and its line, empty.
TEST_F(AttributeEntries, HaveTheirPlaceInTheFirstOrSecondText) {
  JournalAttribute(document, "CKvWLine3D", kColorAttribute, 9, KvWColor{1, 2, 3});
  ExpectEntry("CKvWLine3DCOLOR", 9, "<COLOR>1,2,3</COLOR>");
  JournalAttribute(document, "CKvWLine3D", kVisibilityAttribute, 9, kHiddenValue);
  ExpectEntry("CKvWLine3DVISIBILITY", 9, "<VISIBILITY>HIDDEN</VISIBILITY>");
  JournalAttribute(document, "CKvWLine3D", kPublicationAttribute, 9, "P");
  ExpectEntry("CKvWLine3DPublication", 9, "<PubName>P</PubName>\n");
  // In the second text the value is the last thing of the entry, so the line break seen above is
  // gone.
  JournalAttribute(document, "CKvWFace", kPublicationAttribute, 9, "P", TextSlot::kSecond);
  ExpectEntry("CKvWFacePublication", 9, "<PubName>P</PubName>");
  document.CloseJournal();
  // With the journal closed, the call only has to return; no entry is expected.
  JournalAttribute(document, "CKvWLine3D", kLayerAttribute, 9, 2);
}

}  // namespace
}  // namespace norvlumo::testing
