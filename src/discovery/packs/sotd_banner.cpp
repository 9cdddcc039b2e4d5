/*
 * Shows the song of the day with its covers and runs the actions its owner gave when the button is
 * pressed. The last song and press action are also kept outside the banner, so that a list can
 * read them through Data and set up another one. They go when a banner is destroyed.
 */
#include "discovery/packs/sotd_banner.h"

#include "engine/data/describe.h"
#include "ui/text/fill_text.h"

using Orvane::SOTDBanner;
using Orvane::SOTDBannerData;

DESCRIBE(Orvane::SOTDBanner) {
  field("_loadWebImage", &SOTDBanner::_loadWebImage).Required();
  field("background", &SOTDBanner::background).Required();
  field("_sotdBannerTitle", &SOTDBanner::_sotdBannerTitle).Required();
  method("OnUnlockClicked", &SOTDBanner::OnUnlockClicked);
  method("ShowSample", &SOTDBanner::ShowSample);
  method("ShowSampleLong", &SOTDBanner::ShowSampleLong);
}

namespace {

std::optional<SOTDBannerData>& sotdBannerData() {
  return PerRun<std::optional<SOTDBannerData>>();
}

SOTDBannerData& MadeBannerData() {
  std::optional<SOTDBannerData>& data = sotdBannerData();
  if (!data) data.emplace();
  return *data;
}

}  // namespace

// Null until SetData has given a song, even if a press action is already stored. The pointer must
// not be kept past OnDestroyed, which empties what it points to.
const SOTDBannerData* SOTDBanner::Data() {
  const std::optional<SOTDBannerData>& data = sotdBannerData();
  return data && data->song ? &*data : nullptr;
}

void SOTDBanner::SetData(const std::shared_ptr<ConfigSongDataItem>& song) {
  MadeBannerData().song = song;
  _sotdBannerTitle->style.markup = false;
  _sotdBannerTitle->SetPlainText(FillText("sotdbanner.title", "{0}", song->songName));
  _loadWebImage->Show(song);
  background->Show(song);
}

void SOTDBanner::SetPressAction(std::function<void()> action) {
  // Copied here first, since the next line moves it away. That line also drops the actions added
  // earlier.
  MadeBannerData().BannerPressAction = action;
  _unlockAction = {std::move(action)};
}

void SOTDBanner::OnUnlockClicked() {
  for (const std::function<void()>& action : _unlockAction) {
    // Calling an empty std::function would throw.
    if (action) action();
  }
}

void SOTDBanner::OnDestroyed() {
  sotdBannerData().reset();
}

void SOTDBanner::ShowSample() {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "The Entertainer";
  song->coverUrl = "jar:covers/the-entertainer.png";
  SetData(song);
}
void SOTDBanner::ShowSampleLong() {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "Ah! vous dirai-je, maman, twelve variations for four hands and a patient neighbour";
  SetData(song);
}
