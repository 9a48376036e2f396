#pragma once
#include <string>

#include "quests/types/QuestType.h"

// Complete while the stock holds enough of a resource. Claiming it hands the resource over.
class QuestTypeGather : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  void Cancel() override;
  bool Claim() override;

  int GetQuantityRemaining() const;  // what the stock still lacks

 private:
  void RecordOutcome(const char* eventId) const;

  int m_TargetQuantity = 0;
  std::string m_TargetResource;
};
