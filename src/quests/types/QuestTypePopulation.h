#pragma once
#include <string>

#include "quests/types/QuestType.h"

// Complete once enough villagers live in the camp.
class QuestTypePopulation : public QuestType {
 public:
  void Process() override;
  std::string GetIconPath() const override { return "SVG/PNG/ResourceIcon_People"; }
};
