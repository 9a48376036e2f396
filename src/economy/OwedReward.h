#pragma once
#include <memory>
#include <vector>

#include "economy/ResourceBundle.h"

class Json;

// A reward that the player has won, but that a screen still has to present. It is paid exactly once, when the first of
// these happens:
//   - the screen calls Pay or Take,
//   - the last copy of this handle is dropped or overwritten (the economy then pays it in its next frame),
//   - the game pauses.
// Until then it is part of the save, so it survives a crash as well.
class OwedReward {
 public:
  OwedReward() = default;  // nothing is owed
  explicit OwedReward(ResourceBundle bundle, int xp = 0, int wheelSpins = 0);

  bool IsOwed() const { return m_Record && m_Record->m_IsOwed; }
  const ResourceBundle& GetBundle() const;  // also after it was paid; empty for a default handle

  void Pay();  // does nothing when it is no longer owed
  // For a screen that pays the reward itself, for example with flying coins. If this returns true, the caller must
  // credit the reward.
  [[nodiscard]] bool Take();

  // ---- all owed rewards ----
  static void PayAll();
  static void PayAbandoned();  // those that no handle refers to
  static void ForgetAll();     // called when their world is unloaded
  static Json SerializeAll();
  static void DeSerializeAll(const Json& records);  // the economy pays them in its next frame

 private:
  struct Record {
    ResourceBundle m_Bundle;
    int m_Xp = 0, m_WheelSpins = 0;
    bool m_IsOwed = true;
  };
  explicit OwedReward(std::shared_ptr<Record> record) : m_Record(std::move(record)) {}

  static inline std::vector<std::shared_ptr<Record>> s_Owed;
  std::shared_ptr<Record> m_Record;
};
