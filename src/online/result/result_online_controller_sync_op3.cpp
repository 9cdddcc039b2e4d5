/*
 * Runs the screen at the end of a battle, from the first player out to the way the player leaves.
 * While others play, RefreshUI takes the room's list and ShowPlaces lays out the rows. TakeFinish
 * then keeps its own copy of the players and records the result, and OnFinish shows the end.
 * Adverts, news and shards finish in no fixed order, so TellNews and TellShards are called from
 * several places and check the flags themselves. Each way on passes ChooseWay, which lets one
 * through and records what isn't recorded yet, and then Go or JoinAgain.
 */
#include "online/result/result_online_controller_sync_op3.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "catalogue/assets/image_factory.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "missions/quest_manager.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "online/lobby/lobby_message.h"
#include "online/lobby/online_analytic_helper.h"
#include "online/lobby/room_player_handler.h"
#include "online/match/spectator_mode.h"
#include "online/net/battle_session.h"
#include "online/result/song_shard_popup.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/battle_ranking_config.h"
#include "rankings/seasons/promote_popup.h"
#include "rankings/seasons/season_tutorial.h"
#include "rankings/share/social_post.h"
#include "results/presentation/result_pieces.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/play_request.h"

using namespace Mutiplayer;
using Analytics = OnlineAnalyticHelper;
using Orvane::Utils::AnalyticsHelper;
using Panel = ResultOnlineControllerSyncOp3;

DESCRIBE(ResultOnlineControllerSyncOp3) {
  field("listItem", &Panel::listItem);
  field("lbStatusGame", &Panel::lbStatusGame).Required();
  field("lbTitle", &Panel::lbTitle).Required();
  field("sheet", &Panel::sheet).Required();
  field("dim", &Panel::dim).Required();
  field("status", &Panel::status).Required();
  field("runningScoreObj", &Panel::runningScoreObj).Required();
  field("btnShare", &Panel::btnShare).Required();
  field("textReplay", &Panel::textReplay).Required();
  field("textRematch", &Panel::textRematch).Required();
  field("names", &Panel::names).Required();
  field("actions", &Panel::actions).Required();
  field("favoriteObj", &Panel::favoriteObj).Required();
  field("favoriteBtn", &Panel::favoriteBtn).Required();
  field("addPlaylistBtn", &Panel::addPlaylistBtn).Required();
  field("songObj", &Panel::songObj).Required();
  field("buySongObj", &Panel::buySongObj).Required();
  field("playSongObj", &Panel::playSongObj).Required();
  field("cover", &Panel::cover).Required();
  field("price", &Panel::price).Required();
  field("replayRect", &Panel::replayRect).Required();
  method("CloseResult", &Panel::CloseResult);
  method("OnReplay", &Panel::OnReplay);
  method("PlaySongWithNormal", &Panel::PlaySongWithNormal);
  method("BuySong", &Panel::BuySong);
  method("ShareScreenShot", &Panel::ShareScreenShot);
  method("ToggleFavorite", &Panel::ToggleFavorite);
  method("OnAddToPlaylistClick", &Panel::OnAddToPlaylistClick);
  method("ShowSample", &Panel::ShowSample);
  method("ShowSampleWon", &Panel::ShowSampleWon);
  method("ShowSampleLast", &Panel::ShowSampleLast);
  method("ShowSampleTwo", &Panel::ShowSampleTwo);
  method("ShowSampleLong", &Panel::ShowSampleLong);
  method("ShowSampleForSale", &Panel::ShowSampleForSale);
  method("ShowSampleShards", &Panel::ShowSampleShards);
}

namespace {

constexpr float kRise = 0.35f;  // all in seconds
constexpr double kStatusOver = 1, kRoomMayTake = 10;
constexpr double kBetweenRows = 0.12, kAtRest = 1.5;
constexpr float kShortPlay = 15;

AnalyticsHelper& Events() {
  return AnalyticsHelper::Instance();
}

bool IsUsingShards() {
  return ABTestManager::Instance()->ABTestNextEvolution().isUsingSongShard;
}

}  // namespace

// ---- Opening

// What it listens to lasts as long as the screen: it hides while somebody is watched.
void Panel::OnCreated() {
  using enum MessageBusType;
  // This message is heard twice: here for the account and the favourite, and below, through
  // OnNews, for the quest news.
  MessageBus::Subscribe(PlayerDataSyncFinished, this, &Panel::OnSignedIn);
  MessageBus::Subscribe(OnBuySong, this, &Panel::OnSongsCame);
  for (const MessageBusType news :
       {CloseBattleRankingTut, PlayerDataSyncFinished, LoginParseFailed, FacebookLoginFailed})
    MessageBus::Subscribe(news, this, &Panel::OnNews);
  for (const Ref<ResultOnlineItemView>& row : listItem) {
    row->watching.Add(this, [](const ResultOnlineItemView::Player& player) {
      SpectatorMode* const watching = SpectatorMode::Current();
      if (!watching) return;
      Events().LogSpectatorModeClick();
      watching->Watch(player);
      MessageBus::Announce(Message(MessageBusType::HideOnlineResult, true));
    });
  }
}

void Panel::OnEnabled() {
  MatchResult::OnEnabled();
  if (const auto screens = Cantrels::SceneManager::Instance()) screens->needAds = true;
  if (isSetup) RefreshUI();  // others played on while it was hidden
}

void Panel::OnDisabled() {
  MatchResult::OnDisabled();
  if (!IsPlaying()) return;
  Cantrels::SceneManager::Instance()->needAds = false;
}

// Without a room the values known so far stay, so the type, the id and the player's own sid can
// still be used after the connection is gone.
void Panel::KnowRoom() {
  if (!Room()) return;
  roomType = Room()->RoomType();
  room_id = Room()->unique_id;
  ownSid_ = Sid();
}

void Panel::Setup() {
  // Without a room there is something to show only if TakeFinish has already kept the players.
  if (!Room() && !isOver_) return;
  // The song, the report, the time and the advert below belong to the first call; a later one just
  // brings the places up to date.
  if (isSetup) return RefreshUI();
  isSetup = true;
  GlobalService::Instance()->isGamePlay = false;  // signing in here waits for the end of the song
  KnowRoom();
  const SongRow& played = GlobalService::Instance()->CurrentSongPlay();
  // song_ stays empty if the catalogue doesn't have the song, and whatever uses it has to ask
  // first.
  if (played) song_ = GlobalService::GetSongDataItemFromId(played->qrdID, played->id);
  textReplay->SetActive(!IsQuick());
  textRematch->SetActive(IsQuick());
  lbStatusGame->SetText(Localization::Get("191"));
  object().SetActive(true);
  StartRoutine(Rise());
  ShowSong();
  if (!isOver_) RefreshUI();
  // This reads players_ and ownSid_, so it comes after KnowRoom and RefreshUI, and before
  // AskForAd, which chooses by its answer.
  abtestRankIntro = WillExplainSeason();
  Report();
  CountTime();
  AskForAd();
}

// Fingers still play when it comes.
Routine Panel::Rise() {
  sheet->GetInParents<Canvas>()->Fit();
  const float below = -RectOf(*sheet).Height();
  // The sheet starts its own height below its place and slides up to 0, while the dimming goes
  // from 0 to 1 in the same time.
  RectOf(*sheet).position.y = below;
  TweenNumber(*sheet, below, 0, kRise, [this](float y) { RectOf(*sheet).position.y = y; }).SetRealTime();
  dim->alpha = 0;
  TweenNumber(*dim, 0, 1, kRise, [this](float alpha) { dim->alpha = alpha; }).SetRealTime();
  // The lock belongs to the routine, so it holds through the wait and is let go when the routine
  // ends.
  const ResultTouchLock lock;
  co_await RealSeconds(kRise);
}

void Panel::Report() const {
  Analytics::SetCurrentLocation(Analytics::LOCATION::result);
  if (IsQuick() && ConfigManager::Instance()->configs->isEnableMakingOnline)
    Events().LogNormalAnalytic("MP_quickmatch_end");
  Analytics::LogEventOnlineWithType(Analytics::ONLINEMODE_SONGEND, !IsQuick());
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return;
  Events().LogSongResult(song, "battle_mode");
  // There may be no field to ask for the percentage, and a play of 15 seconds or less doesn't
  // count for this event.
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (field && counter().time_played > kShortPlay)
    Events().Log_Me_Result(song, counter().score, field->PercentHit(), 0, "battle_mode");
}

// Adds this battle to the total kept on the device. The total starts from 1: with nothing stored,
// a play of 90 seconds leaves 91. Setup calls it once for each screen, so no battle is added
// twice.
void Panel::CountTime() const {
  constexpr const char* kTimeOfBattles = "INC_TIME_GAMEPLAY_MP";
  const float total = preferences().GetFloat(kTimeOfBattles, 1) + counter().time_played;
  preferences().SetFloat(kTimeOfBattles, total);
  Events().AddFirebaseUserProperties("TimeMP", std::to_string(total));
}

// News takes the place of the advert, unless the season is to be explained. In both cases goOn
// runs in the end and raises isAdOver_, without which neither news nor shards are told. The screen
// may be gone by the time an advert ends, so goOn asks for it first.
void Panel::AskForAd() {
  const auto goOn = [self = Ref(this)] {
    if (!self) return;
    self->isAdOver_ = true;
    self->TellNews();
    self->TellShards();
  };
  const bool hasNews = QuestManager::Instance()->isChanged && !abtestRankIntro;
  hasNews ? goOn() : AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "result_online", goOn);
}

// It may be called at any moment: after the advert, at the end, or when one of the messages behind
// OnNews arrives. A call that comes too early does nothing, and a later one makes up for it.
void Panel::TellNews() {
  if (isAdOver_ && !isLeaving_ && object().IsActiveInHierarchy()) QuestManager::Instance()->ShowNews();
}

// ---- The places

void Panel::RefreshUI() {
  // From here on players_ holds the final copies, and the room's list may already belong to
  // another battle.
  if (isOver_) return;
  // An empty list is not taken over, so the last places known stay on the screen.
  if (Room() && !Room()->list_player_view.empty()) players_ = Room()->list_player_view;
  ShowPlaces();
}

// Rows stand 112 apart, and the player's own gets 6 more above and below. If it is the second of
// three, the first stands at 0, the own at -118 and the third at -236.
void Panel::ShowPlaces() {
  constexpr float kRow = 104, kGap = 8, kOwnRoom = 6;
  float y = 0;
  for (size_t i = 0; i < listItem.size(); ++i) {
    const bool isTaken = i < players_.size();
    if (isTaken) {
      // Looks for the row that already shows this player, so that the row moves with the player
      // and keeps its running score. The search begins at i, since the rows before it are settled.
      // When A, B, C becomes B, A, C, the row of B is found at 1 and swapped with 0; A is then
      // found at 1, where it belongs, and isn't rising.
      const auto its = std::find_if(listItem.begin() + ptrdiff_t(i), listItem.end(), [&](const auto& row) {
        return row->M_player() && row->M_player()->sid == players_[i]->sid;
      });
      const bool isRising = its != listItem.end() && its != listItem.begin() + ptrdiff_t(i);
      if (isRising) std::swap(listItem[i], *its);
      ResultOnlineItemView& row = *listItem[i];
      row.object().SetActive(true);
      // The place has to be set before RefreshItem, which chooses between the looks of the first
      // and the others by it.
      row.SetIndex(int(i) + 1);
      row.RefreshItem(ownSid_, players_[i]);
      const float room = row.IsMe() ? kOwnRoom : 0;
      row.StandAt(y - room, isRising);
      y -= kRow + kGap + 2 * room;
    } else {
      listItem[i]->object().SetActive(false);
    }
  }
}

// Until the place is known position is 0, and 0 - 1 as a size_t is the largest number there is, so
// the answer is null. The same holds for a place beyond the rows.
ResultOnlineItemView* Panel::OwnRow() const {
  const size_t place = size_t(position) - 1;
  return place < listItem.size() ? listItem[place].Get() : nullptr;
}

// Rooms bring no points, and neither does a place outside the configured list, such as -1 for a
// player who isn't found.
int Panel::PointsFor(int place) const {
  const std::vector<int>& points = ConfigManager::Instance()->configsFrb->pointForRankBattle;
  return IsQuick() && place >= 0 && place < int(points.size()) ? points[size_t(place)] : 0;
}

// ---- The end

void Panel::TakeFinish() {
  // OnFinish calls this too, so whichever comes first takes the result and the other changes
  // nothing.
  if (std::exchange(isOver_, true)) return;
  KnowRoom();
  // The room goes on to its next battle.
  if (Room() && !Room()->list_player_view.empty()) players_ = Room()->list_player_view;
  // The list holds shared pointers: copying it alone would leave the room and this screen with the
  // same players, so each one is copied as well.
  for (auto& player : players_) player = std::make_shared<ServerPlayerView>(*player);
  // If the player isn't on the list, position and score stay 0, and there is no own row for shards
  // or the season.
  const auto own = std::ranges::find(players_, Sid(), [](const auto& player) { return player->sid; });
  if (own != players_.end()) {
    position = int(own - players_.begin()) + 1;
    score = (*own)->score;
  }
  APIRankingController& seasons = *APIRankingController::Instance();
  seasons.RankingData().SetPlayed();
  seasons.SetLastTimePlayed();
  // It comes last, since isOver_ and the final players decide what is recorded.
  Record();
}

// The place handed in isn't used; TakeFinish works it out from the list. TakeFinish has to come
// before Setup, which without a room opens only once isOver_ is set, and which reads the players
// to decide about the season.
void Panel::OnFinish(int) {
  if (std::exchange(isFinishRoom, true)) return;
  TakeFinish();
  ImageFactory::FlushMemory();
  ReleaseUnused();
  Setup();
  object().SetActive(true);
  // The question whether to leave has lost its point. Lowering the flag also makes a late yes do
  // nothing, since the answer checks it.
  if (std::exchange(isAsking_, false))
    Cantrels::SceneManager::Instance()->ClosePopupWithName(std::string(EnumName(Scenes::MessageBoxPopupNew)));
  runningScoreObj->SetActive(false);
  btnShare->SetActive(GameConfigFirebase::useFacebookLogin() && SocialPost::IsOpen());
  if (players_.empty()) return;
  ShowEnd();
  WatchHost();
  TellNews();
  TellShards();
  ExplainSeason();
}

void Panel::ShowEnd() {
  ShowPlaces();
  const bool hasSeasons = IsBattleRankingOn();
  // There may be more players than rows or the other way round; only the pairs are shown.
  const size_t count = std::min(players_.size(), listItem.size());
  for (size_t i = 0; i < count; ++i) {
    listItem[i]->ShowRubyResult(players_[i], count, hasSeasons ? PointsFor(int(i)) : 0);
    // The last place settles first and the winner last: with four rows the delays are 0.36, 0.24,
    // 0.12 and 0 seconds from the top.
    listItem[i]->ComeToRest(float(count - 1 - i) * float(kBetweenRows));
  }
  StartRoutine(ShowStatusOver());
}

Routine Panel::ShowStatusOver() {
  lbStatusGame->SetText(Localization::Get("192"));
  co_await Seconds(kStatusOver);
  status->SetActive(false);
}

// Only to who can sign in here for those points.
bool Panel::WillExplainSeason() const {
  // Setup asks this while the battle may still go on, so it goes by the place and score of that
  // moment.
  const auto condition = ConditionBattleRankingPromote::Read();
  const auto own = std::ranges::find(players_, ownSid_, [](const auto& player) { return player->sid; });
  return IsQuick() && IsBattleRankingOn() && condition && condition->enableTutorial &&
         own != players_.end() &&
         ResultOnlineItemView::WillOfferSignIn(**own, PointsFor(int(own - players_.begin()))) &&
         preferences().GetInt(BattleRankingTutorial::PREF_BATTLE_TUT) == 1;
}

// The place may have changed since abtestRankIntro was set, so the row is asked whether it really
// offers to sign in.
void Panel::ExplainSeason() {
  const ResultOnlineItemView* const own = OwnRow();
  if (!abtestRankIntro || !own || !own->OffersSignIn()) return;
  // By now the rows are still: with four of them, the first one's points are fully shown after
  // 0.36 + 0.25 + 0.25 = 0.86 seconds.
  CallLater(kAtRest,
            [this, row = Ref(own)] {
              if (isLeaving_ || !row) return;
              SV_Root::Instance()->LoadPopup("BattleRankingTutorial",
                                             std::vector<Ref<UiRect>>{RectOf(row->object()), replayRect});
            },
            {.owner = this});
}

// ---- Shards

void Panel::Init(int) {
  // Without this call shards_ stays empty, and SaveSong and TellShards do nothing.
  shards_.emplace();
}
void Panel::SaveSong() {
  if (shards_) shards_->SaveSong();
}

// Once the end is seen, and no advert lies over it.
void Panel::TellShards() {
  if (!shards_ || !isFinishRoom || !isAdOver_ || !OwnRow() || !IsUsingShards()) return;
  // The flag is raised only after every condition above is met, so a call that comes too early
  // doesn't use up the one telling.
  if (std::exchange(areShardsTold_, true)) return;
  const int needed = ResultSongShardSystem::Needed();
  ResultSongShardComponent& bar = OwnRow()->Shards();
  bar.Show(shards_->Before(), needed);
  // When a song is won, the bar runs to its end whatever Held() says by then, and the popup
  // follows once it is full.
  const bool isFull = bool(shards_->songData());
  bar.Fill(isFull ? needed : ResultSongShardSystem::Held(), [self = Ref(this), isFull] {
    if (self && isFull) self->ShowUnlockPopup();
  });
}

void Panel::ShowUnlockPopup() {
  if (isLeaving_) return;
  // The bar goes back from full to what is held now. The own row is certain here: TellShards has
  // checked it, and position doesn't change after the end.
  OwnRow()->Shards().Show(ResultSongShardSystem::Held(), ResultSongShardSystem::Needed());
  SV_Root::Instance()->LoadPopup("SongShardPopup", WonSong{shards_->songData(), [self = Ref(this)] {
                                                             if (self) self->Play(self->shards_->songData());
                                                           }});
}

// ---- Writing it down

void Panel::Record() {
  // Reached from TakeFinish when the battle ends, or from ChooseWay when the player leaves
  // earlier. The first one counts, so no win, loss or rating is added twice.
  if (std::exchange(recorded, true)) return;
  const int place = PlaceOf(players_, Sid(), isOver_);
  // Being first with no points is not a win. The place is tested before the score, so the list
  // isn't read when it is empty and the place is -1.
  const bool hasWon = place == 0 && players_[0]->score > 0;
  Events().LogEventOnline("Quantity", 1, hasWon ? "PlayerWin" : "PlayerLose");
  Events().LogBattleModeFinish(hasWon);
  PlayerDataService& player = *PlayerDataService::Instance();
  player.AddWinLoseOnlineResult(hasWon);
  if (IsQuick()) player.AddEloSystem(RatingChange(players_, place));
  // A win counts for the quest only if the battle was over; being first on the way out isn't
  // enough.
  if (hasWon && isOver_ && mode() == MutiplayerMode::QuickMatch)
    QuestManager::Instance()->CountQuest(QuestType::WinQuickMatch, 1, true);
  player.ForceSave(true);
  LogInfo("Place " + std::to_string(place + 1) + ", rating " + std::to_string(player.GetEloSystem()));
  // This sends the new totals, so it has to follow the changes to wins, losses and rating above.
  UpdateProfile(player.GetEloSystem(), player.GetOnlineWin(), player.GetOnlineLose(), false);
}

// In a room that would end the battle for the others, too: it asks first.
void Panel::OnProgressRecordWinLose(Action next) {
  // Only those listed after the player matter. In a room, a player who is second of three is asked
  // while the third still runs; if the third is out, or the player is last, next runs at once.
  const auto own = std::ranges::find(players_, Sid(), [](const auto& player) { return player->sid; });
  const bool isOvertaken =
      own != players_.end() && std::any_of(own + 1, players_.end(), [](const auto& player) {
        return player->status == int(PLAYER_VIEW_STATUS::RUNNING);
      });
  if (IsQuick() || isOver_ || !isOvertaken) return next();
  MessageBoxDataModel box(Localization::Get("496"), Localization::Get("264"), {}, Localization::Get("265"),
                          {}, Localization::Get("LeaveBattle"));
  box.isNoSafe = true;
  // The battle may have ended while the box was open. OnFinish then has lowered isAsking_, and
  // next isn't run.
  box.OnYesButtonComplete = [self = Ref(this), next = std::move(next)] {
    if (self && self->isAsking_) next();
  };
  box.OnNoButtonComplete = [self = Ref(this)] {
    if (self) self->isAsking_ = false;
  };
  isAsking_ = true;
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

// ---- Ways on

bool Panel::ChooseWay() {
  // Whoever gets true holds the way until the screen is gone or OnNoAnswer gives it back. The
  // host's timer stops here, so it can't end a departure that is already under way.
  if (std::exchange(isLeaving_, true)) return false;
  hostTime_.Stop();
  Record();
  return true;
}

// The match is told before the next scene opens. closes is false for the ways that lead into
// another lobby, and true for the others.
void Panel::Go(bool closes, const Action& next) {
  leaving(closes);
  next();
}

void Panel::CloseResult() {
  if (isLeaving_) return;
  LogInfo("[ResultOnline][CloseResult] call leave room");
  // The way is chosen inside the answer, not before the question: a player who says no must still
  // find the buttons working.
  OnProgressRecordWinLose([this] {
    if (!ChooseWay()) return;
    Go(true, [this] {
      IsQuick() ? Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3)
                : DelayReconnectSocket();
    });
  });
  Analytics::LogEventOnlineWithType(Analytics::ONLINEMODE_EXIT, !IsQuick());
}

void Panel::PlaySongWithNormal() {
  if (!isLeaving_ && song_) OnProgressRecordWinLose([this] { Play(song_); });
}

void Panel::Play(const Song& song) {
  const PlayRequest play{.song = song, .themes = "DEFAULT"};
  // MayPlay comes first, so that a refusal neither takes the way nor records anything. Go runs its
  // action before it returns, so the reference to play stays valid.
  if (MayPlay(play) && ChooseWay()) Go(true, [&play] { StartPlay(play); });
}

void Panel::OnReplay() {
  if (isLeaving_) return;
  const auto screens = Cantrels::SceneManager::Instance();
  // Without a connection there is nobody to play again with, so this leads back to the main scene.
  if (!IsConnected()) {
    if (ChooseWay()) Go(true, [screens] { screens->OpenScene(Scenes::MergeSceneUI_3); });
    return;
  }
  Analytics::LogEventOnlineWithType(Analytics::ONLINEMODE_REPLAY, !IsQuick());
  // In a room the next battle has to wait for this one, so the player is told and no way is taken.
  if (!IsQuick() && !isFinishRoom)
    return screens->OpenPopup(Scenes::MessageOnlinePopup, Localization::Get("439"));
  if (!ChooseWay()) return;
  if (!IsQuick()) return JoinAgain();
  Go(false, [screens] { screens->OpenScene(Scenes::Lobby, ROOM_TYPE::RANK); });
}

// The host has kept the room, the others knock.
void Panel::JoinAgain() {
  // The loading sign is given 20 seconds and the answer 10, so it is OnAnswer or OnNoAnswer that
  // takes the sign away, not its own limit.
  patience_ = CallLater(kRoomMayTake, [this] { OnNoAnswer(); }, {.owner = this});
  Cantrels::SceneManager::Instance()->SetLoadingVisible("room", true, float(2 * kRoomMayTake));
  const bool isHost = IsOwner();
  // Each request carries its number. If the first gets no answer in time and the player tries
  // again, asked_ is 2, and a late answer to request 1 is not taken for the second one's.
  const auto answered = [self = Ref(this), isHost, asked = ++asked_](ResponseType code) {
    if (!self) return;
    if (self->isLeaving_ && self->asked_ == asked) return self->OnAnswer(code);
    // They were told that it failed, and don't want to sit there.
    if (code == ResponseType::Ok && !isHost && !self->isLeaving_) self->LeaveRoom([](ResponseType) {});
  };
  isHost ? FetchDataRoom(answered) : JoinRoom(room_id, battleSession().CurrentRoomBattlePass, answered);
}

void Panel::OnAnswer(ResponseType code) {
  // Were the timer left running, OnNoAnswer would open the ways again while this one is being
  // taken.
  patience_.Stop();
  Cantrels::SceneManager::Instance()->SetLoadingVisible("room", false);
  // An Ok without a room to enter is handled as a failure.
  if (code == ResponseType::Ok && Room())
    return Go(false, [this] { OpenRoomLobby(*Room(), Analytics::ONLINEMODE_CM_JOINROOM); });
  Analytics::LogEventOnlineWithResult(Analytics::ONLINEMODE_CM_JOINROOM, Analytics::STATE_EVENT::fail);
  TellNoRoom(*this, code);
  Go(true, [this, code] {
    ShowBattleMessage(Localization::Get(WhyNoRoom(code)), [self = Ref(this)] {
      if (self) self->DelayReconnectSocket();
    });
  });
}

void Panel::OnNoAnswer() {
  Cantrels::SceneManager::Instance()->SetLoadingVisible("room", false);
  // The player may choose again. The result isn't recorded a second time, as recorded stays set,
  // but ChooseWay stopped the host's timer, so it is started anew.
  isLeaving_ = false;
  WatchHost();
  ShowBattleMessage(Localization::Get("438"));
}

// ---- The host who only looks

void Panel::WatchHost() {
  // This is for the owner of a room alone. Any chosen way stops the timer, and when it runs out
  // the owner is taken out.
  if (IsQuick() || !IsOwner()) return;
  hostTime_ = CallLater(double(ConfigManager::Instance()->configs->throwTimeOnline),
                        [this] { DisconnectMasterIfThrow(); }, {.owner = this});
}

void Panel::DisconnectMasterIfThrow() {
  if (!ChooseWay()) return;
  Go(true, [this] {
    ShowBattleMessage(Localization::Get("190"), [self = Ref(this)] {
      if (self) self->DelayReconnectSocket();
    });
  });
}

// ---- Somebody signs in here

// It is also told of each newer copy of the profile. The server itself counts the points of who came with an
// account.
void Panel::OnSignedIn(Message&) {
  PlayerDataService& player = *PlayerDataService::Instance();
  const PlayerDataModel& profile = Profile();
  if (song_) ShowFavorite();
  const auto own = std::ranges::find_if(listItem, [](const auto& row) { return row->IsMe(); });
  // Goes on only when a guest has turned into an account. An own row has been through RefreshItem,
  // which sets its player too, so M_player can be read here.
  if (profile.facebook_id.empty() || own == listItem.end() || !IsGuestId((*own)->M_player()->user_id)) return;
  (*own)->M_player()->user_id = profile.facebook_id;
  UpdateProfile(player.GetEloSystem(), player.GetOnlineWin(), player.GetOnlineLose(), true);
  if (const auto& me = battleSession().CurrentBattleUser) {
    me->user_id = profile.facebook_id;
    me->user_name = profile.facebook_name;
  }
  (*own)->ShowSignedIn();
  // Before the end there is no final place to give points for.
  if (isFinishRoom && IsQuick()) AddRankPoint();
}

void Panel::AddRankPoint() {
  const int points = PointsFor(position - 1);
  // The flag is tested last, so a call that has nothing to post leaves it down. The place goes out
  // counted from 0: position 2 is sent as 1.
  if (score < 1 || points < 1 || std::exchange(rankPointSubmitted, true)) return;
  APIRankingController::Instance()->PostScore(points, position - 1);
}
