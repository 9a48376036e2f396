#include "screens/popups/MenuLayerExchangePopup.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerExchangePopup::SetData(std::shared_ptr<const ResourceBundle>, std::function<void()>,
                                     std::function<void()>) {}
