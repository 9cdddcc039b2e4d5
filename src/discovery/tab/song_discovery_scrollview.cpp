/*
 * Fills the rows of songs in the discovery tab and lets their cards play. Refresh collects a row's
 * songs, and the loop list calls OnGetItemByIndex, which hands a card its song, the layout and the
 * row's model. A tap or a video reward goes through Play, which checks the right, to Begin, which
 * records the place and starts the song. The cards share one songLocation(), so a card writes its
 * own place before it reads a location from there.
 */
#include "discovery/tab/song_discovery_scrollview.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "base/time/time_manager.h"
#include "cards/song_card_ugui.h"
#include "cards/songs_of_rows.h"
#include "cards/what_opens.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/text/localization.h"
#include "discovery/tab/layout_discovery.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/qrd_analytics_helper.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SongDiscoveryItem) {
  using Item = SongDiscoveryItem;
  field("webImage", &Item::webImage).Required();
  field("songName", &Item::songName).Required();
  field("authorName", &Item::authorName).Required();
  field("imgStars", &Item::imgStars);
  field("newBadge", &Item::newBadge).Required();
  field("sotdRim", &Item::sotdRim).Required();
  field("imgLockTag", &Item::imgLockTag).Required();
  field("sotdTimer", &Item::sotdTimer).Required();
  method("OnSongClicked", &Item::OnSongClicked);
}
DESCRIBE(SongDiscoveryScrollview) {
  base<BaseDiscoveryScrollview>();
  field("quietLine", &SongDiscoveryScrollview::quietLine).Required();
}

namespace {

constexpr size_t kFitsWithoutAll = 3;
constexpr float kQuietHeight = 100;  // of a row without songs

// The titles of rows that a layout names without a text of the language.
const char* OwnTitle(E_DISCOVERY kind) {
  switch (kind) {
    case E_DISCOVERY::RECENTLY_PLAY: return "Recently played";
    case E_DISCOVERY::UNLOCKED_SONGS: return "Unlocked";
    case E_DISCOVERY::NEAR_3_STAR: return "Nearly 3 stars";
    default: return nullptr;
  }
}

}  // namespace

// ---- Cards

void SongDiscoveryItem::SetData(SongRow song, Ref<LayoutDiscovery> layout,
                                BaseDiscoveryScrollview::Model model) {
  BaseDiscoveryItem::SetData(std::move(song), layout, std::move(model));
  authorName->SetPlainText(ShortArtistLine(_data->artistId, _data->singerName));
  songName->SetPlainText(_data->songName);
  const int stars = PlayerDataService::Instance()->GetTotalStarWithSongId(_data.get());
  for (size_t i = 0; i < imgStars.size(); ++i) imgStars[i]->SetActive(int(i) < stars);
  webImage->Show(_data);
  ShowWhetherToday();
  lookedAt_.Begin();
}

// Runs from SetData and whenever the song of the day is set, which can be before the card has a
// song.
void SongDiscoveryItem::ShowWhetherToday() {
  const bool isToday = _data && SongOfTheDay::Instance()->IsSongOfTheDay(_data->qrdID, _data->id);
  sotdRim->SetActive(isToday);
  // No remaining time equals -1, so the next frame writes the clock even if the second is the same
  // as before.
  shownSeconds_ = -1;
  newBadge->SetActive(!isToday && _model && _model->id == int(E_DISCOVERY::NEW_SONGS));
  ShowLock();
}

void SongDiscoveryItem::OnCreated() {
  SongOfTheDay::Instance()->OnSetSOTD.Add(this, [this](auto&&) { ShowWhetherToday(); });
}
void SongDiscoveryItem::OnEnabled() {
  ShowLock();  // it may have been bought meanwhile
  for (const MessageBusType news : {MessageBusType::PlayerDataSyncFinished, MessageBusType::OnBuySong})
    MessageBus::Hear(news, this, &SongDiscoveryItem::OnNews);
  MessageBus::Hear(MessageBusType::UnlockSongWithVideo, this, &SongDiscoveryItem::OnUnlockSongWithVideo);
}
void SongDiscoveryItem::OnDisabled() {
  lookedAt_.Begin();
}

// Writes the clock when the whole second has changed, not in each frame. Once the time has run
// out, the text is left as it is.
void SongDiscoveryItem::OnFrame() {
  if (!sotdRim->IsActive() || !_data) return;
  const double left = SongOfTheDay::Instance()->endOfSOTD.SecondsSince(TimeManager::Instance()->GameTime());
  if (left < 0 || int64_t(left) == shownSeconds_) return;
  shownSeconds_ = int64_t(left);
  char clock[16];
  // 3725 seconds give 01:02:05. Hours wrap at 24, so each part has two digits and the text fits
  // the buffer.
  std::snprintf(clock, sizeof clock, "%02d:%02d:%02d", int(shownSeconds_ / 3600 % 24),
                int(shownSeconds_ / 60 % 60), int(shownSeconds_ % 60));
  sotdTimer->SetText(clock);
}

// Both callers run this right before GetDetailSongLoc, because another card may have left its own
// row in the shared location. Without a model the row is empty.
void SongDiscoveryItem::TellPlace() const {
  std::optional<SongLocation::DiscoveryRow> row;
  if (_model) row = SongLocation::DiscoveryRow{_model->pos, _model->name};
  songLocation().SetDiscoverySubLoc(std::move(row), "", 0);
}

void SongDiscoveryItem::OnFixedFrame() {
  if (!_data || !lookedAt_.Step(RectOf(object()))) return;
  TellPlace();
  AnalyticsHelper::Instance().LogSongImpression(tempPos, _data, songLocation().GetDetailSongLoc(tempPos, ""),
                                                "normal");
}

// A tap brings no right, a watched video brings PlayRight::Video, and MayPlay judges by it. A
// refused song leaves the section as it was.
void SongDiscoveryItem::Play(PlayRight right) {
  if (!_data || ::Cantrels::SceneManager::Instance()->IsWaiting() ||
      GlobalService::CheckConditionPlaySongWithJapan())
    return;
  const PlayRequest play{.song = _data, .themes = _data->ActionPhase, .from = "search", .right = right};
  if (!MayPlay(play)) return ShowWhatOpens(*_data);
  if (_model) discoveryState().DiscoverySection = _model->name;
  // The answer can come after the card has gone or been given another song, so the card is held by
  // a Ref and its song is compared before Begin.
  AskToKeepSongs([card = Ref<SongDiscoveryItem>(this), play] {
    if (card && card->_data == play.song) card->Begin(play);
  });
}

// The place and the play type are set before the click is logged and the song starts. A song that
// isn't at hand changes none of them.
void SongDiscoveryItem::Begin(const PlayRequest& play) {
  if (!Orvane::Cantrels::IsSongAtHand(*_data)) return;
  TellPlace();
  const auto session = GlobalService::Instance();
  songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(tempPos, "");
  session->CurrentSongPlayType = "discovery";
  AnalyticsHelper::Instance().LogSongClick(_data, "normal");
  constexpr SongTypes kCounted[] = {SongTypes::LEVEL, SongTypes::RUBY, SongTypes::COIN, SongTypes::VIP,
                                    SongTypes::UNLOCK_BY_VIDEO};
  if (std::ranges::find(kCounted, _data->Types_S()) != std::end(kCounted)) {
    const std::string type(EnumName(_data->Types_S()));
    QRDAnalyticsHelper::SongClick(_data->songName, type, songLocation().selectedSongTab);
  }
  StartPlay(play);
}

// Every card of the song hears of the reward; the first to take it starts the song.
void SongDiscoveryItem::OnUnlockSongWithVideo(Message&) {
  // A reference to the helper's own pair, so the reset below reaches the other cards. A number
  // above 0 decides alone, otherwise a text that isn't empty does: {12, "a"} matches the card with
  // id 12, {0, "a"} the card whose qrdID is "a".
  std::pair<int, std::string>& unlocked = AdHelper::Instance()->songIdToUnlock;
  const bool isThis = unlocked.first > 0
                          ? _data && unlocked.first == _data->id
                          : _data && !unlocked.second.empty() && unlocked.second == _data->qrdID;
  if (!isThis) return;
  // Emptied before Play: {0, ""} matches no card, so a second card of the song doesn't start it
  // again.
  unlocked = {};
  Play(PlayRight::Video);
}

// ---- The row

void SongDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  // The base has to take the model first, as Refresh reads _data at once.
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  loopList->KnowBy(datas);
  Refresh();
}

void SongDiscoveryScrollview::ShowTitle() {
  BaseDiscoveryScrollview::ShowTitle();
  if (!_data) return;
  const auto kind = E_DISCOVERY(_data->id);
  if (const char* const own = OwnTitle(kind))
    title->SetText(Localization::Get(_data->localized, own, false, false));
  if (kind != E_DISCOVERY::NEW_SONGS) return;
  const auto album = NewSongsAlbum();
  title->SetText(album ? album->Title() : "");
}

// Collects the songs anew and switches the row between them and the quiet line. A limit of 0 or
// less gives no songs, so such a row is quiet.
void SongDiscoveryScrollview::Refresh() {
  const auto kind = E_DISCOVERY(_data->id);
  datas = _data->limit > 0 ? SongsOfRow(kind, _data->limit) : std::vector<SongRow>();
  ShowTitle();
  loopList->object().SetActive(!datas.empty());  // it is higher than a row without songs
  loopList->Show(
      int(datas.size()), [this](int index) { return OnGetItemByIndex(index); }, true);
  seeAllBtn->SetActive(datas.size() > kFitsWithoutAll);
  quietLine->object().SetActive(datas.empty());
  // Measured once, before the first change of height. Later a quiet row would give 100, and a row
  // that gets songs again couldn't grow back to its full height.
  if (fullHeight_ == 0) fullHeight_ = RectOf(object()).Height();
  RectOf(object()).SetHeight(datas.empty() ? kQuietHeight : fullHeight_);
  if (datas.empty())
    quietLine->SetText(Localization::Get(kind == E_DISCOVERY::CROWNS ? "NoStarsYet" : "NothingPlayedYet"));
}

SceneObject* SongDiscoveryScrollview::OnGetItemByIndex(int index) {
  SceneObject& view = loopList->Take(ItemName);
  SongDiscoveryItem& card = *view.Get<SongDiscoveryItem>();
  card.SetData(datas[size_t(index)], _layout, _data);
  card.SetTempPos(index + 1);
  return &view;
}

// Popular and battle songs open their whole table, scrolled to the row's first song; other kinds
// collect their songs anew.
void SongDiscoveryScrollview::OnSeeAllClicked() {
  if (datas.empty()) return;
  BaseDiscoveryScrollview::OnSeeAllClicked();
  const auto kind = E_DISCOVERY(_data->id);
  BackupSongListDiscovery list{.title = title->Text()};
  if (kind == E_DISCOVERY::FAVORITE) list.typePlayed = BackupSongListDiscovery::kFavourites;
  const auto config = ConfigManager::Instance();
  const auto table = kind == E_DISCOVERY::POPULAR_SONG   ? config->configSongData()
                     : kind == E_DISCOVERY::BATTLE_SONGS ? config->configOnlineSong()
                                                         : nullptr;
  if (table) {
    // In the order of the table, from the first song of the row on.
    if (kind == E_DISCOVERY::POPULAR_SONG) list.data = table->positions;
    // For popular songs, positions {C, A} and records {A, B, C} give C, A, B. Battle songs bring
    // no positions, so their records keep their order.
    const std::unordered_set<SongRow> known(list.data.begin(), list.data.end());
    std::copy_if(table->records.begin(), table->records.end(), std::back_inserter(list.data),
                 [&](const SongRow& song) { return !known.count(song); });  // those without a place come last
    const auto first = std::find_if(list.data.begin(), list.data.end(),
                                    [&](const SongRow& song) { return song->id == datas.front()->id; });
    // The list opens at this row: if the row's first song stands third in the list, x is 2.
    list.pos.x = float(first - list.data.begin());
  } else {
    list.data = SongsOfRow(kind, kind == E_DISCOVERY::NEAR_3_STAR ? _data->limit : 0);
  }
  _layout->ShowSongList(std::move(list));
}
