#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

// The field at a dense moment: 20 tiles, each with its edge and its light, 12 effects of 30 particles, 8
// texts.
inline void MakeDenseField() {
  using namespace engine;
  SceneObject::Make("Camera").Add<Camera>();
  Texture& atlas = Texture::Make(512, 512, std::string(512 * 512 * 4, '\xff'));
  Sprite& tile = Sprite::Make(atlas, {0, 0, 96, 96}, {0.5f, 0.5f}, 100, {30, 30, 30, 30});
  Sprite& edge = Sprite::Make(atlas, {100, 0, 96, 20});
  Sprite& light = Sprite::Make(atlas, {0, 100, 200, 200});
  SceneObject& field = SceneObject::Make("Field");
  for (int i = 0; i < 20; ++i) {
    SceneObject& object = SceneObject::Make("Tile", &field);
    object.SetLocalPosition({float(i % 4) * 2.7f - 4.05f, float(i / 4) * 3.8f - 8});
    SpriteRenderer& body = object.Add<SpriteRenderer>();
    body.sprite = tile;
    body.mode = SpriteMode::Sliced;
    body.size = {2.6f, 3.6f};
    SpriteRenderer& foot = SceneObject::Make("Edge", &object).Add<SpriteRenderer>();
    foot.sprite = edge;
    foot.sortingOrder = 1;
    foot.object().SetLocalPosition({0, -1.6f});
    SpriteRenderer& glow = SceneObject::Make("Light", &object).Add<SpriteRenderer>();
    glow.sprite = light;
    glow.colour.a = 0.4f;
    glow.sortingOrder = 2;
    glow.material = Material::Make(Shader::Additive);
  }
  for (int i = 0; i < 12; ++i) {
    ParticleSystem& effect = SceneObject::Make("Effect", &field).Add<ParticleSystem>();
    effect.object().SetLocalPosition({float(i % 4) * 2.7f - 4.05f, float(i / 4) * 4 - 6});
    effect.sprites = {light};
    effect.rate = {60, 60};
    effect.lifetime = {0.5f, 0.5f};
    effect.sortingOrder = 5;
    effect.colourOverLife.alphas = {{0, 1}, {1, 0}};
    effect.material = Material::Make(Shader::Additive);
  }
  Font& font = Font::Make("Quicksand:bold");
  for (int i = 0; i < 8; ++i) {
    TextRenderer& text = SceneObject::Make("Text", &field).Add<TextRenderer>();
    text.object().SetLocalPosition({float(i % 4) * 2.7f - 4.05f, float(i / 4) * 7 - 4});
    text.text = i % 2 ? "PERFECT x12" : "1250";
    text.style.font = font;
    text.sortingOrder = 10;
  }
}

// A full list: ten rows with a cover of their own, two texts, two icons and a button.
inline void MakeSongList() {
  using namespace engine;
  SceneObject::Make("Camera").Add<Camera>();
  Texture& atlas = Texture::Make(512, 512, std::string(512 * 512 * 4, '\xff'));
  Sprite& card = Sprite::Make(atlas, {0, 0, 96, 96}, {0.5f, 0.5f}, 200, {40, 40, 40, 40});
  Sprite& icon = Sprite::Make(atlas, {100, 0, 96, 96}, {0.5f, 0.5f}, 200);
  Font& font = Font::Make("Quicksand:bold");
  const auto place = [](SceneObject& parent, Rect rect) -> SceneObject& {
    SceneObject& object = SceneObject::Make("Piece", &parent);
    UiRect& own = object.Add<UiRect>();
    own.position = {rect.x, rect.y};
    own.sizeDelta = {rect.width, rect.height};
    return object;
  };
  const auto image = [&](SceneObject& parent, Rect rect, Sprite& sprite, SpriteMode mode) -> SceneObject& {
    Image& image = place(parent, rect).Add<Image>();
    image.sprite = sprite;
    image.style.mode = mode;
    return image.object();
  };
  const auto label = [&](SceneObject& parent, Rect rect, const std::string& text, float size) {
    Label& label = place(parent, rect).Add<Label>();
    label.SetText(text);
    label.style.font = font;
    label.style.size = size;
  };
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  for (int i = 0; i < 10; ++i) {
    SceneObject& row = image(canvas, {0, 450 - 100.0f * float(i), 560, 92}, card, SpriteMode::Sliced);
    Texture& cover = Texture::Make(64, 64, std::string(64 * 64 * 4, '\xff'));
    image(row, {-230, 0, 76, 76}, Sprite::Make(cover), SpriteMode::Simple);
    label(row, {-40, 16, 280, 30}, "Sonata number " + std::to_string(i), 24);
    label(row, {-40, -18, 280, 26}, "Somebody & <b>Friends</b>", 19);
    image(row, {130, 0, 40, 40}, icon, SpriteMode::Simple);
    image(row, {175, 0, 40, 40}, icon, SpriteMode::Simple);
    label(image(row, {235, 0, 72, 60}, card, SpriteMode::Sliced), {0, 0, 60, 30}, "PLAY", 19);
  }
}
