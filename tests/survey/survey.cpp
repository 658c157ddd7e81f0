/*
 * Builds one JSON report per document in two passes. The first opens the path as a WholeDocument
 * and puts general questions to it; the probe result it returns picks the second pass, which opens
 * the questions for that kind. Both write into the same Report, whose keys and problems pile up
 * until Finish joins them. A separate search turns a folder into a sorted list of paths to survey.
 */
#include "tests/survey/survey.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <filesystem>
#include <utility>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

bool HasDocumentExtension(const std::filesystem::path& file) {
  constexpr std::string_view kExtensions[] = {".catpart",    ".catshape",    ".catproduct",
                                              ".catdrawing", ".catmaterial", ".cgr"};
  // Only the last extension counts, in any letter case: "a.CATPart" matches, "a.CATPart.bak" does
  // not.
  std::string extension = file.extension().string();
  for (char& letter : extension) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return std::ranges::count(kExtensions, extension) > 0;
}

// The file as it is, whatever its kind.
::DocumentKind AskWholeDocument(const std::string& path, Report& report) {
  WholeDocument document(path);
  AskContainer(path, document, report);
  AskSpecObjects(document, report);
  AskBodies(document, report);
  AskLayerFilter(document);
  AskNaming(document, report);
  AskGeometry(document, report);
  AskCgr(document, report);
  AskMaterials(document, report);
  return static_cast<::DocumentKind>(document.GetProbe().result);
}

}  // namespace

void Report::Set(std::string_view key, Json value) { keys_.emplace_back(key, std::move(value)); }

// An empty list leaves no key at all, so a reader must take a missing key as "none".
void Report::Set(std::string_view key, Json::Array values) {
  if (!values.empty()) keys_.emplace_back(key, std::move(values));
}

void Report::Problem(std::string text) { problems_.emplace_back(std::move(text)); }

// Moves the contents out, so the report is spent afterwards. "problems" comes last and is present
// even when empty.
Json Report::Finish() && {
  keys_.emplace_back("problems", std::move(problems_));
  return std::move(keys_);
}

void Touch(const char* text) {
  // The volatile store keeps the compiler from dropping strlen, which reads the text up to its
  // terminator.
  [[maybe_unused]] volatile std::size_t length = text == nullptr ? 0 : std::strlen(text);
}

Json SurveyDocument(const std::string& path) {
  Report report;
  report.Set("file", path);
  // Then it is opened as what it is, the way hosts do.
  const ::DocumentKind kind = AskWholeDocument(path, report);
  using enum ::DocumentKind;
  if (kind == kPart || kind == kShape || kind == kCgr) AskPart(path, report);
  if (kind == kMaterial) AskMaterialDocument(path, report);
  if (kind == kProduct) AskProduct(path, report);
  if (kind == kDrawing) AskDrawing(path, report);
  return std::move(report).Finish();
}

std::vector<std::string> FindDocuments(const std::string& path) {
  std::error_code error;
  // With the error code, a missing path gives false instead of throwing, and is returned as it
  // stands.
  if (!std::filesystem::is_directory(path, error)) return {path};
  std::vector<std::string> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(
           path, std::filesystem::directory_options::skip_permission_denied)) {
    if (entry.is_regular_file(error) && HasDocumentExtension(entry.path()))
      files.push_back(entry.path().string());
  }
  // Directory iteration has no specified order.
  std::ranges::sort(files);
  return files;
}

}  // namespace norvlumo::testing
