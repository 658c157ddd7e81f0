/*
 * Turns traversal events into lines of text and keeps two independent counters: the print depth,
 * which start events raise and end events lower, and the stack of open levels. Each start
 * therefore needs its matching end, or the later lines are indented wrongly. Reset brings both
 * back to zero.
 */
#include "norvlumo/reader/core/base/ut_callback.h"

#include <cstdio>
#include <iostream>

void CUtCallback::PrintLine(const std::string& line) const {
  // Each line is flushed at once by endl. With kNone neither test holds and nothing is printed.
  if (output_ == Output::kStream) std::cout << line << std::endl;
  if (output_ == Output::kFormatted) std::printf("%s\n", line.c_str());
}

void CUtCallback::PrintIndented(const char* event, const CUtString& name) const {
  std::string line;
  for (std::int32_t level = 0; level < depth_; ++level) line += "| ";
  PrintLine(line + event + "<" + name.GetText() + ">");
}

void CUtCallback::Start(const CUtString& name) { PrintLine(std::string("Start<") + name.GetText() + ">"); }
void CUtCallback::End(const CUtString& name) { PrintLine(std::string("End<") + name.GetText() + ">"); }

void CUtCallback::StartPreprocess() {
  PrintLine("+-Start Preprocess");
  ++depth_;
}

void CUtCallback::EndPreprocess() {
  // The depth drops before printing, so that the indented lines of an end event align with their
  // start.
  --depth_;
  PrintLine("+-End Preprocess");
}

void CUtCallback::StartProcess() {
  PrintLine("+-Start Process");
  ++depth_;
}

void CUtCallback::EndProcess() {
  --depth_;
  PrintLine("+-End Process");
}

void CUtCallback::StartPart(const CUtString& name) {
  PrintIndented("+-Start Part", name);
  ++depth_;
}

void CUtCallback::EndPart(const CUtString& name) {
  --depth_;
  PrintIndented("+-End Part", name);
}

void CUtCallback::VisitEntity(const CUtString& name) { PrintIndented("|-Entity", name); }

void CUtCallback::StartEntity(const CUtString& name) {
  PrintIndented("+-Start Entity", name);
  ++depth_;
}

void CUtCallback::EndEntity(const CUtString& name) {
  --depth_;
  PrintIndented("+-End Entity", name);
}

std::int32_t CUtCallback::Reset() {
  // The stored levels can stay, since PushLevel overwrites an entry before it is used again. The
  // output choice is kept as well.
  depth_ = 0;
  stop_ = false;
  levelCount_ = 0;
  return 0;
}

std::int32_t CUtCallback::PushLevel(std::int32_t id) {
  // Valid indices run from 0 to 49, so 50 cannot be mistaken for one.
  if (levelCount_ == kMostLevels) return kMostLevels;
  levels_[static_cast<std::size_t>(levelCount_)] = {id, 0};
  return levelCount_++;
}

void CUtCallback::PopLevel() {
  if (levelCount_ > 0) --levelCount_;
}

std::int32_t CUtCallback::CountVisit() {
  // Only the innermost open level is credited with the visit.
  if (levelCount_ > 0) ++levels_[static_cast<std::size_t>(levelCount_ - 1)].visits;
  return levelCount_;
}
