#pragma once
#include "engine/objects/SceneObject.h"

// Tags the single root object of a sub-scene.
class SubSceneRoot : public Component {};
