#include "economy/EconomyFixture.h"

#include "BuildPaths.h"
#include "Kiv/Menus/MenuRoot.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"

LevelsForTests::LevelsForTests() {
  ExperienceDatabase::Instance().LoadFromData(
      "Level,Threshold,MaxQuests,Reward1,Qty1,Reward2,Qty2,Hut\n"
      "1,0,3,,,,,1\n"
      "2,50,4,coins,20,Rope,2,1\n"
      "3,100,4,Coins,5,Coral,1,2\n"
      "4,300,20,people,2,premium,10,2\n"
      "5,600,20,coins,50,Pickaxe,1,4\n"
      "6,100000600,20,coins,60,,,\n",
      true);
}

void EconomyFixture::SetUp() {
  ResourceXPDatabase::Instance().LoadFromData("ResourceID,XPPercent\nDefault,0\nCoral,10\n", true);
  LoadBuildings("");
  for (const auto& [id, amount] : OrderedMap<int>(Wallet().GetAllResources())) Wallet().SetResourceAmount(id, 0);
  Wallet().SetCoins(0);
  Wallet().SetPremium(0);
}

void EconomyFixture::OpenMenus() {
  const std::string folder = testing::TempDir() + "Menus/";
  files::makeFolder(folder + "UI");
  files::makeFolder(folder + "AssetManager/SVG");
  ASSERT_TRUE(files::replace(folder + "AssetManager/SVG/Plain.uit", "<uit width='200' height='100'><g id='A'/></uit>"));
  std::string layers, pages;
  for (const std::string name : {"MenuLayerExchangePopup", "MenuLayerIAPCratePopup", "Question"})
    layers += "<menulayer name='" + name + "' class='MenuLayerMessageBox' svgfile='Plain.uit'/>";
  for (const std::string name : {"HUD", "LevelUp"}) {
    layers += "<menulayer name='Layer" + name + "' svgfile='Plain.uit'/>";
    pages += "<menu name='" + name + "'" + (name == "HUD" ? " default='true'" : "") + "><layer name='Layer" + name +
             "'/></menu>";
  }
  ASSERT_TRUE(files::replace(folder + "UI/Boot.xml", "<menulist>" + layers + pages + "</menulist>"));
  Drawing::SetSize(200, 100);
  Resources::SetFolder(folder);
  Scenes::CreateObject("Interface").AddComponent<MenuRoot>().BootStrapInit("UI/Boot.xml");
  Resources::SetFolder(dataFolder());
  Step(5);
  ASSERT_EQ(MenuRoot::Instance()->GetCurrentMenuName(), "HUD");
}

void EconomyFixture::SaveAndReload() {
  VillagersFixture::SaveAndReload(0, [] {
    Wallet().SetCoins(12345);
    Wallet().SetXp(0);
    Wallet().SetResourceAmount("Coral", 12345);
  });
}

Json EconomyFixture::Saved() {
  Json section = Json::Object();
  Wallet().Serialize(section);
  return section;
}
