#include "hud/overlay/HarvestItem.h"

// STAND-IN: neutral answers until this class is built.
void HarvestItem::SetIcon(const std::string& path) { m_CurrentIcon = path; }
void HarvestItem::RefreshBG() {}
void HarvestItem::RefreshBG(SVGText*, SVGPanel*) {}
