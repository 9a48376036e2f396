#pragma once
#include "Recipes.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Builds one look of a model, near and far. Throws SourceError.
ModelMesh compileModel(const Recipes& recipes, const SourceLine& model, const Look& look);
