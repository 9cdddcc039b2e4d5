/*
 * Brings a table of songs from a spreadsheet's link into the running game. A caller takes the link
 * through TableOf, downloads it with Fetch and hands the text to InstallSongs, which has the home
 * scene list its songs anew. The steps share no state here; each passes its result on through a
 * callback.
 */
#include "devtools/pages/sheets.h"

#include "catalogue/songs/song_manager.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"

using Orvane::SongManager::SongListManager;

// Only the ending is exchanged: "x/edit?usp=sharing" becomes "x/export?format=tsv". Any other
// address comes back unchanged, so a table's own address may be passed, too.
std::string Sheets::TableOf(std::string link) {
  constexpr std::string_view kShared = "edit?usp=sharing";
  if (link.ends_with(kShared))
    link.replace(link.size() - kShared.size(), kShared.size(), "export?format=tsv");
  return link;
}

void Sheets::Fetch(const std::string& url, std::function<void(Answer)> done) {
  constexpr double kLongestSilence = 15;  // seconds
  const HttpLimits limits{
      .connect = kLongestSilence, .firstByte = kLongestSilence, .silence = kLongestSilence};
  SendHttp({.url = url, .maxBytes = kLargest, .limits = limits},
           [done = std::move(done)](HttpRequest& request) {
             // Each case fills either the text or the error, and callers tell failure by an error
             // that isn't empty.
             switch (request.error()) {
               case HttpError::None: return done({.text = request.TakeBody()});
               case HttpError::TooLarge: return done({.error = "The sheet has more than 8 MB"});
               case HttpError::Status:
                 return done({.error = "The sheet's server answers " + std::to_string(request.status())});
               case HttpError::TimedOut: return done({.error = "The sheet's server doesn't answer"});
               case HttpError::BadAddress: return done({.error = "That is no address"});
               default: return done({.error = "The sheet's server can't be reached"});
             }
           });
}

void Sheets::InstallSongs(std::string text, std::function<void(bool)> done) {
  SongListManager::Read(std::move(text), [done = std::move(done)](const SongListManager::Table& table) {
    // Without a table nothing is installed, and the songs from before stay.
    if (!table) return done(false);
    SongListManager::Install(table);
    PostToMain([done] {
      ShowAnew();
      done(true);
    });
  });
}

void Sheets::ShowAnew() {
  PlayerDataService::Instance()->BuildCacheCategoryPosition();  // popular songs are those of the table, too
  // Away from home there is no list to reset, and just the positions are rebuilt.
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->ResetSongList();
}
