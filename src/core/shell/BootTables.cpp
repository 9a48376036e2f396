/*
 * Lists the boot work as plain function pointers, so that the caller can run one step, show a
 * frame and go on. The dictionary comes first and the tables follow; language detection and the
 * release of unused resources wait until these have been loaded. The steps return nothing and pass
 * nothing to each other here, as each table is kept by its own singleton.
 */
#include "core/shell/BootTables.h"

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/data/ProfanityFilter.h"
#include "core/shell/CloudDatabaseManager.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ObjectDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "engine/files/Resources.h"
#include "presentation/land/DecalDatabase.h"
#include "quests/QuestDatabase.h"
#include "quests/StoryDatabase.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "quests/rewards/DailyRewardDatabase.h"
#include "services/purchases/CoinPackDatabase.h"
#include "services/purchases/IAPDatabase.h"
#include "services/purchases/OffersDatabase.h"
#include "villagers/characters/CharacterDatabase.h"
#include "villagers/characters/CharacterMessageDatabase.h"
#include "villagers/fishing/BoatHouseDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/ScavengeDatabase.h"
#include "world/CampFireDatabase.h"
#include "world/WeatherDatabase.h"

namespace {

// A newer dictionary may have come from the content server.
void loadDictionary() {
  // GetDatabase falls back to the built-in text, so the dictionary is reloaded even if nothing was
  // downloaded.
  const std::string dictionary = CloudDatabaseManager::Instance().GetDatabase("Localization");
  DictionaryManager* dictionaries = DictionaryManager::Instance();
  if (dictionary.empty() || !dictionaries) return;
  dictionaries->ReLoadDictionaryFromData(dictionary, "Localization.xml");
  if (MenuRoot* menus = MenuRoot::Instance()) menus->TouchAllSVG();
}

// Three calls in one step. The statistics are calculated only after the economy table has been
// loaded.
void loadBuildingRules() {
  Kiv::ProfanityFilter::Instance().Load("Database/ProfanityDictionary.xml");
  EconomyDatabase::Instance().LoadDatabase();
  Economy::Instance().CalculateResourceStatistics();
}

// Turns each database class into a function without parameters, which fits a TableLoadStep.
template <class Table>
void load() {
  Table::Instance().LoadDatabase();
}

constexpr TableLoadStep kSteps[] = {
    loadDictionary,
    load<ResourceIconsDatabase>,
    load<ResourceXPDatabase>,
    load<SettingsDatabase>,
    load<ObjectDatabase>,
    load<IAPDatabase>,
    load<HarvestDatabase>,
    load<CharacterDatabase>,
    load<CraftingDatabase>,
    load<ScavengeDatabase>,
    load<WeatherDatabase>,
    load<CampFireDatabase>,
    load<DailyRewardDatabase>,
    load<CropAssetsDatabase>,
    load<DecalDatabase>,
    load<CharacterMessageDatabase>,
    load<StoryDatabase>,
    load<ExperienceDatabase>,
    load<AchievementsDatabase>,
    load<BoatHouseDatabase>,
    load<CoinPackDatabase>,
    load<OffersDatabase>,
    loadBuildingRules,
    load<QuestDatabase>,
    [] { PlayerProfile::Instance().AutoDetectLanguage(); },
    Resources::ReleaseUnused,
    [] {},  // the last two only advance the load bar
    [] {},
};

}  // namespace

// The span points at a static array, so it stays valid for the whole run.
std::span<const TableLoadStep> getTableLoadSteps() { return kSteps; }
