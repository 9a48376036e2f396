#pragma once
#include <string>

#include "quests/types/QuestType.h"

// A card that asks for nothing and can be claimed at once.
class QuestTypeMessage : public QuestType {
 public:
  void Process() override {
    QuestType::Process();
    if (m_State == Active) m_State = Complete;
  }
  std::string GetIcon() const override { return "HUD_Icon_Messages.png"; }
};
