// The documents of one assembly. A link is followed once, and a file is read once, by whatever paths it is
// reached; one that fails is not tried again.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/reader/core/container/linked_files.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/kv_product.h"

class CKvPart;

namespace norvlumo::assembly {

class PartStructure;

// What was read of a part. All but its shapes is read when it is asked for, and stays, also when the file is
// replaced or removed.
struct LinkedPart {
  Representations representations;
  bool isSound = false;
  std::unique_ptr<const PartStructure> structure;
  std::optional<std::unique_ptr<CKvPart>> opened;  // null for a file that is no part
};

// What the instances of one link, or of one component, have in common.
struct Source {
  CKvProduct::Kind kind = CKvProduct::kOtherDocument;
  FilePath path;
  bool isFileMissing = false;  // or it is cut short, or another document
  bool isLoaded = true;
  CKvProdApp* linkingLoader = nullptr;
  std::int32_t linkIndex = -1;
  // The product that a product document or a component defines; null for others.
  const InstanceAttributes* product = nullptr;
  const Representations* representations = nullptr;
  LinkedPart* part = nullptr;  // null for others, and for a part whose file is missing

  bool IsRead() const { return part != nullptr ? part->isSound : isLoaded; }
  std::optional<KvIdentifier> GetDocumentIdentifier() const;
};

class LinkedDocuments {
public:
  explicit LinkedDocuments(const OpenSettings& settings);
  ~LinkedDocuments();
  LinkedDocuments(const LinkedDocuments&) = delete;
  LinkedDocuments& operator=(const LinkedDocuments&) = delete;

  const Source& OfTopDocument(const char* path);
  const Source& OfComponent(CKvProdApp& document, const Object& product);
  // Null for a file that is there, and is neither a part nor a product.
  const Source* OfLink(CKvProdApp& document, std::int32_t link);
  // The same, but nothing of it is loaded.
  const Source& Unloaded(const Source& source);
  // For an instance inside a product that is missing.
  const Source& Placeholder() const { return placeholder_; }

  // All links to one document take the last file of it that could be read. So it is there for all of them as
  // soon as one finds it. Whether a product has changed by that, and the tree with it.
  bool UnifyFiles();

  // A connector that names no geometry stands for another one, of the same document or the component's,
  // perhaps over several steps. Null where a document or a connector is missing.
  const Object* FindNamingConnector(const Object* connector, CKvProdApp& document);

  // What a product or part has published under a name; null without it.
  const Object* FindPublication(const Object* product, const std::string& name);

  // What a part says of itself, as the root of its product structure; null without its file.
  const Object* ProductOf(const Source& part);
  // With the geometry that constraints, welds and publications name. Null without its file, and for one that
  // is no part.
  CKvPart* OpenPart(const Source& part);

  const OpenSettings& GetSettings() const { return settings_; }
  TextPool& GetTexts() { return texts_; }
  FileFinder& GetFinder() { return finder_; }
  const FileFinder& GetFinder() const { return finder_; }
  ReaderError GetError() const { return error_; }

private:
  std::optional<Source> ResolveLinkPath(CKvProdApp& document, std::int32_t link);
  void LoadLinkedProduct(Source& source, bool isTopLevel);
  void RegisterDocumentIdentifier(Source& source);

  OpenSettings settings_;
  TextPool texts_;
  FileFinder finder_;
  ReaderError error_ = ReaderError::kNone;

  // By the identity that the file had when a link first led to it. Null for products that failed.
  std::map<std::string, std::unique_ptr<CKvProdApp>> products_;
  std::map<std::string, LinkedPart> parts_;

  Source top_;
  std::map<std::pair<const CKvProdApp*, std::int32_t>, std::optional<Source>> links_;
  std::map<const Object*, Source> components_;
  std::map<const Source*, Source> unloaded_;
  std::map<const Object*, std::map<std::string, const Object*>> publications_;
  const Source placeholder_{.path = {"Unretrieved Document", "Unretrieved Document"}, .isFileMissing = true};
  std::map<std::pair<KvIdentifier, std::string>, std::vector<Source*>> namesakes_;
};

}  // namespace norvlumo::assembly
