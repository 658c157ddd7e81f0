// A session from its first call on, as a host that starts its process finds it.
#pragma once

#include "norvlumo/api/module.h"
#include "norvlumo/api/session.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo::testing {

class RunningSession {
public:
  RunningSession() {
    g_bEntityInterfaceMode = 1;
    g_nLastDocSerial = g_nCurrentDocSerial = 0;
    CCatiaV5Session::InitializeV5Session();
    Module().CloseV5File(-1);
  }
  ~RunningSession() { CCatiaV5Session::TerminateV5Session(); }
  RunningSession(const RunningSession&) = delete;
  RunningSession& operator=(const RunningSession&) = delete;

  CCatV5Module& Module() const { return *CCatiaV5Session::GetSessionObject(); }
};

}  // namespace norvlumo::testing
