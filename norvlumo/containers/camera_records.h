// What the entries of named views and of the document default camera are made of.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/session/document.h"

namespace norvlumo::cameras {

inline constexpr std::uint8_t kCameraClass = 0x54;

// Views look the other way than cameras: their direction points at the eye.
KvWCamera Reversed(KvWCamera camera);

// Values of attributes. Reals have their eight bytes here, whatever they are.
std::string Real(double value);

SpecEntry CatalogManager(SpecStream& stream, std::span<const int> links);
// Up to V5R23 a manager of cameras lists their catalog.
void AppendCatalogManager(SpecStream& stream, CCatiaV5File& document);
SpecEntry NamedObject(SpecStream& stream, std::string_view name, std::uint8_t objectClass);
// The first camera of a stream defines the type of them all.
void SetCameraType(SpecObjectRecord& object, SpecStream& stream, std::string_view type, int catalogLink);
void AddAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name, const AttributeHead& head,
                  std::string_view value);
// What all cameras have. The first vector is the side of a named view and the target of the default camera.
void AddCamera(SpecEntry& entry, SpecStream& stream, const KvWVector& first, const KvWCamera& reversed);
void AddNameAttribute(SpecEntry& entry, SpecStream& stream, std::string_view name);
// What ends the entry of a named view; products add to it.
void FinishNamedView(SpecEntry& entry, SpecStream& stream, std::string_view name);

// Counts a new view, and gives its name. One without a name is numbered.
std::string TakeViewName(CCatiaV5File& document, const char* given);

}  // namespace norvlumo::cameras
