// From a file on the device to a song on the player's shelf.

#include <gmock/gmock.h>

#include "analytics/sent_events.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/local_song.h"
#include "config/text/localization.h"
#include "engine/sound/loudness.h"
#include "engine/sound/output.h"
#include "home/heard_and_lit.h"
#include "home/home_run.h"
#include "imports/file_browse_popup.h"
#include "imports/own_sound.h"
#include "kit/hearing/hearing.h"
#include "navigation/view_stack/sv_root.h"
#include "services/device.h"
#include "services/storage_places.h"
#include "session/counter.h"
#include "ui/toast_message.h"

namespace {

// The limits are loosened to suit the files made here: they are mostly WAV, 20 seconds of clicks
// take 882,044 bytes, and the false picture has only a few.
struct OwnShelf : HomeRun {
  OwnShelf() : HomeRun(4, [] { Enter("AB_LOCAL_SONG"); }), home(app.dataFolder() + "/device") {
    std::filesystem::create_directories(home);
    storagePlaces().drives = [this] { return std::vector{home}; };
    FileBrowser::rules().filters = {".wav", ".mp3"};
    FileBrowser::rules().MIN_FILE_SIZE = 0;
  }
  const FeedRows& Feed() const { return Home().object().GetInChildren<UGUI_Home>()->rows(); }
  // The row of the pack, counted from the top. Rows may be null, hence the check, and without such
  // a row the result is the size of the feed.
  size_t HeadPlace() const {
    const auto isHead = [](const auto& row) { return row && row->typeData == ItemSongType::LOCAL_SONG_PACK; };
    return size_t(std::ranges::find_if(Feed(), isHead) - Feed().begin());
  }
  std::string Popup() const { return SV_Root::Instance()->CurrentPopup(); }
  // Needs a view on top that has a "Text" label below it, so check Popup() or that a tap succeeded
  // first.
  std::string Message() const {
    return std::string(SV_Root::Instance()->top()->object().FindBelow("Text")->Get<Label>()->Text());
  }
  // Looks for the name as it is shown, clicks that button directly and waits for what follows. It
  // returns straight after the first match, so the collected pointers aren't used once the click
  // may have changed the list. False means that no such row is shown.
  bool TapFile(const std::string& name) {
    for (FileItem* const item : FindAllOfType<FileItem>()) {
      if (item->nameText->Text() != name) continue;
      item->object().Get<Button>()->Click();
      app.run(0.6);
      return true;
    }
    return false;
  }
  // The browser keeps its place from one popup to the next, so the drive is tapped only when it
  // stands at the root. A failed assertion here leaves this helper, not the test that called it.
  void OpenPopup() {
    SV_Root::Instance()->LoadPopup("FileBrowsePopup");
    app.run(0.6);
    if (FileBrowser::Instance()->IsRoot()) ASSERT_TRUE(TapFile("Internal Storage"));
  }
  std::string home;
};

// Reads the text whether or not the toast is still in view, so an old message can be mistaken for
// a new one unless it is cleared before.
std::string Toast() {
  const auto toast = Orvane::Playlist::UI::ToastMessage::Instance();
  return std::string(toast->object().FindBelow("Label")->Get<Label>()->Text());
}

size_t CountOwn() {
  return LocalSong::Instance().PackData().songDataItems.size();
}

}  // namespace

TEST(OwnSongs, AFileBecomesASongOnTopAndStays) {
  OwnShelf run;
  // Markup, letters beyond ASCII and a placeholder in one name: it has to come through unchanged
  // in the question, in the row and after loading.
  const std::string name = "<b>夜想曲 {0}", file = run.home + "/" + name + ".wav";
  WriteFile(file, Clicks(31));
  EXPECT_EQ(run.HeadPlace(), 3u) << "the door stands below three songs";

  ASSERT_TRUE(run.app.tap("More"));
  run.app.run(0.6);
  ASSERT_EQ(run.Popup(), "FileBrowsePopup");
  ASSERT_TRUE(run.TapFile("Internal Storage"));
  ASSERT_TRUE(run.TapFile(name + ".wav"));
  ASSERT_EQ(run.Popup(), "MessagePopup");
  EXPECT_EQ(run.Message(), name);
  ASSERT_TRUE(run.app.tap("Import"));
  ASSERT_TRUE(run.app.runUntil([] { return CountOwn() == 1; }));
  ASSERT_TRUE(run.app.runUntil([] { return !SV_Root::Instance()->HavePopup(); }));
  // With a song in it the pack moves from row 3 to row 0, and the song itself follows on row 1.
  EXPECT_EQ(run.HeadPlace(), 0u);
  ASSERT_EQ(run.Feed()[1]->typeData, ItemSongType::LOCAL_SONG);
  run.app.run(2);
  const auto lit = PlaySongPreviewManager::CurrentHighlightSong();
  EXPECT_EQ(lit->songName, name);
  // The new song has to be both the one that is heard and the one that is lit, not just one of
  // them.
  EXPECT_EQ(HeardAndLit(), std::to_string(lit->GetIndexSong()));

  // The second time the tap on the file is answered at once, before "Import" could be pressed.
  run.OpenPopup();
  ASSERT_TRUE(run.TapFile(name + ".wav"));
  EXPECT_EQ(run.Message(), "This song is on your shelf already.");

  // With the source removed before the kill, the song found afterwards can rest only on the saved
  // list and on its own copy.
  std::filesystem::remove(file);
  run.app.kill();
  ASSERT_EQ(CountOwn(), 1u);
  const auto song = LocalSong::Instance().PackData().songDataItems[0];
  EXPECT_EQ(song->songName, name);
  EXPECT_TRUE(LocalSong::Instance().PackData().isExpanded) << "it is in view";
  EXPECT_TRUE(FileExists(song->CatalogueRow()->GetLocalAudioFilePath()));
}

// Each file fails in its own way. Two are bad from the start, while the other two are sound when
// they are tapped and fail because of what changes before "Import".
TEST(OwnSongs, WhatCantBecomeASongIsNamedAndLeavesNothing) {
  OwnShelf run;
  WriteFile(run.home + "/short.wav", Clicks(20));
  WriteFile(run.home + "/picture.mp3", "\x89PNG and more");
  WriteFile(run.home + "/gone.wav", Clicks(31));
  WriteFile(run.home + "/full.wav", Clicks(31));
  run.OpenPopup();
  for (const auto& [file, text] : {std::pair("short.wav", "short is too short. A song needs 30 seconds."),
                                   {"picture.mp3", "No notes could be made from picture."},
                                   {"gone.wav", "gone isn't there any more."},
                                   {"full.wav", "There is no room left for full."}}) {
    SCOPED_TRACE(file);
    ASSERT_TRUE(run.TapFile(file));
    if (std::string_view(file) == "gone.wav") std::filesystem::remove(run.home + "/gone.wav");
    // This answer stays for the rest of the test, so the full device has to come last or the
    // others would be refused for want of room.
    if (std::string_view(file) == "full.wav") device().freeMegabytes = [] { return 0; };
    ASSERT_TRUE(run.app.tap("Import"));
    // The question before the import is a "MessagePopup" too, so the name of the popup isn't
    // enough and the text has to match as well.
    ASSERT_TRUE(run.app.runUntil(
        [&run, text = text] { return run.Popup() == "MessagePopup" && run.Message() == text; }));
    run.app.run(0.6);
    ASSERT_TRUE(run.app.tap("Ok"));
    run.app.run(0.6);
    // The list of files has to be in front again, as the next round taps its file there.
    EXPECT_EQ(run.Popup(), "FileBrowsePopup");
  }
  EXPECT_EQ(CountOwn(), 0u);
  // 100000 is the number the first own song gets and its copy's name begins with it, so a file of
  // that name would be left over from a failed import.
  for (const std::string& name : ListFolder(run.app.dataFolder()))
    EXPECT_FALSE(name.starts_with("100000_")) << name;
}

TEST(OwnSongs, ComeAlsoToWhoClosesThePopup) {
  OwnShelf run;
  WriteFile(run.home + "/song.wav", Clicks(31));
  run.OpenPopup();
  ASSERT_TRUE(run.TapFile("song.wav"));
  ASSERT_TRUE(run.app.tap("Import"));
  // Half a second after "Import" the popup is closed with the back key. The song has to arrive all
  // the same, so the import can't depend on the popup that began it.
  run.app.run(0.5);
  SV_Root::Instance()->OnKeyBack();
  run.app.run(0.5);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  EXPECT_TRUE(run.app.runUntil([] { return CountOwn() == 1; }));
}

// The copy is what sounds, until something happens to it.
TEST(OwnSongs, SoundAnewFromTheirFileAndElseSayThatItIsGone) {
  OwnShelf run;
  const std::string file = run.home + "/Dawn.wav";
  WriteFile(file, Clicks(31));
  run.OpenPopup();
  ASSERT_TRUE(run.TapFile("Dawn.wav"));
  ASSERT_TRUE(run.app.tap("Import"));
  ASSERT_TRUE(run.app.runUntil([] { return CountOwn() == 1 && !SV_Root::Instance()->HavePopup(); }));
  run.app.run(1);
  const SongRow song = LocalSong::Instance().PackData().songDataItems[0]->CatalogueRow();
  const std::string copy = song->GetLocalAudioFilePath();
  const auto previews = PlaySongPreviewManager::Instance();
  // Stops what plays and blanks the toast first, so that neither an earlier preview nor an earlier
  // message can pass for the answer to this one. It then waits until no preview is on its way
  // before it asks whether one sounds.
  const auto isHeard = [&] {
    previews->StopPreview();
    Orvane::Playlist::UI::ToastMessage::ShowText("", 0);
    previews->PlayPreview(song);
    run.app.runUntil([] { return !PlaySongPreviewManager::Coming(); });
    return AudioEffectManager::Instance()->IsPreviewPlaying();
  };
  // An empty copy still exists, so a check for the file alone would accept it. The size shows that
  // the copy has been filled again from the source.
  WriteFile(copy, "");
  EXPECT_TRUE(isHeard());
  EXPECT_EQ(FileSize(copy), FileSize(file));
  // The other case: no copy at all.
  DeleteFile(copy);
  EXPECT_TRUE(isHeard());

  // The same damage once more, now met by starting a game instead of a preview. The run is then
  // ended and its result awaited, so that the next choice of a song starts from a settled screen.
  WriteFile(copy, "");
  run.Choose(song);
  ASSERT_TRUE(run.Start());
  PlayedRun::Scene()->EndGame("user_quit");
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  run.app.run(1);

  std::string error;
  // Ordinary loading texts come through the same event, so just those marked as errors are kept.
  PlayLoading::OnLoadingInfoUpdated().Add([&](float, const std::string& text, bool isError) {
    if (isError) error = text;
  });
  // Now neither the copy nor the source can be used. The preview says so in a toast and the game
  // in its loading text, with the same words.
  WriteFile(copy, "");
  DeleteFile(file);
  EXPECT_FALSE(isHeard());
  EXPECT_EQ(Toast(), "Dawn isn't there any more.");
  run.Choose(song);
  EXPECT_TRUE(run.app.runUntil([&] { return error == "Dawn isn't there any more."; })) << error;
}

// Also those that were added before the game measured them.
TEST(OwnSongs, SoundAsLoudAsTheOthers) {
  OwnShelf run;
  SetTestBuffers(256);
  // A peak of 4000 instead of the usual 20000 is a fifth of the height, about 14 dB softer, so the
  // song needs a gain well above 1.
  WriteFile(run.home + "/Faint.wav", Clicks(31, 4000));
  run.OpenPopup();
  ASSERT_TRUE(run.TapFile("Faint.wav"));
  ASSERT_TRUE(run.app.tap("Import"));
  ASSERT_TRUE(run.app.runUntil([] { return CountOwn() == 1 && !SV_Root::Instance()->HavePopup(); }));
  // Looked up at each call, because the list is loaded anew after the kill and an object kept from
  // before wouldn't be the one in it.
  const auto song = [] { return LocalSong::Instance().PackData().songDataItems[0]; };
  const float volume = song()->volume;
  EXPECT_GT(volume, 2);

  const auto previews = PlaySongPreviewManager::Instance();
  // First with the volume found at the import, then with 0, which stands for a song that was never
  // measured. Both have to sound equally loud.
  for (const float kept : {volume, 0.0f}) {
    SCOPED_TRACE(kept);
    previews->StopPreview();
    run.app.run(1);
    song()->volume = kept;
    // Sound and marks are cleared together, so that the recording holds this preview alone and one
    // passage is found in it.
    RecordedSound().clear(), RecordedMarks().clear();
    previews->PlayPreview(song()->CatalogueRow());
    run.app.run(5);
    const hearing::Findings found =
        hearing::Listen(hearing::TakeRecording(RecordedSound(), RecordedMarks()), ContentFolder());
    ASSERT_EQ(found.passages.size(), 1u);
    EXPECT_NEAR(found.passages[0].loudness, kCommonLoudness, 1);
  }
  run.app.kill();
  // The 0 set above hasn't stayed: what is loaded after the kill is the volume of the first
  // measurement.
  EXPECT_FLOAT_EQ(song()->volume, volume);
}

TEST(OwnSongs, ADriveThatIsGoneIsNamedInThePlayersLanguage) {
  OwnShelf run;
  const std::string stick = run.app.dataFolder() + "/stick";
  const auto plugIn = [&] { std::filesystem::create_directories(stick + "/Albums"); };
  // Asked anew at each call, so the stick comes and goes with its folder without the browser being
  // told.
  storagePlaces().drives = [&] {
    return std::filesystem::exists(stick) ? std::vector{run.home, stick} : std::vector{run.home};
  };
  plugIn();
  SV_Root::Instance()->LoadPopup("FileBrowsePopup");
  run.app.run(0.6);
  // The root was listed while the stick was there, so its row can still be tapped. The tap finds
  // it gone, says so and takes the row away.
  DeleteFolder(stick);
  ASSERT_TRUE(run.TapFile("External Storage"));
  EXPECT_EQ(Toast(), "External Storage isn't there any more.");
  EXPECT_FALSE(run.TapFile("External Storage")) << "it isn't offered any more";

  plugIn();
  FileBrowser::Instance()->GoToRoot();
  ASSERT_TRUE(run.TapFile("External Storage"));
  SV_Root::Instance()->OnKeyBack();
  run.app.run(0.6);
  // The language changes while the popup is closed and the browser still stands on the stick. The
  // name of the drive has to follow, so it can't be a text kept from the first visit.
  Localization::SetLanguage("Vietnamese");
  SV_Root::Instance()->LoadPopup("FileBrowsePopup");
  run.app.run(0.6);
  EXPECT_EQ(FileBrowser::Instance()->CurrentName(), "Bộ nhớ ngoài");
  // Now it goes while its contents are shown. The message names the drive, not the folder that was
  // tapped, and the browser falls back to the root.
  DeleteFolder(stick);
  ASSERT_TRUE(run.TapFile("Albums"));
  EXPECT_EQ(Toast(), "Bộ nhớ ngoài không còn ở đó nữa.");
  EXPECT_TRUE(FileBrowser::Instance()->IsRoot());

  // Pulled out, it may leave the folder where it was.
  Localization::SetLanguage("English");
  plugIn();
  FileBrowser::Instance()->GoToRoot();
  ASSERT_TRUE(run.TapFile("External Storage"));
  // The folder still exists here and just the list of drives lacks it, so looking for the path on
  // the disk wouldn't notice that the stick is gone.
  storagePlaces().drives = [&] { return std::vector{run.home}; };
  ASSERT_TRUE(run.TapFile("Albums"));
  EXPECT_EQ(Toast(), "External Storage isn't there any more.");
  EXPECT_TRUE(FileBrowser::Instance()->IsRoot());
}

TEST(OwnSongs, ACopyWithoutASongGoesAtTheNextStart) {
  TestApp app;
  LocalSong::Instance().AddLocalSong("file:///a/Dawn.mp3");
  // The one song in the list has number 100000 and the file Dawn.mp3, so both parts have to fit:
  // Dusk has the number but another name. Noon belongs to no song, nor does its unfinished part.
  // The last file isn't named like a copy and is left alone.
  const std::pair<const char*, bool> files[] = {{"100000_Dawn.mp3", true},
                                                {"100000_Dusk.mp3", false},
                                                {"100001_Noon.mp3", false},
                                                {".100001_Noon.mp3.part", false},
                                                {"20260101_7_song.ogg", true}};
  for (const auto& [name, stays] : files) WriteFile(app.dataFolder() + "/" + name, "x");
  app.restart();
  // Asking for the instance makes it load its list, and with that the leftovers go.
  LocalSong::Instance();
  for (const auto& [name, stays] : files) EXPECT_EQ(FileExists(app.dataFolder() + "/" + name), stays) << name;
}

TEST(OwnSongs, MoveNothingUnderAFingerAsTheyAreReady) {
  OwnShelf run;
  RecyclingList& list = *run.Home().object().GetInChildren<UGUI_Home>()->mLoopListView;
  // Where a song's play control is on the screen now. The row is looked up in the feed each time,
  // since a new own song shifts the numbers of those below it.
  const auto touch = [&](int number) {
    const auto row = std::ranges::find(run.Feed(), run.Song(size_t(number))) - run.Feed().begin();
    const SceneObject& play =
        *list.ShownItem(int(row))->GetInChildren<SongCardUGUI>()->object().Find("Controls/Level");
    return play.GetInParents<Canvas>()->ShownBy()->ToScreen(play.Position()).XY();
  };
  // Once scrolled down by 300 and once at the very top, where a row put in above would most easily
  // push the others down.
  for (const auto& [offset, song] : {std::pair(300.0f, 2), {0.0f, 0}}) {
    SCOPED_TRACE(offset);
    list.View().SetOffset({0, offset});
    run.app.step(2);
    const Vec2 place = touch(song);
    FingerDown(1, place);
    run.app.step();
    // The offset becomes part of the name, "300.000000.mp3" and then "0.000000.mp3", so the second
    // isn't refused as a song that is there already.
    ASSERT_TRUE(LocalSong::Instance().AddLocalSong("file:///a/" + std::to_string(offset) + ".mp3"));
    run.app.step(2);
    EXPECT_NEAR((touch(song) - place).Length(), 0, 1);
    // In the first round the touch is broken off by switching input off and on, so nothing starts.
    // In the second the finger is lifted, which counts as a tap and has to start the song it was
    // laid on.
    if (offset == 0) FingerUp(1);
    else SetInputEnabled(false), SetInputEnabled(true);
    run.app.step();
  }
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::Scene(); }));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(0));
}

TEST(OwnSongs, AListThatCantBeReadIsPutAside) {
  TestApp app;
  const std::string file = app.dataFolder() + "/localSongPack";
  // What can't be read as a list mustn't block a new song, nor be overwritten: it is kept under
  // another name.
  WriteFile(file, "no list");
  EXPECT_TRUE(LocalSong::Instance().AddLocalSong("file:///a/Dawn.mp3"));
  EXPECT_EQ(ReadFile(file + ".bad"), "no list");
}

TEST(OwnSongs, ASaveThatFailsAddsNothing) {
  TestApp app;
  // A folder with something in it stands where the list is to be written, so the save can't
  // succeed. The song mustn't stay in memory either, or it would be gone at the next start.
  std::filesystem::create_directories(app.dataFolder() + "/localSongPack/in the way");
  EXPECT_FALSE(LocalSong::Instance().AddLocalSong("file:///a/Dawn.mp3"));
  EXPECT_TRUE(LocalSong::Instance().PackData().songDataItems.empty());
}

TEST(OwnSongs, ArePlayedFromTheirCopyAndTheirNamesStayOnTheDevice) {
  OwnShelf run;
  WriteFile(run.home + "/Verysecret.wav", Clicks(31));
  run.OpenPopup();
  ASSERT_TRUE(run.TapFile("Verysecret.wav"));
  ASSERT_TRUE(run.app.tap("Import"));
  ASSERT_TRUE(run.app.runUntil([] { return CountOwn() == 1 && !SV_Root::Instance()->HavePopup(); }));
  std::filesystem::remove_all(run.home);

  const SongRow song = LocalSong::Instance().PackData().songDataItems[0]->CatalogueRow();
  run.Choose(song);
  ASSERT_TRUE(run.Start());
  // Two clicks a second for 31 seconds make 62 notes, with a few to spare at the ends.
  EXPECT_NEAR(double(GamePlayCore::Instance()->noteDatas.size()), 62, 3);
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.app.runUntil([] { return counter().star > 0; }, 40));
  PlayedRun::Scene()->EndGame("user_failed");
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  run.app.run(1);
  // Events may still be waiting in memory, so they are written out before the file is read.
  localSink().Flush();
  const std::string events = ReadFile(run.app.dataFolder() + "/analytics/events.jsonl").value_or("");
  // Finding the number shows that the play was recorded at all. Without it the search for the name
  // would also succeed on an empty file.
  EXPECT_NE(events.find("100000"), events.npos) << "they tell of the play";
  EXPECT_EQ(events.find("secret"), events.npos);

  run.app.kill();
  ASSERT_TRUE(LocalSong::Instance().GetSongData(100000));
  EXPECT_GT(LocalSong::Instance().GetSongData(100000)->star, 0);
}
