#pragma once
#include <memory>
#include <string_view>

#include "core/framework/OrderedMap.h"

class QuestType;

// Finds the class of a quest by the QUEST_TYPE word of its row: "Gather" makes a QuestTypeGather.
class QuestTypeRegistry {
 public:
  static bool Has(std::string_view word) { return Instance().m_factories.Has(word); }
  static std::shared_ptr<QuestType> Create(std::string_view word);  // null for an unknown word

  template <class Type>
  void Add(std::string_view word) {
    m_factories[word] = []() -> std::shared_ptr<QuestType> { return std::make_shared<Type>(); };
  }

 private:
  QuestTypeRegistry();
  static const QuestTypeRegistry& Instance();

  OrderedMap<std::shared_ptr<QuestType> (*)()> m_factories;
};
