#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

// What the rules of the game ask of the popups.

// Any question or message with up to three buttons.
class MenuLayerGenericPopup {
 public:
  struct PopupData;
  using GenericPopupCallback = std::function<void(const PopupData&)>;
  struct PopupData {
    struct Option {
      std::string m_Label, m_BackgroundImage;
      GenericPopupCallback m_Callback;
    };
    std::string m_Title, m_Message;  // tags of phrases, or plain text
    int m_MessageFontSize = 60, m_TitleFontSize = 80;
    bool m_HasDimissButton = false, m_HasBackgroundGradient = true;
    Ref<Building> m_Building;
    std::string m_ResourceID;
    std::vector<Option> m_Options;

    void AddOption(std::string label, GenericPopupCallback callback, std::string backgroundImage);
  };
  // Shows as soon as no other popup is up. One at a time: a later call replaces what waits.
  static void QueuePopup(PopupData data);
};

class MenuLayerCampNamePopup {
 public:
  static void ShowPopup(const Ref<VillageSign>& toEdit);
};

// Offers to pay what is missing in pearls.
class MenuLayerExchangePopup {
 public:
  static void SetData(std::shared_ptr<const ResourceBundle> costs, std::function<void()> onConversion,
                      std::function<void()> onCancel);
};

class MenuLayerIAP {
 public:
  static Vector2 GetLastPressedButtonPosition();
};

class MenuLayerIAPCratePopup {
 public:
  using OnClaimed = std::function<void()>;
  static void SetData(std::shared_ptr<const ResourceBundle> reward, OnClaimed callback);
};

class MenuLayerScavengePopup {
 public:
  static void SetData(std::shared_ptr<const ResourceBundle> reward);  // shown and paid out by the popup
};

class MenuLayerSpeedUpPopup {
 public:
  using SpeedUpConfirmDelegate = std::function<void()>;
  using SpeedUpActionTimeLeftDelegate = std::function<int()>;  // seconds
  static void SetData(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeft, std::string messageTag);
};

// The list of everything that is going on in the camp.
class MenuLayerTaskMenu {
 public:
  struct TaskData {
    TaskData(const Ref<Building>& building, MenuLayerSpeedUpPopup::SpeedUpConfirmDelegate callback,
             MenuLayerSpeedUpPopup::SpeedUpActionTimeLeftDelegate timeLeftUpdate, std::string icon,
             const std::string& taskName, int duration);
    Ref<Building> m_Building;
    MenuLayerSpeedUpPopup::SpeedUpConfirmDelegate m_Callback;
    MenuLayerSpeedUpPopup::SpeedUpActionTimeLeftDelegate m_TimeLeftUpdate;
    std::string m_Icon, m_TaskName, m_BuildingName;
    int m_Duration, m_TimeLeft = 0, m_PremiumCost = 0;
  };
};
