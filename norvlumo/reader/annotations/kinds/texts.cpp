/*
 * Reads the links and stored strings of notes from named data blocks of the annotation's object.
 * Link count and link path share one list that is built once and kept, while the other getters
 * read their block on each call.
 */
#include "norvlumo/reader/annotations/kinds/texts.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/loader/document_contents.h"

using namespace norvlumo::tps;

namespace {

// Notes too may keep their links in the block of flag notes.
std::vector<const char*> LinkedPaths(const Object* note, const Context& context) {
  const Data own(note, "NoteObjectAttributeBloc");
  const Data links = own && GetAnnotationKind(note) == KvTPSKind::kNote ? own : Data(note, "FlagNoteBloc");
  std::vector<const char*> paths;
  for (std::int32_t i = 0; i < links.Ints(); ++i) {
    const char* path = CKvDocProp::FindLinkPath(context.document->GetDocProp(), links.Int(i));
    // Dropped links close the gap: if the second of three is left out, the count is 2 and index 1
    // gives the third.
    if (CKvDocProp::NamesFile(path)) paths.push_back(path);
  }
  return paths;
}

}  // namespace

CKv_ERROR CKvTPSLinkingText::GetLinkCount(std::int32_t& count) const {
  count = 0;
  return Guarded([&] {
    if (context_->document->GetDocProp() == nullptr) return CKV_OBJECT_MISSING;
    // Set only once the whole list is built, so an exception leaves it unset and the next call
    // tries again.
    if (!paths_) paths_ = LinkedPaths(object_, *context_);
    count = CountOf(*paths_);
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSLinkingText::GetLink(const char*& path, std::int32_t index) const {
  std::int32_t count = 0;
  const CKv_ERROR status = GetLinkCount(count);
  path = status == CKV_DONE ? ItemOr(*paths_, index) : nullptr;
  // Other failures of the count, such as missing document properties, also come out as
  // CKV_OUT_OF_RANGE, because the path is null then.
  return status == CKV_NOT_BUILT ? status : DoneIf(path != nullptr, CKV_OUT_OF_RANGE);
}

CKv_ERROR CKvTPSFlagNote::GetTextBlocString(std::string& text) const {
  return CopyText(Data(object_, "TextBloc").Text(0), text);
}

CKv_ERROR CKvTPSNOA::GetNoaFirstString(std::string& text) const {
  const Data note(object_, "NoaBloc");
  text.clear();
  return note ? CopyText(note.Text(0), text) : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSNOA::GetNoaSecondString(std::string& text) const {
  return CopyText(Data(object_, "NoaBloc").Text(1), text);
}

CKv_ERROR CKvTPSNOA::GetNoaType(std::int32_t& type) const {
  const Data note(object_, "NoaBloc");
  const bool isEnhanced = Data(object_, "NoaEnhancedBloc").Int(1) == 1;
  // Stored 1 gives 0, and stored 2 gives 1, or 2 if enhanced; anything else gives -1.
  type = ItemOr(std::array{-1, 0, isEnhanced ? 2 : 1}, note.Int(0), -1);
  return note ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSNOA::GetNoaEditText(std::string& text) const {
  text.clear();
  // A missing "NoaBloc" passes this test, so that it is reported as a missing attribute below.
  if (std::int32_t type = 0; GetNoaType(type) == CKV_DONE && type != 0) return CKV_NOTHING;
  const Data note(object_, "NoaBloc");
  // The note's own ids come first; the edit block serves only a note that has none.
  const Data listing = note && note.Ids() == 0 ? Data(object_, "NoaEditBloc") : note;
  if (listing.Ids() == 0) return listing ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
  const Object* literal = context_->Literal(listing.Id(0));
  return literal == nullptr ? CKV_OBJECT_MISSING : CopyText(TextOfLiteral(literal), text);
}

CKv_ERROR CKvTPSNOA::GetNoaEditFlag(bool& flag) const {
  const Data edit(object_, "NoaEditBloc");
  // The default of -1 keeps a missing number from reading as 0, which would set the flag.
  flag = edit.Int(0, -1) == 0;
  return edit ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSNOA::GetNoaEnhancedFlag(bool& flag) const {
  const Data enhanced(object_, "NoaEnhancedBloc");
  flag = enhanced.Int(0) == 1;
  return enhanced ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}
