// A song on its way to the older note engine.

#include "legacy/notes/level_loader.h"

#include <gtest/gtest.h>

#include "charts/cantrel_gameplay_data.h"
#include "engine/net/http_peer.h"
#include "gameplay/scene/played_run.h"

using Orvane::Cantrels::LevelLoader;

TEST(OlderLevelLoader, BringsNotesAndSoundOrSaysWhatIsMissing) {
  PlayedRun run;
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  LevelLoader& loader =
      *Instantiate(*LoadResource<Template>("templates/legacy/LevelLoader"), &canvas).Get<LevelLoader>();
  std::string error;
  // Failures come through this event as a text for the player, so the tests below compare it with
  // the localized one.
  loader.OnDownloadSongError.Add([&error](const std::string& text) { error = text; });

  loader.DownLoadAndCacheSongData(run.Song(0));
  // The error is printed if the wait runs out, as it names the part that didn't arrive.
  ASSERT_TRUE(run.app.runUntil([&] { return loader.CheckSongpased(); })) << error;
  EXPECT_EQ(loader.currentStep(), 2);
  EXPECT_GT(CantrelGameplayData::Instance()->notesData.size(), 20u);
  loader.Hide();
  // Hide doesn't take the loader away at once; it needs up to 1.2 seconds before its object is
  // off.
  run.app.run(1.2);
  EXPECT_FALSE(loader.object().IsActive());

  HttpPeer peer;
  // A clone leaves the catalogue's row untouched. Its sound is still the good one, so whatever
  // fails here is the notes.
  const SongRow other = run.Song(0)->Clone();
  other->id = 901;
  other->versionNoteData = 0;
  other->urlNoteData = peer.Url("/song.mid");
  // A page instead of a chart and an empty answer are both failures with the same text, and
  // neither may stay on disk as the song's notes.
  for (const auto& [body, text] :
       {std::pair("a page to sign in", "SongOutOfReach"), {"", "SongOutOfReach"}}) {
    peer.Answers("/song.mid", {.body = body});
    error.clear();
    loader.DownLoadAndCacheSongData(other);
    EXPECT_TRUE(run.app.runUntil([&] { return !error.empty(); }));
    EXPECT_EQ(error, Localization::Get(text));
    EXPECT_FALSE(FileExists(other->GetLocalNoteDataPath())) << "it is fetched anew the next time";
  }

  // Now the other way round: the notes are good and the sound isn't, which has a text of its own.
  const SongRow silent = run.Song(0)->Clone();
  silent->id = 902;
  silent->versionAudioFile = 0;
  silent->urlAudioFile = peer.Url("/song.ogg");
  peer.Answers("/song.ogg", {.body = "a page to sign in"});
  error.clear();
  loader.DownLoadAndCacheSongData(silent);
  EXPECT_TRUE(run.app.runUntil([&] { return !error.empty(); }));
  EXPECT_EQ(error, Localization::Get("145"));
  EXPECT_FALSE(FileExists(silent->GetLocalAudioFilePath())) << "so is a sound";
}
