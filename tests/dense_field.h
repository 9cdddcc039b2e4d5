#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"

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
