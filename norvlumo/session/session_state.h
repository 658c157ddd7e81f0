// The state of the running session. It is process-wide, and unguarded but for the list of open documents:
// session mode is for one thread at a time, and what works behind interfaces changes nothing else here.
// Session operations stand in norvlumo/module/session.cpp.
#pragma once

#include <cstdint>
#include <cstdio>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "norvlumo/api/values/documents.h"
#include "norvlumo/format/release.h"

class CCatiaV5File;
class CKvManager;

// A registered document. The session owns those that were created in session mode; a linked material document
// belongs to the document that links to it.
struct RegisteredDocument {
  CCatiaV5File* document = nullptr;
  std::unique_ptr<CCatiaV5File> owned;
};

// Documents by id. Id 0 is the session's own bare document.
extern std::map<int, RegisteredDocument>& g_mapDocuments;
extern int g_nCurrentDocSerial;              // id of the work document, 0 when none
extern int g_nLastDocSerial;                 // last id given out; never reused
extern std::FILE* g_pSessionLog;             // null when logging is off
extern int g_nSessionInitCount;              // starts of the log; 0 while it has never been opened
extern std::uint8_t g_bEntityInterfaceMode;  // 1 until the first CreateV5File, then 0 for good
extern CKvManager* g_pKvManager;             // the reader

// The next document of a kind is announced by an initialisation call and made by CreateV5File. Only a
// document that was made uses its announcement up.
extern std::uint8_t g_bPartInitialized;
extern KvWV5Rx g_nPartRelease;
extern KvWBodyProp& g_DefaultBodyProp;
extern std::uint8_t g_bProductInitialized;
extern KvWV5Rx g_nProductRelease;
extern std::uint8_t g_bCgrInitialized;
extern KvWV5Rx g_nCgrOption;
extern std::uint8_t g_bCgrOption;
extern struct RefusedKinds {
  bool part, product, cgr;
} g_refusedKinds;  // by CreateV5File, from a refused announcement on, until it is forgotten
extern std::uint8_t g_bProcessScenes;  // 2 once a creation was refused: then they can be announced again
extern bool g_bAnnouncementYields;     // to the next one, which takes its place

// The document registered under exactly that id, or null.
CCatiaV5File* FindSessionDocument(int id);

namespace norvlumo {

// The document that module operations act on; throws when no session runs.
CCatiaV5File& WorkDocument();

// All that are open, also behind interfaces, and so in any thread. A document is noted once its place and its
// release are there to stay.
void NoteOpenDocument(CCatiaV5File& document);
void ForgetOpenDocument(const CCatiaV5File& document);
// The release of the one that takes a file's place: of several the first.
std::optional<Release> FindOpenRelease(const std::string& place);

// Registers a document under the next id and makes it the work document. Gives the id.
int RegisterDocument(std::unique_ptr<CCatiaV5File> document);

// Scenes are announced for a product, whatever is made before it.
void UseUpAnnouncement(bool isProduct);

}  // namespace norvlumo
