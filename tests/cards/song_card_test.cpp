// A song card: what is open to whom, and one card after another song.

#include <gtest/gtest.h>

#include "ads/ad_helper.h"
#include "cards/song_card_ugui.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/data/colour.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"

using Orvane::Cantrels::SongCardUGUI;

namespace {

// Checks the song card and the rule that decides whether a song is open, with songs made in memory
// and cards made from the kit's template. A card gets its song through SetModel and then follows
// the profile, messages and the passing of time, so the tests change one of these, let the app
// step and look at the card's parts. The app is a member and therefore exists before the
// constructor's body initializes the message bus.
struct Cards : testing::Test {
  Cards() { MessageBus::Instance()->Initialize(); }

  // The code becomes levelUnlock. Positive codes act as the level a player needs: at level 5, code
  // 5 is open and code 6 isn't.
  static SongRow Song(int id, int code, const std::string& tag = "", SongTypes type = SongTypes::LEVEL) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    song->songName = "Song " + std::to_string(id);
    song->levelUnlock = code;
    song->typeSong = tag;
    song->SetTypes_S(type);
    return song;
  }
  // The scene owns the card; the reference holds as long as its object does. Without a song
  // SetModel isn't called, which leaves the card as the template made it.
  static SongCardUGUI& Card(const SongRow& song = nullptr) {
    SceneObject& made = Instantiate(*LoadResource<Template>("kit/SongCard"));
    SongCardUGUI& card = *made.Get<SongCardUGUI>();
    if (song) card.SetModel(song);
    return card;
  }
  // All that can be seen of it: active objects with their texts, colours and pictures.
  static std::string Look(const SceneObject& object) {
    // A hidden object is left out with all that is below it, so remains of an earlier song in
    // hidden parts don't count as a difference.
    if (!object.IsActive()) return "";
    std::string look = std::string(object.name());
    if (Label* label = object.Get<Label>()) look += "=" + label->Text() + ToText(label->colour);
    if (Image* image = object.Get<Image>()) look += ToText(image->colour);
    if (CanvasGroup* group = object.Get<CanvasGroup>()) look += std::to_string(group->alpha);
    look += "(";
    for (const SceneObject* child : object.children()) look += Look(*child);
    return look + ")";
  }

  TestApp app;
};

}  // namespace

TEST_F(Cards, OpenByWhatThePlayerHasReachedAndBought) {
  Profile().levelNew = 5;
  const auto packs = std::make_shared<ConfigSongPack>();
  // Album 77 holds songs 1, 2 and 3. The song tested below has id 1, so buying the album counts
  // for it.
  packs->AppendConfigFromData("header\n77\t1\tAlbum\t\t\t\t10\t\t1;2;3\tDIAMOND\t\t\t\t\t\t\t\t\t\t\n");
  ConfigManager::Instance()->configSongPack = packs;
  const auto isOpen = [](int code) { return checkSongUnlock(*Song(1, code, "", SongTypes::PACK)); };
  const auto codes = [&] {
    std::string open;
    // One digit for each code from -7 to 6. For the plain player the last digit, code 6, is 0
    // because the level is 5; owning the album turns the sixth digit, code -2, into 1.
    for (int code = -7; code <= 6; ++code) open += isOpen(code) ? '1' : '0';
    return open;
  };
  EXPECT_EQ(codes(), "00001011111110") << "plain player";
  Profile().songpack_buy.Set("77", 1);
  EXPECT_EQ(codes(), "00001111111110") << "owns the album";
  // Each right is taken back before the next is given, or the next result could come from the
  // earlier one.
  Profile().songpack_buy.clear();
  Profile().song_buy.Set("1", 1);
  EXPECT_EQ(codes(), std::string(14, '1')) << "owns the song";
  Profile().song_buy.clear();
  SongOfTheDay::Instance()->songOfTheDayID = {1, ""};
  EXPECT_EQ(codes(), std::string(14, '1')) << "today's song";
  SongOfTheDay::Instance()->songOfTheDayID.reset();
  const SongRow played = Song(1, 0);
  Profile().SetUnlockMethod(played.get(), UNLOCK_METHOD::REWARD_AD, "");
  EXPECT_EQ(codes(), "00001011111110") << "a video paid for a play";
  Profile().SetUnlockMethod(played.get(), UNLOCK_METHOD::WORD_HUNT, "");
  EXPECT_EQ(codes(), std::string(14, '1')) << "won the song";
  EXPECT_TRUE(checkSongUnlock(ConfigSongDataItem(ItemSongType::LOCAL_SONG))) << "the player's own file";
  // Song 1 counts as won by now, so this one has another id. Its level is above the player's 5,
  // which leaves the two flags to open it.
  const SongRow gift = Song(9, 6);
  gift->IsSongRecommend = gift->IsSetFreeUnlock = true;
  EXPECT_TRUE(checkSongUnlock(*gift));
}

TEST_F(Cards, OpenAsThePlayerReachesTheirLevel) {
  SongCardUGUI& card = Card(Song(3, 2));
  app.step();
  ASSERT_LT(card.song->alpha, 1);
  // The card isn't given its song again, so it has to notice the new level by itself.
  Profile().AddExpLevel(60, false, false);
  app.step();
  EXPECT_EQ(card.song->alpha, 1);
}

TEST_F(Cards, LookLikeFreshOnesAfterAnySong) {
  Profile().SetSongData("5", std::make_shared<PlayerSongModel>(5, 2, 3, 10, 10, false, ""));
  const std::vector<SongRow> songs = {Song(1, -5, "HOT"),  Song(2, -4),       Song(3, 99, "Hell"),
                                      Song(4, -3, "Easy"), Song(5, 0),        Song(6, -6),
                                      Song(7, 1, "Jazz"),  Song(1, -5, "HOT")};
  SongCardUGUI& used = Card();
  // One card takes the songs in turn and must look each time like a card that has had no other.
  // Whatever SetModel leaves behind from the song before shows up as a difference. The last song
  // is like the first, which covers the way back too.
  for (const SongRow& song : songs) {
    used.SetModel(song);
    SongCardUGUI& fresh = Card(song);
    app.step(2);
    EXPECT_EQ(Look(used.object()), Look(fresh.object())) << song->id;
  }
}

TEST_F(Cards, LeaveTheirNamesWhatControlsDoNotNeed) {
  // Code -3 shows the play button and code 99 the lock; the name has to end before whichever is
  // there.
  for (const int code : {-3, 99}) {
    SongCardUGUI& card = Card(Song(1, code));
    const SceneObject &lock = *card.object().Find("Controls/Level/Locked"),
                      &play = *card.object().Find("Controls/Free/Open");
    const auto end = [&](const SceneObject& part) {
      return part.Position().x + RectOf(part).Local().Right();
    };
    const auto begin = [&](const SceneObject& part) { return part.Position().x + RectOf(part).Local().x; };
    const SceneObject &name = card.lbSongTitle->object(), &control = code == 99 ? lock : play;
    EXPECT_LE(end(name), begin(control)) << code;
    const float alone = RectOf(name).Width();
    // The add button comes between the name and the control. Once it is gone the name must have
    // exactly its former width, so the width can't be worked out from the shortened one.
    card.SetActiveSongCardControls(true, true);
    EXPECT_LE(end(name), begin(*card.buttonAddPlaylist)) << code;
    EXPECT_LT(end(*card.buttonAddPlaylist), begin(control)) << code;
    card.SetActiveSongCardControls(false, true);
    EXPECT_EQ(RectOf(name).Width(), alone);
  }
}

TEST_F(Cards, HaveTheOneThingToPressWhileTheyAreLit) {
  SongCardUGUI& card = Card(Song(1, -3));
  const Image& sign = *card.object().Find("Controls/Free/Open/Sign")->Get<Image>();
  const Ref<Sprite> atRest = sign.sprite;
  card.HighlightCard(true);
  EXPECT_EQ(sign.sprite, LoadResource<Sprite>("kit/play_lit"));
  // It is still the same card object, so SetModel has to take the highlight back.
  card.SetModel(Song(2, -3));
  EXPECT_EQ(sign.sprite, atRest) << "another song isn't lit";
}

TEST_F(Cards, KeepACoverThatComesTooLateForTheNextTime) {
  const SongRow first = Song(1, -3), second = Song(2, -3);
  first->coverUrl = "jar:covers/winter.png";
  SongCardUGUI& card = Card(first);
  // A cover starts loading once its song has stayed a moment: 0.05 seconds is too short, 0.11 is
  // enough. A load that has begun is finished and kept even if the card moves on, but the next
  // song must not get the picture.
  app.run(0.05);
  EXPECT_FALSE(card.cover->sprite);
  card.SetModel(second);
  app.run(0.5);
  EXPECT_FALSE(ImageFactory::Contains(first->coverUrl)) << "it was flung past";
  card.SetModel(first);
  app.run(0.11);
  card.SetModel(second);
  app.run(1);
  EXPECT_TRUE(ImageFactory::Contains(first->coverUrl));
  EXPECT_FALSE(card.cover->sprite);
}

TEST_F(Cards, SayThatTheirSoundIsOnItsWayIfItTakesAMoment) {
  HttpPeer server;  // it doesn't answer
  const SongRow song = Song(1, -3);
  song->urlAudioFile = server.Url("/song.ogg");
  SongCardUGUI& card = Card(song);
  card.OnBtnPreviewPlay();
  const SceneObject& sign = *card.object().Find("Preview/Pause/Coming");
  // The sign is active but unseen after 0.2 seconds and fully seen after 0.7, so a sound that
  // comes quickly doesn't make it flash.
  app.run(0.2);
  EXPECT_EQ(sign.Get<CanvasGroup>()->alpha, 0);
  app.run(0.5);
  EXPECT_EQ(sign.Get<CanvasGroup>()->alpha, 1);
  card.OnBtnPreviewPause();
  app.step(3);
  EXPECT_FALSE(sign.IsActiveInHierarchy());
}

TEST_F(Cards, PointAtTheirWayIntoAPlaylistOnce) {
  std::vector<const UiRect*> shown;
  // Noting the buttons shows which card asked and how often. Both cards call ShowTut, but the
  // first one's button has to be the single entry.
  AskedByCards().pointAtAdding.Anew() = [&](const UiRect& button) { shown.push_back(&button); };
  SongCardUGUI &first = Card(Song(1, -3)), &second = Card(Song(2, -3));
  for (SongCardUGUI* const card : {&first, &second}) {
    card->SetActiveSongCardControls(true, true);
    card->ShowTut();
  }
  app.run(3);
  EXPECT_EQ(shown, std::vector<const UiRect*>{&RectOf(*first.buttonAddPlaylist)});
}

TEST_F(Cards, CountAWatchedVideoOnceAndStartTheSongWithTheLast) {
  const SongRow song = Song(8, -1);
  song->totalVideoUnlock = 2;
  int plays = 0;
  // Two cards show the same song and both hear each message, which must still count as one video.
  // After the first of the 2 needed nothing plays; after the second the song starts once, not once
  // for each card.
  for (int i = 0; i < 2; ++i) Card(song).OnSongPlayClicked.Add([&](SongCardUGUI*, SongRow) { ++plays; });
  for (const int expected : {0, 1}) {
    AdHelper::Instance()->songIdToUnlock = {8, ""};
    MessageBus::Announce(Message(MessageBusType::UnlockSongWithVideo, 8));
    app.step(3);
    EXPECT_EQ(plays, expected);
  }
  ASSERT_TRUE(Profile().GetPlayerSongData(8, ""));
  EXPECT_TRUE(Profile().GetPlayerSongData(8, "")->isWatchRewarded);
}
