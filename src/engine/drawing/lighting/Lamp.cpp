/*
 * Enters lamps and suns in the component registry from creation to destruction, which is where
 * lighting code looks them up, and lists their adjustable fields by name.
 */
#include "engine/drawing/lighting/Lamp.h"

#include "engine/drawing/ComponentRegistry.h"

void Lamp::Describe(ComponentFields<Lamp>& fields) {
  fields.Add("m_Radius", &Lamp::m_Radius).Add("m_Light", &Lamp::m_Light);
}
void Lamp::OnCreate() { ComponentRegistry<Lamp>::Add(*this); }
void Lamp::OnDestroy() { ComponentRegistry<Lamp>::Remove(*this); }

void SunLight::Describe(ComponentFields<SunLight>& fields) { fields.Add("m_Intensity", &SunLight::m_Intensity); }
void SunLight::OnCreate() { ComponentRegistry<SunLight>::Add(*this); }
void SunLight::OnDestroy() { ComponentRegistry<SunLight>::Remove(*this); }
