/*
 * Chooses the songs to follow a finished run and lays them out as cards, with offers and adverts
 * placed among them. InitList gathers a wish, turns it into songs and a first song, and passes on
 * to Show, which builds the rows that MakeCard later turns into cards by index. Show can run again
 * without a new choice, while InitList replaces the choice. Messages about highlights, purchases
 * and player data alter the rows or the choice, and TellNext then announces what the next button
 * would do. Present moves the cards in once and starts the wait for the preview.
 */
#include "results/suggestions/result_suggest_song.h"

#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "analytics/song_starts.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "bridge/qrd_helper.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/kvb_config.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/packs/sotd_banner.h"
#include "discovery/packs/sotd_offer.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "rankings/tournaments/next_rank_result_view.h"
#include "rewards/song_pack_reward.h"
#include "session/discovery_state.h"
#include "session/global_service.h"
#include "session/recommendations.h"
#include "session/song_location.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"

using Orvane::Cantrels::SongCardUGUI;

DESCRIBE(ResultSuggestSong) {
  field("list", &ResultSuggestSong::list).Required();
  field("cards", &ResultSuggestSong::cards).Required();
  method("ShowSample", &ResultSuggestSong::ShowSample);
  method("ShowSampleKid", &ResultSuggestSong::ShowSampleKid);
  method("ShowSampleLong", &ResultSuggestSong::ShowSampleLong);
  // Both long sample names run the same method, so a change to ShowSampleLong shows under either.
  method("ShowSampleClassicLong", &ResultSuggestSong::ShowSampleLong);
}

namespace {

constexpr float kRise = 24, kRiseTime = 0.25f, kSettleTime = 0.25f;
// An index into the songs, counted from 0: the reward banner follows the third song, and the
// native advert goes one place further on.
constexpr size_t kOfferPlace = 3;

const Norq::GameConfig::FeatureConfig& SuggestionFeatures() {
  return *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
}

bool HasNativeAd(bool isAfterFirstSong) {
  if (!AdsHelperV2::CanShowNativeAds()) return false;
  const auto places = SuggestionFeatures().NativeAd.Config();
  // The general permission comes first; after it each kind of result has its own switch in the
  // feature's configuration.
  return isAfterFirstSong ? places->songlistTutorialReward : places->result;
}

// All songs there are, for players who have chosen enough of them.
bool IsSupportLongScroll() {
  const auto tests = ABTestManager::Instance();
  const KVBConfig& config = tests->ABTestKVB();
  // The experiment needs its two switches and enough song starts, while the playlist experiment
  // gives the long list by itself, whatever the number of starts.
  const bool isLong = config.enable && config.useLongRecommendList &&
                      SongStarts::Total(false) >= config.minSongStartForRecommend;
  return isLong || tests->ABRecommendPlaylist();
}

// The list that the player came from: an album, else a tab of the home's songs.
std::span<const SuggestionWish::Song> SongsCameFrom(bool& isAlbum) {
  const ConfigManager& config = *ConfigManager::Instance();
  // isAlbum follows the scene alone. It stays true when no album matches and the tab's songs are
  // returned instead.
  isAlbum = config.CurrentSceneType() == MergeSceneType::DISCOVERY;
  if (isAlbum && config.cacheAlbumID > 0 && config.CurrentSearchTxt.empty() && config.configSongPack) {
    for (const auto& album : config.configSongPack->GetAllPacks()) {
      if (album->id == config.cacheAlbumID && album->ChildSongItems) return *album->ChildSongItems;
    }
  }
  // The span doesn't own its songs, so it has to be used up before the list behind it changes.
  return config.configSongData()->GetSongListFilter2(songLocation().selectedSongTab);
}

// What the content service has told by now: songs for this player, else those that go with the song.
std::vector<SuggestionWish::Song> RecommendedAfter(const ConfigSongDataItem* played) {
  // The player's own recommendations win outright; the two sources are never mixed. The playlist
  // of the played song is looked up only when these are empty, and a playlist that isn't cached
  // gives an empty result.
  if (const auto& own = recommendations().tollenRecommends; !own.empty()) return own;
  if (!played || !QRDHelper::IsSetUp() || !ABTestManager::Instance()->ABRecommendPlaylist()) return {};
  const auto& lists = QRDHelper::Instance()->CachePlaylists;
  const auto found = lists.find(played->reco_playlist_global_v1.value_or(""));
  return found == lists.end() ? std::vector<SuggestionWish::Song>() : found->second.songs;
}

void Promote(SuggestionWish& wish) {
  const auto& feature = SuggestionFeatures().SongPromotion;
  if (!feature.IsEnabled()) return;
  std::string country = ToUpper(GeoLocationManager::GetCountryCode());
  // Players located in BG take the row of KR; a row for BG itself would not be reached.
  if (country == "BG") country = "KR";
  const auto config = feature.Config();
  const auto row =
      std::ranges::find(config->SongPromoteDatas, country, &Norq::GameConfig::SongPromoteData::CountryCode);
  // Without a row for the country the wish stays as it was, with neither promoted songs nor a
  // place for them.
  if (row == config->SongPromoteDatas.end()) return;
  for (const std::string& id : row->SongIds) {
    // An id that isn't a number is skipped, and the others keep their order.
    if (const auto number = ParseInt(id)) wish.promoted.push_back(int(*number));
  }
  wish.promotedAt = config->Position;
}

// The first one that the child has never played: of the album or the favourites that it came from, else of
// all.
std::vector<SuggestionWish::Song> SongForKid(const ConfigSongData& table,
                                             const SuggestionWish::Song& played) {
  // Compared by Equals and not by pointer, since the same song may be held by different objects in
  // the two lists.
  const auto isPlayed = [&](const SuggestionWish::Song& song) { return song->Equals(*played); };
  const auto isNew = [&](const SuggestionWish::Song& song) {
    // The list may be left from the grown-ups' game.
    return !isPlayed(song) && table.GetSongDataItemById(song->id, song->qrdID) && checkSongUnlock(*song) &&
           !Profile().SongPlayed(song->GetCorrectSongId());
  };
  // Candidates in order of preference; the same song may stand here twice, which does no harm
  // because the first match ends the search.
  std::vector<SuggestionWish::Song> songs;
  using List = BackupSongListDiscovery;
  const auto& from = discoveryState().BackupSong;
  if (from && (from->typePlayed == List::kAlbum || from->typePlayed == List::kFavourites)) {
    const auto here = std::ranges::find_if(from->data, isPlayed);
    // The list is turned so that the search starts at the played song and wraps round. With A, B,
    // C, D and C played, the order is C, D, A, B; isNew rejects C itself, so D is tried first. If
    // the played song isn't in the list, nothing is added and the whole table decides.
    if (here != from->data.end()) songs.assign(here, from->data.end());
    if (here != from->data.end()) songs.insert(songs.end(), from->data.begin(), here);
  }
  songs.insert(songs.end(), table.records.begin(), table.records.end());
  const auto next = std::ranges::find_if(songs, isNew);
  if (next == songs.end()) return {};
  // One song at most, matching the single card of kid mode; with no new song left the result is
  // empty.
  return {*next};
}

}  // namespace

// ---- Choosing

void ResultSuggestSong::ShowRun(const RunResult& run, float header, bool isFirst) {
  // The flags and the padding are set before Show, which reads them. If the songs are already
  // chosen, only the rows are rebuilt; otherwise InitList calls Show itself later.
  isAfterFirstSong = isFirst;
  isPlayedWell_ = run.stars >= 3;
  isReplayForVideo_ = IsReplayForVideo();
  list->padding.top = header;
  if (isInit) Show();
}

void ResultSuggestSong::StartInit() {
  if (isInit) return;
  // InitList needs the song table, so a missing one is loaded first. isInit becomes true in Show,
  // so until then a further call tries again.
  if (ConfigManager::Instance()->configSongData()) return InitList();
  Orvane::SongManager::SongManager::LoadMainSongList([this] { InitList(); }, this);
}

// Gathers all that the choice depends on without changing this object. InitList keeps the parts of
// it that later steps need, such as isLong_ and areFree_.
SuggestionWish ResultSuggestSong::Wish() const {
  GlobalService& session = *GlobalService::Instance();
  SuggestionWish wish;
  wish.shown = SongsCameFrom(wish.isAlbum);
  wish.played = session.CurrentSongPlay().get();
  if (ABTestManager::Instance()->IsInKidMode()) {
    // Kid mode asks for one song and leaves the recommendations empty.
    wish.most = 1;
  } else {
    wish.recommended = RecommendedAfter(wish.played);
    if (IsSupportLongScroll()) wish.most = SIZE_MAX;
  }
  wish.areFree = isAfterFirstSong && ConfigManager::Instance()->configsFrb->tutorialFlow().freeRecmd;
  // A run of the tutorial gets no song of the day in its wish.
  if (session.CurrentSongPlayType != "tutorial") wish.today = SongOfTheDay::Instance()->songOfTheDayID;
  Promote(wish);
  return wish;
}

void ResultSuggestSong::InitList() {
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) return;
  // The flag sits on the shared song object, not on the card, so the old first song has to lose it
  // before another is chosen. Otherwise two songs could be highlighted.
  if (firstSong) firstSong->highlight = false;
  const SuggestionWish wish = Wish();
  isForKids_ = ABTestManager::Instance()->IsInKidMode();
  isLong_ = wish.most == SIZE_MAX;
  areFree_ = wish.areFree;
  const Song played = GlobalService::Instance()->CurrentSongPlay();
  // SongForKid compares with the played song and can't do without one; when it is missing, kid
  // mode falls back to the general choice, limited to one song by the wish.
  listSongDataSuggest = isForKids_ && played ? SongForKid(*table, played) : SuggestSongs(*table, wish);
  // An index past the end means that no song qualifies, and firstSong is then null.
  const size_t first = FirstSuggestion(listSongDataSuggest);
  firstSong = first < listSongDataSuggest.size() ? listSongDataSuggest[first] : nullptr;
  // The player's choice survives a new list only if the song is in it again, and then points to
  // the new list's object.
  HighlightedSongCardModel = OwnRow(HighlightedSongCardModel);
  Show();
  // A list that is chosen anew after the cards moved in needs its preview started here, because
  // Present acts only once. A choice of the player's is left alone.
  if (isPresented_ && !HighlightedSongCardModel) LetNextBeHeard();
}

ResultSuggestSong::Song ResultSuggestSong::NextSong() const {
  // The highlighted song counts only while previews light the cards. In other cases the button
  // stays with firstSong, even if a highlight was stored earlier.
  return HighlightedSongCardModel && PlaySongPreviewManager::LightsCards() ? HighlightedSongCardModel
                                                                           : firstSong;
}

ResultSuggestSong::Song ResultSuggestSong::GetSongById(int id) const {
  const auto found = std::ranges::find(listSongDataSuggest, id, [](const Song& song) { return song->id; });
  return found == listSongDataSuggest.end() ? nullptr : *found;
}

// Turns a song from anywhere into this list's own object for it. A null song matches nothing and
// gives null.
ResultSuggestSong::Song ResultSuggestSong::OwnRow(const Song& lit) const {
  const auto same = [&](const Song& song) { return lit && song->Equals(*lit); };
  const auto found = std::ranges::find_if(listSongDataSuggest, same);
  return found == listSongDataSuggest.end() ? nullptr : *found;
}

// The song must not be null. Callers test firstSong, which is enough, since NextSong falls back to
// it.
void ResultSuggestSong::TellNext(const Song& song) {
  MessageBus::Announce(Message(MessageBusType::ResultSongSuggestion,
                               OpensWithVideo(*song) ? NextButtonVS::PlayNextAds : NextButtonVS::PlayNext));
}

// ---- Showing

void ResultSuggestSong::Show() {
  // Rows are built in a fixed order, because each insertion shifts those after it. Places among
  // the songs are filled first, then the end, then the front.
  isInit = true;
  if (firstSong) {
    firstSong->highlight = true;
    TellNext(NextSong());
  }
  rows_.assign(listSongDataSuggest.begin(), listSongDataSuggest.end());
  // With six songs S0 to S5 the banner gives S0, S1, S2, banner, S3 and so on. The size test keeps
  // the place within the list.
  if (rows_.size() > kOfferPlace && PlayerDataService::Instance()->CanOfferSongPackReward() &&
      SongPackOffer::IsThere())
    rows_.insert(rows_.begin() + kOfferPlace,
                 std::make_shared<DataItemSongList>(ItemSongType::SongPackRewardBanner));
  // The test counts songs, not rows, so at least five songs are needed whether or not the banner
  // went in. With the banner the advert comes directly after it; without it the advert follows S3.
  if (listSongDataSuggest.size() > kOfferPlace + 1 && HasNativeAd(isAfterFirstSong))
    rows_.insert(rows_.begin() + kOfferPlace + 1,
                 std::make_shared<DataItemSongList>(ItemSongType::NativeAdsSongCard));
  if (!isForKids_ && !isAfterFirstSong && !rows_.empty() && AdHelper::HasRewardedVideo(TypeReward::Ruby))
    rows_.push_back(std::make_shared<DataItemSongList>(ItemSongType::TAPJOY));
  if (!isForKids_ && !isAfterFirstSong &&
      ABTestManager::Instance()->ABTestNextEvolution().isUsingResultScreen) {
    NextRankResultView::FinishRankProcess().reset();
    rows_.insert(rows_.begin(), std::make_shared<DataItemSongList>(ItemSongType::TOURNAMENT));
  }
  // These go to the front one after another, so the last one inserted ends up on top: the free
  // songs' header, the song of the day, the tournament, then the songs.
  if (const auto today = isForKids_ ? nullptr : Orvane::SOTDOffer::MakeRow())
    rows_.insert(rows_.begin(), today);
  if (areFree_ && SuggestionFeatures().NewResultScreen.IsEnabled())
    rows_.insert(rows_.begin(), std::make_shared<DataItemSongList>(ItemSongType::EmptyOffsetHeader));
  list->KnowBy(rows_);
  // The cards are made from rows_ by index, so whoever removes a row must also set the list's
  // count.
  list->Show(int(rows_.size()), [this](int index) { return MakeCard(index); });
  list->MoveTo(0, list->padding.top);  // with the free place
}

SceneObject* ResultSuggestSong::MakeCard(int index) {
  const auto& shown = rows_[size_t(index)];
  if (shown->typeData == ItemSongType::NativeAdsSongCard) return &list->Take("NativeAdsSongCard");
  if (shown->typeData == ItemSongType::TOURNAMENT) return &list->Take("TOURNAMENT");
  if (shown->typeData == ItemSongType::EmptyOffsetHeader) return &list->Take("FreeSongs");
  if (shown->typeData == ItemSongType::TAPJOY) return &list->Take("OfferRow");
  if (shown->typeData == ItemSongType::SOTDBanner) {
    SceneObject& banner = list->Take("SOTDBanner");
    Orvane::SOTDOffer::Show(*banner.Get<Orvane::SOTDBanner>());
    return &banner;
  }
  // Every kind that has no branch of its own ends here, so a new kind of row needs its branch
  // above this line.
  if (shown->typeData != ItemSongType::SONG) return &list->Take("SongPackRewardBanner");
  // The cast is sound only because all rows other than songs have returned by now.
  const Song song = std::static_pointer_cast<ConfigSongDataItem>(shown);
  const bool isToday = !areFree_ && SongOfTheDay::Instance()->IsSongOfTheDay(song->qrdID, song->id);
  // Kid mode decides before the song of the day does, and a list of free songs has no card of the
  // day.
  SceneObject& row = list->Take(isForKids_ ? "ItemSongKid" : isToday ? "ItemSongSOTD4" : "ItemSong4");
  SongCardUGUI& card = *row.GetInChildren<SongCardUGUI>(true);
  card.SetModel(song);
  card.SetTxtIndex(0);
  card.tempPos = index;
  card.from = "result";
  // Cards are recycled, so one may still carry the handler from an earlier row. Removing it first
  // keeps a click from being handled twice.
  card.OnSongPlayClicked.Remove(this, &ResultSuggestSong::ItemScript_OnSongPlayClicked);
  card.OnSongPlayClicked.Add(this, &ResultSuggestSong::ItemScript_OnSongPlayClicked);
  return &row;
}

void ResultSuggestSong::ItemScript_OnSongPlayClicked(SongCardUGUI*, const Song& song) {
  GlobalService& session = *GlobalService::Instance();
  session.CurrentSongPlayType = "recommended_result";
  // Compared against the song just played, whose recommendations these cards were built from. A
  // clicked song found there gets a suffix: with AbQRDRecommend() at -1 the type becomes
  // "recommended_result_playlist", with 0 or more "recommended_result_tollen".
  const std::vector<Song> recommended = RecommendedAfter(session.CurrentSongPlay().get());
  if (std::ranges::find(recommended, song->GetCorrectSongId(), &ConfigSongDataItem::GetCorrectSongId) ==
      recommended.end())
    return;
  session.CurrentSongPlayType += ABTestManager::Instance()->AbQRDRecommend() < 0 ? "_playlist" : "_tollen";
}

void ResultSuggestSong::OnHideTournamentCard(Message&) {
  const auto isCard = [](const auto& row) { return row->typeData == ItemSongType::TOURNAMENT; };
  // The count is set only if a row went away, which keeps the list's indices within rows_.
  if (std::erase_if(rows_, isCard) > 0) list->SetCount(int(rows_.size()));
}

// In that experiment the songs are chosen anew for whoever the player has become.
void ResultSuggestSong::OnPlayerChanged(Message&) {
  if (isInit && ConfigManager::Instance()->SongSuggestionOption().isInAbtest) InitList();
}

// Nothing is offered for a video that the player has by now.
void ResultSuggestSong::OnSongsCame(Message&) {
  // Renewed even before the songs are chosen, since Buttons reads this flag in any case.
  isReplayForVideo_ = IsReplayForVideo();
  if (!isInit) return;
  const auto isOver = [](const auto& row) {
    return row->typeData == ItemSongType::SOTDBanner && !Orvane::SOTDOffer::IsThere();
  };
  if (std::erase_if(rows_, isOver) > 0) list->SetCount(int(rows_.size()));
  RefreshUI();
}

void ResultSuggestSong::RefreshUI() {
  list->RefreshShown();
  if (firstSong) TellNext(NextSong());
}

void ResultSuggestSong::Present() {
  // Later calls do nothing. A second run would take the half-risen position for the resting one.
  if (std::exchange(isPresented_, true)) return;
  UiRect& place = RectOf(object());
  // The resting height is captured before the first move. At a share of 0.5 the cards are half
  // visible and 12 units short of it; at 1 they stand exactly there.
  const auto rise = [this, &place, rest = place.position.y](float share) {
    cards->alpha = share;
    place.position.y = rest - kRise * (1 - share);
  };
  // Applied at once, so that the cards don't appear at their resting place before the tween's
  // first step.
  rise(0);
  TweenNumber(place, 0, 1, kRiseTime, rise);
  LetNextBeHeard();
}

void ResultSuggestSong::LetNextBeHeard() {
  if (!firstSong || !PlaySongPreviewManager::LightsCards()) return;
  PlaySongPreviewManager::Instance()->LightCard(firstSong);
  StartRoutine(PlayNext());
}

// A moment after the last effect.
Routine ResultSuggestSong::PlayNext() {
  constexpr double kQuiet = 1, kLook = 0.1;  // seconds
  const Ref<AudioEffectManager> sounds = AudioEffectManager::Instance();
  // Any effect that is heard sets the wait back to zero, so the preview starts only after about a
  // second without one. Ten steps of 0.1 add up to slightly less than 1 in floating point, so it
  // takes eleven quiet looks.
  for (double quiet = 0; quiet < kQuiet; quiet = sounds->HasEffects() ? 0 : quiet + kLook)
    co_await Seconds(kLook);
  PlaySongPreviewManager::Instance()->PlayLit();
}

void ResultSuggestSong::OnHighlightSongCard(Message& message) {
  // A highlighted song that isn't in this list is ignored, so cards elsewhere can't change what
  // the button plays.
  const Song own = OwnRow(message.data.Or(Song()));
  if (!own) return;
  HighlightedSongCardModel = own;
  TellNext(own);
}

void ResultSuggestSong::OnFrame() {
  const ScrollView& view = list->View();
  const float offset = view.Offset().y;
  // The direction changes only when a drag really moves the list. A finger that rests before
  // letting go keeps the last direction for Settle.
  if (view.IsDragged() && offset != lastOffset_) isGoingUp_ = offset > lastOffset_;
  lastOffset_ = offset;
  // True in the one frame in which the drag ends, so Settle runs once for each release.
  if (std::exchange(wasDragged_, view.IsDragged()) && !view.IsDragged()) Settle();
}

void ResultSuggestSong::Settle() {
  ScrollView& view = list->View();
  const float header = list->padding.top;
  // Short lists, and positions at or past the header, stay where they are let go. With a header of
  // 600, a release at 250 moves on to 600 if the offset was growing, or back to 0 if it was
  // falling.
  if (!isLong_ || view.Offset().y >= header) return;
  view.Stop();
  // Held for as long as the tween sets the offset, and let go again when it completes.
  view.held = true;
  const auto move = [&view](float offset) { view.SetOffset({0, offset}); };
  TweenNumber(view, view.Offset().y, isGoingUp_ ? header : 0, kSettleTime, move).OnComplete([&view] {
    view.held = false;
  });
}

// ---- Its life

void ResultSuggestSong::OnCreated() {
  cards->alpha = 0;
  list->View().moved.Add(this, [this](Vec2) { scrolled(list->View().Offset().y); });
}

void ResultSuggestSong::OnEnabled() {
  MessageBus::Hear(MessageBusType::HighlightSongCard, this, &ResultSuggestSong::OnHighlightSongCard);
  MessageBus::Hear(MessageBusType::HideTournamentCard, this, &ResultSuggestSong::OnHideTournamentCard);
  MessageBus::Hear(MessageBusType::ISAdHasReward, this, &ResultSuggestSong::OnRefreshSongSuggestion);
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &ResultSuggestSong::OnRefreshSongSuggestion);
  MessageBus::Hear(MessageBusType::UnlockSongWithVideo, this, &ResultSuggestSong::OnSongUnlocked);
  MessageBus::Hear(MessageBusType::WatchRewardAdsToPlayEndless, this, &ResultSuggestSong::OnReplayWon);
  using enum MessageBusType;
  for (const MessageBusType news : {OnBuySong, PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &ResultSuggestSong::OnSongsCame);
  // PlayerDataSyncFinished is in both groups: one handler drops an outdated offer and refreshes
  // the cards, the other may choose the songs anew.
  for (const MessageBusType news : {UserDataChanged, PlayerDataSyncFinished, FinishSyncLevelRanking})
    MessageBus::Hear(news, this, &ResultSuggestSong::OnPlayerChanged);
  SongOfTheDay::Instance()->OnSetSOTD.Add(this, &ResultSuggestSong::OnSetSOTD);
  if (isPresented_ && !HighlightedSongCardModel) LetNextBeHeard();  // "Up next" stood in its place
}

void ResultSuggestSong::OnDisabled() {
  // Undoes the Add in OnEnabled, so that each enabling leaves one handler. The service may already
  // be gone, hence the test.
  if (const Ref<SongOfTheDay> today = SongOfTheDay::Instance())
    today->OnSetSOTD.Remove(this, &ResultSuggestSong::OnSetSOTD);
}

void ResultSuggestSong::OnDestroyed() {
  // The song object can outlive this list, and would otherwise stay highlighted wherever it is
  // shown next.
  if (firstSong) firstSong->highlight = false;
}

void ResultSuggestSong::OnSetSOTD(const std::optional<std::pair<int, std::string>>&) {
  if (isInit) InitList();
}

void ResultSuggestSong::ShowSample() {
  constexpr struct {
    const char *name, *artist, *cover, *tag;
  } kSongs[] = {{"Für Elise", "Ludwig van Beethoven", "jar:covers/fur-elise.png", "Hard"},
                {"Twelve variations on Ah! vous dirai-je, maman", "Wolfgang Amadeus Mozart", "", "Easy"},
                {"Lanterns", "Brasswick", "jar:covers/lanterns.png", "NEW"},
                {"Greensleeves", "Traditional", "jar:covers/greensleeves.png", "Normal"},
                {"The Entertainer", "Scott Joplin", "jar:covers/the-entertainer.png", "Hard"}};
  listSongDataSuggest.clear();
  for (const auto& [name, artist, cover, tag] : kSongs) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    // Ids run from 900 to 904, as the list grows by one with each song.
    song->id = 900 + int(listSongDataSuggest.size());
    song->songName = name;
    song->singerName = artist;
    song->coverUrl = cover;
    song->typeSong = tag;
    // Below 0, so OpensWithVideo depends on the lock alone.
    song->levelUnlock = -1;
    listSongDataSuggest.push_back(song);
  }
  firstSong = listSongDataSuggest[0];
  Show();
}

void ResultSuggestSong::ShowSampleLong() {
  isReplayForVideo_ = true;
  RefreshUI();
}

void ResultSuggestSong::ShowSampleKid() {
  isForKids_ = true;
  // Expects the songs of ShowSample to be there already, and cuts them down to the first, which is
  // still firstSong.
  listSongDataSuggest.resize(1);
  Show();
}
