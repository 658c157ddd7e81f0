// All that a host includes.
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/module.h"
#include "norvlumo/api/session.h"
#include "norvlumo/api/values.h"
