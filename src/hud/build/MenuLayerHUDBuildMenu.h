#pragma once
#include <string>
#include <string_view>
#include <vector>

// The drawer with everything that can be built. Opens on menu event 201, closes on 202.
class MenuLayerHUDBuildMenu {
 public:
  static MenuLayerHUDBuildMenu* GetInstance();  // null before its menu list is loaded
  static bool IsOpen();
  static void ShowOnEnter();  // opens as soon as the HUD comes back

  void Show();
  void Hide();
  void SetHintMenuItem(const std::string& buildingId);  // highlights a card and opens its tab

  // Refreshes the list and says whether the building is in it.
  bool DoesItemExist(const std::string& buildingId);
  // What the player may see of a category. The list is overwritten by the next call.
  const std::vector<std::string>& GetFilteredBuildingData(std::string_view category, bool sortedForBuildMenu);

  // Counts the badges for what can be built again, within half a second.
  void RequestRefreshCanBeBuiltNotifications();
  float m_CanBeBuildRefreshTimer = 0;  // seconds
};
