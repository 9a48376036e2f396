#include "screens/shared/MenuLayer2DSpotlight.h"

// STAND-IN: neutral answers until this class is built.
MenuLayer2DSpotlight* MenuLayer2DSpotlight::GetInstance() { return nullptr; }
bool MenuLayer2DSpotlight::IsSpotVisible() const { return false; }
bool MenuLayer2DSpotlight::IsLetterboxVisible() const { return false; }
float MenuLayer2DSpotlight::GetLetterboxInterpRatio() const { return 0; }
