#pragma once

class EconomyLevelData;

// The coins that the player gets for selling a building of this level: a part of its price, and none for what costs
// only pearls.
int getSaleRefund(const EconomyLevelData* level);
