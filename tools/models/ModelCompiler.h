#pragma once
#include "Recipes.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Compiles one variant of a model, with both levels of detail. Throws SourceError.
ModelMesh compileModel(const Recipes& recipes, const SourceLine& model, const VariantOptions& options);
