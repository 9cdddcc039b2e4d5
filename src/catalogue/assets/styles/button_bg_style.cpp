/*
 * Looks up a named style in a table read from JSON and puts it on a button's picture, text and
 * gradient. BtnStyleLoader holds the id and passes its btnReference to ApplyStyle, which resets
 * the button before it dresses it. The button's own sprite is remembered in that same reference,
 * so a reference has to stay with its button.
 */
#include "catalogue/assets/styles/button_bg_style.h"

#include "catalogue/assets/settings_asset.h"

using ButtonDress = Button_BGStyle::Dress;
using Button_BGStyle_ConnerStyle = Button_BGStyle::ConnerStyle;
using Button_BGStyle_ColorStyle = Button_BGStyle::ColorStyle;

DESCRIBE(ButtonDress) {
  field("id", &ButtonDress::id);
  field("material", &ButtonDress::material);
  field("sprite", &ButtonDress::sprite);
  field("textColor", &ButtonDress::textColor);
}
DESCRIBE(Button_BGStyle_ConnerStyle) {
  base<ButtonDress>();
  field("connerColor", &Button_BGStyle_ConnerStyle::connerColor);
}
DESCRIBE(Button_BGStyle_ColorStyle) {
  base<ButtonDress>();
  field("onlycolor", &Button_BGStyle_ColorStyle::onlycolor);
}
DESCRIBE(Button_BGStyle) {
  field("listConnerStyle", &Button_BGStyle::listConnerStyle);
  field("listColorStyle", &Button_BGStyle::listColorStyle);
}
DESCRIBE(BtnReference) {
  field("img", &BtnReference::img);
  field("txt", &BtnReference::txt);
  field("uIGradient", &BtnReference::uIGradient);
}
DESCRIBE(BtnStyleLoader) {
  field("btnReference", &BtnStyleLoader::btnReference);
  property("id", &BtnStyleLoader::id, &BtnStyleLoader::SetId);
  method("OnRefresh", &BtnStyleLoader::OnRefresh);
}

const Button_BGStyle* Button_BGStyle::Api() {
  return SettingsAsset<Button_BGStyle>("Button_BGStyle");
}

// The first call that finds a sprite takes it for the button's own, so this has to run before a
// style changes the picture. Later calls put that sprite back. The text keeps its colour here,
// since both kinds of style set it anew.
void Button_BGStyle::ResetStyle(BtnReference& reference) {
  if (reference.img) {
    if (!reference.own) reference.own = reference.img->sprite;
    reference.img->sprite = reference.own;
    reference.img->material = nullptr;
    reference.img->colour = {};
  }
  if (reference.uIGradient) reference.uIGradient->Switch(false, reference.img.Get());
}

void Button_BGStyle::ApplyStyle(BtnReference* reference, const std::string& id) const {
  if (!reference) return LogWarning("reference should not be null");
  ResetStyle(*reference);
  if (id.empty()) return LogWarning("style id should not be null");
  const auto& [image, text, gradient, own] = *reference;
  // Corners are searched first, so an id that stands in both lists gives the corner style.
  if (const auto corners = std::ranges::find(listConnerStyle, id, &Dress::id);
      corners != listConnerStyle.end()) {
    if (text) text->colour = corners->textColor;
    if (!gradient) return;
    gradient->Set(corners->connerColor);
    gradient->Switch(true, image.Get());
  } else if (const auto colour = std::ranges::find(listColorStyle, id, &Dress::id);
             colour != listColorStyle.end()) {
    if (text) text->colour = colour->textColor;
    if (!image) return;
    image->colour = colour->onlycolor;
    // A style without a material or sprite leaves what ResetStyle has just put there.
    if (colour->material) image->material = colour->material;
    if (colour->sprite) image->sprite = colour->sprite;
  } else {
    LogWarning("id not found " + id);
  }
}

void BtnStyleLoader::SetId(std::string_view id) {
  id_ = id;
  Refresh();
}

// Without an id it returns before the table is asked for and leaves the button as it looks now. A
// text found below is kept in btnReference, so later calls needn't search again.
void BtnStyleLoader::Refresh() {
  const Button_BGStyle* const styles = id_.empty() ? nullptr : Button_BGStyle::Api();
  if (!styles) return;
  if (!btnReference.txt) btnReference.txt = object().GetInChildren<Label>();
  styles->ApplyStyle(&btnReference, id_);
}
