/*
 * Plays short songs with a shield that takes a set number of faults, and checks what a miss or a
 * wrong tap costs. ShieldedField puts the sample shield into a played field before the song
 * starts; the field then asks it for protection at a fault and counts its time down. Most checks
 * rest on two figures: how many charges are left and whether the field has ended. The first two
 * tests run with both answers of IsNewGameplay, because a missed tile is settled differently in
 * each.
 */
#include "gameplay/played_field.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "session/counter.h"

namespace {

// Takes a given number of faults, each for a second.
class SampleShield : public PlayShield {
 public:
  int left = 1;
  bool isNew = false;
  float seconds = 0;

  void Setup() override {}
  bool IsShieldActive() const override { return seconds > 0; }
  bool IsNewGameplay() const override { return isNew; }
  // A running shield answers yes without using up a charge, so faults within the same second cost
  // one together. With none left and none running the answer is no.
  bool ActivateShield() override {
    if (seconds > 0) return true;
    if (left == 0) return false;
    --left;
    seconds = 1;
    return true;
  }
  // May go below zero; IsShieldActive therefore asks for more than 0.
  void CountDownShield(float passed) override { seconds -= passed; }
  void SetupShieldOneTime() override { ++left; }
  void HideShield() override { seconds = 0; }
  void DeActiveBtnExit() override {}
};

struct ShieldedField : PlayedField {
  SampleShield& shield = SceneObject::Make("Shield").Add<SampleShield>();
  explicit ShieldedField(bool isNew) {
    shield.isNew = isNew;
    field->shield = shield;
    // Comes after the shield has been set on the field and isNew has been chosen, as both are to
    // count in this check.
    field->CheckShieldGameplay();
    field->noteStartClicked = true;
  }
};

}  // namespace

TEST(Shield, TakesAMissedTileAndAWrongTap) {
  for (const bool isNew : {false, true}) {
    ShieldedField play(isNew);
    play.AddTaps(6, 1, 1);
    int byShield = 0;
    play.field->OnShieldHit_Completed.Add([&](TileBase&, Vec3) { ++byShield; });
    play.Start();
    const TileBase& missed = play.RunUntil(0);
    while (play.field->isPlaying && !missed.isHit && !missed.isShieldHit) play.app.step();
    // In the old way the shield marks the missed tile as hit. In the new way the tile isn't hit,
    // and the completed shield hit is announced once instead.
    EXPECT_EQ(missed.isHit, !isNew);
    EXPECT_EQ(byShield, isNew);
    EXPECT_EQ(play.shield.left, 0);

    // While it lasts the next fault is free; then it is the last.
    const TileBase& next = play.Tile(&play.Tile(0) == &missed);
    // A streak to lose: the wrong tap is forgiven, but still resets it.
    counter().current_perfect_streak = 7;
    play.Press(1, {play.field->LaneCentre(3), next.Bottom() + 1});
    play.app.step();
    EXPECT_EQ(counter().current_perfect_streak, 0);
    EXPECT_FALSE(play.field->isEnded);
    // Five seconds outlast the shield's one, and no charge is left, so the next miss ends the run.
    play.app.run(5);
    EXPECT_TRUE(play.field->isEnded);
  }
}

// It is on the field for longer than a shield lasts.
TEST(Shield, SettlesAMissedSlideWithItsStar) {
  for (const bool isNew : {false, true}) {
    ShieldedField play(isNew);
    play.AddTaps(6, 1, 0.5f);
    Cantrel::NoteData& slide = play.Add(5, 1, Cantrel::NoteDataType::Slide, 4);
    slide.segmentLane = {2, 1};
    slide.segmentMidi = {960, 960};
    // Two segments of 2 make up the slide's length of 4, against a shield of one second.
    slide.segmentDurationScaled = {2, 2};
    slide.noteEvent = 2;
    for (int i = 0; i < 8; ++i)
      play.Add(5.5f + 0.5f * float(i), 3);  // beside it, also when the shield is over
    // Marks the slide as already reached, so that autoplay passes over it and it is missed.
    play.field->OnTile_Setup.Add([&](TileBase& tile) { tile.reachedSync = tile.noteData.get() == &slide; });
    play.field->SetAutoplay(true);
    play.Start();
    play.app.run(13);
    EXPECT_FALSE(play.field->isEnded);
    EXPECT_EQ(play.shield.left, 0);
    EXPECT_EQ(counter().star, 1);
  }
}

// The missed tile is still in view when the next ones are played.
TEST(Shield, CostsOneForAMissInAQuickPassage) {
  ShieldedField play(false);
  play.shield.left = 3;
  // The notes are a quarter of a second apart, so several are played while the shield for the
  // missed one lasts.
  play.AddTaps(30, 1, 0.25f);
  const Cantrel::NoteData* const missed = play.setup.notes[6].get();
  play.field->OnTile_Setup.Add([&](TileBase& tile) { tile.reachedSync = tile.noteData.get() == missed; });
  play.field->SetAutoplay(true);
  play.Start();
  play.app.run(12);
  // One of three charges is gone; a second charge for the same tile would leave 1.
  EXPECT_EQ(play.shield.left, 2);
  EXPECT_FALSE(play.field->isEnded);
}
