#pragma once
#include <string_view>

class SceneBinder;
class SVGEntity;
class SVGText;

// A round badge with a count. In a scene it is the widget `badge`.
struct NotificationCounter {
  void Bind(const SceneBinder& scene, std::string_view root, std::string_view count);
  void SetCount(int count);  // the badge is visible only above 0

  SVGEntity* m_Root = nullptr;
  SVGText* m_Count = nullptr;
};
