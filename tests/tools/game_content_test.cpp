/*
 * Makes the game's content once and then reads it through the game's own loaders, to find
 * settings, tables, songs, pictures, texts, scenes and sounds that do not fit together. Text and
 * Rows turn a resource into its text or its table rows, and the tests address cells by fixed
 * column numbers. Some tests also run the start or the song list inside app_, the test
 * application, and look at what it logged or complained of. Mostly EXPECT is used in the loops, so
 * that one run names all the broken entries.
 */
#include <filesystem>
#include <set>

#include "base/files/encryption.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/files/pre_download_song_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/song_manager.h"
#include "charts/chart_key.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/draw/font.h"
#include "engine/draw/sprite.h"
#include "engine/draw/typefaces.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/scene/scene_reader.h"
#include "game_content.h"
#include "kit/content/catalogue.h"
#include "kit/sound/effects.h"
#include "kit/sound/mastering.h"

// What the game really ships with, as the game finds it.
namespace {

using namespace engine;

class GameContentTest : public testing::Test {
 protected:
  // googletest calls this once before the first test of the suite, so the tests share one set of
  // products, while each test gets a fixture and an app_ of its own.
  static void SetUpTestSuite() { MakeGameContent(); }
  static std::string Text(const std::string& name) {
    // A missing resource fails the test but still returns an empty text, so a loop over many names
    // carries on to the next.
    const Ref<TextAsset> text = LoadResource<TextAsset>(name);
    EXPECT_TRUE(text) << name;
    return text ? text->text : "";
  }
  // The rows of a table below its header.
  static std::vector<std::vector<std::string>> Rows(const std::string& name) {
    // Empty lines are skipped, so a line break at the end of a file adds no row. A table with
    // nothing but a header fails the check for more than one row.
    std::vector<std::vector<std::string>> rows;
    for (const std::string& line : Split(Text(name), '\n'))
      if (!line.empty()) rows.push_back(Split(line, '\t'));
    EXPECT_GT(rows.size(), 1u) << name;
    // A missing or empty file leaves no rows at all, and erasing the first element of an empty
    // vector is undefined.
    if (!rows.empty()) rows.erase(rows.begin());
    return rows;
  }
  TestApp app_;
};

TEST_F(GameContentTest, SettingsAreJson) {
  for (const char* name :
       {"firebaseconfig", "buildsetting", "geolocation", "piano_br3_config1015", "focusabtest",
        "orvsdk-services", "GameConfigManager", "GameInfo", "FeatureConfig", "AdSdk", "SDKInfo",
        "ActionPhraseSoundSO", "CustomAssetConfig", "so/CachingSpriteAsset", "genre_config"}) {
    const auto json = Json::Parse(Text(name));
    EXPECT_TRUE(json) << name << ": " << json.error;
    // After filling, no "setting:" mark may remain. One that does stands for a setting that found
    // no value.
    EXPECT_EQ(FillSettings(Text(name)).find("setting:"), std::string::npos) << name;
  }
  const std::string secret = Text("34658328956");
  // The stored file must not be readable as it is; only after decryption with the game's key is it
  // JSON.
  EXPECT_FALSE(Json::Parse(secret));
  const auto game = Json::Parse(Encryption::Decrypt(secret, Setting("ENCRYPTION_KEY")));
  EXPECT_EQ(game.value["localizeConfig"].size(), 3u);
  // The value of newGameplayConfig is a string that itself holds JSON, hence the second Parse.
  EXPECT_TRUE(Json::Parse(Json::Parse(Text("firebaseconfig")).value["newGameplayConfig"].AsText()));
}

TEST_F(GameContentTest, TheStartTakesItsSettingsWithoutAWord) {
  GameSettingInitial::Instance()->LoadLocalGameVersions();
  const auto settings = Norq::GameConfig::GameConfigManager::LoadFromResource();
  settings->Init();
  FireBaseConfigManager::Instance()->InitDefaultData();
  // These eight parts are looked at before InitializeFirebase, so they must be on through the
  // defaults that InitDefaultData has just set, without waiting for a fetch.
  NewGameplayConfig& parts = ConfigManager::Instance()->configsFrb->MusicalizationConfig();
  EXPECT_TRUE(parts.CompanionTile().IsEnable() && parts.SliderTile().IsEnable() && parts.Pitch().IsEnable() &&
              parts.Intensity().IsEnable() && parts.BigTile().IsEnable() && parts.LongDotTile().IsEnable() &&
              parts.TempoFollow().IsEnable() && parts.MoodChange().IsEnable());
  FireBaseConfigManager::Instance()->InitializeFirebase();
  // The fetch reports its success while the app runs, so the log can only be checked afterwards.
  // The count must be exactly 1: a second fetch would fail as well as none.
  app_.run(1);
  EXPECT_EQ(app_.logged("Fetch file config is success"), 1);
  EXPECT_TRUE(settings->FeatureConfig->SongPackReward.IsEnabled());
  EXPECT_FALSE(settings->FeatureConfig->NativeAd.IsEnabled());
  // Comes last so that it covers the whole start: a complaint from any step above fails the test.
  EXPECT_EQ(app_.problems(), std::vector<std::string>());
}

TEST_F(GameContentTest, TablesHaveTheirColumns) {
  const std::tuple<const char*, size_t> tables[] = {{"main_song_list/songs", 48},
                                                    {"GameCachedData/BM_custommatch_NEW_songdata", 48},
                                                    {"tutorial_songdata", 48},
                                                    {"albums", 20},
                                                    {"GameCachedData/Discovery_mapping_artist", 6},
                                                    {"Cantrel_level_2018_Mar1", 6},
                                                    {"Cantrel_Playlist_Icon", 4},
                                                    {"Playlist_songdata_1", 6}};
  // A tab too many or too few shifts the cells behind it, and other tests read songs by position,
  // up to column 39. The first cell names the row that is wrong.
  for (const auto& [name, columns] : tables)
    for (const auto& row : Rows(name)) EXPECT_EQ(row.size(), columns) << name << ": " << row[0];
  EXPECT_EQ(Rows("tutorial_songdata").size(), 2u);  // a song and the lesson
  // The last row is the one that must carry -1, so the order of this table matters.
  EXPECT_EQ(Rows("samples/three_first_songs").back()[0], "-1");
  EXPECT_EQ(Rows("Cantrel_level_2018_Mar1").size(), 99u);
  EXPECT_EQ(Rows("albums").size(), 10u);
}

// Every file that a song's row points at is there, in the version that the row names.
// Place 30 still wins songs: whoever has no point stands behind it.
TEST_F(GameContentTest, AWeekHasMoreOpponentsThanPrizes) {
  // The header is not counted. Thirty rows fill places 1 to 30 and leave a player without points
  // on 31; with 29 rows that player would take place 30.
  EXPECT_GE(Rows("spinoff/weekly-challenge-leaderboard").size(), 30u);
}

TEST_F(GameContentTest, SongsHaveTheirFiles) {
  const ChartKey key(Setting("midiKey"), *FromHex(Setting("midiSalt")));
  for (const auto& row : Rows("main_song_list/songs")) {
    // Each pair is the column of a version and the column of the address it belongs to: 8 goes
    // with 10, and 9 with 11.
    for (const auto& [version, address] : {std::pair(8, 10), std::pair(9, 11)}) {
      // The first four characters of an address are a prefix that is no part of the file's name. A
      // cell shorter than that makes substr throw.
      const std::string name = row[size_t(address)].substr(4);
      const std::optional<std::string> file = ReadFile(ContentFolder() + "/" + name);
      ASSERT_TRUE(file) << name;
      // The version is worked out from the file's bytes, so a file that changes needs a new number
      // in its row.
      EXPECT_EQ(row[size_t(version)], std::to_string(kit::ContentVersion(*file))) << name;
    }
    // Reading without a check is possible here because the loop above has already read this file
    // and leaves the test if it is missing.
    const std::string chart = *ReadFile(ContentFolder() + "/" + row[10].substr(4));
    EXPECT_EQ(row[14] == "1", row[10].ends_with(".bin"));
    // A 1 in column 14 marks a protected chart, which has to be opened with the key first. If that
    // fails, the empty text stands in and the check fails too. MThd is how a standard MIDI file
    // begins.
    EXPECT_TRUE((row[14] == "1" ? key.Open(chart).value_or("") : chart).starts_with("MThd")) << row[1];
    for (const size_t cover : {31, 39})
      EXPECT_TRUE(FileExists(ContentFolder() + "/" + row[cover].substr(4))) << row[1];
  }
}

TEST_F(GameContentTest, SongsAlbumsAndCoversNeedNoNetwork) {
  // Set before anything is loaded, so that songs, albums and covers all have to come from what is
  // on the device.
  SetReachability(Reachability::None);
  Orvane::SongManager::SongManager::LoadMainSongList();
  Orvane::SongManager::SongManager::LoadAlbum();
  app_.run(0.2);
  const auto songs = ConfigManager::Instance()->configSongData();
  ASSERT_TRUE(songs);
  // A row that the game's reader drops would otherwise go unnoticed, since the loop below only
  // sees the records that were kept.
  EXPECT_EQ(songs->records.size(), Rows("main_song_list/songs").size());
  std::vector<Ref<LoadWebImage>> covers;
  for (const auto& song : *songs) {
    EXPECT_EQ(PreDownloadSongManager::Instance()->CheckSongState(*song), PreDownloadState::DONE)
        << song->songName;
    // The covers are only asked for here and kept in the list, so that they can load together in
    // runUntil below.
    covers.push_back(SceneObject::Make("Cover").Add<LoadWebImage>());
    covers.back()->UpdateImageURL(song->coverUrl);
  }
  for (const auto& album : *ConfigManager::Instance()->configSongPack) {
    album->RefreshSongDataItems();
    // An id without a song would leave the album short: a list of three ids parted by semicolons
    // must give three children.
    EXPECT_EQ(album->ChildSongItems->size(), Split(album->str_songID, ';').size()) << album->albumName;
  }
  app_.runUntil([&] { return std::ranges::all_of(covers, [](auto& cover) { return bool(cover->sprite); }); });
  // Goes through the covers once more so that a failure tells the link of the picture that did not
  // come.
  for (const Ref<LoadWebImage>& cover : covers) EXPECT_TRUE(cover->sprite) << cover->link();
}

TEST_F(GameContentTest, NewPlayersFindSongsToPlay) {
  std::string ways;  // in which the first songs open
  std::set<std::string> categories;
  for (const auto& row : Rows("main_song_list/songs")) {
    // Column 3 sorts the songs into three kinds: -1 and -3 are open, a value without a minus needs
    // a level, and any other negative one is lent. So "5" asks for LEVEL in column 27, while "-2"
    // asks for a 1 in column 33.
    const bool isOpen = row[3] == "-1" || row[3] == "-3", needsLevel = !row[3].starts_with('-');
    EXPECT_EQ(needsLevel, row[27] == "LEVEL") << row[1];
    EXPECT_EQ(row[33] == "1", !isOpen && !needsLevel) << row[1] << " is lent for a day";
    // Only the first nine songs are noted. Those that need a level and those that are lent both
    // count as x.
    if (ways.size() < 9) ways += isOpen ? 'o' : 'x';
    categories.insert(row[24]);
  }
  // In table order, two open songs are followed by a closed one, three times over. Moving a row
  // near the top can break this.
  EXPECT_EQ(ways, "ooxooxoox");
  // The sets must be equal, so a category without songs fails just as an unknown one does.
  EXPECT_EQ(categories, (std::set<std::string>{"1", "2", "3"}));
  // SongsHaveTheirFiles opens the charts with the key from the settings; this ties the key that
  // the game itself uses to the same value.
  EXPECT_EQ(GlobalKey::GetMidiKey(), Setting("midiKey"));  // opens the protected ones
}

TEST_F(GameContentTest, PicturesAreFoundByName) {
  std::vector<std::string> names = {"new_ad_icon",
                                    "Sprites/avatar_frame/lv1",
                                    "flag-pelko/unknown",
                                    "flag-pelko/us",
                                    "flag-pelko/vn",
                                    "languages/English",
                                    "languages/Japanese",
                                    "kit/button",
                                    "languages/Vietnamese",
                                    "icon/home",
                                    "field/tile",
                                    "effect/glow",
                                    "covers/default",
                                    "room/phase4",
                                    "loading_screen_image/squares"};
  // Both series count from 1 and include their last number, so avatar_20 and square30 must exist.
  for (int i = 1; i <= 20; ++i) names.push_back("avatar/avatar_" + std::to_string(i));
  for (int i = 1; i <= 30; ++i) names.push_back("loading_screen_image/square" + std::to_string(i));
  for (const std::string& name : names) EXPECT_TRUE(LoadResource<Sprite>(name)) << name;
}

TEST_F(GameContentTest, TextsAreCompleteAndHaveTheirLetters) {
  const Ref<Font> font = LoadResource<Font>("Fonts/FontFutura");
  ASSERT_TRUE(font);
  // A letter counts as present if at least one face of the font has it, so a face may lack letters
  // that another one supplies.
  const auto hasLetter = [&font](char32_t letter) {
    return std::any_of(font->faces.begin(), font->faces.end(),
                       [letter](const std::string& face) { return Typeface::Find(face).Has(letter); });
  };
  for (const auto& row : Rows("localization")) {
    // Stops the test at a row of the wrong width, as a shifted row would only bring further
    // failures. The key is one of the four cells, so its letters are checked as well.
    ASSERT_EQ(row.size(), 4u) << row[0];
    for (const std::string& text : row) {
      EXPECT_FALSE(text.empty()) << row[0];
      // Goes by code points, not bytes: a letter with an accent takes several bytes in UTF-8, and
      // none of them alone could be looked up in a face.
      for (const char32_t letter : ToUtf32(text)) EXPECT_TRUE(hasLetter(letter)) << row[0] << ": " << text;
    }
  }
}

// Each is read as the game does it, which complains of whatever in it leads nowhere.
TEST_F(GameContentTest, ScenesAndTemplatesAreSound) {
  int count = 0;
  for (const char* folder : {"scenes", "templates"}) {
    // Reads the source assets, with all folders below them, and not the content made from them.
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(SourceAssetsFolder() + "/" + folder)) {
      if (entry.path().extension() != ".xml") continue;
      SceneReader reader(entry.path());
      reader.Build(1e9);
      // Asked after Build, so that it covers both the reading of the file and the building of its
      // objects.
      EXPECT_EQ(reader.error(), "");
      ++count;
    }
  }
  // Without this, folders that hold no .xml files would pass, because the loop would have nothing
  // to check.
  EXPECT_GT(count, 500);
  // Complaints gather in app_ over all the files, so one look at the end is enough.
  EXPECT_EQ(app_.problems(), std::vector<std::string>());
}

TEST_F(GameContentTest, SoundsAreThere) {
  std::vector<std::string> names = {"missNote",
                                    "breakNote",
                                    "newBestScore",
                                    "playGame",
                                    "changeTab",
                                    "rubyEffect",
                                    "levelPopUp",
                                    "effectEndless",
                                    "onlineWin",
                                    "onlineDeath",
                                    "onlineWinResult",
                                    "openBox",
                                    "chestTapEffect",
                                    "effectAddFriend",
                                    "starCrownShow",
                                    "tutorialTile",
                                    "demographicClick",
                                    "demographicUnClick",
                                    "fsProgressionIncreaseSound",
                                    "badge",
                                    "newRecord",
                                    "scoreCount",
                                    "actionPhaseBackgroundIdle",
                                    "actionPhaseHandHint",
                                    "actionPhaseScoreCounter",
                                    "actionPhaseSongDiscReveal",
                                    "actionPhaseExplosionBuildup",
                                    "actionPhaseExplosionExplode",
                                    "StartBtnSound",
                                    "MoodChangeOccurSound",
                                    "SongFinishSound",
                                    "ReviveCountDownSound",
                                    "EndlessCountDownSound",
                                    "BottomTapSound",
                                    "ScreenTapSound",
                                    "_idleBGM",
                                    "continueTick",
                                    "calibrationBeat"};
  // These sounds are numbered from 0, unlike the avatars: a count of 3 asks for the endings 0, 1
  // and 2.
  for (const auto& [list, count] :
       {std::pair("listChestOpenSongPackReward", 3), std::pair("chestSoundEffect", 4),
        std::pair("starAndCrowEffect", 6), std::pair("actionPhaseStarsCrowns", 6)})
    for (int i = 0; i < count; ++i) names.push_back(list + std::to_string(i));
  for (const std::string& name : names)
    EXPECT_TRUE(FileExists(ContentFolder() + "/sounds/" + name + ".ogg")) << name;

  // A tap on the beat reads the delay itself: the clip is a second long, and its stroke is at its start.
  const sound::Stereo beat = sound::DecodeOgg(*ReadFile(ContentFolder() + "/sounds/calibrationBeat.ogg"));
  // kRate is the number of samples in a second, so an equal size means a clip of exactly one
  // second.
  EXPECT_EQ(beat.size(), size_t(sound::kRate));
  // The first hundredth of a second must be at least 40 louder than the stretch from 0.3 to 0.9.
  // If the stroke came at 0.1, the first window would be quiet and the check would fail.
  EXPECT_GT(sound::AverageLevel(beat, 0, 0.01), sound::AverageLevel(beat, 0.3, 0.9) + 40);
}

}  // namespace
