#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "economy/SaleRefund.h"
#include "economy/SettingsDatabase.h"
#include "hud/MenuLayerHUD.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/overlay/BubbleSpacing.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "play/Player.h"
#include "play/VisibleTargets.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "world/CampFire.h"
#include "world/Store.h"

namespace {

using Overlay = MenuLayerHUDProgressIndicators;

class WorldOverlay : public Player {
 protected:
  static Overlay& Layer() { return *findLayer<Overlay>(); }
  static int Xp() { return Economy::Instance().Xp(); }

  // The roots of the indicators of one kind that are drawn, such as "ProgressBar".
  static std::vector<SVGEntity*> Shown(const std::string& kind) {
    std::vector<SVGEntity*> roots;
    for (int i = 0; i < 48; i++)
      if (SVGEntity* root = Screen::Find(kind + std::to_string(i))) roots.push_back(root);
    return roots;
  }
  // The indicator of that kind that is closest to a world position, or null when none is within reach.
  static SVGEntity* At(const std::string& kind, Vector3 anchor, float reach = 1) {
    const Vector2 wanted = Layer().WorldSpaceToSVGSpace(anchor, *Eye().GetCamera());
    SVGEntity* closest = nullptr;
    for (SVGEntity* root : Shown(kind)) {
      const float distance = glm::distance(Vector2(root->GetPosition()), wanted);
      if (distance < reach) closest = root, reach = distance;
    }
    return closest;
  }
  static SVGEntity* BarOf(const Building& building) {
    return At("ProgressBar", building.GetPosition() + kUp * building.GetProgressBarHeight());
  }
  // Overlapping bubbles are moved apart, so they are not exactly at their anchors.
  static SVGEntity* BubbleAt(Vector3 anchor) { return At("HarvestItem", anchor, 150); }
  static SVGEntity* BubbleOf(const Building& building) {
    return BubbleAt(building.GetPosition() + kUp * building.GetHeight());
  }
  // Whether the round part of a bubble covers more than the edge of that area.
  static bool Covers(SVGEntity* bubble, const SVGEntity::Bounds& area) {
    return Covers(*Screen::Find(std::string(bubble->GetName()) + "/Button"), area, 60);
  }
  static bool Covers(SVGEntity& body, const SVGEntity::Bounds& area, float radius) {  // in scene units
    const SVGEntity::Bounds bounds = body.GetBounds();
    const Vector2 centre = (bounds.tl + bounds.br) / 2.f;
    return glm::distance(centre, glm::clamp(centre, area.tl, area.br)) < radius;
  }
  void PressPart(SVGEntity* indicator, const std::string& part) {
    ASSERT_TRUE(indicator);
    Press(std::string(indicator->GetName()) + "/" + part);
  }
  void Zoom(float notches) {
    Input::TurnWheel(notches);
    Pass(2);
  }

  Ref<Building> StartStoreUpgrade() {
    LoadVillage("EarlyGame");
    const Ref<Building> store = Store::GetInstance();
    store->SetLevel(1);
    store->StartUpgrade();
    LookAt(store->GetPosition());
    return store;
  }
};

TEST_F(WorldOverlay, ABarFollowsItsBuildingAndBecomesABubbleThatCollects) {
  const Ref<Building> store = StartStoreUpgrade();
  ASSERT_TRUE(BarOf(*store));
  Screenshot("bar");
  for (const float notches : {30.f, -30.f}) {
    Eye().SetCurrentRotaion(Eye().GetCurrentRotaion() + 70);
    Zoom(notches);
    LookAt(store->GetPosition());
    EXPECT_TRUE(BarOf(*store)) << notches;
  }

  Zoom(30);
  LookAt(store->GetPosition() + Vector3(40, 0, -30));
  EXPECT_TRUE(Shown("ProgressBar").empty()) << "a bar that is out of view stays in the pool";

  store->ConfirmSpeedUpBuild();
  LookAt(store->GetPosition());
  EXPECT_FALSE(BarOf(*store));
  Screenshot("bubble");
  PressPart(BubbleOf(*store), "Button");
  EXPECT_EQ(store->GetLevel(), 2);
  EXPECT_FALSE(World().GetSelectedBuilding()) << "the tap went through to the island";
}

TEST_F(WorldOverlay, ABusyVillageShowsItsWorkAndAPileIsCollectedByATap) {
  LoadVillage("LateGame");
  const Store& store = *Store::GetInstance();
  LookAt(store.GetPosition());
  Screenshot("late");
  Zoom(-30);
  Screenshot("late-far");
  for (const Ref<Building>& building : World().GetInProgressBuildings())
    if (const Vector3 at = Eye().GetCamera()->WorldToViewport(building->GetPosition());
        at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1) {
      EXPECT_TRUE(BarOf(*building)) << building->GetDatabaseID();
    }
  Zoom(3);
  LookAt(store.GetPosition());

  Skip(3600);
  ASSERT_TRUE(WaitUntil([&] { return !store.GetPendingResources().IsEmpty(); }, 60));
  Settle();
  Screenshot("late-ready");
  const int stock = Economy::Instance().GetStoreUsed(), xp = Xp();
  const Store::PendingResources& pile = *store.GetPendingResources().begin()->second;
  const Vector3 offset = glm::angleAxis(glm::radians(pile.m_StorePosition), kUp) * Vector3(2.7f, 0, 2.7f);
  PressPart(BubbleAt(store.GetPosition() + kUp + offset * pile.m_StorePositionScale), "Button");
  EXPECT_GT(Economy::Instance().GetStoreUsed(), stock);
  Pass(.3);
  Screenshot("late-collected");
  Pass(3);
  EXPECT_GT(Xp(), xp);
  EXPECT_TRUE(Shown("FlyingResource").empty() && Shown("ClaimItem").empty());
}

TEST_F(WorldOverlay, BubblesAndTextsDoNotCoverEachOther) {
  const auto isEachClear = [] {
    constexpr float kDiameter = 60;  // pixels
    const auto bubbles = Shown("HarvestItem");
    std::vector<Vector2> centres{*Screen::PositionOf("WishesBadge")};
    for (SVGEntity* bubble : bubbles)
      if (const auto centre = Screen::PositionOf(std::string(bubble->GetName()) + "/Button"))
        centres.push_back(*centre);
    for (size_t i = 0; i < centres.size(); i++)
      for (size_t j = 0; j < i; j++)
        if (glm::distance(centres[i], centres[j]) < kDiameter) return false;

    std::vector<std::pair<SVGEntity*, SVGEntity::Bounds>> texts;  // each with the indicator that it belongs to
    for (const auto& [kind, part] : {std::pair{"HarvestItem", "/harvestBG"}, {"BuildingLabel", "/BuildingLabelBG"}})
      for (SVGEntity* indicator : Shown(kind))
        if (SVGEntity* text = Screen::Find(std::string(indicator->GetName()) + part))
          texts.emplace_back(indicator, text->GetBounds());
    for (const auto& [owner, text] : texts) {
      for (const auto& [otherOwner, otherText] : texts)
        if (otherOwner != owner && otherText.Overlaps(text)) return false;
      for (SVGEntity* timeBar : Shown("ProgressBar"))
        if (timeBar->GetBounds().Overlaps(text)) return false;
      for (SVGEntity* healthBar : Shown("HealthBar"))
        if (SVGEntity* bar = Screen::Find(std::string(healthBar->GetName()) + "/HealthBarBG");
            bar && bar->GetBounds().Overlaps(text))
          return false;
      for (SVGEntity* bubble : bubbles)
        if (bubble != owner && Covers(bubble, text)) return false;
    }
    return centres.size() > 4;
  };
  const auto expectClearView = [&](const std::string& view) {
    EXPECT_TRUE(WaitUntil(isEachClear)) << view;
    Pass(2);
    int coveredFrames = 0;  // a carrier's bubble glides over others when it changes sides
    for (int frame = 0; frame < 80; frame++, Step()) coveredFrames += !isEachClear();
    EXPECT_LT(coveredFrames, 40) << view << ", after the bubbles have settled";
    Screenshot("bubbles-" + view);
  };
  PlayerProfile::Instance().SetLangauge(PlayerProfile::eRussian);
  for (const std::string village : {"EarlyGame", "MidGame", "LateGame"}) {
    LoadVillage(village);
    const Vector3 fire = CampFire::GetInstance()->GetPosition();
    World().SpawnBuilding("Kiln", fire + Vector3(-2, 0, -7));  // two long names side by side
    World().SpawnBuilding("Loom", fire + Vector3(1, 0, -7));
    Skip(3 * 3600);
    const GameWorld::Buildings buildings = World().GetDamageableBuildings();
    for (const Ref<Building>& building : buildings) building->ApplyDamage(building->GetMaxHP() / 2);
    Settle();
    LookAt(fire);
    Zoom(-30);
    expectClearView(village + "-damaged");

    Building::RepairAllBuildings();
    for (const Ref<Building>& building : buildings)  // so that there are many time bars
      if (building->GetEconomyDataForLevel(building->GetLevel() + 1) && !building->HasInProgressAction() &&
          !building->HasHarvestAction())
        building->StartUpgrade();
    expectClearView(village + "-busy");
  }
}

TEST_F(WorldOverlay, APanelCutsNoNameInHalf) {
  LoadVillage("MidGame");
  LookAt(Store::GetInstance()->GetPosition());
  const auto countNames = [](const char* panel) {
    int names = 0;
    for (SVGEntity* label : Shown("BuildingLabel")) {
      names++;
      if (SVGEntity* frame = Screen::Find(panel)) {
        EXPECT_FALSE(frame->GetBounds().Overlaps(label->GetBounds())) << label->GetName();
      }
    }
    return names;
  };
  const int names = countNames("BuildMenuBackground");
  Press(MenuLayerHUDBuildMenu::eOpen);
  for (int frame = 0; frame < 30; frame++, Step()) countNames("BuildMenuBackground");
  Screenshot("names-beside-build-menu");
  EXPECT_LT(countNames("BuildMenuBackground"), names);
  EXPECT_GT(countNames("BuildMenuBackground"), 0);
  PressBack();
  EXPECT_TRUE(WaitUntil([&] { return countNames("BuildMenuBackground") == names; }));

  // The name of the selected building belongs to the context menu.
  TapBuilding("ToolShed");
  ASSERT_TRUE(WaitForPage(Page::ToolShed));
  EXPECT_TRUE(Screen::Shows("BuildingNameBG"));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  TapBuilding("Workshop");
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  Screenshot("name-behind-workbench");
  EXPECT_FALSE(Screen::Shows("BuildingNameBG"));
}

TEST_F(WorldOverlay, BubblesMakeWayForTheContextMenu) {
  LoadVillage("LateGame");
  Skip(3 * 3600);
  Settle();
  EXPECT_TRUE(WaitUntil([] { return Store::GetInstance()->GetCarryingResources().IsEmpty(); }, 60));
  Eye().SetCurrentRotaion(Eye().GetCurrentRotaion() + 90);
  TapBuilding("BrookField");  // which is close to the loads at the store
  Pass(3);
  Screenshot("bubbles-beside-context-menu");
  for (const char* part : {"BuildingNameBG", "Option0Image", "Option0Label", "Option1Image", "Option1Label"}) {
    SVGEntity* entity = Screen::Find(part);
    ASSERT_TRUE(entity) << part;
    for (SVGEntity* bubble : Shown("HarvestItem")) EXPECT_FALSE(Covers(bubble, entity->GetBounds())) << part;
  }
}

TEST_F(WorldOverlay, QuickTapsCollectAllLoadsWithoutAimingAgain) {
  LoadVillage("LateGame");
  const Store& store = *Store::GetInstance();
  Skip(24 * 3600);
  ASSERT_TRUE(WaitUntil([&] { return store.GetPendingResources().Size() > 4; }, 60));
  Settle();
  Vector3 view = store.GetPosition();
  do LookAt(view -= Vector3(0, 0, 1));
  while (OnScreen(store.GetPosition()).y < float(Drawing::GetHeight()) * .85f);
  Pass(2);
  Screenshot("loads-at-the-top");

  std::vector<Store::PendingPtr> piles;
  std::vector<Vector2> positions;
  for (const auto& [id, pile] : store.GetPendingResources())
    for (SVGEntity* bubble : Shown("HarvestItem"))
      if (const std::string name(bubble->GetName());
          Screen::Read(name + "/harvestNumber") == std::to_string(pile->GetCount()))
        if (const auto at = Screen::PositionOf(name + "/Button"); at && at->y < float(Drawing::GetHeight()) - 20) {
          piles.push_back(pile);
          positions.push_back(*at);
          break;
        }
  EXPECT_EQ(piles.size(), store.GetPendingResources().Size()) << "the store is in view, so its loads are as well";
  for (const Vector2 position : positions) Tap(position);
  Screenshot("loads-collected");
  for (const auto& [id, pile] : store.GetPendingResources()) EXPECT_FALSE(std::ranges::count(piles, pile)) << id;
}

TEST_F(WorldOverlay, ChatterDoesNotCoverTheTimeThatIsLeft) {
  StartStoreUpgrade();
  Pass(20);  // until villagers work there
  for (int speaker = 0; speaker < 6; speaker++) {
    Overlay::ForceCharacterMessageRefresh();
    if (!WaitUntil([] { return Screen::Shows("MessageBubble"); }, 3)) continue;
    Pass(1);
    for (int moment = 0; moment < 10 && Screen::Shows("MessageBubble"); moment++, Pass(.3)) {
      const SVGEntity::Bounds time = Screen::Find("TimeVal")->GetBounds();
      const SVGEntity::Bounds chatter = Screen::Find("MessageBubble")->GetBounds();
      EXPECT_FALSE(MenuLayer::PointInBounds((time.tl + time.br) / 2.f, chatter)) << speaker;
    }
  }
  Screenshot("chatter-beside-bar");
}

TEST_F(WorldOverlay, ABubbleReturnsToItsAnchorOnceThePlayerStopsTapping) {
  const SVGEntity::Bounds screen{{-1000, -700}, {1000, 700}}, timeBar{{-100, -20}, {100, 20}};
  SVGEntity root;
  Bubble bubble;
  bubble.m_Root = &root;
  bubble.m_Radius = 50;
  BubbleSpacing spacing;
  const auto arrange = [&](BubbleSpacing::Mode mode, bool isBarShown, int frames = 80) {
    for (int frame = 0; frame < frames; frame++) {
      root.SetPosition(Vector4(0));
      spacing.Clear();
      if (isBarShown) spacing.GetAvoidedAreas().push_back(timeBar);
      spacing.Add(bubble, true);
      spacing.Arrange(screen, Clock::kStep, mode);
    }
    return Vector2(root.GetPosition());
  };
  const Vector2 besideBar = arrange(BubbleSpacing::eArrange, true);
  EXPECT_GE(std::abs(besideBar.y), timeBar.br.y + bubble.m_Radius);
  EXPECT_LT(glm::distance(arrange(BubbleSpacing::eHold, false), besideBar), 1);

  const Vector2 onItsWay = arrange(BubbleSpacing::eArrange, false, 12);
  EXPECT_GT(glm::distance(onItsWay, besideBar), bubble.m_Radius);
  EXPECT_LT(glm::distance(onItsWay - bubble.GetMoveSinceAiming(), besideBar), 1) << "a late tap misses";
  EXPECT_LT(glm::length(arrange(BubbleSpacing::eArrange, false)), 1);
}

TEST_F(WorldOverlay, AnOpenPanelKeepsTapsFromTheBadgeBelowIt) {
  LoadVillage("EarlyGame");
  const Ref<Building> workshop = TapBuilding("Workshop");
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  Screenshot("panel");
  EXPECT_LE(Shown("ProgressBar").size(), 1u) << "only the selected building keeps its bar";

  // The badge shows whatever is selected; move it under the panel.
  const Vector3 fire = CampFire::GetInstance()->GetPosition();
  bool wasUnderPanel = false;
  for (float x = -4; x >= -24 && !wasUnderPanel; x -= 4) {
    Eye().SetFocusOnLocation(true, fire + Vector3(x, 0, 0), false);
    Pass(3);
    const auto badge = Screen::PositionOf("VAR:Tasks");
    ASSERT_TRUE(badge);
    wasUnderPanel = badge->x > float(Drawing::GetWidth()) * .75f;
    if (wasUnderPanel) Tap(*badge);
  }
  Screenshot("panel-badge");
  EXPECT_TRUE(wasUnderPanel);
  EXPECT_EQ(World().GetSelectedBuilding(), workshop);
}

TEST_F(WorldOverlay, ABubbleTakesNoTapUnderTheLetterboxOrUnderAButton) {
  const Ref<Building> store = StartStoreUpgrade();
  store->ConfirmSpeedUpBuild();
  Pass(1);
  ASSERT_TRUE(BubbleOf(*store));
  const std::string bubble = std::string(BubbleOf(*store)->GetName()) + "/Button";
  const Vector2 bubblePosition = Screen::PositionOf(bubble).value();
  const Vector2 buttonPosition = Screen::FindButton(MenuLayerHUD::eCoinStore).value();

  MenuLayer2DSpotlight::GetInstance()->SetLetterBox(true);
  Pass(1);
  Tap(bubblePosition);
  Tap(buttonPosition);
  MenuLayer2DSpotlight::GetInstance()->SetLetterBox(false);
  Pass(1);
  EXPECT_EQ(store->GetLevel(), 1);
  ASSERT_TRUE(isOnPage(Page::HUD));

  // Moving the wallet is easier than steering the camera until the bubble lies below it.
  SVGEntity& wallet = *Screen::Find("Wallet_Null");
  const auto centreOf = [](std::string_view name) {
    const SVGEntity::Bounds bounds = Screen::Find(name)->GetBounds();
    return (bounds.tl + bounds.br) / 2.f;
  };
  const float scale = Screen::Find("Right:AlignTop")->GetScale().x;  // of the wallet's parent; smaller on tablets
  wallet.SetPosition(Vector4((centreOf(bubble) - centreOf("CoinStoreButton")) / scale, 0, 0));
  Tap(bubblePosition);
  EXPECT_TRUE(WaitForPage(Page::CoinStore));
  EXPECT_EQ(store->GetLevel(), 1);

  // The bubble does not stay there: it moves out from under the button and can be tapped.
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  Pass(3);
  Screenshot("bubble-beside-button");
  PressPart(Shown("HarvestItem").at(0), "Button");
  EXPECT_TRUE(isOnPage(Page::HUD));
  EXPECT_EQ(store->GetLevel(), 2);
}

TEST_F(WorldOverlay, ADestroyedBuildingOffersItsRepair) {
  LoadVillage("MidGame");
  const auto& damageable = World().GetDamageableBuildings();
  const Ref<Building> building = damageable.front();
  LookAt(building->GetPosition());
  Building::DamageAllBuildings(building->GetMaxHP() / 2);
  building->ApplyDamage(building->GetMaxHP());
  Settle();
  Screenshot("damaged");
  Press("DamagedIcon");
  EXPECT_TRUE(WaitForPage(Page::Repair));
}

// The improvement repairs the building, so nothing must suggest to repair it first.
TEST_F(WorldOverlay, AnImprovedRuinShowsThatItIsFinished) {
  const Ref<Building> store = StartStoreUpgrade();
  store->CompleteBuild();
  store->ApplyDamage(store->GetMaxHP());
  Pass(.1);
  EXPECT_TRUE(Screen::Shows("DamagedIcon"));
  store->StartUpgrade();
  Pass(.1);
  EXPECT_FALSE(Screen::Shows("DamagedIcon"));
  store->ConfirmSpeedUpBuild();
  Pass(1);
  PressPart(BubbleOf(*store), "Button");
  EXPECT_EQ(store->GetLevel(), 3);
  EXPECT_FALSE(store->IsDestroyed());
}

TEST_F(WorldOverlay, ABubbleInFrontOfARepairSignTakesTheTapAndMakesWaySoon) {
  LoadVillage("LateGame");
  LookAt(Store::GetInstance()->GetPosition());
  Zoom(-30);
  Skip(3600);
  ASSERT_TRUE(WaitUntil([] { return Store::GetInstance()->GetPendingResources().Size() > 3; }, 60));
  Building::DamageAllBuildings(10000);
  Settle();
  const auto coversSign = [](SVGEntity* bubble) {
    const SVGEntity::Bounds body = Screen::Find(std::string(bubble->GetName()) + "/Button")->GetBounds();
    return std::ranges::any_of(Shown("HealthBar"), [&](SVGEntity* bar) {
      SVGEntity* sign = Screen::Find(std::string(bar->GetName()) + "/DamagedIcon");
      return sign && sign->HitTest((body.tl + body.br) / 2.f);
    });
  };
  // Turns the view until the sign of a new ruin appears behind a bubble.
  const auto findCoveringBubble = [&]() -> SVGEntity* {
    for (int turns = 0; turns < 12; turns++) {
      Building::RepairAllBuildings();
      Eye().SetCurrentRotaion(Eye().GetCurrentRotaion() + 30);
      Pass(2);
      Building::DamageAllBuildings(10000);
      Pass(.05);
      for (SVGEntity* bubble : Shown("HarvestItem"))
        if (const bool isFadingOut = bubble->GetScale().x != 1;  // the bubbles of ruins
            !isFadingOut && coversSign(bubble))
          return bubble;
    }
    return nullptr;
  };
  SVGEntity* covering = findCoveringBubble();
  const int stock = Economy::Instance().GetStoreUsed();
  Screenshot("bubble-before-sign");
  PressPart(covering, "Button");
  EXPECT_GT(Economy::Instance().GetStoreUsed(), stock);
  EXPECT_TRUE(isOnPage(Page::HUD));

  ASSERT_TRUE(findCoveringBubble());
  Pass(4);
  Screenshot("bubbles-beside-signs");
  const auto bubbles = Shown("HarvestItem");
  EXPECT_GT(bubbles.size(), 2u);
  EXPECT_TRUE(std::ranges::none_of(bubbles, coversSign));
}

TEST_F(WorldOverlay, ExperienceIsCreditedExactlyOnce) {
  LoadVillage("LateGame");
  const Vector3 from = Store::GetInstance()->GetPosition();
  int expected = Xp() + 20;
  for (int i = 0; i < 20; i++) Economy::Instance().AwardXP(1, from);
  EXPECT_EQ(Xp(), expected - 16) << "only what finds no icon is credited at once";
  Pass(4);
  EXPECT_EQ(Xp(), expected);

  Economy::Instance().AwardXP(5, from);
  Pass(1.9);
  Screenshot("xp");
  EXPECT_LT(glm::distance(*Screen::PositionOf("FlyingResourceIcon"), *Screen::PositionOf("XP_Null")), 250);
  World().ForceSaveNow();
  EXPECT_EQ(Xp(), expected += 5);
  Pass(2);
  EXPECT_EQ(Xp(), expected);

  Economy::Instance().AwardXP(7, from);
  ASSERT_TRUE(Restart());
  EXPECT_EQ(Xp(), expected + 7);
}

TEST_F(WorldOverlay, AnAutosaveHoldsExperienceInFlightAndTheLevelThatItBrings) {
  Economy& economy = Economy::Instance();
  const int level = economy.XpLevelTruncated(), expected = economy.XpForNextLevel() + 1;
  economy.AwardXP(expected - Xp(), Store::GetInstance()->GetPosition());
  ASSERT_TRUE(World().SaveWorld(World().GameDefaultSavePath(), true, false));
  ASSERT_LT(Xp(), expected);

  World().LoadPlayersDefaultSaveGame();  // drops the flight, as a crash does
  EXPECT_TRUE(WaitUntil([] { return isOnPage(Page::LevelUp); }, 30));
  EXPECT_EQ(Xp(), expected);
  EXPECT_EQ(economy.XpLevelTruncated(), level + 1);
}

TEST_F(WorldOverlay, WhatANewBuildingReplacesIsSoldAndEachKindNamedAboveTheExperience) {
  LoadVillage("MidGame");
  const Vector3 ground = *VisibleTargets::FindFreeGround({4, 4});
  const auto build = [&](const char* id, float x, float z) {
    const Ref<Building> building = World().SpawnBuilding(id, ground + Vector3(x, 0, z));
    building->OnBuildConfirmed();
    Pass(.1);
    return building;
  };
  const int bed = getSaleRefund(build("FlowerBed", -.5f, .5f)->GetEconomyData());
  const int torch = getSaleRefund(build("TorchPost", .5f, .5f)->GetEconomyData());
  build("FlowerBed", -.5f, -.5f);
  Pass(2);
  ASSERT_TRUE(Shown("ClaimItem").empty());

  const int coins = Economy::Instance().Coins();
  build("ShellMosaic", 0, 0);
  Pass(.2);
  Screenshot("auto-sell");
  EXPECT_EQ(Economy::Instance().Coins(), coins + 2 * bed + torch);
  const std::vector<SVGEntity*> texts = Shown("ClaimItem");
  ASSERT_EQ(texts.size(), 2u);
  SVGText &sale = SceneBinder(texts[0]).Get<SVGText>("claimText"),
          &xp = SceneBinder(texts[1]).Get<SVGText>("claimText");
  const auto line = [](int amount, const char* id) {
    return phraseWith("BuildingAutoSellFloatAway", {std::to_string(amount), phrase(id)});
  };
  EXPECT_EQ(sale.GetDisplayString(), line(2 * bed, "FlowerBed") + "\n" + line(torch, "TorchPost"));
  EXPECT_LT(sale.GetBounds().br.y, xp.GetBounds().tl.y);
}

TEST_F(WorldOverlay, RisingTextsAtTheEdgesStayOnTheScreen) {
  LookAt(Store::GetInstance()->GetPosition());
  const Vector2 screen = Drawing::GetSize();
  for (const Vector2 position : {Vector2(.02f, .5f), Vector2(.98f, .5f), Vector2(.5f, .98f)})
    Overlay::ShowFloatAwayText(World().GetTerrainPosUnderTouch(position * screen),
                               phrase("cantPlaceBuildingOccupiedSpace"), Overlay::eErrorMessage);
  Pass(.2);
  Screenshot("texts-at-edges");
  const std::vector<SVGEntity*> texts = Shown("ClaimItem");
  EXPECT_EQ(texts.size(), 3u);
  for (SVGEntity* text : texts) {
    const SVGEntity::Bounds bounds = SceneBinder(text).Get("claimText").GetBounds();
    EXPECT_TRUE(bounds.tl.x > MenuLayer::GetLeftX() && bounds.br.x < MenuLayer::GetRightX() && bounds.tl.y > -768);
  }
}

TEST_F(WorldOverlay, ARisingTextStaysBesideTheBuildMenu) {
  Press(MenuLayerHUDBuildMenu::eOpen);
  Pass(1);
  const Vector2 besideMenu = Vector2(.5f, .5f) * Drawing::GetSize();
  Overlay::ShowFloatAwayText(World().GetTerrainPosUnderTouch(besideMenu), "+10 coins for Flower Bed",
                             Overlay::eErrorMessage);
  Pass(.2);
  Screenshot("text-beside-menu");
  ASSERT_TRUE(Screen::Shows("claimText"));
  EXPECT_GT(Screen::Find("claimText")->GetBounds().tl.x, Screen::Find("BuildMenuBackground")->GetBounds().br.x);
}

TEST_F(WorldOverlay, ChatterIsReadOnceAndCanBeSuppressed) {
  Overlay::ForceCharacterMessageRefresh();
  Overlay::SuppressCharacterMessageBubbles(10);
  LookAt(Store::GetInstance()->GetPosition());
  EXPECT_FALSE(Screen::Shows("MessageBubble"));
  ASSERT_TRUE(WaitUntil([] { return Screen::Shows("MessageBubble"); }, 20));
  Pass(.4);
  Screenshot("chatter");

  const int xp = Xp();
  Tap(*Screen::PositionOf("MessageBubble"));
  Pass(.4);
  Screenshot("chatter-read");
  Pass(2);
  EXPECT_EQ(Xp(), xp + SettingsDatabase::Instance().GetIntSetting("CHARACTER_MESSAGE_XP"));
  EXPECT_FALSE(Screen::Shows("MessageBubble"));
}

TEST_F(WorldOverlay, TheWholeQuestBadgeIsVisibleAndTakesTapsAndDoubleClicks) {
  LoadVillage("EarlyGame");
  constexpr float kTop = 100, kTip = -100;  // scene units from the centre of the badge, which is 204 high
  for (const float height : {kTop, 0.f, kTip}) {
    SCOPED_TRACE(height);
    LookAt(CampFire::GetInstance()->GetPosition() + Vector3(-8, 0, 0));
    ASSERT_TRUE(WaitUntil([] { return Screen::Shows("WishesBadge"); }));
    Pass(1);
    Screenshot("badge");
    for (SVGEntity* timeBar : Shown("ProgressBar"))
      EXPECT_FALSE(Covers(*Screen::Find("WishesBadge"), timeBar->GetBounds(), 90));
    Tap(*Screen::PositionOf("WishesBadge") + Vector2(0, height * float(Drawing::GetHeight()) / 1536));
    EXPECT_EQ(World().GetSelectedBuilding(), CampFire::GetInstance());
    Tap(m_at);
    Pass(.5);
    EXPECT_EQ(World().GetSelectedBuilding(), CampFire::GetInstance());
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

TEST_F(WorldOverlay, NamesFitTheirPlatesInEveryLanguageAndGiveWayToTheContextMenu) {
  LoadVillage("MidGame");
  LookAt(Store::GetInstance()->GetPosition());
  for (const auto language : {PlayerProfile::eRussian, PlayerProfile::eEnglish}) {
    PlayerProfile::Instance().SetLangauge(language);
    Pass(.1);
    ASSERT_FALSE(Shown("BuildingLabel").empty());
    for (SVGEntity* label : Shown("BuildingLabel")) {
      const auto text = label->Find("BuildingLabelText")->GetBounds(),
                 plate = label->Find("BuildingLabelBG")->GetBounds();
      EXPECT_LT(plate.tl.x, text.tl.x);
      EXPECT_LT(text.tl.x - plate.tl.x, 50);
    }
  }
  TapBuilding("Store");
  Pass(.5);
  EXPECT_TRUE(Shown("BuildingLabel").empty());
  World().CancelCurrentSelection();
  Pass(.5);
  EXPECT_FALSE(Shown("BuildingLabel").empty());

  PlayerProfile::Instance().SetMinimalUI(true);
  Pass(.1);
  EXPECT_TRUE(Shown("BuildingLabel").empty());
}

}  // namespace
