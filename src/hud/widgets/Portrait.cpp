/*
 * Shows a person's own render, found by asset ID, or the shared picture when the ID is empty.
 */
#include "hud/widgets/Portrait.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/PeopleManager.h"

void showPortrait(SVGImage& image, const PeopleManager::Person& person) {
  if (person.m_CharacterAssetID.empty())
    image.SetTexture(kAnonymousPortrait);
  else
    image.SetTextureFromPath("SVG/PNG/CharacterRenders/" + person.m_CharacterAssetID);
}
