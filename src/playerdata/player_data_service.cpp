/*
 * Loads the profile on first use, changes it for the tutorial, battles and songs, and writes it to
 * the disk with a delay. Changes reach it through GetPlayerData, which runs Init first. Save
 * starts one delayed call to ForceSave, which clears the change mark and hands the JSON to the
 * background writer; a failed write sets the mark again and is retried. The tutorial number, the
 * day counters and the tapped songs are kept in the preferences instead and saved there at once.
 */
#include "playerdata/player_data_service.h"

#include "base/game_const.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/cloud/orv_passport.h"
#include "playerdata/profile_file.h"

namespace {

constexpr double kSaveDelay = 2, kPauseAfterFault = 10;  // seconds
constexpr int kLowestElo = 100;

constexpr const char* kTapped = PreferenceKey::kStartedSongs;
constexpr const char* kTutorial = PreferenceKey::kIsNewUser;
constexpr const char* kDay = "CACHE_DAY_0H";
constexpr const char* kInstallDay = PreferenceKey::kInstallDay;
constexpr const char* kSession = "CACHE_SESSION_IN_DAY_0H";

// What the preference holds once the player has finished.
int TutorialDone() {
  // A stored 2 satisfies both kinds of flow, because the readers compare with >=.
  const GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  return remote.tutorialFlow().NeedRearrange() ? 2 : 1;
}

}  // namespace

// ---- Life

void PlayerDataService::Init() {
  if (isInit) return;
  // Set before the work, so that a GetPlayerData call from the steps below returns here instead of
  // starting over. Such a call is only possible once profile_ is filled, since GetPlayerData
  // dereferences it.
  isInit = true;
  if (GameConst::SecretKey().empty()) LogWarning("there is no textCodecKey: files are kept in plain text");
  const std::optional<Json> stored = ProfileFile::Load();
  profile_ = stored ? PlayerDataModel::FromJson(*stored) : std::make_unique<PlayerDataModel>();
  profile_->MigrateToNewLevelSystem();
  TellBalances();
  if (const std::string tapped = preferences().GetText(kTapped); !tapped.empty())
    ReadJsonText(tapped, tapped_);
  // Init does its work once, so the 1 counts this start as one session of the day.
  CalculateInstallDay0h(1);
  TakeOldDebts();
  TakeOldWeek();

  Orvane::OrvSDK::StartPassport();
  if (ProfilePlaylists* const playlists = AskedByProfile().playlists()) SubscribePlaylists(*playlists);
  StartRoutine(WaitForWordHuntManager());
}

PlayerDataModel& PlayerDataService::GetPlayerData() {
  Init();
  return *profile_;
}

void PlayerDataService::Save() {
  SaveIn(kSaveDelay);
}
void PlayerDataService::SaveIn(double seconds) {
  // A pending call is left alone, not restarted, so steady changes can't push the write away:
  // changes at 0 s and 1.5 s both go out at 2 s, because ForceSave reads the profile when it
  // fires. During the pause after a fault, Save brings nothing forward.
  if (!profile_ || !profile_->IsChanged() || save_.IsAlive()) return;
  save_ = CallLater(seconds, [this] { ForceSave(false); }, {.owner = this});
}

void PlayerDataService::ForceSave(bool isForce) {
  // isGiving_ holds back even a forced save.
  if (!profile_ || isGiving_ || (!isForce && !profile_->IsChanged())) return;
  LogInfo("force save local");
  // Cleared before the write, not after it: a change made while the background job runs marks the
  // profile again and gets its own save. Clearing it in the callback would lose that change.
  profile_->SetSaved();
  ProfileFile::SaveInBackground(profile_->ToJson(), [self = Ref(this)] {
    if (self) self->SaveAgain();
  });
}

// The disk may be full for a while.
void PlayerDataService::SaveAgain() {
  // ForceSave and OnPaused have cleared the mark, and without it SaveIn would return at once.
  profile_->NeedSaveOnly();
  SaveIn(kPauseAfterFault);
}

// The system may end a hidden program without a word: this save can't wait.
void PlayerDataService::OnPaused(bool paused) {
  // IsSaving matters because the mark is already gone while a background write is under way, and
  // that write may not finish in time. The state is then written again here, on this thread.
  if (!paused || !profile_ || !(profile_->IsChanged() || ProfileFile::IsSaving())) return;
  profile_->SetSaved();
  if (!ProfileFile::Save(profile_->ToJson())) SaveAgain();
}

bool PlayerDataService::GetDevMode() {
  return preferences().GetInt(PreferenceKey::kIsDeveloper) == 1;
}
bool PlayerDataService::IsUseTestSongList() {
  return preferences().GetInt(PreferenceKey::kUsesTestSongs) == 1;
}

// ---- Tutorial

// A player who has finished it once stays done when the flow is changed from afar.
bool PlayerDataService::isTutorialDone() {
  // The order decides: a skipped tutorial wins over forceTutorial, and that wins over the stored
  // number.
  if (AskedByProfile().isTutorialSkipped()) return true;
  if (forceTutorial) return false;
  return preferences().GetInt(kTutorial) >= TutorialDone() && !IsFirstSongWaiting();
}

bool PlayerDataService::IsLearning() {
  return IsNewUser() && !isTutorialDone();
}

bool PlayerDataService::IsFirstSongWaiting() {
  // With a stored 1 and the key present the first song still waits, so the tutorial isn't done
  // even where the flow ends at 1. A stored 2 ends the waiting, key or no key.
  return preferences().GetInt(kTutorial) < 2 && preferences().Has(PreferenceKey::kFirstSongWaits);
}

void PlayerDataService::SetIsTutorialDone(bool isDone) {
  // False changes nothing here; the way back into the tutorial is SetTutorialState.
  if (!isDone || (preferences().GetInt(kTutorial) >= TutorialDone() && !IsFirstSongWaiting())) return;
  preferences().SetInt(kTutorial, std::max(preferences().GetInt(kTutorial), TutorialDone()));
  // Where the flow ends at 1 and 1 is already stored, removing this key is what finishes the
  // tutorial.
  preferences().Delete(PreferenceKey::kFirstSongWaits);
  preferences().Save();
}

void PlayerDataService::SetTutorialState(bool isForced) {
  PlayerDataModel& profile = GetPlayerData();
  profile.tutorial2Step = isForced ? 0 : 2;
  // Tutorial2Step answers the larger of the two values, so both have to go back to 0.
  if (isForced) tempTutorial2Step = 0;
  profile.NeedSave();
  forceTutorial = isForced;
}

// ---- Days

void PlayerDataService::CalculateInstallDay0h(int nextSession) {
  Preferences& kept = preferences();
  // Whole days in local time, so the number changes at the player's midnight, not at that of UTC.
  const int today = int((Time().LocalNow().ticks - kUnixEpochTicks) / kTicksPerDay);
  install_day_0h = kept.GetInt(kInstallDay);
  session_in_day_0h = kept.GetInt(kSession);
  if (const int last = kept.GetInt(kDay, today); !kept.Has(kDay) || IsDayOver(last, today)) {
    // Adds the days since the last counted one: install day 4, last 20000 and today 20003 give 7.
    // Without a stored day the count starts at 0, and it never falls below 0 if today lies before
    // last.
    install_day_0h = kept.Has(kDay) ? std::max(install_day_0h + today - last, 0) : 0;
    session_in_day_0h = 0;
    // Moves together with the count, so that the next call adds only the days after this one. It
    // has to follow the Has(kDay) checks, which tell a first start from a new day.
    kept.SetInt(kDay, today);
  }
  session_in_day_0h += nextSession;
  kept.SetInt(kInstallDay, install_day_0h);
  kept.SetInt(kSession, session_in_day_0h);
  kept.Save();
}

// ---- Tapped songs

void PlayerDataService::SetTapStarted(std::string_view id) {
  // A song tapped before ends here, so the whole list is written again only for a new one.
  if (!tapped_.Add(id)) return;
  preferences().SetText(kTapped, WriteJson(tapped_).Dump());
  preferences().Save();
}

// ---- Battles

void PlayerDataService::AddWinLoseOnlineResult(bool win) {
  PlayerDataModel& profile = GetPlayerData();
  ++(win ? profile.onlineWin : profile.onlineLose);
  profile.NeedSave();
}
void PlayerDataService::AddEloSystem(int value) {
  PlayerDataModel& profile = GetPlayerData();
  // The sum is made in 64 bits and cut to the range of int before the floor applies: 120 - 50
  // gives 100, and 2000000000 + 2000000000 stops at 2147483647 instead of turning negative.
  profile.elo = std::max(Saturated(int64_t(profile.elo) + value), kLowestElo);
  profile.NeedSave();
}

// ---- Songs

PlayerDataModel::SongRecord PlayerDataService::GetSongData(const ConfigSongDataItem* song) {
  if (!song) return nullptr;
  const SongFacts facts = AskedByProfile().song(*song);
  if (facts.isOwnFile) return AskedByProfile().ownSongRecord(facts.id);
  PlayerDataModel::SongRecord record;
  GetPlayerData().GetPlayerSongData(facts.key, record);
  return record;
}

void PlayerDataService::SetCurrentGameTimeSyncData(int64_t ticks) {
  GetPlayerData().SyncLocalData().current_game_time = ticks;
}

int PlayerDataService::GetTotalScoreAtStar(int star, const Notes& notes, float scale, float beginSpeed,
                                           float tileHeight) {
  constexpr int kMostForOneNote = 99;
  const ProfileNeighbours& asked = AskedByProfile();
  const int scorePerfect = ConfigManager::Instance()->configs->SCORE_PERFECT;
  int total = 0;
  for (const std::shared_ptr<Cantrel::NoteData>& each : notes) {
    if (!each) continue;
    total += scorePerfect;
    const NoteFacts note = asked.note(*each);
    if (!note.isLong || note.duration <= 0 || tileHeight <= 0) continue;
    // The way that the tiles travel during the hold, in tile heights: speed 4, duration 1.1 and
    // height 2 give 2.2, which the next line rounds up to 3 extra points.
    const float tiles = asked.cameraSpeed(beginSpeed, note.time, scale) * note.duration / tileHeight;
    // Clamped while still a float, because converting a float beyond the range of int is
    // undefined.
    total += int(std::clamp(std::ceil(tiles), 0.0f, float(kMostForOneNote)));
  }
  // Counts how often the song is played through: 500 points become 1000 at 5 stars and 1500 from 6
  // on. Anything up to 4 counts as one pass.
  return total * (star >= 6 ? 3 : star == 5 ? 2 : 1);
}

void PlayerDataService::GenerateCheckpointForOldUser(const Notes& notes,
                                                     const PlayerDataModel::SongRecord& record,
                                                     const ConfigSongDataItem* song, float scale,
                                                     float beginSpeed, float tileHeight) {
  if (!record || record->star < 3 || !song) return;
  const std::string key(AskedByProfile().song(*song).key);
  // A checkpoint that is already stored is kept, never replaced by this computed one.
  if (GetPlayerData().GetSongCheckpoint(key)) return;
  // 4 stars fall back to 3, the last section that was finished.
  const int star = record->star >= 6 ? 6 : record->star == 5 ? 5 : 3;  // where a section of the song ends
  GetPlayerData().SaveSongCheckpoint(key, GetTotalScoreAtStar(star, notes, scale, beginSpeed, tileHeight),
                                     star, false);
}
