/*
 * Shows the board of one song, with a tab for everybody and one for friends. `OnSet` must come
 * first, as the other steps read the song it stores. The board of everybody is asked from the
 * service and kept in `sGlobal_` until the song or the filter changes, while friends are read from
 * the table the service already holds. Both ways fill the list and the player's own row below it,
 * and sharing uses the same kept data.
 */
#include "rankings/songs/song_level_ranking.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/country/geo_location_manager.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/player_data_service.h"
#include "rankings/ranking_questions.h"
#include "rankings/share/social_post.h"
#include "session/multiplier_system.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongLevelRanking) {
  using Panel = SongLevelRanking;
  field("cover", &Panel::cover).Required();
  field("songName", &Panel::songName).Required();
  field("artist", &Panel::artist).Required();
  field("listView", &Panel::listView).Required();
  field("meRanking", &Panel::meRanking).Required();
  field("tabs", &Panel::tabs).Required();
  field("tabButtons", &Panel::tabButtons).Required();
  field("filter", &Panel::filter).Required();
  field("currentMultiplier", &Panel::currentMultiplier).Required();
  field("btnShare", &Panel::btnShare).Required();
  method("TabFriend", &Panel::TabFriend);
  method("TabGlobal", &Panel::TabGlobal);
  method("ToggleCurrentMultiplier", &Panel::ToggleCurrentMultiplier);
  method("ShareScreenshot", &Panel::ShareScreenshot);
  method("ShowSample", &Panel::ShowSample);
  method("ShowSampleFriends", &Panel::ShowSampleFriends);
  method("ShowSampleLong", &Panel::ShowSampleLong);
  method("ShowSampleEmpty", &Panel::ShowSampleEmpty);
  method("ShowSampleFailed", &Panel::ShowSampleFailed);
}

void SongLevelRanking::OnCreated() {
  // "Try again" goes straight to the question, with `again` set for the service.
  listView->again.Add(this, [this] { GetGlobalLevelRanking(true); });
}
void SongLevelRanking::OnEnabled() {
  MessageBus::Hear(MessageBusType::FinishSyncLevelRanking, this, &SongLevelRanking::OnFinishSyncLevelRanking);
}

void SongLevelRanking::OnSet(SongRow song) {
  // Stored first, because the tab opened at the end asks for the board of this song.
  currSongModel_ = std::move(song);
  songName->SetPlainText(currSongModel_->songName);
  artist->SetPlainText(ArtistLine(currSongModel_->singerName));
  cover->Show(currSongModel_);
  tabs->SetActive(LevelRankingService::Instance()->IsInit());
  filter->SetActive(MultiplierSystem::IsUsingMultiplier());
  currentMultiplier->SetSilently(LevelRankingService::isCurrentMultiplierOnly());
  btnShare->SetActive(SocialPost::IsOpen());
  // Without this the tab would find the board of the previous song and show it instead of asking.
  sGlobal_ = {};
  ChangeTabLevelRanking(1);
}

void SongLevelRanking::ChangeTabLevelRanking(int tab) {
  // Set before anything is loaded, since a reply compares `tab_` to decide whether it may be
  // shown.
  tab_ = tab;
  for (int i = 0; i < int(tabButtons.size()); ++i) tabButtons[size_t(i)]->SetActive(i == tab);
  if (tab == 0) return LoadFriendFromData();
  // A kept board is shown again without a question. One without rows counts as not loaded and is
  // asked for each time the tab opens.
  sGlobal_.data.empty() ? GetGlobalLevelRanking(false) : ProcessGlobalSongResult(sGlobal_);
  // Reached only for the tab of everybody, as friends returned above. Switching the filter on that
  // tab counts here too.
  AskedByRankings().noteSongBoard();
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("LeadboardSong_click");
}

void SongLevelRanking::OnFinishSyncLevelRanking(Message&) {
  // The message can come before `OnSet`, when there is no song to look up.
  if (!currSongModel_) return;
  tabs->SetActive(true);
  if (tab_ == 0) LoadFriendFromData();
}

void SongLevelRanking::ToggleCurrentMultiplier(bool isOn) {
  // The choice is held by the service, not by this panel, so `OnSet` finds it again for the next
  // song.
  LevelRankingService::isCurrentMultiplierOnly() = isOn;
  // The kept board was asked for under the other filter. On the friends tab the new question waits
  // until the tab of everybody is opened.
  sGlobal_ = {};
  ChangeTabLevelRanking(tab_);
}

// ---- Everybody

void SongLevelRanking::GetGlobalLevelRanking(bool again) {
  listView->ShowState(StateRequestServer::PROGRESS);
  ShowRankMe(false);
  // Renewed before `Answer`, so that `take` belongs to this question and a late reply to an
  // earlier one isn't shown.
  question_.Renew();
  const auto take = question_.Answer(*this, [this](const SongRankingGlobal* board) {
    // Kept even if the player has gone to the friends tab meanwhile, so coming back needs no new
    // question. A null `board` means failure; on the friends tab it changes nothing.
    if (board) sGlobal_ = *board;
    if (tab_ != 1) return;
    board ? ProcessGlobalSongResult(*board) : listView->ShowState(StateRequestServer::ERROR);
  });
  LevelRankingService& service = *LevelRankingService::Instance();
  service.AskSongBoard(LevelRankingService::BoardOf(*currSongModel_), again, take);
}

void SongLevelRanking::ProcessGlobalSongResult(const SongRankingGlobal& board) {
  // A place below 1 means the player isn't on the board, and their row is hidden.
  ShowRankMe(board.index_me > 0);
  const PlayerDataModel& player = Profile();
  // Only the place comes from the server; level, score and multiplier are the player's own. Name
  // and id can be left out, because `InitUIGlobal` takes the name itself for `isMe`.
  if (board.index_me > 0)
    meRanking->InitUIGlobal({.level = player.Level(),
                             .score = LevelRankingService::BoardOf(*currSongModel_).score,
                             .rank = board.index_me,
                             .multiplier = MultiplierSystem::CurrentMultiplier(),
                             .country = GeoLocationManager::GetCountryCode()},
                            true);
  listView->InitSongData(board.data);
}

// The list takes the room of a row that isn't there.
void SongLevelRanking::ShowRankMe(bool isThere) {
  meRanking->object().SetActive(isThere);
}

// ---- Friends

void SongLevelRanking::LoadFriendFromData() {
  const AllSongRanking& friends = LevelRankingService::Instance()->infoAllSong();
  const std::string& key = currSongModel_->GetCorrectSongId();
  // A filter left on has no effect while multipliers aren't in use, when its switch is hidden as
  // well.
  const bool isFiltered =
      MultiplierSystem::IsUsingMultiplier() && LevelRankingService::isCurrentMultiplierOnly();
  ShowFriends(isFiltered ? friends.GetListPlayerBySongIdWithCurMult(key)
                         : friends.GetListPlayerBySongId(key));
}

// Expects the friends best first, as it doesn't sort them. The place counts within the rows passed
// in: with the filter on, somebody third among those left gets 3.
void SongLevelRanking::ShowFriends(std::vector<InfoPlayerInSong> friends) {
  const auto me = std::ranges::find_if(friends, RankRow::IsPlayer, &InfoPlayerInSong::player_id);
  ShowRankMe(me != friends.end());
  if (me != friends.end()) meRanking->InitUI(*me, int(me - friends.begin()) + 1);
  // The copy is for `ShareScreenshot`. It's made before the list is moved away, and `me` points
  // into that list, so it can't be used after the move.
  listPlayerRankingModel_ = friends;
  listView->InitSongData(std::move(friends));
}

// ---- Sharing

void SongLevelRanking::ShareScreenshot() {
  std::vector<RawDataUserShare> board;
  // An index into `board`, not a place; -1 while the player wasn't found.
  ptrdiff_t player = -1;
  const auto add = [&](int rank, const std::string& id, const std::string& name, int score) {
    // Taken before the row is added, so the size is the index that row will get.
    if (RankRow::IsPlayer(id)) player = std::ssize(board);
    board.push_back({.rank = rank, .fbId = id, .name = name, .score = score});
  };
  ShareDataRepones share{.songName = currSongModel_->songName};
  if (tab_ == 0) {
    for (const InfoPlayerInSong& one : listPlayerRankingModel_)
      add(int(board.size()) + 1, one.player_id, one.player_name,
          ShownScore(one, MultiplierSystem::IsUsingMultiplier()));
    // Friends are shared without rows if the player isn't among them; `myRank` then becomes -1 + 1
    // = 0.
    if (player < 0) board.clear();
    share.myRank = int(player) + 1;
    return SocialPost::ShareBoard(share, TYPESCENESHARE::friendSongLeaderboard, board, player);
  }
  for (const UserGlobalBySong& one : sGlobal_.data)
    add(one.rank, one.facebook_id, one.facebook_name, one.score);
  share.myRank = sGlobal_.index_me;
  // Applies when the server names a place for the player but none of its rows has their id.
  if (player < 0 && share.myRank > 0 && !board.empty()) {
    // The server keeps none for them: the others make room, or they are further down.
    player = std::min<ptrdiff_t>(share.myRank - 1, std::ssize(board));
    // Done before the insertion, or the player's own row would be moved down as well. For place 3
    // the old third becomes fourth; at the end of the list no row changes.
    for (size_t i = size_t(player); i < board.size(); ++i) ++board[i].rank;
    board.insert(board.begin() + player, {.rank = share.myRank,
                                          .fbId = Profile().facebook_id,
                                          .name = LevelRankingService::OwnName(),
                                          .score = LevelRankingService::BoardOf(*currSongModel_).score});
  }
  SocialPost::ShareBoard(share, TYPESCENESHARE::globalSongLeaderboard, board, player);
}

// ---- Samples

void SongLevelRanking::ShowSampleBoard(int count, int place, bool isLong) {
  // Fills the panel with made-up rows and asks the service nothing. The song has to be stored
  // before `ProcessGlobalSongResult`, which reads it.
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = isLong ? SampleTexts::kLongTitle : "Ode to Joy";
  song->singerName =
      isLong ? "Wolfgang Amadeus Mozart, arranged by his sister for four hands" : "Ludwig van Beethoven";
  song->coverUrl = "jar:covers/ode-to-joy.png";
  currSongModel_ = song;
  songName->SetPlainText(song->songName);
  artist->SetPlainText(song->singerName);
  cover->Show(song);
  // A question still under way is dropped, so that its reply can't replace the sample.
  question_.Renew();
  tabs->SetActive(true);
  filter->SetActive(isLong);
  btnShare->SetActive(true);
  tab_ = 1;
  // Relies on there being at least two tab buttons.
  for (int i = 0; i < 2; ++i) tabButtons[size_t(i)]->SetActive(i == 1);
  sGlobal_ = {.index_me = place};
  for (int i = 0; i < count; ++i)
    sGlobal_.data.push_back({.facebook_id = "sample",
                             .facebook_name = isLong ? SampleTexts::kLongTitle : SampleTexts::kNames[i % 8],
                             .level = 40 - i % 30,
                             .score = (isLong ? 9876543 : 1640) - 13 * i,
                             .rank = i + 1,
                             .country = SampleTexts::kCountries[i % 8]});
  ProcessGlobalSongResult(sGlobal_);
  // Comes after `ProcessGlobalSongResult`, which fills this row from the real profile. With a
  // place of -1 the row gets its texts but stays hidden.
  meRanking->Show({.place = place,
                   .name = isLong ? SampleTexts::kLongTitle : "Robert",
                   .level = 14,
                   .figure = isLong ? "1234567" : "1483",
                   .isMe = true});
}
void SongLevelRanking::ShowSample() {
  ShowSampleBoard(40, 12, false);
}
void SongLevelRanking::ShowSampleLong() {
  // The place lies above 1000, so the own row also shows the shortened form if multipliers are in
  // use.
  ShowSampleBoard(100, 12345, true);
}
void SongLevelRanking::ShowSampleEmpty() {
  ShowSampleBoard(0, -1, false);
}
void SongLevelRanking::ShowSampleFailed() {
  ShowSampleBoard(0, -1, false);
  // Must follow the empty board, whose filling of the list would otherwise come after the error.
  listView->ShowState(StateRequestServer::ERROR);
}
void SongLevelRanking::ShowSampleFriends() {
  // Called for the song, the title and the buttons; its single row is replaced by the friends
  // below.
  ShowSampleBoard(1, -1, false);
  for (int i = 0; i < 2; ++i) tabButtons[size_t(i)]->SetActive(i == 0);
  ShowFriends(
      {{.player_id = "1", .player_name = "Clara", .score = 1640, .star = 3, .crown = 2, .country = "de"},
       {.player_id = "2", .player_name = "Antonin", .score = 1200, .star = 3, .country = "cz"},
       {.player_id = "3", .player_name = "Nadia", .score = 480, .star = 1, .country = "fr"}});
}
