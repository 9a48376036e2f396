#pragma once
#include <string>

class Json;

// A save file that knows its own path and how to serialize itself.
class SaveGame {
 public:
  virtual ~SaveGame() = default;

  // False, and the old file stays, when it could not be written.
  virtual bool Save();
  // Loads the file. A missing or damaged file resets the state instead, and a damaged one is set aside.
  virtual void Load();

  virtual void Serialize(Json& /*saveData*/) {}
  virtual void DeSerialize(const Json& /*saveData*/) {}
  virtual void Reset() {}
  virtual std::string GetSavePath() const;

  // For a save that could not be loaded. Unless it is simply missing, logs whether it is unreadable or damaged and
  // renames it, so that the next save does not overwrite what somebody might still rescue.
  static void SetAsideUnloadable(const std::string& path);

  // The suffix of all save file names.
  static void SetVersionString(std::string newVersion) { m_VersionString = std::move(newVersion); }

 protected:
  static inline std::string m_VersionString;
};
