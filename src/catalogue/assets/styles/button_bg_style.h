#pragma once

#include "catalogue/assets/styles/corner_gradient.h"

// What of a button is dressed.
struct BtnReference {
  Ref<Image> img;
  Ref<Label> txt;
  Ref<CornerGradient> uIGradient;
  Ref<Sprite> own = {};  // the button's own picture, which keeps its shape
};

// How a button may be dressed, by name: in four corners, else in one colour.
class Button_BGStyle {
 public:
  struct Dress {
    std::string id;
    Ref<Material> material;
    Ref<Sprite> sprite;
    Colour textColor;
  };
  struct ConnerStyle : Dress {
    std::array<Colour, 4> connerColor;  // upper left, upper right, lower right, lower left
  };
  struct ColorStyle : Dress {
    Colour onlycolor;
  };
  std::vector<ConnerStyle> listConnerStyle;
  std::vector<ColorStyle> listColorStyle;

  static const Button_BGStyle* Api();  // none where the table is missing
  void ApplyStyle(BtnReference* reference, const std::string& id) const;
  static void ResetStyle(BtnReference& reference);
};

// Dresses the button on which it stands.
class BtnStyleLoader : public Component {
 public:
  BtnReference btnReference;  // a text that it lacks is looked for below

  const std::string& id() const { return id_; }
  void SetId(std::string_view id);
  void Refresh();
  void OnRefresh() { Refresh(); }

  void OnFirstFrame() override { Refresh(); }

 private:
  std::string id_;
};
