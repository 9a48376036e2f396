#include "screens/shared/MenuLayerParticles.h"

// STAND-IN: neutral answers until this class is built.
MenuLayerParticles* MenuLayerParticles::GetInstance() { return nullptr; }
void MenuLayerParticles::AwardPremium(int, Vector2, float) {}
void MenuLayerParticles::AwardCoins(int, Vector2, float) {}
int MenuLayerParticles::GetPendingCoins() const { return 0; }
int MenuLayerParticles::GetPendingPremium() const { return 0; }
