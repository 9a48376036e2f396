#include "screens/shared/MenuLayerMessage.h"

// STAND-IN: neutral answers until this class is built.
int MenuLayerMessage::GetMessageQueueCount() { return 0; }
void MenuLayerMessage::QueueMessage(const std::string&, Location, float) {}
