/*
 * Turns what happens to a song, from its first impression to its result, into analytics events.
 * Each method builds a parameter list from the song's facts and the analytics context, adds its
 * own entries and hands the list to the facade, mostly through Send, which also updates the
 * event's accumulated count. The methods of a play share one Start per run: LogSongStart empties
 * its parameters, LogSongTapStart fills them, and LogFeverEvent reads them. The stored total of
 * starts is raised only at the end of the frame.
 */
#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "analytics/dispatch.h"
#include "analytics/event_pairs.h"
#include "analytics/scene_popup_tracking.h"
#include "analytics/song_starts.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "playerdata/player_data_service.h"

// What happens to songs.

namespace Orvane::Utils {
namespace {

using Text = std::string;

AnalyticsHelper& Facade() {
  return AnalyticsHelper::Instance();
}

// What the events of one start are remembered for.
struct Start {
  Params params;  // none before the first start of a play
  // Real time of the last LogSongTapStart; LogFeverEvent measures from it.
  double time = 0;
  int toCount = 0;                // starts of this frame that the total doesn't hold yet
  std::optional<double> segment;  // since when the player plays
};
Start& start() {
  return PerRun<Start>();
}

// Who reads the total in the frame of a start still finds the old one.
[[maybe_unused]] const bool songEventsRegistered = AddFrameStep(FrameStep::EndOfFrame, [] {
  // The reference lets the loop bring the shared counter itself down to 0, so a start isn't
  // counted again in the next frame. Two starts in one frame make two calls of Total, each of
  // which adds one and saves.
  for (int& left = start().toCount; left > 0; --left) SongStarts::Total(true);
});

// The song, and how the player got to it.
Params SongParams(const SongRow& song, const Text& mode) {
  // Without a song the list is empty, but callers still append their own entries and send the
  // event. LogSongEndlessMode, for one, then tells only the action.
  if (!song) return {};
  const AnalyticsContext& context = analyticsContext();
  const SongFacts facts = AskedByProfile().song(*song);
  // LogSongImpression, LogFeverEvent and LogSongNextOnboarding look up entries of this list by
  // name, so a key renamed here must be renamed there too. A missing genre keeps its key and gets
  // an empty value.
  return {{"song_id", facts.id},
          {"song_qrd_id", facts.qrdID},
          {"song_name", facts.name},
          {"song_mode", mode},
          {"song_unlock_type", SongEvents::ConvertSongUnlockType(song)},
          {"song_play_type", ABTestManager::Instance()->IsInKidMode() ? "kid" : context.playType()},
          Orvane::Utils::Connection(),
          {"location", context.location()},
          {"detailed_song_location", context.detailedLocation()},
          {"placement", ScenePopupTracking::Current()},
          {"genre", facts.genre.empty() ? ParamValue() : facts.genre}};
}

// That, and what it is played with.
Params PlayParams(const SongRow& song, const Text& mode) {
  const AnalyticsContext& context = analyticsContext();
  // With a null song these four entries are still there, so the list isn't empty even then.
  return SongParams(song, mode) + Params{{"theme_id", context.theme()},
                                         {"new_theme_loading", context.themeLoading()},
                                         {"multiplier", context.multiplierLevel()},
                                         {"booster", context.boosters()}};
}

Param PlayTime() {
  return {"song_playtime", analyticsContext().playTime()};
}
Param Difficulty(const SongRow& song) {
  // Keeps the key with an empty value when there is no song, instead of dereferencing null.
  return {"difficulty", song ? AskedByProfile().songTypeName(*song) : ParamValue()};
}

void Send(const char* event, Params params) {
  // This call updates the accumulated count of the event, so methods that need the count for a
  // decision or a parameter ask GetAccumulatedCount before they come here.
  Facade().LogEventWithAccummulatedUpdate(event, std::move(params));
}

// The sixth song that is chosen on the first day shows a player who has settled in.
void SendChoice(const char* event, const SongRow& song, const Text& mode) {
  constexpr int kSettled = 6;
  // Asked before Send updates the count; asked afterwards, the comparison would meet another
  // choice. Each event name has its own count, so clicks on songs and on song cards don't add up
  // to six together.
  const bool isSettled = Facade().GetAccumulatedCount(event, 1) == kSettled;
  Send(event, SongParams(song, mode));
  constexpr const char* kTold = "SETUP";
  // Both kinds of choice can reach six on the first day, and the stored mark lets only the first
  // of them send "setup". It lies in the preferences, so it also holds after a restart.
  if (!isSettled || PlayerDataService::Instance()->install_day_0h != 0 || preferences().GetInt(kTold) == 1)
    return;
  Facade().LogNormalAnalytic("setup");
  preferences().SetInt(kTold, 1);
}

PlayerDataModel::SongRecord RecordOf(const SongRow& song) {
  // A song that has no record gives a result that tests false; callers check it before they read
  // the stars.
  return PlayerDataService::Instance()->GetSongData(song.get());
}

bool IsRecommended() {
  const ParamValue type = analyticsContext().playType();
  // The play type may hold something other than text; get_if then gives null and the answer is no.
  // The pointer leads into the local `type`, which must therefore outlive it.
  const Text* const text = std::get_if<Text>(&type);
  // Only the beginning counts, so "recommended_result" with anything after it matches as well.
  return text && text->starts_with("recommended_result");
}

// Songs that were played before, started from a list or from the result.
void SendReplay(const Text& event, bool isNormal, int index, const SongRow& song) {
  if (!RecordOf(song)) return;
  // The event name is completed here: "Song_replay_result_" becomes "Song_replay_result_normal" or
  // "Song_replay_result_special".
  Facade().LogNormalAnalyticMultipleKeyValue(event + (isNormal ? "normal" : "special"),
                                             {{"no", index}, {"id", AskedByProfile().song(*song).id}});
}
void SendReplay3Stars(const Text& event, const SongRow& song) {
  const auto record = RecordOf(song);
  // Two stars or fewer, or no record at all, send nothing.
  if (!record || record->star < 3) return;
  const SongFacts facts = AskedByProfile().song(*song);
  Facade().LogNormalAnalyticMultipleKeyValue(event, {{"id", facts.id}, {"no", facts.index}});
}

}  // namespace

Text SongEvents::ConvertSongUnlockType(const SongRow& song) {
  constexpr int kByVideo = -1;
  // Only an unlock level of -1 means that a video opens the song. Any other level, and a null
  // song, give "default".
  return song && AskedByProfile().song(*song).levelUnlock == kByVideo ? "ads" : "default";
}

// ---- On the way to a play

void SongEvents::LogSongImpression(int card, const SongRow& song, const Text& detailedLocation,
                                   const Text& mode) {
  Params params = SongParams(song, mode);
  // The caller knows the card's place better than the context, so its text replaces the value in
  // the existing entry; appending it would leave the key in the list twice. With a null song there
  // is no entry to replace, and only the order is sent.
  for (Param& param : params) {
    if (param.name == "detailed_song_location") param.value = detailedLocation;
  }
  Send("song_impression", params + Params{{"song_order", card}});
}

void SongEvents::LogSongClick(const SongRow& song, const Text& mode) {
  SendChoice("song_click", song, mode);
}
void SongEvents::LogSongCardClick(const SongRow& song, const Text& mode) {
  SendChoice("song_card_click", song, mode);
}
void SongEvents::LogEventSongAP(const SongRow& song, bool isPackageShown) {
  Send("song_ap", PlayParams(song, "normal") + Params{{"package_shown", isPackageShown}});
}

void SongEvents::LogSongPreview(const SongRow& song) {
  // The song is dereferenced directly below, without the null check that SongParams makes for the
  // others.
  if (!song) return;
  const SongFacts facts = AskedByProfile().song(*song);
  // A special song gets its index only if it was reached by a recommendation. Otherwise "No" is
  // sent with an empty value.
  const bool isInList = IsRecommended() || !AskedByProfile().isSpecialSong(*song);
  Facade().LogNormalAnalyticMultipleKeyValue("song_preview",
                                             {{"song_id", facts.id},
                                              {"song_name", facts.name},
                                              {"No", isInList ? ParamValue(facts.index) : ParamValue()}});
}

void SongEvents::LogNormalSongPurchase(const Text& songName, bool isDiscount, const Text& from, bool byRuby) {
  Facade().LogNormalAnalyticMultipleKeyValue("Normal song purchase",
                                             {{"song_name", songName},
                                              {"source", !byRuby      ? "Coin"
                                                         : isDiscount ? "discount"
                                                                      : "fullprice"},
                                              {"from", from.empty() ? ParamValue() : from}});
}

void SongEvents::LogThemePreviewEvent(const Text& themeId, int order, const Text& unlockType,
                                      const Text& location, bool success) {
  Send("theme_preview", {{"theme_id", themeId},
                         {"order", order},
                         {"unlock_type", unlockType},
                         {"location", location},
                         {"success", success}});
}
void SongEvents::LogThemeUnlockedEvent(const Text& themeId, int order, const Text& unlockType,
                                       const Text& location, bool success) {
  Send("theme_unlock", {{"theme_id", themeId},
                        {"order", order},
                        {"unlock_type", unlockType},
                        {"location", location},
                        {"success", success}});
}

// ---- The play

void SongEvents::LogSongStart(const SongRow&, const Text&) {
  songStarts().isPlayingANewSong = false;
  // From here until the next LogSongTapStart the list is empty, which keeps LogFeverEvent from
  // reporting a fever under the song of the play before.
  start().params.clear();
}

void SongEvents::LogSongTapStartUnique(const SongRow& song, const Text& mode) {
  Send("unique_song_start", PlayParams(song, mode));
  // Only LogSongStart takes this mark back. It must therefore be called before this method in a
  // play, not after it; LogSongTapStart leaves the mark alone.
  songStarts().isPlayingANewSong = true;
  SongStarts::Unique(true);
}

void SongEvents::LogSongTapStart(const SongRow& song, const Text& mode) {
  constexpr const char* kEvent = "song_start";
  Params params = PlayParams(song, mode);
  // The accumulated count goes into the kept copy only, for the fever events of this play; the
  // song_start event is sent from the list without it. It is asked before Send below updates it.
  start().params = params + Params{{"song_accumulated_count", Facade().GetAccumulatedCount(kEvent, 1)}};
  start().time = Time().RealTime();
  Send(kEvent, std::move(params));
  // The count of this run rises at once, while the stored total waits for the end of the frame.
  // Code that reads both within this frame sees only the first one raised.
  ++songStarts().inThisRun;
  ++start().toCount;
  AddFirebaseSegmentTimeStart();
}

void SongEvents::Log_Me_Start(const SongRow& song, const Text& mode) {
  CountPreference(PreferenceKey::kMeStarts);
  Send("me_start", PlayParams(song, mode));
}

void SongEvents::LogFeverEvent(double startRealTime) {
  Params params = start().params;
  // No start has been logged since the play was set up, so there is no song and no time to measure
  // from.
  if (params.empty()) return;
  // Works on a copy; the kept parameters stay whole for the next fever of the same play.
  std::erase_if(params, [](const Param& param) {
    return param.name == "placement" || param.name == "detailed_song_location";
  });
  // Both times are seconds since the start of the play, and the end is the moment of this call.
  // With a start at 100, a fever from 112.5 and a call at 120, time_start is 12.5 and time_end 20.
  Facade().LogNormalAnalyticMultipleKeyValue("fever_mode",
                                             params + Params{{"time_start", startRealTime - start().time},
                                                             {"time_end", Time().RealTime() - start().time}});
}

void SongEvents::AddFirebaseSegmentTimeStart() {
  // A second start without an end between them replaces the first, and the time before it is not
  // added.
  start().segment = Time().RealTime();
}
void SongEvents::AddFirebaseSegmentTimeEnd() {
  // The exchange empties the segment while reading it, so a second end adds nothing. A start at 50
  // and an end at 80 add 30 to "play_time".
  if (const auto since = std::exchange(start().segment, std::nullopt))
    analyticsDispatch().AddSegment("play_time", Time().RealTime() - *since);
}

void SongEvents::LogSongEndlessMode(const SongRow& song, const Text& what, const Text& mode) {
  Send("song_endless_mode", SongParams(song, mode) + Params{{"action", what}});
}

// ---- A loss

void SongEvents::LogSongFail(const SongRow& song, bool ableToRevive, const Text& obstacle, const Text& mode,
                             const Text& reviveType) {
  const Params params = PlayParams(song, mode) + Params{{"able_to_revive", ableToRevive},
                                                        {"obstacle_type", obstacle},
                                                        {"revive_type", reviveType},
                                                        PlayTime()};
  // The tutorial event below doesn't pass through Send, so it is given the count of song_fail by
  // hand. The count is taken before Send updates it.
  const int count = Facade().GetAccumulatedCount("song_fail", 1);
  Send("song_fail", params);
  if (!PlayerDataService::Instance()->isTutorialDone())
    Facade().LogNormalAnalyticMultipleKeyValue("song_fail_tutorial",
                                               params + Params{{"accumulated_count", count}});
}

void SongEvents::LogEventSongReviveImpression(const SongRow& song, const Text& mode, const Text& reviveType) {
  constexpr const char* kEvent = "song_revive_impression";
  constexpr int kOften = 8;
  // Taken before Send and compared for equality, so the extra event goes out at one value of the
  // count and not at each impression after it.
  const bool isOften = Facade().GetAccumulatedCount(kEvent, 1) == kOften;
  Send(kEvent, SongParams(song, mode) + Params{{"revive_type", reviveType}});
  if (isOften) Facade().LogAFAnalyticNotDic("song_revive_impression_min_7");
}
void SongEvents::LogEventSongReviveImpressionSafetyNet(const SongRow& song, const Text& mode) {
  Send("song_revive_impression_free", SongParams(song, mode));
}

void SongEvents::LogEventSongRevive(const SongRow& song, int continueCount, const Text& mode,
                                    const Text& reviveType) {
  // The caller passes the revives made before this one: 0 is sent as a count of 1.
  Send("song_revive", PlayParams(song, mode) + Params{{"count", continueCount + 1},
                                                      PlayTime(),
                                                      {"song_progress", analyticsContext().progress()},
                                                      {"revive_type", reviveType},
                                                      Difficulty(song)});
}
void SongEvents::LogEventSongReviveSafetyNet(const SongRow& song, int continueCount, const Text& mode) {
  // Built on SongParams, so unlike song_revive it carries no theme, multiplier or boosters.
  Send("song_revive_free",
       SongParams(song, mode) + Params{{"count", continueCount + 1}, {"by", "diamond"}, PlayTime()});
}

// ---- The end

void SongEvents::LogSongEndUnique3Starts(const SongRow& song, const Text& mode) {
  const auto record = RecordOf(song);
  // Songs that already have three stars are left out, both from the count and from the event. The
  // record is read as it is now: if the stars of this play are stored before the call, a first
  // three-star end is left out too.
  if (record && record->star > 2) return;
  CountPreference(PreferenceKey::kNewSongEnds);
  Send("unique_song_end", PlayParams(song, mode) + Params{PlayTime()});
}
void SongEvents::LogSongEnd3Stars(const SongRow& song, const Text& mode) {
  CountPreference(PreferenceKey::kSongEnds);
  Send("song_end", PlayParams(song, mode) + Params{PlayTime(), Difficulty(song)});
}

void SongEvents::LogSongResult(const SongRow& song, const Text& mode) {
  CountPreference("song_result");
  Send("song_result", PlayParams(song, mode) + Params{PlayTime()});
  // Depends on the tutorial still being open at this moment; once it is marked as done, this event
  // no longer goes out.
  if (analyticsContext().isNewUser() && !PlayerDataService::Instance()->isTutorialDone())
    Facade().LogNormalAnalytic("fn_song_end_tutorial_v2");
  // Sent in addition to song_result, for songs whose play type begins with "recommended_result".
  if (IsRecommended())
    Facade().LogNormalAnalytic("Song_end_recommend", "time_played", analyticsContext().playTime());
}

void SongEvents::Log_Me_Result(const SongRow& song, int score, float percent, int coinReward,
                               const Text& mode) {
  CountPreference("me_result");
  Send("me_result", PlayParams(song, mode) +
                        Params{{"score", score}, {"percent_complete", percent}, {"coin_reward", coinReward}});
}

void SongEvents::LogSongNextOnboarding(const SongRow& song) {
  Params params = SongParams(song, "normal");
  // Changes entries that are there and adds none, so with a null song the four calls below do
  // nothing.
  const auto set = [&params](std::string_view name, const char* value) {
    for (Param& param : params) {
      if (param.name == name) param.value = value;
    }
  };
  set("song_unlock_type", "default");
  set("song_play_type", "tutorial");
  set("location", "gameplay");
  set("detailed_song_location", "tutorial.0");
  // SongParams filled in the popup or screen that is open now; this event goes without it.
  std::erase_if(params, [](const Param& param) { return param.name == "placement"; });
  Facade().LogNormalAnalyticMultipleKeyValue("FN_next_song_after_tutorial",
                                             params + Params{{"new_theme_loading", "success"}});
}

// ---- Started from a list

void SongEvents::LogSongStartUnique(bool isNormal, const SongRow& song) {
  // Lets through special songs only, and those when the player has no record of them or the
  // tutorial isn't done. During the tutorial a special song thus counts even if it has a record.
  if (isNormal || (PlayerDataService::Instance()->isTutorialDone() && RecordOf(song))) return;
  // UniqueSpecial raises the stored number as it is read, so it must stay behind the check above.
  Facade().LogNormalAnalytic("Song_start_unique_special", "quantity", SongStarts::UniqueSpecial());
}
void SongEvents::LogSongReplayMM(bool isNormal, int index, const SongRow& song) {
  SendReplay("Song_replay_songlist_", isNormal, index, song);
}
void SongEvents::LogSongReplayResult(bool isNormal, int index, const SongRow& song) {
  SendReplay("Song_replay_result_", isNormal, index, song);
}
void SongEvents::LogSongReplay3StarsMM(const SongRow& song) {
  SendReplay3Stars("Song_replay_3stars_songlist_normal", song);
}
void SongEvents::LogSongReplay3StarsResult(const SongRow& song) {
  SendReplay3Stars("Song_replay_3stars_result_normal", song);
}

}  // namespace Orvane::Utils
