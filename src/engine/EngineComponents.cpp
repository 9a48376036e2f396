/*
 * Registers the engine's components, from animation and rendering to colliders, sound, navigation
 * and particles, with ComponentTypes, each under a text name.
 */
#include "engine/animation/AnimationClips.h"
#include "engine/animation/BonePose.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/Lights.h"
#include "engine/ground/Colliders.h"
#include "engine/ground/ModelCollider.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"

// Each name matches its class, but the two are written separately: renaming a class leaves the
// registered string as it was. A string that is changed here must also change wherever components
// are looked up by name.
void addEngineComponents() {
  ComponentTypes::Add<AnimationClips>("AnimationClips");
  ComponentTypes::Add<BonePose>("BonePose");
  ComponentTypes::Add<Camera>("Camera");
  ComponentTypes::Add<PointLight>("PointLight");
  ComponentTypes::Add<MeshRenderer>("MeshRenderer");
  ComponentTypes::Add<ModelRenderer>("ModelRenderer");
  ComponentTypes::Add<SunLight>("SunLight");
  ComponentTypes::Add<BoxCollider>("BoxCollider");
  ComponentTypes::Add<ModelCollider>("ModelCollider");
  ComponentTypes::Add<MeshCollider>("MeshCollider");
  ComponentTypes::Add<AudioListener>("AudioListener");
  ComponentTypes::Add<AudioSource>("AudioSource");
  ComponentTypes::Add<NavObstacle>("NavObstacle");
  ComponentTypes::Add<NavAgent>("NavAgent");
  ComponentTypes::Add<ParticleSystem>("ParticleSystem");
  ComponentTypes::Add<NavMeshLoader>("NavMeshLoader");
}
