#include "core/shell/Engine.h"

#include "engine/objects/Scenes.h"

void Engine::OnCreate() {
  s_Instance = this;
  m_ComponentsObject = &Scenes::CreateObject("EngineComponents", &GetObject());
}
