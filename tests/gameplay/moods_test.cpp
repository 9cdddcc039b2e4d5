/*
 * Lays a list of moods over songs of evenly spaced taps and checks when each is told and which
 * note carries it. The list must be filled before the field starts. One test plays two rounds by
 * itself and hears the moods over the message bus; the other only starts the field and reads its
 * notes.
 */
#include "charts/midi_generator_new.h"
#include "engine/data/text.h"
#include "gameplay/played_field.h"

namespace {

struct MoodEar : Component {
  struct Told {
    int mood;
    double time;  // in the song
  };
  void Hear(Message& message) {
    // Multiplied by the scale, the time is in the chart's own seconds again, so one table serves
    // for either speed.
    told.push_back({message.data.Or(-1), field->elapsedTime() * field->CurrentScale()});
  }
  Ref<GamePlayCore> field;
  std::vector<Told> told;
};

}  // namespace

// The moods of a chart, in every round and at its speed.
TEST(Moods, AreToldAtTheirTimeInEachRound) {
  for (const float scale : {1.0f, 1.15f}) {
    PlayedField play;
    play.AddTaps(30, 1, 0.5f);
    play.songLength = 18;
    play.setup.scaleBegin = scale;
    play.row->gameSpeedIncrease = 0;
    MidiGeneratorNew::played().moodMapListNew = {{4, 1}, {8, 3}, {8, 2}, {12, 4}};
    MoodEar& ear = SceneObject::Make("Ear").Add<MoodEar>();
    ear.field = play.field;
    MessageBus::Subscribe(MessageBusType::MoodChange, &ear, &MoodEar::Hear);
    const auto& told = ear.told;
    int rounds = 0;
    play.OfferEndless([&](const EndlessAnswers& answers) { ++rounds == 1 ? answers.yes() : answers.no(); });
    play.field->SetAutoplay(true);
    play.Start();
    while (play.field->currentLoop == 0 || play.field->isPlaying) {
      play.app.step();
      if (told.size() >= 10) break;
    }
    // A round tells mood 0 first and then the four of the list, the two at second 8 in their
    // order; two rounds make ten.
    const MoodEar::Told expected[] = {{0, 0}, {1, 4}, {3, 8}, {2, 8}, {4, 12}};
    ASSERT_EQ(told.size(), 10u);
    for (size_t i = 0; i < told.size(); ++i) {
      const MoodEar::Told& due = expected[i % 5];
      EXPECT_EQ(told[i].mood, due.mood);
      if (due.mood != 0) EXPECT_NEAR(told[i].time, due.time, 0.05) << scale;
    }
  }
}

// The mark lies on the note that is played as the mood comes, however fast the chart's sections are.
TEST(Moods, AreMarkedOnTheirNotesAndCoverThoseThatFollow) {
  PlayedField play;
  play.AddTaps(20, 1, 1);
  // A mood's time is compared with the scaled one: the note at 5 is played at 4 and takes the
  // first mood. 12.1 goes to the note at 15, played at 12, and 40 lies past the last note, so it
  // marks none.
  for (const auto& note : play.setup.notes) note->timeAppearScaleApplied *= 0.8f;
  MidiGeneratorNew::played().moodMapListNew = {{4, 1}, {8, 4}, {9.6f, 4}, {12.1f, 2}, {15.2f, 4}, {40, 3}};
  play.Start();
  std::string marks;
  for (const auto& note : play.field->noteDatas) {
    if (const auto mood = note->MoodCode())
      marks += ToText(note->timeAppear) + ":" + std::to_string(*mood) + " ";
  }
  EXPECT_EQ(marks, "5:1 10:4 12:4 15:2 19:4 ");
  const auto chorus = play.field->FindMoodRange(4);
  ASSERT_EQ(chorus.size(), 2u);
  EXPECT_EQ(chorus[0].from, 10);
  // A range ends on the last note before another mood, here 14. The marks at 10 and 12 have the
  // same mood and make one range.
  EXPECT_EQ(chorus[0].to, 14);
  EXPECT_EQ(chorus[1].from, 19);
  EXPECT_EQ(chorus[1].to, 20);
  EXPECT_TRUE(play.field->FindMoodRange(0).empty());
}
