#pragma once
#include <set>
#include <string>

#include "core/framework/Singleton.h"

// Makes sure that a failed save is noticed. It is logged, the player is told once in a popup, and the program ends with
// a failure if the last attempt to write any save failed.
class SaveMonitor : public Singleton<SaveMonitor> {
 public:
  // Notes the outcome of one write, and returns it.
  bool Record(const std::string& path, bool isWritten);
  void Process();  // once a frame in a loaded world

 private:
  friend Singleton;
  SaveMonitor() = default;

  std::set<std::string> m_FailingPaths;
  bool m_HasToldPlayer = false;
};
