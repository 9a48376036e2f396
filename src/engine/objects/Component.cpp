#include "engine/objects/Component.h"

#include "engine/objects/Scenes.h"

bool Component::IsActive() const { return m_enabled && IsAlive() && m_object->IsActive(); }

void Component::Destroy() { Scenes::Destroyed(*this); }
