// Switches of the work document as a whole: its visualisation, its journal.
#include "norvlumo/journal/log_file.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"
