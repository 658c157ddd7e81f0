// Journal entries of point clouds. An entry tells what was created; points, indexes and flags go to the
// journal's cloud file, which holds one block for each call:
//
//   <cloudFile><Cloud_Data EID="7">
//   <PointIndex>0,1,2</PointIndex> ... </Cloud_Data><Cloud_Data CloudPosition = "1" > ...
//   </Cloud_Data></cloudFile>
#include <string>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::NameElement;
using norvlumo::OrEmpty;
using norvlumo::SixDecimals;
using norvlumo::Triples;
using Document = CLogFile::Document;

namespace {

// Clouds that bring their own points are told apart by their position, all others by their id.
std::string IdAttribute(int id) { return "EID=\"" + std::to_string(id) + "\">\n"; }
// Without a file the position is 0, so the entry can still be put together.
int Position(Document document) { return document.File() == nullptr ? 0 : document.File()->cloudPosition; }
// Like IdAttribute, this brings the bracket that ends the start tag, so WriteCloudData must not
// add one. Position 1 gives CloudPosition = "1" and then the bracket.
std::string PositionAttribute(Document document) {
  return "CloudPosition = \"" + std::to_string(Position(document)) + "\" >";
}

// Writes one block to the cloud file, with its content supplied by the callable. When there is no
// document file or no cloud file, the callable is not run at all, so it must do nothing but fill
// the block.
template <typename AddElements>
void WriteCloudData(Document document, const std::string& attribute, AddElements addElements) {
  std::FILE* file = document.File() == nullptr ? nullptr : document.File()->journal->CloudFile();
  if (file == nullptr) return;
  EntryText block(file);
  // The start tag is put in as plain text because it carries an attribute; Close then supplies the
  // matching end tag.
  block.Text("<Cloud_Data ").Text(attribute);
  addElements(block);
  // The block gathers in memory until this Flush, which hands it to the cloud file in one write.
  block.Close("Cloud_Data").Flush();
}

// Taking the corners as references to arrays of three lets List know their length without a count.
// CloudMesh does not use this helper, since its extent tags are spelt with a small e.
void AddExtents(EntryText& block, const double (&minimum)[3], const double (&maximum)[3]) {
  block.Element("Min_Ext", SixDecimals{List(minimum)}).Element("Max_Ext", SixDecimals{List(maximum)});
}

// Clouds of points and scans differ in their types only.
template <typename Selection>
void WriteSelection(const char* type, int pointSet, const Selection& selection, int id, Document document) {
  // The journal entry gets only the point set and the count. The indexes and flags themselves go
  // to the cloud block, which shares the entry's id.
  document.WriteJournalEntity(
      type, id, {}, EntryText().Element("ID_Point_Set", pointSet).Element("No_of_Points", selection.count));
  // The lambda may hold references to the arguments because WriteCloudData runs it before
  // returning and does not keep it.
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    // One array of structures is written as two lists, picked by member pointer. Both run over the
    // same count, so the flag at a given place belongs to the index at the same place.
    block.Element("PointIndex", List(selection.count, selection.pointIndexes, &KvWCloudPointIndex::index))
        .Element("Activation_Flag",
                 List(selection.count, selection.pointIndexes, &KvWCloudPointIndex::activation))
        .Element("Protection_Flag", selection.protection);
    AddExtents(block, selection.box.min, selection.box.max);
  });
}

// The two tags go to different places: countTag names the count in the journal entry, membersTag
// the list of ids in the cloud block. Both use the same count.
void WriteSet(const char* type, const char* countTag, const char* membersTag, int pointSet, int count,
              const int* members, const KvWBoundingBox& box, int id, Document document) {
  document.WriteJournalEntity(type, id, {},
                              EntryText().Element("ID_Point_Set", pointSet).Element(countTag, count));
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    block.Element(membersTag, List(count, members));
    AddExtents(block, box.min, box.max);
  });
}

}  // namespace

// Laid out like WriteSet, but kept apart because a body has a name to journal and no type or tags
// that vary.
void CLogFile::CloudBody(int pointSet, int count, const int* entities, const KvWBoundingBox& box,
                         const char* name, int id, Document document) {
  document.WriteJournalEntity(
      "CKvWCLOUDGEOMBODY", id, NameElement(name),
      EntryText().Element("ID_Point_Set", pointSet).Element("No_of_Cld_Entities", count));
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    block.Element("Entity_IDs", List(count, entities));
    AddExtents(block, box.min, box.max);
  });
}

// Null is dealt with in two steps, first for the mesh and then for its points, so the counts and
// arrays below can be read without further tests.
void CLogFile::CloudMesh(const KvWCloudPolygon* mesh, const char* name, int id, Document document) {
  const KvWCloudPolygon& polygon = OrEmpty(mesh);
  const KvWCloudPoints& points = OrEmpty(polygon.points);
  document.WriteJournalEntity("CKvWCLOUDMESH", id, NameElement(name),
                              EntryText()
                                  .Element("No_of_Points", points.count)
                                  .Element("No_of_Triangles", polygon.triangleCount)
                                  .Element("CloudPosition", Position(document)));
  // Entry and block are matched by position here, not by id. Both read cloudPosition from the file
  // during this call and nothing here advances it, so the caller must have set it for this cloud
  // beforehand.
  WriteCloudData(document, PositionAttribute(document), [&](EntryText& block) {
    block.Element("Point_Coordinates", Triples(points.count, points.coordinates))
        .Element("Triangle_Indices", Triples(polygon.triangleCount, polygon.triangleIndexes))
        .Element("Min_ext", SixDecimals{List(points.min)})
        .Element("Max_ext", SixDecimals{List(points.max)});
  });
}

// The point count and coordinates come from the points, but the flags and the protection come from
// the body around them. The activations are read with the count of the points, so there must be
// one flag for each point.
void CLogFile::CloudOfPoints(const KvWCloudBody* cloud, const char* name, int id, Document document) {
  const KvWCloudBody& body = OrEmpty(cloud);
  const KvWCloudPoints& points = OrEmpty(body.points);
  document.WriteJournalEntity(
      "CKvWCLOUDOFPOINTS", id, NameElement(name),
      EntryText().Element("No_of_Points", points.count).Element("CloudPosition", Position(document)));
  WriteCloudData(document, PositionAttribute(document), [&](EntryText& block) {
    block.Element("Point_Coordinates", Triples(points.count, points.coordinates))
        .Element("Activation_Flag", List(points.count, body.activations))
        .Element("Protection_Flag", body.protection);
    AddExtents(block, points.min, points.max);
  });
}

// This block is marked by its id although it carries coordinates, unlike those of CloudMesh and
// CloudOfPoints. The flag writeFloat is only recorded in the entry; the coordinates are written
// with six decimals whichever way it is set.
void CLogFile::CloudPointSet(int count, const KvWVector* points, bool writeFloat, int id, Document document) {
  document.WriteJournalEntity("CKvWCLOUDPOINTSET", id, {},
                              EntryText().Element("No_of_Points", count).Element("Write_Float", writeFloat));
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    block.Element("Point_Coordinates", SixDecimals{List(count, points)});
  });
}

void CLogFile::CloudEntGrid(int pointSet, const KvWCloudGridData* grid, int id, Document document) {
  const KvWCloudGridData& data = OrEmpty(grid);
  document.WriteJournalEntity("CLOUDGRID", id, {},
                              EntryText()
                                  .Element("ID_Point_Set", pointSet)
                                  .Element("No_of_Points_in_U", data.nU)
                                  .Element("No_of_Points_in_V", data.nV));
  // A grid of 3 by 4 lists 12 points. The test of nU keeps two negative sizes from giving a
  // positive count, as -2 by -3 would give 6. The product is formed in ptrdiff_t so that large
  // grids do not overflow int.
  const std::ptrdiff_t count = data.nU < 1 ? 0 : std::ptrdiff_t{data.nU} * data.nV;
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    block.Element("PointIndex", List(count, data.pointIndexes, &KvWCloudPointIndex::index))
        .Element("Activation_Flag", List(count, data.pointIndexes, &KvWCloudPointIndex::activation));
    AddExtents(block, data.box.min, data.box.max);
  });
}

// The point indexes of a mesh are plain numbers without activation flags, so no member is picked
// from them as for grids. The triangle count is of triangles, each taking three indexes, not of
// single numbers.
void CLogFile::CloudEntMesh(int pointSet, const KvWCloudMeshData* mesh, int id, Document document) {
  const KvWCloudMeshData& data = OrEmpty(mesh);
  document.WriteJournalEntity("CLOUDMESH", id, {},
                              EntryText()
                                  .Element("ID_Point_Set", pointSet)
                                  .Element("No_of_Points", data.pointCount)
                                  .Element("No_Of_Triangles", data.triangleCount));
  WriteCloudData(document, IdAttribute(id), [&](EntryText& block) {
    block.Element("PointIndex", List(data.pointCount, data.pointIndexes))
        .Element("Triangle_Indices", Triples(data.triangleCount, data.triangleIndexes));
    AddExtents(block, data.box.min, data.box.max);
  });
}

// Points and scans share the template because both types have a count, point indexes, a protection
// flag and a box. A change to one of these members must be made in both.
void CLogFile::CloudEntPoints(int pointSet, const KvWCloudOfPointsData* points, int id, Document document) {
  WriteSelection("CLOUDOFPOINTS", pointSet, OrEmpty(points), id, document);
}

void CLogFile::CloudEntScan(int pointSet, const KvWCloudScanData* scan, int id, Document document) {
  WriteSelection("CLOUDSCAN", pointSet, OrEmpty(scan), id, document);
}

// Only the ids of the grids are listed. What each grid holds is journalled by its own CloudEntGrid
// call.
void CLogFile::CloudEntSetOfGrids(int pointSet, int count, const int* grids, const KvWBoundingBox& box,
                                  int id, Document document) {
  WriteSet("CLOUDSETOFGRID", "No_of_Grids", "GridIDs", pointSet, count, grids, box, id, document);
}

void CLogFile::CloudEntSetOfScans(int pointSet, int count, const int* scans, const KvWBoundingBox& box,
                                  int id, Document document) {
  WriteSet("CLOUDSETOFSCAN", "No_of_Scans", "ScanIDs", pointSet, count, scans, box, id, document);
}
