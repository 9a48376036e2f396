/*
 * Holds the drawing settings that other classes read, with the buffer size taken from the screen
 * once, at construction.
 */
#include "presentation/LODManager.h"

#include "engine/drawing/Drawing.h"

LODManager::LODManager() : m_renderBufferWidth(Drawing::GetWidth()), m_renderBufferHeight(Drawing::GetHeight()) {}
void LODManager::Init() {}
void LODManager::SetPostEnabled(bool enabled) { m_PostEnabled = enabled; }
void LODManager::SetRenderTargetAntiAliasing(int level) { m_AntiRenderTargetAALevel = level; }
