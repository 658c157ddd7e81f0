// A V5 container file of any kind with all that this layer of the reader makes of it: its tables, its links,
// its drafting standard, its decoded entities, its tessellation, and the spec objects of every container that
// holds some. Its bodies have no names and colours: a part that OpenPartDocument opens has them.
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/loader/document_contents.h"

class NORVLUMO_API WholeDocument final : public DocumentContents {
public:
  // Never throws for what the file holds. What was loaded before a failure can be asked.
  explicit WholeDocument(std::string_view path);
  ~WholeDocument() override;

  bool IsWhole() const { return failure_.empty(); }
  // What keeps it from being whole, or of several things the first: "the container CATPrtCont does not parse:
  // Damaged object in the record of object 4 from byte 1437 on (V5R24)". Names in it are the file's.
  const std::string& GetFailure() const { return failure_; }

  const DocumentProbe& GetProbe() const { return probe_; }
  // Null for a container that holds no spec objects. The position is that in the record's containers.
  CKvSpecBlock* GetBlock(std::size_t container) const;
  // A container of an application that no reader knows need not parse. It then has no block.
  bool IsUnread(std::size_t container) const { return unread_.contains(container); }
  // Of the first container of that name.
  CKvSpecBlock* FindBlock(std::string_view name) const;
  // The records of the naming stream, which ties cells to the features that made them.
  struct NamingCounts {
    std::size_t scopes;
    std::size_t nodes;
  };
  NamingCounts CountNamingRecords() const;

private:
  void NoteFailure(const CKvException& failure) override;
  void KeepPropertyStream(std::vector<std::uint8_t> bytes) override;

  void Load(std::string_view path);
  void CheckStreams();
  void AskCgr();
  void CollectBlocks();
  CKvSpecBlock* ParseOtherContainer(std::size_t position);
  // The first failure stays.
  void Fail(std::string failure);

  std::string failure_;
  DocumentProbe probe_;
  std::vector<std::unique_ptr<CKvSpecBlock>> otherBlocks_;  // of containers that the table has no slot for
  std::vector<CKvSpecBlock*> blocks_;                       // per container
  std::set<std::size_t> unread_;
};
