"""The game's tables as the game itself reads them: buildings, work, recipes, levels and wishes."""
import collections, json, math, os, struct

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', '..', 'content')
SEASONS = ('Spring', 'Summer', 'Autumn', 'Winter')
MOST_PEOPLE = 35
problems = []


def bad(text):
    problems.append(text)


class Row(dict):
    def number(self, key, default=0.0):
        try:
            return float(self.get(key, ''))
        except ValueError:
            return default

    def whole(self, key, default=0):
        return int(self.number(key, default))

    def yes(self, key):
        return self.get(key, '')[:1].lower() in ('t', 'y', '1') and self.get(key, '') != ''


def table(name):
    """Reads a table as the game does: every comma separates cells, there are no quotes, and '//' starts a comment."""
    path = os.path.join(CONTENT, 'Database', name + '.csv')
    text = open(path, encoding='utf-8', newline='').read()
    if not text.endswith('\n'):
        bad(name + ': no line feed at the end')
    if '"' in text or '\r' in text or '\t' in text:
        bad(name + ': quotes, carriage returns and tabs are not understood')
    lines = text.split('\n')
    head = lines[0].split(',')
    if len(set(head)) != len(head):
        bad(name + ': a column stands twice')
    rows = []
    for number, line in enumerate(lines[1:-1], 2):
        cells = line.split(',')
        if len(cells) != len(head):
            bad('%s line %d: %d cells under %d columns' % (name, number, len(cells), len(head)))
        if any(c != c.strip() for c in cells):
            bad('%s line %d: a space at the edge of a cell' % (name, number))
        if not line.startswith('//'):
            rows.append(Row(zip(head, cells)))
    if not rows:
        bad(name + ': empty')
    return rows


def document(*path):
    return json.load(open(os.path.join(CONTENT, *path), encoding='utf-8'))


def f32(x):
    return struct.unpack('f', struct.pack('f', x))[0]


TABLES = '''
Economy.Crafting Economy.DailyRewards Economy.Economy Economy.HarvestActions Economy.ResourceIcons Economy.ResourceXP
Economy.Scavengables IAP.CoinPacks IAP.Offers IAP.Products Quests.Achievements Quests.Campfire
Quests.CharacterMessages Quests.QuestTextGroups Quests.Story Quests.Tutorial Settings.BoatHouse Settings.CampFire
Settings.CropAssets Settings.Decals Settings.GameplaySettings Settings.PeopleCosts Settings.SeasonalMessages
Settings.StartingItems Settings.StoreTools Settings.WellBeing Settings.XPTable Weather.Weather
'''.split()


class Land:
    """The building grounds and the areas under fog of war, read from the source of the island."""

    CAMP = (14.5, 4.5)  # where the camp fire belongs

    def __init__(self):
        self.grounds, self.closed = [], []
        level = 1
        for words in map(str.split, open(os.path.join(CONTENT, 'land', 'Island.land'), encoding='utf-8')):
            if words[:1] == ['ground']:
                x0, x1, z0, z1, height = map(float, words[2:7])
                self.grounds.append(dict(name=words[1], x0=x0, x1=x1, z0=z0, z1=z1, height=height))
            elif words[:1] == ['closed']:
                level = int(words[2].removeprefix('level='))
            elif words[:1] == ['outline']:
                numbers = list(map(float, words[1:]))
                self.closed.append((level, list(zip(numbers[::2], numbers[1::2]))))

    def ground(self, x, z, width, depth):
        """The building ground that contains a whole footprint, or None."""
        for g in self.grounds:
            if (
                g['x0'] <= x - width / 2
                and x + width / 2 <= g['x1']
                and g['z0'] <= z - depth / 2
                and z + depth / 2 <= g['z1']
            ):
                return g

    def opens(self, x, z):
        """The player's level at which the fog over a point disappears."""
        return max((level for level, outline in self.closed if inside(outline, x, z)), default=1)


def inside(outline, x, z):
    odd = False
    for (ax, az), (bx, bz) in zip(outline, outline[1:] + outline[:1]):
        if (az > z) != (bz > z) and x < ax + (z - az) * (bx - ax) / (bz - az):
            odd = not odd
    return odd


class Build:
    """A level of a building."""

    def __init__(self, r):
        self.id, self.level, self.row = r['ID'], r.whole('Level'), r
        self.opens = r.whole('UnlocksAtXPLevel')
        self.coins = r.whole('BuildCostCoins')
        self.crew = r.whole('BuildCostPeople')
        self.secs = r.number('BuildTimeMins') * 60
        self.xp = r.number('XP')
        self.people = r.whole('PopCap')
        self.slots = r.whole('CraftingSlots')
        self.space = r.whole('StorageSpace')
        self.cost = {r['BuildResource' + c]: r.whole('Qty' + c) for c in 'ABCD' if r['BuildResource' + c]}
        self.actions = [r['HarvestAction%d' % n] for n in (1, 2, 3, 4) if r['HarvestAction%d' % n]]
        self.placeable = r.yes('CanBePlacedByPlayer')
        self.needs = (r['PreReqBuilding'], r.whole('PreReqBuildingLevel', 1)) if r['PreReqBuilding'] else None
        self.single = r.whole('BuildCapHard', -1) == 1


class Action:
    """A harvest action."""

    def __init__(self, r):
        self.id, self.row, self.opens = r['Action'], r, r.whole('UnlocksAtXPLevel')
        self.gives = [r[s + 'Resource'] for s in SEASONS]
        self.tool = [r[s + 'Tool'] for s in SEASONS]
        self.bonus = [r.number(s + 'TimeBonusPercent') for s in SEASONS]
        self.amount = [0] + [r.whole('Q%d' % n) for n in range(1, 6)]
        self.secs = [0] + [r.number('Mins%d' % n) * 60 for n in range(1, 6)]
        self.water = [0] + [r.whole('WaterQ%d' % n) for n in range(1, 6)]
        self.feed = (r['Consumable'], r.whole('ConsumableAmount')) if r['Consumable'] else None


class Recipe:
    def __init__(self, r):
        self.id = r['ID']
        self.row = r
        self.makes = r['ProductID']
        self.amount = r.whole('Amount')
        self.secs = r.number('TimeInMins') * 60
        self.cost = {r['Resource' + c]: r.whole('Qty' + c) for c in 'ABCD' if r['Resource' + c]}
        self.at = r['ReqBuilding']
        self.atlevel = r.whole('ReqBuildingLevel')
        self.tool = r['Tool']
        self.opens = r.whole('UnlocksAtXPLevel')
        self.needs = (r['PreReqBuilding'], r.whole('PreReqBuildingLevel', 1)) if r['PreReqBuilding'] else None


class Game:
    def __init__(self):
        self.tables = {name: table(name) for name in TABLES}
        self.objects = document('Database', 'ObjectDatabase.json')
        self.people = document('Database', 'CharacterDatabase.json')
        self.finds = document('Database', 'ScavengeLayout.json')
        self.worlds = {f[:-5]: document('Levels', f) for f in sorted(os.listdir(os.path.join(CONTENT, 'Levels')))}
        self.land = Land()
        self.build = collections.defaultdict(dict)
        for r in self.tables['Economy.Economy']:
            if r.whole('Level') in self.build[r['ID']]:
                bad('%s level %d stands twice' % (r['ID'], r.whole('Level')))
            self.build[r['ID']][r.whole('Level')] = Build(r)
        self.actions = {r['Action']: Action(r) for r in self.tables['Economy.HarvestActions']}
        self.recipes = [Recipe(r) for r in self.tables['Economy.Crafting']]
        self.levels = self.tables['Settings.XPTable']
        self.threshold = [0] + [r.whole('Threshold') for r in self.levels]
        self.top = len(self.levels)
        self.tools = [r['ResourceID'] for r in self.tables['Settings.StoreTools']]
        self.start = {r['ResourceID']: r.whole('Qty') for r in self.tables['Settings.StartingItems']}
        self.price = {r.whole('ExistingPeople'): r.whole('CostCoins') for r in self.tables['Settings.PeopleCosts']}
        self.set = {}
        for name in ('Settings.GameplaySettings', 'Settings.WellBeing'):
            for r in self.tables[name]:
                self.set[r['Key']] = r['Value']
        self.itemxp = {r['ResourceID']: r.number('XPPercent') for r in self.tables['Economy.ResourceXP']}
        self.quests = self.tables['Quests.Campfire']
        self.items = (
            set(self.tools)
            | set(self.start)
            | {r.makes for r in self.recipes}
            | {x for a in self.actions.values() for x in a.gives if x}
            | {r['Resource'] for r in self.tables['Economy.Scavengables']}
        )
        self.shown = self.first_shown()

    def setting(self, key):
        return float(self.set.get(key) or 0)

    def width(self, level):
        return self.threshold[min(level + 1, self.top)] - self.threshold[min(level, self.top)]

    def first_shown(self):
        """The level at which the game introduces an item. Experience and wishes depend on it."""
        out = {}
        for a in self.actions.values():
            for x in a.gives:
                if x:
                    out.setdefault(x, a.opens)
        for r in self.tables['Economy.Scavengables']:
            out.setdefault(r['Resource'], r.whole('XPLevelMin'))
        for item in {r.makes for r in self.recipes} | set(self.start):
            if item in out:
                continue
            if item in self.start:
                out[item] = 1
                continue
            best = min(min(r.opens, r.needs[1]) if r.needs else r.opens for r in self.recipes if r.makes == item)
            for n, level in enumerate(self.levels, 1):
                if n < best and item in (level['Reward1'], level['Reward2'], level['Reward3']):
                    best = n
            out[item] = best
        return out

    def xp_of(self, item, n):
        share = self.itemxp.get(item, self.itemxp.get('Default', 0))
        return (
            int(math.ceil(f32(self.width(max(1, self.shown.get(item, 1))) * f32(f32(f32(share) * n) / 100))))
            if n > 0
            else 0
        )

    def earliest(self):
        """For each season, the lowest level at which each item is available, including everything needed to make it."""
        out = []
        for s in range(4):
            at = {i: 1 for i in self.start}
            for r in self.tables['Economy.Scavengables']:
                at[r['Resource']] = min(at.get(r['Resource'], 999), r.whole('XPLevelMin'))
            changed = True
            while changed:
                changed = False

                def put(item, level):
                    nonlocal changed
                    if item and level < at.get(item, 999):
                        at[item] = level
                        changed = True

                for levels in self.build.values():
                    for b in levels.values():
                        for a in b.actions:
                            a = self.actions.get(a)
                            if a:
                                needs = [a.opens, b.opens if b.placeable else 1]
                                needs += [
                                    at.get(x, 999)
                                    for x in (a.tool[s], a.feed and a.feed[0], a.water[1] and 'Water')
                                    if x
                                ]
                                needs += [at.get(x, 999) for x in b.cost]
                                put(a.gives[s], max(needs))
                for r in self.recipes:
                    where = self.build[r.at].get(r.atlevel)
                    if where:
                        put(
                            r.makes,
                            max(
                                [r.opens, where.opens]
                                + [at.get(x, 999) for x in list(r.cost) + ([r.tool] if r.tool else [])]
                            ),
                        )
            out.append(at)
        return out
