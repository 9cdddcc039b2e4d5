/*
 * Shows the current party's promotion on a card. CrossPromoPlace makes the card from the
 * promotion's layout, and Refresh fills it with texts, colours, logo, button and action. Both
 * classes read PartyListener::Current().promotion, and without one Refresh changes nothing.
 * Backgrounds arrive through Refresh or OnBgChanged at ChangeBg, and ShowPicture blends the old
 * picture into the new one once that is there. A click runs the action that Refresh stored, so
 * Refresh has to come first.
 */
#include "actions/action_system.h"
#include "analytics/analytics_helper.h"
#include "catalogue/assets/load_web_image.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "liveops/party/party_listener.h"
#include "liveops/party/party_veil.h"
#include "ui/hex_colour.h"
#include "ui/text/text_orv.h"

using namespace LiveOp::PartySystem;

namespace Orvane {

// What a party offers between home's songs: a name over pictures that take turns, and a button.
class CrossPromoCard : public Component {
 public:
  // A layout may leave these references unset: each is checked before use, and ShowPicture is only
  // reached where bg exists.
  Ref<LoadWebImage> logo, buttonImage, bg;
  Ref<Image> before;  // the picture that goes
  Ref<Image> veil;
  Ref<TextOrv> textLogo, textDescription, textButton;
  std::string jsonAction;

  void Refresh();
  void ChangeBg(const std::string& url);
  void Button_OnClick();
  void ShowSample();  // a name and a button alone
  void ShowSampleLong();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowPicture(bool isThere);
  std::shared_ptr<AlbumPromoFeature> heard_;
  // The address asked for last, set before its picture has come, so that asking again doesn't
  // start over.
  std::string shownUrl_;
};

}  // namespace Orvane

using Orvane::CrossPromoCard;

// The card's place in the list: it brings the layout that the party wants.
class CrossPromoPlace : public Component {
 public:
  void OnEnabled() override;

 private:
  // The template that card_ was made from; a promotion with the same one reuses the card.
  Ref<Template> layout_;
  Ref<CrossPromoCard> card_;
};

DESCRIBE(Orvane::CrossPromoCard) {
  field("logo", &CrossPromoCard::logo);
  field("textLogo", &CrossPromoCard::textLogo);
  field("textDescription", &CrossPromoCard::textDescription);
  field("buttonImage", &CrossPromoCard::buttonImage);
  field("textButton", &CrossPromoCard::textButton);
  field("bg", &CrossPromoCard::bg);
  field("before", &CrossPromoCard::before);
  field("veil", &CrossPromoCard::veil);
  field("jsonAction", &CrossPromoCard::jsonAction);
  method("Refresh", &CrossPromoCard::Refresh);
  method("Button_OnClick", &CrossPromoCard::Button_OnClick);
  method("ShowSample", &CrossPromoCard::ShowSample);
  method("ShowSampleLong", &CrossPromoCard::ShowSampleLong);
}
DESCRIBE(CrossPromoPlace) {}

namespace {

constexpr float kPictureComes = 0.6f;  // seconds

std::string PlainText(const std::string& key) {
  return Localization::Get(key, key, false, false);
}

}  // namespace

// A card is made anew only when the layout differs from the last one; otherwise the old card is
// just filled again. The layout may hold no CrossPromoCard, so card_ is checked once more before
// Refresh.
void CrossPromoPlace::OnEnabled() {
  const auto& promotion = PartyListener::Current().promotion;
  if (!promotion || !promotion->layout) return;
  if (layout_ != promotion->layout) {
    layout_ = promotion->layout;
    if (card_) Destroy(card_->object());
    SceneObject& made = Instantiate(*layout_, &object());
    made.SetActive(true);
    card_ = made.GetInChildren<CrossPromoCard>(true);
  }
  if (card_) card_->Refresh();
}

// ---- The card

void CrossPromoCard::OnCreated() {
  if (bg) bg->loaded.Add(this, &CrossPromoCard::ShowPicture);
  // The name stands there until the logo has come.
  if (logo && textLogo)
    logo->loaded.Add(this, [this](bool isThere) { textLogo->object().SetActive(!isThere); });
}
void CrossPromoCard::OnEnabled() {
  // Kept so that OnDisabled leaves the very promotion that was joined here, even if the listener
  // has another by then.
  heard_ = PartyListener::Current().promotion;
  if (heard_) heard_->OnBgChanged.Add(this, &CrossPromoCard::ChangeBg);
}
void CrossPromoCard::OnDisabled() {
  if (heard_) heard_->OnBgChanged.Remove(this, &CrossPromoCard::ChangeBg);
  heard_ = nullptr;
}

void CrossPromoCard::Refresh() {
  const auto promotion = PartyListener::Current().promotion;
  if (!promotion) return;
  const bool hasLogo = !promotion->logoUrl.empty();
  if (textLogo) {
    // The name is shown before the logo is asked for, because the logo's arrival hides it. In the
    // other order, a logo that came at once would stand together with its name.
    textLogo->object().SetActive(true);
    textLogo->SetText(PlainText(promotion->featureName));
  }
  if (logo) {
    logo->object().SetActive(hasLogo);
    if (hasLogo) logo->ForceUpdateImgUrl(promotion->logoUrl);
  }
  if (textDescription) {
    textDescription->SetText(PlainText(promotion->description));
    textDescription->colour = OfLetters(HextoColor(promotion->descriptionColor));
  }
  if (buttonImage && !promotion->buttonImgUrl.empty())
    buttonImage->ForceUpdateImgUrl(promotion->buttonImgUrl);
  if (textButton) {
    textButton->SetText(PlainText(promotion->buttonContent));
    textButton->colour = HextoColor(promotion->textButtonColor);
    // Only a button without a picture from the party has its letters' colour passed through
    // OfLetters; over a party's picture the colour stays as written.
    if (promotion->buttonImgUrl.empty()) textButton->colour = OfLetters(textButton->colour);
  }
  ChangeBg(promotion->currentBgUrl);
  jsonAction = promotion->buttonAction;
}

// A blank address or the one already asked for changes nothing. Otherwise the old sprite moves to
// before while bg still holds it. For the first picture there is no old sprite, so before stays
// off and ShowPicture doesn't fade.
void CrossPromoCard::ChangeBg(const std::string& url) {
  if (!bg || Trim(url).empty() || url == shownUrl_) return;
  shownUrl_ = url;
  if (before) {
    before->sprite = bg->sprite;
    before->object().SetActive(bool(bg->sprite));
  }
  const auto& promotion = PartyListener::Current().promotion;
  // The promotion's loaded picture serves only if it belongs to this very address; any other
  // address goes through the web image, whose loaded event calls ShowPicture.
  if (!promotion || !promotion->currentBg || url != promotion->currentBgUrl)
    return bg->ForceUpdateImgUrl(url);
  bg->sprite = promotion->currentBg;
  ShowPicture(true);
}

// An active before means a change: bg fades in over it. Meanwhile the veil keeps the stronger of
// both shades, so letters stay readable over either picture. From 0.5 to 0.2 it stays at 0.5 and
// drops to 0.2 at the end; from 0.2 to 0.5 it is 0.5 at once. A failed load leaves all as it was.
void CrossPromoCard::ShowPicture(bool isThere) {
  if (!isThere) return;
  const float shade = VeilOver(*bg->sprite);
  const bool isChange = before && before->object().IsActive();
  const float from = veil ? veil->colour.a : 0;
  // A fade still running would go on writing bg's alpha and hide before too early.
  KillTweens(*bg);
  bg->colour.a = isChange ? 0 : 1;
  if (veil) veil->colour.a = isChange ? std::max(from, shade) : shade;
  if (!isChange) return;
  TweenNumber(*bg, 0, 1, kPictureComes, [this, shade](float share) {
    bg->colour.a = share;
    if (share < 1) return;
    before->object().SetActive(false);
    if (veil) veil->colour.a = shade;
  });
}

void CrossPromoCard::Button_OnClick() {
  // Without an action the click isn't counted either.
  if (Trim(jsonAction).empty()) return;
  ActionSystem::ActionSystem::ExecuteAction(jsonAction);
  if (const auto& promotion = PartyListener::Current().promotion)
    Utils::AnalyticsHelper::Instance().CrossPromo_Click(promotion->PartyId);
}

// ---- To be looked at

void CrossPromoCard::ShowSample() {
  // The sample takes the place of the listener's promotion for everyone who reads it. It has no
  // addresses, so the logo is hidden and the background stays.
  const auto promotion = std::make_shared<AlbumPromoFeature>();
  promotion->featureName = "LanternsParty";
  promotion->buttonContent = "LanternsPartyPlay";
  PartyListener::Current().promotion = promotion;
  Refresh();
}
void CrossPromoCard::ShowSampleLong() {
  const auto promotion = std::make_shared<AlbumPromoFeature>();
  promotion->featureName = "A very long night of lanterns over the river";
  promotion->description = "Every song of the evening, and what they say about it in the other boats";
  promotion->buttonContent = "Come and play with all of us";
  promotion->currentBgUrl = "jar:covers/default.png";
  PartyListener::Current().promotion = promotion;
  Refresh();
}
