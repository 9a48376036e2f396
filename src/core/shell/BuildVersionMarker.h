#pragma once
#include <string>

#include "engine/objects/SceneObject.h"

// Provides the version and build date of the program, which are set in the main scene.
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
