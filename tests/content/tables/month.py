#!/usr/bin/env python3
"""Plays a month with the game's tables, once as a casual and once as a keen player.

Ends with 1 when a player gets stuck, waits too long for something new or rushes through the game.
"""
import collections, math, random, sys

from game import MOST_PEOPLE, Game, bad, f32, problems


class Player:
    """Simulates a village, without damage, adverts, the prize wheel and anything that costs pearls."""

    def __init__(self, g, tap, seed=1):
        self.game, self.tap, self.rng, self.now = g, tap, random.Random(seed), 0.0
        self.coins, self.pearls, self.xp, self.level = (
            int(g.setting('STARTING_COINS')),
            int(g.setting('STARTING_PREMIUM')),
            0,
            1,
        )
        self.stock = collections.Counter(g.start)
        self.idle = self.people = 5
        self.jobs, self.loads, self.busy = (
            [],
            [],
            set(),
        )  # (end, kind, data); (arrival, item, amount); working buildings
        self.own = {
            b['DatabaseID']: 1
            for b in g.worlds['defaultWorld']['Buildings']
            if not g.build[b['DatabaseID']][1].row['RemovalTimeMins']
        }
        self.done, self.board, self.reached, self.log = set(), [], {1: 0.0}, collections.Counter()
        self.spots, self.next_spot, self.trips = int(g.setting('SCAVENGABLES_MIN_COUNT_EARLY_GAME')), 0.0, 0
        self.refill()

    @property
    def season(self):
        return (1 + int(self.now // 86400) // 3) % 4

    def space(self):
        return self.game.build['Store'][self.own['Store']].space + int(self.game.setting('STORAGE_BASE_AMOUNT'))

    def used(self):
        return sum(n for i, n in self.stock.items() if i not in self.game.tools)

    def give(self, item, n):
        if item == 'coins':
            self.coins += n
        elif item == 'premium':
            self.pearls += n
        elif item == 'people':
            n = min(n, MOST_PEOPLE - self.people)
            self.people += n
            self.idle += n
        elif item:
            self.stock[item] += n

    def learn(self, xp):
        self.xp += xp
        while self.level < self.game.top and self.xp >= self.game.threshold[self.level + 1]:
            self.level += 1
            self.reached[self.level] = self.now
            r = self.game.levels[self.level - 1]
            for n in (1, 2, 3):
                self.give(r['Reward%d' % n], r.whole('Qty%d' % n))
            self.refill()

    # -- wishes, chosen as the board does it
    def refill(self):
        for r in self.pick(self.game.levels[self.level - 1].whole('MaxQuests') - len(self.board)):
            self.board.append([r, self.level, self.now])

    def pick(self, n):
        rows = {q['QUEST_ID']: q for q in self.game.quests}
        live = [q for q in self.board if q[0]]
        active, taken = {q[0]['QUEST_ID'] for q in live}, {q[0]['ITEM_NEEDED'] for q in live}
        able = []
        for r in self.game.quests:
            if (
                not r.whole('XP_LEVEL_MIN') <= self.level <= r.whole('XP_LEVEL_MAX')
                or r['QUEST_ID'] in active
                or r.yes('SINGLE_USE')
                and r['QUEST_ID'] in self.done
            ):
                continue
            before = r['PRE_REQUISITE']
            if before and before not in self.done:
                if rows[before].whole('XP_LEVEL_MAX') >= self.level:
                    continue
                self.done.add(before)
            if r['QUEST_TYPE'] == 'Gather' and self.level < self.game.shown.get(r['ITEM_NEEDED'], 1):
                continue
            able.append(r)
        first = [r for r in able if r.yes('PRIORITY')]
        pool = first if first and sum(q[0].yes('PRIORITY') for q in live) <= 2 else able
        out = []
        while pool and len(out) < n:
            r = pool.pop(self.rng.randrange(len(pool)))
            if r['ITEM_NEEDED'] not in taken:
                out.append(r)
                taken.add(r['ITEM_NEEDED'])
        return out

    def fulfilled(self, r):
        kind, need = r['QUEST_TYPE'], r['ITEM_NEEDED']
        if kind == 'Gather':
            return self.stock[need] >= r.whole('QTY_NEEDED')
        if kind == 'Population':
            return self.people >= r.whole('QTY_NEEDED')
        b, _, n = need.partition(';')
        return self.own.get(b, 0) >= int(n or 1)

    # -- time
    def settle(self):
        keep = []
        for end, kind, d in self.jobs:
            if end > self.now or kind in ('build', 'craft', 'home'):
                keep.append((end, kind, d))
            elif kind == 'gather':
                self.busy.discard(d['at'])
                each = max(1, d['n'] // d['crew'])
                for k in range(d['crew']):
                    n = min(d['n'], each) if k < d['crew'] - 1 else d['n']
                    d['n'] -= n
                    if n:
                        self.loads.append((end + 15, d['item'], n))
                    else:
                        self.idle += 1
            elif kind == 'find':
                self.loads.append((end + 15, d['item'], 1))
            elif kind == 'shed':
                self.own['ToolShed'] = 2
        self.jobs = keep
        while self.next_spot <= self.now:
            self.spots = min(
                self.spots + 1,
                int(
                    self.game.setting(
                        'SCAVENGABLES_MIN_COUNT_LATE_GAME' if self.level >= 6 else 'SCAVENGABLES_MIN_COUNT_EARLY_GAME'
                    )
                ),
            )
            self.next_spot += self.game.setting('SCAVENGABLES_RESPAWN_TIME_SEC')
        for q in self.board:
            if not q[0] and q[2] <= self.now:
                new = self.pick(1)
                q[:] = [new[0], self.level, self.now] if new else [None, 0, self.now + 300]

    # -- plans
    def plans(self):
        """The buildings that could be built next, useful ones first, then by price."""
        out, full = [], self.used() > 0.8 * self.space()
        for b, levels in self.game.build.items():
            r = levels.get(self.own.get(b, 0) + 1)
            if (
                r is None
                or not r.placeable
                or r.opens > self.level
                or b in self.busy
                or r.row['PurchaseDateRestrictionStart']
                or r.row.whole('BuildCostPremium')
                or r.needs
                and self.own.get(r.needs[0], 0) < r.needs[1]
            ):
                continue
            out.append(((not (full and b == 'Store'), not r.single, r.coins + 8 * r.opens, b), r))
        return [r for _, r in sorted(out, key=lambda x: x[0])]

    def recipe(self, item, miss, ready=False):
        best = None
        for r in self.game.recipes:
            if (
                r.makes != item
                or r.opens > self.level
                or self.own.get(r.at, 0) < r.atlevel
                or r.tool
                and not self.stock[r.tool]
                or r.needs
                and self.own.get(r.needs[0], 0) < r.needs[1]
            ):
                continue
            if ready and any(self.stock[i] < n for i, n in r.cost.items()):
                continue
            if (
                best is None
                or r.amount <= miss * 1.3
                and r.amount > best.amount
                or best.amount > miss * 1.3
                and r.amount < best.amount
            ):
                best = r
        return best

    def missing(self):
        """The raw materials that are missing for the open wishes, the next buildings and the tools."""
        todo = collections.Counter()
        for r, _, _ in self.board:
            if r and r['QUEST_TYPE'] == 'Gather' and not self.fulfilled(r):
                todo[r['ITEM_NEEDED']] += r.whole('QTY_NEEDED')
        for r in self.plans()[:3]:
            todo.update(r.cost)
        for tool in self.game.tools:
            if not self.stock[tool]:
                todo[tool] = 1
        have, out = collections.Counter(self.stock), collections.Counter()
        have.update(self.coming())
        for _ in range(5):
            below = collections.Counter()
            for i, n in todo.items():
                short, have[i] = n - have[i], max(0, have[i] - n)
                if short > 0:
                    out[i] += short
                    r = self.recipe(i, short)
                    if r:
                        for j, k in r.cost.items():
                            below[j] += k * math.ceil(short / r.amount)
                    for a in self.game.actions.values():
                        if a.feed and a.gives[self.season] == i and a.opens <= self.level:
                            below[a.feed[0]] += a.feed[1]
                            break
            todo = below
        return out

    def coming(self):
        out = collections.Counter()
        for _, i, n in self.loads:
            out[i] += n
        for _, kind, d in self.jobs:
            if kind in ('gather', 'craft'):
                out[d['item']] += d['n']
        return out

    def discard(self):
        keep = collections.Counter()
        for r in self.plans()[:2]:
            keep.update(r.cost)
        for r, _, _ in self.board:
            if r and r['QUEST_TYPE'] == 'Gather':
                keep[r['ITEM_NEEDED']] += r.whole('QTY_NEEDED')
        i = max((k for k in self.stock if k not in self.game.tools), key=lambda k: self.stock[k] - keep[k])
        self.stock[i] -= max(1, self.stock[i] // 4)
        self.log['thrown away'] += 1

    # -- one tap; False when there is nothing to do
    def step(self, leaving):
        return (
            self.collect()
            or self.claim()
            or self.start_building()
            or self.invite()
            or self.idle > 0
            and self.work(leaving)
        )

    def collect(self):
        g = self.game
        ready = next((x for x in self.loads if x[0] <= self.now), None)
        if ready:
            room = self.space() - self.used()
            if room <= 0:
                self.discard()
                return True
            for load in [x for x in self.loads if x[0] <= self.now and x[1] == ready[1]]:
                n = min(room, load[2])
                if n <= 0:
                    break
                self.loads.remove(load)
                self.stock[load[1]] += n
                room -= n
                self.learn(g.xp_of(load[1], n))
                if n < load[2]:
                    self.loads.append((load[0], load[1], load[2] - n))
                else:
                    self.idle += 1
            return True
        for job in self.jobs:
            end, kind, d = job
            if end > self.now:
                continue
            if kind == 'build':
                b = d['row']
                self.jobs.remove(job)
                self.busy.discard(b.id)
                self.idle += b.crew
                self.own[b.id] = b.level if b.single else 0
                self.learn(int(math.ceil(f32(b.xp / 100 * g.width(max(1, b.opens))))))
                self.log['built'] += 1
            elif kind == 'craft':
                n = d['n'] if d['item'] in g.tools else min(d['n'], self.space() - self.used())
                if n <= 0:
                    self.discard()
                    return True
                d['n'] -= n
                self.stock[d['item']] += n
                if not d['n']:
                    self.jobs.remove(job)
                    self.idle += 1
                self.learn(g.xp_of(d['item'], n))
            elif kind == 'home':
                self.jobs.remove(job)
                self.busy.discard('BoatHouse')
                self.idle += d['crew']
                for n in range(1, 4):
                    self.give(d['trip']['Product%d' % n], d['trip'].whole('ProdQty%d' % n))
                self.log['trips'] += 1
            else:
                continue
            return True
        return False

    def claim(self):
        keep = next((b.cost for b in self.plans() if b.single and b.coins <= self.coins), {}) if self.level > 2 else {}
        for q in self.board:
            r, level, _ = q
            if (
                not r
                or not self.fulfilled(r)
                or r['QUEST_TYPE'] == 'Gather'
                and r['ITEM_NEEDED'] in keep
                and self.stock[r['ITEM_NEEDED']] - r.whole('QTY_NEEDED') < keep[r['ITEM_NEEDED']]
            ):
                continue
            if r['QUEST_TYPE'] == 'Gather':
                self.stock[r['ITEM_NEEDED']] -= r.whole('QTY_NEEDED')
            pay = {
                k: r.whole(k + '_REWARD') or int(math.ceil(level * r.number(k + '_REWARD_PER_LEVEL')))
                for k in ('XP', 'COIN', 'PREMIUM')
            }
            self.coins += pay['COIN']
            self.pearls += pay['PREMIUM']
            self.done.add(r['QUEST_ID'])
            self.log['wishes'] += 1
            q[:] = [None, 0, self.now + self.game.setting('QUEST_COOLDOWN_TIME_SEC')]
            self.learn(pay['XP'])
            return True
        return False

    def start_building(self):
        for r in self.plans()[:8]:
            if self.coins < r.coins or self.idle < r.crew or any(self.stock[i] < n for i, n in r.cost.items()):
                continue
            if not r.single and (self.log['deco ' + r.id] >= 2 or self.coins < 3 * r.coins):
                continue
            self.coins -= r.coins
            for i, n in r.cost.items():
                self.stock[i] -= n
            self.idle -= r.crew
            if r.single:
                self.busy.add(r.id)
            else:
                self.log['deco ' + r.id] += 1
            self.jobs.append((self.now + r.secs + (8 if r.crew else 0), 'build', dict(row=r)))
            return True
        return False

    def invite(self):
        room = sum(self.game.build[b][n].people for b, n in self.own.items() if n)
        price = self.game.price.get(self.people, 10**9)
        if self.people >= min(MOST_PEOPLE, room) or self.coins < price * 1.2:
            return False
        self.coins -= price
        self.people += 1
        self.idle += 1
        return True

    def work(self, leaving):
        g, short = self.game, self.missing()
        running = collections.Counter(d['at'] for _, kind, d in self.jobs if kind == 'craft')
        for item, miss in short.most_common():
            r = self.recipe(item, miss, True)
            if r and r.at not in self.busy and running[r.at] < g.build[r.at][self.own[r.at]].slots:
                for i, n in r.cost.items():
                    self.stock[i] -= n
                self.idle -= 1
                self.jobs.append((self.now + r.secs + 8, 'craft', dict(at=r.at, item=item, n=r.amount)))
                return True
        coming = self.coming()
        room = self.space() - self.used() - sum(n for i, n in coming.items() if i not in g.tools)
        season, best = self.season, None
        fishing = any(b.startswith('FishingSpot') for b in self.busy)
        for b, level in self.own.items():
            if not level or b in self.busy or fishing and b.startswith('FishingSpot'):
                continue
            choice = {}
            for name in g.build[b][level].actions:
                a = g.actions[name]
                item, other = a.gives[season], choice.get(a.gives[season])
                if a.opens > self.level or a.tool[season] and not self.stock[a.tool[season]]:
                    continue
                if other is None or (a.amount[5] > other.amount[5]) == (leaving or a.secs[5] <= 1500):
                    choice[item] = a
            for item, a in choice.items():
                crew = min(5, self.idle, max(1, math.ceil(short.get(item, 0) / a.amount[1])) if not leaving else 5)
                while crew and a.water[crew] > self.stock['Water']:
                    crew -= 1
                if not crew or a.feed and self.stock[a.feed[0]] < a.feed[1]:
                    continue
                secs, miss = a.secs[crew] * (1 - a.bonus[season] / 100), short.get(item, 0)
                if not leaving and (miss <= 0 or secs > 1500 and self.idle < 8):
                    continue
                if miss <= 0 and (
                    self.stock[item] + coming[item] > 0.1 * self.space()
                    or room < max(0.15 * self.space(), a.amount[crew] / 2)
                ):
                    continue
                score = min(miss, a.amount[crew]) / max(1.0, miss) + 2 * min(1, miss) + (secs / 14400 if leaving else 0)
                if best is None or score > best[0]:
                    best = (score, b, a, crew, item, secs)
        if best:
            _, b, a, crew, item, secs = best
            self.stock['Water'] -= a.water[crew]
            if a.feed:
                self.stock[a.feed[0]] -= a.feed[1]
            self.idle -= crew
            self.busy.add(b)
            self.jobs.append((self.now + secs + 10, 'gather', dict(at=b, crew=crew, item=item, n=a.amount[crew])))
            return True
        crew = int(g.setting('COLONISER_PEOPLE_SLOT_0'))
        if leaving and self.own.get('BoatHouse', 1) >= 2 and 'BoatHouse' not in self.busy and self.idle >= crew:
            trip = g.tables['Settings.BoatHouse'][self.trips % len(g.tables['Settings.BoatHouse'])]
            cost = {trip['Resource%d' % n]: trip.whole('ResQty%d' % n) for n in (1, 2) if trip['Resource%d' % n]}
            if all(self.stock[i] >= n for i, n in cost.items()):
                for i, n in cost.items():
                    self.stock[i] -= n
                self.idle -= crew
                self.trips += 1
                self.busy.add('BoatHouse')
                self.jobs.append((self.now + g.setting('COlONISER_TIME_SLOT_0'), 'home', dict(crew=crew, trip=trip)))
                return True
        if self.spots and (self.idle > 2 or any(short.get(i) for i in ('Berries', 'Herbs', 'Shell'))):
            kind = self.rng.choice(sorted({r['BuildingID'] for r in g.tables['Economy.Scavengables']}))
            rows = [
                r
                for r in g.tables['Economy.Scavengables']
                if r['BuildingID'] == kind and r.whole('XPLevelMin') <= self.level <= r.whole('XPLevelMax')
            ]
            r = self.rng.choices(
                rows,
                [
                    r.number('NotOwnedBias')
                    if r.number('NotOwnedBias') and not self.stock[r['Resource']]
                    else r.number('Weighting')
                    for r in rows
                ],
            )[0]
            self.spots -= 1
            self.idle -= 1
            self.jobs.append((self.now + 72 + self.rng.choice([0, 15, 30]), 'find', dict(item=r['Resource'])))
            return True
        return False

    def play(self, start, secs):
        self.now = max(self.now, start)
        end = self.now + secs
        for q in self.board:  # a wish that hangs for a day is put away
            if q[0] and q[0]['QUEST_TYPE'] == 'Gather' and self.now - q[2] > 86400 and self.level > 2:
                q[:] = [None, 0, self.now + self.game.setting('QUEST_COOLDOWN_TIME_SEC')]
        while self.now < end:
            self.settle()
            if self.step(end - self.now < 45):
                self.now += self.tap
                self.log['taps'] += 1
            else:
                self.now += 5
        self.settle()

    def opening(self):
        """The first lessons: camp fire, water, the first wish, wood."""
        g = self.game
        self.jobs.append((g.build['ToolShed'][2].secs, 'shed', {}))
        self.now = 55.0
        self.own['CampFire'] = 1
        self.learn(int(math.ceil(g.build['CampFire'][1].xp / 100 * g.width(1))))
        for item, wait in (('Water', 37), ('Wood', 49)):
            self.now += wait
            for _ in range(5):
                self.stock[item] += 2
                self.learn(g.xp_of(item, 2))
            for q in self.board:
                if q[0] and q[0]['QUEST_ID'] == 'CampFire001':
                    self.claim()


def month(g, sessions, minutes, tap, seed=1, days=30):
    s, out = Player(g, tap, seed), []
    s.opening()
    gifts = [r for r in g.tables['Economy.DailyRewards'] if r['Type'] == 'day']
    crates = collections.Counter()
    given = 0
    for day in range(days):
        for k in range(sessions):
            s.play(day * 86400 + 54000.0 * k / (sessions - 1), minutes * 60 - (s.now if day == k == 0 else 0))
            if k == 0 and s.level >= g.setting('DAILY_REWARD_MIN_XP_LEVEL'):
                r = gifts[given % len(gifts)]
                more = min(
                    g.setting('DAILY_REWARD_MAX_MULTIPLIER'),
                    1 + given // len(gifts) * g.setting('DAILY_REWARD_MULTIPLIER_STEP'),
                )
                inside = [x for x in g.tables['Economy.DailyRewards'] if x['Type'] == r['Crate']]
                if inside:
                    r = inside[crates[r['Crate']] % len(inside)]
                    crates[r['Type']] += 1
                s.give('coins', int(r.whole('Coins') * more))
                s.give('premium', int(r.whole('Premium') * more))
                s.give(r['Item1'], r.whole('Item1Amount'))
                given += 1
        out.append(
            (day + 1, s.level, s.people, s.coins, s.pearls, s.used(), s.space(), s.log['wishes'], s.log['built'])
        )
    return s, out


PLAYERS = (('casual', 5, 5, 5.0), ('keen', 12, 10, 4.0))


def simulate(g):
    for name, sessions, minutes, tap in PLAYERS:
        s, days = month(g, sessions, minutes, tap)
        print(
            '\n%s player: %d sessions of %d minutes a day; level 2 after %d seconds'
            % (name, sessions, minutes, s.reached[2])
        )
        print(' day  level  villagers  coins  pearls  in store      wishes  built')
        for d, level, people, coins, pearls, used, space, wishes, built in days:
            if d <= 7 or d % 3 == 0:
                print(
                    ' %3d  %5d  %9d  %5d  %6d  %5d of %4d  %6d  %5d'
                    % (d, level, people, coins, pearls, used, space, wishes, built)
                )
        print(
            ' level reached on day: '
            + ', '.join('%d: %d' % (level, int(t // 86400) + 1) for level, t in sorted(s.reached.items()))
        )
        if s.reached[2] > 300 + 60 or days[-1][1] >= g.top:
            bad('%s player: pace' % name)
        if min(x[4] for x in days) < 0 or max(b[1] - a[1] for a, b in zip(days[2:], days[3:])) > 4:
            bad('%s player: jumps' % name)
        waits = sorted(t for _, t in s.reached.items())
        if max(b - a for a, b in zip(waits, waits[1:])) > 3 * 86400 or days[-1][0] * 86400 - waits[-1] > 3 * 86400:
            bad('%s player: more than three days without a new level' % name)


if __name__ == '__main__':
    simulate(Game())
    print('\n'.join(problems))
    sys.exit(1 if problems else 0)
