/*
 * Fills the title shown before play, with the song, its best score and its stars, or with the two
 * best scores of a challenge. OnGameSetUp takes the theme first and then calls ApplySongTitle,
 * which switches between the two layouts by the rules of the present mode. The handlers are tied
 * to the field and to the start tile for as long as the component is enabled.
 */
#include "presentation/hud/song_title_manager.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/challenge_best_score.h"
#include "playerdata/player_data_service.h"
#include "presentation/cosmetics/cosmetic_controller.h"
#include "session/own_best.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongTitleManager) {
  using Title = SongTitleManager;
  field("challengeObj", &Title::challengeObj).Required();
  field("normalObj", &Title::normalObj).Required();
  field("videoSongObj", &Title::videoSongObj);
  field("songTitleVS", &Title::songTitleVS).Required();
  field("lbHightScore", &Title::lbHightScore).Required();
  field("lbSongName", &Title::lbSongName).Required();
  field("lbHightScore1", &Title::lbHightScore1).Required();
  field("lbSongName1", &Title::lbSongName1).Required();
  field("lbArtistName1", &Title::lbArtistName1).Required();
  field("stars", &Title::stars);
  field("lbBestScoreChallenge", &Title::lbBestScoreChallenge).Required();
  field("lbWorldScoreChallenge", &Title::lbWorldScoreChallenge).Required();
}

void SongTitleManager::OnEnabled() {
  GamePlayCore& field = *GamePlayCore::Instance();
  field.OnGameSetUp.Add(this, &SongTitleManager::OnGameSetUp);
  field.OnGameStart.Add(this, &SongTitleManager::OnGameStart);
  TileStart::onBeginStartInCheckpoint().Add(this, &SongTitleManager::OnStartInCheckpoint);
}
void SongTitleManager::OnDisabled() {
  // Doesn't depend on the field, so it is done before the return for a field that is already gone.
  TileStart::onBeginStartInCheckpoint().Remove(this, &SongTitleManager::OnStartInCheckpoint);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameSetUp.Remove(this, &SongTitleManager::OnGameSetUp);
  field->OnGameStart.Remove(this, &SongTitleManager::OnGameStart);
}

void SongTitleManager::OnGameSetUp() {
  // Comes before ApplySongTitle because ShowSong reads currentTheme; with no controller in the
  // scene the theme set earlier stays.
  if (const auto* const cosmetics = FindOfType<CosmeticController>())
    SetCurrentTheme(cosmetics->GetCurTheme());
  ApplySongTitle();
}

void SongTitleManager::ApplySongTitle() {
  // A mode that shows no stars counts as a challenge here.
  const bool isChallenge = !GlobalService::Instance()->Rules().showsStars;
  challengeObj->SetActive(isChallenge);
  normalObj->SetActive(!isChallenge);
  InitUISong(isChallenge);
}

void SongTitleManager::InitUISong(bool isChallenge) {
  isChallenge ? ShowChallenge() : ShowSong();
}

// Both layouts are filled; a scene shows of them what isn't told elsewhere.
void SongTitleManager::ShowSong() {
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  // Without a song the labels keep what they had.
  if (!song) return;
  const auto best = OwnBestOfPlay();
  const std::string score = std::to_string(ScoreOf(best));
  if (videoSongObj) videoSongObj->SetActive(false);
  const bool canChangeTiles = (currentTheme && currentTheme->canSwitchTileSet) ||
                              ConfigABThemeSelection::RunSelectionTheme() ||
                              ConfigABThemeSelection::RunSelectionThemeTiles();
  // Any one of the three conditions asks for the small form, but RunSelectionThemeV2 overrules
  // them all and brings back the full panel.
  const bool isSmall = canChangeTiles && !ConfigABThemeSelection::RunSelectionThemeV2();
  songTitleVS->SetState(isSmall ? "Normal" : "SongPanel");

  lbSongName->SetPlainText(song->songName);
  lbHightScore->SetText(score);
  lbSongName1->SetPlainText(FillText("657", "[song]", song->songName));
  // This line carries its own tags and so needs SetText; the names go through SetPlainText
  // instead.
  lbHightScore1->SetText("<b>" + Localization::Get("676") + ": </b> <color=#FFF800>" + score + "</color>");
  lbArtistName1->SetPlainText(ArtistLine(song->singerName));
  // Without a best result both counts are 0, which shows the star icons, all unlit.
  ShowStars(best ? best->star : 0, best ? best->crown : 0);
}

void SongTitleManager::ShowStars(int star, int crown) {
  constexpr int kStars = 3;
  for (int i = 0; i < int(stars.size()); ++i) {
    const bool isCrown = i >= kStars;
    // The first three icons are stars and the later ones crowns; a single crown is enough to swap
    // the whole group.
    stars[size_t(i)]->object().SetActive(isCrown == (crown > 0));
    // With 2 stars and no crown, icons 0 and 1 are lit and 2 is not. With 2 crowns the limit is 2
    // + 3 = 5, so icons 3 and 4 are lit and 5 is not.
    stars[size_t(i)]->SetState(i < (isCrown ? crown + kStars : star) ? 1 : 0);
  }
}

void SongTitleManager::ShowChallenge() {
  using Orvane::Cantrels::ChallengeBestScore;
  // Both scores are looked up for the present play mode and differ only by the key they are stored
  // under.
  const auto best = [](const char* key) {
    return std::to_string(
        ChallengeBestScore::Stored(key).GetBestScoreByType(GlobalService::Instance()->playmode));
  };
  lbBestScoreChallenge->SetText(FillText("134", "[score]", best(ChallengeBestScore::kMine)));
  lbWorldScoreChallenge->SetText(FillText("132", "[score]", best(ChallengeBestScore::kWorld)));
}
