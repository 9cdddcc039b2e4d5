/*
 * Defines plain value types for points, colours and areas, and the arithmetic that moves and
 * blends them. Operators give new values; += and -= go through + and -, so a change to those
 * changes both. Lerp for vectors builds on these operators, Lerp for colours on the one for
 * floats. ValueReader reaches the members of Vec3 and Colour as a row of floats, so they must stay
 * floats with nothing between them.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

// Single precision throughout, y up, angles in degrees and counter-clockwise.

struct Vec2 {
  float x = 0, y = 0;
  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  friend constexpr bool operator==(Vec2, Vec2) = default;
  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vec2 can stand where a Vec3 is wanted; it then lies at z 0.
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  constexpr Vec2 XY() const { return {x, y}; }
  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  friend constexpr bool operator==(Vec3, Vec3) = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
  friend constexpr bool operator==(Vec4, Vec4) = default;
};

// Red, green, blue and opacity from 0 to 1, not premultiplied.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  constexpr Colour() = default;
  constexpr Colour(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
  constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // Opacity is multiplied as well: two of 0.5 give 0.25.
  friend constexpr Colour operator*(Colour a, Colour b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
  }
  friend constexpr bool operator==(Colour, Colour) = default;
};

// An area by its lower left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  constexpr Rect() = default;
  constexpr Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  // The left and lower edges belong to the area, the right and top ones don't. So a point on the
  // edge shared by two neighbours is in one of them, and an area without width or height holds
  // none.
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  friend constexpr bool operator==(Rect, Rect) = default;
};

// t isn't limited: from 10 to 20, a t of 1.5 gives 25.
constexpr float Lerp(float a, float b, float t) {
  return a + (b - a) * t;
}
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) {
  return a + (b - a) * t;
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) {
  return a + (b - a) * t;
}
constexpr Colour Lerp(Colour a, Colour b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
constexpr float Clamp01(float v) {
  // NaN passes through, as it compares neither below 0 nor above 1.
  return std::clamp(v, 0.0f, 1.0f);
}

// Rounds to a whole number, halves to the even one.
inline int64_t Round(double value) {
  // In the default rounding mode 2.5 gives 2 and 3.5 gives 4. The value must fit into 64 bits, or
  // the result is unspecified.
  return std::llrint(value);
}

}  // namespace engine
