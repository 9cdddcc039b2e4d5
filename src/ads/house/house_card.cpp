/*
 * Fills a card with one of the game's songs and runs its visit from opening to closing. The number
 * of the song last taken is kept in the preferences, so the turns go on in the next run. Prepare
 * takes a song ahead, Open uses it up, and OpenStrip leaves it marked as taken. After Open a
 * routine follows the real clock until the visit's seconds are over, reports the reward if there
 * is one, and closes the card.
 */
#include "ads/house/house_card.h"

#include "ads/banner/banner_layout.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "ui/text/fill_text.h"

DESCRIBE(HouseCard) {
  field("cover", &HouseCard::cover);
  field("title", &HouseCard::title);
  field("text", &HouseCard::text);
  field("look", &HouseCard::look);
  field("isShort", &HouseCard::isShort);
  field("reward", &HouseCard::reward);
  field("ring", &HouseCard::ring);
  field("left", &HouseCard::left);
  method("Close", &HouseCard::Close);
  method("Tap", &HouseCard::Tap);
  method("ShowSample", &HouseCard::ShowSample);
  method("ShowSampleReward", &HouseCard::ShowSampleReward);
}

namespace {

std::string SentenceAbout(const ConfigSongDataItem& song) {
  return Localization::Get("House." + song.IdToString(), "", false, false);
}

// They take turns, over all runs.
std::shared_ptr<ConfigSongDataItem> NextHouseSong() {
  constexpr const char* kLast = "houseSong";  // its number
  const auto& table = ConfigManager::Instance()->configSongData();
  if (!table) return nullptr;
  const int last = preferences().GetInt(kLast);
  // One pass finds both the smallest number above the last one and the smallest of all, so the
  // table needn't be sorted. With songs 2, 5 and 9 and a last of 5, next is 9; with a last of 9,
  // next stays null and first, 2, starts the round again.
  std::shared_ptr<ConfigSongDataItem> first, next;
  for (const auto& song : table->records) {
    if (song->id < 1 || SentenceAbout(*song).empty()) continue;
    if (!first || song->id < first->id) first = song;
    if (song->id > last && (!next || song->id < next->id)) next = song;
  }
  if (!next) next = first;
  // Stored when the song is taken, not when it is seen: one that was prepared but never opened has
  // had its turn.
  if (next) preferences().SetInt(kLast, next->id);
  return next;
}

}  // namespace

void HouseCard::Show(const std::string& link, const std::string& name, const std::string& sentence) {
  cover->SetAddress(link);
  title->SetText(name);
  text->SetText(sentence);
}

bool HouseCard::TakeNext() {
  const auto song = NextHouseSong();
  // Without a song the card keeps what it showed before.
  if (song)
    Show(song->GetCoverUrl(), song->songName, isShort ? ArtistLine(song->singerName) : SentenceAbout(*song));
  return song != nullptr;
}

void HouseCard::Prepare() {
  // A song that was taken stays until Open uses it up; if there was none, the next call tries
  // again.
  isPrepared_ = isPrepared_ || TakeNext();
}

void HouseCard::OpenStrip() {
  Prepare();
  if (!isPrepared_) Show("", "Brasswick", Localization::Get("Programme"));  // while the game loads
  RectOf(look->object()).SetHeight(TopBanner::BannerHeight());
  object().SetActive(true);
}

void HouseCard::Open(Visit visit) {
  constexpr float kFadeIn = 0.25f;  // seconds
  Prepare();
  // From here on the song counts as used, so the next Prepare takes another.
  isPrepared_ = false;
  // Has to be in place before Stay starts, which reads the seconds and the callbacks from it.
  visit_ = std::move(visit);
  reward->SetActive(visit_.hasReward);
  object().SetActive(true);
  TweenNumber(*this, 0, 1, kFadeIn, [this](float alpha) { look->alpha = alpha; });
  StartRoutine(Stay());
}

void HouseCard::Close() {
  if (!object().IsActive()) return;
  // Hidden before closed is called, so a second Close, even from within that callback, returns at
  // the check above.
  object().SetActive(false);
  StopAllRoutines();
  visit_.closed();
}

Routine HouseCard::Stay() {
  // A fixed point on the clock, not a sum of frames, so slow frames don't add up to a longer
  // visit.
  const double end = Time().FrameRealTime() + visit_.seconds;
  while (!HasCome(end, Time().FrameRealTime())) {
    if (visit_.hasReward) ShowLeft(float(end - Time().FrameRealTime()));
    co_await NextFrame();
  }
  // Comes before Close, so rewarded is heard ahead of closed. A Close from elsewhere stops this
  // routine, and then there is no reward.
  if (visit_.hasReward) visit_.rewarded();
  Close();
}

void HouseCard::ShowLeft(float seconds) {
  // With 1.8 of 3 seconds left the ring is filled to 0.4 and the text says 2: rounding up keeps it
  // from saying 0 while time is left.
  ring->style.fillAmount = 1 - seconds / visit_.seconds;
  const std::string text = FillText("RewardIn", "{0}", std::to_string(int(std::ceil(seconds))));
  if (left->Text() != text) left->SetText(text);
}

// The longest title and sentence.
void HouseCard::ShowSample() {
  constexpr int kSongs = 17;
  std::string longest;
  // Reads the sentences by number instead of calling NextHouseSong, so a sample doesn't use up a
  // song's turn.
  for (int id = 1; id <= kSongs; ++id) {
    const std::string sentence = Localization::Get("House." + std::to_string(id), "", false, false);
    if (LengthUtf16(sentence) > LengthUtf16(longest)) longest = sentence;
  }
  Show("jar:covers/moonlight-sonata.png", "Twelve variations on Ah! vous dirai-je, maman", longest);
}

void HouseCard::ShowSampleReward() {
  ShowSample();
  reward->SetActive(true);
  // Needed before ShowLeft, which divides by it.
  visit_.seconds = 3;
  ShowLeft(1.8f);
}
