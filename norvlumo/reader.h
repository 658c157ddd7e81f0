// All that a host includes to read documents. WholeDocument is the place to begin.
#pragma once

#include "norvlumo/reader/core/container_options.h"
#include "norvlumo/reader/core/container_streams.h"
#include "norvlumo/reader/core/data_block.h"
#include "norvlumo/reader/core/document_loader.h"
#include "norvlumo/reader/core/kv_exception.h"
#include "norvlumo/reader/core/kv_manager.h"
#include "norvlumo/reader/core/part_product_info.h"
#include "norvlumo/reader/core/reader_interface.h"
#include "norvlumo/reader/core/spec_block.h"
#include "norvlumo/reader/core/std_block.h"
#include "norvlumo/reader/core/whole_document.h"
