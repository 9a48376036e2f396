#pragma once
#include <string>

#include "quests/types/QuestType.h"

// Complete once a finished building of the needed kind stands.
class QuestTypeBuild : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  std::string GetIconPath() const override;

 private:
  std::string m_TargetBuilding;
};
