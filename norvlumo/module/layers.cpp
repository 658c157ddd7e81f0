// The layers of a part, and the filters that choose among them.
#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

// Nested in pairs: (Layer=2 + (Layer=3 + Layer=4)), or (Layer!=2 & Layer!=3) for what a filter hides.
std::string LayerExpression(const std::vector<int>& layers, KvWVisibility visibility) {
  // Any visibility but KvW_SHOW takes the second form; CreateFilter lets only KvW_SHOW and
  // KvW_HIDE come this far.
  const std::string term = visibility == KvW_SHOW ? "Layer=" : "Layer!=";
  const std::string join = visibility == KvW_SHOW ? " + " : " & ";
  std::string expression;
  // Written as i + 1 < size because size() is unsigned, and size() - 1 would wrap round for an
  // empty list.
  for (std::size_t i = 0; i + 1 < layers.size(); ++i) {
    expression += "(" + term + std::to_string(layers[i]) + join;
  }
  expression += term + std::to_string(layers.back());
  // Closes what the loop opened, one parenthesis for each layer but the last: 2, 3, 4 need two, a
  // single layer needs none and stays "Layer=2". The list must not be empty, since back() and
  // size() - 1 both need an element; CreateFilter refuses an empty list before it calls.
  return expression.append(layers.size() - 1, ')');
}

}  // namespace

// Adds what it can. A number that IsLayer refuses is skipped and turns the result into
// kNoLayerNumber, but the numbers before and after it are still added, so a failure code does not
// mean that the part is unchanged.
int CreateLayers(const Call& call, int count, const int* numbers, const char* const* names) {
  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return codes::kNotAPart;

  // A null array is an error only when count promises numbers; with a count of 0 nothing is added
  // and the result is 0.
  int result = numbers == nullptr && count > 0 ? codes::kNoLayerNumber : 0;
  for (int i = 0; i < count && numbers != nullptr; ++i) {
    if (!IsLayer(numbers[i])) {
      result = codes::kNoLayerNumber;
      continue;
    }
    part->AddLayer(numbers[i], names == nullptr ? nullptr : names[i]);
  }
  // The entry gets count and numbers as the caller gave them, with those that were refused in the
  // loop.
  part->WriteJournalEntity("Layer", -1, "",
                           EntryText().Line("NLayers", count).Element("Layer_numbers", List(count, numbers)));
  return result;
}

// Tracing comes before the tests, so that a refused call leaves its arguments in the trace too.
// That is why the loop guards against null layers and the name goes through OrNull.
int CreateFilter(const Call& call, int count, const int* layers, const char* name, KvWVisibility visibility) {
  call.Trace("CCatV5Module::CreateFilter\n");
  call.Trace("NumberOfLayers: %d\n", count);
  for (int i = 0; i < count && layers != nullptr; ++i) call.Trace("\t%d\n", layers[i]);
  call.Trace("FilterName: %s\n", OrNull(name));
  call.Trace("Visibility: %d\n", visibility);

  auto* part = dynamic_cast<CCatV5Part*>(&call.document);
  if (part == nullptr) return call.Return(codes::kNotAPart);
  if (name == nullptr || count <= 0 || layers == nullptr) return call.Return(codes::kBadFilter);
  if (visibility != KvW_HIDE && visibility != KvW_SHOW) return call.Return(codes::kBadVisibility);
  // Filter names are unique within a part.
  if (std::ranges::find(part->filters, name, &LayerFilter::name) != part->filters.end()) {
    return call.Return(codes::kFilterNameTaken);
  }

  std::vector<int> known;
  // Layers that the part lacks are dropped, while order and repeats are kept. With layers 2 and 3
  // in the part, a request for 2, 9, 3 leaves 2, 3: the filter is made from these two, the journal
  // gets a count of 2, and the result is kSomeLayersUnknown because 2 < 3. Only when none is left
  // is the filter refused.
  std::copy_if(layers, layers + count, std::back_inserter(known), [&](int number) {
    return std::ranges::find(part->layers, number, &Layer::number) != part->layers.end();
  });
  if (known.empty()) return call.Return(codes::kBadFilter);
  part->filters.push_back({name, LayerExpression(known, visibility)});

  const int knownCount = static_cast<int>(known.size());
  part->WriteJournalEntity("Filter", -1, "",
                           EntryText()
                               .Line("FilterName", name)
                               .Line("LayerCount", knownCount)
                               .Line("Layers", List(knownCount, known.data()))
                               .Element("Visibility", visibility == KvW_SHOW ? "KvW_SHOW" : "KvW_HIDE"));
  return call.Return(knownCount < count ? codes::kSomeLayersUnknown : 0);
}

}  // namespace norvlumo

int CCatiaV5File::CreateLayers(int count, const int* numbers, const char* const* names) {
  return norvlumo::OnWorkDocument(norvlumo::CreateLayers, count, numbers, names);
}
int CCatiaV5File::CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility) {
  return norvlumo::OnWorkDocument(norvlumo::CreateFilter, count, layers, name, visibility);
}
