#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/objects/Ref.h"
#include "quests/QuestData.h"

class Json;
class Texture;

// A live camp quest or tutorial step. The QuestManager creates it from a table row, calls Process once a frame and acts
// on the state that Process leaves behind. The derived class decides when the quest is fulfilled.
class QuestType : public Referable {
 public:
  // The order matters: the states from Complete on count as fulfilled.
  enum QuestState { Active = 0, Expired = 1, Canceled = 2, Complete = 3, Claimed = 4 };

  // Runs after creation, and a second time after DeSerialize when the quest comes from a save.
  virtual void Init(const QuestData& data, int createdAtLevel);
  // Runs when a claimed quest is retired, and whenever a tutorial step is dropped, finished or not.
  virtual void Release() {}
  virtual void Process();
  virtual void OnLevelUP();  // takes a minute off a timed quest

  virtual void Cancel();
  // Pays the reward. False, and nothing changes, unless the state is Complete.
  virtual bool Claim();

  virtual QuestState GetState() const { return m_State; }
  virtual bool IsComplete() const { return m_State >= Complete; }
  virtual bool WasCanceled() const { return m_State == Canceled; }
  virtual bool HasExpired() const { return m_State == Expired; }

  template <class Type>
  bool Is() const {
    return dynamic_cast<const Type*>(this) != nullptr;
  }
  const QuestData& Data() const { return *m_Data; }
  int CreatedAtLevel() const { return m_CreatedAtLevel; }  // all amounts and rewards are those of this level
  int64_t ExpiresAt() const { return m_ExpiresAt; }        // game time in seconds; -1 for an untimed quest
  int GetTimeRemaining() const;                            // seconds; meaningless for an untimed quest

  // The board shows the image at GetIconPath, or GetIconTexure when that path is empty.
  virtual std::string GetIcon() const;
  virtual std::shared_ptr<Texture> GetIconTexure() const;
  virtual std::string GetIconPath() const { return ""; }

  virtual void Serialize(Json& object) const;
  virtual void DeSerialize(const Json& token);
  static const char* StateToString(QuestState state);
  static QuestState StringToState(std::string_view text);

 protected:
  bool IsTimeUp() const;

  const QuestData* m_Data = nullptr;
  QuestState m_State = Active;

 private:
  QuestState m_PrevState = Active;  // the state at the last Process, to notice a change
  int64_t m_ExpiresAt = -1;
  int m_CreatedAtLevel = 1;
};
