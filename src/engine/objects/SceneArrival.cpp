/*
 * Builds a scene over several calls of Continue. The first call reads the templates, later ones
 * take jobs from a stack and make one object each under an inactive, hidden parent, and the last
 * one moves the finished roots to the top level together. Progress and the result are reported
 * through m_handle.
 */
#include "engine/objects/SceneArrival.h"

#include "engine/base/Log.h"
#include "engine/files/Resources.h"

constexpr uint64_t kBytesACall = 128 << 10;

SceneArrival::SceneArrival(std::string name) : m_name(std::move(name)) {}

SceneArrival::~SceneArrival() {
  if (m_nursery) m_nursery->Destroy();
}

void SceneArrival::Continue(size_t objects) {
  if (!m_wasRead) {
    m_wasRead = true;
    Read();
    return;
  }
  // The limit is tested between objects, so one that reads more than 128 KiB is still completed
  // and then ends the call.
  const uint64_t enough = Resources::GetBytesRead() + kBytesACall;
  for (; objects && !m_jobs.empty() && Resources::GetBytesRead() < enough; objects--) {
    const Job job = m_jobs.back();
    m_jobs.pop_back();
    SceneObject& made = job.source->MakeAlone(job.parent, m_components);
    const auto& children = job.source->GetChildren();
    // Pushed in reverse, because jobs are taken from the end: children A, B are stacked as B, A,
    // and A is made first.
    for (size_t i = children.size(); i-- > 0;) m_jobs.push_back({&children[i], &made});
    m_made++;
  }
  m_handle->progress = float(m_made) / float(m_made + m_jobs.size() + 1);
  if (m_jobs.empty()) Finish();
}

void SceneArrival::Read() {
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
  m_nursery = &Scenes::CreateObject("Arriving");
  m_nursery->SetActive(false);
  Scenes::Hide(*m_nursery);
  for (size_t i = m_source.size(); i-- > 0;) m_jobs.push_back({&m_source[i], m_nursery.Get()});
}

void SceneArrival::Finish() {
  const std::vector<SceneObject*> roots = m_nursery->GetChildren();
  for (SceneObject* root : roots) root->SetParent(nullptr, false);
  m_nursery->Destroy();
  ObjectTemplate::Announce(m_components);
  m_handle->root = roots.front();
  m_handle->progress = 1;
  m_handle->done = true;
}
