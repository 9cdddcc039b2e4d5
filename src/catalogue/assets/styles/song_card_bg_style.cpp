/*
 * Finds the style that a song card wears and puts it on, at once or when its picture has loaded.
 * StyleOf takes the id from the song's row or from the closest theme. BGStyleLoader takes an id,
 * brings back the card's own look and hands over to ApplyStyle. A load may end after the card has
 * gone on to another id, so late callbacks check that theirs still holds before they touch the
 * card.
 */
#include "catalogue/assets/styles/song_card_bg_style.h"

#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/assets/settings_asset.h"

using BGStyleInfo = SongCard_BGStyle::BGStyleInfo;

DESCRIBE(BGStyleInfo) {
  field("id", &BGStyleInfo::id);
  field("url", &BGStyleInfo::url);
  field("sprite", &BGStyleInfo::sprite);
  field("connerColor", &BGStyleInfo::connerColor);
}
DESCRIBE(BackgroundSongItem) {
  field("name", &BackgroundSongItem::name);
  field("bgStyleId", &BackgroundSongItem::bgStyleId);
  field("songId", &BackgroundSongItem::songId);
  field("packId", &BackgroundSongItem::packId);
  field("songType", &BackgroundSongItem::songType);
}
DESCRIBE(SongCard_BGStyle) {
  field("listStyle", &SongCard_BGStyle::listStyle);
  field("themesPopular", &SongCard_BGStyle::themesPopular);
}
DESCRIBE(BGStyleLoader) {
  property("id", &BGStyleLoader::id, &BGStyleLoader::SetId);
  property("idCorner", &BGStyleLoader::idCorner, &BGStyleLoader::SetIdCorner);
  field("uiGradient", &BGStyleLoader::uiGradient);
  field("img", &BGStyleLoader::img);
  field("imgCorner", &BGStyleLoader::imgCorner);
  field("secondTexts", &BGStyleLoader::secondTexts);
}

namespace {

constexpr Colour kTextOnColours{0.84f, 0.81f, 0.92f};

void ShowOnCard(Image& image, const Ref<Sprite>& sprite) {
  image.sprite = sprite;
  image.colour = {};
}

}  // namespace

SongCard_BGStyle* SongCard_BGStyle::Api() {
  return SettingsAsset<SongCard_BGStyle>("SongCard_BGStyle");
}

bool BackgroundSongItem::Fits(const ConfigSongDataItem& song) const {
  return (songId < 0 || songId == song.id) && (packId == 0 || packId == song.packid) &&
         (songType == SongTypes::NONE || songType == song.Types_S());
}

std::string SongCard_BGStyle::StyleOf(const ConfigSongDataItem& song) {
  const SongCard_BGStyle* const styles = Api();
  if (!song.bgitemsongurl.empty() || !styles) return song.bgitemsongurl;
  const BackgroundSongItem* best = nullptr;
  for (const BackgroundSongItem& theme : styles->themesPopular) {
    // A theme for an album and a kind scores 2 + 1 = 3 and loses to one for the song itself with
    // 4. Among equals the earlier one stays, since only a higher score replaces it.
    if (theme.Fits(song) && (!best || theme.Closeness() > best->Closeness())) best = &theme;
  }
  return best ? best->bgStyleId : "";
}

void SongCard_BGStyle::ApplyStyle(CornerGradient* gradient, Image* image, const std::string& id,
                                  std::function<bool()> isWanted) {
  // The corners of an earlier style go first, or they would go on tinting a picture put on below.
  // This happens for an empty or unknown id as well.
  if (gradient) gradient->Switch(false, image);
  if (!gradient || !image || id.empty()) return;
  const Ref<Image> target = image;
  if (id.find("http") != id.npos) {
    Resources2::Load_WebCache<Texture>(id).Set_GlobalId(id).Set_OnComplete([=](const Ref<Texture>& texture) {
      const Ref<Sprite> sprite = ImageFactory::TryGetSprite(id, *texture);
      if (!target || !isWanted()) return;
      target->SetEnabled(true);
      ShowOnCard(*target, sprite);
    });
    return;
  }
  const auto style = std::ranges::find(listStyle, id, &BGStyleInfo::id);
  if (style == listStyle.end()) return;
  if (style->url.empty()) {
    gradient->Set(style->connerColor);
    gradient->Switch(true, image);
  } else if (style->sprite) {
    ShowOnCard(*image, style->sprite);
  } else {
    // The callback keeps the place in the list and asks Api() again, so it holds no iterator while
    // the bundle loads. The sprite is stored even if this card no longer wants it: the next card
    // with this style then takes the branch above and needs no load.
    const size_t place = size_t(style - listStyle.begin());
    Resources2::Load_AssetBundle<Sprite>(style->url).Set_OnComplete([=](const Ref<Sprite>& sprite) {
      Api()->listStyle[place].sprite = sprite;
      if (target && isWanted()) ShowOnCard(*target, sprite);
    });
  }
}

void BGStyleLoader::SetId(std::string_view id) {
  // From no id to no id there is nothing to undo. The same id given twice does dress the card
  // again.
  if (id.empty() && id_.empty()) return;
  id_ = id;
  Refresh();
}

void BGStyleLoader::Refresh() {
  // isDressed_ still tells of the last call here, so it may change only after this choice. If the
  // look were taken from a dressed card, the style's picture would pass for the card's own and
  // could not be undone.
  if (img && isDressed_) {
    img->sprite = own_;
    img->colour = ownColour_;
  } else if (img) {
    own_ = img->sprite;
    ownColour_ = img->colour;
    if (!secondTexts.empty()) ownTextColour_ = secondTexts[0]->colour;
  }
  isDressed_ = img && !id_.empty();
  for (const Ref<Label>& text : secondTexts) text->colour = isDressed_ ? kTextOnColours : ownTextColour_;
  SongCard_BGStyle* const styles = SongCard_BGStyle::Api();
  if (!styles) return;
  // Holds a copy of the id as it is now. If the card goes from "a" to "b" while the picture of "a"
  // loads, the comparison fails and that picture is dropped.
  const auto isWanted = [self = Ref<BGStyleLoader>(this), id = id_] { return self && self->id_ == id; };
  styles->ApplyStyle(uiGradient.Get(), img.Get(), id_, isWanted);
}

void BGStyleLoader::SetIdCorner(std::string_view link) {
  cornerId_ = link;
  RefreshCornerImg();
}

void BGStyleLoader::RefreshCornerImg() {
  if (!imgCorner) return;
  if (cornerId_.empty()) return imgCorner->object().SetActive(false);
  Resources2::Load_WebCache<Texture>(cornerId_).Set_GlobalId(cornerId_).Set_OnComplete(
      this, [this, link = cornerId_](const Ref<Texture>& texture) {
        const Ref<Sprite> sprite = ImageFactory::TryGetSprite(link, *texture);
        if (!imgCorner || cornerId_ != link) return;
        imgCorner->sprite = sprite;
        imgCorner->SetNativeSize();
        // Brings badges of different sizes to one height: a texture 54 high gets the scale 27 / 54
        // = 0.5.
        imgCorner->object().SetLocalScale(sizeYCorner / float(texture->height()));
        imgCorner->object().SetActive(true);
        imgCorner->colour = {};
      });
}

// cornerId_ stays, but enabling the card doesn't bring the badge back by itself. SetIdCorner does,
// even with the same link.
void BGStyleLoader::OnDisabled() {
  if (imgCorner) imgCorner->object().SetActive(false);
}
