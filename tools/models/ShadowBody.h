#pragma once
#include "engine/drawing/ModelMesh.h"

// Gives the far version of a moving body a part "shadow": a few rough solids, one a bone, that throw about the same
// shadow as the body with a third of its triangles.
void addShadowBody(ModelMesh& mesh);
