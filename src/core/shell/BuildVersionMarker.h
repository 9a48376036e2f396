#pragma once
#include <string>

#include "engine/objects/ComponentTypes.h"

// Tells the program its version and date. The main scene holds one; the first one counts.
class BuildVersionMarker : public Component {
 public:
  static const std::string& BUILD_VERSION() { return s_buildVersion; }
  static const std::string& BUILD_TIME() { return s_buildTime; }

  void OnStart() override;
  static void Describe(ComponentFields<BuildVersionMarker>& fields);

 private:
  static inline std::string s_buildVersion, s_buildTime;
  std::string m_BuildVersion, m_BuildTime;
};
