#include "services/platform/FullScreenVideoPlayer.h"

#include "core/framework/debug/Debug.h"
#include "engine/objects/ComponentTypes.h"

void FullScreenVideoPlayer::Describe(ComponentFields<FullScreenVideoPlayer>& fields) {
  fields.Add("m_graceFrames", &FullScreenVideoPlayer::m_graceFrames);
}

bool FullScreenVideoPlayer::Finished() {
  if (m_graceFrames > 0) m_graceFrames--;
  return m_graceFrames <= 0;
}

void FullScreenVideoPlayer::PlayMovie(const std::string& fileName, bool /*hideControls*/) {
  Kiv::Debug::LogWarning("FullScreenVideoPlayer: this platform cannot play ", fileName);
}
