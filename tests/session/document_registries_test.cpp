/*
 * Checks how a document keeps its entities by id, how it tells them that it has ended, and how its
 * queue of geometry stays in step with the count of what has been written. The fixture owns the
 * document, while the tests hold shared handles that can outlive it.
 */
#include "norvlumo/session/document_registries.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/session/document.h"
#include "norvlumo/session/entity.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

class DocumentRegistriesTest : public ::testing::Test {
protected:
  std::shared_ptr<CCatV5Entity> Make(int id) {
    auto entity = std::make_shared<CCatV5Entity>(*document_, EntityType::kLine);
    document_->QueueEntity(id, entity);
    return entity;
  }

  std::unique_ptr<CCatiaV5File> document_ = std::make_unique<CCatiaV5File>();
};

TEST_F(DocumentRegistriesTest, AnIdKeepsItsFirstEntity) {
  const auto first = Make(115);
  Make(115);
  EXPECT_EQ(document_->GetEntity(115), first.get());
  EXPECT_EQ(document_->GetEntityType(115), 2);
  EXPECT_EQ(document_->GetEntityType(116), -1);
}

// Handles keep their entity when the document is gone, whatever became of it there.
TEST_F(DocumentRegistriesTest, EveryEntityLearnsThatItsDocumentEnded) {
  // The second entity with id 1 is never found by that id, yet it must be told as well.
  const std::vector entities = {Make(1), Make(1), Make(2), Make(3), Make(4)};
  document_->UnregisterEntity(2);
  document_->SetEntityAside(3);
  EXPECT_EQ(document_->GetEntity(2), nullptr);
  document_ = nullptr;
  for (const auto& entity : entities) EXPECT_EQ(entity->Document(), nullptr);
}

TEST_F(DocumentRegistriesTest, RestoredGeometryIsWrittenAgain) {
  for (const int id : {1, 2, 3, 4}) Make(id);
  // Entities 1 and 2 count as written. Restoring 1 appends it once more, while the unknown 7 adds
  // nothing.
  document_->geometryWritten = 2;
  document_->SetEntityAside(1);
  document_->RestoreEntity(1);
  document_->RestoreEntity(7);
  EXPECT_THAT(document_->geometryQueue, ElementsAre(1, 2, 3, 4, 1));

  // No waiting entity slips after the mark.
  document_->UnregisterEntity(2);
  document_->UnregisterEntity(4);
  EXPECT_THAT(document_->geometryQueue, ElementsAre(1, 3, 1));
  // Entity 2 stood before the mark, so its removal moves the mark from 2 to 1; entity 4 stood
  // behind it and does not.
  EXPECT_EQ(document_->geometryWritten, 1U);
}

}  // namespace
}  // namespace norvlumo::testing
