#include "hud/overlay/ProgressBar.h"

// STAND-IN: neutral answers until this class is built.
void ProgressBar::SetIcon(const std::string& path) { m_CurrentIcon = path; }
