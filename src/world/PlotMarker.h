#pragma once
#include "engine/objects/SceneObject.h"

class Renderer;

// The flat marker below a building that is being placed or moved, or that is in the way of another. Its texture repeats
// for each grid cell.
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
