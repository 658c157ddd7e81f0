// The annotations and views of a capture, which may lie in other documents. Each list is made on first use.
// All of this throws for want of memory.
#pragma once

#include "norvlumo/reader/annotations/context.h"

namespace norvlumo::tps {

class CapturedLists {
public:
  struct Entry {
    std::int32_t id;
    std::int32_t link;  // 0 for the capture's own document
    friend auto operator<=>(const Entry&, const Entry&) = default;
  };

  CapturedLists(const Object* capture, SharedContext context)
      : capture_(capture), context_(std::move(context)) {}

  const std::vector<Entry>& Annotations();
  const std::vector<Entry>& Views();
  CKv_ERROR BuildAnnotation(std::int32_t index, Shape& annotation);
  CKv_ERROR BuildView(std::int32_t index, Shape& view);

private:
  void AddListed(const Data& listed, std::int32_t firstId, std::int32_t firstLink, bool ofViews,
                 std::vector<Entry>& entries) const;
  const SharedContext& DocumentOf(std::int32_t link);
  CKv_ERROR Build(const std::vector<Entry>& entries, std::int32_t index, bool isView, Shape& shape);

  const Object* capture_;
  SharedContext context_;
  std::optional<std::vector<Entry>> annotations_, views_;
  std::map<std::int32_t, SharedContext> documents_;  // by link; null for one that does not open
};

// The camera that the first link of a capture's "CaptureViewBloc" names, if it names one.
const Object* NamedCameraOf(const Object* capture, const Context& context);

}  // namespace norvlumo::tps
