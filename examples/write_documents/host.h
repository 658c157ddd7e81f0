// An example host: writes every kind of document, for every release, into a folder, and says what each holds.
//
// Releases are those that users know: 23 is V5R23. Functions that begin with Add work on the work document of
// session mode.
#pragma once

#include <norvlumo/format/release.h>
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <stdexcept>
#include <string>

inline constexpr int kFirstRelease = Number(norvlumo::kFirstWritten),
                     kLatestRelease = Number(norvlumo::kLastWritten);
// The library counts them from 0.
constexpr KvWV5Rx V5R(int release) { return KvWV5Rx(release - kFirstRelease); }

inline constexpr int kGeometricalSet = 0;  // a type of body

inline CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }

// Negative results are codes of failures; all others are ids or counts.
inline int Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

inline void Report(const std::string& path, const std::string& content) {
  std::printf("%s: %s\n", path.c_str(), content.c_str());
}

// In session mode: creates the document that was announced last, lets `fill` work on it, and closes it to its
// file.
inline void WriteWorkDocument(const std::string& path, const std::string& content, auto fill) {
  const int id = Check(Module().CreateV5File(path.c_str(), false), "creating " + path);
  fill();
  Check(Module().CloseV5File(id), "closing " + path);
  Report(path, content);
}

// A path begins with the stem, which names folder and release.

// parts.cpp: each through an interface of its own, so that several could be open at once.
void WriteWireParts(const std::string& stem, int release);
void WriteJournalledPart(const std::string& path);

// geometry.cpp
void AddCurves(int release);
void AddSurfaces();
void AddBodies(KvWMaterialGeneric& material);
void AddClouds();

// annotations.cpp
void AddAnnotations();
void AddAnnotatedGeometry();
void AnnotateEdge(CKvWEdgeCurve& edge);
void AnnotateFace(CKvWFace& face);

// materials.cpp
KvWMaterial Copper(int release);
void AddMaterialDocument(const std::string& path, int release);

// products.cpp: in session mode.
void WriteProducts(const std::string& stem, int release, const std::string& part);

// cgr.cpp: through an interface, and in session mode.
void WriteTreeCgr(const std::string& path, int release);
void WriteEntityCgr(const std::string& path, int release);
