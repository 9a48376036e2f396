/*
 * Checks two containers that remember the order in which keys were added. Both are read back
 * through one text helper, so a wrong position shows up as well as a wrong value. They differ in
 * how they refuse an operation: OrderedMap returns false, whereas OrderedDictionary throws for
 * duplicate keys and bad positions.
 */
#include <gtest/gtest.h>

#include "core/framework/OrderedDictionary.h"

namespace {

template <class Map>
std::string order(const Map& map) {
  std::string text;
  for (const auto& [id, value] : map) text += id + std::to_string(value);
  return text;
}

TEST(OrderedMap, KeepsInsertionOrder) {
  OrderedMap<int> map;
  map["b"] = 1, map["a"] = 2, map["c"] = 3;
  // Changing an existing key keeps its place, so b stays in front with 1 + 4 = 5.
  map["b"] += 4;
  EXPECT_EQ(order(map), "b5a2c3");
  EXPECT_FALSE(map.Add("a", 9));
  EXPECT_TRUE(map.Insert(1, "d", 7));
  EXPECT_FALSE(map.Insert(9, "e", 7));
  EXPECT_EQ(order(map), "b5d7a2c3");
  EXPECT_EQ(map.IndexOf("c"), 3);

  const int* kept = map.Find("c");
  OrderedMap<int> copy = map;
  EXPECT_TRUE(map.Remove("b"));
  EXPECT_FALSE(map.Remove("b"));
  // Removing another entry must not move this one in memory, although its position drops from 3 to
  // 2.
  EXPECT_EQ(map.Find("c"), kept);
  EXPECT_EQ(map.IndexOf("c"), 2);
  EXPECT_EQ(map.RemoveIf([](auto& entry) { return entry.second > 5; }), 1u);
  EXPECT_EQ(order(map), "a2c3");
  EXPECT_EQ(map.IndexOf("c"), 1);
  map["b"] = 1;
  EXPECT_EQ(order(map), "a2c3b1");

  EXPECT_EQ(order(copy), "b5d7a2c3");  // a copy is independent
  map = std::move(copy);
  EXPECT_EQ(map.Get("d", 0), 7);
  EXPECT_EQ(map.Get("x", -1), -1);
  EXPECT_EQ(map, (OrderedMap<int>{{"b", 5}, {"d", 7}, {"a", 2}, {"c", 3}}));
}

TEST(OrderedDictionary, ChangesNothingWhenAnOperationFails) {
  using Map = Kiv::OrderedDictionary<std::string, int>;
  Map map;
  map.Add("b", 1);
  map.Add("a", 2);
  map.Insert(0, "c", 3);
  map.Set("b", 4);
  EXPECT_THROW(map.Add("a", 5), std::invalid_argument);
  EXPECT_THROW(map.Insert(0, "a", 5), std::invalid_argument);
  EXPECT_THROW(map.Insert(4, "d", 5), std::out_of_range);
  EXPECT_THROW(map.RemoveAt(3), std::out_of_range);
  EXPECT_THROW(map.Get("d"), std::out_of_range);
  // Removing a pair needs both key and value to match; a holds 2 here, so it stays.
  EXPECT_FALSE(map.Remove(Map::Pair("a", 9)));
  EXPECT_EQ(order(map), "c3b4a2");
  EXPECT_TRUE(map.Remove(Map::Pair("b", 4)));
  EXPECT_EQ(map.IndexOf("a"), 1);
  EXPECT_EQ(map.Values(), (std::vector{3, 2}));
}

}  // namespace
