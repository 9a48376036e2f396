#pragma once
#include <memory>
#include <string>

#include "engine/objects/ComponentTypes.h"

class Renderer;
class Texture;

// Paints a text onto the board that its object shows. Hidden until the first text is on it.
class TavrinSign : public Component {
 public:
  static void Describe(ComponentFields<TavrinSign>& fields);
  void OnCreate() override;
  void OnStep() override;

  std::string m_DesiredText = "TAVRIN";
  bool m_StretchHeight = true;
  Colour m_Colour{0.5f, 0.5f, 0.5f, 1};  // darkens the paint of the board

 private:
  bool Paint();
  Ref<Renderer> m_Renderer;
  std::string m_CurrentText;
  std::shared_ptr<Texture> m_Texture;
};
