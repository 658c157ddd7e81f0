// Every value that a host hands over or receives.
#pragma once

#include "norvlumo/api/values/cgr.h"
#include "norvlumo/api/values/clouds.h"
#include "norvlumo/api/values/documents.h"
#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/api/values/views.h"
