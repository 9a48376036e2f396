/*
 * Keeps scene objects in one process-wide World and drives the hooks of their components through
 * each frame. A new object enters the owning list and either its parent's children or the roots,
 * and Created then enters each component in the phases whose hooks it has and queues its OnStart.
 * Destruction takes two stages: Destroyed only invalidates and queues, so that pointers in the
 * phases and lists stay usable for the rest of the frame. EndFrame then calls OnDestroy, takes the
 * dead out of the lists and frees them.
 */
#include "engine/objects/Scenes.h"

#include <algorithm>

#include "engine/files/Resources.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/SceneLoader.h"

namespace {

constexpr size_t kObjectsPerFrame = 64;  // objects made while a scene is loading

// The components that take part in one phase of a frame, in update order. New ones are held separately until the next
// run, so that hooks can safely create components.
class Phase {
 public:
  void Add(Component& component, int order) { m_new.push_back({order, &component}); }

  template <class Call>
  void Run(const Call& call) {
    // Hooks that add components during the loop only touch m_new, so the iterators over m_entries
    // stay valid. A component added by such a hook is first called in the next run.
    TakeNew();
    for (const Entry& entry : m_entries) call(*entry.component);
  }

  void Forget() {
    // A component can be created and destroyed between two runs. It would then still be in m_new,
    // and its pointer would dangle once EndFrame has freed it.
    TakeNew();
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.component->IsAlive(); });
  }

 private:
  struct Entry {
    int order;
    Component* component;
  };
  // Sorts only the new entries and merges them in, and keeps the order of creation among equal
  // orders. With entries of order 0 and 5, adding 5 and then 0 gives old 0, new 0, old 5, new 5.
  void TakeNew() {
    if (m_new.empty()) return;
    const auto earlier = [](const Entry& a, const Entry& b) { return a.order < b.order; };
    std::stable_sort(m_new.begin(), m_new.end(), earlier);
    const auto old = ptrdiff_t(m_entries.size());
    m_entries.insert(m_entries.end(), m_new.begin(), m_new.end());
    std::inplace_merge(m_entries.begin(), m_entries.begin() + old, m_entries.end(), earlier);
    m_new.clear();
  }

  std::vector<Entry> m_entries, m_new;
};

struct World {
  // Not in order of creation, because EndFrame fills gaps with the last object.
  std::vector<std::unique_ptr<SceneObject>> objects;
  std::vector<SceneObject*> roots;
  Phase steps, lateSteps, guis, pauses;
  // May hold a component more than once; m_started keeps OnStart from running twice.
  std::vector<Component*> starting;
  // Destroyed in this frame.
  std::vector<Component*> oldComponents;
  std::vector<SceneObject*> oldObjects;
  std::vector<std::unique_ptr<SceneLoader>> loaders;
};
// Never destroyed, so that objects left at exit cannot touch destroyed state.
World& world() {
  static World& world = *new World;
  return world;
}

}  // namespace

// ---- making ----

SceneObject& Scenes::CreateObject(std::string name, SceneObject* parent) {
  World& all = world();
  SceneObject& object = *all.objects.emplace_back(std::make_unique<SceneObject>());
  // objects[m_index] must always be the object itself, since EndFrame finds the slot to free by
  // this index.
  object.m_index = all.objects.size() - 1;
  object.m_name = std::move(name);
  object.m_parent = parent;
  (parent ? parent->m_children : all.roots).push_back(&object);
  if (parent) {
    object.m_layer = parent->m_layer;
    object.m_activeInTree = parent->m_activeInTree;
    // The walk through the parent's children in Destroyed is already over, so it cannot reach this
    // child. Left alive, the child would keep a pointer to a freed parent.
    if (!parent->IsAlive()) object.Destroy();
  }
  return object;
}

SceneObject* Scenes::Instantiate(const std::string& path, SceneObject* parent) {
  const auto source = Resources::LoadTemplate(path);
  return source ? &Instantiate(*source, parent) : nullptr;
}

SceneObject* Scenes::Instantiate(const std::string& path, Vector3 position, const Quaternion& rotation) {
  const auto source = Resources::LoadTemplate(path);
  return source ? &source->MakeAt(nullptr, position, rotation) : nullptr;
}

SceneObject& Scenes::Instantiate(const ObjectTemplate& source, SceneObject* parent) {
  return source.MakeAt(parent, Vector3(0), identityRotation());
}

void Scenes::Created(Component& component, ComponentHooks hooks) {
  if (!component.IsAlive()) return;  // an earlier part of the same tree destroyed it
  World& all = world();
  // Set before OnCreate, so that a component destroyed during its own OnCreate still gets
  // OnDestroy. Components that never came this far get neither.
  component.m_created = true;
  if (hooks.step) all.steps.Add(component, component.GetStepOrder());
  if (hooks.lateStep) all.lateSteps.Add(component, component.GetLateStepOrder());
  if (hooks.gui) all.guis.Add(component, component.GetStepOrder());
  if (hooks.pause) all.pauses.Add(component, component.GetStepOrder());
  if (component.m_object->IsActive()) Starting(component);
  component.OnCreate();
  // Destroying an object destroys the components it has at that time. One that was added later is
  // still alive here and has to follow its object.
  if (!component.m_object->IsAlive()) component.Destroy();
}

void Scenes::Starting(Component& component) { world().starting.push_back(&component); }

// Moves the object to the end of its new list. The layer and activity that CreateObject copies
// from a parent are not touched here.
void Scenes::ChangeParent(SceneObject& object, SceneObject* parent) {
  World& all = world();
  std::erase(object.m_parent ? object.m_parent->m_children : all.roots, &object);
  object.m_parent = parent;
  (parent ? parent->m_children : all.roots).push_back(&object);
}

// ---- finding ----

// Follows a path that begins with the object's own name.
static SceneObject* follow(SceneObject& object, std::string_view path) {
  if (!object.IsAlive() || !path.starts_with(object.GetName())) return nullptr;
  path.remove_prefix(object.GetName().size());
  if (path.empty()) return &object;
  // For an object "Store", the path "Store/Visit" leaves "/Visit" and the search goes on with
  // "Visit". The path "Stores" leaves "s", which is a different name and no match.
  return path[0] == '/' ? object.FindPath(path.substr(1)) : nullptr;
}

// Tries all objects of one list before it descends into any of them. If the roots are A and B, and
// A has a child B, the path "B" finds the root.
static SceneObject* followAnywhere(const std::vector<SceneObject*>& objects, std::string_view path) {
  for (SceneObject* object : objects)
    if (SceneObject* found = follow(*object, path)) return found;
  for (SceneObject* object : objects)
    if (object->IsAlive())
      if (SceneObject* found = followAnywhere(object->GetChildren(), path)) return found;
  return nullptr;
}

SceneObject* Scenes::Find(std::string_view path) {
  if (!path.starts_with('/')) return followAnywhere(GetRoots(), path);
  for (SceneObject* root : GetRoots())
    if (SceneObject* found = follow(*root, path.substr(1))) return found;
  return nullptr;
}

const std::vector<SceneObject*>& Scenes::GetRoots() { return world().roots; }
// Destroyed objects stay in the owning list until EndFrame, so they are subtracted.
size_t Scenes::GetObjectCount() { return world().objects.size() - world().oldObjects.size(); }

// ---- loading ----

std::shared_ptr<const Scenes::Loading> Scenes::LoadAdditive(const std::string& name) {
  return world().loaders.emplace_back(std::make_unique<SceneLoader>(name))->GetHandle();
}

bool Scenes::LoadNow(const std::string& name) {
  SceneLoader loader(name);
  while (!loader.GetHandle()->done) loader.Continue(kObjectsPerFrame);
  return !loader.GetHandle()->failed;
}

// The World still owns the object, so Clear reaches it, but searches that start from the roots do
// not.
void Scenes::Hide(SceneObject& object) { std::erase(world().roots, &object); }

// ---- the frame ----

void Scenes::RunStarts() {
  World& all = world();
  for (size_t i = 0; i < all.starting.size(); i++) {  // OnStart may add more
    // Refers to the component and not to its place in the list, which may move when OnStart adds
    // more.
    Component& component = *all.starting[i];
    // If its object has been deactivated, the component starts when the object is active again.
    if (component.m_started || !component.IsAlive() || !component.m_object->IsActive()) continue;
    // Set before the call, so that a second entry for this component is skipped.
    component.m_started = true;
    component.OnStart();
  }
  // This also drops inactive components that were skipped, so they have to be queued again through
  // Starting on activation.
  all.starting.clear();
}

void Scenes::Step() {
  World& all = world();
  for (size_t i = 0; i < all.loaders.size(); i++) all.loaders[i]->Continue(kObjectsPerFrame);
  std::erase_if(all.loaders, [](auto& loader) { return loader->GetHandle()->done; });

  const auto isReady = [](const Component& component) { return component.m_started && component.IsActive(); };
  RunStarts();
  all.steps.Run([&](Component& component) {
    if (isReady(component)) component.OnStep();
  });
  RunStarts();  // so that objects created in a step look right in their first frame
  // A component created during the steps can have its late step in this same frame, whereas its
  // first OnStep waits for the next Step.
  all.lateSteps.Run([&](Component& component) {
    if (isReady(component)) component.OnLateStep();
  });
}

void Scenes::Gui() {
  world().guis.Run([](Component& component) {
    if (component.m_started && component.IsActive()) component.OnGui();
  });
}

void Scenes::Pause(bool paused) {
  world().pauses.Run([paused](Component& component) {
    // Inactive components and those not started yet are told too, unlike in Step and Gui.
    if (component.IsAlive()) component.OnPause(paused);
  });
}

// ---- destruction ----

void Scenes::Destroyed(Component& component) {
  // Lets each component enter the queue only once, however often it is destroyed.
  if (!component.IsAlive()) return;
  component.Invalidate();
  world().oldComponents.push_back(&component);
}

void Scenes::Destroyed(SceneObject& object) {
  if (!object.IsAlive()) return;
  for (size_t i = 0; i < object.m_components.size(); i++) Destroyed(*object.m_components[i]);
  // Children are queued before their parent, and all of them are dead by the time the parent is.
  for (size_t i = 0; i < object.m_children.size(); i++) Destroyed(*object.m_children[i]);
  object.Invalidate();
  world().oldObjects.push_back(&object);
}

void Scenes::EndFrame() {
  World& all = world();
  // OnDestroy and destructors may destroy further objects, so rounds follow until nothing is
  // queued.
  while (!all.oldComponents.empty() || !all.oldObjects.empty()) {
    for (size_t i = 0; i < all.oldComponents.size(); i++)  // OnDestroy may add more
      if (all.oldComponents[i]->m_created) all.oldComponents[i]->OnDestroy();

    for (Phase* phase : {&all.steps, &all.lateSteps, &all.guis, &all.pauses}) phase->Forget();
    std::erase_if(all.starting, [](const Component* component) { return !component->IsAlive(); });
    // Taking the batch leaves both queues empty for whatever the destructors at the end of this
    // round destroy.
    const auto components = std::exchange(all.oldComponents, {});
    const auto objects = std::exchange(all.oldObjects, {});

    // Everything leaves its lists before anything is deleted, and destructors run when no list is being changed.
    std::vector<std::unique_ptr<Component>> deadComponents;
    std::vector<std::unique_ptr<SceneObject>> deadObjects;
    for (Component* component : components) {
      // Components of a dead object are freed along with it. Only those removed from a living
      // object have to be taken out one by one.
      if (!component->m_object->IsAlive()) continue;
      auto& siblings = component->m_object->m_components;
      const auto found =
          std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.get() == component; });
      deadComponents.push_back(std::move(*found));
      siblings.erase(found);
    }
    for (SceneObject* object : objects) {
      SceneObject* const parent = object->m_parent;
      if (!parent)
        std::erase(all.roots, object);
      else if (parent->IsAlive())
        std::erase(parent->m_children, object);
    }
    for (SceneObject* object : objects) {
      auto& slot = all.objects[object->m_index];
      deadObjects.push_back(std::move(slot));
      // The last object moves into the gap: with five objects, freeing index 1 moves the one at 4
      // there and sets its index to 1. If the dead object is itself the last, its slot is already
      // empty and must not be dereferenced.
      if (&slot != &all.objects.back()) {
        slot = std::move(all.objects.back());
        slot->m_index = object->m_index;
      }
      all.objects.pop_back();
    }
  }
}

void Scenes::Clear() {
  World& all = world();
  all.loaders.clear();
  // OnDestroy may create objects, which then need another round. This ends only if the hooks stop
  // doing so.
  while (!all.objects.empty()) {
    for (size_t i = 0; i < all.objects.size(); i++) all.objects[i]->Destroy();
    EndFrame();
  }
}
