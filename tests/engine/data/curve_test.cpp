/*
 * Checks the values of curves and colour gradients at their keys, between them and outside them,
 * where the nearest key's value holds.
 */
#include "engine/data/curve.h"

using namespace engine;

TEST(Curve, RunsSmoothlyThroughItsKeys) {
  const float never = std::numeric_limits<float>::infinity();
  // A key is time, value, slope before and slope after. An infinite slope holds the value until
  // the next key, so 4.9 still gives 6. At 1.5, a quarter of the way, the flat slopes give 2 + 4 *
  // 0.15625 = 2.625.
  const Curve curve{{{1, 2, 0, 0}, {3, 6, 0, never}, {5, 0, 0, 0}}};
  const std::pair<float, float> cases[] = {{0, 2}, {1, 2},    {2, 4}, {1.5f, 2.625f},
                                           {3, 6}, {4.9f, 6}, {5, 0}, {9, 0}};
  for (const auto& [time, value] : cases) EXPECT_FLOAT_EQ(curve.At(time), value) << time;
  EXPECT_FLOAT_EQ(Curve::Line(0, 1, 4, 9).At(1), 3);
  EXPECT_EQ(Curve().At(1), 0);
}

TEST(Gradient, BlendsColourAndOpacityApart) {
  const Gradient gradient{{{0.2f, {1, 0, 0}}, {0.6f, {0, 1, 0}}}, {{0, 0}, {1, 1}}};
  EXPECT_EQ(gradient.At(0), (Colour{1, 0, 0, 0}));
  // 0.4 is half way between the colour keys at 0.2 and 0.6, but 0.4 of the way between the opacity
  // keys.
  EXPECT_NEAR(gradient.At(0.4f).g, 0.5, 1e-6);
  EXPECT_NEAR(gradient.At(0.4f).a, 0.4, 1e-6);
  EXPECT_EQ(Gradient().At(0.5f), Colour());
}
