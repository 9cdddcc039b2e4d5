/*
 * Holds the state of a running song: its speeds, the notes pressed and the thresholds of the
 * stars. ResetNewGame prepares it from the current song and the rules of the mode, and the camera
 * speed is worked out from the song, the section and the screen. Touches and speed changes go on
 * to the current theme.
 */
#include "charts/cantrel_gameplay_data.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "playerdata/play_rules.h"

using Cantrel::NoteDataType;

PlayQuestions& AskedByPlay() {
  return PerRun<PlayQuestions>();
}

CantrelGameplayData::CantrelGameplayData() : difficult(Cantrel::Difficulty::Advanced) {}

// Leaves the camera as it is; it follows only when SetCameraSpeed() is called after this.
void CantrelGameplayData::SetSpeed(float speed) {
  LogInfo("Set speed: " + ToText(speed));
  speed_ = speed;
}

void CantrelGameplayData::SetCameraSpeed(float speed) {
  LogInfo("Change CamSpeed: " + ToText(speed));
  cameraSpeed_ = speed;
  OnChangeCameraSpeed(speed);
}

// Sections repeat when the song loops.
float CantrelGameplayData::SectionSpeed() const {
  const std::shared_ptr<ConfigSongDataItem> song = AskedByPlay().song();
  if (!song || song->SongTrackSpeed().empty()) return 1;
  const std::vector<float>& speeds = song->SongTrackSpeed();
  // With 3 speeds, section 4 uses index 1. The lower bound keeps a negative section from becoming
  // a huge index.
  return speeds[size_t(std::max(InGameTrack, 0)) % speeds.size()];
}

void CantrelGameplayData::SetCameraSpeed() {
  const std::shared_ptr<ConfigSongDataItem> song = AskedByPlay().song();
  const float distance = song ? song->beginDistanceBySecond : 0;
  const float section = SectionSpeed();
  // Measured against a 9:16 screen, which gives 1. At 1080 by 2400 the ratio is 0.45 / 0.5625 =
  // 0.8, so the camera goes 1.25 times as fast.
  const float ratio = ScreenSize().x / ScreenSize().y / 0.5625f;
  const float screen = ratio == 1 ? 1 : 1 / ratio;
  // Without a song the distance is 0, and the camera stands still.
  SetCameraSpeed(distance * speed_ * section * screen);
  LogInfo("BeginDistanceBySeconds: " + ToText(distance) + " CameraSpeed:" + ToText(cameraSpeed_) +
          " Speed: " + ToText(speed_) + " speedTrack: " + ToText(section) +
          " screenSpeed: " + ToText(screen));
}

// This and the calls below do nothing while no theme is set.
void CantrelGameplayData::NoteTouch(bool touchOn, bool endRoundMidi) {
  if (currentThemes) currentThemes->NoteTouched(touchOn, endRoundMidi);
}
void CantrelGameplayData::NoteTouch(Vec3 place, int tileIndex, bool isLongNote) {
  if (currentThemes) currentThemes->NoteTouched(place, tileIndex, isLongNote);
}
void CantrelGameplayData::NoteTouch(SceneObject& place, int tileIndex, bool isLongNote) {
  if (currentThemes) currentThemes->NoteTouched(place, tileIndex, isLongNote);
}
void CantrelGameplayData::NoteEnded(int tileIndex) {
  if (currentThemes) currentThemes->NoteEnded(tileIndex);
}
void CantrelGameplayData::OnChangeCameraSpeed(float speed) {
  if (currentThemes) currentThemes->OnChangeCameraSpeed(speed);
}

int CantrelGameplayData::GetTotalNote() const {
  int total = 0;
  for (const auto& note : notesData) {
    // A dual note counts as two, so 10 notes of which 3 are dual make 13.
    total += note->type == NoteDataType::Dual_Single || note->type == NoteDataType::Dual_Multi ? 2 : 1;
  }
  return total;
}

float CantrelGameplayData::GetSpeedSoundTrack() const {
  return SectionSpeed() * speed_;
}

int CantrelGameplayData::GetNumTileTillNextStar() const {
  // The table has 7 entries, so `star_` + 1 has to stay at 6 or below; outside that there is no
  // next star.
  if (star_ < 0 || star_ >= 6) return -1;
  return pointToNextStar_[size_t(star_) + 1] - InGamePointPress;
}

void CantrelGameplayData::ResetNewGame() {
  LogInfo("ResetNewGame");
  timeInGamePlay = 0;
  InGamePointPress = InGameTrack = star_ = 0;
  const std::shared_ptr<ConfigSongDataItem> song = AskedByPlay().song();
  const PlayRules& rules = RulesOf(AskedByPlay().mode());
  if (rules.showsStars) {
    // The sections' last notes; a chart may have fewer than three, or more than the song has sections.
    std::array<int, 3> ends{};
    const size_t slots = song ? std::min(song->SongTrackClip().size(), ends.size()) : ends.size();
    size_t found = 0;
    for (size_t i = 0; i < notesData.size() && found < slots; ++i) {
      // A positive even noteEvent ends a section. What is stored is the index of the note.
      if (notesData[i]->noteEvent >= 1 && notesData[i]->noteEvent % 2 == 0) ends[found++] = int(i);
    }
    // Ends of 40, 80 and 120 give 0, 40, 80, 120, 160, 240 and 360: the first three stars in the
    // first round, the rest by playing on.
    pointToNextStar_ = {0, ends[0], ends[1], ends[2], ends[0] + ends[2], 2 * ends[2], 3 * ends[2]};
  }
  if (rules.hasOlderBoxes) AskedByPlay().placeBonusBoxes();
  speed_ = song ? song->gameSpeedBegin : 1;
  // Last, since it reads the section and the speed that were just reset.
  SetCameraSpeed();
}

// Pairs 0 with 2 and 1 with 3, so asking twice leads back to the same lane. A lane outside 0 to 3
// gives 1.
int CantrelGameplayData::GetIndexOfCouple(int lane) {
  switch (lane) {
    case 0: return 2;
    case 1: return 3;
    case 2: return 0;
    default: return 1;
  }
}
