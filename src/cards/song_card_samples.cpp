// The scene "Cards": a song card in every state that it knows, to be looked at.

#include "base/time/time_manager.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "playerdata/player_data_service.h"
#include "session/session_questions.h"
#include "session/song_of_the_day.h"

namespace Orvane::Cantrels {
namespace {

using SampleSong = std::shared_ptr<ConfigSongDataItem>;

// One name for each of three scripts, so that fonts and line widths are seen with all of them.
constexpr const char* kLongNames[] = {"Twelve variations on Ah! vous dirai-je, maman, for four hands",
                                      "Mười hai biến tấu trên một giai điệu quen thuộc của tuổi thơ",
                                      "きらきら星の主題による十二の変奏曲、四手のための編曲版"};
constexpr const char* kShortNames[] = {"Ode", "Trăng", "月の光"};

}  // namespace

// Fills a list with cards by running the real SongCardUGUI on invented songs. What a card looks up
// elsewhere, such as today's song, the live event and the player's records, is set before the card
// is shown, because SetModel reads it at once.
class SongCardSamples : public Component {
 public:
  Ref<SceneObject> list;

  void ShowSample() { Fill(false); }
  void ShowSampleLong() { Fill(true); }

 private:
  // A star below 0 means never played, and no record is written. From 0 on, a record goes into the
  // profile in use, under the made-up id.
  SampleSong Song(const char* cover, int code, const char* tag, int star = -1, int crown = 0) {
    const auto made = std::make_shared<ConfigSongDataItem>();
    // The count goes up before it is used: the first song gets id 901 and name 1, the third 903
    // and name 0. Fill starts the count again, so both samples use the same ids.
    made->id = 900 + ++count_;
    const auto& names = areLong_ ? kLongNames : kShortNames;
    made->songName = names[count_ % 3];
    made->singerName = areLong_ ? "Wolfgang Amadeus Mozart, arranged by his sister" : "Mozart";
    made->levelUnlock = code;
    made->typeSong = tag;
    made->coverUrl = cover;
    if (star >= 0) {
      Profile().SetSongData(made->IdToString(),
                            std::make_shared<PlayerSongModel>(made->id, crown, star, 100, 100, false, ""));
    }
    return made;
  }
  // The card comes back to the caller, which can then change its state on top of what SetModel
  // drew.
  SongCardUGUI& Show(const SampleSong& song, const char* kind = "kit/SongCard") {
    SceneObject& made = Instantiate(*LoadResource<Template>(kind), list.Get());
    made.SetActive(true);
    SongCardUGUI& card = *made.GetInChildren<SongCardUGUI>(true);
    card.SetModel(song);
    return card;
  }
  void Fill(bool areLong) {
    areLong_ = areLong;
    count_ = 0;
    while (!list->children().empty()) DestroyNow(*list->children().front());
    const SampleSong today = Song("jar:covers/canon-in-d.png", -2, "Hard", 3);
    // This has to precede the first Show, or the card would find no song of the day and leave off
    // its head.
    SongOfTheDay::Instance()->songOfTheDayID = {today->id, ""};
    // The clock on the card starts at 05:12:09.
    SongOfTheDay::Instance()->endOfSOTD =
        TimeManager::Instance()->GameTime().AddSeconds(5 * 3600 + 12 * 60 + 9);
    Show(today, "kit/SongCardOfTheDay");
    // The same song is shown twice: above without this event, below with its name, logo and
    // colours. The question is put back right after, so that later cards don't meet the event.
    AskedBySession().songOfTheDayFeature.Anew() = [] {
      return SOTDFeature{.logoUrl = "jar:covers/lanterns.png",
                         .featureName = "Moon festival",
                         .bgColorSOTD = "9B6BFF",
                         .textColorSOTD = "FFFFFF"};
    };
    Show(today, "kit/SongCardOfTheDay");
    AskedBySession().songOfTheDayFeature.Anew() = SessionQuestions().songOfTheDayFeature;
    Show(Song("jar:covers/ode-to-joy.png", -3, "Easy", 2));
    // This song has a crown, so its card shows the row of crowns in place of the stars.
    Show(Song("jar:covers/winter.png", -1, "Hell", 3, 1)).HighlightCard(true);
    Show(Song("jar:covers/fur-elise.png", 6, "Master"));
    Show(Song("jar:covers/lanterns.png", -2, "NEW"));
    Show(Song("jar:covers/greensleeves.png", -4, "Normal"));
    Show(Song("jar:covers/night-express.png", -5, "HOT"));
    Show(Song("", -6, "Expert"));
    SongCardUGUI& ahead = Show(Song("jar:covers/ah-vous-dirai-je.png", 0, "", 1));
    ahead.SetActiveSongCardControls(true, true);
    // SetActiveSongCardControls has just hidden the mark, so it can be turned on only after that
    // call.
    ahead.PredownloadCtrl->object().SetActive(true);
    Show(Song("jar:covers/fur-elise.png", -3, "Easy"), "templates/cards/SongCardWithFiles");
    SongCardUGUI& removed = Show(Song("jar:covers/the-entertainer.png", -3, "Jazz"));
    removed.SetRemovePlaylistMode(true);
    removed.RefreshButtonRemoveStatus(true);
  }

  bool areLong_ = false;
  int count_ = 0;
};

}  // namespace Orvane::Cantrels

DESCRIBE(Orvane::Cantrels::SongCardSamples) {
  using Samples = Orvane::Cantrels::SongCardSamples;
  field("list", &Samples::list).Required();
  method("ShowSample", &Samples::ShowSample);
  method("ShowSampleLong", &Samples::ShowSampleLong);
}
