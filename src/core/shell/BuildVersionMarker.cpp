/*
 * Copies the scene's values to the static strings. The first text that is not empty wins, so a
 * later marker cannot replace it.
 */
#include "core/shell/BuildVersionMarker.h"

#include "engine/objects/ComponentTypes.h"

void BuildVersionMarker::OnStart() {
  if (s_buildVersion.empty()) s_buildVersion = m_BuildVersion;
  if (s_buildTime.empty()) s_buildTime = m_BuildTime;
}

void BuildVersionMarker::Describe(ComponentFields<BuildVersionMarker>& fields) {
  fields.Add("m_BuildVersion", &BuildVersionMarker::m_BuildVersion);
  fields.Add("m_BuildTime", &BuildVersionMarker::m_BuildTime);
}
