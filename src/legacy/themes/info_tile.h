#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "ui/text/move_text_box.h"

// The player's choice between the usual tiles and those of the theme. It counts at once, and stays.
class ChooseTiles : public Component {
  DESCRIBED;

 public:
  void OnChooseTileCurrent() { Choose(*toogleCurrent, 0); }
  void OnChooseTileThems() { Choose(*toogleThems, 1); }
  void SetImgByThemes();
  void OnEnabled() override;

 private:
  static void Choose(const Toggle& chosen, int style);

  Ref<Toggle> toogleCurrent, toogleThems;
  std::vector<Ref<Sprite>> listImgThemes;
  Ref<Image> themeImg;
};

namespace Orvane::Cantrels {

// What is told of a song above its start tile.
class InfoTile : public Component {
  DESCRIBED;

 public:
  void SetSongInfo(const std::string& title, int score);
  void SetScoreInfo();  // of the challenges
  void OnEnabled() override;

 private:
  void OnFinishInitThemes(Message&) { OfferTiles(); }
  void OfferTiles();
  void Place();
  void ShowScores(bool areOfChallenge);

  Ref<MoveTextBox> lbSongTitle;
  Ref<TextOrv> lbHighScore, lbWorldScore, lbYourScore;  // each on an object that names it
  Ref<ChooseTiles> chooseTiles;
};

}  // namespace Orvane::Cantrels
