/*
 * Fills a row of the discovery tab with playlists, the player's own or the persistent ones, and
 * opens what is tapped. Refresh rebuilds the cards from Cards(), cut to the row's limit, when the
 * row is filled or enabled, a playlist changes or the player's data was synced. In the own row a
 * null playlist comes first; it travels through SetData to its card, where it stands for making a
 * new one.
 */
#include "discovery/playlists/playlist_discovery.h"

#include "analytics/analytics_helper.h"
#include "catalogue/assets/load_web_image.h"
#include "config/text/localization.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "playlists/model/playlist_event_tracking.h"
#include "session/song_location.h"

DESCRIBE(Orvane::Playlist::UI::PlaylistGridView) {
  using Card = Orvane::Playlist::UI::PlaylistGridView;
  field("title", &Card::title).Required();
  field("quantity", &Card::quantity).Required();
  field("icon", &Card::icon).Required();
  field("plus", &Card::plus).Required();
  method("Button_OnClick", &Card::Button_OnClick);
}
DESCRIBE(Orvane::Playlist::UI::PlaylistDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
}

namespace Orvane::Playlist::UI {
namespace {

// Up to this many playlists the button for all of them stays hidden; the card for a new one is not
// counted.
constexpr size_t kPlaylistsWithoutGrid = 3;

}  // namespace

// ---- A card

void PlaylistGridView::SetData(std::shared_ptr<Playlist> playlist, Ref<LayoutDiscovery> layout,
                               BaseDiscoveryScrollview::Model model) {
  // The base keeps the playlist as _data. The argument has been moved from, so only _data is read
  // below.
  BaseDiscoveryItem::SetData(std::move(playlist), layout, std::move(model));
  plus->SetActive(!_data);
  icon->object().SetActive(bool(_data));
  quantity->object().SetActive(_data && !_data->IsPersistent);
  title->SetPlainText(_data ? _data->name : Localization::Get("1391"));
  if (!_data) return;
  quantity->SetText(std::to_string(_data->songIds.size()) + "/" +
                    std::to_string(PlaylistManager::Instance()->limitSongsPerPlaylist));
  icon->UpdateImageURL(PlaylistManager::WidecardOf(*_data));
}

void PlaylistGridView::Button_OnClick() {
  if (_data) {
    PlaylistDiscoveryScrollview::Open(_data->id);
    if (_model)
      songLocation().SetDiscoverySubLoc(SongLocation::DiscoveryRow{_model->pos, _model->name}, "", 0);
    return;
  }
  using Tracking = PlaylistEventTracking;
  // Kept beyond this call, since CreatePlaylistViewController logs it again once the playlist is
  // made.
  std::string& location = songLocation().createPlaylistLocation;
  location = Tracking::Name(_model ? Tracking::Location::discovery : Tracking::Location::playlist_category);
  Tracking::LogCreatePlaylistClick(location, "");
  // Null for a card outside such a row, and the row may go while the name is typed, so it is
  // tested when the answer comes.
  const Ref row = object().GetInParents<PlaylistDiscoveryScrollview>();
  CreatePlaylistViewController::Create("", "", "", [row](bool isMade, const std::string&) {
    if (isMade && row) row->OnSeeAllClicked();
  });
}

// ---- The row

std::vector<std::shared_ptr<Playlist>> PlaylistDiscoveryScrollview::Cards(E_DISCOVERY kind) {
  const PlaylistManager& lists = *PlaylistManager::Instance();
  if (kind == E_DISCOVERY::PLAYLIST_FOR_YOU) return lists.PersistentPlaylists();
  std::vector<std::shared_ptr<Playlist>> own = lists.Playlists();
  // own is a copy, so the manager's list gets no null.
  own.insert(own.begin(), nullptr);
  return own;
}

void PlaylistDiscoveryScrollview::Open(const std::string& playlistId) {
  if (!StackViewController::IsInFront<PlaylistViewController>())
    PlaylistViewController::Create(playlistId, "discovery");
}

void PlaylistDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  loopList->KnowBy(datas);
  Refresh();
}

void PlaylistDiscoveryScrollview::Refresh() {
  const auto kind = E_DISCOVERY(_data->id);
  datas = Cards(kind);
  const size_t others = kind == E_DISCOVERY::MY_PLAYLISTS;
  // In the own row, a limit of 5 and 8 playlists turn 9 cards into min(9, 5 + 1) = 6, and 6 > 3 +
  // 1 shows the button. A negative limit counts as 0 and leaves just the card for a new one.
  // Without min, resize could append nulls, each a further such card.
  datas.resize(std::min(datas.size(), size_t(std::max(_data->limit, 0)) + others));
  seeAllBtn->SetActive(datas.size() > kPlaylistsWithoutGrid + others);
  const auto makeCard = [this](int index) {
    SceneObject& view = loopList->Take(ItemName);
    PlaylistGridView& card = *view.Get<PlaylistGridView>();
    card.SetData(datas[size_t(index)], _layout, _data);
    card.SetTempPos(index + 1);
    return &view;
  };
  loopList->Show(int(datas.size()), makeCard, true);
}

void PlaylistDiscoveryScrollview::OnSeeAllClicked() {
  BaseDiscoveryScrollview::OnSeeAllClicked();
  ShowGridPlaylist();
  const bool isOwn = _data->id == int(E_DISCOVERY::MY_PLAYLISTS);
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "playlist_see_all_click", {{"location", isOwn ? "my_playlist" : "playlist_for_you"}});
}

void PlaylistDiscoveryScrollview::ShowGridPlaylist() {
  _layout->ShowGrid({.title = title->Text(), .playlists = _data->id});
}

void PlaylistDiscoveryScrollview::OnEnabled() {
  BaseDiscoveryScrollview::OnEnabled();
  // _data is null until InitData has run. Playlist changes are not heard while the row is
  // disabled, so it is filled anew.
  if (_data) Refresh();
  PlaylistManager::Instance()->OnPlaylistChanged.Add(
      this, &PlaylistDiscoveryScrollview::PlaylistManager_OnPlaylistChanged);
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &PlaylistDiscoveryScrollview::OnSynced);
}

void PlaylistDiscoveryScrollview::OnDisabled() {
  // The manager may have gone before the row.
  if (const Ref<PlaylistManager> playlists = PlaylistManager::Instance())
    playlists->OnPlaylistChanged.Remove(this,
                                        &PlaylistDiscoveryScrollview::PlaylistManager_OnPlaylistChanged);
}

}  // namespace Orvane::Playlist::UI
