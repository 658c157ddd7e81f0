/*
 * Reads one typed data block from a spec stream and answers questions about its values. ReadValues
 * takes the name and the type name, has ClassifyType turn the latter into a number, and leaves the
 * remaining content to a DataBlockLayoutReader. Values live in two parts, Lists and Details, which
 * are allocated when first asked for through the Ensure methods. The static getters read through
 * ListsOf and DetailsOf, which put a shared empty part in place of an absent one, so a null block
 * or a block without values needs no test in each getter.
 */
#include "norvlumo/reader/core/spec/spec_data_block.h"

#include <string_view>
#include <unordered_map>

#include "norvlumo/format/lasting.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/spec/spec_data_block_layouts.h"
#include "norvlumo/reader/core/spec/spec_stream.h"

using norvlumo::CountOf;
using norvlumo::ElementAt;

namespace {

// Pairs a type name, as it stands in the stream, with the number that typeCode_ takes for it.
struct DataBlockType {
  std::int32_t code;
  // Views a string literal, which lives as long as the program; the lookup map in ClassifyType can
  // therefore use these views as keys without copying.
  std::string_view name;
};

// No row may have the code 0, because ClassifyType gives that to names that are not listed. The
// order of rows has no effect on the lookup, but of two rows with one name the first would win.
constexpr DataBlockType kTypes[] = {
    {-502, "SetPath"},
    {-303, "CATEarlyBox2DData"},
    {-200, "CATEarlyBoxData"},
    {-104, "CATEarlyExternalData"},
    {-37, "CATTPSDimTolGeneralStringData"},
    {-36, "CATTPSSetRatioData"},
    {-35, "CATTPSViewRatioData"},
    {-34, "CATTPSIsADefaultAnnot"},
    {-29, "CATTPSCapturePartInstAndBodyData"},
    {-28, "CATTPSCaptureView3DData"},
    {-27, "CATTPSDimTolGeneralData"},
    {-26, "CATTPSCameraCache"},
    {-25, "TTRSLocalAxis"},
    {-24, "CATTPSCaptureV4ViewIndexData"},
    {-23, "CATTPSCaptureV4IndexData"},
    {-22, "RGEGSMCurve"},
    {-21, "CATTasStatValues"},
    {-20, "CATTasSDSampleMVData"},
    {-19, "CATTPSDirectionsData"},
    {-18, "CATTasSDSnedecorData"},
    {-17, "CATTasSDPoissonData"},
    {-16, "CATTasSDPearsonData"},
    {-15, "CATTasSDConstantData"},
    {-14, "CATTasSDUniformData"},
    {-13, "CATTasSDNormalData"},
    {-12, "CATTPSDeviationTypeData"},
    {-11, "CATTPSViewTransfData"},
    {-10, "CATTPSCATIAReleaseData"},
    {-9, "TTRSGeomCGMIdPart"},
    {-8, "TTRSGeomCGMId"},
    {-7, "CATIAReleaseBloc"},
    {-6, "CATTPSFlagNoteData"},
    {-5, "CATTPSTargetLabelData"},
    {-4, "CATTPSStatusData"},
    {-3, "CATTPSTextData"},
    {-2, "RGEBlocMath"},
    {-1, "RGEInteger"},
    {1, "RGESpecObject"},
    {2, "RGEComponent"},
    {3, "CATTPSSetData"},
    {4, "CATTPSSetViewData"},
    {5, "CATTPSTTRSData"},
    {6, "CATTPSAnnotData"},
    {7, "CATTPSDatumData"},
    {8, "CATTPSCkeData"},
    {9, "CATTPSDimVisu"},
    {10, "CATTPSViewData"},
    {11, "CATTPSDimVisuData"},
    {12, "CATTPSTolUnitBasisData"},
    {13, "CATTPSDimensionData"},
    {14, "CATTPSFrameData"},
    {15, "CATTPSFrameBoxData"},
    {16, "CATTPSShiftedProfData"},
    {17, "CATTPSFeaturesData"},
    {18, "CATTPSCaptureData"},
    {19, "CATTPSCaptureViewData"},
    {20, "CATTPSCaptureCGData"},
    {21, "CATTPSTTRSViewData"},
    {22, "CATTPSNoaData"},
    {23, "CATTPSNoaEditData"},
    {24, "CATTPSCGManagerBodyData"},
    {25, "CATTasSDSampleMVCompData"},
    {26, "CATTPSGenerativeDimData"},
    {27, "TTRSRespec"},
    {28, "CATTPSSetCaptureData"},
    {29, "CATTPSDimOrientedData"},
    {30, "CATTPSAssociatedBasicDimData"},
    {31, "CATTPSDefaultAnnot"},
    {32, "CATTPSExtractionViewData"},
    {33, "CATTPSNoaEnhancedData"},
    {34, "CATTPSDimThreadPitchData"},
    {35, "CATTPSAnnotDataUpgrade01"},
    {36, "CATTPSViewDataUpgrade01"},
    {37, "CATTPSCaptureViewDataUpgrade01"},
    {38, "CATTPSCaptureDataUpgrade01"},
    {39, "CATTPSCapturePartInstAndBodyDataUpgrade01"},
    {40, "CATTPSFlagNoteDataUpgrade01"},
    {50, "CATTPSCapturedCapture"},
    {51, "CATTPSCaptureViewModeData"},
    {52, "CATTPSExtLinkCaptureCGData"},
    {53, "CATTPSViewTSData"},
    {54, "CATTPSGenerativeDimExtLinkData"},
    {101, "CATEarlyGenDataEvol"},
    {102, "CATEarlyExternalDataEvol"},
    {103, "CATEarlyExternalDataEvol2"},
    {105, "CATEarlyGenItem"},
    {106, "CATDrwExternalLink"},
    {107, "CATEarlyHRVData"},
    {125, "CATEarlyShapeData"},
    {126, "CATGenDimEarlyData"},
    {127, "CATTransfoData"},
    {128, "CATMathPlaneData"},
    {129, "PComponent"},
    {130, "PSpecObject"},
    {131, "PBoolean"},
    {132, "PSpecObjectList"},
    {133, "CATEarlyTransfoStableData"},
    {201, "CATEarlyGenPointData"},
    {202, "CATEarlyGenPointData2"},
    {501, "Set"},
    {503, "SetObject"},
    {1001, "CATTPSToleranceData"},
    {1002, "CATTPSToleranceWiDRFData"},
    {1003, "CATTPSTargetData"},
    {1004, "CATTPSDeviationData"},
    {1005, "CATTPSDeviationCorrelatedData"},
    {1006, "BasicEasy"},
    {1007, "CATTPSAnnotationTasData"},
    {1008, "CATTPSDistancePtPtData"},
};

// Turns the pointer from ElementAt into a plain value. Calls with nullptr as the missing value
// must name T, since it can't be deduced from a const char* and a nullptr together.
template <typename T>
T ValueOr(const T* element, T missing) {
  return element == nullptr ? missing : *element;
}

}  // namespace

// Needs typeName_ to be set already. The result is 0 for a missing name, a long one and one that
// is not in the table, so 0 alone does not tell these apart.
void CKvSpecDataBlock::ClassifyType() {
  // Built on the first call and then shared by all blocks; the language lets just one thread
  // initialize a function's static.
  static const norvlumo::Lasting codes = [] {
    std::unordered_map<std::string_view, std::int32_t> byName;
    for (const DataBlockType& type : kTypes) byName.emplace(type.name, type.code);
    return byName;
  }();
  // The null test has to come first: a null pointer must not be turned into the string_view that
  // find expects. Long names skip the lookup altogether.
  const auto found =
      typeName_ == nullptr || CKvSpecStream::IsLong(typeName_) ? codes->end() : codes->find(typeName_);
  typeCode_ = found == codes->end() ? 0 : found->second;
}

// Answers false when the content can't be read. Whatever was read up to then stays in the block:
// after a failure in the layout, the name, type name and type code are still set.
bool CKvSpecDataBlock::ReadValues(CKvSpecStream& stream) {
  // Stands outside the try, so an exception from here would go to the caller and not become a
  // false.
  stream.Remaining();
  DataBlockLayoutReader reader(*this, stream);
  try {
    // The two strings follow each other in the stream, so these reads can't be swapped, and the
    // reader continues where they end.
    name_ = stream.ReadString();
    typeName_ = stream.ReadString();
    // Done before the reader goes on, as it works on this block and should find the code in place.
    ClassifyType();
    // Decided by the presence of a name and not by the code: a block with an unlisted type name
    // has code 0 and still goes to ReadTyped.
    if (typeName_ == nullptr) {
      reader.ReadUntyped();
    } else {
      reader.ReadTyped();
    }
    return true;
  } catch (const CKvException&) {
    // Only CKvException and what derives from it ends here; other exceptions, such as a failed
    // allocation, pass through.
    return false;
  }
}

// Makes the details first if need be, since the offsets hang from them. Asking for offsets thus
// leaves the block with details as well.
CKvSpecDataBlock::Offsets& CKvSpecDataBlock::EnsureOffsets() {
  std::unique_ptr<Offsets>& offsets = EnsureDetails().offsets;
  if (!offsets) offsets = std::make_unique<Offsets>();
  return *offsets;
}

// Later calls return the same object, so a reference from an earlier call stays good.
CKvSpecDataBlock::Lists& CKvSpecDataBlock::EnsureLists() {
  if (!lists_) lists_ = std::make_unique<Lists>();
  return *lists_;
}

CKvSpecDataBlock::Details& CKvSpecDataBlock::EnsureDetails() {
  if (!details_) details_ = std::make_unique<Details>();
  return *details_;
}

// The empty instance is shared by all blocks and handed out as const, so no caller can put values
// into it.
const CKvSpecDataBlock::Lists& CKvSpecDataBlock::ListsOf(const CKvSpecDataBlock* block) {
  static const Lists kNone;
  return block == nullptr || !block->lists_ ? kNone : *block->lists_;
}

const CKvSpecDataBlock::Details& CKvSpecDataBlock::DetailsOf(const CKvSpecDataBlock* block) {
  static const Details kNone;
  return block == nullptr || !block->details_ ? kNone : *block->details_;
}

const char* CKvSpecDataBlock::GetName(const CKvSpecDataBlock* block) {
  return block == nullptr ? nullptr : block->name_;
}
const char* CKvSpecDataBlock::GetTypeName(const CKvSpecDataBlock* block) {
  return block == nullptr ? nullptr : block->typeName_;
}

std::int32_t CKvSpecDataBlock::GetIntCount(const CKvSpecDataBlock* block) {
  return CountOf(ListsOf(block).integers);
}
std::int32_t CKvSpecDataBlock::GetInt(const CKvSpecDataBlock* block, std::int32_t index) {
  // A stored number equal to kNotFound looks the same as a missing one; GetIntCount tells which
  // indexes exist.
  return ValueOr(ElementAt(ListsOf(block).integers, index), norvlumo::kNotFound);
}
const CKvSpecDataBlock::Tag* CKvSpecDataBlock::GetTag(const CKvSpecDataBlock* block, std::int32_t index) {
  // Points into the block's own list and is null where there is no such element.
  return ElementAt(ListsOf(block).tags, index);
}
std::int32_t CKvSpecDataBlock::GetDoubleCount(const CKvSpecDataBlock* block) {
  return CountOf(ListsOf(block).doubles);
}
double CKvSpecDataBlock::GetDouble(const CKvSpecDataBlock* block, std::int32_t index) {
  return ValueOr(ElementAt(ListsOf(block).doubles, index), norvlumo::kMissingReal);
}
std::int32_t CKvSpecDataBlock::GetStringCount(const CKvSpecDataBlock* block) {
  return CountOf(ListsOf(block).strings);
}
const char* CKvSpecDataBlock::GetString(const CKvSpecDataBlock* block, std::int32_t index) {
  return ValueOr<const char*>(ElementAt(ListsOf(block).strings, index), nullptr);
}
std::int32_t CKvSpecDataBlock::GetBufferCount(const CKvSpecDataBlock* block) {
  return CountOf(DetailsOf(block).buffers);
}
const CKvByteBuffer* CKvSpecDataBlock::GetBuffer(const CKvSpecDataBlock* block, std::int32_t index) {
  return ElementAt(DetailsOf(block).buffers, index);
}
std::int32_t CKvSpecDataBlock::GetObjectIdCount(const CKvSpecDataBlock* block) {
  return CountOf(DetailsOf(block).objectIds);
}
std::int32_t CKvSpecDataBlock::GetObjectId(const CKvSpecDataBlock* block, std::int32_t index) {
  // Missing ids are -1 here and in GetLinkId, while GetInt uses kNotFound.
  return ValueOr(ElementAt(DetailsOf(block).objectIds, index), -1);
}
std::int32_t CKvSpecDataBlock::GetLinkIdCount(const CKvSpecDataBlock* block) {
  return CountOf(DetailsOf(block).linkIds);
}
std::int32_t CKvSpecDataBlock::GetLinkId(const CKvSpecDataBlock* block, std::int32_t index) {
  return ValueOr(ElementAt(DetailsOf(block).linkIds, index), -1);
}
std::int32_t CKvSpecDataBlock::GetLinkTextCount(const CKvSpecDataBlock* block) {
  return CountOf(DetailsOf(block).linkTexts);
}
const char* CKvSpecDataBlock::GetLinkText(const CKvSpecDataBlock* block, std::int32_t index) {
  return ValueOr<const char*>(ElementAt(DetailsOf(block).linkTexts, index), nullptr);
}
const CKvByteBuffer* CKvSpecDataBlock::GetSetBuffer(const CKvSpecDataBlock* block) {
  const auto& buffer = DetailsOf(block).setBuffer;
  // Gives the address of the buffer held in the details, so the pointer is good only as long as
  // the block keeps them.
  return buffer ? &*buffer : nullptr;
}
bool CKvSpecDataBlock::GetSecondLinkFlag(const CKvSpecDataBlock* block) {
  // The flag is a member of the block itself and needs neither lists nor details.
  return block != nullptr && block->secondLink_;
}

// Compares whole values, not bits: 24, which is 8 and 16 together, gives "Unknown". The result is
// never null and need not be freed.
const char* GetAccessModeName(std::int32_t mode) {
  return mode == 8 ? "PRIVATE" : mode == 16 ? "PUBLIC" : mode == 32 ? "MANDATORY" : "Unknown";
}

// As with the access modes, only single values have a name, so 3 (1 and 2 together) gives
// "Unknown", as does 0.
const char* GetDirectionName(std::int32_t direction) {
  return direction == 1 ? "SP_IN" : direction == 2 ? "SP_OUT" : direction == 4 ? "SP_NEUTRAL" : "Unknown";
}
