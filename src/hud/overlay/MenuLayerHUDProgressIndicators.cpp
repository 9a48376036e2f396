#include "hud/overlay/MenuLayerHUDProgressIndicators.h"

#include "economy/Economy.h"

// STAND-IN: neutral answers until this class is built.
BuildingLabel* MenuLayerHUDProgressIndicators::AllocateBuildingLabel() { return nullptr; }
void MenuLayerHUDProgressIndicators::ReleaseBuildingLabel(BuildingLabel*) {}
void MenuLayerHUDProgressIndicators::ShowFloatAwayText(const Ref<Building>&, const std::string&, FloatAwayStyle) {}
void MenuLayerHUDProgressIndicators::ShowFloatAwayText(Vector3, const std::string&, FloatAwayStyle) {}
void MenuLayerHUDProgressIndicators::ShowFloatAwayTextTag(const Ref<Building>&, const std::string&, FloatAwayStyle) {}
void MenuLayerHUDProgressIndicators::ShowFloatAwayIcon(const Ref<Building>&, const std::string&, int) {}
void MenuLayerHUDProgressIndicators::CacheAutoSellFloatAwayText(const Ref<Building>&, int) {}
void MenuLayerHUDProgressIndicators::TriggerResourceFlyToStore(Vector3, const std::string&) {}
void MenuLayerHUDProgressIndicators::TriggerXPFlyToHUD(Vector3, int amount) { Economy::Instance().AwardXP(amount); }
