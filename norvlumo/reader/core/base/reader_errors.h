// Every code that the reader answers or keeps.
#pragma once

#include <cstdint>

// Results of the queries of documents and of the reader manager. Nested readers also throw them as the
// result of the operation at hand.
enum CKv_ERROR : std::int32_t {
  CKV_NOTHING = 0,  // nothing to hand out
  CKV_DONE = 1,
  CKV_NOT_APPLICABLE = 2,
  CKV_OUT_OF_RANGE = 3,
  CKV_OBJECT_MISSING = 4,  // also a required argument that is null
  CKV_ATTRIBUTE_MISSING = 5,
  CKV_NOT_BUILT = 7,  // an annotation or a piece of a drawing, also for want of memory
  CKV_SCOPE_MISSING = 8,
  CKV_TABLE_MISSING = 10,   // of a manikin's segments
  CKV_ITEM_NOT_BUILT = 10,  // an item of a drawing view that has no class
  CKV_OUT_OF_MEMORY = 11,
  CKV_EXCEPTION_CAUGHT = 12,
  CKV_VALUE_MISSING = 13,
  CKV_WRONG_VALUE = 16,  // of another kind or size
  CKV_HAS_SYMBOLS = 17,  // a text that is not to be read without its symbol flags
  CKV_NOT_OVERRIDDEN = 18,
  CKV_NOTHING_TO_RESOLVE = 19,  // also a question that does not apply to an object of this type
  CKV_NONE_ADDED = 20,          // search paths
  CKV_SOME_ADDED = 21,
  CKV_FILE_MISSING = 23,
  CKV_CONSTRUCTION_GEOMETRY = 25,  // what is annotated is no cell of the part
  CKV_NO_TANGENT = 30,
};

// What a document, or the reader as a whole, remembers of its first failure.
enum class ReaderError : std::uint32_t {
  kNone = 0,
  // Containers of a product document.
  kProductContainer = 1002,
  kProductAnnotations = 1004,
  kProductTtrs = 1005,
  kProductMaterials = 1006,
  kProductCameras = 1007,
  kProductWelds = 1008,
  kProductSections = 1009,
  kProductSimulations = 1010,
  kProductScenes = 1011,
  kProductWorkScenes = 1012,
  kProductWorkSceneProduct = 1013,
  kProductKnowledge = 1014,
  kProductStartupCamera = 1015,
  kProductStandards = 1016,
  kBrepContainer = 1101,
  // Containers of a part or drawing document.
  kPartProductContainer = 2001,
  kPartContainer = 2002,
  kDrawingContainer = 2003,
  kTtrsContainer = 2004,
  kMeasureContainer = 2005,
  kTechnoResultContainer = 2006,
  kMaterialContainer = 2007,
  kCameraContainer = 2008,
  kCgrData = 2009,  // gives way to any later code
  kSelectionSetContainer = 2012,
  kMaterialDocument = 2013,
  kStartupCameraContainer = 2014,
  kCgrAnnotations = 2015,
  // Operations of the reader.
  kOpenProduct = 2100,
  kProbe = 2101,
  kPreview = 2102,
  kOpenPart = 2103,
  kTypeByExtension = 2104,
  kEntityFeature = 2105,
  kRelease = 2106,
  kOpenContainerFile = 2107,
  kLastSaveVersion = 2108,
  kProductFileMissing = 2109,
  kDocumentProperties = 2110,
  kOpenDrawingOrMaterial = 3001,
  kPropertyStream = 4001,
};

// The first failure stays: a later one replaces only none or kCgrData, and kNone clears.
constexpr void KeepFirstError(ReaderError& kept, ReaderError error) {
  if (error == ReaderError::kNone || kept == ReaderError::kNone || kept == ReaderError::kCgrData)
    kept = error;
}
