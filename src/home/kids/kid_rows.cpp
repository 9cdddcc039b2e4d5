/*
 * Fills the child's part of the discovery tab: a greeting that follows the name, and rows drawn as
 * one picture each. InitData hands a row its model, and Refresh builds the card from a template
 * named after the row's kind. A click is logged, then opens a list of songs or an album through
 * _layout.
 */
#include "home/kids/kid_rows.h"

#include "cards/songs_of_rows.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/text/localization.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "home/kids/kid_mode_event_tracking.h"
#include "playerdata/player_data_service.h"

DESCRIBE(HelloKidDiscovery) {
  field("kidName", &HelloKidDiscovery::kidName).Required();
}
DESCRIBE(KidDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
  method("OnPlaylistClicked", &KidDiscoveryScrollview::OnPlaylistClicked);
}

namespace {

constexpr float kShownSize = 0.5f;  // of the picture as it is drawn

}  // namespace

void HelloKidDiscovery::ApplyKidName() {
  kidName->SetPlainText("Hi " + Profile().kidProfileName);
}
void HelloKidDiscovery::OnCreated() {
  MessageBus::Subscribe(MessageBusType::OnSetKidModeName, this, &HelloKidDiscovery::OnSetKidModeName);
  // Shows the name already stored; the message only tells of later changes.
  ApplyKidName();
}

void KidDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  // After the base has been given the model, as Refresh reads _data at once.
  Refresh();
}

void KidDiscoveryScrollview::Refresh() {
  // The card is built once. The flag is set before loading, so a missing template isn't tried
  // again by a later Refresh.
  if (std::exchange(isInit, true)) return;
  const std::string name = ToLower(EnumName(E_DISCOVERY(_data->id)));
  // A row whose kind is named KID_POP loads templates/Prefabs/kid_pop.
  const Ref<Template> picture = LoadResource<Template>("templates/Prefabs/" + name);
  if (!picture) return LogError("No picture for the row " + name);
  SceneObject& card = Instantiate(*picture, &object());
  card.SetLocalScale(kShownSize);
  RectOf(card).position = {};
  title = card.GetInChildren<TextOrv>();
  title->SetText(Localization::Get(_data->localized));
}

void KidDiscoveryScrollview::OnPlaylistClicked() {
  const auto kind = E_DISCOVERY(_data->id);
  KidModeEventTracking::LogDiscoverPlaylistClick(kind);
  using List = BackupSongListDiscovery;
  const auto open = [this](int type, std::vector<SongRow> songs) {
    const std::string name = Localization::Get(_data->localized, _data->name, false, false);
    LayoutDiscovery::Choose(_data, name, 0);
    _layout->ShowSongList({.title = name, .typePlayed = type, .data = std::move(songs)});
  };
  // Recent and favourite songs are gathered at the click; the other kinds need an album with the
  // row's packid, or just log an error.
  if (kind == E_DISCOVERY::KID_RECENTLY)
    return open(List::kRecent, SongsOfRow(E_DISCOVERY::RECENTLY_PLAY, 0));
  if (kind == E_DISCOVERY::KID_FAVORITE) return open(List::kFavourites, FavouriteSongs());
  const auto& albums = ConfigManager::Instance()->configSongPack;
  const auto album = albums ? albums->GetPackById(_data->packid) : nullptr;
  if (!album) return LogError("xxx not exist playlist: " + std::string(EnumName(kind)));
  _layout->ShowAlbum(album, 0, _data);
}
