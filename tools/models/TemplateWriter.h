#pragma once
#include <string>

#include "Bodies.h"
#include "engine/drawing/meshes/ModelMesh.h"

// The text of the template that shows a body: its mesh, what a tap can hit, what walkers go round, and an object for
// each bone and each marked place.
//
// Models are made with their front at -z, the game looks along +z. So the mesh hangs half a turn below the root, and
// all that is measured on the model hangs below the mesh. What the game does not turn says so in its recipe:
// straight=1.
std::string writeTemplate(const Body& body, const ModelMesh& mesh);
