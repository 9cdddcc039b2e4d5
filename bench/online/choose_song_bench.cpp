/*
 * Times a key press in the song picker's search over a large made catalogue. The popup is opened
 * once and given time to settle; its first search is reported apart, then each iteration sends a
 * text and steps one frame.
 */
#include <benchmark/benchmark.h>

#include "../discovery/made_catalogue.h"
#include "../own_time.h"
#include "navigation/view_stack/sv_root.h"
#include "online/lobby/choose_song_popup.h"

namespace {

// A host looks for a song among ten thousand: one letter, with the frame that shows what is left.
void ChooseFromTenThousandSongs(benchmark::State& state) {
  MadeCatalogue catalogue;
  ConfigManager::Instance()->SetConfigOnlineSong(ConfigManager::Instance()->configSongData());
  SV_Root::Instance()->LoadPopup("OnlineSelectSongPopup", OnlineSelectSongPopup::PopupData());
  catalogue.app.run(1);
  SVView* const view = SV_Root::Instance()->top();
  if (!view) return state.SkipWithError("the list didn't open");
  OnlineSelectSongPopup& popup = *view->object().Get<OnlineSelectSongPopup>();
  const std::string typed[] = {"e", "el", "eli", "elis", "eli", "el"};
  const double begun = Milliseconds();
  popup.OnSearchChanged(typed[0]);
  state.counters["first letter (ms)"] = Milliseconds() - begun;
  size_t turn = 0;
  for (auto _ : state) {
    // The index starts at 1, since the first text was sent above. The texts grow and shrink in a
    // ring, so each differs from the one before.
    popup.OnSearchChanged(typed[++turn % std::size(typed)]);
    catalogue.app.step();
  }
}
BENCHMARK(ChooseFromTenThousandSongs)->Unit(benchmark::kMillisecond);

}  // namespace
