#pragma once
#include <cstdint>

// Chance and noise for the content compiler: the same on every machine and for ever, so that the same source always
// gives the same island and the same crooked roofs. The game's own chance is in Random.h.

// Stirs the bits of a number until no pattern of its neighbours is left.
uint32_t scatterBits(uint32_t bits);
// A number from 0 to 1 that belongs to a place; places a sixty-fourth of a unit apart differ.
float chanceAt(float x, float z);

// A row of numbers that depends on nothing but its seed.
class Dice {
 public:
  explicit Dice(uint32_t seed = 1) : m_state(scatterBits(seed * 2654435761u + 12345u) | 1u) {}

  float Share();  // 0 up to 1
  float Between(float from, float to);
  float Either() { return Between(-1, 1); }
  int Below(int count);  // 0 for a count below 2

 private:
  uint32_t m_state;
};

// Soft noise from 0 to 1 with one bump a unit, and the same with finer bumps on top.
float softNoise(float x, float y, uint32_t seed = 0);
float roughNoise(float x, float y, uint32_t seed, int layers = 4);
