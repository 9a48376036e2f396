/*
 * Accepts names of five or more characters that contain "Bone"; "Bone" alone fails.
 */
#include "engine/drawing/ModelMesh.h"

bool isHeldThing(const std::string& bone) { return bone.size() > 4 && bone.find("Bone") != std::string::npos; }
