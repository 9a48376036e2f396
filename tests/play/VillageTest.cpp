#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "play/Program.h"

// This budget keeps the frame rate acceptable on phones and with software rendering.
TEST(Village, StaysWithinTheTriangleAndDrawCallBudget) {
  Program program;
  ASSERT_EQ(program.Run({"--scene", "Village", "--size", "320x180", "--frames", "300", "--stats",
                         program.GetPath("stats.json")}),
            0);
  EXPECT_EQ(program.GetErrors(), "");
  const Json stats = Json::Parse(files::read(program.GetPath("stats.json")).value_or(""));
  EXPECT_LE(stats["triangles"]["median"].AsInt(), 60000);
  EXPECT_LE(stats["draws"]["median"].AsInt(), 200);
  EXPECT_GT(stats["triangles"]["median"].AsInt(), 30000);  // the village was really drawn
}
