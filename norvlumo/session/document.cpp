/*
 * Holds what documents of all kinds share: telling the kind from a path, switching visualization,
 * keeping the journal and choosing the outermost container. The journal pointer is the state that
 * its methods share: entries are written only while it is set, and a failed opening or a close
 * clears it.
 */
#include "norvlumo/session/document.h"

#include <algorithm>
#include <array>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/session/document_files.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/session_state.h"

using norvlumo::FileExtension;

FileExtension GetDocumentKind(std::string_view path) {
  constexpr std::array<std::pair<std::string_view, FileExtension>, 5> kExtensions = {{
      {".CATPART", FileExtension::kPart},
      {".CATPRODUCT", FileExtension::kProduct},
      {".MODEL", FileExtension::kModel},
      {".CGR", FileExtension::kCgr},
      {".CATMATERIAL", FileExtension::kMaterial},
  }};
  // Without a dot, rfind gives npos, which min turns into the length; the extension is then empty
  // and the kind unknown. Capitals make the comparison ignore case.
  const std::string extension = norvlumo::InCapitals(path.substr(std::min(path.rfind('.'), path.size())));
  for (const auto& [known, kind] : kExtensions) {
    if (extension == known) return kind;
  }
  return FileExtension::kUnknown;
}

void CCatiaV5File::SetVisualization(bool on) {
  visualization = on;
  // The session's document, number 0, has to follow, or the two would disagree.
  if (CCatiaV5File* session = FindSessionDocument(0)) session->visualization = on;
  if (IsPart()) {
    cgrRelease = release;
    embeddedVisualization = on;
  }
}

void CCatiaV5File::DetachEntities() {
  reference_ = nullptr;
  ClearEntities();
}

// ---- Journal ----

int CCatiaV5File::OpenJournal(CCatiaV5File& document, const char* journalPath, const char* documentPath) {
  // The path of the given document goes before that of this object.
  const std::string& fileName = document.path.empty() ? path : document.path;
  std::string namingPath;
  std::string filePath;
  if (norvlumo::HasText(journalPath)) {
    namingPath = filePath = journalPath;
  } else if (!fileName.empty()) {
    namingPath = fileName;
  } else if (journalPath != nullptr) {
    // An empty journal path is refused if no file name is known; only a null one may fall back on
    // documentPath.
    return codes::kJournalRefused;
  } else if (documentPath != nullptr) {
    namingPath = documentPath;
  } else {
    return codes::kBadPath;
  }
  if (journalPath == nullptr) filePath = SplitPath(namingPath).WithExtension(".xml");

  std::string rootName = norvlumo::JournalRootName(namingPath);
  // A journal already open at this path stays open and just gets the new root name, so it is not
  // started again.
  if (document.journal != nullptr && document.journal->Path() == filePath) {
    document.journal->SetRootName(std::move(rootName));
    return 0;
  }
  // Tested before the present journal is touched, which therefore survives a path that cannot be
  // written.
  if (!norvlumo::platform::CanWriteFile(filePath)) return codes::kJournalNotWritable;
  if (document.journal == nullptr) document.journal = std::make_unique<norvlumo::JournalFile>();
  if (document.journal->Open(filePath, std::move(rootName))) return 0;
  document.journal = nullptr;
  return codes::kJournalNotWritable;
}

void CCatiaV5File::WriteJournalEntity(std::string_view type, int id, std::string_view first,
                                      std::string_view second) {
  if (journal != nullptr) journal->WriteEntry(type, id, first, second);
}

int CCatiaV5File::CloseJournal() {
  journal = nullptr;
  return 1;
}

// The text begins inside a tag, with the count and the closing quote of an attribute, so the
// caller must have written the tag up to there. With null texts only that beginning is returned.
std::string CCatiaV5File::BuildAnnotationTextXml(int count, const KvWText* texts) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string xml = std::to_string(count) + "\">\n";
  for (int i = 0; i < count && texts != nullptr; ++i) {
    const std::string_view text = norvlumo::TextOrEmpty(texts[i].text);
    const std::string tag = "Text" + std::to_string(i + 1);
    xml += "<" + tag + " Symbol = \"" + (texts[i].isSymbol ? "YES" : "NO") + "\">";
    for (const unsigned char byte : text) {
      // Only symbol texts are escaped: byte 176 becomes \xB0. Other texts keep their bytes as they
      // are.
      if (texts[i].isSymbol && (byte < 32 || byte >= 128)) {
        xml += {'\\', 'x', kDigits[byte >> 4], kDigits[byte & 15]};
      } else {
        xml += static_cast<char>(byte);
      }
    }
    xml += "</" + tag + ">\n";
  }
  return xml;
}

// ---- Write steps ----

int CCatiaV5File::BeginWrite() { return 0; }
int CCatiaV5File::WriteContent() { return 0; }
int CCatiaV5File::WriteMainContainers() { return 1; }
int CCatiaV5File::WriteOptionalContainers() { return 1; }

// A document that is neither part nor product gets the container of materials.
const norvlumo::ContainerClass& CCatiaV5File::OutermostContainer() const {
  if (IsPart()) return norvlumo::part_containers::kApplication;
  return IsProduct() ? norvlumo::product_containers::kProduct : norvlumo::material_containers::kMaterials;
}
