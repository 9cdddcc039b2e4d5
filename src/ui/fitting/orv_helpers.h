#pragma once

#include "engine/data/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

// Writes one coordinate of a place, one axis of a scale, or a size in world units.
struct OrvHelpers {
  static void SetLocalX(SceneObject& object, float x);
  static void SetLocalY(SceneObject& object, float y);
  static void SetLocalPosition(SceneObject& object, float x, float y);  // z stays
  static void SetX(SceneObject& object, float x);                       // in the world
  static void SetY(SceneObject& object, float y);
  static void AddX(SceneObject& object, float delta) { SetX(object, object.Position().x + delta); }
  static void AddY(SceneObject& object, float delta) { SetY(object, object.Position().y + delta); }
  static void SetLocalScaleX(SceneObject& object, float x) {
    object.SetLocalScale({x, object.LocalScale().y});
  }
  static void SetLocalScaleY(SceneObject& object, float y) {
    object.SetLocalScale({object.LocalScale().x, y});
  }

  // Makes a sprite that large in the world; one without a size stays as it is. The height of a sliced or
  // tiled one changes what is drawn, not its scale.
  static void SetSizeX(SpriteRenderer* renderer, float width);
  static void SetSizeY(SpriteRenderer* renderer, float height);
  static void SetSize(SpriteRenderer* renderer, Vec2 size);
  static float GetSizeY(const SpriteRenderer& renderer);

  // The corners of what a camera shows of the world.
  static void GetViewMinMax(const Camera& camera, Vec3& min, Vec3& max);

  // Of a picture, a sprite or a text.
  static void SetAlpha(auto& drawn, float alpha) { drawn.colour.a = alpha; }

  // The list in a text such as {"items":[1,2,3]}; none when that can't be read.
  template <class T>
  static std::optional<std::vector<T>> FromJsonToList(std::string_view text) {
    const Json::Parsed json = Json::Parse(text);
    std::vector<T> items;
    if (!json || !ReadJson(json.value["items"], items)) return std::nullopt;
    return items;
  }
};

struct RectTransformExtension {
  // Whether the middle of a rectangle lies in that part of the screen, all of it as a rule.
  static bool IsVisible(const UiRect& rect, Rect screenRect = {});
};

struct SpriteRendereExtensions {
  // Makes a sprite look like another one, and stand where that stands.
  static void CopyProperties(SpriteRenderer& receiver, const SpriteRenderer& original);
};
