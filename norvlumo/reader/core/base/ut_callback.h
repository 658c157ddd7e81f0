// Prints what visitors tell of a traversal, one line an event, indented by its depth. It also keeps the stack
// of open levels, by which the traversal counts and stops.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "norvlumo/reader/core/base/ut_string.h"

class CUtCallback {
public:
  enum class Output : std::int32_t { kNone = 0, kStream = 1, kFormatted = 2 };
  static constexpr std::int32_t kMostLevels = 50;

  explicit CUtCallback(Output output) : output_(output) {}
  virtual ~CUtCallback() = default;

  virtual void Start(const CUtString& name);
  virtual void End(const CUtString& name);
  virtual void StartPreprocess();
  virtual void EndPreprocess();
  virtual void StartProcess();
  virtual void EndProcess();
  virtual void StartPart(const CUtString& name);
  virtual void EndPart(const CUtString& name);
  virtual void VisitEntity(const CUtString& name);
  virtual void StartEntity(const CUtString& name);
  virtual void EndEntity(const CUtString& name);
  virtual std::int32_t Reset();

  // The index of the new level; kMostLevels when no more can be opened.
  std::int32_t PushLevel(std::int32_t id);
  void PopLevel();
  // The number of open levels.
  std::int32_t CountVisit();
  void RequestStop() { stop_ = true; }
  bool IsStopRequested() const { return stop_; }

protected:
  bool stop_ = false;  // for the callbacks of hosts

private:
  struct Level {
    std::int32_t id = 0;
    std::int32_t visits = 0;
  };

  void PrintIndented(const char* event, const CUtString& name) const;
  void PrintLine(const std::string& line) const;

  std::int32_t depth_ = 0;
  Output output_;
  std::int32_t levelCount_ = 0;
  std::array<Level, kMostLevels> levels_;
};
