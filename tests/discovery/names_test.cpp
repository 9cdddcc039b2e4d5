// Type that holds: a few sizes everywhere, and room for the names of all songs.

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/data/text.h"
#include "engine/draw/font.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "gameplay/scene/played_run.h"
#include "ui/text/fill_text.h"

// Checks the type twice: as text in the asset files, and as names laid out in built scene objects.
// The first test walks the .xml files below "assets", gathers every size that isn't allowed with
// its path and line, and compares the whole list with an empty string, so one run reports them
// together. The second puts four places for names under one canvas and sends the title and artist
// of each song through them.
TEST(Names, AreSetInTheFourSizes) {
  const std::regex size("\\b(?:fontSize|minSize|maxSize)=\"([0-9.]+)\"");
  std::string wrong;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("assets")) {
    if (entry.path().extension() != ".xml") continue;
    int number = 0;
    for (const std::string& line : Split(ReadFile(entry.path()).value_or(""), '\n')) {
      ++number;
      for (std::sregex_iterator found(line.begin(), line.end(), size), end; found != end; ++found) {
        const double given = ParseNumber((*found)[1].str()).value_or(0);
        // Whatever is larger than the first entry of kTextSizes passes without a look at the
        // table. A size that gives no number counts as 0, so it is looked up like a small one.
        const bool isScore = given > kTextSizes[0];
        if (!isScore && std::ranges::find(kTextSizes, float(given)) == std::end(kTextSizes))
          wrong += entry.path().string() + ":" + std::to_string(number) + " " + found->str() + "\n";
      }
    }
  }
  EXPECT_EQ(wrong, "");
}

TEST(Names, OfAllSongsFitTheirPlaces) {
  PlayedRun run;
  SceneObject& canvas = SceneObject::Make("Canvas");
  canvas.Add<Canvas>();
  const SceneObject &card = Instantiate(*LoadResource<Template>("kit/SongCard"), &canvas),
                    &cover = Instantiate(*LoadResource<Template>("templates/discovery/SongFace"), &canvas),
                    &forSale = Instantiate(*LoadResource<Template>("templates/shop/SongRow"), &canvas),
                    &result = Instantiate(*LoadResource<Template>("templates/results/NewResult"), &canvas);
  const struct {
    const SceneObject* title;
    const SceneObject* artist;
    bool isSmall;
  } places[] = {{card.Find("Song/Names/Title"), card.Find("Song/Names/Artist"), false},
                {cover.Find("Names/Title"), cover.Find("Names/Artist"), true},
                {forSale.Find("Names/Title"), forSale.Find("Names/Artist"), true},
                {result.Find("Title"), result.Find("Artist"), false}};
  for (const SongRow& song : ConfigManager::Instance()->configSongData()->records) {
    for (const auto& place : places) {
      place.title->Get<MoveTextBox>()->SetPlainText(song->songName);
      place.artist->Get<MoveTextBox>()->SetPlainText(
          place.isSmall ? ShortArtistLine(song->artistId, song->singerName) : ArtistLine(song->singerName));
    }
    // isRun() is read after a step, so the boxes have had a frame to take in the new names. The
    // four places are filled first and share that one step.
    run.app.step();
    for (const auto& place : places) {
      EXPECT_FALSE(place.title->Get<MoveTextBox>()->isRun())
          << song->songName << " in " << place.title->Path();
      EXPECT_FALSE(place.artist->Get<MoveTextBox>()->isRun())
          << song->singerName << " in " << place.artist->Path();
    }
  }
}
