/*
 * Puts a party's effect and background on home whenever the component is enabled and a party is
 * reported. The effect comes from an asset bundle and is kept once made, while the background is
 * asked for at each enabling. Both arrive later in callbacks, which check again whether they are
 * still wanted.
 */
#include "actions/home_questions.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "engine/ui/graphic.h"
#include "home/asset_name.h"
#include "ui/hex_colour.h"

// Dresses home for a party that is on.
class PartyDress : public Component {
 public:
  Ref<Image> background, bottomImg;
  Ref<SceneObject> vfxParent;

  void OnEnabled() override;

 private:
  void LoadEffect(const std::string& bundle);
  void LoadBackground(const std::string& url);
  Ref<SceneObject> effect_;
};

DESCRIBE(PartyDress) {
  field("background", &PartyDress::background);
  field("bottomImg", &PartyDress::bottomImg);
  field("vfxParent", &PartyDress::vfxParent).Required();
}

void PartyDress::OnEnabled() {
  const std::optional<PartyOfHome> party = AskedByHome().party();
  if (!party) return;
  if (!party->sceneVfxBundle.empty() && !effect_) LoadEffect(party->sceneVfxBundle);
  // Without a background the bottom image keeps its colour too.
  if (party->backgroundUrl.empty()) return;
  LoadBackground(party->backgroundUrl);
  if (bottomImg) bottomImg->colour = HextoColor(party->colorHexCode);
}

void PartyDress::LoadEffect(const std::string& bundle) {
  if (!IsAssetName(bundle, true)) return LogError("A party can't have this effect: " + bundle);
  Resources2::Load_AssetBundle<Template>(bundle).Set_OnComplete(this, [this](const Ref<Template>& loaded) {
    // Enabling twice before the bundle arrives starts two loads; the later one finds effect_ set
    // and adds nothing.
    if (!loaded || effect_) return;
    effect_ = Instantiate(*loaded, vfxParent.Get());
    effect_->SetLocalScale(1);
    effect_->SetActive(true);
  });
}

void PartyDress::LoadBackground(const std::string& url) {
  Resources2::Load_WebCache<Texture>(url).Set_OnComplete(this, [this, url](const Ref<Texture>& texture) {
    if (!texture) return;
    // Nothing would hold the texture without an image to show it.
    if (!background) return DestroyAsset(*texture);
    background->sprite = ImageFactory::TryGetSprite(url, *texture);
  });
}
