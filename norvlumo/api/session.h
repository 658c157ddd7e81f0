// The session: the frame around everything that a host does with the library.
#pragma once

#include "norvlumo/api/export.h"

class CCatV5Module;

// A host starts the session, works on documents through its module, and ends it.
class NORVLUMO_API CCatiaV5Session {
public:
  CCatiaV5Session() = delete;

  static int InitializeV5Session();
  // The module, which hands most calls on to the work document. It is the same until the session ends; null
  // while none runs.
  static CCatV5Module* GetSessionObject();
  // Makes a document the work document, by its id; 0 is the session's own object. -5003 for an unknown id.
  static int SetWorkPart(int id);
  // Writes and closes the open documents of session mode. 0, or the code of the first that failed.
  static int TerminateV5Session();

  static CCatV5Module* m_dsV5Write;
};

// The library's version and its date.
extern "C" NORVLUMO_API const char* CKvGetNORVLUMOVersion();

// The folder for temporary files; without one the environment decides.
NORVLUMO_API void CKvWSetTemporaryDir(const char* path);
