// The place and look of a node as one product document above it has them: what the documents from the node's
// own up to that one say, each over those before.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/reader/product/assembly/instance_attributes.h"

class CKvProdAsm;

struct OverrideRecordStruct {
  void Apply(const norvlumo::assembly::InstanceAttributes& attributes, bool isPlaced);

  bool HasValidMode() const;
  // A record in short form without a colour says that the node has none.
  bool DeniesColor() const;
  // Among all records of its node. kUnsetColor when it has none.
  KvRgb ResolveColor(std::span<const OverrideRecordStruct> ownRecords) const;

  const CKvProdAsm* owner = nullptr;
  const CKvProdAsm* node = nullptr;
  KvPlacement matrix = kIdentityPlacement;
  KvRgb color = kUnsetColor;
  std::int32_t transparency = 0;
  std::int32_t lineType = 0;
  std::int32_t lineThickness = 0;
  norvlumo::assembly::Visibility visibility;
  std::uint8_t mode = norvlumo::assembly::Look::kNoMode;
  bool isColorSet = false;
  bool isTransparencySet = false;
  bool isLineTypeSet = false;
  bool isLineThicknessSet = false;
  // These three tell of the last object alone.
  bool hasVPAsm = false;
  bool hasVPGlobal = false;
  bool isPositionOverridden = false;
};
