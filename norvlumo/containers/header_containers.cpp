/*
 * Composes the small streams that describe a document. A method here builds its bytes, hands them
 * to its own object with AddStream(), then registers that object with the document and returns 0.
 * "GesToler", "Indexe" and "Data" each make the container table anew, so the lengths in the first
 * fit the other two only while the document gives the same table.
 */
#include "norvlumo/containers/header_containers.h"

#include <chrono>
#include <cstdio>
#include <utility>

#include "norvlumo/containers/container_table.h"
#include "norvlumo/containers/project_marks.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/session/document.h"

using norvlumo::ByteBuffer;
using norvlumo::ProjectMarks;

namespace {

// The release matters for parts alone; what is neither a part nor a product counts as a material
// document.
ProjectMarks MarksOf(const CCatiaV5File& document) {
  if (document.IsPart()) return ProjectMarks::OfPart(document.release);
  return document.IsProduct() ? ProjectMarks::OfProduct() : ProjectMarks::OfMaterialDocument();
}

constexpr std::size_t kToleranceSize = 1540;
// What "GesToler" counts as its size.
constexpr std::uint32_t kToleranceRecord = 1568;

}  // namespace

int CFormat::Write(CCatiaV5File& document) {
  ByteBuffer buffer;
  // The fifth number tells the byte order of the streams after this one: least significant first.
  buffer.Hex("5EF4AC01").U32(1).U32(0xF0).U32(2).U32(2);
  buffer.U32(MarksOf(document).Count());
  AddStream("Format", buffer.Take());
  document.AddHeaderContainer(norvlumo::kFormatContainer, *this);
  return 0;
}

int CGesToler::Write(CCatiaV5File& document) {
  const norvlumo::ContainerTable table = norvlumo::MakeContainerTable(document);
  const std::uint32_t dataEnd = table.dataWords + 1;
  const std::uint32_t indexEnd = table.indexWords + 1;
  const std::uint32_t fromR11 = document.release >= norvlumo::kR11 ? 0x2001 : 0;
  // Pairs of offset and value. Both lengths stand twice, at 12 and 28 and at 16 and 32. The values
  // are 32 bits wide, so the one at 48 ends where the double at 52 begins.
  const std::pair<std::size_t, std::uint32_t> numbers[] = {
      {0, kToleranceRecord}, {12, dataEnd}, {16, indexEnd}, {20, 1},   {24, 1},  {28, dataEnd},
      {32, indexEnd},        {36, 1},       {40, 1},        {48, 191}, {64, 1},  {852, 1},
      {896, fromR11},        {912, 3},      {1260, 5},      {1264, 5}, {1268, 9}};
  constexpr std::size_t kTolerances = 1076;
  constexpr double tolerances[] = {0.1,   0.001, 100000.0, 1e-6, 1e-6, 0.03,   20.0,   0.01, 0.1,
                                   0.004, 0.001, 1e-12,    1.0,  1.0,  1000.0, 1188.0, 840.0};

  ByteBuffer buffer;
  // The full length comes first, since the patches go into bytes that are already there; places
  // not named below stay 0.
  buffer.Zeros(kToleranceSize);
  for (const auto& [offset, value] : numbers) buffer.Patch(offset, value);
  for (const std::size_t offset : {52, 932, 964}) buffer.Patch(offset, 1.0);
  buffer.Patch(497, std::uint8_t{0x53});
  // The 17 doubles end at 1076 + 17 * 8 = 1212, ahead of the number at 1260, so at most six more
  // would fit.
  for (std::size_t offset = kTolerances; const double tolerance : tolerances) {
    buffer.Patch(offset, tolerance);
    offset += sizeof tolerance;
  }
  AddStream("GesToler", buffer.Take());
  document.AddHeaderContainer(norvlumo::kGesTolerContainer, *this);
  return 0;
}

int CIndexe::Write(CCatiaV5File& document) {
  AddStream("Indexe", norvlumo::MakeContainerTable(document).index);
  document.AddHeaderContainer(norvlumo::kIndexeContainer, *this);
  return 0;
}

int CData::Write(CCatiaV5File& document) {
  AddStream("Data", norvlumo::MakeContainerTable(document).dataBeforeStream);
  document.AddHeaderContainer(norvlumo::kDataContainer, *this);
  return 0;
}

// Takes the other half of the table that Write() uses, and registers it as a property container,
// not among the header ones.
int CData::WriteContainerList(CCatiaV5File& product) {
  AddStream("Data", norvlumo::MakeContainerTable(product).dataAfterStream);
  product.AddPropertyContainer(norvlumo::kContainerListContainer, *this);
  return 0;
}

int CProject::Write(CCatiaV5File& document) {
  AddStream("Project", MarksOf(document).Project());
  document.AddHeaderContainer(norvlumo::kProjectContainer, *this);
  return 0;
}

int CProjectHeader::Write(CCatiaV5File& document) {
  AddStream("ProjectHeader", MarksOf(document).ProjectHeader());
  document.AddHeaderContainer(norvlumo::kProjectHeaderContainer, *this);
  return 0;
}

// The day of the save, such as "2021157": its year, and its place in the year from 1 on.
int CTimeStamp::Write(CCatiaV5File& document) {
  using namespace std::chrono;
  // The day is that of UTC, not of local time. floor() rounds down for times before 1970 too.
  const auto day = floor<days>(sys_seconds(seconds(document.identity.SavedAt())));
  const year inYear = year_month_day(day).year();
  char text[16];
  // 6 June 2021 is 156 days after 1 January, so with 1 added it is day 157. Early days keep three
  // digits: 5 January gives 005.
  std::snprintf(text, sizeof text, "%04d%03d", static_cast<int>(inYear),
                static_cast<int>((day - sys_days(inYear / January / 1)).count()) + 1);
  AddStream("TimeStamp", ByteBuffer().Text(norvlumo::EncodeMarks(text)).Take());
  document.AddHeaderContainer(norvlumo::kTimeStampContainer, *this);
  return 0;
}
