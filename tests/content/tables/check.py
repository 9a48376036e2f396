#!/usr/bin/env python3
"""Checks the game's tables against each other: unreachable items, items that unlock too late, missing texts, and
prices that allow a profit by trading.

Prints one line for each error. The exit status is 1 if there are any.
"""
import collections, math, os, random, re, sys

from game import CONTENT, MOST_PEOPLE, SEASONS, Game, bad, problems


def check_production(g):
    """Everything that buildings, harvests and recipes need exists and is available in time, in every season."""
    at = g.earliest()
    late = {i: max(a.get(i, 999) for a in at) for i in g.items}
    for i, level in late.items():
        if level > g.top:
            bad(i + ' is not available in every season')
    used = set()
    for b_id, levels in g.build.items():
        if sorted(levels) != list(range(1, len(levels) + 1)):
            bad(b_id + ': levels with a gap')
        opens = 0
        for n in sorted(levels):
            b = levels[n]
            r = b.row
            used.update(b.actions)
            for i in b.cost:
                if i not in g.items:
                    bad('%s %d costs the unknown item %s' % (b_id, n, i))
                elif b.placeable and late[i] > b.opens:
                    bad('%s %d opens at level %d but %s comes at %d' % (b_id, n, b.opens, i, late[i]))
            if b.placeable:
                if b.opens < opens:
                    bad('%s %d opens before the level below it' % (b_id, n))
                opens = b.opens
                if not 1 <= b.opens <= g.top or r.whole('ShowAtXPLevel') > b.opens:
                    bad('%s %d: opening or showing level' % (b_id, n))
                if n > 1 and (r.whole('BuildCostPremium') or not b.single):
                    bad('%s %d: only single buildings are improved, and never for pearls' % (b_id, n))
                if b.crew > 5 or r.whole('BuildCostPremium') and b.cost:
                    bad('%s %d: crew or mixed price' % (b_id, n))
            if b.needs and (b.needs[0] not in g.build or g.build[b.needs[0]][b.needs[1]].opens > b.opens):
                bad('%s %d needs a building that comes later' % (b_id, n))
            if r['PreReqTool'] and late.get(r['PreReqTool'], 999) > b.opens:
                bad('%s %d needs a tool that comes later' % (b_id, n))
            for a in b.actions:
                if a not in g.actions:
                    bad('%s %d: unknown work %s' % (b_id, n, a))
            if r.whole('PopCap') and b_id != 'Shelter1':
                bad(b_id + ': only the shelter gives places')
        if 'PopCap' in levels[1].row and b_id == 'Shelter1' and levels[len(levels)].people != MOST_PEOPLE:
            bad('the last shelter must hold everyone')
    for a in g.actions.values():
        if a.id not in used:
            bad('work %s belongs to no building' % a.id)
        if min(a.amount[1:]) < 1 or min(a.secs[1:]) <= 0 or a.amount[1:] != sorted(a.amount[1:]):
            bad('work %s: amounts or times' % a.id)
        if a.feed and a.water[1]:
            bad('work %s takes water and feed' % a.id)
        for x in a.tool:
            if x and x not in g.tools:
                bad('work %s: unknown tool %s' % (a.id, x))
    last = {}
    for r in g.recipes:
        last[r.makes] = r
        if r.at not in g.build or r.atlevel not in g.build[r.at]:
            bad('recipe %s: no such building' % r.id)
            continue
        if r.at in r.cost or not r.cost or r.amount < 1 or r.secs <= 0:
            bad('recipe %s: cost, amount or time' % r.id)
        if g.build[r.at][r.atlevel].opens > r.opens:
            bad('recipe %s opens before its building' % r.id)
        for i in list(r.cost) + ([r.tool] if r.tool else []):
            if late.get(i, 999) > r.opens:
                bad('recipe %s opens at level %d but %s comes at %s' % (r.id, r.opens, i, late.get(i)))
        if r.needs and (r.needs[0] not in g.build or r.needs[1] not in g.build[r.needs[0]]):
            bad('recipe %s needs an unknown building' % r.id)
        if r.makes in g.tools and sum(x.makes == r.makes for x in g.recipes) > 1:
            bad('tool %s has two recipes' % r.makes)
    for r in g.recipes:
        if r.secs / r.amount < last[r.makes].secs / last[r.makes].amount:
            bad('%s: the last recipe sets the pearl price and must be the quickest by piece' % r.makes)
    for level in range(1, g.top + 1):
        for kind in {r['BuildingID'] for r in g.tables['Economy.Scavengables']}:
            rows = [
                r
                for r in g.tables['Economy.Scavengables']
                if r['BuildingID'] == kind and r.whole('XPLevelMin') <= level <= r.whole('XPLevelMax')
            ]
            if not rows:
                bad('nothing to find in %s at level %d' % (kind, level))
    return '%d buildings with %d levels, %d harvest actions, %d recipes, %d items' % (
        len(g.build),
        sum(map(len, g.build.values())),
        len(g.actions),
        len(g.recipes),
        len(g.items),
    )


def new_at(g):
    out = collections.defaultdict(list)
    for levels in g.build.values():
        for b in levels.values():
            if b.placeable:
                out[b.opens].append(b.id if b.level == 1 else '%s %d' % (b.id, b.level))
    for r in g.recipes:
        out[r.opens].append(r.id)
    for a in g.actions.values():
        if a.id[-1] not in '123':
            out[a.opens].append(a.id)
    return out


def check_levels(g):
    """Each level needs more experience than the last one and unlocks something new."""
    new = new_at(g)
    for n, r in enumerate(g.levels, 1):
        if r.whole('Level') != n:
            bad('level table: row %d' % n)
        if n > 1 and r.whole('Threshold') <= g.levels[n - 2].whole('Threshold') or n == 1 and r.whole('Threshold'):
            bad('level %d: threshold' % n)
        if n < g.top and g.width(n) >= 200000:
            bad('level %d is too wide' % n)
        if not new[n]:
            bad('level %d brings nothing new' % n)
        for k in (1, 2, 3):
            what = r['Reward%d' % k]
            if what and what not in g.items | {'coins', 'premium', 'people'} or what and r.whole('Qty%d' % k) < 0:
                bad('level %d: reward %s' % (n, what))
            if what in g.items and g.earliest()[1].get(what, 999) > n + 2:
                bad('level %d gives %s long before it is known' % (n, what))
        if r.whole('MaxQuests') < 1 or n > 1 and r.whole('MaxQuests') < g.levels[n - 2].whole('MaxQuests'):
            bad('level %d: number of wishes' % n)
    for column in g.levels[0]:
        if (
            column not in ('Level', 'Threshold', 'MaxQuests', 'Reward1', 'Qty1', 'Reward2', 'Qty2', 'Reward3', 'Qty3')
            and column not in g.build
        ):
            bad('level table: column %s is no building' % column)
    return '%d levels, each with something new' % g.top


def check_wishes(g):
    """The quest board always has a wish that can be fulfilled."""
    rows = {r['QUEST_ID']: r for r in g.quests}
    if len(rows) != len(g.quests):
        bad('a wish is defined twice')
    groups = {r['Group'] for r in g.tables['Quests.QuestTextGroups']}
    late = {i: max(a.get(i, 999) for a in g.earliest()) for i in g.items}
    room = lambda level: max(b.people for b in g.build['Shelter1'].values() if b.opens <= level)
    for r in g.quests:
        q, kind, need, lo, hi = (
            r['QUEST_ID'],
            r['QUEST_TYPE'],
            r['ITEM_NEEDED'],
            r.whole('XP_LEVEL_MIN'),
            r.whole('XP_LEVEL_MAX'),
        )
        if not 1 <= lo <= hi <= g.top:
            bad(q + ': levels')
        if r['PRE_REQUISITE'] and (r['PRE_REQUISITE'] not in rows or not rows[r['PRE_REQUISITE']].yes('SINGLE_USE')):
            bad(q + ': the wish before it')
        if r['TextGroup'] and r['TextGroup'] not in groups:
            bad(q + ': text group')
        if r.number('XP_REWARD') + r.number('XP_REWARD_PER_LEVEL') <= 0:
            bad(q + ': no reward')
        if kind == 'Gather':
            if need not in g.items:
                bad(q + ': unknown item ' + need)
            elif late[need] > lo:
                bad('%s from level %d, but %s comes at %d' % (q, lo, need, late[need]))
        elif kind in ('Build', 'Upgrade'):
            b, _, n = need.partition(';')
            if b not in g.build or int(n or 1) not in g.build[b] or not g.build[b][int(n or 1)].placeable:
                bad(q + ': unknown building ' + need)
            elif g.build[b][int(n or 1)].opens > lo:
                bad(q + ' comes before its building')
        elif kind == 'Population':
            if r.whole('QTY_NEEDED') > room(lo):
                bad(q + ': no room for so many')
        else:
            bad(q + ': kind ' + kind)
    for level in range(1, g.top + 1):
        open_now = [r for r in g.quests if r.whole('XP_LEVEL_MIN') <= level <= r.whole('XP_LEVEL_MAX')]
        again = {r['ITEM_NEEDED'] for r in open_now if not r.yes('SINGLE_USE')}
        if len(again) < min(5, g.levels[level - 1].whole('MaxQuests')):
            bad('level %d: too few wishes that come back' % level)
    return '%d wishes, %d of them come back' % (len(rows), sum(not r.yes('SINGLE_USE') for r in g.quests))


def check_lessons(g):
    """The lessons are complete and in order, and the first village has what they need."""
    rows, seen = g.tables['Quests.Tutorial'], []
    for n, r in enumerate(rows):
        if bool(r['PRE_REQUISITE']) != (n > 0) or n and r['PRE_REQUISITE'] not in seen:
            bad(r['QUEST_ID'] + ': must follow a lesson above it')
        if r['BUILDING_FOCUS'] and r['BUILDING_FOCUS'] not in g.build:
            bad(r['QUEST_ID'] + ': unknown building')
        seen.append(r['QUEST_ID'])
    for need in '''
TutorialBuildMenu TutorialHarvestStream TutorialHarvestForest TutorialBuildWorkshop TutorialWorkshopCrafting
TutorialBuildKitchen TutorialKitchenCraftin TutorialWeatherEvents TutorialComplete
'''.split():
        if need not in seen:
            bad('lesson %s is missing' % need)
    data = {r['QUEST_ID']: r['DATA'] for r in rows}
    ids = [b['DatabaseID'] for b in g.worlds['defaultWorld']['Buildings']]
    water, wood = data['TutorialHarvestStream'], data['TutorialHarvestForest']
    for b in ('Store', 'ToolShed', water, wood):
        if ids.count(b) != 1:
            bad('the first world needs one ' + b)
    if 'CampFire' in ids or not any('FishingSpot' in b for b in ids):
        bad('the first world: no camp fire, but fishing spots')
    fire = g.build['CampFire'][1]
    if (
        fire.opens > 1
        or fire.coins > g.setting('STARTING_COINS')
        or fire.row.whole('BuildCostPremium')
        or fire.crew > 5
        or 'CampFire' not in g.objects['BuildMenu']['StoreCategory1']
    ):
        bad('the camp fire must be within reach at once')
    for b in (water, wood):
        a = g.actions[g.build[b][1].actions[0]]
        if (
            a.opens > 1
            or a.water[1]
            or a.feed
            or a.tool[1]
            and a.tool[1] not in g.start
            or a.amount[5] > g.build['Store'][1].space / 2
        ):
            bad(a.id + ' must work for five villagers on the first day')
    q = next(r for r in g.quests if r['QUEST_ID'] == data['TutorialQuestBoard'])
    first = [r for r in g.quests if r.yes('PRIORITY') and r.whole('XP_LEVEL_MIN') <= 1 and not r['PRE_REQUISITE']]
    if not (
        q.yes('PRIORITY')
        and q.yes('SINGLE_USE')
        and q.whole('XP_LEVEL_MIN') == 1
        and q.whole('XP_LEVEL_MAX') >= 5
        and q['ITEM_NEEDED'] == 'Water'
        and 0 < q.whole('QTY_NEEDED') <= 10
    ) or len(first) > g.levels[0].whole('MaxQuests'):
        bad('the first wish must be on the board from the start')
    for lesson in ('TutorialWorkshopCrafting', 'TutorialKitchenCraftin'):
        where, recipe = data[lesson].split(':')
        r = next(x for x in g.recipes if x.id == recipe)
        if (
            r.at != where
            or r.atlevel != 1
            or r.opens > 2
            or r.tool
            and r.tool not in g.start
            or g.build[where][1].opens > 2
        ):
            bad(lesson + ': recipe')
        if lesson.startswith('TutorialKitchen') and not any(
            x['ITEM_NEEDED'] == r.makes and not x.yes('SINGLE_USE') and x.whole('XP_LEVEL_MIN') <= 2 for x in g.quests
        ):
            bad('a wish for the first dish must come back')
    shed = g.build['ToolShed']
    if not shed[2].row.yes('AutoUpgrade') or shed[2].crew or shed[2].placeable:
        bad('the tool shed grows by itself')
    weathers = {r['ID'] for r in g.tables['Weather.Weather']}
    for w in ('Calm', 'Storm1', 'Sunny'):
        if w not in weathers:
            bad('weather %s is missing' % w)
    return '%d lessons' % len(rows)


def wheel(g, price, rng, rounds=20000):
    """Pearls that one spin brings when nothing else is missing in the camp (a collector's best case)."""
    start, step = g.setting('CASINO_SPIN_START_PRICE'), max(1, g.setting('CASINO_SPIN_PRICE_INCREMENT'))
    total = good = 0.0
    for _ in range(rounds):
        wanted = 1 if price <= start else min(1 + int((price - start) // step), 5)
        pool = [0, price + 20] + [price + 20] * (wanted > 2)
        rng.shuffle(pool)
        high = pool[:wanted]
        rest = [3] + [10] * (rng.randrange(10) >= 6) + [price] * (rng.randrange(10) >= 7)
        while len(high) + len(rest) < 8:
            rest.append(5 * rng.randint(1, 4))
            if len(high) + len(rest) < 8:
                rest.append(0)
        total += sum(high + rest) / 8.0
        good += high[-1]
    share = g.setting('CASINO_MIN_HIGH_PRIZE_WIN_RATIO')
    return max(total, share * good + (1 - share) * total) / rounds


def check_money(g):
    """Buying and selling never makes a profit in coins or pearls."""
    refund = g.setting('SELL_BUILDING_REFUND_PERCENTAGE')
    for levels in g.build.values():
        b = levels[1]
        rise = b.row.number('BuildCostIncreaseMultiplier')
        most = max(b.row.whole('BuildCapFire%d' % n) for n in range(6))
        for owned in range(1, most + 1 if b.placeable and b.coins else 1):
            if math.ceil(refund * b.coins * (1 + rise * owned)) >= b.coins * (1 + rise * (owned - 1)):
                bad('%s: selling the %d. copy pays' % (b.id, owned))
                break
    for p in g.tables['IAP.CoinPacks']:
        if p.whole('NumCoins') * g.setting('COIN_TO_PREMIUM') < p.whole('PremiumCost') or p.whole(
            'NumCoins'
        ) * g.setting('COIN_TO_PREMIUM') > 1.5 * p.whole('PremiumCost'):
            bad('coin pack %s is out of line with the exchange rate' % p['ID'])
    rng, price, worst = random.Random(7), g.setting('CASINO_SPIN_START_PRICE'), 0
    while price <= g.setting('CASINO_MAX_SPIN_COST'):
        worst = max(worst, wheel(g, price, rng) / price)
        price += g.setting('CASINO_SPIN_PRICE_INCREMENT')
    if worst >= 1:
        bad('the wheel pays back %.2f of its price' % worst)
    for o in ('GrassTuft', 'ATree_1x1', 'BTree_1x1', 'CTree_1x1', 'DeadTree'):
        if g.build[o][1].row.whole('RemovalRewardPremium'):
            bad(o + ' grows again and must not give pearls')
    for r in g.tables['Settings.BoatHouse']:
        for side in ('Resource', 'Product'):
            ids = [r[c] for c in r if c.startswith(side) and r[c]]
            if len(ids) != len(set(ids)) or any(i not in g.items | {'coins', 'premium'} for i in ids):
                bad('trading trip %s: %s' % (r['ID'], side))
    days = g.tables['Economy.DailyRewards']
    if (
        sum(r['Type'] == 'day' for r in days) < 7
        or any(r['Item1'] and r['Item1'] not in g.items for r in days)
        or not {'smallCrate', 'largeCrate'} <= {r['Type'] for r in days}
    ):
        bad('daily gifts')
    products = [r['ID'] for r in g.tables['IAP.Products']]
    if (
        len(set(products)) != 6
        or not {'Premium%d' % n for n in range(1, 6)} <= set(products)
        or any(r['ShowSavingVS'] and r['ShowSavingVS'] not in products for r in g.tables['IAP.Products'])
        or len(g.tables['IAP.CoinPacks']) != 6
    ):
        bad('the shop has six places for pearls and six for coins')
    return 'the wheel gives back at most %.0f %% of its price in pearls' % (100 * worst)


KEYS = '''
COIN_TO_PREMIUM NUM_PEOPLE_ASSUMED_FOR_CALCULATIONS RATE_APP_MIN_XP_LEVEL SECOND_TO_PREMIUM SECOND_TO_XP
SECONDS_ASSUMED_NON_CRAFTABLE_RESOURCE STARTING_COINS STARTING_PREMIUM STORAGE_BASE_AMOUNT K7_LOGIN_PREMIUM_REWARD
K7_LOGON_ENABLED RATE_APP_URL_AMAZON RATE_APP_URL_APPLE RATE_APP_URL_GOOGLE RATE_APP_URL_OTHER
SEASONAL_MESSAGE_MIN_XP_LEVEL MAX_DECREASES_PER_SEASON MAX_INCREASES_PER_SEASON MIN_DAYS_WITHOUT_QUESTS
POPULATION_DECREASE_MAX_WELLBEING POPULATION_DECREASE_MIN_PEOPLE POPULATION_INCREASE_MIN_FREE_PEOPLE
POPULATION_INCREASE_MIN_WELLBEING BuildingDamageHealthStartPenalty BuildingDamagePenaltyPercentMax DailyDamagePercent
SELL_BUILDING_REFUND_PERCENTAGE CASINO_MIN_XP_LEVEL OBSTACLE_REWARD_CHANCE_PERCENTAGE ObstaclesMinCount
ObstaclesSpawnCooldownSecs DAILY_DAMAGE_MIN_XP_LEVEL DailyDamageNumHits GATHER_AT_FIRE_WEATHER_SPEED_BONUS
MAX_TIME_BETWEEN_EVENTS_SECONDS_LIVE_TIME MIN_TIME_BETWEEN_EVENTS_SECONDS_LIVE_TIME WEATHER_EVENT_MIN_XP_LEVEL
CraftBuildingDamagePerSecondOfUse HarvestBuildingDamagePerSecondOfUse SCAVENGABLES_ADDITIONAL_TIME_MAX_STEPS
SCAVENGABLES_ADDITIONAL_TIME_STEP SCAVENGABLES_EARLY_GAME_XP_LEVEL SCAVENGABLES_MIN_COUNT_EARLY_GAME
SCAVENGABLES_MIN_COUNT_LATE_GAME SCAVENGABLES_RESPAWN_TIME_SEC DECAL_MIN_X DECAL_MAX_X DECAL_MIN_Z DECAL_MAX_Z
CHARACTER_MESSAGE_IGNORED_MAX_INTERVAL_SECONDS CHARACTER_MESSAGE_IGNORED_MIN_INTERVAL_SECONDS
CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL3
CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL6 CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL10
CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL3
CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL6 CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL10
CHARACTER_MESSAGE_TIMEOUT_SECONDS CHARACTER_MESSAGE_XP CrossPromotionURLGoogle CrossPromotionURLIOS
EXTERNAL_TERMS_AND_CONDITIONS QUEST_COOLDOWN_TIME_SEC DAILY_REWARD_MAX_MULTIPLIER DAILY_REWARD_MIN_XP_LEVEL
DAILY_REWARD_MULTIPLIER_STEP DamageBrokenBuildingThreshPercent INCENTIVISED_ADVERT_MIN_XP_LEVEL
CASINO_ADVERT_COOL_DOWN CASINO_MAX_HIGH_VALUE_PRIZE_VALUE CASINO_MAX_RESOURCE_PRIZE_AMOUNT CASINO_MAX_SPIN_COST
CASINO_MAX_STANDARD_PRIZE_PREMIM_VALUE CASINO_MIN_HIGH_PRIZE_WIN_RATIO CASINO_SPIN_PRICE_INCREMENT
CASINO_SPIN_START_PRICE PERSON_TO_PREMIUM IAP_CRATE_PREMIUM_VALUE INCENTIVISED_ADVERT_MAX_PREMIUM_COST
INCENTIVISED_ADVERT_MIN_PREMIUM_COST MAX_INCENTIVISED_ADVERT_PER_DAY WB_BASELINE WB_GATHER_AT_FIRE_BONUS
WB_PEOPLE_BLOCKED_MODIFIER_PER_PERSON WB_QUEST_COMPLETE_BONUS_MODIFER WB_QUEST_COMPLETE_BONUS_SECONDS
'''.split()
KEYS += ['CRAFTING_SLOT_PREMIUM_COST_%d' % n for n in range(1, 5)] + [
    k % n
    for n in range(5)
    for k in (
        'COLONISER_PEOPLE_SLOT_%d',
        'COlONISER_TIME_SLOT_%d',
        'FB_SHARE_LINK_IMAGE_%d',
        'WB_REPAIR_PERCENT_BAND_%d',
        'WB_REPAIR_MODIFIER_BAND_%d',
        'WB_ALLOCATED_PEOPLE_PERCENT_BAND_%d',
        'WB_ALLOCATED_PEOPLE_MODIFIER_BAND_%d',
        'WB_SECONDS_PLAYED_TODAY_BAND_%d',
        'WB_SECONDS_PLAYED_TODAY_MODIFIER_BAND_%d',
    )
]
KEYS += [
    'WB_%s_BONUS_%s' % (e, x)
    for x in ('MODIFIER', 'SECONDS')
    for e in (
        'BUILDING_UPGRADED ITEM_CRAFTED ITEM_HARVEST ITEM_SCAVENGED LEVEL_UP POPULATION_DOWN POPULATION_UP '
        'PRODUCTION_CANCELLED STORE_FULL_POPUP_SEEN'
    ).split()
]


def check_settings(g):
    """The tables contain exactly the settings that the program reads."""
    for k in sorted(set(KEYS) ^ set(g.set)):
        if not re.match('CRAFTING_SLOT_PREMIUM_COST_5', k):
            bad('setting %s is %s' % (k, 'missing' if k in KEYS else 'unknown'))
    for k in (
        'BuildingDamageHealthStartPenalty',
        'ObstaclesSpawnCooldownSecs',
        'MIN_TIME_BETWEEN_EVENTS_SECONDS_LIVE_TIME',
        'CASINO_SPIN_PRICE_INCREMENT',
    ):
        if g.setting(k) <= 0:
            bad(k + ' must be above 0')
    if (
        g.setting('BuildingDamageHealthStartPenalty') * 100 != g.setting('DamageBrokenBuildingThreshPercent')
        or g.setting('GATHER_AT_FIRE_WEATHER_SPEED_BONUS') < 1
    ):
        bad('damage or gathering settings')
    for r in g.tables['Weather.Weather']:
        if (
            not r['CloudShadow']
            or r.number('MinTimeSeconds') <= 0
            or r.number('MaxTimeSeconds') < r.number('MinTimeSeconds')
        ):
            bad('weather ' + r['ID'])
    for s in SEASONS:
        if (
            sum(r.yes(s) and not r.yes('SpecialEvent') and not r.whole('MinXPLVL') for r in g.tables['Weather.Weather'])
            < 2
        ):
            bad('%s needs two quiet weathers' % s)
    crops = {(r['BuildingType'], r['Crop']) for r in g.tables['Settings.CropAssets']}
    for b, o in g.objects['Buildings'].items():
        kind = o['BuildingType'].rsplit('/', 1)[-1]
        if kind == 'Field':
            for a in g.build[b][1].actions:
                if any((kind, x) not in crops for x in g.actions[a].gives):
                    bad('%s: no crop body' % a)
    for r in g.tables['Settings.SeasonalMessages']:
        if r['StartDate'][3:] + r['StartDate'][:2] > r['EndDate'][3:] + r['EndDate'][:2]:
            bad('message %s goes over the new year' % r['PopupID'])
    if [r.number('WellBeing') for r in g.tables['Settings.CampFire']] != sorted(
        r.number('WellBeing') for r in g.tables['Settings.CampFire']
    ):
        bad('camp fire levels')
    talk = g.tables['Quests.CharacterMessages']
    for mood in {r['CharacterMood'] for r in g.tables['Settings.CampFire']}:
        if (
            sum(
                r['CHARACTER_MOOD'] == mood and not (r['BUILDING_ID'] or r['HARVEST_ACTION_ID'] or r['WEATHER_ID'])
                for r in talk
            )
            < 4
        ):
            bad('mood %s: too few lines' % mood)
    known = set(g.actions) | {r.id for r in g.recipes} | {'TradeCrate'}
    lessons = {r['QUEST_ID'] for r in g.tables['Quests.Tutorial']} | {r['QUEST_ID'] for r in g.quests}
    for r in talk:
        ok = (
            (not r['BUILDING_ID'] or r['BUILDING_ID'] in g.build)
            and (not r['EXCLUDE_BUILDING'] or r['EXCLUDE_BUILDING'] in g.build)
            and (not r['HARVEST_ACTION_ID'] or r['HARVEST_ACTION_ID'] in known)
            and (
                not r['WEATHER_ID']
                or any(w['ID'] == r['WEATHER_ID'] and w.yes('SpecialEvent') for w in g.tables['Weather.Weather'])
            )
            and all(not r[k] or r[k] in lessons for k in ('SKIP_QUEST_ID', 'PRE_REQUISITE_QUEST'))
        )
        if not ok or r.whole('XP_LEVEL_MAX') < r.whole('XP_LEVEL_MIN'):
            bad('line %s: an unknown name or no levels' % r['TEXTTAG'])
    for r in g.tables['Quests.Story']:
        first = 1 if r['BuildingLevel'] else 2
        if r['BuildingFocus'] not in g.build or not first <= r.whole('Level') <= g.top:
            bad('story of level ' + r['Level'])
        if r['SkipIfComplete'] and r['SkipIfComplete'] not in lessons:
            bad('story of level %s: no lesson %s' % (r['Level'], r['SkipIfComplete']))
    for r in g.tables['Economy.ResourceIcons'] + g.tables['Economy.ResourceXP']:
        if r['ResourceID'] not in g.items | {'Default'}:
            bad('unknown item ' + r['ResourceID'])
    for i in g.items - set(g.itemxp):
        bad('no experience for ' + i)
    groups = {r['StatGroup'] for r in g.tables['Economy.HarvestActions']}
    counters = (
        groups
        | set(
            '''
LevelUp PopulationIncrease QuestComplete QuestCanceled ItemHarvest ScavengeHarvest CraftComplete
BuildingUpgradeComplete ProductionCancelled StartRepair RepairComplete ItemCrafted UpgradeComplete BuildingPurchased
AchivementClaimed ObstacleRemoved SpaceCleared SeasonComplete WeatherEventComplete MaxWellbeingSession BuildCampFire
HarvestWater Crafted_ColoniserBoat Crafted_CeremonialDress Crafted_CeremonialHat Crafted_CeremonialOutfit
'''.split()
        )
        | {'RES_' + i for i in g.items}
        | {x + b for x in ('UpgradeComplete_', 'ItemCrafted_', 'ObstacleRemoved_') for b in g.build}
    )
    for r in g.tables['Quests.Achievements']:
        goals = [r.whole('%d_STAR_TARGET' % n) for n in (1, 2, 3)]
        if any(x not in counters for x in r['STAT_ID'].split(';')) or not 0 < goals[0] < goals[1] < goals[2]:
            bad('star ' + r['INTERNAL_ID'])
    return '%d settings, %d weathers, %d lines of chatter, %d achievement stars' % (
        len(g.set),
        len(g.tables['Weather.Weather']),
        len(talk),
        3 * len(g.tables['Quests.Achievements']),
    )


def check_places(g, name, world):
    """In a built-in world, buildings are on the grid and on flat ground, and do not overlap."""
    anywhere = ('BoatHouse', 'Wreck', 'FishingSpot1', 'FishingSpot2', 'FishingSpot3')
    things = [(b['DatabaseID'], b['XPos'], b['ZPos'], b['AssetRotationY']) for b in world['Buildings']]
    if name == 'defaultWorld':
        things += [(s['id'], s['x'], s['z'], 0) for s in g.finds['Spawns']]
    taken = []
    for b, x, z, turn in things:
        w, d = g.objects['Buildings'][b]['SizeX'], g.objects['Buildings'][b]['SizeZ']
        if turn in (90, 270):
            w, d = d, w
        where = '%s: %s at %g, %g' % (name, b, x, z)
        if x * 2 % 2 != w % 2 or z * 2 % 2 != d % 2:
            bad(where + ' is off the grid')
        if b not in anywhere and not g.land.ground(x, z, w, d):
            bad(where + ' is not on flat ground')
        for other, ox, oz, ow, od in taken:
            if abs(x - ox) < (w + ow) / 2 and abs(z - oz) < (d + od) / 2:
                bad(where + ' overlaps ' + other)
        taken.append((b, x, z, w, d))


def check_world(g):
    """All buildings have models, and the built-in worlds are valid."""
    objects, menu = g.objects['Buildings'], g.objects['BuildMenu']
    if set(objects) != set(g.build):
        bad('buildings without a model or without rules: %s' % sorted(set(objects) ^ set(g.build)))
    for b, o in objects.items():
        for n, level in g.build[b].items():
            body, look = 'Prefabs/BuildingAssets/%s_L%d' % (b, n), o if n == 1 else o.get('Level%d' % n, {})
            ruin = body + '_Damaged' if level.row.number('HP') > 0 else None
            if (look.get('AssetPrefab'), look.get('AssetPrefabWinter'), look.get('DamagedPrefab')) != (
                body,
                body + '_Winter',
                ruin,
            ):
                bad('%s %d: models' % (b, n))
    cards = [b for c in menu['Categories'] for b in menu[c]]
    if sorted(cards) != sorted(b for b, levels in g.build.items() if levels[1].placeable):
        bad('the build menu and the rules name different buildings')
    looks = g.people['Characters']
    for name in (
        g.people['CharacterAssignmentOrder']
        + g.people['IdleAnimalSpawnOrder']
        + [o['ChildAnimal'] for o in objects.values() if 'ChildAnimal' in o]
    ):
        if 'AssetPrefab' not in looks.get(name, {}):
            bad('no look for ' + name)

    for name, world in g.worlds.items():
        check_places(g, name, world)
    camp, first = g.land.CAMP, g.worlds['defaultWorld']
    standing = [(b['DatabaseID'], b['XPos'], b['ZPos']) for b in first['Buildings']]
    for b, x, z in standing + [(s['id'], s['x'], s['z']) for s in g.finds['Spawns']]:
        w, d = objects[b]['SizeX'], objects[b]['SizeZ']
        if math.hypot(max(0, abs(x - camp[0]) - w / 2), max(0, abs(z - camp[1]) - d / 2)) < 6.4:
            bad('%s at %g, %g: in the way of the camp' % (b, x, z))
    if sum(g.land.opens(s['x'], s['z']) == 1 for s in g.finds['Spawns']) < 12 or len(g.finds['Spawns']) <= g.setting(
        'SCAVENGABLES_MIN_COUNT_LATE_GAME'
    ):
        bad('too few scavenging spots')
    for s in g.finds['Spawns'] + g.worlds['defaultWorld']['Obstacles']['Spawns']:
        f = g.land.ground(s['x'], s['z'], 1, 1)
        if not f or abs(f['height'] - s['y']) > 0.01:
            bad('a point at %g, %g is not on the ground' % (s['x'], s['z']))
    home = [f for f in g.land.grounds if f['name'] in ('HomeMeadow', 'RockLedge')]
    space = sum((f['x1'] - f['x0']) * (f['z1'] - f['z0']) for f in home)
    need = sum(objects[b]['SizeX'] * objects[b]['SizeZ'] for b in menu['StoreCategory1'] if g.build[b][1].opens <= 6)
    if need * 3 > space:
        bad('too little space for the first buildings')
    return '%d buildings in the first world, %d scavenging spots' % (
        len(g.worlds['defaultWorld']['Buildings']),
        len(g.finds['Spawns']),
    )


ASKED = '''
Title OK Ok Yes No Cancel Confirm Continue On Off Claim Send Discard IAPWarning_Title IAPWarning_Android
NotificationRegistrationTitle NotificationRegistration K7Mail K7ThanksMsg{0} RateAppTitle RateAppDesc DontAskMeAgain
RemindMeLater RateAppYes QuitTitle QuitMessage LNDailyRewardPM LNDailyRewardAM NewUpdateTitle NewUpdatePopup
CheckingForUpdates DownloadingUpdates MSG_Butcher_neg_1 Alert_WeatherStorm StoreFull ResourceExchange_Title
NoPeopleAvailable BuildingAvailableTodayOnly BuildingAvailableUntil{0} PlaceholderBuildingDescription{0}
cantPlaceBuildingNoFire cantPlaceBuildingNotEnoughXP{0} cantPlaceBuildingYouNeedToBuildA{0}{1}
cantUpgradeBuildingYouNeedToBuildA{0}{1} cantPlaceBuildingYouNeedToCraftA{0} cantPlaceBuildingMetXPCap
NotEnoughResources{0} GoTo BuildingMaxed UpgradeInProgress UpgradePending BuildInProgress BuildMenuQuestHint People
ResourceSourcePeople ResourceSourceLevelUp{0} ResourceSourceCraft{0} ResourceSourceScavenge ResourceSourceHarvest{0}
Person CarryingResource{0} PopulationIncreasePopupTitle PopulationIncreasePopupBody
PopulationIncreasePopupBodyMultiple{0} PopulationDecreasePopupTitle PopulationDecreasePopupBody Alert_WellBeingUp
Alert_WellBeingDown cantPlaceBuildingNotFlat cantPlaceBuildingOutOfBounds cantPlaceBuildingOccupiedSpace
cantPlaceBuildingUnknown Alert_BuildComplete Alert_UpgradeComplete Alert_RepairComplete SpeedUpRepair SpeedUpBuilding
SpeedUpUpgrade SpeedUpRemoval LNUpgrade{0} LNBuild{0} Action_Building Action_Upgrading Action_Removing
Action_Repairing BuildCompleteContextLabel UpgradeCompleteContextLabel RemovalCompleteContextLabel NeedRemoveTool{0}
CanRemoveAt{0} NotEnoughPeople Alert_ResourceReady{0} SellDecorPopupTitle SellDecorPopupMsg{0}
SellDecorPopupWorthlessMsg NameCamp Spring Summer Autumn Winter Weather Action_Harvesting{0} LNHarvest{0} SpeedUpHarvesting HarvestCompleteContextLabel CancelHarvest
PurchaseCraftSlotTitle PurchaseCraftSlotBlurb{0} GenericStoreButton LNCraft{0} Action_Cooking{0} Action_Crafting{0}
CraftingCompleteContextLabel Alert_CraftingComplete Scavenge SpeedUpScavenging ScavegingCompleteContextLabel
Action_Foraging Foraging Alert_ScavengeComplete Expedition Action_BoatHouse SpeedUpExpedition NewPersonIntro{0}
XPThisLevel{0}{1} BuildMenuHint UpgradeAtLevel{0} BuildingAutoSellFloatAway{0}{1} CharacterMessageTitle Remove
CompleteUpgrade CompleteRemoval UpgradeComplete CancelRemove SpeedUp Repair CampStatus QuestBoard SellDecor
PlaySpinner NoVideosTitle NoVideosBody ServiceUnavailable_Title ServiceUnavailable FBShareMessage{0} FBGiftMessage
FBRequestMessage FBGiftInstructions FBGiftRequest BuildingLevel{0}{1} Crafting SpeedUpOrCancel ToolMissing_Title
ToolMissing_Msg{0} SpeedUpCrafting TradeExpedition TradeCrate SendXPeople{0} Send1Person NoPeopleSelected
NotEnoughAvailablePeople Harvest_NotEnoughPeople_Title Harvest_NotEnoughPeople_Msg Harvest_MissingRequirement_Title
Harvest_MissingRequirement_Msg Coins Premium UpgradeToLevel{0} RepairDescription RepairDescriptionDestroyed
DamagedTaskPenalty{0} StartRepair RecycleItem{0} ToolIntroducedAt{0} CollectOrderQuest WarnDiscardQuestTitle
WarnDiscardQuest{0} GatherCompleteBlurb QuestCompleteBlurb LevelDisplay{0} Gift{0} Request{0} YouNeedALevel{0}{1}
ToolOwned{0} WatchAdvertForSpin XPSymbol FreeSpin GoToStore ExchangeForPremium{0} NotEnoughPremium
IAPWarning_NoStore StoreAbsent MorePremium CoinAmount{0}
NotEnoughPremiumPopup CraftingSuspended StoreUnavailable IAPSaleBadge{0} IAPSaving{0} BuyCamper CampFull BuySettlerPopupTitle
BuySettlerPopup{0} GetSpacePopupTitle UpgradeSheltersCampCapacityPopup{0}{1} DayN{0} QuestUnavailableBlurb
QuestUnavailableTitle Story1_1 Story1_2 Story1_3 Story1_4 Story1_5 TutorialMoveBuildings TutorialQuestsMessage2
TutorialCraftingWorkshop1 TutorialCraftingWorkshop2 TutorialCraftingWorkshop3 TutorialCraftingKitchen1
TutorialCraftingKitchen2 TutorialBuyPeople TutorialBuyPeople1 TutorialHandOver TutorialObstacles TutorialScavenging
TutorialPeopleMenu1 TutorialPeopleMenu2 TutorialPeopleMenu3 TutorialRepairBuilding1 TutorialRepairBuilding2{0}
TutorialReturnHarvest TutorialRotateBuilding TutorialIAPSpeedUp TutorialIAPSpeedUp_NoAds TutorialStoreHouse1
TutorialStoreHouse2 TutorialTaskMenu TutorialToolShed TutorialUpgradeStore1 TutorialUpgradeToolShed1 TutorialUpgrade1
TutorialUpgrade2 TutorialUpgrade3 TutorialWeatherEvents1 TutorialWeatherEvents2 TutorialWeatherEvents3
TutorialWellBeing1 TutorialWellBeing2 TutorialHarvestWater TutorialHarvestWood TutorialHarvestWater1
TutorialHarvestWater3 TutorialFields1 TutorialFishing TutorialIAPMaterials TutorialIAPMaterials_NoAds
'''.split()
ASKED += (
    ['IdleStatus%d' % n for n in range(10)]
    + ['NewSeason%s%s' % (s, x) for s in SEASONS for x in ('Intro', 'Perk')]
    + [
        'StatName_' + s
        for s in '''
SeasonComplete ItemHarvest ScavengeHarvest CraftComplete ProductionCancelled BuildingPurchased UpgradeComplete
StartRepair RepairComplete QuestComplete QuestCanceled AchivementClaimed PopulationIncrease PopulationDecrease
ObstacleRemoved SpaceCleared WeatherEventComplete
'''.split()
    ]
)
BUTTONS = '''
OK Yes No Cancel Confirm Continue Claim Send Discard GoTo Remove CompleteUpgrade CompleteRemoval UpgradeComplete
CancelRemove SpeedUp Repair CampStatus QuestBoard SellDecor PlaySpinner NameCamp Scavenge Expedition CancelHarvest
CollectOrderQuest GoToStore GenericStoreButton StartRepair BuyCamper CampFull RateAppYes RemindMeLater DontAskMeAgain
WatchAdvertForSpin BuildCompleteContextLabel UpgradeCompleteContextLabel HarvestCompleteContextLabel
CraftingCompleteContextLabel ScavegingCompleteContextLabel MorePremium
'''.split()


def check_phrases(g):
    """Every phrase that the program or a table uses exists, with the right placeholders."""
    import csv

    rows = list(csv.reader(open(os.path.join(CONTENT, 'words', 'phrases.csv'), encoding='utf-8', newline='')))[1:]
    text = {r[0]: r[1] for r in rows}
    if len(text) != len(rows):
        bad('a phrase is defined twice')
    need = {re.sub(r'\{\d\}', '', a): set(re.findall(r'\{\d\}', a)) for a in ASKED}
    ask = lambda tag, holes=(): need.setdefault(tag, set(holes))
    for i in g.items | set(g.build) | set(g.actions):
        ask(i)
    for b, levels in g.build.items():
        ask(b + '_Description')
        for r in levels.values():
            ask(r.row['Name'] or b)
    for r in g.quests:
        ask(r['QUEST_TITLE'])
        if not r['TextGroup']:
            ask(r['QUEST_ID'])
    for r in g.tables['Quests.QuestTextGroups']:
        ask(r['Description'])
    for r in g.tables['Quests.Achievements']:
        ask(r['INTERNAL_ID'] + '_Title'), ask(r['INTERNAL_ID'] + '_Description')
    for r in g.tables['Quests.Story']:
        for c in ('MSG1', 'MSG2', 'MSG3'):
            if r[c]:
                ask(r[c].split(':')[0])
                if r[c].split(':')[1] not in ('btm', 'left', 'right', 'nar', 'obj'):
                    bad('story line ' + r[c])
    for r in g.tables['Quests.CharacterMessages']:
        ask(r['TEXTTAG'])
    for r in g.tables['Quests.Tutorial']:
        if r['CHATTER']:
            ask(r['CHATTER'])
        if r['QUEST_TYPE'] == 'TutorialMessage':
            for message in r['DATA'].split(';'):
                ask(message.split(':')[0])
    for r in g.tables['Settings.SeasonalMessages']:
        ask(r['Title']), ask(r['Body'])
    for r in g.tables['Weather.Weather']:
        if r['HudAlert']:
            ask(r['HudAlert'])
    for r in g.tables['IAP.Products']:
        ask(r['ID']), ask(r['ID'] + '_Desc')
        if r['BadgePhrase']:
            ask(r['BadgePhrase'])
    for r in g.tables['IAP.CoinPacks']:
        if r['BonusTag']:
            ask(r['BonusTag'], ['{0}'])
    for tag, holes in need.items():
        if tag not in text:
            bad('phrase %s is missing' % tag)
        elif not set(re.findall(r'\{\d\}', text[tag])) <= holes:
            bad('phrase %s has a place holder that nobody fills' % tag)
    for tag, line in text.items():
        if (
            '.' in tag
            or not line
            or not (line.isascii() or tag.startswith('LanguageName_'))
            or re.search(r'[{}]', re.sub(r'\{\d\}', '', line))
        ):
            bad('phrase %s: tag or text' % tag)
        if len(line) > (18 if tag in BUTTONS else 125):
            bad('phrase %s is too long (%d)' % (tag, len(line)))
    if text['UpgradeCompleteContextLabel'] in BUTTONS:
        bad('UpgradeCompleteContextLabel reads like a button id')
    return '%d phrases, %d asked for' % (len(text), len(need))


def main():
    game = Game()
    for check in (
        check_production,
        check_levels,
        check_wishes,
        check_lessons,
        check_money,
        check_settings,
        check_world,
        check_phrases,
    ):
        before = len(problems)
        told = check(game)
        print('%-6s %s (%s)' % ('ok' if len(problems) == before else 'FAILED', check.__doc__.strip(), told))
    print('\n'.join(problems))
    return 1 if problems else 0


if __name__ == '__main__':
    sys.exit(main())
