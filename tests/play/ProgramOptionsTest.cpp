/*
 * Runs the executable with unusable options and expects a distinct exit status for each kind of
 * mistake.
 */
#include <gtest/gtest.h>

#include "play/Program.h"

namespace {

TEST(Program, SaysWhatIsWrongWithItsOptions) {
  Program program;
  EXPECT_EQ(program.Run({"--frames", "many"}), 2);
  EXPECT_EQ(program.GetErrors(), "tavrin: --frames needs N, not \"many\"\n");
  EXPECT_EQ(program.Run({"--scene", "Nowhere"}), 1);
}

}  // namespace
