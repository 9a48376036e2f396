#include "core/shell/MainScene.h"

#include "core/framework/debug/DebugMenu.h"
#include "core/shell/GameWorld.h"
#include "engine/objects/Scenes.h"

void Engine::OnCreate() {
  s_Instance = this;
  m_ComponentsObject = &Scenes::CreateObject("EngineComponents", &GetObject());
}

void DeveloperMenu::OnStep() { Kiv::DebugMenu::Instance().Update(); }
void DeveloperMenu::OnGui() { Kiv::DebugMenu::Instance().RenderOnGUI(); }

void DebugFollowTerrainHeight::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  Vector3 place = GetObject().GetPosition();
  place.y = world->GetTerrainHeight(place.x, place.z);
  GetObject().SetPosition(place);
}
