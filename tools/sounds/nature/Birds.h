#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// One note of a bird's song: the pause before it, its length, and its pitch in hertz at the start, in the middle and at
// the end.
struct SongNote {
  double pause, seconds, from, over, to;
};

inline const std::vector<SongNote> kWarbler{{0, .09, 2500, 3100, 2700},   {.05, .07, 3300, 2900, 2500},
                                            {.05, .07, 3350, 2900, 2450}, {.05, .07, 3300, 2850, 2450},
                                            {.06, .12, 2300, 2900, 3500}, {.04, .05, 3700, 3300, 2900},
                                            {.04, .05, 3700, 3300, 2900}, {.05, .20, 2500, 2300, 2050}};
inline const std::vector<SongNote> kFeeOo{
    {0, .24, 1900, 2450, 2300}, {.07, .07, 2500, 2700, 2600}, {.05, .38, 2350, 2200, 1700}};
inline const std::vector<SongNote> kWren{{0, .05, 3000, 3600, 3200},
                                         {.03, .05, 3500, 3900, 3300},
                                         {.03, .05, 3000, 3600, 3200},
                                         {.03, .05, 3500, 3900, 3300},
                                         {.05, .16, 2700, 3200, 2500}};
inline const std::vector<SongNote> kTit{
    {0, .08, 3900, 4050, 3900}, {.06, .08, 3900, 4050, 3900}, {.07, .17, 2950, 3050, 2900}};
inline const std::vector<SongNote> kRobin{{0, .14, 3300, 3700, 3500},   {.05, .18, 2700, 2500, 2900},
                                          {.06, .05, 3900, 3500, 3100}, {.03, .05, 3900, 3500, 3100},
                                          {.03, .05, 3850, 3450, 3050}, {.09, .26, 2600, 2350, 2200}};

// Adds a long call of a gull, followed by shorter ones.
void addGull(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random);

// Adds one song with small random variations.
void addSong(StereoBuffer& buffer, double at, const std::vector<SongNote>& song, double gain, double side,
             SoundRandom& random);

// Adds a quick random sequence of notes, like small birds in a bush.
void addChatter(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random);

// Adds the call of a dove.
void addDove(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random);

// Adds wild geese that fly past from left to right.
void addGeese(StereoBuffer& buffer, double at, double seconds, SoundRandom& random);

// Adds a cricket, which chirps for the whole length.
void addCricket(StereoBuffer& buffer, double hz, double gain, double side, SoundRandom& random);
