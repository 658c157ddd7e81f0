// How documents end.
#include "norvlumo/api/session.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

CCatiaV5File::CCatiaV5File() { g_bCgrOption = 0; }

CCatiaV5File::~CCatiaV5File() { DetachEntities(); }
