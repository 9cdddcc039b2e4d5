#pragma once

#include <cstdint>
#include <string_view>

#include "engine/data/math.h"
#include "engine/draw/texture.h"

namespace engine {

// The ways to draw there are. Parameters have the names in brackets; unknown ones are ignored.
enum class Shader : uint8_t {
  Plain,          // "Sprites/Default"
  Additive,       // "Mobile/Particles/Additive"
  Flash,          // "Custom/Flash": towards white, and overall opacity [_WhiteIntensity, _OverallAlpha]
  Gradient,       // "Custom/SpriteGradient": from bottom to top [_TopColor, _BottomColor]
  AlphaGradient,  // "Custom/AlphaGradient": full up to a height, then fading, at most _Alpha [_Alpha,
                  // _Percentage]
  Fill,           // "Custom/Fill": nothing above a height [_Fill]
  Split,          // "Custom/Split": clear below a height, growing dense above [_MiddlePosition]
  Arc,            // "Custom/Arc": without a sector of so many degrees, clockwise from the top [_Arc1]
  InnerOutline,   // "Custom/InnerOutline": only the inner edge [_PaddingPixel, _TextureSizeX, _TextureSizeY]
  Rounded,        // "Custom/Rounded": inside an ellipse or rounded corners [_Radius 0..0.5]
  Blur,           // "Custom/Blur" [_BlurSize, as a share of the picture]
};

// A way to draw with its parameters. Renderers share one until they ask for their own.
class Material : public Asset {
 public:
  explicit Material(Shader shader = Shader::Plain);
  // By the names above; an unknown one is logged and plain.
  static Material& Make(std::string_view shaderName);
  static Material& Make(Shader shader);
  static Material& Copy(const Material& original);

  const Shader shader;

  void SetFloat(std::string_view parameter, float value);
  float GetFloat(std::string_view parameter) const;  // 0 for an unknown one
  void SetColour(std::string_view parameter, Colour value);
  Colour GetColour(std::string_view parameter) const;

 private:
  friend class Painter;
  float* Find(std::string_view parameter, int size);

  float values_[8] = {};
};

}  // namespace engine
