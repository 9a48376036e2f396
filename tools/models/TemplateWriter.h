#pragma once
#include <string>

#include "ModelVariants.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Writes the object template that shows a model variant: its renderer, collider and navigation obstacles, and a child
// object for each bone and mark.
//
// Recipes have their front at -z, but the game expects it at +z. So the model is a child object that is turned by 180
// degrees, with all bones and marks below it. Models that the game itself does not turn have the key straight=1.
std::string writeTemplate(const ModelVariant& variant, const ModelMesh& mesh);
