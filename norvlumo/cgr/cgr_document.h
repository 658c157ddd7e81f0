// CCatV5CGR, a tessellated document under construction: of the visual data of entities or, in representation
// mode, of a tree of representations.
#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/cgr/representations.h"
#include "norvlumo/format/release.h"
#include "norvlumo/session/document.h"

class CCatV5CGR : public CCatiaV5File {
public:
  // Opens the output file and the temporary file of meshes; setUpStatus is -1 without the first, -2 without
  // the second.
  CCatV5CGR(std::string_view outputPath, norvlumo::Release ofDocument, bool representationMode);

  // With the next id.
  template <typename Rep, typename... Arguments>
  Rep& MakeRep(Arguments&&... arguments) {
    CRep& rep = *reps_.emplace_back(std::make_unique<Rep>(std::forward<Arguments>(arguments)...));
    rep.id_ = static_cast<int>(reps_.size());
    return static_cast<Rep&>(rep);
  }
  // Null for an unknown id.
  CRep* FindRep(int id) const;
  // Without one the file shows the collections that no other holds.
  CRepCollectionInside* rootRep = nullptr;

  // Writes the whole file.
  int WriteMainContainers() override;

private:
  CRepCollectionInside& MakeRoot();

  std::vector<std::unique_ptr<CRep>> reps_;
};
