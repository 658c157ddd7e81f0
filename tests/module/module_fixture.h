// Documents as the work document of a session whose log and journal a test can read.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <utility>

#include "norvlumo/api/session.h"
#include "norvlumo/format/release.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/session_state.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

class ModuleTest : public ::testing::Test {
protected:
  ModuleTest() {
    CCatiaV5Session::InitializeV5Session();
    g_pSessionLog = std::fopen(folder_.File("session.log").c_str(), "w");
  }
  ~ModuleTest() override {
    std::fclose(std::exchange(g_pSessionLog, nullptr));
    WorkOn(*FindSessionDocument(0));
    CCatiaV5Session::TerminateV5Session();
  }

  void WorkOn(CCatiaV5File& document) { CCatiaV5Session::m_dsV5Write = &document; }
  // The session's own object, which hands every call on to the work document.
  CCatV5Module& Module() { return *FindSessionDocument(0); }

  // What was logged since the last call.
  std::string Log() {
    std::fflush(g_pSessionLog);
    const std::string log = ReadWholeFile(folder_.File("session.log"));
    return log.substr(std::exchange(logged_, log.size()));
  }

  // The work document's journal goes on, and ends with the call that gives its entries.
  void StartJournal() {
    CCatiaV5File& document = WorkDocument();
    ASSERT_EQ(document.OpenJournal(document, folder_.File("j.xml").c_str(), nullptr), 0);
  }
  std::string Journal() {
    WorkDocument().CloseJournal();
    const std::string journal = ReadWholeFile(folder_.File("j.xml"));
    const std::string head = "</NORVLUMOVersion>";
    const std::size_t start = journal.find(head) + head.size();
    return journal.substr(start, journal.rfind("</") - start);
  }
  static std::string Entry(const std::string& type, int id, const std::string& text) {
    return "<Entity1 Type = \"" + type + "\">\n<EID>" + std::to_string(id) + "</EID>\n" + text +
           " \n</Entity1>";
  }

  ScratchDirectory folder_;

private:
  std::size_t logged_ = 0;
};

// A part whose bodies stand in its tables only, without their records.
class PartTest : public ModuleTest {
protected:
  PartTest() {
    part_.release = kR20;
    WorkOn(part_);
  }

  // The body's feature is ten times its number.
  int AddBody(BodyKind kind) {
    Body body;
    body.kind = kind;
    body.featureId = 10 * (part_.GetBodyCount() + 1);
    return part_.bodies.Add(body);
  }

  CCatV5Part part_{folder_.File("part.CATPart"), ""};
};

}  // namespace norvlumo::testing
