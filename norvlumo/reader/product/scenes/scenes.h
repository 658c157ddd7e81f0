// Named states of an assembly, in which its nodes have other places and looks. A scene is a tree of entries,
// each for one node. Early documents have work scenes, later ones new scenes.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/part/named_view.h"
#include "norvlumo/reader/product/product_values.h"

class CKvProduct;

// Each value is the entry's own where its bit is in the mask, else that of its node; false without either.
class NORVLUMO_API CKvSceneProduct : public CKvObject {
public:
  enum Mask : std::uint8_t {
    kColor = 1,
    kTransparency = 2,
    kLineThickness = 4,
    kLineType = 8,
    kShowState = 16,
    kPickState = 32,
    kActivation = 64,
    kPosition = 128,
  };

  // Null for an entry whose node is not in the assembly.
  virtual std::unique_ptr<CKvProduct> GetProduct() const = 0;
  virtual std::uint8_t GetOverrideMask() const = 0;
  virtual bool GetPosition(KvPlacement& position) const = 0;
  virtual bool GetColor(KvRgb& color) const = 0;  // can be kUnsetColor
  virtual bool GetTransparency(std::int32_t& transparency, bool& isSet) const = 0;
  virtual bool GetLineType(std::int32_t& type) const = 0;
  virtual bool GetLineThickness(std::int32_t& thickness) const = 0;
  virtual bool GetShowState(bool& shown) const = 0;
  virtual bool GetPickState(bool& pickable) const = 0;
  virtual bool GetActivation() const = 0;

  virtual std::int32_t GetChildCount() const = 0;
  // Null outside 0 to count - 1.
  virtual std::unique_ptr<CKvSceneProduct> GetChild(std::int32_t index) const = 0;
};

class NORVLUMO_API CKvScene : public CKvObject {
public:
  enum Mode : std::int32_t {
    kUnknownMode = 0,
    kWorkScene = 1,
    kPartial = 2,  // it stores entries only for the nodes that it changes
    kFull = 3,
  };

  virtual std::optional<std::string> GetName() const = 0;
  virtual std::optional<Mode> GetMode() const = 0;
  // The bytes of an image file, which are the document's; empty without one.
  virtual std::span<const std::uint8_t> GetImage() const = 0;
  virtual bool GetShow() const = 0;
  // Either can be null.
  virtual std::unique_ptr<CKvNamedView> GetCamera() const = 0;
  virtual std::unique_ptr<CKvSceneProduct> GetRootProduct() const = 0;
};

class NORVLUMO_API CKvScenesManager : public CKvObject {
public:
  virtual std::int32_t GetSceneCount() const = 0;
  // The new scenes, then the work scenes. Null outside 0 to count - 1.
  virtual std::unique_ptr<CKvScene> GetScene(std::int32_t index) const = 0;
};
