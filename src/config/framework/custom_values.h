#pragma once

#include "engine/data/curve.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/graphic.h"
#include "game.h"

// Named values of the game's look: colours, pictures, curves. Components take one each, when their object is
// made.
namespace NorqSpinOff::Runtime::CustomAsset {

enum class CustomAssetFieldType : int32_t {
  String,
  Int,
  Float,
  Bool,
  Color,
  Vector2,
  Vector3,
  Vector2Int,
  Vector3Int,
  AnimationCurve,
  Sprite,
  Texture,
  Material,
  AnimationClip,
  AudioClip,
  GameObject,
  ScriptableObject,
  Gradient,
};

struct CustomAssetElement {
  std::string key;
  CustomAssetFieldType fieldType = CustomAssetFieldType::String;
  std::string referenceData;   // an asset's path
  std::string serializedData;  // anything else: "1,0.5,0,1"
  Any reference;               // an asset that the game set in place of the path

  // A text, int, float, bool, Colour, Vec2, Vec3, Curve, Gradient, or a Ref to the asset. What doesn't read
  // is logged and empty.
  Any GetValue() const;
  void SetValue(CustomAssetFieldType type, const Any& value);
};

class CustomAssetConfig {
 public:
  // That of the resource "CustomAssetConfig".
  static CustomAssetConfig& Instance();

  std::vector<CustomAssetElement> elements;
  // Makes the elements known by their keys. A key that comes twice is logged, and nothing after it is known.
  void Prepare();

  // Where there is no such key: no, nothing, or a clear colour.
  template <class T>
  T GetValue(std::string_view key) const {
    T none{};
    if constexpr (std::is_same_v<T, Colour>) none = {0, 0, 0, 0};
    const CustomAssetElement* element = Find(key);
    return element ? element->GetValue().Or(none) : none;
  }
  template <class T>
  void SetValue(std::string_view key, const T& value) {
    if (CustomAssetElement* element = Find(key)) element->SetValue(element->fieldType, Any(value));
  }

 private:
  CustomAssetElement* Find(std::string_view key) const;
  std::unordered_map<std::string, CustomAssetElement*> elements_;
};

template <class T>
class BaseCustomer : public Component {
 public:
  std::string key;
  T GetValue() const { return CustomAssetConfig::Instance().GetValue<T>(key); }
};

class ActiveGameObjectCustomer : public BaseCustomer<bool> {
 public:
  Ref<SceneObject> _gameObject;
  void OnCreated() override;
};
class AssetImageColorCustomer : public BaseCustomer<Colour> {
 public:
  Ref<Image> _image;
  void OnCreated() override;
};
class AssetImageSpriteCustomer : public BaseCustomer<Ref<Sprite>> {
 public:
  Ref<Image> _image;
  void OnCreated() override;
};
class AssetMultipleImageColorCustomer : public BaseCustomer<Colour> {
 public:
  std::vector<Ref<Image>> _images;
  void OnCreated() override;
};
class AssetRawImageColorCustomer : public BaseCustomer<Colour> {
 public:
  Ref<Image> _rawImage;
  void OnCreated() override;
};
class AssetRawImageTextureCustomer : public BaseCustomer<Ref<Texture>> {
 public:
  Ref<Image> _rawImage;
  void OnCreated() override;
};
class AssetSpriteRendererColorCustomer : public BaseCustomer<Colour> {
 public:
  Ref<SpriteRenderer> _spriteRenderer;
  void OnCreated() override;
};

}  // namespace NorqSpinOff::Runtime::CustomAsset
