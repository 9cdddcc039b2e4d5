#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/ui/recycling_list.h"
#include "navigation/screen_stack/ss_controller.h"
#include "onboarding/choice/in_app_survey_answer_result.h"
#include "onboarding/choice/tutorial_song_card_ugui.h"

// Where a new player chooses the first song, when there are several. One after the other is heard.
class OnBoardingUGUI : public SSController {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void OnKeyBack() override;
  void ButtonTheme_OnClick(int id);  // hip-hop, dance, rock, pop
  void LogClickPlayBtn();
  void LogClickOutPlayBtn();  // beside a song

  void ShowSample();
  void ShowSampleEmpty();

  Ref<RecyclingList> listView;
  Ref<SceneObject> themeSelect;  // the buttons of genres
  Ref<SceneObject> board;        // all of it; a survey comes before
  using SongRow = std::shared_ptr<ConfigSongDataItem>;
  std::vector<SongRow> songs;

 private:
  using Card = Orvane::Cantrels::TutorialSongCardUGUI;

  void OnSurveyDone(Message& message);             // other songs, for what the player likes
  bool TakeAnswers(const SurveyAnswers& answers);  // true where they choose other songs
  void Offer();
  void Shuffle();
  void ShowSongs();
  SceneObject* ShowItem(int index);
  void PlaySong(Card& card);
  void StopPreviews();
  Routine PreviewAll();
  Routine TakeOver();

  bool canPlay = true;  // until the first press
  RoutineHandle autoPlayPreview;
};
