// All that a host includes.
#pragma once

#include "norvlumo/api/cgr_document.h"
#include "norvlumo/api/entities/line.h"
#include "norvlumo/api/entities/point.h"
#include "norvlumo/api/export.h"
#include "norvlumo/api/extension.h"
#include "norvlumo/api/module.h"
#include "norvlumo/api/part_document.h"
#include "norvlumo/api/product_document.h"
#include "norvlumo/api/session.h"
#include "norvlumo/api/values.h"
#include "norvlumo/journal/log_file.h"
