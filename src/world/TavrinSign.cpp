#include "world/TavrinSign.h"

#include "Kiv/SVG/text/TextToTexture.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"

void TavrinSign::Describe(ComponentFields<TavrinSign>& fields) {
  fields.Add("m_StretchHeight", &TavrinSign::m_StretchHeight).Add("m_Colour", &TavrinSign::m_Colour);
}

void TavrinSign::OnCreate() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  if (m_Renderer) m_Renderer->SetEnabled(false);
}

void TavrinSign::OnStep() {
  if (m_DesiredText == m_CurrentText) return;
  m_CurrentText = m_DesiredText;  // also after a failure, so that it is not repeated in every frame
  Material* material = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  if (!material || !DrawText()) return;
  material->m_Texture = m_Texture;
  m_Renderer->SetEnabled(true);
}

bool TavrinSign::DrawText() {
  // The texture is cached because a new model of the sign shows the same text.
  static std::string s_drawnText;
  static std::shared_ptr<Texture> s_drawn;
  if (!s_drawn || s_drawnText != m_DesiredText) {
    // The texture has about the proportions of the board. A square one would be blurred by its mipmaps.
    const auto texture = Texture::Create("VillageSign", 512, 128, Colour{0, 0, 0, 1});
    texture->EnableMipmaps();
    const auto background = Resources::LoadTexture("WorldEffects/signbg");
    if (!TextToTexture::WriteText(m_DesiredText, *texture, "QXBody", m_StretchHeight, m_Colour, background.get(),
                                  Vector2(5, 2), true))
      return false;
    s_drawn = texture;
    s_drawnText = m_DesiredText;
  }
  m_Texture = s_drawn;
  return true;
}
