#include "engine/drawing/lighting/Lamp.h"

#include "engine/drawing/Roster.h"

void Lamp::Describe(ComponentFields<Lamp>& fields) {
  fields.Add("m_Radius", &Lamp::m_Radius).Add("m_Light", &Lamp::m_Light);
}
void Lamp::OnCreate() { Roster<Lamp>::Add(*this); }
void Lamp::OnDestroy() { Roster<Lamp>::Remove(*this); }

void SunLight::Describe(ComponentFields<SunLight>& fields) { fields.Add("m_Intensity", &SunLight::m_Intensity); }
void SunLight::OnCreate() { Roster<SunLight>::Add(*this); }
void SunLight::OnDestroy() { Roster<SunLight>::Remove(*this); }
