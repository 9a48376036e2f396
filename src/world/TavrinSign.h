#pragma once
#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"

class Renderer;
class Texture;

// Draws a text into the texture of its object. The object stays hidden until the first text is drawn.
class TavrinSign : public Component {
 public:
  static void Describe(ComponentFields<TavrinSign>& fields);
  void OnCreate() override;
  void OnStep() override;

  std::string m_DesiredText = "TAVRIN";
  bool m_StretchHeight = true;
  Colour m_Colour{0.5f, 0.5f, 0.5f, 1};  // multiplied with the background

 private:
  bool DrawText();
  Ref<Renderer> m_Renderer;
  std::string m_CurrentText;
  std::shared_ptr<Texture> m_Texture;
};
