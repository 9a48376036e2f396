/*
 * Enters point lights and suns in the component registry from creation to destruction, and lists
 * their adjustable fields by name. Inactive components stay registered, so code that reads the
 * registry has to check IsActive.
 */
#include "engine/drawing/lighting/Lights.h"

#include "engine/drawing/ComponentRegistry.h"
#include "engine/objects/ComponentTypes.h"

void PointLight::Describe(ComponentFields<PointLight>& fields) {
  fields.Add("m_Radius", &PointLight::m_Radius).Add("m_Light", &PointLight::m_Light);
}
void PointLight::OnCreate() { ComponentRegistry<PointLight>::Add(*this); }
void PointLight::OnDestroy() { ComponentRegistry<PointLight>::Remove(*this); }

void SunLight::Describe(ComponentFields<SunLight>& fields) { fields.Add("m_Intensity", &SunLight::m_Intensity); }
void SunLight::OnCreate() { ComponentRegistry<SunLight>::Add(*this); }
void SunLight::OnDestroy() { ComponentRegistry<SunLight>::Remove(*this); }
