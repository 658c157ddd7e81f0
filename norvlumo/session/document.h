// CCatiaV5File, the base of every document that the library writes. It holds what all kinds share: options,
// output file, spec streams, registries, journal. Parts, products, CGR and material documents derive from it
// and override the write steps. The module interface is implemented here once for all kinds; each operation
// acts on the session's work document, not on the object that it was called on.
#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/module.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_stream.h"
#include "norvlumo/records/plain_text.h"
#include "norvlumo/records/word_sum.h"
#include "norvlumo/session/content_flags.h"
#include "norvlumo/session/display_names.h"
#include "norvlumo/session/document_files.h"
#include "norvlumo/session/document_geometry.h"
#include "norvlumo/session/document_registries.h"
#include "norvlumo/session/drafting_content.h"
#include "norvlumo/session/journal_file.h"
#include "norvlumo/session/output_file.h"
#include "norvlumo/session/temporary_stream.h"
#include "norvlumo/session/visual_record.h"

class CCatV5Material;

namespace norvlumo {

enum class DocumentKind { kCgr = -1, kPart = 0, kProduct = 1, kMaterial = 2, kNone = 99 };

// What a file's extension says. A numbering of its own: 3 is a CGR file here and 2 a file that is never
// written.
enum class FileExtension { kUnknown = -1, kPart = 0, kProduct = 1, kModel = 2, kCgr = 3, kMaterial = 4 };

// Parts of earlier releases hold no tessellation.
inline constexpr Release kFirstVisualizationRelease = kR19;

}  // namespace norvlumo

// The kind of document by the extension of its path, in any letter case.
norvlumo::FileExtension GetDocumentKind(std::string_view path);

class CCatiaV5File : public CCatV5Module,
                     public DocumentFiles,
                     public DocumentGeometry,
                     public DocumentRegistries {
public:
  CCatiaV5File();
  ~CCatiaV5File() override;
  CCatiaV5File(const CCatiaV5File&) = delete;
  CCatiaV5File& operator=(const CCatiaV5File&) = delete;

  // ---- What the document is ----

  norvlumo::DocumentKind kind = norvlumo::DocumentKind::kNone;
  int setUpStatus = 0;  // negative when the document could not be set up
  std::string path;     // the document's file
  norvlumo::Release release = norvlumo::kR10;
  norvlumo::Release cgrRelease = norvlumo::kR10;
  bool cgrOption = false;              // a CGR document built from representation collections
  std::atomic<bool> visualization{};   // geometry is tessellated, too
  bool embeddedVisualization = false;  // a part holds its tessellation as a CGR document of its own
  bool processesScenes = false;        // product
  bool defaultPlanesOff = false;       // part
  norvlumo::ContentFlags content;

  bool IsPart() const { return kind == norvlumo::DocumentKind::kPart; }
  bool IsProduct() const { return kind == norvlumo::DocumentKind::kProduct; }
  bool IsCgr() const { return kind == norvlumo::DocumentKind::kCgr; }
  bool IsVisualizationEnabled() const { return visualization; }
  // Also sets the switch of the session's own document, from which the parts of session mode take it over.
  void SetVisualization(bool on);

  // What entities hold of their document. It ends when the document is written; their handles stay.
  std::weak_ptr<CCatiaV5File> Reference() const { return reference_; }
  void DetachEntities();

  // The identifier of the document in a file, 32 hex digits, by which other documents link to it. 0, or -1
  // when the file holds none.
  static int ReadExistingDocumentId(std::string_view path, std::string& identifier);

  // ---- What its host gave it once ----

  std::optional<KvWFileProperties> fileProperties;
  std::vector<std::uint8_t> preview;
  std::vector<KvWParameter> parameters;  // the document's parameter set
  KvWBoundingSphere boundingSphere;
  std::deque<CgrVisualRecord> visualRecords;  // how its entities look, while they are tessellated
  norvlumo::TemporaryStream meshStream;       // the bulk of their meshes; a part opens it for the first

  // Both keep copies of their own, of what has been checked before.
  void StoreFileProperties(const KvWFileProperties& given);
  void CopyParameterSet(const KvWParameterSet& set);

  // ---- What it is written from, and to ----

  norvlumo::SpecStreams specStreams;
  norvlumo::TemporaryStream geometryStream;
  norvlumo::WordSum geometrySum;       // of that stream
  std::uint32_t lastGeometryId = 114;  // of the last record header written, from which the next is told apart
  norvlumo::OutputFile output;
  std::atomic<CCatiaV5File*> nextOpen{};  // in the list of the open documents

  // ---- Links, identifiers, running numbers ----

  norvlumo::DocumentLinks links;
  norvlumo::DocumentIdentity identity;
  norvlumo::DisplayNames aliases;  // of features
  norvlumo::DisplayNames viewNames;
  int namedViewCount = 0;

  // That in which all others stand.
  const norvlumo::ContainerClass& OutermostContainer() const;

  norvlumo::FeatureStream FeaturesIn(norvlumo::SpecStream& stream) {
    return {stream, release, identity, links};
  }

  // ---- Linked material document ----

  std::unique_ptr<CCatV5Material> linkedMaterial;
  int linkedMaterialId = -1;  // in the session's registry, when it is registered there
  std::string linkedMaterialPath;
  std::string linkedMaterialIdentifier;
  std::uint32_t linkedMaterialDate = 0;            // of its objects
  std::map<int, std::string> closedMaterialNames;  // its host can close it first; links to it still hold
  // Null for an id that is none of its materials.
  const std::string* GetLinkedMaterialName(int id) const;

  // ---- Journal ----

  std::unique_ptr<norvlumo::JournalFile> journal;  // null while the journal is off
  int cloudPosition = 0;  // of the last cloud that was created; the journal tells clouds apart by it

  bool IsJournalOn() const { return journal != nullptr; }
  // Opens the journal of a document, named after the given path or the document's file. It ends the journal
  // that the document had. 0, or a negative code.
  virtual int OpenJournal(CCatiaV5File& document, const char* journalPath, const char* documentPath);
  void WriteJournalEntity(std::string_view type, int id, std::string_view first, std::string_view second);
  int CloseJournal();
  // The texts of an annotation as journal elements, to stand after an opening tag such as <Name Size = "
  static std::string BuildAnnotationTextXml(int count, const KvWText* texts);

  // Materials and 3D annotations of a part (id 0) or of the entity with that geometry id. Always 0.
  int LogMaterial(const KvWMaterialGeneric& material, int id, bool toLinkedFile = false);
  int LogMaterialLinkToFirstBody(int material);
  int LogDatumElement(const KvWDrwDatumElement& element, int id);
  int LogDatumTarget(const KvWDrwDatumTarget& target, int id);
  int LogFlagNote(const KvWDrwFlagNote& note, int id);
  int LogNoteObjectAttribute(const KvWDrwNoteObjectAttribute& note, int id);
  int LogGeomTolerance(const KvWDrwGeometricalTolerance& tolerance, int id);
  int LogRoughness(const KvWDrwRoughness& roughness, int id);
  int LogText(const KvWDrwText& text, int id);
  // Both as the host gave them.
  int LogCapture(const KvWCapture& capture);
  int LogPartNamedView(const KvWPartNamedView& view, int id);

  // ---- The visible text of 3D annotations, as RTF ----

  // Texts, flag notes, captures, tolerance values and the fields of roughness symbols.
  static std::string BuildAnnotationTextRtf(const KvWTextProperties& properties, int count,
                                            const KvWText* texts);
  // The lay symbol of a roughness annotation, which knows one symbol font only.
  static std::string BuildRoughnessRtf(const KvWTextProperties& properties,
                                       const std::vector<KvWText>& texts);
  // A datum target: its symbol, then the upper text above the dimension. Either text may be null.
  static std::string BuildDatumTargetRtf(const KvWTextProperties& properties, const KvWText (&texts)[2],
                                         KvWDrwDatumTargetSymbolType symbol);

  // The encoder that nearly every record needs, for the operations of documents to call by its bare name.
  static std::string EncodeInteger(std::int32_t value) { return norvlumo::EncodeInteger(value); }

  // ---- Assembly steps ----

  norvlumo::DraftingContent drafting;
  // Products and material documents hold their spec stream inside "Data". The streams in front of it tell its
  // size, a multiple of 8 bytes, so that it must be composed before they are written.
  std::uint32_t innerStreamSize = 0;

  // Each composes one of the streams that describe a document and appends it to the file. They give the
  // number of bytes; -1 when there is nothing to write.
  int WriteFormatContainer();
  int WriteGesTolerContainer();
  int WriteIndexeContainer();
  int WriteContainerTable();        // "Data", up to the spec stream where it holds one
  int WriteProductContainerList();  // the rest of "Data" of a product
  int WriteProjectContainer();
  int WriteProjectHeaderContainer();
  int WriteTimeStampContainer();
  int WriteStorageProperty1Container();
  int WriteDocPropertyContainer();
  int WritePropertySetsContainer();
  int WriteStorageProperty2Container();
  int WritePreviewBlock();
  int WriteDefaultViewSpec();  // the data of the document default camera
  void WriteStorageLists();    // of the document's own storages
  // Those that follow the document property stream, up to the directory.
  void WriteLastContainers();

  // ---- Write steps, in the order in which a document is written ----

  virtual int BeginWrite();
  virtual int WriteContent();
  virtual int WriteMainContainers();
  virtual int WriteOptionalContainers();
  virtual int WriteContainerDirectory();

  // Runs the write steps, then those of the linked material document, puts both files in place and closes the
  // journal. 1, or the code of what failed; then the document's files are closed all the same, and an earlier
  // file of that name stays as it was.
  int WriteAndCloseDocument();
  // An operation that changes the document has ended in the middle, so that it can no longer be written.
  bool isTorn = false;
  // Closes a document of the session by its id. 0 for an unknown id.
  static int CloseDocument(int id);

  // ---- Module interface ----

  // Documents in session mode: announced by an initialisation call, created by file name, closed by id.
  int CreateV5File(const char* fileName, const char* journalPath, int& journalResult, bool existing) override;
  int CreateV5File(const char* fileName, bool existing) override;
  int CloseV5File(int id) override;

  // Components of a product and their overrides.
  int AddExistingComponent(const char* path, const KvWTransform* placement, int parentComponent) final;
  int SetComponentColor(int component, const KvWColor& color) final;
  int SetComponentVisibility(int component, KvWVisibility visibility) final;
  int SetComponentTransparency(int component, const int& transparency) final;
  int SetComponentLineType(int component, const int& lineType) final;
  int SetComponentLineThickness(int component, const int& thickness) final;

  // The document as a whole.
  int EnableVisualization() override;
  int SetBoundingSphere(const KvWBoundingSphere& sphere) override;
  int CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility) override;
  int SetFileProperties(const KvWFileProperties& properties) override;
  int SetDefaultPlanesOff() override;
  int CreateV5LogFile(const char* journalPath) override;
  int InitializeCATPart(KvWBodyProp* properties, KvWV5Rx release, bool visualization) override;
  int InitializeCATProduct(KvWV5Rx release) override;
  int ProcessScenes() override;
  int CreateCurrentBody(KvWBodyProp* properties, int parentBody) override;
  int SetCurrentBody(int body) override;
  int InitializeCATCGR(KvWV5Rx release, bool option) override;
  int CreateLayers(int count, const int* numbers, const char* const* names) override;
  int GetDatumElementID(const char* label) override;
  int CreateNamedView(KvWProductNamedView* view) override;
  int CreateNamedView(KvWPartNamedView* view) override;
  int SetComponentMaterial(int component, KvWMaterialGeneric* material) override;
  int CreateSection(KvWSectionPlane* plane) override;

  // Sub-components: the parts of an existing component.
  int GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids) final;
  int FreeSubCompData(int count, char*** names, int** levels, int** ids) override;
  int SetSubCompColor(int component, int subComponent, const KvWColor& color) final;
  int SetSubCompTransparency(int component, int subComponent, const int& transparency) final;
  int SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility) final;
  int SetSubCompLineType(int component, int subComponent, const int& lineType) final;
  int SetSubCompLineThickness(int component, int subComponent, const int& thickness) final;

  // Preview, texts, memory.
  int SetPreview(const char* bytes, int count) override;
  int ConvertUnicodeToUTF8String(const unsigned short* text, unsigned char*& utf8) override;
  int KvWMemoryFree(void** memory) override;
  int ValidateUTF8String(const unsigned char* text) override;

  // Scenes, selection sets, captures, publications.
  int CreateScene(const KvWScene* scene) override;
  int CreateSelectionSet(const char* name) override;
  int CreateCapture(const KvWCapture* capture) override;
  int UpdateCaptureWithBodies(int capture, int count, const int* bodies) override;
  int UpdateCaptureWithAnnotations(int capture, int count, const int* annotations) override;
  int PublishBody(int body, const char* name) override;
  int SetComponentProductProp(int component, const KvWFileProperties* properties) final;
  int SetComponentInstanceName(int component, const char* name) final;
  int SetSubCompTransformationMatrix(int component, int subComponent, const KvWTransform* matrix) final;

  // Documents in document-interface mode: the host works through the object it receives, which owns the
  // document.
  int CreateV5CATPart(KvWPartOpt* options, CKvWCATPart*& part) override;
  int CreateV5CATProduct(KvWProdOpt* options, CKvWCATProduct*& product) override;
  int CreateV5Cgr(KvWCgrOpt* options, CKvWCATCgr*& cgr) override;
  int CloseV5CATPart(CKvWCATPart*& part) override;
  int CloseV5CATProduct(CKvWCATProduct*& product) override;
  int CloseV5CATCgr(CKvWCATCgr*& cgr) override;

  // Parameters, annotations, materials.
  int SetParameterDetails(const KvWParameterSet& parameters) override;
  int SetAnnotation(KvWDrwDatumTarget* annotation) override;
  int SetAnnotation(KvWDrwDatumElement* annotation) override;
  int SetAnnotation(KvWDrwRoughness* annotation) override;
  int SetAnnotation(KvWDrwGeometricalTolerance* annotation) override;
  int SetAnnotation(KvWDrwNoteObjectAttribute* annotation) override;
  int SetAnnotation(KvWDrwFlagNote* annotation) override;
  int SetAnnotation(KvWDrwText* annotation) override;
  int SetDefaultCameraView(KvWCamera* camera) override;
  int CreateLinkedMaterialDoc(const char* path) override;
  int AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody) override;
  int SetBodyLevelParameter(const KvWParameter& parameter, int body) override;

private:
  // Its file is complete then, and not yet in place.
  int WriteDocument();
  int CloseLinkedMaterialDocument();
  void ReleaseLinkedMaterial();
  void ClearDocumentTables();

  // The next announcement finds none before it.
  static void ForgetAnnouncement();

  std::shared_ptr<CCatiaV5File> reference_{this, [](CCatiaV5File*) {}};
};
