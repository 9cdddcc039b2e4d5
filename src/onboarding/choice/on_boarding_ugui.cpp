/*
 * Runs the screen where the first song is picked. OnFirstFrame takes the songs of the tutorial
 * table and then either calls Offer at once or leaves the board hidden behind the survey, whose
 * answers reach OnSurveyDone as a message and may replace the songs. The list, the genre buttons
 * and the round of previews share `songs`, so after a new choice ShowSongs rebuilds the list and
 * restarts the round. A press on a card's play button ends in PlaySong, which goes on only once
 * and hands over to PlayFirstSong.
 */
#include "onboarding/choice/on_boarding_ugui.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/ab_decade_tutorial.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/tutorial_flow_config.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/service_holder.h"
#include "navigation/smooth_swich_scene.h"
#include "onboarding/choice/genre_tutorial_list.h"
#include "onboarding/first_song.h"
#include "onboarding/lesson/first_lesson.h"
#include "session/global_service.h"
#include "session/song_location.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(OnBoardingUGUI) {
  base<SSController>();
  field("listView", &OnBoardingUGUI::listView).Required();
  field("themeSelect", &OnBoardingUGUI::themeSelect);
  field("board", &OnBoardingUGUI::board).Required();
  method("ButtonTheme_OnClick", &OnBoardingUGUI::ButtonTheme_OnClick);
  method("LogClickOutPlayBtn", &OnBoardingUGUI::LogClickOutPlayBtn);
  method("ShowSample", &OnBoardingUGUI::ShowSample);
  method("ShowSampleEmpty", &OnBoardingUGUI::ShowSampleEmpty);
}

namespace {

TutorialFlowConfig FlowOfChoice() {
  return ConfigManager::Instance()->configsFrb->tutorialFlow();
}

void TellChoice(const char* event) {
  if (IsNewUser()) AnalyticsHelper::Instance().LogNormalAnalytic(event, "from", "onboarding");
}

// By what the player answered to the question for the age; 0: all.
int DecadeOfYouth(std::string_view answer) {
  if (answer == "44") return 2000;
  if (answer == "40") return 1990;
  return answer == "45" || answer == "46" ? 1980 : 0;
}

// A preview on its way.
struct Heard {
  // Shared by the routine and its callbacks, which may come after the routine has moved on. It is
  // decided once, by the clip, by a failure or by the end of the patience, and length stays 0
  // unless a clip came in time.
  bool isDecided = false;
  float length = 0;
};

}  // namespace

void OnBoardingUGUI::OnEnabled() {
  SSController::OnEnabled();
  // PlaySong uses this up, so a screen that is enabled again takes a press again.
  canPlay = true;
  MessageBus::Hear(MessageBusType::DoneInappSurvey, this, &OnBoardingUGUI::OnSurveyDone);
}

void OnBoardingUGUI::OnDisabled() {
  StopPreviews();
}

void OnBoardingUGUI::OnFirstFrame() {
  SSController::OnFirstFrame();
  if (!Cantrels::SceneManager::IsInstanceValid()) return;  // only looked at
  GlobalService& session = *GlobalService::Instance();
  songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(0, "tutorial");
  session.CurrentSongPlayType = "tutorial";
  AnalyticsHelper::Instance().LogOnBoarding("Wellcome Scene");
  TellChoice("FN Start Onboarding");
  songs = FirstLesson::Songs();
  Shuffle();
  StartRoutine(TakeOver());
  const bool isAsked = AskedByHome().beginSurvey();
  // OnSurveyDone reads this state later: a hidden board means that Offer is still to come.
  board->SetActive(!isAsked);
  if (!isAsked) Offer();
}

void OnBoardingUGUI::Offer() {
  // Set with a survey or without one, as both ways lead through here.
  preferences().SetInt(PreferenceKey::kIsSurveyDone, 1);
  preferences().Delete("TEMP_SHOWN_WELCOME");
  if (FlowOfChoice().genreSelect && NetworkReachability() != Reachability::None)
    AudioEffectManager::Instance()->PlaySoundIntro();
  // The genre buttons are an optional field, hence the test.
  if (themeSelect) themeSelect->SetActive(FlowOfChoice().genreSelect);
  ShowSongs();
  TellChoice("FN End Onboarding");
}

// The room of the start stays; the rest of it goes.
Routine OnBoardingUGUI::TakeOver() {
  // The rest runs a frame later, when OnFirstFrame is through and the list or the survey is in
  // place behind the cover.
  co_await NextFrame();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
  AskedByNavigation().closeSplash();
  GameSettingInitial::isRunAsyncLoadingScreen() = false;
}

void OnBoardingUGUI::OnKeyBack() {
  // While the survey is open, the back key passes a question instead of quitting the game.
  if (AskedByHome().isSurveyOpen()) return AskedByHome().passSurveyQuestion();
  Cantrels::SceneManager::Instance()->QuitGame();
}

// ---- The list: the words, then a card for each song

void OnBoardingUGUI::ShowSongs() {
  // Row 0 holds the words and song i stands in row i + 1, so three songs make four rows.
  listView->Show(int(songs.size()) + 1, [this](int index) { return ShowItem(index); });
  // The old round has to end before a new one starts: it keeps an index into `songs`, which may
  // have become shorter.
  StopPreviews();
  // PreviewAll needs at least one song, since it takes a remainder by their number.
  if (!songs.empty()) autoPlayPreview = StartRoutine(PreviewAll());
}

SceneObject* OnBoardingUGUI::ShowItem(int index) {
  if (index == 0) return &listView->Take("Text");
  SceneObject& item = listView->Take("ItemSong4");
  Card& card = *item.Get<Card>();
  // The list hands out used cards again. Removing the handler before adding it keeps one press
  // from calling PlaySong twice.
  card.OnPlayClick.Remove(this, &OnBoardingUGUI::PlaySong);
  card.OnPlayClick.Add(this, &OnBoardingUGUI::PlaySong);
  // Once the player starts or pauses a preview by hand, the automatic round is over until
  // ShowSongs runs again.
  for (Event<>* heard : {&card.OnPlayPreview, &card.OnPausePreview}) {
    heard->Remove(this, &OnBoardingUGUI::StopPreviews);
    heard->Add(this, &OnBoardingUGUI::StopPreviews);
  }
  card.SetModel(songs[size_t(index - 1)]);
  return &item;
}

void OnBoardingUGUI::ButtonTheme_OnClick(int id) {
  constexpr std::pair<const char*, const char*> kGenres[] = {
      {"Hiphop / Rap", "hiphop/rap"}, {"EDM / Dance", "dance/edm"}, {"Rock", "rock"}, {"Pop", "pop"}};
  // The id is a row of kGenres; others are ignored.
  if (id < 0 || id >= int(std::size(kGenres))) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("genre_click", "genre_name", kGenres[id].second);
  AudioEffectManager::Instance()->ResetIntro();
  std::vector<SongRow> source = FirstLesson::Songs();
  // This copies the vector, so dropping and shuffling rows below leaves the catalogue's own order
  // alone.
  if (!FlowOfChoice().newSong1m) source = ConfigManager::Instance()->configSongData()->records;
  // The whole text has to match: for "Rock" a song of "Rock;Pop" is dropped.
  std::erase_if(source, [&](const SongRow& song) { return song->genre != kGenres[id].first; });
  if (source.empty()) return;  // the list stays as it was
  Dice().Shuffle(source);
  songs = std::move(source);
  ShowSongs();
}

void OnBoardingUGUI::Shuffle() {
  const auto& feature = Orvane::Singleton::FeatureConfig()->TutorialConfig;
  if (feature.IsEnabled() && feature.Config()->IsShuffled) Dice().Shuffle(songs);
}

void OnBoardingUGUI::OnSurveyDone(Message& message) {
  const bool isChosen = TakeAnswers(message.data.Or(SurveyAnswers()));
  // With the board still hidden, Offer shows whatever songs there are now, chosen or not. With the
  // board already visible, the list is rebuilt only for a new choice.
  if (!board->IsActive()) {
    board->SetActive(true);
    Offer();
  } else if (isChosen) {
    ShowSongs();
  }
  // Has to follow Offer, which may have switched the buttons on.
  if (isChosen && themeSelect) themeSelect->SetActive(false);
}

bool OnBoardingUGUI::TakeAnswers(const SurveyAnswers& answers) {
  const auto answerTo = [&answers](std::string_view question) {
    const auto found = std::ranges::find(answers, question, &InAppSurveyAnswerResult::questionType);
    return found == answers.end() ? nullptr : &found->answer;
  };
  const std::string* const age = answerTo("age");
  const std::string* const liked = answerTo("genre");
  // Without an answer about genres neither the songs nor the saved ids change.
  if (!liked) return false;
  std::vector<std::string> genres;
  for (const std::string& id : Split(*liked, ';')) {
    // "9;16" becomes "EDM / Dance" and "Pop". Ids without a genre are skipped, and if none is
    // left, GetSongsFromGenres falls back to all genres.
    if (std::string genre = GetGenreById(id); !genre.empty()) genres.push_back(std::move(genre));
  }
  // The age narrows the songs only while the decade test is on; 0 lets all decades in.
  const int decade = age && Orvane::ABDecadeTutorial::GetCurrent().enabled ? DecadeOfYouth(*age) : 0;
  const GenreSongList chosen = GetSongsFromGenres(FirstLesson::Songs(), genres, decade);
  // Saved before the shuffle, so the ids keep the order of the choice, not the one on display. A
  // choice that found nothing is saved as "".
  preferences().SetText("PREF_TUTORIAL_SONGS_ID", chosen.SongsIdToString());
  preferences().Save();
  if (chosen.songs.empty()) return false;  // the list stays as it was
  songs = chosen.songs;
  Shuffle();
  return true;
}

// ---- One after the other is heard

void OnBoardingUGUI::StopPreviews() {
  // The round goes first, or it could start the next preview after this one was stopped.
  StopRoutine(autoPlayPreview);
  if (PlaySongPreviewManager::IsInstanceValid()) PlaySongPreviewManager::Instance()->StopPreview();
}

Routine OnBoardingUGUI::PreviewAll() {
  constexpr double kPatience = 5, kBetween = 0.3;  // seconds
  // Has no end of its own: three songs are heard as 0, 1, 2, 0 and so on, until StopPreviews stops
  // the routine.
  for (size_t i = 0;; i = (i + 1) % songs.size()) {
    co_await Until(AudioEffectManager::IsMusicOn);
    const auto heard = std::make_shared<Heard>();
    PlaySongPreviewManager::Instance()->PlayPreview(
        songs[i],
        [heard](const SongRow&, const Ref<AudioClip>& clip) {
          // Once the wait has run out, a late clip is dropped here, so it can't sound over the
          // next song.
          if (std::exchange(heard->isDecided, true)) return;  // too late
          heard->length = clip->length();
          MessageBus::Announce(Message(MessageBusType::OnPlayPreview));
          AudioEffectManager::Instance()->PlayPreviewSong(clip);
        },
        [heard](const SongRow&) { heard->isDecided = true; });
    const double begun = Time().GameTime();
    const auto isDecided = [heard, begun] {
      return heard->isDecided || Time().GameTime() > begun + kPatience;
    };
    co_await Until(isDecided);
    // Closes the attempt when patience ran out with no answer; the callback for the clip tests
    // this.
    heard->isDecided = true;
    // A clip is given its full length. After a failure the length is 0 and the pause 0.3 seconds,
    // which keeps a row of failures from racing through the list.
    co_await Seconds(std::max(double(heard->length), kBetween));
    PlaySongPreviewManager::Instance()->StopPreview();
  }
}

// ---- The choice

void OnBoardingUGUI::LogClickPlayBtn() {
  AnalyticsHelper::Instance().LogNormalAnalytic("Tutorial_btn_play");
}
void OnBoardingUGUI::LogClickOutPlayBtn() {
  AnalyticsHelper::Instance().LogNormalAnalytic("Tutorial_out_play");
}

void OnBoardingUGUI::PlaySong(Card& card) {
  // Each press is counted, also those after the first, which do nothing more.
  LogClickPlayBtn();
  if (!std::exchange(canPlay, false)) return;
  // The previews fall silent before the first song is asked for.
  StopPreviews();
  PlayFirstSong(card.Model());
}

// ---- Samples

void OnBoardingUGUI::ShowSample() {
  constexpr std::tuple<const char*, const char*, const char*> kSongs[] = {
      {"Ode to Joy", "Ludwig van Beethoven", "ode-to-joy"},
      {"Ah! vous dirai-je, maman, twelve variations", "Wolfgang Amadeus Mozart, arranged for four hands",
       "ah-vous-dirai-je"},
      {"Greensleeves", "Traditional", "greensleeves"}};
  songs.clear();
  for (const auto& [title, artist, cover] : kSongs) {
    songs.push_back(std::make_shared<ConfigSongDataItem>());
    songs.back()->songName = title;
    songs.back()->singerName = artist;
    songs.back()->coverUrl = std::string("jar:covers/") + cover + ".png";
  }
  // Fills the list directly and not through ShowSongs, so no preview starts for songs that have
  // only a title, a name and a cover.
  listView->Show(int(songs.size()) + 1, [this](int index) { return ShowItem(index); });
}
void OnBoardingUGUI::ShowSampleEmpty() {
  // Only row 0, the words, so ShowItem never reaches into `songs`.
  listView->Show(1, [this](int index) { return ShowItem(index); });
}
