// The numbers of a document's streams. Streams are numbered in the order of the directory, from 2 on; those
// up to 10 are the same in every document. Each container takes a few numbers, the first for the list of its
// streams, and moves all that follow.
#pragma once

#include <cstdint>

#include "norvlumo/format/release.h"
#include "norvlumo/session/content_flags.h"

namespace norvlumo {

// Behind "TimeStamp", the last of the streams that every document begins with.
inline constexpr std::uint32_t kFirstOwnStream = 11;

class CountingStreams {
protected:
  // The first number of a group; what is absent takes none.
  constexpr std::uint32_t Take(bool present, std::uint32_t streams) {
    const std::uint32_t first = next_;
    if (present) next_ += streams;
    return first;
  }

private:
  std::uint32_t next_ = kFirstOwnStream;
};

struct PartStreamNumbers : private CountingStreams {
  constexpr explicit PartStreamNumbers(const ContentFlags& content)
      : product(Take(true, 4)),
        spec(Take(true, 4)),
        geometry(Take(true, 3)),
        graphicAttributes(Take(true, 3)),
        seeBody(Take(true, 4)),
        bRepMode(Take(true, 3)),
        standard(Take(true, 3)),
        visualisation(Take(true, 3)),
        selectionSets(Take(content.selectionSets, 1)),
        materials(Take(content.materials, 4)),
        namedViews(Take(content.partNamedViews, 4)),
        defaultView(Take(content.defaultCamera, 4)),
        drafting(Take(content.annotations, 9)),
        properties(Take(true, 0)) {}

  std::uint32_t product;
  std::uint32_t spec;
  std::uint32_t geometry;
  std::uint32_t graphicAttributes;
  std::uint32_t seeBody;
  std::uint32_t bRepMode;
  std::uint32_t standard;
  std::uint32_t visualisation;
  std::uint32_t selectionSets;  // one data stream; the container belongs to the part's spec
  std::uint32_t materials;
  std::uint32_t namedViews;
  std::uint32_t defaultView;
  std::uint32_t drafting;
  std::uint32_t properties;  // the document's own properties
};

struct ProductStreamNumbers : private CountingStreams {
  constexpr ProductStreamNumbers(const ContentFlags& content, Release release)
      : namedViews(Take(content.productNamedViews, 4)),
        materials(Take(content.materials, 4)),
        sections(Take(content.sections, 4)),
        defaultView(Take(content.scenes || content.defaultCamera, 4)),
        scenes(Take(content.scenes, HasNewScenes(release) ? 4 : 3)),
        sceneComponents(Take(content.scenes && !HasNewScenes(release), 4)),
        tolerancing(Take(content.annotations, 4)),
        drafting(Take(content.annotations, 9)),
        standard(Take(content.annotations, 3)),
        properties(Take(true, 0)) {}

  static constexpr bool HasNewScenes(Release release) { return release >= kR13; }

  std::uint32_t namedViews;
  std::uint32_t materials;
  std::uint32_t sections;
  std::uint32_t defaultView;  // scenes need one, too
  std::uint32_t scenes;
  std::uint32_t sceneComponents;
  std::uint32_t tolerancing;
  std::uint32_t drafting;
  std::uint32_t standard;
  std::uint32_t properties;
};

}  // namespace norvlumo
