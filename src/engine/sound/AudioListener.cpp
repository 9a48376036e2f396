#include "engine/sound/AudioListener.h"

#include "engine/sound/SoundDevice.h"

void AudioListener::OnCreate() { SoundDevice::SetListener(this); }
