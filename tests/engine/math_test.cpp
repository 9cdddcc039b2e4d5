/*
 * Checks that Round takes exact halves to the even neighbour: 1.5 and 2.5 both give 2.
 */
#include "engine/data/math.h"

using namespace engine;

TEST(Math, RoundsHalvesToTheEvenNumber) {
  const std::pair<double, int64_t> cases[] = {{0.5, 0},  {1.5, 2},   {2.5, 2},
                                              {-0.5, 0}, {-1.5, -2}, {2.4999, 2}};
  for (auto [value, rounded] : cases) EXPECT_EQ(Round(value), rounded) << value;
}
