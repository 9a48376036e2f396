/*
 * Spreads the creation of a scene over many calls, so that no single call has to make it all.
 * Continue works through a stack of jobs that point into m_source, which must therefore stay
 * unchanged until Finish. Once the handle is done, whether loaded or failed, Continue must not be
 * called again.
 */
#include "engine/objects/SceneLoader.h"

#include "engine/base/Log.h"
#include "engine/files/Resources.h"

constexpr uint64_t kBytesPerCall = 128 << 10;

SceneLoader::SceneLoader(std::string name) : m_name(std::move(name)) {}

SceneLoader::~SceneLoader() {
  if (m_loadingRoot) m_loadingRoot->Destroy();
}

void SceneLoader::Continue(size_t objects) {
  if (!m_wasRead) {
    m_wasRead = true;
    Read();
    return;
  }
  const uint64_t enough = Resources::GetBytesRead() + kBytesPerCall;
  for (; objects && !m_jobs.empty() && Resources::GetBytesRead() < enough; objects--) {
    const Job job = m_jobs.back();
    m_jobs.pop_back();
    SceneObject& made = job.source->MakeAlone(job.parent, m_components);
    const auto& children = job.source->GetChildren();
    for (size_t i = children.size(); i-- > 0;) m_jobs.push_back({&children[i], &made});
    m_made++;
  }
  // The extra 1 keeps progress below 1 until Finish: 3 made and 4 waiting give 3/8.
  m_handle->progress = float(m_made) / float(m_made + m_jobs.size() + 1);
  if (m_jobs.empty()) Finish();
}

void SceneLoader::Read() {
  try {
    if (const auto text = Resources::LoadText("Scenes/" + m_name + ".objects"))
      m_source = ObjectTemplate::ReadScene(*text, m_name);
  } catch (const SourceError& error) {
    logError(error.what());
  }
  if (m_source.empty()) {
    m_handle->failed = m_handle->done = true;
    return;
  }
  m_loadingRoot = &Scenes::CreateObject("Loading");
  m_loadingRoot->SetActive(false);
  Scenes::Hide(*m_loadingRoot);
  for (size_t i = m_source.size(); i-- > 0;) m_jobs.push_back({&m_source[i], m_loadingRoot.Get()});
}

void SceneLoader::Finish() {
  // A copy, because moving the roots changes the original list during the loop.
  const std::vector<SceneObject*> roots = m_loadingRoot->GetChildren();
  // The roots become active here, before CallOnCreate, so the callbacks see the scene in its final
  // state.
  for (SceneObject* root : roots) root->SetParent(nullptr, false);
  m_loadingRoot->Destroy();
  ObjectTemplate::CallOnCreate(m_components);
  m_handle->root = roots.front();
  m_handle->progress = 1;
  m_handle->done = true;
}
