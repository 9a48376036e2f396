#pragma once
#include <string>

class Json;

// A save file that knows its own path and how to serialize itself.
class SaveGame {
 public:
  virtual ~SaveGame() = default;

  // Returns false when the file could not be written; the old one then stays. An unchanged file is not written again.
  // The first save after a load also writes a backup.
  virtual bool Save();
  // Loads the file, or its backup if it is missing or damaged. Damaged files are set aside. If there is nothing to
  // load, calls Reset.
  virtual void Load();

  virtual void Serialize(Json& /*saveData*/) {}
  virtual void DeSerialize(const Json& /*saveData*/) {}
  virtual void Reset() {}
  virtual std::string GetSavePath() const;

  // Renames a save that could not be loaded, so that the next save does not overwrite it and it might still be
  // repaired. Logs whether it was damaged or unreadable. Ends the program if it cannot be renamed. Returns false and
  // does nothing when there is no such file.
  static bool SetAsideUnloadable(const std::string& path);

  // The suffix of all save file names.
  static void SetVersionString(std::string newVersion) { m_VersionString = std::move(newVersion); }

 protected:
  static inline std::string m_VersionString;

 private:
  bool m_hasBackup = false;  // written since the last load
};
