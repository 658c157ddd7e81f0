// What a traversal reports to: it opens and closes levels, counts its visits, and asks whether to stop. The
// events are for the host's own visitors, which a CKvVisitorFactory makes: this class prints them as an
// indented trace. A host installs one in the part, or its own that it derives.
#pragma once

#include <cstdint>
#include <memory>

#include "norvlumo/api/export.h"

class CUtCallback;

class NORVLUMO_API CKvCallback {
public:
  // 1 prints to the standard output stream, 2 with formatted output; any other mode is silent.
  explicit CKvCallback(std::int32_t outputMode = 1);
  virtual ~CKvCallback();

  virtual void Start(const char* name);
  virtual void End(const char* name);
  virtual void StartPreprocess();
  virtual void EndPreprocess();
  virtual void StartProcess();
  virtual void EndProcess();
  virtual void StartPart(const char* name);
  virtual void EndPart(const char* name);
  virtual void VisitEntity(const char* name);
  virtual void StartEntity(const char* name);
  virtual void EndEntity(const char* name);
  // Closes all levels and takes back a request to stop.
  virtual std::int32_t Reset();

  // A level is one list of entries that the traversal walks. At most 50 are open.
  std::int32_t PushLevel(std::int32_t entryCount);
  void PopLevel();
  std::int32_t CountVisit();
  // The traversal ends after the entity that it is visiting.
  void RequestStop();
  bool IsStopRequested() const;

private:
  std::unique_ptr<CUtCallback> printer_;
};
