#pragma once
#include "engine/objects/ComponentTypes.h"

class Renderer;

// The flat marker on the ground under a building that is placed, moved or in the way, one tile a cell.
class PlotMarker : public Component {
 public:
  void OnCreate() override;
  void SetVisible(bool visible);
  void SetState(Vector3 position, Vector2 gridSize, Colour colour);
  void SetOffset(Vector3 offset) { m_Offset = offset; }
  Colour GetColor() const;
  Vector3 GetPosition() const;

 private:
  Ref<Renderer> m_Renderer;
  Vector3 m_Offset{0};
};
