// What clouds of a part hold: a net of points, and what picks from it.
#pragma once

#include <string>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

// Points count from 1.
struct SaidCloud {
  std::vector<KvWVector> points = {};
  std::vector<int> corners = {};          // of the triangles between them
  std::vector<std::string> members = {};  // as texts, which are the same when they are read
  std::vector<KvWVector> shown = {};      // those that the picture of the part has

  double DistanceOf(const KvWVector& point) const;
  std::vector<int> Numbers() const;
  KvWBoundingBox Box() const;
};

SaidCloud AnyNet(Choices& choices, const KvWVector& at);

std::string TextOfCloudEntries(const std::string& kind, const std::vector<int>& points,
                               const std::vector<int>& shown, const KvWBoundingBox& box);
std::string TextOfCloudMesh(const std::vector<int>& points, const std::vector<int>& corners);

// Makes some of every kind for the body of a cloud. Gives their ids.
std::vector<int> MakeCloudMembers(StoryTeller& story, Choices& choices, CKvWCloudGeomEntity& maker,
                                  int pointSet, SaidCloud& cloud);

void Compare(StoryTeller& story, const std::string& where, const SaidCloud& said, const CKvCloudBody& read);

}  // namespace norvlumo::memory
