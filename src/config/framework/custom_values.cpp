/*
 * Keeps named values of many kinds as text or as asset references, and hands them to small
 * components that apply them when they are created. The configuration is loaded once per run and
 * indexed by key. An element turns its text into a typed value on each GetValue, and SetValue goes
 * the other way, so Read and Write have to agree on the same text forms. Parsing helpers report
 * bad numbers by throwing, and GetValue turns that into a logged error and an empty value.
 */
#include "config/framework/custom_values.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/clip.h"
#include "engine/scene/scenes.h"
#include "engine/sound/clip.h"

using namespace NorqSpinOff::Runtime::CustomAsset;
using FieldType = CustomAssetFieldType;
using Elements = NorqSpinOff::Runtime::CustomAsset::CustomAssetConfig;

DESCRIBE_ENUM(FieldType) {
  value("String", FieldType::String);
  value("Int", FieldType::Int);
  value("Float", FieldType::Float);
  value("Bool", FieldType::Bool);
  value("Color", FieldType::Color);
  value("Vector2", FieldType::Vector2);
  value("Vector3", FieldType::Vector3);
  value("Vector2Int", FieldType::Vector2Int);
  value("Vector3Int", FieldType::Vector3Int);
  value("AnimationCurve", FieldType::AnimationCurve);
  value("Sprite", FieldType::Sprite);
  value("Texture", FieldType::Texture);
  value("Material", FieldType::Material);
  value("AnimationClip", FieldType::AnimationClip);
  value("AudioClip", FieldType::AudioClip);
  value("GameObject", FieldType::GameObject);
  value("ScriptableObject", FieldType::ScriptableObject);
  value("Gradient", FieldType::Gradient);
}
DESCRIBE(CustomAssetElement) {
  // Prepare indexes elements by this key, so an element without one couldn't be told from others
  // that lack it.
  field("key", &CustomAssetElement::key).Required();
  field("fieldType", &CustomAssetElement::fieldType);
  field("referenceData", &CustomAssetElement::referenceData);
  field("serializedData", &CustomAssetElement::serializedData);
}
DESCRIBE(Elements) {
  field("elements", &Elements::elements);
}
DESCRIBE(ActiveGameObjectCustomer) {
  field("key", &ActiveGameObjectCustomer::key);
  field("_gameObject", &ActiveGameObjectCustomer::_gameObject);
}
DESCRIBE(AssetImageColorCustomer) {
  field("key", &AssetImageColorCustomer::key);
  field("_image", &AssetImageColorCustomer::_image);
}
DESCRIBE(AssetImageSpriteCustomer) {
  field("key", &AssetImageSpriteCustomer::key);
  field("_image", &AssetImageSpriteCustomer::_image);
}
DESCRIBE(AssetMultipleImageColorCustomer) {
  field("key", &AssetMultipleImageColorCustomer::key);
  field("_images", &AssetMultipleImageColorCustomer::_images);
}
DESCRIBE(AssetRawImageColorCustomer) {
  field("key", &AssetRawImageColorCustomer::key);
  field("_rawImage", &AssetRawImageColorCustomer::_rawImage);
}
DESCRIBE(AssetRawImageTextureCustomer) {
  field("key", &AssetRawImageTextureCustomer::key);
  field("_rawImage", &AssetRawImageTextureCustomer::_rawImage);
}
DESCRIBE(AssetSpriteRendererColorCustomer) {
  field("key", &AssetSpriteRendererColorCustomer::key);
  field("_spriteRenderer", &AssetSpriteRendererColorCustomer::_spriteRenderer);
}

namespace NorqSpinOff::Runtime::CustomAsset {
namespace {

// Numbers joined by ","; another count than is wanted reads as zeros.
template <size_t kCount>
std::array<float, kCount> Numbers(const std::string& text) {
  std::array<float, kCount> numbers{};
  const std::vector<std::string> parts = Split(text, ',');
  // A wrong count is quietly zeros, but a right count with a part that is no number throws below.
  // For three numbers "1,2" gives 0, 0, 0, while "1,2,x" is an error.
  if (parts.size() != kCount) return numbers;
  for (size_t i = 0; i < kCount; ++i) {
    const std::optional<double> number = ParseNumber(parts[i]);
    if (!number) throw std::invalid_argument("\"" + parts[i] + "\" in \"" + text + "\" is no number");
    numbers[i] = float(*number);
  }
  return numbers;
}

template <size_t kCount>
std::array<float, kCount> WholeNumbers(const std::string& text) {
  // "3,4" passes and "3,4.5" throws. Text with the wrong count passes too, because the zeros it
  // reads as are whole.
  const std::array<float, kCount> numbers = Numbers<kCount>(text);
  const bool areWhole =
      std::ranges::all_of(numbers, [](float number) { return number == std::floor(number); });
  if (!areWhole) throw std::invalid_argument("\"" + text + "\" has a fraction");
  return numbers;
}

// Of whatever kind it is.
std::string NumberText(const Any& value) {
  // An Any gives its content only as the type that it holds, so the kinds of number are tried one
  // after another. A value that is none of them, float included, is written as 0.
  if (const int* const whole = value.As<int>()) return std::to_string(*whole);
  if (const int64_t* const large = value.As<int64_t>()) return std::to_string(*large);
  if (const double* const fine = value.As<double>()) return ToText(*fine);
  return ToText(value.Or(0.0f));
}

std::string Join(std::initializer_list<float> numbers) {
  std::string text;
  // The comma goes before each number but the first, so the text has no comma at its end that
  // would change the count when Numbers splits it.
  for (const float number : numbers) text += (text.empty() ? "" : ",") + ToText(number);
  return text;
}

template <class Keys, class Write>
std::string JoinKeys(const Keys& keys, Write write) {
  std::string text;
  // Keys are parted by ";" because "," already parts the numbers within a key.
  for (const auto& key : keys) text += (text.empty() ? "" : ";") + write(key);
  return text;
}

Curve ReadCurve(const std::string& text) {
  Curve curve;
  // A curve without keys is written as empty text, so it has to come back without keys. Splitting
  // it could leave one empty part, which Numbers would turn into a key of zeros.
  if (text.empty()) return curve;
  for (const std::string& part : Split(text, ';')) {
    // The order is that of Write: time, value, incoming and outgoing tangent. A part with another
    // count isn't dropped but becomes a key of four zeros.
    const auto [time, value, in, out] = Numbers<4>(part);
    curve.keys.push_back({time, value, in, out});
  }
  return curve;
}

Gradient ReadGradient(const std::string& text) {
  Gradient gradient;
  const std::vector<std::string> halves = Split(text, '|');
  // Colours stand before the "|" and alphas after it. "0,1,0,0;1,0,0,1|0,1;1,0" is red at 0, blue
  // at 1, and alpha that falls from 1 to 0. Without exactly one "|" the gradient stays empty.
  if (halves.size() != 2) return gradient;
  for (const std::string& part : Split(halves[0], ';')) {
    const auto [place, r, g, b] = Numbers<4>(part);
    gradient.colours.push_back({place, {r, g, b}});
  }
  for (const std::string& part : Split(halves[1], ';')) {
    const auto [place, alpha] = Numbers<2>(part);
    gradient.alphas.push_back({place, alpha});
  }
  return gradient;
}

bool IsReference(FieldType type) {
  // Relies on the asset kinds standing side by side in the enum, from Sprite to ScriptableObject.
  // Gradient comes after them and is stored as text, so a new kind must be placed on the right
  // side of these bounds.
  return type >= FieldType::Sprite && type <= FieldType::ScriptableObject;
}

Any LoadAsset(FieldType type, const std::string& path) {
  switch (type) {
    case FieldType::Sprite: return LoadResource<Sprite>(path);
    case FieldType::Texture: return LoadResource<Texture>(path);
    case FieldType::Material: return LoadResource<Material>(path);
    case FieldType::AnimationClip: return LoadResource<Clip>(path);
    case FieldType::AudioClip: return LoadResource<AudioClip>(path);
    case FieldType::GameObject: return LoadResource<Template>(path);
    // Among the reference kinds this leaves ScriptableObject, which is loaded as a text asset.
    default: return LoadResource<TextAsset>(path);
  }
}

Any Read(FieldType type, const std::string& text) {
  switch (type) {
    case FieldType::String: return text;
    // A single number that doesn't parse becomes 0 without an error, unlike the parts of vectors
    // and colours, which throw.
    case FieldType::Int: return int(ParseInt(text).value_or(0));
    case FieldType::Float: return float(ParseNumber(text).value_or(0));
    // True is "true" in any case, with spaces round it allowed, or exactly the "1" that Write
    // produces. Other text is false.
    case FieldType::Bool: return EqualsIgnoreCase(Trim(text), "true") || text == "1";
    case FieldType::Color: {
      const auto [r, g, b, a] = Numbers<4>(text);
      return Colour{r, g, b, a};
    }
    case FieldType::Vector2:
    case FieldType::Vector2Int: {
      // Both kinds end as a Vec2 of floats. The whole-number kind differs in that a fraction is
      // refused.
      const auto [x, y] = type == FieldType::Vector2 ? Numbers<2>(text) : WholeNumbers<2>(text);
      return Vec2{x, y};
    }
    case FieldType::Vector3:
    case FieldType::Vector3Int: {
      const auto [x, y, z] = type == FieldType::Vector3 ? Numbers<3>(text) : WholeNumbers<3>(text);
      return Vec3{x, y, z};
    }
    case FieldType::AnimationCurve: return ReadCurve(text);
    case FieldType::Gradient: return ReadGradient(text);
    default: LogWarning("Unsupported field type: " + std::to_string(int(type))); return {};
  }
}

// The counterpart of Read. If the value isn't of the type that belongs to the kind, a default is
// written in its place: empty text, 0, false, or zeros for colours and vectors.
std::string Write(FieldType type, const Any& value) {
  switch (type) {
    case FieldType::String: return value.Or(std::string());
    case FieldType::Int:
    case FieldType::Float: return NumberText(value);
    case FieldType::Bool: return value.Or(false) ? "1" : "0";
    case FieldType::Color: {
      // The fallback has alpha 0, so a value that is no colour is stored as fully transparent.
      const Colour c = value.Or(Colour{0, 0, 0, 0});
      return Join({c.r, c.g, c.b, c.a});
    }
    case FieldType::Vector2:
    case FieldType::Vector2Int: {
      const Vec2 v = value.Or(Vec2());
      return Join({v.x, v.y});
    }
    case FieldType::Vector3:
    case FieldType::Vector3Int: {
      const Vec3 v = value.Or(Vec3());
      return Join({v.x, v.y, v.z});
    }
    case FieldType::AnimationCurve:
      return JoinKeys(value.Or(Curve()).keys, [](const Curve::Key& key) {
        return Join({key.time, key.value, key.inTangent, key.outTangent});
      });
    // Gradient is the kind meant here, as SetValue sends asset kinds and numbers past the enum's
    // end elsewhere. A value that is no gradient gives empty text, which reads back as an empty
    // gradient.
    default: {
      const Gradient* gradient = value.As<Gradient>();
      if (!gradient) return "";
      return JoinKeys(gradient->colours,
                      [](const Gradient::ColourKey& key) {
                        return Join({key.place, key.colour.r, key.colour.g, key.colour.b});
                      }) +
             "|" + JoinKeys(gradient->alphas, [](const Gradient::AlphaKey& key) {
               return Join({key.place, key.alpha});
             });
    }
  }
}

}  // namespace

Any CustomAssetElement::GetValue() const {
  try {
    if (!IsReference(fieldType)) return Read(fieldType, serializedData);
    // An asset that was set directly goes before the path. One that is loaded by path isn't kept
    // in the element, so each call asks LoadResource again.
    return reference.IsEmpty() ? LoadAsset(fieldType, referenceData) : reference;
  } catch (const std::exception& error) {
    LogError("the value \"" + key + "\" doesn't read: " + error.what());
    // Callers get an empty value, not an exception, so one bad entry doesn't stop the component
    // that asks for it.
    return {};
  }
}

void CustomAssetElement::SetValue(CustomAssetFieldType type, const Any& value) {
  fieldType = type;
  if (type > FieldType::Gradient) return LogWarning("Unsupported field type: " + std::to_string(int(type)));
  if (!IsReference(type)) {
    serializedData = Write(type, value);
    return;
  }
  // GetValue goes back to the path when the reference is empty. If the old path stayed, setting an
  // empty value would bring the former asset back.
  referenceData.clear();
  reference = value;
}

CustomAssetConfig& CustomAssetConfig::Instance() {
  struct Loaded {
    CustomAssetConfig config;
    Loaded() {
      const Ref<TextAsset> text = LoadResource<TextAsset>("CustomAssetConfig");
      if (text) ReadJsonText(text->text, config);
      // Has to follow the reading, because the index is built from the elements that the file
      // filled in.
      config.Prepare();
    }
  };
  // The constructor of Loaded does the reading and indexing, so whoever gets the instance finds it
  // ready for Find.
  return PerRun<Loaded>().config;
}

void CustomAssetConfig::Prepare() {
  // The index holds pointers to the elements, not copies. Call Prepare again after elements are
  // added or removed, since old pointers may then lead nowhere.
  elements_.clear();
  for (CustomAssetElement& element : elements) {
    // The first of two equal keys stays in the index. Indexing ends at the second one, so elements
    // after it aren't found by key.
    if (!elements_.emplace(element.key, &element).second) {
      return LogError("CustomAssetConfig has the key \"" + element.key + "\" twice");
    }
  }
}

CustomAssetElement* CustomAssetConfig::Find(std::string_view key) const {
  const auto found = elements_.find(std::string(key));
  return found == elements_.end() ? nullptr : found->second;
}

// The components below share this pattern: the value is applied once, at creation, and a target
// that isn't set is passed over. A later SetValue doesn't reach objects that exist already.
void ActiveGameObjectCustomer::OnCreated() {
  if (_gameObject) _gameObject->SetActive(GetValue());
}
void AssetImageColorCustomer::OnCreated() {
  if (_image) _image->colour = GetValue();
}
void AssetImageSpriteCustomer::OnCreated() {
  if (_image) _image->sprite = GetValue();
}
void AssetMultipleImageColorCustomer::OnCreated() {
  for (const Ref<Image>& image : _images) {
    // Gaps in the list are allowed, and the value is asked for anew for each image.
    if (image) image->colour = GetValue();
  }
}
void AssetRawImageColorCustomer::OnCreated() {
  if (_rawImage) _rawImage->colour = GetValue();
}
void AssetRawImageTextureCustomer::OnCreated() {
  const Ref<Texture> texture = GetValue();
  // The image shows a sprite, so the texture is wrapped in a new one. Without a texture the sprite
  // is cleared, and what the image had before doesn't stay.
  if (_rawImage) _rawImage->sprite = texture ? Ref<Sprite>(Sprite::Make(*texture)) : Ref<Sprite>();
}
void AssetSpriteRendererColorCustomer::OnCreated() {
  if (_spriteRenderer) _spriteRenderer->colour = GetValue();
}

}  // namespace NorqSpinOff::Runtime::CustomAsset
