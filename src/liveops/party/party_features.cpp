/*
 * Turns one JSON element of a party into a typed feature and runs the promotion card whose
 * pictures take turns. ReadFeature finds the kind, Read checks the members against the kind's
 * DESCRIBE block and fills them in, and ReadKind empties or replaces names and addresses that
 * don't fit. Preloads then tells what to fetch ahead. A card works from Begin to End: it loads a
 * layout and a text of picture addresses, shows the one whose turn it is and waits for the next.
 * Its callbacks share isOn_ and isPictureHere_, and they hold the card by shared_from_this, so a
 * shared_ptr has to own it.
 */
#include "liveops/party/party_features.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/time/time_manager.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "home/asset_name.h"
#include "liveops/party/party_constants.h"

using namespace LiveOp::PartySystem;

DESCRIBE(PartyBundle) {
  field("bundleName", &PartyBundle::bundleName);
  field("targetToReplace", &PartyBundle::targetToReplace);
}
DESCRIBE(AlbumFeature) {
  field("displayNameLocId", &AlbumFeature::displayNameLocId);
  field("displayDescriptionLocId", &AlbumFeature::displayDescriptionLocId);
  field("coverSquareUrl", &AlbumFeature::coverSquareUrl);
  field("coverSlantUrl", &AlbumFeature::coverSlantUrl);
  field("backgroundUrl", &AlbumFeature::backgroundUrl);
  field("backgroundSpecialUrl", &AlbumFeature::backgroundSpecialUrl);
  field("playlistId", &AlbumFeature::playlistId);
  field("position", &AlbumFeature::position);
}
DESCRIBE(AlbumPromoFeature) {
  using Card = AlbumPromoFeature;
  field("logoUrl", &Card::logoUrl);
  field("featureName", &Card::featureName);
  field("description", &Card::description);
  field("buttonImgUrl", &Card::buttonImgUrl);
  field("buttonContent", &Card::buttonContent);
  field("buttonAction", &Card::buttonAction);
  // The key in the file differs from the member, because the address leads to a text that lists
  // pictures and not to a picture. startAt and PartyId aren't described here, so Read leaves them
  // alone; startAt has to be set before Begin, as the turns are counted from it.
  field("listBackgroundUrl", &Card::backgroundUrl);
  field("backgroundCycleTime", &Card::backgroundCycleTime);
  field("position", &Card::position);
  field("layoutType", &Card::layoutType);
  field("descriptionColor", &Card::descriptionColor);
  field("textButtonColor", &Card::textButtonColor);
}
DESCRIBE(APFeature) {
  field("themeBundleName", &APFeature::themeBundleName);
  field("tileBundleName", &APFeature::tileBundleName);
  field("moodBundleName", &APFeature::moodBundleName);
}
DESCRIBE(LoadingFeature) {
  field("loadingUrl", &LoadingFeature::loadingUrl);
  field("indicatorUrl", &LoadingFeature::indicatorUrl);
}
DESCRIBE(MainMenuFeature) {
  using Menu = MainMenuFeature;
  field("backgroundUrl", &Menu::backgroundUrl);
  field("headerImageURL", &Menu::headerImageURL);
  field("colorHexCode", &Menu::colorHexCode);
  field("colorButtonOnHexCode", &Menu::colorButtonOnHexCode);
  field("colorButtonOffHexCode", &Menu::colorButtonOffHexCode);
  field("sceneVfxBundle", &Menu::sceneVfxBundle);
  field("buttonPlayDecorImageUrl", &Menu::buttonPlayDecorImageUrl);
}
DESCRIBE(ResultFeature) {
  field("backgroundUrl", &ResultFeature::backgroundUrl);
}
DESCRIBE(SfxFeature) {
  field("soundPlayClickUrl", &SfxFeature::soundPlayClickUrl);
  field("bgmLoadingUrl", &SfxFeature::bgmLoadingUrl);
}
DESCRIBE(SongOfTheDayFeature) {
  using Day = SongOfTheDayFeature;
  // Two member pointers reach into the nested sotd, so the file can stay flat while the values
  // land in the struct that the session is given. The songs aren't described: they come later,
  // from the playlist.
  field("logoUrl", &Day::sotd, &SOTDFeature::logoUrl);
  field("playlistId", &Day::playlistId);
  field("position", &Day::sotd, &SOTDFeature::position);
  field("countdown", &Day::sotd, &SOTDFeature::countdown);
  field("featureName", &Day::sotd, &SOTDFeature::featureName);
  field("albumName", &Day::albumName);
  field("bgColorSOTD", &Day::sotd, &SOTDFeature::bgColorSOTD);
  field("bgColorRefresh", &Day::sotd, &SOTDFeature::bgColorRefresh);
  field("bgColorLogo", &Day::sotd, &SOTDFeature::bgColorLogo);
  field("textColorSOTD", &Day::sotd, &SOTDFeature::textColorSOTD);
  field("textColorRefresh", &Day::sotd, &SOTDFeature::textColorRefresh);
  field("textColorLogo", &Day::sotd, &SOTDFeature::textColorLogo);
  field("textLogo", &Day::sotd, &SOTDFeature::textLogo);
}

namespace {

using PropertyType = PreloadProperty::PropertyType;

std::vector<PreloadProperty> Images(std::initializer_list<std::string> urls) {
  std::vector<PreloadProperty> images;
  // Empty addresses are passed on as they are; PartyListener::Fetch skips them.
  for (const std::string& url : urls) images.push_back({PropertyType::Image, url});
  return images;
}

// Names become paths, and addresses are asked: what isn't fit for that counts as left out.
void KeepName(std::string& name, bool mayHaveFolders = true) {
  name = Trim(name);
  // An empty name is fine and gives no warning. With mayHaveFolders false, a name with a folder in
  // it is refused too.
  if (name.empty() || IsAssetName(name, mayHaveFolders)) return;
  LogWarning("A party can't have a bundle of this name: " + name);
  name.clear();
}
bool IsPartyAddress(std::string_view url) {
  return url.starts_with("https://") || url.starts_with("http://") || url.starts_with("jar:");
}
void KeepAddress(std::string& url) {
  url = Trim(url);
  if (url.empty() || IsPartyAddress(url)) return;
  LogWarning("A party can't use this address: " + url);
  url.clear();
}

// Reads the members that the feature has, in any letter case. Each has to be of its type.
template <class T>
FeaturePtr Read(const Json& element) {
  const auto feature = std::make_shared<T>();
  Json fitting = Json::Object();
  for (const auto& [name, value] : element.members()) {
    const Field* const field = TypeInfo::Of<T>()->FindField(name, true);
    // Unknown members are skipped, so a newer file can still be read; "type" and "listBundles"
    // pass by here as well and are read by ReadFeature. A null leaves the member at its default.
    if (!field || value.IsNull()) continue;
    const bool isText = field->type->kind == ValueType::Kind::Text;
    // What isn't text has to be a whole number that survives the cast to 32 bits: 3000000000 would
    // become -1294967296, differs from itself and is refused instead of being cut.
    if (isText ? !value.IsText() : value.kind() != Json::Kind::Int || int32_t(value.AsInt()) != value.AsInt())
      throw std::runtime_error("\"" + name + "\" is no " + (isText ? "text" : "whole number"));
    // Stored under the described name, so that ReadJson finds the member whatever its letter case
    // was in the file.
    fitting.Set(field->name, value);
  }
  ReadJson(fitting, *feature);
  return feature;
}

// A wrong type of member or an unknown kind throws, while an unfit name or address is only
// emptied, so one bad picture doesn't cost the whole feature. The static casts hold because
// Read<T> makes a T. A new kind needs its branch here, its DESCRIBE block and, if it has something
// to fetch, its Preloads.
FeaturePtr ReadKind(const std::string& type, const Json& element) {
  if (type == PartyConstants::TypeAlbum) {
    const auto album = std::static_pointer_cast<AlbumFeature>(Read<AlbumFeature>(element));
    for (std::string* url :
         {&album->coverSquareUrl, &album->coverSlantUrl, &album->backgroundUrl, &album->backgroundSpecialUrl})
      KeepAddress(*url);
    return album;
  }
  if (type == PartyConstants::TypeCrossPromo) {
    const auto card = std::static_pointer_cast<AlbumPromoFeature>(Read<AlbumPromoFeature>(element));
    for (std::string* url : {&card->logoUrl, &card->buttonImgUrl, &card->backgroundUrl}) KeepAddress(*url);
    // The layout is loaded as a bundle by this name. If it ends up empty, Begin takes
    // kUsualLayout.
    KeepName(card->layoutType);
    return card;
  }
  if (type == PartyConstants::TypeAP) {
    const auto play = std::static_pointer_cast<APFeature>(Read<APFeature>(element));
    for (std::string* name : {&play->themeBundleName, &play->tileBundleName, &play->moodBundleName})
      KeepName(*name, false);
    // The defaults come after KeepName, so that a refused name gets one just like a missing name.
    // All three are handed out together as the party's cosmetics.
    if (play->themeBundleName.empty())
      play->themeBundleName = Norq::GameConfig::GameConfigManager::Shared().GameInfo->DefaultTheme();
    if (play->tileBundleName.empty()) play->tileBundleName = "default";
    if (play->moodBundleName.empty()) play->moodBundleName = "default";
    return play;
  }
  if (type == PartyConstants::TypeLoading) {
    const auto loading = std::static_pointer_cast<LoadingFeature>(Read<LoadingFeature>(element));
    KeepAddress(loading->loadingUrl), KeepAddress(loading->indicatorUrl);
    return loading;
  }
  if (type == PartyConstants::TypeMainMenu) {
    const auto menu = std::static_pointer_cast<MainMenuFeature>(Read<MainMenuFeature>(element));
    for (std::string* url : {&menu->backgroundUrl, &menu->headerImageURL, &menu->buttonPlayDecorImageUrl})
      KeepAddress(*url);
    KeepName(menu->sceneVfxBundle);
    return menu;
  }
  if (type == PartyConstants::TypeResult) {
    const auto result = std::static_pointer_cast<ResultFeature>(Read<ResultFeature>(element));
    KeepAddress(result->backgroundUrl);
    return result;
  }
  if (type == PartyConstants::TypeSfx) {
    const auto sounds = std::static_pointer_cast<SfxFeature>(Read<SfxFeature>(element));
    KeepAddress(sounds->soundPlayClickUrl), KeepAddress(sounds->bgmLoadingUrl);
    return sounds;
  }
  if (type == PartyConstants::TypeSOTD) {
    const auto day = std::static_pointer_cast<SongOfTheDayFeature>(Read<SongOfTheDayFeature>(element));
    KeepAddress(day->sotd.logoUrl);
    return day;
  }
  throw std::runtime_error("there is no feature of type \"" + type + "\"");
}

}  // namespace

FeaturePtr LiveOp::PartySystem::ReadFeature(const Json& element) {
  const Json* const type = element.Find("type");
  if (!type || !type->IsText()) throw std::runtime_error("a feature has no type");
  FeaturePtr feature = ReadKind(type->AsText(), element);
  // Set here because the kinds don't describe "type", so Read doesn't fill it in.
  feature->type = type->AsText();
  const Json& bundles = element["listBundles"];
  // Null passes and gives a feature without bundles; anything else that is no array fails the
  // whole feature.
  if (!bundles.IsNull() && !bundles.IsArray()) throw std::runtime_error("\"listBundles\" is no list");
  for (const Json& one : bundles.items()) {
    for (const char* const member : {"bundleName", "targetToReplace"}) {
      // Checked before ReadJson, so that the error can name the member. Null is allowed and leaves
      // the text empty.
      if (!one[member].IsText() && !one[member].IsNull())
        throw std::runtime_error("\"" + std::string(member) + "\" is no text");
    }
    const auto bundle = std::make_shared<PartyBundle>();
    ReadJson(one, *bundle);
    // A bundle whose name is refused still joins the list, with an empty name.
    KeepName(bundle->bundleName);
    feature->listBundles.push_back(bundle);
  }
  return feature;
}

// ---- What is fetched ahead

std::vector<PreloadProperty> AlbumFeature::Preloads() const {
  return Images({coverSquareUrl, coverSlantUrl, backgroundUrl, backgroundSpecialUrl});
}
std::vector<PreloadProperty> AlbumPromoFeature::Preloads() const {
  // backgroundUrl is left out on purpose: it leads to a text, which would fail the picture check
  // in PartyListener::Fetch. TakeTurn loads it itself.
  return Images({logoUrl, buttonImgUrl});
}
std::vector<PreloadProperty> LoadingFeature::Preloads() const {
  return Images({loadingUrl, indicatorUrl});
}
std::vector<PreloadProperty> MainMenuFeature::Preloads() const {
  std::vector<PreloadProperty> all = Images({backgroundUrl, headerImageURL, buttonPlayDecorImageUrl});
  // The effect is a bundle name and not an address, so it needs its own type to be loaded as a
  // template.
  all.push_back({PropertyType::Bundle, sceneVfxBundle});
  return all;
}
std::vector<PreloadProperty> ResultFeature::Preloads() const {
  return Images({backgroundUrl});
}
std::vector<PreloadProperty> SfxFeature::Preloads() const {
  return {{PropertyType::Audio, soundPlayClickUrl}, {PropertyType::Audio, bgmLoadingUrl}};
}
std::vector<PreloadProperty> SongOfTheDayFeature::Preloads() const {
  return Images({sotd.logoUrl});
}

// ---- The card and its pictures

AlbumPromoFeature::Turn AlbumPromoFeature::TurnAt(double secondsSinceStart, int cycle, size_t count) {
  // Without a cycle or pictures there is nothing to change: index 0, and 0 seconds left.
  if (cycle < 1 || count == 0) return {};
  // With a cycle of 10 and 3 pictures, second 25 gives ceil(2.5) - 1 = 2, so index 2 with 30 - 25
  // = 5 seconds left; second 35 gives turn 3, which wraps to index 0. Second 20 exactly still
  // belongs to turn 1 with 0 left. Before the start the maximum holds turn 0: second -5 has 15
  // left.
  const double turn = std::max(std::ceil(secondsSinceStart / cycle) - 1, 0.0);
  return {size_t(std::fmod(turn, double(count))), (turn + 1) * cycle - secondsSinceStart};
}

void AlbumPromoFeature::Begin() {
  // Has to come before TakeTurn, which does nothing while the card is off.
  isOn_ = true;
  // A card without a background has no picture to wait for, so only the layout decides whether it
  // is ready.
  isPictureHere_ = backgroundUrl.empty();
  LoadLayout(layoutType.empty() ? kUsualLayout : layoutType);
  TakeTurn();
}
void AlbumPromoFeature::End() {
  // Stopping next_ ends a wait, and the flag ends a turn whose text is still loading.
  isOn_ = false;
  next_.Stop();
}

void AlbumPromoFeature::LoadLayout(const std::string& name) {
  Resources2::Load_AssetBundle<Template>(name)
      .Set_OnComplete([self = shared_from_this()](const Ref<Template>& loaded) { self->layout = loaded; })
      .Set_OnError([self = shared_from_this(), name](const std::string&) {
        // Falls back once. If the usual layout fails too, nothing more is tried, and a card that
        // has no layout yet stays unready.
        if (name != kUsualLayout) self->LoadLayout(kUsualLayout);
      });
}

void AlbumPromoFeature::TakeTurn() {
  // Asked at each turn, so the text is loaded again each time and not kept in the card.
  if (!isOn_ || backgroundUrl.empty()) return;
  const auto take = [self = shared_from_this()](const std::string& text) {
    // The party may have ended while the text was loading; without this the turns would start
    // again.
    if (!self->isOn_) return;
    const std::vector<std::string> pictures = Split(text, '\n');
    const double since = TimeManager::Instance()->GameTime().SecondsSince(self->startAt);
    const Turn turn = TurnAt(since, self->backgroundCycleTime, pictures.size());
    // TurnAt keeps the index below the number of lines. Trimming drops a carriage return at the
    // end of a line. An address that KeepAddress then empties makes Show put up no picture for
    // this turn.
    std::string url(Trim(pictures[turn.index]));
    KeepAddress(url);
    self->Show(url);
    if (self->backgroundCycleTime < 1) return;
    self->AwaitTurn(TimeManager::Instance()->GameTime().AddSeconds(turn.left));
  };
  Resources2::Load_WebCache<std::string>(backgroundUrl)
      .PreferWebContent()
      .Set_OnError([self = shared_from_this()](const std::string&) { self->isPictureHere_ = true; })
      .Set_OnComplete(take);
}

// It looks at the date now and then: the device may sleep meanwhile.
void AlbumPromoFeature::AwaitTurn(LocalTime begins) {
  constexpr double kLooks = 60;  // seconds
  // With 150 seconds left it waits 60, then 60, then the last 30, and only then takes the turn. If
  // the clock has already passed the moment, left is negative, the wait is 0 and the turn is taken
  // at once.
  const double left = begins.SecondsSince(TimeManager::Instance()->GameTime());
  // The call holds the card weakly: the card owns next_, so a strong pointer here would have the
  // two keep each other alive.
  next_ =
      CallLater(std::clamp(left, 0.0, kLooks), [weak = weak_from_this(), begins, isLast = left <= kLooks] {
        const auto self = weak.lock();
        if (self) isLast ? self->TakeTurn() : self->AwaitTurn(begins);
      });
}

// Once the picture is there, so that no card comes without it; one that can't be had isn't waited for.
void AlbumPromoFeature::Show(const std::string& url) {
  const auto show = [self = shared_from_this(), url](const Ref<Sprite>& picture) {
    self->isPictureHere_ = true;
    // Picture and address are set before the event, so that a handler already finds the new ones
    // in the card.
    self->currentBg = picture;
    self->currentBgUrl = url;
    self->OnBgChanged(url);
  };
  if (url.empty()) return show({});
  // A picture that the factory already has is shown at once, without a load.
  if (ImageFactory::Contains(url)) return show(ImageFactory::GetWithoutCheck(url));
  // If the load fails, the card only stops waiting: currentBg stays as it was and no change is
  // announced.
  Resources2::Load_WebCache<Texture>(url)
      .Set_GlobalId(url)
      .Set_OnError([self = shared_from_this()](const std::string&) { self->isPictureHere_ = true; })
      .Set_OnComplete(
          [show, url](const Ref<Texture>& picture) { show(ImageFactory::TryGetSprite(url, *picture)); });
}
