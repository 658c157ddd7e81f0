// All that a host includes to read documents. WholeDocument is the place to begin.
#pragma once

#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_options.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/spec/part_product_info.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/loader/document_loader.h"
#include "norvlumo/reader/manager/kv_manager.h"
#include "norvlumo/reader/manager/reader_interface.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
