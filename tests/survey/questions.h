// The questions of the survey, a file for each subject. They use the exported interface only. Answers that no
// key takes are dropped: what counts is that each comes, and from memory that is the reader's to read.
#pragma once

#include <string>
#include <string_view>

#include "tests/survey/json.h"

class CKvDrwEntity;
class CKvDrwView;
class CKvNamedView;
class CKvPart;
class CKvProduct;
class CKvPublicationManager;
class CKvEntity;
class CKvSpecBlock;
class DocumentContents;
class EntityContext;
class WholeDocument;

namespace norvlumo::testing {

class Report {
public:
  // A key is left out where the document has nothing of the kind: an empty array sets none.
  void Set(std::string_view key, Json value);
  void Set(std::string_view key, Json::Array values);
  // Something that does not add up. What real documents do as a matter of course is a figure, not a problem.
  void Problem(std::string text);

  Json Finish() &&;

private:
  Json::Object keys_;
  Json::Array problems_;
};

// Reads a text to its end.
void Touch(const char* text);

// Of any kind of file.
void AskContainer(const std::string& path, WholeDocument& document, Report& report);
void AskSpecObjects(WholeDocument& document, Report& report);
void AskGeometry(EntityContext& document, Report& report);
void AskCgr(DocumentContents& document, Report& report);
void AskMaterials(const WholeDocument& document, Report& report);
void AskMaterialDocument(const std::string& path, Report& report);
void AskProduct(const std::string& path, Report& report);
void AskBodies(EntityContext& document, Report& report);
void AskLayerFilter(WholeDocument& document);
void AskNaming(const WholeDocument& document, Report& report);
void AskNamesOfCell(const CKvEntity& cell);
void AskEverything(CKvSpecBlock& block);

// Of a part or CGR file, and of what products have, too. These may be null.
void AskPart(const std::string& path, Report& report);
void AskPart(CKvPart& part, Report& report);
void AskAnnotations(CKvPart& part, Report& report);
void AskAnnotations(const CKvProduct& product, Report& report);
void AskClouds(CKvPart& part, Report& report);
void AskNamedView(const CKvNamedView* view);
void AskPublications(const CKvPublicationManager* manager, Report& report);

// Of a drawing. The last gives the values of the view's dimensions.
void AskDrawing(const std::string& path, Report& report);
void AskDrawing(CKvDrwDocument& drawing, Report& report);
void AskDrawingEntity(const CKvDrwEntity& entity);
Json::Array AskViewAnnotations(const CKvDrwView& view);

}  // namespace norvlumo::testing
