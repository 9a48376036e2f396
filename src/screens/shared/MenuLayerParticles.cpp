#include "screens/shared/MenuLayerParticles.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "engine/base/Random.h"
#include "hud/MenuLayerHUD.h"
#include "hud/widgets/Amounts.h"
#include "services/audio/AudioManager.h"

namespace {

struct CurrencyStyle {
  const char* icon;
  int smallUpTo, mediumUpTo;  // amounts
  int smallChunk, mediumChunk, largeChunk;
  float secondsBetweenChunks;

  int ChunkSize(int amount) const {
    if (amount <= smallUpTo) return smallChunk;
    return amount <= mediumUpTo ? mediumChunk : largeChunk;
  }
};
constexpr CurrencyStyle kStyles[] = {
    {"SVG/PNG/HUDResourceIcons/HUDResourceIcon_Coins.png", 500, 3000, 25, 75, 250, .04f},
    {"SVG/PNG/HUDResourceIcons/HUDResourceIcon_Premium.png", 100, 1000, 10, 20, 50, .05f},
};

constexpr Vector2 kParticleIconSize{85, 85};
constexpr float kAcceleration = 1500, kTopSpeed = 7000;  // scene units and seconds
constexpr float kTextFadePerSecond = .5f;

int saturated(int64_t value) { return int(std::min<int64_t>(value, std::numeric_limits<int>::max())); }

template <class Entity>
Entity* takeFrom(std::vector<Entity*>& pool) {
  if (pool.empty()) return nullptr;
  Entity* entity = pool.back();
  pool.pop_back();
  return entity;
}

// Steps every record, from the last to the first, and drops those that report that they are finished.
template <class Record, class Step>
void stepAll(std::vector<Record>& records, const Step& step) {
  for (size_t i = records.size(); i-- > 0;)
    if (step(records[i])) records.erase(records.begin() + ptrdiff_t(i));
}

}  // namespace

MenuLayerParticles::~MenuLayerParticles() {
  if (s_Instance == this) s_Instance = nullptr;
}

bool MenuLayerParticles::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  Bind(m_Root, "Root");
  Bind(m_TextTemplate, "RewardText");
  s_Instance = this;
  return isInstanced;
}

// ---- awards ----

void MenuLayerParticles::Award(Currency currency, int amount, Vector2 from, float spawnRadius) {
  AddText(from, "+" + writeAmount(amount), .1f);
  const CurrencyStyle& style = kStyles[currency];
  const int chunk = style.ChunkSize(amount);
  float delay = 0;
  for (int left = amount; left > 0; left -= chunk, delay += style.secondsBetweenChunks) {
    const Vector2 position =
        from + Vector2{Random::Range(-spawnRadius, spawnRadius), Random::Range(-spawnRadius, spawnRadius)};
    SVGImage& icon = GetIcon(currency);
    icon.SetVisible(false);
    icon.SetPosition(Vector4(position, 0, 0));
    m_PendingRewards.push_back({currency, std::min(chunk, left), &icon, delay, position});
  }
}

int MenuLayerParticles::GetPending(Currency currency) const {
  int64_t sum = 0;
  for (const PendingReward& reward : m_PendingRewards)
    if (reward.m_Currency == currency) sum += reward.m_Amount;
  return saturated(sum);
}

void MenuLayerParticles::DropPendingRewards() {
  for (const PendingReward& reward : m_PendingRewards) ReleaseIcon(reward);
  m_PendingRewards.clear();
}

void MenuLayerParticles::AddText(Vector2 pos, const std::string& text, float delay) {
  SVGText& entity = GetText();
  entity.SetPosition(Vector4(pos.x, pos.y + 100, 0, 0));
  entity.SetText(text);
  entity.SetVisible(delay <= 0);
  entity.SetOpacity(1);
  m_FloatingTexts.push_back({&entity, delay});
}

void MenuLayerParticles::TriggerParticleSystem(const std::string& effect, Vector2 pos) {
  auto burst = std::ranges::find_if(
      m_Bursts, [&](const Burst& known) { return known.m_Effect == effect && !known.m_System->IsVisible(); });
  if (burst == m_Bursts.end()) {
    burst = m_Bursts.insert(burst, {effect, &m_Root->Create<SVGParticleSystem>()});
    burst->m_System->LoadSystem(effect);
  }
  burst->m_System->SetPosition(Vector4(pos, 0, 0));
  burst->m_System->SetVisible(true);
  burst->m_System->Trigger();
}

// ---- pools ----

SVGImage& MenuLayerParticles::GetIcon(Currency currency) {
  if (SVGImage* pooled = takeFrom(m_IconPools[currency])) return *pooled;
  SVGImage& icon = m_Root->Create<SVGImage>();
  icon.SetTexture(kStyles[currency].icon);
  icon.SetSize(kParticleIconSize);
  icon.SetAnchor(-kParticleIconSize / 2.f);
  return icon;
}

void MenuLayerParticles::ReleaseIcon(const PendingReward& reward) {
  reward.m_Image->SetVisible(false);
  m_IconPools[reward.m_Currency].push_back(reward.m_Image);
}

SVGText& MenuLayerParticles::GetText() {
  SVGText* pooled = takeFrom(m_SVGTextPool);
  return pooled ? *pooled : m_Root->Create<SVGText>(*m_TextTemplate);
}

// ---- the frame ----

void MenuLayerParticles::Process() {
  MenuLayer::Process();
  // Whatever flies waits until the popup has closed. Meanwhile it is hidden, because it would cover the popup's text.
  m_Root->SetVisible(!isPopupShown());
  if (isPopupShown()) return;
  stepAll(m_PendingRewards, [this](PendingReward& reward) { return Fly(reward); });
  for (const Burst& burst : m_Bursts)
    if (!burst.m_System->HasActiveParticles()) burst.m_System->SetVisible(false);
  stepAll(m_FloatingTexts, [this](FloatingText& text) { return Fade(text); });
}

bool MenuLayerParticles::Fly(PendingReward& reward) {
  reward.m_Speed = std::min(reward.m_Speed + kAcceleration * g_PollRate, kTopSpeed);
  reward.m_Image->SetVisible(reward.m_Delay <= 0);
  if (reward.m_Delay > 0) {
    reward.m_Delay -= g_PollRate;
    return false;
  }
  const Vector2 target = reward.m_Currency == eCoins ? MenuLayerHUD::s_CoinIconPos : MenuLayerHUD::s_PremiumIconPos;
  const float step = reward.m_Speed * g_PollRate, distance = glm::distance(reward.m_CurrentPos, target);
  if (step <= distance) {
    if (distance > 0) reward.m_CurrentPos += (target - reward.m_CurrentPos) * (step / distance);
    reward.m_Image->SetPosition(Vector4(reward.m_CurrentPos, 0, 0));
    return false;
  }

  ReleaseIcon(reward);
  Economy& economy = Economy::Instance();
  if (reward.m_Currency == eCoins)
    economy.SetCoins(saturated(int64_t(economy.Coins()) + reward.m_Amount));
  else
    economy.SetPremium(saturated(int64_t(economy.Premium()) + reward.m_Amount));
  AudioManager::Instance().PlaySFX("SFX_StorePop");
  TriggerParticleSystem("2DVFX/CoinFly_Arrive", target);
  return true;
}

bool MenuLayerParticles::Fade(FloatingText& text) {
  text.m_text->SetVisible(text.m_Delay <= 0);
  if (text.m_Delay > 0) {
    text.m_Delay -= g_PollRate;
    return false;
  }
  if (const float opacity = text.m_text->GetOpacity() - kTextFadePerSecond * g_PollRate; opacity > 0) {
    text.m_text->SetOpacity(opacity);
    return false;
  }
  text.m_text->SetVisible(false);
  m_SVGTextPool.push_back(text.m_text);
  return true;
}
