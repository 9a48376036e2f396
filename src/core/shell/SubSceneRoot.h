#pragma once
#include "engine/objects/ComponentTypes.h"

// Tags the single root object of a sub-scene.
class SubSceneRoot : public Component {};
