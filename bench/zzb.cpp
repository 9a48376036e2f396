#include <cstdio>

#include "Island.h"
#include "Kiv/Menus/MenuClasses.h"
static double T(clockid_t c) {
  timespec t;
  clock_gettime(c, &t);
  return t.tv_sec + t.tv_nsec / 1e9;
}
int main(int c, char**) {
  MenuClasses::s_UsePlainLayers = c > 1;
  const Island island;
  for (int i = 0; !Island::IsPlayable(); i++) {
    int s = Game::Instance()->GetState();
    double a = workTime(), t = T(CLOCK_THREAD_CPUTIME_ID), m = T(CLOCK_MONOTONIC);
    Island::Step();
    a = workTime() - a;
    t = T(CLOCK_THREAD_CPUTIME_ID) - t;
    if (a > .008) printf("F %d %d %.1f %.1f %f %f\n", i, s, a * 1e3, t * 1e3, m, T(CLOCK_MONOTONIC));
  }
}
