#include "engine/objects/Component.h"

#include "engine/objects/Scenes.h"

void Component::Destroy() { Scenes::Destroyed(*this); }
