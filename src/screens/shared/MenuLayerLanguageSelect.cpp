#include "screens/shared/MenuLayerLanguageSelect.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerLanguageSelect::SetPreviousMenu(const std::string&) {}
