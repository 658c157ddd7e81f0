// Texts, and the two kinds of notes, which are texts with links to other documents.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"

// All that have a text in a frame: those here, welds and captures.
class NORVLUMO_API CKvTPSFramedText : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  // Done also without a text: then there is no formatted one, and the style is the default.
  using CKvTPSAnnotation::GetTextData;
};

class NORVLUMO_API CKvTPSText final : public CKvTPSFramedText {
public:
  using CKvTPSFramedText::CKvTPSFramedText;
};

// Links that lead nowhere are left out. Each of the others gives the path of its file, or its address as it
// is stored where no such file is there. They stay the document's.
class NORVLUMO_API CKvTPSLinkingText : public CKvTPSFramedText {
public:
  using CKvTPSFramedText::CKvTPSFramedText;

protected:
  CKv_ERROR GetLinkCount(std::int32_t& count) const;
  CKv_ERROR GetLink(const char*& path, std::int32_t index) const;

private:
  mutable std::optional<std::vector<const char*>> paths_;  // found on first use
};

class NORVLUMO_API CKvTPSFlagNote final : public CKvTPSLinkingText {
public:
  using CKvTPSLinkingText::CKvTPSLinkingText;
  using CKvTPSLinkingText::GetLink;
  using CKvTPSLinkingText::GetLinkCount;

  // The hidden text.
  CKv_ERROR GetTextBlocString(std::string& text) const;
};

// A note object attribute. Its name is the stored one.
class NORVLUMO_API CKvTPSNOA final : public CKvTPSLinkingText {
public:
  using CKvTPSLinkingText::CKvTPSLinkingText;

  CKv_ERROR GetNoaFirstString(std::string& text) const;
  // The hidden text.
  CKv_ERROR GetNoaSecondString(std::string& text) const;
  // 0 shows the text of the next question, 1 and 2 have none; else -1.
  CKv_ERROR GetNoaType(std::int32_t& type) const;
  CKv_ERROR GetNoaEditText(std::string& text) const;
  CKv_ERROR GetNoaEditFlag(bool& flag) const;
  CKv_ERROR GetNoaEnhancedFlag(bool& flag) const;
  CKv_ERROR GetLinkedDocumentCount(std::int32_t& count) const { return GetLinkCount(count); }
  CKv_ERROR GetLinkedDocumentPath(std::int32_t index, const char*& path) const {
    return GetLink(path, index);
  }
};
