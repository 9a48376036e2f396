#include "world/TavrinSign.h"

#include "Kiv/SVG/TextToTexture.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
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
  if (!board) return;
  if (!m_Texture) {
    // Four times as wide as high, as boards are: so it stays readable from afar.
    m_Texture = Texture::Create("VillageSign", 512, 128, Colour{0, 0, 0, 1});
    m_Texture->KeepSmallerCopies();
  }
  const auto background = Resources::LoadTexture("WorldEffects/signbg");
  if (!TextToTexture::WriteText(m_DesiredText, *m_Texture, "QXBody", m_StretchHeight, m_Colour,
                                {background.get(), Vector2(5, 2), true}))
    return;
  board->m_Texture = m_Texture;
  m_Renderer->SetEnabled(true);
}
