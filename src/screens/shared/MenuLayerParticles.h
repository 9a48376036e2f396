#pragma once
#include <string>
#include <vector>

#include "Kiv/Menus/MenuLayer.h"

class SVGImage;
class SVGParticleSystem;
class SVGText;

// Coins and pearls that fly in chunks from where they were earned to their counters on the HUD. Each chunk is credited
// when it arrives; until then the economy adds it to what it saves, so that nothing is lost when the game is closed.
// Positions are in scene units.
class MenuLayerParticles : public MenuLayer {
 public:
  static MenuLayerParticles* GetInstance() { return s_Instance; }
  ~MenuLayerParticles() override;

  bool Instance() override;
  void Process() override;

  // The caller must not credit the amount itself.
  void AwardCoins(int amount, Vector2 from, float spawnRadius) { Award(eCoins, amount, from, spawnRadius); }
  void AwardPremium(int amount, Vector2 from, float spawnRadius) { Award(ePremium, amount, from, spawnRadius); }
  int GetPendingCoins() const { return GetPending(eCoins); }
  int GetPendingPremium() const { return GetPending(ePremium); }
  void DropPendingRewards();  // without crediting them, when their world is unloaded

  void AddText(Vector2 pos, const std::string& text, float delay);  // appears below the point and fades out
  void TriggerParticleSystem(const std::string& effect, Vector2 pos);

 private:
  enum Currency { eCoins, ePremium, eCurrencyCount };
  struct PendingReward {
    Currency m_Currency;
    int m_Amount;
    SVGImage* m_Image;
    float m_Delay;  // seconds before it shows and starts to move
    Vector2 m_CurrentPos;
    float m_Speed = 0;  // scene units per second
  };
  struct FloatingText {
    SVGText* m_text;
    float m_Delay;  // seconds before it shows
  };
  struct Burst {
    std::string m_Effect;
    SVGParticleSystem* m_System;  // hidden while it is free
  };

  void Award(Currency currency, int amount, Vector2 from, float spawnRadius);
  int GetPending(Currency currency) const;
  SVGImage& GetIcon(Currency currency);
  SVGText& GetText();
  void ReleaseIcon(const PendingReward& reward);
  // Both return true when the record is finished.
  bool Fly(PendingReward& reward);
  bool Fade(FloatingText& text);

  static inline MenuLayerParticles* s_Instance = nullptr;

  // Entities live as long as the scene, so they are reused and never destroyed.
  std::vector<SVGImage*> m_IconPools[eCurrencyCount];
  std::vector<SVGText*> m_SVGTextPool;
  std::vector<Burst> m_Bursts;
  SVGEntity* m_Root = nullptr;
  SVGText* m_TextTemplate = nullptr;

  std::vector<PendingReward> m_PendingRewards;
  std::vector<FloatingText> m_FloatingTexts;
};
