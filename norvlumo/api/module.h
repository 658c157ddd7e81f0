// CCatV5Module, the interface through which a host works on documents. CCatiaV5Session::GetSessionObject
// gives the session's module. Hosts call it by the position of its operations: their order never changes.
//
//   module.InitializeCATPart(&firstBody, KvWV5Rx(9), false);
//   const int id = module.CreateV5File("Bracket.CATPart", false);
//   CKvWPoint3D().CreateEntity({1, 2, 3}, "Corner");
//   module.CloseV5File(id);
//
// An operation returns 0, a positive id or a count, and a negative code of result_codes.h when it fails. Most
// act on the work document. What a host hands in stays its own. Lengths are millimetres, paths and texts
// UTF-8; the ranges of attributes are those of entities/entity.h. Documents are created under any name with
// slashes, but only under an ASCII name after a backslash (else -5002).
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CKvWCATCgr;
class CKvWCATPart;
class CKvWCATProduct;

// The operations of this class do nothing and return 0; the library's documents override them. Microsoft's
// compilers give overloads their places in the reverse order, so they see them declared that way.
class NORVLUMO_API CCatV5Module {
public:
  CCatV5Module() = default;
  virtual ~CCatV5Module() = default;

  // Documents in session mode: announced by an initialisation call, created by file name, closed by id. The
  // extension tells the kind (else -5000). Creation gives the id, and the new document is the work document.
  // With `existing` it takes the place of a file (else -6240) and keeps its identifier, without which
  // products that link to that file lose it. Closing writes the file: id 0 is the work document, -1 all. It
  // gives 1, but 0 for -1 and for an id without a document. A product links to the files of its components as
  // they are when it is closed. So a new part or product is closed before it is added (else -5108), and one
  // in the place of a file before the product that holds it, or with it by -1: else that one links to the
  // older file, and may lose it.
  // One document is announced at a time: two announcements in a row refuse its creation (-6011 to -6013)
  // until the host announces anew. After any other refused creation the host creates again without
  // announcing, or announces anew.
#ifdef _MSC_VER
  virtual int CreateV5File(const char* fileName, bool existing);
  virtual int CreateV5File(const char* fileName, const char* journalPath, int& journalResult, bool existing);
#else
  virtual int CreateV5File(const char* fileName, const char* journalPath, int& journalResult, bool existing);
  virtual int CreateV5File(const char* fileName, bool existing);
#endif
  // No call gives a document up, but a close that fails: tried again, it gives 0, and the document is lost.
  // Closing another document leaves the work document as it is; after its own close there is none, until
  // CCatiaV5Session::SetWorkPart names one.
  virtual int CloseV5File(int id);

  // Components of a product and their overrides. A component is another part or product of no later release
  // than this one (else -5103; of a document that is open in the place of a file its own release counts), or
  // a file of another format: .cgr, .model, .igs or .stp. Adding gives its id. Parent 0 is the product; the
  // only other parents, and the only components that take product properties, are .cgr, .model and .igs
  // files. Each look of a component can be set once; a material hides its colour, and so does one of its
  // part.
  virtual int AddExistingComponent(const char* path, const KvWTransform* placement, int parentComponent);
  virtual int SetComponentColor(int component, const KvWColor& color);
  virtual int SetComponentVisibility(int component, KvWVisibility visibility);
  virtual int SetComponentTransparency(int component, const int& transparency);
  virtual int SetComponentLineType(int component, const int& lineType);
  virtual int SetComponentLineThickness(int component, const int& thickness);

  // The document as a whole.
  // A part shows what is made after this call, and bodies whose picture comes after it.
  virtual int EnableVisualization();
  // One that does not hold all that the document shows is replaced.
  virtual int SetBoundingSphere(const KvWBoundingSphere& sphere);
  // Shows or hides layers that the part has. -5007 when some are unknown: the filter is made of the others.
  virtual int CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility);
  // Once for a document, else -5018. Nothing is taken with a material whose analysis the release lacks
  // (-6101). A KvWMaterialAsLink may name a material that follows; if none does, there is no material.
  virtual int SetFileProperties(const KvWFileProperties& properties);
  virtual int SetDefaultPlanesOff();
  virtual int CreateV5LogFile(const char* journalPath);
  // These two and InitializeCATCGR announce the next document; without that it is for V5R10. A part
  // tessellated by this call is of V5R19 or later; EnableVisualization has it done in every release.
  virtual int InitializeCATPart(KvWBodyProp* properties, KvWV5Rx release, bool visualization);
  virtual int InitializeCATProduct(KvWV5Rx release);
  // Announces that the next product has scenes.
  virtual int ProcessScenes();
  // Gives the body's number. SetCurrentBody lets it receive what follows: until then that goes into the body
  // that was current before, and the new one stays empty, whatever its name and looks. The part's first body
  // has 1; a geometrical set has 2, beside an empty PartBody. Parent 0 is the part. Properties outside their
  // ranges are mended in place.
  //
  // Geometrical sets take their own kind alone. From V5R14 on hybrid bodies take ordered sets, and ordered
  // sets take both of these. A part body stands in no other, and takes none.
  virtual int CreateCurrentBody(KvWBodyProp* properties, int parentBody);
  virtual int SetCurrentBody(int body);
  virtual int InitializeCATCGR(KvWV5Rx release, bool representationMode);
  // The names may be null. -5019 for a number outside 0 to 999; the other layers are made.
  virtual int CreateLayers(int count, const int* numbers, const char* const* names);
  virtual int GetDatumElementID(const char* label);
#ifdef _MSC_VER
  virtual int CreateNamedView(KvWPartNamedView* view);
  virtual int CreateNamedView(KvWProductNamedView* view);
#else
  virtual int CreateNamedView(KvWProductNamedView* view);
  virtual int CreateNamedView(KvWPartNamedView* view);
#endif
  virtual int SetComponentMaterial(int component, KvWMaterialGeneric* material);
  virtual int CreateSection(KvWSectionPlane* plane);

  // Sub-components: the parts of an existing component. Their looks can be set again. -1 takes one away, also
  // one that the component's file gives. From V5R14 on all that is not set here follows that file.
  // GetSubCompData lists all levels as the component's file has them: a product inside it as it was when that
  // file was last saved. The names are those that the parts had when they were placed, not those of
  // instances: several may have one. FreeSubCompData releases the lists.
  virtual int GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids);
  virtual int FreeSubCompData(int count, char*** names, int** levels, int** ids);
  virtual int SetSubCompColor(int component, int subComponent, const KvWColor& color);
  virtual int SetSubCompTransparency(int component, int subComponent, const int& transparency);
  virtual int SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility);
  virtual int SetSubCompLineType(int component, int subComponent, const int& lineType);
  virtual int SetSubCompLineThickness(int component, int subComponent, const int& thickness);

  // Preview, texts, memory. A document takes one preview (else -5502), the bytes of an image file: JPEG in
  // real documents.
  virtual int SetPreview(const char* bytes, int count);
  // From UTF-16 without surrogates, else -6250. Gives the number of bytes, which KvWMemoryFree releases.
  virtual int ConvertUnicodeToUTF8String(const unsigned short* text, unsigned char*& utf8);
  virtual int KvWMemoryFree(void** memory);
  // 0, or -6251 for a text that documents cannot hold.
  virtual int ValidateUTF8String(const unsigned char* text);

  // Scenes, selection sets, captures, publications. A scene takes the assembly as it is at this call.
  virtual int CreateScene(const KvWScene* scene);
  virtual int CreateSelectionSet(const char* name);
  virtual int CreateCapture(const KvWCapture* capture);
  // A capture takes what the part has; for the rest the answer is -6001, or -1 for annotations. These count
  // from 1 over the whole part, in the order in which they were set, also by SetAnnotation of module and
  // part, which gives 0.
  virtual int UpdateCaptureWithBodies(int capture, int count, const int* bodies);
  virtual int UpdateCaptureWithAnnotations(int capture, int count, const int* annotations);
  virtual int PublishBody(int body, const char* name);
  // Without the display properties: a component's look has calls of its own.
  virtual int SetComponentProductProp(int component, const KvWFileProperties* properties);
  // A name that a sibling has already gets a number: "Wheel", "Wheel_2".
  virtual int SetComponentInstanceName(int component, const char* name);
  // The matrix is relative to what holds the sub-component, not to the product.
  virtual int SetSubCompTransformationMatrix(int component, int subComponent, const KvWTransform* matrix);

  // Documents in document-interface mode: the host works through the object it receives, which owns the
  // document. Closing ends that object, also when the file cannot be written, and sets the pointer to null.
  virtual int CreateV5CATPart(KvWPartOpt* options, CKvWCATPart*& part);
  virtual int CreateV5CATProduct(KvWProdOpt* options, CKvWCATProduct*& product);
  virtual int CreateV5Cgr(KvWCgrOpt* options, CKvWCATCgr*& cgr);
  virtual int CloseV5CATPart(CKvWCATPart*& part);
  virtual int CloseV5CATProduct(CKvWCATProduct*& product);
  virtual int CloseV5CATCgr(CKvWCATCgr*& cgr);

  // Parameters, annotations, materials. A document takes its parameters in one set (else -13000). One whose
  // magnitude the release lacks is left out.
  virtual int SetParameterDetails(const KvWParameterSet& parameters);
#ifdef _MSC_VER
  virtual int SetAnnotation(KvWDrwText* annotation);
  virtual int SetAnnotation(KvWDrwFlagNote* annotation);
  virtual int SetAnnotation(KvWDrwNoteObjectAttribute* annotation);
  virtual int SetAnnotation(KvWDrwGeometricalTolerance* annotation);
  virtual int SetAnnotation(KvWDrwRoughness* annotation);
  virtual int SetAnnotation(KvWDrwDatumElement* annotation);
  virtual int SetAnnotation(KvWDrwDatumTarget* annotation);
#else
  virtual int SetAnnotation(KvWDrwDatumTarget* annotation);
  virtual int SetAnnotation(KvWDrwDatumElement* annotation);
  virtual int SetAnnotation(KvWDrwRoughness* annotation);
  virtual int SetAnnotation(KvWDrwGeometricalTolerance* annotation);
  virtual int SetAnnotation(KvWDrwNoteObjectAttribute* annotation);
  virtual int SetAnnotation(KvWDrwFlagNote* annotation);
  virtual int SetAnnotation(KvWDrwText* annotation);
#endif
  virtual int SetDefaultCameraView(KvWCamera* camera);
  // One material document, from V5R19; it is written when its part or product is closed. Each needs one of
  // its own: a file of that name is replaced, and links of other documents to it are lost. -5000 for the name
  // of another kind of document.
  virtual int CreateLinkedMaterialDoc(const char* path);
  // Gives the id that a KvWMaterialAsLink names. Only the first material can go to the first body (-6108).
  virtual int AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody);
  virtual int SetBodyLevelParameter(const KvWParameter& parameter, int body);
};
