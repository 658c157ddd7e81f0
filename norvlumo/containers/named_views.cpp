/*
 * Turns the host's cameras into entries of a document's view streams. Parts, products and the
 * default camera have a builder each, and these share the helpers that write the attributes and
 * pick the names. A stream starts with a catalog manager entry, which has to be appended before
 * the first camera. Names and types are spelled out at their first use and given by their number
 * in the stream's dictionary afterwards, so the order in which objects and attributes are added
 * decides what is written.
 */
#include "norvlumo/containers/named_views.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/feature_type.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"

using norvlumo::EncodeInteger;
using norvlumo::EncodeNameIndex;
using norvlumo::SpecStream;

namespace {

constexpr std::string_view kCatalog = "CATCamCatalog.feat";
constexpr std::string_view kCatalogIdentifier = "B341DCFB000002153C6146340000000E";
constexpr std::string_view kCameraDefinition =
    "2E0000001103B341DCFB000002153C6146340000000E0700000005000902000000000C000000000000000000000400000000";
constexpr std::string_view kDefaultName = "* Document Default Camera";
constexpr std::string_view kEnd = "FE";  // of an object's attributes, behind the value of the last

// What the identifiers of a stream's objects are made of.
struct Identity {
  // The first three go to MakeObjectGuid as they are; parts and the default camera differ only in
  // the stream kind.
  int streamKind;
  std::uint32_t code;
  std::string_view prefix;
  bool isStamped = false;  // the objects tell the time by itself, too
};
constexpr Identity kDefaultIdentity{12, 0x01060000, "225861540000096C"};
constexpr Identity kPartIdentity{10, 0x01060000, "225861540000096C"};
constexpr Identity kProductIdentity{10, 0x3F140000, "2258615400000278", true};

// Not scaled to length 1, so the result is a unit vector only for unit vectors at right angles.
// With a = (0, 0, 1) and b = (1, 0, 0) it gives (0, 1, 0); swapping the two would turn the sign.
KvWVector Cross(const KvWVector& a, const KvWVector& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Views look the other way than cameras: their direction points at the eye.
KvWCamera Reversed(KvWCamera camera) {
  // The camera is a copy, so the host's own stays as it was. A sight of (0, 0, -1) becomes (0, 0,
  // 1); origin, zenith, focus and param are kept.
  camera.sight = {-camera.sight.x, -camera.sight.y, -camera.sight.z};
  return camera;
}

void AppendReal(std::string& hexText, double value) {
  // Each real carries its own E6 in front, also within a vector. The closing FE is left to the
  // caller, because a matrix has one behind all its reals.
  hexText += "E6";
  norvlumo::AppendHexNumber(hexText, value);
}

void AppendVector(std::string& hexText, const KvWVector& vector) {
  for (const double value : {vector.x, vector.y, vector.z}) AppendReal(hexText, value);
}

std::string Real(double value) {
  std::string hexText;
  AppendReal(hexText, value);
  return hexText + "FE";
}

// Names that the stream holds already are written by their numbers.
void SetName(SpecObjectRecord& object, SpecStream& stream, std::string_view name) {
  // Find gives a negative number for a name that the stream does not hold yet.
  const int known = stream.dictionary.names.Find(name);
  if (known >= 0) {
    object.nameIndex = static_cast<std::uint32_t>(known);
  } else {
    object.name = name;
    // Spelling a name out and adding it to the dictionary belong together: without the second, the
    // next use would spell it out again and the numbers of later names would shift.
    stream.dictionary.names.Add(name);
  }
}

void AddAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name, std::string_view code,
                  std::string_view value) {
  // Added without a name at first; the lines below set either its number or its text, by the same
  // rule as SetName.
  SpecAttributeRecord& attribute = entry.object.AddAttribute("", code, value);
  const int known = stream.dictionary.names.Find(name);
  if (known >= 0) {
    attribute.nameIndex = static_cast<std::uint32_t>(known);
  } else {
    attribute.name = name;
    stream.dictionary.names.Add(name);
  }
}

// What all cameras have. The first vector is the side of a named view and the target of the default camera.
void AddCamera(SpecEntry& entry, SpecStream& stream, const KvWVector& first, const KvWCamera& reversed) {
  std::string matrix;
  // Four vectors of three reals make twelve, closed by the single FE that is added with the
  // attribute.
  for (const KvWVector& vector : {first, reversed.zenith, reversed.sight, reversed.origin}) {
    AppendVector(matrix, vector);
  }
  const bool isPerspective = reversed.type == KvW_PERSPECTIVE;
  AddAttribute(entry, stream, "matrix", "80AB150000E8E007018D81", matrix + "FE");
  AddAttribute(entry, stream, "type", isPerspective ? "8093150000E8C01C0181" : "8093150000E8C01C0182", "FE");
  // The meaning of param hangs on the type: the angle of a perspective camera, the zoom of a
  // parallel one. The attribute that does not apply gets a fixed value, so a perspective camera
  // with param 30 is written with viewAngle 30 and zoom 0.0083306, a parallel one with param 0.01
  // as viewAngle 13.5 and zoom 0.01.
  AddAttribute(entry, stream, "viewAngle", "8076150000E8C00701", Real(isPerspective ? reversed.param : 13.5));
  AddAttribute(entry, stream, "focus", "80AC150000E8C00701", Real(reversed.focus));
  AddAttribute(entry, stream, "zoom", "80AD150000E8C00701",
               Real(reversed.type == KvW_PARALLEL ? reversed.param : 0.0083306));
}

void AddNameAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  // The name must be in the dictionary by now, which NamedObject sees to; otherwise Find would
  // give a negative number to encode.
  const std::string number = EncodeNameIndex(stream.dictionary.names.Find(name));
  // The first FE closes the value, the second the object's attributes, so this has to be the last
  // attribute added.
  AddAttribute(entry, stream, "Name", "82E8C01237", (number + "FE").append(kEnd));
}

SpecEntry NamedObject(SpecStream& stream, std::string_view name, std::uint8_t objectClass) {
  SpecEntry entry;
  SetName(entry.object, stream, name);
  entry.object.objectClass = objectClass;
  entry.object.objectNumber = stream.NextObjectNumber();
  return entry;
}

constexpr std::uint8_t kManagerClass = 20;
constexpr std::uint8_t kCameraClass = 0x54;

// What ends the entry of a named view; products add to it.
void FinishNamedView(SpecEntry& entry, SpecStream& stream, std::string_view name) {
  AddNameAttribute(entry, stream, name);
  entry.data.size = 16;
  entry.data.firstHex = "FEFE";
  norvlumo::AddStandardValues(entry, 0);
}

// The name that a host gives to a view; a number follows it from its second use on. The document keeps that
// of the next use.
template <typename Document>
std::string ViewName(Document& document, const char* given, auto find, auto getRepeat, auto setRepeat) {
  // Counts named views as well: if the first two views have names and the third has none, the
  // third becomes "Camera   3".
  ++document.unnamedViews;
  if (given == nullptr) return "Camera   " + std::to_string(document.unnamedViews);
  std::string name = DuplicateTextBlankControls(given);
  const int known = std::invoke(find, document, name);
  if (known < 0) return name;
  // No name is numbered 1, so a stored repeat below 2 counts as 2. "Front" stays as it is at
  // first, then becomes "Front_2" while 3 is stored, then "Front_3" while 4 is stored. The number
  // is stored under the name as given, not under the one with the suffix.
  const int repeat = std::max(std::invoke(getRepeat, document, known), 2);
  std::invoke(setRepeat, document, known, repeat + 1);
  return name + "_" + std::to_string(repeat);
}

void Identify(CCatiaV5File& document, SpecObjectRecord& object, const Identity& identity) {
  // Read once, so that the identifier and the stamps of an object tell the same time.
  const std::uint32_t timeStamp = document.GetTimeStamp();
  document.MakeObjectGuid(object, identity.streamKind, timeStamp, identity.code, identity.prefix);
  if (identity.isStamped) {
    object.firstStamp = object.secondStamp = EncodeInteger(static_cast<std::int32_t>(timeStamp));
  }
}

void CopyIdentity(const SpecObjectRecord& from, SpecObjectRecord& to) {
  to.objectId = from.objectId;
  to.idFlag = from.idFlag;
  to.identifier = from.identifier;
}

// Gives the entry without appending it. The catalogLink must be encoded already, ends included, as
// LinkToCatalog does; products pass an empty one.
SpecEntry CatalogManager(CCatiaV5File& document, SpecStream& stream, const Identity& identity,
                         std::string_view catalogLink) {
  SpecEntry entry = NamedObject(stream, "catalogManager", kManagerClass);
  Identify(document, entry.object, identity);
  entry.object.referenceFlag = 0x81;
  AddAttribute(entry, stream, "catalogLinks", "8041150000E8E01801",
               std::string("838182E8016F").append(catalogLink));
  entry.data.size = 222;
  entry.data.firstHex = "04FEFE";
  entry.data.AddAttribute("CATCatalogManager", "FEFEFE");
  norvlumo::AddStandardValues(entry, 0);
  return entry;
}

// The first camera of a stream defines the type of them all.
void SetCameraType(SpecObjectRecord& object, SpecStream& stream, std::string_view type,
                   const std::string& catalogLink) {
  const int known = stream.dictionary.types.Find(type);
  if (known < 0) {
    // Only the first camera carries the definition and the link, so for later ones the catalogLink
    // is ignored and the number of the type takes their place.
    object.dataBlock = std::string(kCameraDefinition) + catalogLink;
    stream.dictionary.types.Add(type);
  } else {
    object.referenceFlag = 0xFD;
    object.dataBlock = EncodeInteger(known);
  }
}

// A part names the catalog of cameras among its links when its first camera comes. Gives the link's number.
int LinkCameraCatalog(CCatV5Part& part) {
  // Negative means that the catalog is not linked yet. Named views and the default camera both
  // come here, and whichever is first adds the links for both.
  if (part.cameraCatalogLink < 0) {
    // Two links are made, the first with the name alone. The number kept is that of the second,
    // which has the identifier, too.
    part.links.Add(norvlumo::PartLinkText({.name = kCatalog}, 1));
    part.cameraCatalogLink =
        part.links.Add(norvlumo::PartLinkText({.name = kCatalog, .identifier = kCatalogIdentifier}, 1));
  }
  return part.cameraCatalogLink;
}

// The manager is given the number before that of the link passed in: 1 is encoded as 0, and -1 as
// -2.
std::string LinkToCatalog(int link) { return EncodeInteger(link - 1) + "E8016FFE"; }

}  // namespace

// ---- Named views of parts ----

int CNamedView::Create(const KvWPartNamedView& view) {
  // Runs for the first view only. The catalog has to be linked before the manager entry is made,
  // since that entry contains the link's number. The flag is also what part_frames::kNamedViews
  // asks to tell whether the part has this container.
  if (!part_.content.partNamedViews) {
    part_.content.partNamedViews = true;
    LinkCameraCatalog(part_);
    AddCatalogManagerEntry();
  }
  if (part_.IsJournalOn()) part_.LogPartNamedView(view, -1);
  return AddCameraEntry(view);
}

void CNamedView::AddCatalogManagerEntry() {
  SpecStream& stream = part_.specStreams.partViews;
  stream.Append(CatalogManager(part_, stream, kPartIdentity, LinkToCatalog(part_.cameraCatalogLink)));
}

int CNamedView::AddCameraEntry(const KvWPartNamedView& view) {
  const KvWCamera reversed = Reversed(view.camera);
  // Uses the reversed sight, as products do; with the host's own sight the side would point the
  // other way.
  const KvWVector side = Cross(reversed.zenith, reversed.sight);

  const std::string name = ViewName(part_, view.name, &CCatV5Part::FindViewIndex,
                                    &CCatV5Part::GetViewNameRepeat, &CCatV5Part::SetViewNameRepeat);
  // Only after ViewName: were the name registered first, ViewName would find it and give even its
  // first use a suffix.
  part_.AddViewName(name);

  SpecStream& stream = part_.specStreams.partViews;
  SpecEntry entry = NamedObject(stream, name, kCameraClass);
  // Here the link's own number is encoded, not the one before it as in the manager entry.
  SetCameraType(entry.object, stream, "CATICamera", EncodeInteger(part_.cameraCatalogLink));
  AddCamera(entry, stream, side, reversed);
  FinishNamedView(entry, stream, name);
  // The number is read from the entry in the stream, because the local one has been moved from.
  const auto number = static_cast<int>(stream.Append(std::move(entry)).object.objectNumber);

  // Releases up to index 5 get no frame, so the list of frames need not match the views in length.
  if (part_.releaseIndex > 5) part_.viewFrames.push_back({reversed.origin, side, reversed.zenith});
  return number;
}

// ---- Named views of products ----

int CProductNamedView::Create(const KvWProductNamedView& view) {
  // As for parts, the manager entry comes once and before the first camera, but no link is made
  // here. The result is 0 for every view, not its object number.
  if (!product_.content.productNamedViews) {
    product_.content.productNamedViews = true;
    AddCatalogManagerEntry();
  }
  AddCameraEntry(view);
  if (product_.IsJournalOn()) CLogFile::ProductNamedViews(&view, 0, product_);
  return 0;
}

// The links to the catalog follow those to the components, so that both entries get theirs when the product
// is closed.
void CProductNamedView::AddCatalogManagerEntry() {
  SpecStream& stream = product_.specStreams.productViews;
  stream.Append(CatalogManager(product_, stream, kProductIdentity, ""));
}

void CProductNamedView::AddCameraEntry(const KvWProductNamedView& view) {
  const KvWCamera reversed = Reversed(view.camera);

  const std::string name =
      ViewName(product_, view.name, &CCatV5Product::FindAliasName, &CCatV5Product::GetNamedViewNameSuffix,
               &CCatV5Product::SetNamedViewNameSuffix);
  // View names are kept among the product's alias names, and ViewName searches these for repeats.
  // The name is added after that search, or it would find itself.
  product_.AddAliasName(name);

  SpecStream& stream = product_.specStreams.productViews;
  SpecEntry entry = NamedObject(stream, name, kCameraClass);
  // Cameras of products get an identifier and time stamps of their own; AddCameraEntry of a part
  // sets none.
  Identify(product_, entry.object, kProductIdentity);
  SetCameraType(entry.object, stream, "CATIProdCamera", "");
  AddCamera(entry, stream, Cross(reversed.zenith, reversed.sight), reversed);
  // Has to come before FinishNamedView, whose name attribute closes the object's attributes.
  AddAttribute(entry, stream, "Version", "81E8C00701", Real(12.0));
  FinishNamedView(entry, stream, name);
  // Any visibility other than KvW_HIDE counts as shown. A layer that IsLayer refuses is left out,
  // and one of two fixed values tells shown from hidden; a colour that IsColor refuses becomes
  // white.
  const bool isShown = view.visibility != KvW_HIDE;
  entry.AddValue("VPGlobal", norvlumo::IsLayer(view.layer) ? norvlumo::EncodeVisibility(isShown, view.layer)
                             : isShown                     ? "8EE9842200"
                                                           : "8EE9842B00");
  entry.AddValue("VPLine", norvlumo::EncodeGraphicStyle(
                               {.color = norvlumo::IsColor(view.color) ? view.color : norvlumo::kWhite}));
  stream.Append(std::move(entry));
}

// ---- The document default camera ----

int CDefaultNamedView::Create(const KvWCamera& camera) {
  document_.content.defaultCamera = true;
  // A document opens with one camera: the last that its host gave.
  SpecStream& stream = document_.specStreams.defaultView;
  // Empties the dictionary together with the entries, so that names, types and objects are
  // numbered afresh. The old entries are kept until the identity of their manager has been copied.
  const SpecStream previous = std::exchange(stream, {});
  // A product has no link to the catalog; the number stands for none.
  AddCatalogManagerEntry(document_.IsPart() ? LinkCameraCatalog(static_cast<CCatV5Part&>(document_)) : -1);
  // Later identifiers only extend the first one, which has to stay.
  if (!previous.entries.empty()) CopyIdentity(previous.entries[0]->object, stream.entries[0]->object);
  const KvWCamera reversed = Reversed(camera);
  return AddCameraEntry({reversed.origin.x + reversed.focus * reversed.sight.x,
                         reversed.origin.y + reversed.focus * reversed.sight.y,
                         reversed.origin.z + reversed.focus * reversed.sight.z},
                        reversed, true);
}

void CDefaultNamedView::CreateForScenes() {
  // Unlike Create, this neither empties the stream nor sets content.defaultCamera, so it suits a
  // document whose stream is still empty.
  AddCatalogManagerEntry(1);
  // The sight is that of a view already and does not pass through Reversed. The first vector is
  // the cross product of the zenith and the sight below, x being -0.178172 * 0.432807 - 0.901485 *
  // 0.367891 = -0.408762, so the three have to change together.
  AddCameraEntry({-0.408762, 0.912640, 0.001527},
                 {.focus = 500.0,
                  .param = 0.0083306,
                  .type = KvW_PARALLEL,
                  .origin = {411.50174, 183.945389, 216.403366},
                  .sight = {0.823003, 0.367891, 0.432807},
                  .zenith = {-0.394435, -0.178172, 0.901485}},
                 false);
}

void CDefaultNamedView::AddCatalogManagerEntry(int catalogLink) {
  SpecStream& stream = document_.specStreams.defaultView;
  stream.Append(CatalogManager(document_, stream, kDefaultIdentity, LinkToCatalog(catalogLink)));
}

// Expects a camera that is reversed already. With repeatsName the entry closes with a name
// attribute, as named views do.
int CDefaultNamedView::AddCameraEntry(const KvWVector& target, const KvWCamera& reversed, bool repeatsName) {
  SpecStream& stream = document_.specStreams.defaultView;
  SpecEntry entry = NamedObject(stream, kDefaultName, kCameraClass);
  entry.object.referenceFlag = 0x81;
  // SetCameraType is not used here, so the type is entered by hand to take its number.
  stream.dictionary.types.Add("CATICamera");
  AddCamera(entry, stream, target, reversed);
  if (repeatsName) {
    AddNameAttribute(entry, stream, kDefaultName);
  } else {
    // Without the name attribute the last one is zoom from AddCamera, and it has to carry the end
    // of the attributes instead.
    entry.object.attributes.back().value += kEnd;
  }
  entry.data.size = 4;
  entry.data.firstHex = "FEFE";
  // A name that is spelled out takes a number, which those of the values follow.
  entry.data.secondHex = "0E43415443616D65726146656174FEFEFE";
  stream.dictionary.names.Add("CATCameraFeat");
  norvlumo::AddStandardValues(entry, 0);
  return static_cast<int>(stream.Append(std::move(entry)).object.objectNumber);
}
