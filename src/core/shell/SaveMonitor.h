#pragma once
#include <set>
#include <string>

#include "core/framework/Singleton.h"

// Tells the player about problems with the save files. A file that could not be written is also logged, and the program
// ends with a failure if the last attempt to write it failed.
class SaveMonitor : public Singleton<SaveMonitor> {
 public:
  // Records whether a file was written, and returns `isWritten`.
  bool Record(const std::string& path, bool isWritten);
  // The saved village could not be loaded. `message` is the phrase that says what was loaded instead.
  void SetLoadFailure(const char* message) { m_LoadFailure = message; }
  void Process();  // called once per frame in a loaded world; shows the popups

 private:
  friend Singleton;
  SaveMonitor() = default;

  std::set<std::string> m_FailingPaths;
  bool m_HasReportedFailedSave = false;
  const char* m_LoadFailure = nullptr;
};
