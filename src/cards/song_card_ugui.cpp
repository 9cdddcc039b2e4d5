/*
 * Draws a song as a card and turns taps on it into playing, previewing, marking or ranking.
 * SetModel is the way in: RefreshItemView works out isLock and shows the button group that fits
 * levelUnlock, then CheckCommonSongStatus fills in preview, rank, names, cover and stars. Messages
 * heard from OnEnabled on redraw parts of this later, and isStale_ puts a recheck off to the next
 * frame. The ways to play meet in OnSongPlayHelper, which tests the right to play before it
 * announces anything and clears _interactable once a song has begun.
 */
#include "cards/song_card_ugui.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/play_song_preview_manager.h"
#include "base/preference_keys.h"
#include "base/time/time_manager.h"
#include "bridge/qrd_helper.h"
#include "cards/approval_process_data.h"
#include "cards/card_questions.h"
#include "cards/song_card_file_selection.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/local_song.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"
#include "session/own_best.h"
#include "session/session_questions.h"
#include "session/song_location.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"
#include "ui/hex_colour.h"
#include "ui/readable_colour.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

// Fields marked Required are used further down without a null check, so one that loses the mark
// needs checks wherever it is used. The names are strings of their own: renaming a member in C++
// doesn't change the name it is known by here.
DESCRIBE(Orvane::Cantrels::SongCardUGUI) {
  using Card = Orvane::Cantrels::SongCardUGUI;
  field("type", &Card::type);
  field("_size", &Card::_size);
  field("LevelUnlockCtrl", &Card::LevelUnlockCtrl).Required();
  field("VideoUnlockCtrl", &Card::VideoUnlockCtrl).Required();
  field("OpenSongCtrl", &Card::OpenSongCtrl).Required();
  field("PackUnlockCtrl", &Card::PackUnlockCtrl).Required();
  field("AmazonPrimeCtrl", &Card::AmazonPrimeCtrl).Required();
  field("SongPackRewardCtrl", &Card::SongPackRewardCtrl).Required();
  field("SongShardUnlockCtrl", &Card::SongShardUnlockCtrl).Required();
  field("SongPriceCtrl", &Card::SongPriceCtrl);
  field("txtLevelUnlock", &Card::txtLevelUnlock).Required();
  field("CardVS", &Card::CardVS);
  field("PlayVS", &Card::PlayVS);
  field("lbSongTitle", &Card::lbSongTitle).Required();
  field("lbAuthor", &Card::lbAuthor).Required();
  field("lbIndex", &Card::lbIndex);
  field("lbSongRanking", &Card::lbSongRanking);
  field("song", &Card::song);
  field("cover", &Card::cover);
  field("stars", &Card::stars).Required();
  field("crowns", &Card::crowns).Required();
  field("imgStars", &Card::imgStars);
  field("imgCrowns", &Card::imgCrowns);
  field("dontShowInAtiveStar", &Card::dontShowInAtiveStar);
  field("songTag", &Card::songTag);
  field("styleLoader", &Card::styleLoader);
  field("PreviewCtrl", &Card::PreviewCtrl);
  field("PredownloadCtrl", &Card::PredownloadCtrl);
  field("PreDownloadDoneImage", &Card::PreDownloadDoneImage);
  field("SongRankingCtrl", &Card::SongRankingCtrl);
  field("toggleFavorite", &Card::toggleFavorite);
  field("buttonRemove", &Card::buttonRemove).Required();
  field("buttonRemoveRect", &Card::buttonRemoveRect).Required();
  field("buttonAddPlaylist", &Card::buttonAddPlaylist);
  field("hasHeart", &Card::hasHeart);
  field("groupButtons", &Card::groupButtons).Required();
  field("xmasSnow", &Card::xmasSnow);
  field("sotdState", &Card::sotdState);
  field("sotdInfo", &Card::sotdInfo);
  field("textSOTD", &Card::textSOTD);
  field("textSOTDAlbum", &Card::textSOTDAlbum);
  field("sotdTimer", &Card::sotdTimer);
  field("bgSOTD", &Card::bgSOTD);
  field("bgRefresh", &Card::bgRefresh);
  field("bgSOTDAlbum", &Card::bgSOTDAlbum);
  field("iconsSOTD", &Card::iconsSOTD);
  field("logoSOTDAlbum", &Card::logoSOTDAlbum);
  method("OnSongPlay", &Card::OnSongPlay);
  method("OnBtnUnlockAds", &Card::OnBtnUnlockAds);
  method("OnBtnPlayOpenSong", &Card::OnBtnPlayOpenSong);
  method("OnBtnUnlockLevel", &Card::OnBtnUnlockLevel);
  method("OnBtnUnlockPackage", &Card::OnBtnUnlockPackage);
  method("OnBtnUnlockAmazon", &Card::OnBtnUnlockAmazon);
  method("OnBtnUnlockSongShard", &Card::OnBtnUnlockSongShard);
  method("OnBtnLockSongShard", &Card::OnBtnLockSongShard);
  method("OnBtnLockPackage", &Card::OnBtnLockPackage);
  method("OnBtnBuy", &Card::OnBtnBuy);
  method("OnBtnPreviewPlay", &Card::OnBtnPreviewPlay);
  method("OnBtnPreviewPause", &Card::OnBtnPreviewPause);
  method("OnBtnToggleFavorite", &Card::OnBtnToggleFavorite);
  method("OnBtnShowRanking", &Card::OnBtnShowRanking);
  method("OnBtnPredownload", &Card::OnBtnPredownload);
  method("ButtonAddPlaylist_OnClick", &Card::ButtonAddPlaylist_OnClick);
  method("ToggleRemoveFromPlaylist_OnValueChanged", &Card::ToggleRemoveFromPlaylist_OnValueChanged);
  method("OpenSOTDInfo", &Card::OpenSOTDInfo);
  method("TriggerPlayTutorial", &Card::TriggerPlayTutorial);
  method("PredownLoadAndCacheSongData", &Card::PredownLoadAndCacheSongData);
}

namespace Orvane::Cantrels {
namespace {

using namespace unlock_code;

constexpr float kLockedAlpha = 0.85f;
// Of the names' room: a button beside them, and a lock, which is wider than the round button. To a lock they
// come closer.
constexpr float kButton = 76, kWiderLock = 24, kCloserToLock = 8;

bool IsTodaysSong(const ConfigSongDataItem& song) {
  return SongOfTheDay::Instance()->IsSongOfTheDay(song.qrdID, song.id);
}

bool IsOwnFile(const ConfigSongDataItem& song) {
  return song.GetTypeData() == ItemSongType::LOCAL_SONG;
}

}  // namespace

// A piano song of type LEVEL gives "songlist/cover|piano", of another type
// "songlist/cover|piano_premium". If the card's own model is a pack it is
// "songlist/cover|piano_album" whatever the type. A Category outside 1 to 3 falls back to the
// premium piano, which also keeps the array index in range.
std::string SongCardUGUI::getCategoryImgName2(const ConfigSongDataItem& song) const {
  constexpr const char* kInstruments[] = {"piano", "band", "guitar"};
  if (song.Category < 1 || song.Category > 3) return "songlist/cover|piano_premium";
  const std::string name = std::string("songlist/cover|") + kInstruments[song.Category - 1];
  if (model && model->IsSongPack()) return name + "_album";
  return song.Types_S() == SongTypes::LEVEL ? name : name + "_premium";
}

// ---- Which song it shows

void SongCardUGUI::SetModel(SongRow row) {
  model = std::move(row);
  if (!model) return;
  // The card is drawn in full right here, so the check that OnEnabled left for the next frame is
  // no longer needed.
  isStale_ = false;
  RefreshItemView();
  CheckCommonSongStatus();
}

void SongCardUGUI::SetTxtIndex(int index) {
  txtIndex = index;
  if (lbIndex) lbIndex->SetText("");
}

void SongCardUGUI::OnCreated() {
  // Kept before FitNames narrows the names for the first time. Later widths are reckoned from this
  // one; reckoned from the current width, they would shrink with each redraw.
  ownNameWidth_ = RectOf(lbSongTitle->object()).Width();
  if (Button* const body = object().Get<Button>()) body->clicked.Add(this, &SongCardUGUI::OnSongCardClick);
}

void SongCardUGUI::OnEnabled() {
  using Type = MessageBusType;
  for (const Type type :
       {Type::PlayerDataSyncFinished, Type::LanguageChanged, Type::OnBuySong, Type::UserLevelChanged})
    MessageBus::Hear(type, this, &SongCardUGUI::OnRefresh);
  for (const Type type : {Type::OnPlayPreview, Type::OnStopPreview, Type::FailToLoadPreview,
                          Type::OnProgressPreview, Type::HighlightSongCard})
    MessageBus::Hear(type, this, &SongCardUGUI::OnPreview);
  MessageBus::Hear(Type::UnlockSongWithVideo, this, &SongCardUGUI::OnUnlockSongWithVideo);
  MessageBus::Hear(Type::DonePredownloadSong, this, &SongCardUGUI::OnDonePredownload);
  if (xmasSnow) xmasSnow->SetActive(ConfigManager::Instance()->configsFrb->showXmasHat2);
  gmApprovalProcess = preferences().GetInt(PreferenceKey::kApproves, 0) == 1;
  // A card that began a song takes PlayOnce taps again from here on.
  _interactable = true;
  isStale_ = model != nullptr;  // its list may give it another song at once
}

void SongCardUGUI::OnFrame() {
  if (!model) return;
  if (std::exchange(isStale_, false)) {
    // isLock is the opposite of unlocked, so the two being equal means that the lock has changed
    // since the card was drawn. A card still locked has true here against false, and the costlier
    // redraw is left out.
    if (isLock == checkSongUnlock(*model)) RefreshItemView();  // it was opened elsewhere
    ShowLight(true);
    CheckCommonSongStatus();
  }
  // State 1 is the head for today's song and state 2 the one for an event without logo or text;
  // both have a running clock.
  if (sotdState && sotdState->state() > 0) ShowTime();
}

// ---- What the song says

void SongCardUGUI::RefreshItemView() {
  isLock = !checkSongUnlock(*model);
  if (song) song->alpha = isLock ? kLockedAlpha : 1;
  switch (model->levelUnlock) {
    case kVideo: ShowGroup(*VideoUnlockCtrl, !isLock); break;
    case kPack: ShowGroup(*PackUnlockCtrl, !isLock); break;
    case kOpen: ShowGroup(*OpenSongCtrl, !isLock); break;
    case kEventDrop:
      ShowGroup(*AmazonPrimeCtrl, !isLock);
      // Has to follow ShowGroup, which hides the price again.
      if (isLock) ShowSongPrice();
      break;
    case kShard: ShowGroup(*SongShardUnlockCtrl, !isLock); break;
    case kPackReward: ShowGroup(*SongPackRewardCtrl, !isLock); break;
    // Other codes are taken for the level that opens the song, and a locked card names it.
    default:
      ShowGroup(*LevelUnlockCtrl, !isLock);
      if (isLock) ShowLevel();
  }
  ShowLight(true);

  if (styleLoader) {
    styleLoader->SetId(SongCard_BGStyle::StyleOf(*model));
    styleLoader->SetIdCorner(model->bgCornerImgUrl);
  }
  if (songTag) {
    songTag->object().SetActive(!model->typeSong.empty());
    if (!model->typeSong.empty()) songTag->UpdateUI(model->typeSong);
  }
  if (SongRankingCtrl) SongRankingCtrl->object().SetActive(false);
  const auto tests = ABTestManager::Instance();
  // The heart is for open songs on cards that have one. The playlist button takes its place on
  // cards without hearts, so the two don't show together after a redraw.
  if (toggleFavorite) toggleFavorite->object().SetActive(hasHeart && !isLock);
  if (buttonAddPlaylist)
    buttonAddPlaylist->SetActive(!hasHeart && whoPlays().IsGrownUp() && tests->IsPlaylistEnabled());
  FitNames();
  ShowSongOfTheDay();
}

// The names get what the button or lock, and a button beside it, leave them. There composers stand by their
// last name.
void SongCardUGUI::FitNames() {
  float taken = isLock ? kWiderLock : 0;
  for (SceneObject* const button :
       {toggleFavorite ? &toggleFavorite->object() : nullptr, buttonAddPlaylist.Get()}) {
    if (!button || !button->IsActive()) continue;
    RectOf(*button).position.x = -kButton - 16 - taken;
    taken += kButton;
  }
  for (const Ref<MoveTextBox>& name : {lbSongTitle, lbAuthor})
    RectOf(name->object()).SetWidth(ownNameWidth_ - taken + (isLock ? kCloserToLock : 0));
  // One side button is enough for the short form of the composer; a lock alone, at 24, is not.
  hasLittleRoom_ = taken >= kButton;
  if (model) ShowAuthor();
}

void SongCardUGUI::ShowAuthor() {
  lbAuthor->SetPlainText(hasLittleRoom_ ? ShortArtistLine(model->artistId, model->singerName)
                                        : ArtistLine(model->singerName));
}

// What a live event puts around a button that plays.
static void ShowPartyFrame(const SceneObject& card, bool isOpen) {
  if (SceneObject* const frame = card.Find("PartyFrame")) frame->SetActive(isOpen);
}

// Nothing here remembers which group was shown. RefreshItemView finds it again from the model.
void SongCardUGUI::HideAllPlayBtn() {
  ShowPartyFrame(object(), false);
  if (SongPriceCtrl) SongPriceCtrl->object().SetActive(false);
  for (const Ref<VisualState>& group : {LevelUnlockCtrl, VideoUnlockCtrl, OpenSongCtrl, PackUnlockCtrl,
                                        AmazonPrimeCtrl, SongPackRewardCtrl, SongShardUnlockCtrl})
    group->object().SetActive(false);
}

// Without a price it stays as it is. A child has no diamonds.
void SongCardUGUI::ShowSongPrice() {
  if (!SongPriceCtrl || !whoPlays().IsGrownUp() || PriceOf(*model).full < 1) return;
  // ShowGroup has just turned this group on; the price takes its place, and the party frame is for
  // buttons that play.
  AmazonPrimeCtrl->object().SetActive(false);
  ShowPartyFrame(object(), false);
  SongPriceCtrl->object().SetActive(true);
  SongPriceCtrl->SetSong(model);
}

void SongCardUGUI::ShowGroup(VisualState& shown, bool isOpen) {
  if (SongPriceCtrl) SongPriceCtrl->object().SetActive(false);
  for (const Ref<VisualState>* group : {&LevelUnlockCtrl, &VideoUnlockCtrl, &OpenSongCtrl, &PackUnlockCtrl,
                                        &AmazonPrimeCtrl, &SongPackRewardCtrl, &SongShardUnlockCtrl}) {
    // The groups are compared by address, so shown must be one of these members and not a copy. It
    // is left out of the hiding so that it isn't switched off and on again at each redraw.
    if (group->Get() != &shown) (*group)->object().SetActive(false);
  }
  shown.object().SetActive(true);
  shown.SetState(isOpen ? 1 : 0, true);
  ShowPartyFrame(object(), isOpen);
}

void SongCardUGUI::ShowLevel() {
  txtLevelUnlock->SetText(FillText("198", "-", "<b>" + std::to_string(model->levelUnlock) + "</b>"));
}

// Today's song wears a head with the time that is left; a live event brings its own name and colours.
void SongCardUGUI::ShowSongOfTheDay() {
  if (!sotdState) return;
  const bool isToday = IsTodaysSong(*model);
  sotdState->SetState(isToday ? 1 : 0, true);
  // No time left can equal -1, so ShowTime below writes the clock even if the second hasn't
  // changed since the last song.
  shownSeconds_ = -1;
  if (!isToday) return;
  const std::optional<SOTDFeature> event = AskedBySession().songOfTheDayFeature();
  const bool hasName = event && !event->featureName.empty();
  // The event's name goes through the same lookup as the usual heading.
  if (textSOTD) textSOTD->SetText(Localization::Get(hasName ? event->featureName : "SongOfTheDay"));
  if (event) DressAsEvent(*event);
  ShowTime();
}

// First takes over the event's logo, text and colours, then corrects the colours of the writing
// against what lies behind it. An empty colour leaves that part as it was. sotdState has to be
// there, as ShowSongOfTheDay makes sure.
void SongCardUGUI::DressAsEvent(const SOTDFeature& event) {
  const auto colour = [](auto& part, const std::string& text) {
    if (part && !text.empty()) part->colour = HextoColor(text);
  };
  const bool hasLogo = !Trim(event.logoUrl).empty();
  if (logoSOTDAlbum) {
    logoSOTDAlbum->object().SetActive(hasLogo);
    if (hasLogo) logoSOTDAlbum->UpdateImageURL(event.logoUrl);
  }
  if (textSOTDAlbum) {
    textSOTDAlbum->object().SetActive(!hasLogo);
    if (!hasLogo && !event.textLogo.empty()) textSOTDAlbum->SetText(Localization::Get(event.textLogo));
  }
  // With neither logo nor text the album part would be bare, so the head changes to its third
  // state.
  if (!hasLogo && event.textLogo.empty()) sotdState->SetState(2, true);
  colour(textSOTDAlbum, event.textColorLogo);
  colour(bgSOTDAlbum, event.bgColorLogo);
  colour(sotdTimer, event.textColorRefresh);
  colour(bgRefresh, event.bgColorRefresh);
  colour(textSOTD, event.textColorSOTD);
  colour(bgSOTD, event.bgColorSOTD);
  if (!bgSOTD || !textSOTD) return;
  // Whatever colours come, the head can be read.
  const Colour head = bgSOTDAlbum ? Over(bgSOTD->colour, bgSOTDAlbum->colour) : bgSOTD->colour;
  // The icons copy this colour on the next line, so it has to be corrected first.
  textSOTD->colour = ReadableOn(head, textSOTD->colour);
  for (const Ref<Image>& icon : iconsSOTD) icon->colour = textSOTD->colour;
  if (textSOTDAlbum) textSOTDAlbum->colour = ReadableOn(head, textSOTDAlbum->colour);
  // The timer stands on its own patch, so that patch is laid over the head before the contrast is
  // judged.
  if (sotdTimer && bgRefresh)
    sotdTimer->colour = ReadableOn(Over(head, bgRefresh->colour), sotdTimer->colour);
}

void SongCardUGUI::ShowTime() {
  if (!sotdTimer) return;
  const double left = SongOfTheDay::Instance()->endOfSOTD.SecondsSince(TimeManager::Instance()->GameTime());
  // Runs on each frame, but the text is set only when the whole second changes. The sign is tested
  // on the double: -0.5 would be cut to 0 and pass as a time still left. Once the time is over,
  // the last text stays.
  if (left < 0 || int64_t(left) == shownSeconds_) return;
  shownSeconds_ = int64_t(left);
  char clock[32];
  // 18729 seconds give 05:12:09: 18729 / 3600 = 5, 312 % 60 = 12, 18729 % 60 = 9. Hours aren't
  // wrapped at 24.
  std::snprintf(clock, sizeof clock, "%02d:%02d:%02d", int(shownSeconds_ / 3600),
                int(shownSeconds_ / 60 % 60), int(shownSeconds_ % 60));
  sotdTimer->SetText(FillText("1166", "{0}", clock));
}

void SongCardUGUI::OpenSOTDInfo() {
  // The flag is set by the test itself, so taps while the bubble is up start no second one. It
  // takes 0.2 + 2 + 0.2 seconds, and the last call of the sequence opens the way again.
  if (!sotdInfo || std::exchange(isSOTDInfoOpen, true)) return;
  constexpr float kPop = 0.2f, kRead = 2;
  Sequence bubble(*this);
  bubble.Append(TweenScale(*sotdInfo, 1, kPop)).AppendInterval(kRead).Append(TweenScale(*sotdInfo, 0, kPop));
  bubble.AppendCall([this] { isSOTDInfoOpen = false; });
}

// ---- What the player has to do with it

void SongCardUGUI::CheckCommonSongStatus() {
  CheckPreviewStatus();
  HidePredownload();
  const std::optional<int> place = AskedByCards().placeAmongFriends(*model);
  if (SongRankingCtrl) SongRankingCtrl->SetState(place ? 0 : 1);
  // A place of 0 or less reads "-". Without any place the text stays and the control goes to state
  // 1.
  if (lbSongRanking && place) lbSongRanking->SetText(*place > 0 ? std::to_string(*place) : "-");
  CheckUIStatus();
  const auto record = OwnBest(model.get(), GAME_PLAY_MODE::NORMAL);
  // Without a record star and score are -1, which tells "never played" from a played song with 0
  // stars.
  record ? SetNumStarCrown(record->crown, record->star, record->score) : SetNumStarCrown(0, -1, -1);
}

void SongCardUGUI::CheckUIStatus() {
  ShowAuthor();
  lbSongTitle->SetPlainText(model->songName);
  if (toggleFavorite)
    toggleFavorite->SetSilently(IsOwnFile(*model) ? LocalSong::Instance().IsFavorite(model->id)
                                                  : Profile().IsFavorite(model->GetCorrectSongId()));
  LoadCoverIMG();
}

void SongCardUGUI::SetNumStarCrown(int crown, int star, int score) {
  // Cards with dontShowInAtiveStar show no empty stars for an unplayed song; others show the row
  // unlit.
  const bool isHidden = dontShowInAtiveStar && (star < 0 || score < 0);
  // One crown is enough to replace the stars. Crown 0 and star 2 light two stars; crown 1 and star
  // 3 show the crowns with one lit.
  stars->SetActive(!isHidden && crown < 1);
  crowns->SetActive(!isHidden && crown >= 1);
  for (size_t i = 0; i < imgStars.size(); ++i) imgStars[i]->SetActive(int(i) < star);
  for (size_t i = 0; i < imgCrowns.size(); ++i) imgCrowns[i]->SetActive(int(i) < crown);
}

void SongCardUGUI::CheckPreviewStatus() {
  if (!PreviewCtrl || !model) return;
  const bool isMine = PlaySongPreviewManager::Instance()->IsSongPlaying(model->id, model->qrdID);
  // "Coming" is for the stretch in which the preview is this song's but isn't heard yet.
  PreviewCtrl->SetState(!isMine ? "Silent" : PlaySongPreviewManager::Coming() ? "Coming" : "Heard");
}

// The mark comes with news only. Whether a song's files are there is looked up when it matters: that takes
// longer than all else on a card.
void SongCardUGUI::HidePredownload() {
  if (!PredownloadCtrl) return;
  // An earlier mark may still be shrinking or waiting to, and that tween would go on working on
  // the next mark.
  KillTweens(PredownloadCtrl->object());
  PredownloadCtrl->object().SetActive(false);
}

void SongCardUGUI::OnDonePredownload(Message& message) {
  if (!model || !PredownloadCtrl) return;
  const auto* const news = message.data.As<PreDownloadSongManager::News>();
  // Each card hears the news of all songs and keeps to its own. A message without News gets past
  // this test, hides the mark and ends two lines below.
  if (news && news->songId != model->GetCorrectSongId()) return;
  HidePredownload();
  if (!news || news->state != PreDownloadState::DONE) return;
  SceneObject& mark = PredownloadCtrl->object();
  // The last mark was shrunk to nothing, not switched off, so its size has to be given back.
  mark.SetLocalScale({1, 1});
  mark.SetActive(true);
  PredownloadCtrl->SetState(0);
  if (PreDownloadDoneImage) {
    PreDownloadDoneImage->SetLocalScale({0, 0});
    TweenScale(*PreDownloadDoneImage, 1, 0.5f).SetEase(Ease::OutBack);
  }
  // The tick grows for 0.5 seconds, and from 1.5 on the whole mark shrinks, gone at 1.7.
  TweenScale(mark, 0, 0.2f).SetDelay(1.5f).SetEase(Ease::InBack);
}

// ---- Light

void SongCardUGUI::HighlightCard(bool isHighlighted) {
  Highlight(isHighlighted, false);
  model->highlight = isHighlighted;
}

void SongCardUGUI::Highlight(bool isHighlighted, bool atOnce) {
  if (!CardVS) return;
  // The play button follows at once even if the card itself then takes its time.
  if (PlayVS && PlayVS->state() != int(isHighlighted)) PlayVS->SetStateWithoutTransition(isHighlighted);
  if (!atOnce && CardVS->state() == int(isHighlighted)) return;  // or on its way there
  // A change under way takes no other one.
  atOnce || CardVS->isTweening() ? CardVS->SetStateWithoutTransition(isHighlighted ? 1 : 0)
                                 : CardVS->SetState(isHighlighted ? 1 : 0);
}

void SongCardUGUI::ShowLight(bool atOnce) {
  const SongRow& lit = PlaySongPreviewManager::CurrentHighlightSong();  // maybe another copy
  // With previews lighting cards, the lit song decides and the model's own mark doesn't count.
  // Songs are compared with Equals, as their pointers may differ for the same song.
  Highlight(PlaySongPreviewManager::LightsCards() ? lit && lit->Equals(*model) : model->highlight, atOnce);
}

void SongCardUGUI::OnPreview(Message&) {
  CheckPreviewStatus();
  if (model) ShowLight(false);
}

bool SongCardUGUI::PlayerLightsCards() {
  return PlaySongPreviewManager::LightsCards() &&
         (PlayerDataService::Instance()->isTutorialDone() || Norq::GameConfig::GameConfigManager::Shared()
                                                                 .FeatureConfig->SongCardEffect.Config()
                                                                 ->EnableTutorialCardHighlight);
}

// For changes to the player, the language or what is owned. Stars, rank and preview state aren't
// looked up again here.
void SongCardUGUI::OnRefresh(Message&) {
  if (!model) return;
  RefreshItemView();
  CheckUIStatus();
}

// ---- Playing

void SongCardUGUI::OnSongCardClick() {
  if (!model) return;
  SongCardClicked = true;
  // An open song with a plain level, say 6, goes through OnBtnUnlockLevel with its callBefore. A
  // negative code or a locked card goes to PlayOnce.
  if (ConfigManager::Instance()->configsFrb->isStartSongCard)
    model->levelUnlock < 0 || isLock ? PlayOnce() : OnBtnUnlockLevel();
  if (!PlayerLightsCards()) return;
  const auto previews = PlaySongPreviewManager::Instance();
  if (previews->IsSongPlaying(model->id, model->qrdID)) {
    // A second tap on the sounding card silences it; a tap on another one starts that song's
    // preview instead.
    previews->StopPreview();
  } else if (IsSongAtHand(*model)) {
    previews->PlayPreview(model);
  }
}

void SongCardUGUI::PlayOnce() {
  // OnSongPlayHelper clears _interactable when a song begins, so further taps on the card's body
  // don't begin it again.
  if (_interactable) OnSongPlay();
}

void SongCardUGUI::OnBtnUnlockLevel() {
  if (preferences().GetInt(PreferenceKey::kWasResultLeft) == 0)
    AnalyticsHelper::Instance().LogSongNextOnboarding(model);
  if (callBefore) callBefore(model);
  OnSongPlay();
}

void SongCardUGUI::OnSongPlay() {
  if (!model || ArePricesAtRest()) return;  // a second tap on the price was none to play
  // Playing then waits for the popup's button, so nothing of the normal way may run yet.
  if (gmApprovalProcess) return AskForFiles();
  OnSongPlayHelper(PlayRight::None);
  ChooseFiles();
}

// Those who approve songs say which of its files they want to hear.
void SongCardUGUI::AskForFiles() {
  const auto play = [self = Ref(this)](const std::string& sound, const std::string& levelData) {
    if (!self) return;
    if (self->callBefore) self->callBefore(self->model);
    self->OnSongPlayHelper(PlayRight::None);
    // OnSongPlayHelper returns nothing, but clears _interactable as its last step after all its
    // early returns. The flag is therefore read as the sign that the song has begun, and the
    // chosen files are handed on only then.
    const bool hasBegun = !self->_interactable;
    if (hasBegun) QRDHelper::Instance()->ChooseFiles(sound, levelData);
  };
  SV_Root::Instance()->LoadScreen("ApprovalProcessPopup",
                                  ApprovalProcessData{.songId = model->qrdID,
                                                      .mp3SlotId = QRDHelper::BGM_SlotID_Test,
                                                      .levelDesignSlotId = QRDHelper::LEVELDATA_SlotID_Test,
                                                      .onBtnPlayClicked = play});
}

// Cards with two choosers have them for that: the first is for the notes.
void SongCardUGUI::ChooseFiles() const {
  const std::vector<SongCardFileSelection*> choosers = object().GetAllInChildren<SongCardFileSelection>(true);
  if (choosers.size() == 2)
    QRDHelper::Instance()->ChooseFiles(choosers[1]->ChosenId(), choosers[0]->ChosenId());
  else if (QRDHelper::IsInstanceValid()) QRDHelper::Instance()->ForgetChosenFiles();
}

void SongCardUGUI::OnSongPlayHelper(PlayRight right) {
  // The tests run from the quiet to the talkative. A locked song shows what opens it and never
  // gets to IsSongAtHand, which would add a toast about files. Nothing is announced or logged
  // until all have passed.
  if (::Cantrels::SceneManager::Instance()->IsWaiting()) return;
  const PlayRequest play{.song = model, .themes = model->ActionPhase, .from = from, .right = right};
  if (!MayPlay(play)) return ShowWhatOpens(*model);
  if (GlobalService::CheckConditionPlaySongWithJapan() || !IsSongAtHand(*model)) return;
  // The order matters to listeners: they hear of the click, then of the release of the gameplay
  // core, and OnSongSelected comes after both, with the song's location already written.
  OnSongPlayClicked(this, model);
  MessageBus::Announce(Message(MessageBusType::ReleaseGameplayCore));
  if (PlayerDataService::Instance()->isTutorialDone())
    songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(tempPos, "");
  OnSongSelected(play);

  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  SongCardClicked ? analytics.LogSongCardClick(model, "normal") : analytics.LogSongClick(model, "normal");
  const auto config = ConfigManager::Instance();
  const MergeSceneType tab = config->CurrentSceneType();
  const bool isFound = tab == MergeSceneType::SEARCH || tab == MergeSceneType::DISCOVERY;
  // Search words are logged only when the song was picked in a tab where they led to it.
  if (isFound && !Trim(config->CurrentSearchTxt).empty())
    analytics.LogNormalAnalytic("search_song", "input", config->CurrentSearchTxt);
  analytics.LogSongReplay3StarsMM(model);
  analytics.LogSongStartUnique(true, model);
  if (tab == MergeSceneType::HOME) analytics.LogSongReplayMM(true, model->GetIndexSong(), model);
  _interactable = false;
}

// Every card of the song hears of the reward; the first to take it counts it, so that it counts once.
void SongCardUGUI::OnUnlockSongWithVideo(Message&) {
  const auto ads = AdHelper::Instance();
  // The reward names its song by id in songIdToUnlock. Cards of other songs leave it alone.
  if (!model || model->id < 1 || model->highlight || ads->isWatchAdSOTD ||
      ads->songIdToUnlock.first != model->id)
    return;
  // Emptied before anything else, so the next card of the same song finds no match and doesn't
  // count the video again.
  ads->songIdToUnlock = {};
  PlayerDataModel& player = Profile();
  const std::string& id = model->IdToString();
  const int watched = player.SyncLocalData().CountVideoAdsSongUnlock.SetVideoWatched(id);
  // A song that was never played gets a record first; one that has a record keeps it.
  if (PlayerDataModel::SongRecord record; !player.GetPlayerSongData(id, record))
    player.SetSongData(id, std::make_shared<PlayerSongModel>(model->id, 0, 0, -1, 0, true, model->qrdID));
  PlayerDataService::Instance()->ForceSave(true);
  RefreshItemView();
  // With totalVideoUnlock at 2, a count of 1 only redraws the card and a count of 2 starts the
  // song. PlayRight::Video goes along, so that MayPlay learns by what right it is played.
  if (watched >= model->totalVideoUnlock) OnSongPlayHelper(PlayRight::Video);
}

// ---- Its other buttons. They rest while a new player is led past them.

void SongCardUGUI::OnBtnPreviewPlay() {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding || !IsSongAtHand(*model)) return;
  PlaySongPreviewManager::Instance()->PlayPreview(model);
}

void SongCardUGUI::OnBtnPreviewPause() {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  PlaySongPreviewManager::Instance()->StopPreview();
}

void SongCardUGUI::OnBtnToggleFavorite(bool isOn) {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  if (IsOwnFile(*model)) {
    LocalSong::Instance().SetFavorite(model->id, isOn);
    // Read back from the store, so the heart shows what was kept and not merely what was tapped.
    return toggleFavorite->SetSilently(LocalSong::Instance().IsFavorite(model->id));
  }
  // The wish is counted only when the profile reports success.
  if (Profile().SetFavorite(model.get(), isOn, from)) AskedByProfile().countWish();
}

void SongCardUGUI::OnBtnShowRanking() {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  // An older home shows the board itself.
  if (AskedBySession().olderHomeTab())
    return MessageBus::Announce(Message(MessageBusType::LevelRankingClick, model));
  MessageBus::Announce(Message(MessageBusType::OnHideMergeSceneUI));
  AnalyticsHelper::Instance().LogOpenLeaderBoardClick(from == "result" ? "rcmd_result" : "song_card");
  SV_Root::Instance()->LoadScreen("LeaderboardPopup", model);
}

void SongCardUGUI::OnBtnPredownload() {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  const auto files = PreDownloadSongManager::Instance();
  // In any other state, DONE for one, a tap starts no download.
  if (files->CheckSongState(*model) == PreDownloadState::EMPTY) files->DownloadSong(*model);
}

void SongCardUGUI::SetActiveSongCardControls(bool isActive, bool exceptPlayBtn) {
  // Showing goes through RefreshItemView, since the right group depends on the song. Without a
  // model there is nothing to choose from, and the groups are hidden even when isActive is true.
  if (!exceptPlayBtn) isActive&& model ? RefreshItemView() : HideAllPlayBtn();
  if (PredownloadCtrl) PredownloadCtrl->object().SetActive(false);
  if (SongRankingCtrl) SongRankingCtrl->object().SetActive(false);
  if (buttonAddPlaylist) buttonAddPlaylist->SetActive(isActive);
  // The playlist button may have come or gone just above, after RefreshItemView measured the
  // names, so they are fitted again.
  FitNames();
}

void SongCardUGUI::SetRemovePlaylistMode(bool isOn) {
  buttonRemoveRect->SetActive(isOn);
  groupButtons->SetActive(!isOn);
  if (isOn) {
    // The mark for removing stands where the play buttons were, so they go, and RefreshItemView
    // brings back the fitting one when the mode ends.
    HideAllPlayBtn();
    if (songTag) songTag->object().SetActive(false);
    stars->SetActive(false);
    crowns->SetActive(false);
  } else {
    // The mark is taken off, so the next time the mode begins the card isn't chosen already.
    buttonRemove->SetSilently(false);
    if (model) RefreshItemView();
  }
}

void SongCardUGUI::ButtonAddPlaylist_OnClick() {
  if (!model || GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  AskedByCards().addToPlaylist(*model);
}

void SongCardUGUI::ToggleRemoveFromPlaylist_OnValueChanged(bool isOn) {
  // The card only passes on the mark with the song's qrdID; the listener does the removing, and
  // without one nothing happens.
  if (model && OnRemoveFromPlaylistToggle) OnRemoveFromPlaylistToggle(model->qrdID, isOn);
}

// ---- Hints

void SongCardUGUI::ShowTut() {
  struct Hint {
    bool playlistTutCalled = false;
  };
  // The first card asked takes the hint. The flag is set before the routine starts, so cards asked
  // during its waits don't start another.
  if (!std::exchange(PerRun<Hint>().playlistTutCalled, true)) StartRoutine(PointAtAdding());
}

Routine SongCardUGUI::PointAtAdding() {
  co_await Seconds(1);
  // In the first second the list may have hidden the card or its button, and then there is nothing
  // to point at.
  if (!buttonAddPlaylist || !buttonAddPlaylist->IsActiveInHierarchy()) co_return;
  co_await RealSeconds(1);
  AskedByCards().pointAtAdding(RectOf(*buttonAddPlaylist));
}

void SongCardUGUI::PredownLoadAndCacheSongData() {
  if (NetworkReachability() != Reachability::None) OnBtnPredownload();
}

// ---- In lists

bool IsSongAtHand(const ConfigSongDataItem& song) {
  if (QRDHelper::IsInReach(song)) return true;
  Playlist::UI::ToastMessage::ShowText(Localization::Get("SongOutOfReach"), 1);
  return false;
}

// The template has to hold a SongCardUGUI, which is used unchecked. Places count from 1 while
// index counts from 0, so index 0 gives tempPos 1. Today's song takes a template of its own.
SceneObject& ShowSongCard(RecyclingList& list, const SongRow& song, int index, const std::string& from) {
  SceneObject& view = list.Take(IsTodaysSong(*song) ? "ItemSongSOTD4" : "ItemSong4");
  SongCardUGUI& card = *view.GetInChildren<SongCardUGUI>(true);
  card.SetModel(song);
  card.SetTxtIndex(index + 1);
  card.tempPos = index + 1;
  card.from = from;
  return view;
}

void CentreSongCards(RecyclingList& list, size_t count) {
  constexpr float kHeight = 144;
  // A list 1000 high with a spacing of 16 and 3 cards has 1000 - 3 * 160 = 520 free, so 260 goes
  // on top. With 7 cards the sum is -120, and the padding stays 0 so that the first card isn't
  // pushed out above.
  const float free = RectOf(list.object()).Height() - float(count) * (kHeight + list.spacing);
  list.padding.top = std::max(free / 2, 0.0f);
}

}  // namespace Orvane::Cantrels
