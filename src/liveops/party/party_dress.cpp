#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "engine/draw/painter.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "liveops/party/party_listener.h"
#include "liveops/party/party_veil.h"
#include "ui/hex_colour.h"

using namespace LiveOp::PartySystem;

// The party's pictures that screens take.
enum class PartyPlace : int32_t { Room, Header, PlayButton, Result };

// Stands on a web picture, which it fills while a party has one for this place and the device has it.
// Otherwise there is nothing to see.
class PartyPicture : public Component {
 public:
  PartyPlace place = PartyPlace::Room;
  Ref<Image> veil;  // between the picture and letters

  void OnCreated() override;
  void OnEnabled() override;

 private:
  std::string Address() const;
  void Appear(bool isThere);
  bool isLate_ = false;
};

// Gives home the party's colour and its effects.
class PartyDress : public Component {
 public:
  std::vector<Ref<Image>> bar;
  Ref<SceneObject> vfxParent;

  void OnEnabled() override;

 private:
  Ref<SceneObject> effect_;
};

// Shows the effects below it between the interface's pictures, where cameras alone would draw them behind
// all.
class EffectsInInterface : public Graphic {
 public:
  void Draw(Painter& painter, const Affine& place, float alpha) override;
  Vec2 PreferredSize() override { return {}; }
};

DESCRIBE_ENUM(PartyPlace) {
  value("Room", PartyPlace::Room);
  value("Header", PartyPlace::Header);
  value("PlayButton", PartyPlace::PlayButton);
  value("Result", PartyPlace::Result);
}
DESCRIBE(PartyPicture) {
  field("place", &PartyPicture::place);
  field("veil", &PartyPicture::veil);
}
DESCRIBE(EffectsInInterface) {}
DESCRIBE(PartyDress) {
  field("bar", &PartyDress::bar);
  field("vfxParent", &PartyDress::vfxParent).Required();
}

namespace {
constexpr float kComes = 0.25f;     // seconds
constexpr int kBehindRoom = -1000;  // a sorting order
}  // namespace

// ---- Pictures

std::string PartyPicture::Address() const {
  const PartyListener::Look& now = PartyListener::Current();
  if (place == PartyPlace::Result) return now.result ? now.result->backgroundUrl : "";
  if (!now.menu) return "";
  return place == PartyPlace::Room     ? now.menu->backgroundUrl
         : place == PartyPlace::Header ? now.menu->headerImageURL
                                       : now.menu->buttonPlayDecorImageUrl;
}

void PartyPicture::OnCreated() {
  object().Get<LoadWebImage>()->loaded.Add(this, &PartyPicture::Appear);
}

void PartyPicture::OnEnabled() {
  // On a wide screen a header's column ends before the screen does.
  if (const Ref<Canvas> canvas = object().GetInParents<Canvas>(); canvas && place == PartyPlace::Header)
    RectOf(object()).SetWidth(RectOf(canvas->object()).Width());
  const std::string address = Address();
  LoadWebImage& picture = *object().Get<LoadWebImage>();
  if (veil && !picture.sprite) veil->colour.a = 0;
  isLate_ = false;
  picture.SetAddress(PartyListener::IsDataCached(address) ? address : "");
  isLate_ = true;
}

// A screen that opens with its picture has it at once.
void PartyPicture::Appear(bool isThere) {
  LoadWebImage& picture = *object().Get<LoadWebImage>();
  const float shade = veil && isThere ? VeilOver(*picture.sprite) : 0;
  if (!isThere || !isLate_) {
    if (veil) veil->colour.a = shade;
    return;
  }
  TweenNumber(*this, 0, 1, kComes, [this, &picture, shade](float share) {
    picture.colour.a = share;
    if (veil) veil->colour.a = shade * share;
  });
}

// ---- Home

void PartyDress::OnEnabled() {
  const auto& menu = PartyListener::Current().menu;
  if (!menu) return;
  if (!menu->colorHexCode.empty()) {
    for (const Ref<Image>& part : bar) part->colour = BehindLetters(HextoColor(menu->colorHexCode));
  }
  if (menu->sceneVfxBundle.empty() || effect_) return;
  Resources2::Load_AssetBundle<Template>(menu->sceneVfxBundle)
      .Set_OnComplete(this, [this](const Ref<Template>& loaded) {
        if (!loaded || effect_) return;
        effect_ = Instantiate(*loaded, vfxParent.Get());
        effect_->SetLocalScale(1);
        for (Renderer* part : effect_->GetAllInChildren<Renderer>(true)) part->sortingOrder = kBehindRoom;
        effect_->SetActive(true);
      });
}

void EffectsInInterface::Draw(Painter& painter, const Affine&, float alpha) {
  if (alpha < 0.5f) return;  // effects have no half
  for (Renderer* part : object().GetAllInChildren<Renderer>()) {
    if (part->IsActing()) part->Draw(painter, WorldAffine(part->object()));
  }
}
