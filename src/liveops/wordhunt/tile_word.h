#pragma once

#include "engine/draw/text_renderer.h"
#include "gameplay/extras/word_hunt_letters.h"
#include "gameplay/tiles/tile_base.h"

namespace DailyActivities::WordHunt::ZQ {

// A letter of the word on a tile, or beside one. On the tile it is found as the player hits that, beside it
// by a touch of its own.
class TileWord : public Component, public TouchTarget {
 public:
  using WordPosEnum = WordHuntLetters::WordPosEnum;

  Ref<TextRenderer> wordMesh;
  Ref<HitArea> box;  // as large as a tile; takes touches only beside it
  Event<TileWord&, const std::string&> OnHit;

  const std::string& Text() const { return wordMesh->text; }
  bool HasLetter() const { return !Text().empty(); }
  WordPosEnum WordPos() const { return wordPos_; }
  bool IsTouchable() const { return box->IsEnabled(); }
  // "" takes it away.
  void SetWordHuntLetter(const std::string& letter, float timeShown, WordPosEnum wordPos);
  void Take();  // it is found, if the word needs it

  void OnFrame() override;
  void OnDisabled() override { wordMesh->text.clear(); }
  void OnPressed(const Touch&) override { Take(); }

 private:
  bool IsTargetVisible() const;
  WordPosEnum wordPos_ = WordPosEnum::CENTER;
  float timeAppear_ = 0;
  bool isShownEventLog_ = false;
};

}  // namespace DailyActivities::WordHunt::ZQ

using DailyActivities::WordHunt::ZQ::TileWord;
