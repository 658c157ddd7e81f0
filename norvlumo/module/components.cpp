// Components of products. The module checks what it can tell without the product, which does the rest.
#include <functional>
#include <iterator>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/platform/host_memory.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_text.h"

namespace norvlumo {
namespace {

int RefuseUnless(bool valid, int code) { return valid ? 0 : code; }
// -1 takes away how a sub-component looks.
bool IsUnset(int value) { return value == -1; }
bool IsUnset(const KvWColor& color) { return IsUnset(color.r) && IsUnset(color.g) && IsUnset(color.b); }

// Hands an operation on to the product, unless the document is none or the arguments are refused. The outcome
// is journalled, whatever it is.
template <typename Operation, typename Entry, typename... Arguments>
int OnProduct(const Call& call, int refusal, Operation operation, Entry entry,
              const Arguments&... arguments) {
  auto* product = dynamic_cast<CCatV5Product*>(&call.document);
  int result = product == nullptr ? codes::kNotAProduct : refusal;
  if (result == 0)
    result = GuardedChange(*product, codes::kFailed,
                           [&] { return std::invoke(operation, *product, arguments...); });
  if (call.document.IsJournalOn()) entry(arguments..., result, call.document);
  return result;
}
constexpr auto kNoEntry = [](const auto&...) {};

void TraceTransform(const Call& call, const KvWTransform* transform) {
  if (transform == nullptr) return call.Trace("Transform\t:NULL\n");
  call.Trace("Transform:\n");
  for (const double* row = transform->elements; row != std::end(transform->elements); row += 4) {
    call.Trace("\t%14.8f %14.8f %14.8f %14.8f \n", row[0], row[1], row[2], row[3]);
  }
}

}  // namespace

int AddExistingComponent(const Call& call, const char* path, const KvWTransform* placement, int parent) {
  call.Trace("CCatV5Module::AddExistingComponent\n");
  call.Trace("FileName: %s\n", OrNull(path));
  TraceTransform(call, placement);

  CCatiaV5File& document = call.document;
  auto* product = dynamic_cast<CCatV5Product*>(&document);
  int result = 0;
  bool isResultTraced = true;
  if (product == nullptr) {
    result = codes::kTakesNoComponents;
  } else if (parent < 0) {
    result = codes::kBadParentComponent;
    isResultTraced = false;
  } else if (path == nullptr) {
    result = codes::kBadPath;
  } else if (DocumentFiles::CheckFileAccess(path, 0) != 0) {
    result = codes::kNoComponentFile;
  } else {
    result = GuardedChange(*product, codes::kComponentFailed,
                           [&] { return product->AddExistingComponent(path, placement, parent); });
  }
  if (document.IsJournalOn()) {
    CLogFile::AddedExistingCompDetails(path, placement, parent, result, document);
  }
  return isResultTraced && result != codes::kComponentFailed ? call.Return(result) : result;
}

int SetComponentColor(const Call& call, int component, const KvWColor& color) {
  const auto entry = [](int id, const KvWColor& given, int result, CCatiaV5File& document) {
    CLogFile::ComponentColor(id, &given, result, document);
  };
  return OnProduct(call, 0, &CCatV5Product::SetComponentColor, entry, component, color);
}

int SetComponentVisibility(const Call& call, int component, KvWVisibility visibility) {
  return OnProduct(call, 0, &CCatV5Product::SetComponentVisibility, CLogFile::ComponentVisibility, component,
                   visibility);
}

int SetComponentTransparency(const Call& call, int component, int transparency) {
  return OnProduct(call, 0, &CCatV5Product::SetComponentTransparency, CLogFile::ComponentTransparency,
                   component, transparency);
}

int SetComponentLineType(const Call& call, int component, int lineType) {
  return OnProduct(call, RefuseUnless(IsLineType(lineType), codes::kBadLineType),
                   &CCatV5Product::SetComponentLineType, CLogFile::ComponentLineType, component, lineType);
}

int SetComponentLineThickness(const Call& call, int component, int thickness) {
  return OnProduct(call, RefuseUnless(IsLineThickness(thickness), codes::kBadLineThickness),
                   &CCatV5Product::SetComponentLineThickness, CLogFile::ComponentLineThickness, component,
                   thickness);
}

int SetComponentMaterial(const Call& call, int component, KvWMaterialGeneric* material) {
  const auto set = [&](CCatV5Product& product) {
    if (material == nullptr || material->GetType() == kFullMaterial) {
      return product.SetComponentMaterial(component, dynamic_cast<const KvWMaterial*>(material));
    }
    return product.SetComponentMaterialLink(component, dynamic_cast<const KvWMaterialAsLink*>(material));
  };
  const auto entry = [&](int result, CCatiaV5File& document) {
    CLogFile::ComponentMatlProperties(component, material, result, document);
  };
  return OnProduct(call, 0, set, entry);
}

int SetComponentProductProp(const Call& call, int component, const KvWFileProperties* properties) {
  return OnProduct(call, 0, &CCatV5Product::SetComponentProductProp, kNoEntry, component, properties);
}

int SetComponentInstanceName(const Call& call, int component, const char* name) {
  return OnProduct(call, RefuseUnless(HasText(name), codes::kNoInstanceName),
                   &CCatV5Product::SetComponentInstanceName, kNoEntry, component, name);
}

int GetSubCompData(const Call& call, int component, int& count, char**& names, int*& levels, int*& ids) {
  // That is what a refused call leaves to the host and to the journal.
  count = 0;
  names = nullptr;
  levels = ids = nullptr;
  const auto get = [&](CCatV5Product& product) {
    return product.GetSubCompData(component, count, names, levels, ids);
  };
  const auto entry = [&](int result, CCatiaV5File& document) {
    CLogFile::GetSubCompData(component, count, names, levels, ids, result, document);
  };
  return OnProduct(call, 0, get, entry);
}

int FreeSubCompData(const Call& call, int count, char*** names, int** levels, int** ids) {
  if (!call.document.IsProduct()) return codes::kNotAProduct;
  if (names != nullptr && *names != nullptr) {
    for (int i = 0; i < count; ++i) platform::ReleaseHostMemory((*names)[i]);
    platform::ReleaseHostMemory(std::exchange(*names, nullptr));
  }
  for (int** numbers : {levels, ids}) {
    if (numbers != nullptr) platform::ReleaseHostMemory(std::exchange(*numbers, nullptr));
  }
  return 0;
}

int SetSubCompColor(const Call& call, int component, int subComponent, const KvWColor& color) {
  const auto entry = [](int id, int subId, const KvWColor& given, int result, CCatiaV5File& document) {
    CLogFile::SubComponentColor(id, subId, &given, result, document);
  };
  return OnProduct(call, RefuseUnless(IsColor(color) || IsUnset(color), codes::kBadColor),
                   &CCatV5Product::SetSubCompColor, entry, component, subComponent, color);
}

int SetSubCompTransparency(const Call& call, int component, int subComponent, int transparency) {
  return OnProduct(
      call, RefuseUnless(IsTransparency(transparency) || IsUnset(transparency), codes::kBadTransparency),
      &CCatV5Product::SetSubCompTransparency, CLogFile::SubComponentTransparency, component, subComponent,
      transparency);
}

int SetSubCompVisibility(const Call& call, int component, int subComponent, KvWVisibility visibility) {
  return OnProduct(call, 0, &CCatV5Product::SetSubCompVisibility, CLogFile::SubComponentVisibility, component,
                   subComponent, visibility);
}

int SetSubCompLineType(const Call& call, int component, int subComponent, int lineType) {
  return OnProduct(call, RefuseUnless(IsLineType(lineType) || IsUnset(lineType), codes::kBadLineType),
                   &CCatV5Product::SetSubCompLineType, CLogFile::SubComponentLineType, component,
                   subComponent, lineType);
}

int SetSubCompLineThickness(const Call& call, int component, int subComponent, int thickness) {
  return OnProduct(call,
                   RefuseUnless(IsLineThickness(thickness) || IsUnset(thickness), codes::kBadLineThickness),
                   &CCatV5Product::SetSubCompLineThickness, CLogFile::SubComponentLineThickness, component,
                   subComponent, thickness);
}

int SetSubCompTransformationMatrix(const Call& call, int component, int subComponent,
                                   const KvWTransform* matrix) {
  return OnProduct(call, RefuseUnless(matrix != nullptr, codes::kNotAProduct),
                   &CCatV5Product::SetSubCompTransformationMatrix, kNoEntry, component, subComponent, matrix);
}

}  // namespace norvlumo

using norvlumo::OnWorkDocument;

int CCatiaV5File::AddExistingComponent(const char* componentPath, const KvWTransform* placement, int parent) {
  return OnWorkDocument<codes::kComponentFailed>(norvlumo::AddExistingComponent, componentPath, placement,
                                                 parent);
}
int CCatiaV5File::SetComponentColor(int component, const KvWColor& color) {
  return OnWorkDocument(norvlumo::SetComponentColor, component, color);
}
int CCatiaV5File::SetComponentVisibility(int component, KvWVisibility visibility) {
  return OnWorkDocument(norvlumo::SetComponentVisibility, component, visibility);
}
int CCatiaV5File::SetComponentTransparency(int component, const int& transparency) {
  return OnWorkDocument(norvlumo::SetComponentTransparency, component, transparency);
}
int CCatiaV5File::SetComponentLineType(int component, const int& lineType) {
  return OnWorkDocument(norvlumo::SetComponentLineType, component, lineType);
}
int CCatiaV5File::SetComponentLineThickness(int component, const int& thickness) {
  return OnWorkDocument(norvlumo::SetComponentLineThickness, component, thickness);
}
int CCatiaV5File::SetComponentMaterial(int component, KvWMaterialGeneric* material) {
  return OnWorkDocument(norvlumo::SetComponentMaterial, component, material);
}
int CCatiaV5File::SetComponentProductProp(int component, const KvWFileProperties* properties) {
  return OnWorkDocument(norvlumo::SetComponentProductProp, component, properties);
}
int CCatiaV5File::SetComponentInstanceName(int component, const char* name) {
  return OnWorkDocument(norvlumo::SetComponentInstanceName, component, name);
}
int CCatiaV5File::GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids) {
  return OnWorkDocument(norvlumo::GetSubCompData, component, count, names, levels, ids);
}
int CCatiaV5File::FreeSubCompData(int count, char*** names, int** levels, int** ids) {
  return OnWorkDocument(norvlumo::FreeSubCompData, count, names, levels, ids);
}
int CCatiaV5File::SetSubCompColor(int component, int subComponent, const KvWColor& color) {
  return OnWorkDocument(norvlumo::SetSubCompColor, component, subComponent, color);
}
int CCatiaV5File::SetSubCompTransparency(int component, int subComponent, const int& transparency) {
  return OnWorkDocument(norvlumo::SetSubCompTransparency, component, subComponent, transparency);
}
int CCatiaV5File::SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility) {
  return OnWorkDocument(norvlumo::SetSubCompVisibility, component, subComponent, visibility);
}
int CCatiaV5File::SetSubCompLineType(int component, int subComponent, const int& lineType) {
  return OnWorkDocument(norvlumo::SetSubCompLineType, component, subComponent, lineType);
}
int CCatiaV5File::SetSubCompLineThickness(int component, int subComponent, const int& thickness) {
  return OnWorkDocument(norvlumo::SetSubCompLineThickness, component, subComponent, thickness);
}
int CCatiaV5File::SetSubCompTransformationMatrix(int component, int subComponent,
                                                 const KvWTransform* matrix) {
  return OnWorkDocument(norvlumo::SetSubCompTransformationMatrix, component, subComponent, matrix);
}
