/*
 * Fills the panel above the start tile with a song's title and high score, or with the player's
 * and the world's challenge scores, and lets the player change the style of the tiles. A theme may
 * stand later than the panel, so the choice is offered on enabling and again when finishInitThemes
 * is heard. Once shown, the choice reads its picture and toggles from GlobalService; a toggle that
 * is turned on stores the style and announces it.
 */
#include "legacy/themes/info_tile.h"

#include "charts/cantrel_gameplay_data.h"
#include "engine/data/describe.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "playerdata/challenge_best_score.h"
#include "session/global_service.h"
#include "session/theme_choice.h"

using Orvane::Cantrels::InfoTile;

DESCRIBE(ChooseTiles) {
  field("toogleCurrent", &ChooseTiles::toogleCurrent).Required();
  field("toogleThems", &ChooseTiles::toogleThems).Required();
  field("listImgThemes", &ChooseTiles::listImgThemes).Required();
  field("themeImg", &ChooseTiles::themeImg).Required();
  method("OnChooseTileCurrent", &ChooseTiles::OnChooseTileCurrent);
  method("OnChooseTileThems", &ChooseTiles::OnChooseTileThems);
}
DESCRIBE(InfoTile) {
  field("lbSongTitle", &InfoTile::lbSongTitle).Required();
  field("lbHighScore", &InfoTile::lbHighScore).Required();
  field("lbWorldScore", &InfoTile::lbWorldScore).Required();
  field("lbYourScore", &InfoTile::lbYourScore).Required();
  field("chooseTiles", &InfoTile::chooseTiles);
}

// ---- The choice

void ChooseTiles::OnEnabled() {
  SetImgByThemes();
  const bool isThemes = GlobalService::Instance()->GetStylesTiles() != 0;
  toogleCurrent->SetSilently(!isThemes);
  toogleThems->SetSilently(isThemes);
}

// The pictures in listImgThemes must stand in the order of kThemes: VALLEY, for instance, takes
// picture 2. A theme that is not listed gets picture 0, the same as BLUESKY.
void ChooseTiles::SetImgByThemes() {
  constexpr std::string_view kThemes[] = {"BLUESKY",  "ROCKCONCERT",     "VALLEY",         "SUMMER",
                                          "WORLDCUP", "INDEPENDENCEDAY", "POPULAR_GLENTIC"};
  const auto mine = std::ranges::find(kThemes, GlobalService::Instance()->actionPhaseThemes);
  themeImg->sprite = listImgThemes.at(mine == std::end(kThemes) ? 0 : size_t(mine - std::begin(kThemes)));
}

void ChooseTiles::Choose(const Toggle& chosen, int style) {
  // Both toggles lead here, and one that is off has nothing to store.
  if (!chosen.IsOn()) return;
  // Stored before it is announced, so that a hearer who reads the style finds the new one.
  SetTileStyle(GlobalService::Instance()->actionPhaseThemes, style);
  MessageBus::Announce(Message(MessageBusType::ChangeTilesThems, style));
}

// ---- The song

namespace Orvane::Cantrels {

void InfoTile::OnEnabled() {
  MessageBus::Hear(MessageBusType::finishInitThemes, this, &InfoTile::OnFinishInitThemes);
  Place();
  OfferTiles();
}

// Right above the start tile and as high, as far as the score leaves room.
void InfoTile::Place() {
  // In the world; the last from the upper edge.
  constexpr float kStartTop = 2.4f, kTile = 4.8f, kScoreEnds = 2.1f;
  const auto& field = InGameUIControllerSyncOp3::Instance();
  if (!field) return;
  const float height = field->noteCamera->WorldRect().height;
  UiRect& rect = *object().Get<UiRect>();
  // Anchors are shares of the height, with 0.5 in the middle. A view 19.2 high gives 0.625 to
  // 0.875. Below a height of 18.6 the score sets the upper end: at 16 it is 0.869 instead of 0.95.
  rect.anchorMin.y = 0.5f + kStartTop / height;
  rect.anchorMax.y = std::min(0.5f + (kStartTop + kTile) / height, 1 - kScoreEnds / height);
}

// Only ever shows the choice, so a second call does no harm. Until a theme stands, or if it has no
// notes of its own style, the choice stays as it was.
void InfoTile::OfferTiles() {
  const std::string& name = GlobalService::Instance()->actionPhaseThemes;
  const auto& theme = CantrelGameplayData::Instance()->currentThemes;
  if (name != "POPULAR" && name != "DEFAULT" && chooseTiles && theme && theme->isHaveStyleNote())
    chooseTiles->object().SetActive(true);
}

void InfoTile::ShowScores(bool areOfChallenge) {
  lbSongTitle->object().SetActive(!areOfChallenge);
  // The parent is switched, so that what stands around the number goes with it.
  lbHighScore->object().parent()->SetActive(!areOfChallenge);
  for (const Ref<TextOrv>& score : {lbYourScore, lbWorldScore})
    score->object().parent()->SetActive(areOfChallenge);
}

void InfoTile::SetSongInfo(const std::string& title, int score) {
  ShowScores(false);
  lbSongTitle->SetPlainText(title);
  lbHighScore->SetText(std::to_string(score));
}

void InfoTile::SetScoreInfo() {
  ShowScores(true);
  const auto show = [](TextOrv& label, const char* key) {
    const ChallengeBestScore best = ChallengeBestScore::Stored(key);
    label.SetText(std::to_string(best.GetBestScoreByType(GlobalService::Instance()->playmode)));
  };
  show(*lbYourScore, ChallengeBestScore::kMine);
  show(*lbWorldScore, ChallengeBestScore::kWorld);
}

}  // namespace Orvane::Cantrels
