/*
 * Ties a badge to its two scene entities and keeps it hidden until SetCount first gets a number
 * above 0.
 */
#include "hud/widgets/NotificationCounter.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/text/SVGText.h"

void NotificationCounter::Bind(const SceneBinder& scene, std::string_view root, std::string_view count) {
  scene.Bind(m_Root, root);
  scene.Bind(m_Count, count);
  m_Count->SetTextBoxType(SVGTextBox_Fit);
  m_Root->SetVisible(false);
}

void NotificationCounter::SetCount(int count) {
  m_Root->SetVisible(count > 0);
  m_Count->SetNumber(count, SVGTextNumberFormat_General);
}
