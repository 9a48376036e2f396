#include "world/TavrinSign.h"

#include "Kiv/SVG/text/TextToTexture.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"

void TavrinSign::Describe(ComponentFields<TavrinSign>& fields) {
  fields.Add("m_StretchHeight", &TavrinSign::m_StretchHeight).Add("m_Colour", &TavrinSign::m_Colour);
}

void TavrinSign::OnCreate() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  if (m_Renderer) m_Renderer->SetEnabled(false);
}

void TavrinSign::OnStep() {
  if (m_DesiredText == m_CurrentText) return;
  m_CurrentText = m_DesiredText;  // what cannot be written is not tried again every frame
  Material* board = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  if (!board || !Paint()) return;
  board->m_Texture = m_Texture;
  m_Renderer->SetEnabled(true);
}

bool TavrinSign::Paint() {
  // The last texture is cached, since a replaced model shows the same name.
  static std::string s_paintedText;
  static std::shared_ptr<Texture> s_painted;
  if (!s_painted || s_paintedText != m_DesiredText) {
    // Four times as wide as high, as boards are: so it stays readable from afar.
    const auto picture = Texture::Create("VillageSign", 512, 128, Colour{0, 0, 0, 1});
    picture->EnableMipmaps();
    const auto background = Resources::LoadTexture("WorldEffects/signbg");
    if (!TextToTexture::WriteText(m_DesiredText, *picture, "QXBody", m_StretchHeight, m_Colour, background.get(),
                                  Vector2(5, 2), true))
      return false;
    s_painted = picture;
    s_paintedText = m_DesiredText;
  }
  m_Texture = s_painted;
  return true;
}
