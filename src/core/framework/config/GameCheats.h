#pragma once

// Cheats for developers. The developer menu switches them; they are not saved.
struct GameCheats {
  static inline bool BYPASS_BUILD_TIMES = false;   // construction and upgrades take no time
  static inline bool BUILD_MENU_IS_FREE = false;   // placing and upgrading costs nothing
  static inline bool SKIP_HARVEST_TIME = false;    // harvests and scavenging end at once
  static inline bool SKIP_CRAFTING_TIME = false;   // crafting ends at once
  static inline bool CRAFTING_IS_FREE = false;     // recipes cost nothing and need no tool
  static inline bool IGNORE_STORE_LIMIT = false;   // the store holds 2147483647 units; add to that in 64 bits
  static inline bool CAN_MOVE_ANYTHING = false;    // every building may be moved
  static inline bool CAN_SELECT_ANYTHING = false;  // every building and fishing spot may be selected
  static inline bool CAN_REMOVE_ANYTHING = false;  // every building may be removed, at once and without a reward
  static inline bool CAN_BUILD_ANYTHING = false;   // no caps, no prerequisites, the whole build menu
  static inline bool CAN_BUILD_ANYWHERE = false;   // buildings may overlap
  static inline bool LAYOUT_SCAVEGABLES = false;   // scavenging spots are laid out by hand
  static inline bool SOAK_TEST = false;     // the game selects random buildings while the developer menu is closed
  static inline bool OBEY_SOFT_CAP = true;  // hides whatever unlocks above level 100
  static inline bool SHOW_ALL_QUESTS_AT_BOARD = false;
};
