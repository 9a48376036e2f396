#pragma once
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"

// A scene that is being loaded. Its objects are created under an inactive, unlisted root. When all exist, they move
// into the world together and their components are notified.
class SceneLoader {
 public:
  explicit SceneLoader(std::string name);
  ~SceneLoader();

  // The first call parses the scene file. Each later call creates up to `objects` objects, or fewer if they load large
  // files.
  void Continue(size_t objects);
  const std::shared_ptr<Scenes::Loading>& GetHandle() const { return m_handle; }

 private:
  void Read();
  void Finish();

  // The objects still to create, with the next one last.
  struct Job {
    const ObjectTemplate* source;
    SceneObject* parent;
  };
  std::string m_name;
  std::shared_ptr<Scenes::Loading> m_handle = std::make_shared<Scenes::Loading>();
  bool m_wasRead = false;
  std::vector<ObjectTemplate> m_source;
  std::vector<Job> m_jobs;
  size_t m_made = 0;
  Ref<SceneObject> m_loadingRoot;
  std::vector<ObjectTemplate::NewComponent> m_components;
};
