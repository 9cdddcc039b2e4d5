// How the profile and its copy on the server become one.
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/time_passed.h"
#include "playerdata/cloud/cloud_account.h"
#include "playerdata/cloud/server_time_sync.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_file.h"
#include "services/cloud_functions.h"

namespace {

// 16 MiB, or 16,777,216 bytes. ReadCopy leaves longer text unparsed, which makes the copy
// unreadable.
constexpr size_t kLargestCopy = size_t(16) << 20;
constexpr double kClosingPatience = 1;  // seconds
constexpr int kMostRounds = 5;          // a server that always has something newer is asked again later

std::string PackState(const Json& state) {
  return ToBase64(Pack(state.Dump(), Packing::Deflate));
}
// Text that doesn't decode or unpack ends as empty text instead of an error, so the caller has to
// check what it parses from it.
std::string UnpackState(const std::string& packed) {
  return Unpack(FromBase64(packed).value_or(""), Packing::Deflate).value_or("");
}

// As this version writes it: what differs then has been changed by somebody.
std::shared_ptr<const Json> ReadState(const std::string& text) {
  const Json::Parsed parsed = Json::Parse(text);
  // JSON without a number under levelNew isn't taken for a profile. The null that comes back is
  // what ReadCopy reports as unreadable.
  if (!parsed || !parsed.value["levelNew"].IsNumber()) return nullptr;
  return std::make_shared<const Json>(
      ProfileJoin::SharedPart(PlayerDataModel::FromJson(parsed.value)->ToJson()));
}

}  // namespace

CloudAccount::SharedState CloudAccount::StateOfNewPlayer() {
  return std::make_shared<const Json>(ProfileJoin::SharedPart(PlayerDataModel().ToJson()));
}

void CloudAccount::SetState(State state) {
  state_ = state;
  onStateChanged();
}
CloudAccount::State CloudAccount::CurrentState() const {
  // Worked out on each call: a profile with unsent changes reads as Saving while state_ is still
  // Saved.
  return state_ == State::Saved && Profile().cloud_dirty ? State::Saving : state_;
}

void CloudAccount::UploadNow(std::function<void(const CloudLoginResult&)> callback) {
  callbacks_.push_back(std::move(callback));
  isForced_ = true;
}

// A copy comes with each login.
void CloudAccount::FetchNews(std::function<void()> then) {
  // The result is ignored, so this also runs after a failure. OnFrame moves it to callbacks_ when
  // it starts the login.
  waitForNews_.push_back([then = std::move(then)](const CloudLoginResult&) { then(); });
}

// ---- When

void CloudAccount::OnFrame() {
  // sent_ counts as due because OnPaused sends without a routine, and Exchange still has to take
  // that answer.
  const bool isDue = isForced_ || sent_ || !waitForNews_.empty() || Time().RealTime() >= nextTry_;
  if (work_.IsRunning() || !isDue) return;
  const bool isPossible = IsSignedIn() && SignInWithAppleHelper::IsActive() && state_ != State::Unreadable;
  // Returns before the timer and the flags are touched, so a wish made during a song is still
  // there after it.
  if (isPossible && AskedByProfile().isSongUnderWay()) return;
  // Without a session the branch below logs in again, and that brings the copy which the waiting
  // callers want.
  if (!waitForNews_.empty()) session_.clear();
  std::ranges::move(std::exchange(waitForNews_, {}), std::back_inserter(callbacks_));
  nextTry_ = Time().RealTime() + double(ConfigManager::Instance()->configs->REFRESH_SYNC_SAVE_DATA_TIME);
  isForced_ = false;
  // Everyone waiting is told at once that there is no answer, even during a song.
  if (!isPossible) return Fail();
  const PlayerDataModel& profile = Profile();
  if (session_.empty()) {
    work_ = StartRoutine(LogInAgain());
  } else if (sent_ || newer_ || profile.cloud_dirty || !profile.cloud_upload.empty() || !callbacks_.empty() ||
             state_ != State::Saved) {
    work_ = StartRoutine(Exchange());
  }
}

// Nothing moves while the game is hidden, but what has left goes on its way.
void CloudAccount::OnPaused(bool paused) {
  constexpr double kLongPause = 60;  // seconds; the player may have been at their other device
  if (!paused && TimeAway() > kLongPause) {
    session_.clear();
    isForced_ = true;
  }
  const PlayerDataModel& profile = Profile();
  if (!paused || work_.IsRunning() || sent_ || newer_ || session_.empty() || state_ == State::Unreadable)
    return;
  if (!IsSignedIn() || !SignInWithAppleHelper::IsActive() ||
      !(profile.cloud_dirty || !profile.cloud_upload.empty()))
    return;
  // An upload that is already kept goes again under its old id. Only without one is a new snapshot
  // taken.
  if (profile.cloud_upload.empty()) {
    Upload upload = Snapshot();
    // Packed right here and not in the background, because it has to leave before the game stands
    // still.
    Pack(upload);
    if (upload.packed.empty()) return;
    KeepToSend(upload);
    if (!ProfileFile::SaveForGood(profile.ToJson())) return DropUpload();
  }
  Send();
}
void CloudAccount::OnQuit() {
  if (sent_) WaitForCloud(kClosingPatience);
}

// ---- One upload after the other, until both have the same

Routine CloudAccount::Exchange() {
  SetState(State::Saving);
  for (int round = 1;; ++round) {
    Callbacks told;  // by this upload
    // With an upload still on its way or kept from before, this block is skipped and that one is
    // finished first. Callers in callbacks_ then wait for the next round, since their changes may
    // not be in it.
    if (!sent_ && Profile().cloud_upload.empty()) {
      co_await ReadCommon();
      const auto isBetweenSongs = [] { return !AskedByProfile().isSongUnderWay(); };
      // Taking up a copy replaces the profile, which mustn't happen during a song. It is checked
      // after ReadCommon because a song may have begun meanwhile.
      co_await Until(isBetweenSongs);
      if (newer_) TakeNewer(*std::exchange(newer_, std::nullopt));
      // Taken together with the snapshot: who asks later, while it is being packed or sent, is
      // answered by a later upload.
      told = std::exchange(callbacks_, {});
      const auto upload = std::make_shared<Upload>(Snapshot());
      const auto pack = [upload] { Pack(*upload); };
      co_await InBackground(pack);
      if (upload->packed.empty()) {
        // Nothing differs from what the server has, so this counts as stored without a call.
        for (const auto& callback : told) callback({.result_code = AccountAnswer::Stored});
        if (callbacks_.empty() && !isForced_) break;
        continue;
      }
      KeepToSend(*upload);
      // Empty until the write has ended, then whether it succeeded.
      const auto isSaved = std::make_shared<std::optional<bool>>();
      ProfileFile::SaveForGoodInBackground(Profile().ToJson(), [isSaved](bool is) { *isSaved = is; });
      const auto isWritten = [isSaved] { return isSaved->has_value(); };
      co_await Until(isWritten);
      if (!**isSaved) {
        DropUpload();
        Fail(std::move(told));
        co_return;
      }
    }
    if (!sent_) Send();
    co_await Until(sent_);
    // Emptied before the answer is handled, so that a further round sends anew instead of waiting
    // for this task again.
    const auto task = std::exchange(sent_, nullptr);
    const AccountAnswer& answer = task->Result().result;
    const int code = task->IsFaulted() || task->Result().code != 0 ? kNoAnswer : answer.result_code;
    serverTimeSync().TakeAnswer(answer.server_time);
    PlayerDataModel& profile = Profile();
    if (code == AccountAnswer::Stored) {
      // What was sent is now what both have, and later changes are measured against it.
      profile.cloud_common = profile.cloud_sending;
      profile.cloud_revision = answer.revision;
      // For an upload kept from an earlier run sending_ is null. common_ then becomes null too,
      // and ReadCommon unpacks it from cloud_common when it is next needed.
      common_ = std::exchange(sending_, nullptr);
      EndUpload();
      // With revision 8 stored, a waiting copy of revision 7 or 8 has nothing to add; one of
      // revision 9 stays for the next round.
      if (newer_ && newer_->revision <= answer.revision) newer_.reset();
      for (const auto& callback : told) callback({.result_code = code, .server_time = answer.server_time});
      told.clear();
      if (callbacks_.empty() && !isForced_ && !newer_) break;
    } else if (code == AccountAnswer::Newer && round < kMostRounds) {
      const auto copy = std::make_shared<Copy>(Copy{.revision = answer.revision});
      co_await ReadCopy(copy, answer.data);
      if (!copy->isReadable) {
        Fail(std::move(told));
        SetState(State::Unreadable);
        co_return;
      }
      newer_ = std::move(*copy);
      // The refused upload lacks what the other device sent. Dropping it makes the next round join
      // the copy first and send a fresh snapshot under a new id.
      DropUpload();
    } else if (code == AccountAnswer::SessionOver && round < kMostRounds) {
      // The upload itself is kept, so after the login the same id goes again.
      session_.clear();
      co_await LogInAgain();
    } else {
      // The upload stays in the profile, and a later Exchange sends it again under the same id.
      Fail(std::move(told), code);
      co_return;
    }
    // Their upload wasn't stored, so these callers wait for the next round's result.
    std::ranges::move(told, std::back_inserter(callbacks_));
    if (session_.empty()) {
      Fail();
      co_return;
    }
  }
  SetState(State::Saved);
}

void CloudAccount::Fail(Callbacks told, int code) {
  // callbacks_ is emptied before anybody is called, so a callback may ask for another upload
  // without being called again in this loop.
  std::ranges::move(std::exchange(callbacks_, {}), std::back_inserter(told));
  for (const auto& callback : told) callback({.result_code = code});
  if (state_ == State::Saving) SetState(State::Waiting);
}

// What is changed from here on is for the next one.
CloudAccount::Upload CloudAccount::Snapshot() {
  PlayerDataModel& profile = Profile();
  isForced_ = profile.cloud_dirty = false;
  // While cloud_common is empty, the state must go up even if it equals that of a new player.
  return {.state = std::make_shared<const Json>(ProfileJoin::SharedPart(profile.ToJson())),
          .common = common_,
          .mustSend = mustSend_ || profile.cloud_common.empty()};
}

// Works on the upload alone and not on the profile, so Exchange can run it in the background. An
// unchanged state leaves packed empty.
void CloudAccount::Pack(Upload& upload) {
  if (upload.mustSend || !upload.common || !ProfileJoin::IsSame(*upload.state, *upload.common))
    upload.packed = PackState(*upload.state);
}

// Fills the profile only in memory. The caller must have it on the disk before Send, or a restart
// would lose the id of an upload that the server may have.
void CloudAccount::KeepToSend(const Upload& upload) {
  PlayerDataModel& profile = Profile();
  profile.cloud_upload = NewGuid();
  profile.cloud_sending = upload.packed;
  sending_ = upload.state;
  mustSend_ = false;
}

void CloudAccount::EndUpload() {
  PlayerDataModel& profile = Profile();
  profile.cloud_upload.clear();
  profile.cloud_sending.clear();
  profile.NeedSaveOnly();
  PlayerDataService::Instance()->Save();
}
// The server hasn't got it: what it had is still to be sent.
void CloudAccount::DropUpload() {
  // Set before EndUpload saves, so the saved profile also knows that something is still to be
  // sent.
  Profile().cloud_dirty = true;
  EndUpload();
}

// Builds the call from the profile and not from an Upload, so a repeat after a restart carries the
// same id and data.
void CloudAccount::Send() {
  const PlayerDataModel& profile = Profile();
  sent_ = ParseCloudClient::CallCloudFunctionAsync<AccountAnswer>(
      "UpdateUserData", Json::Object({{"session", session_},
                                      {"upload", profile.cloud_upload},
                                      {"revision", profile.cloud_revision},
                                      {"data", UnpackState(profile.cloud_sending)}}));
}

// ---- Copies

Routine CloudAccount::ReadCopy(std::shared_ptr<Copy> copy, std::string text) {
  // No text means that the server has no copy yet: state stays null, but the copy counts as
  // readable.
  if (text.empty()) co_return;
  const auto read = [copy, text = std::move(text)] {
    if (text.size() <= kLargestCopy) copy->state = ReadState(text);
    if (copy->state) copy->packed = PackState(*copy->state);
  };
  co_await InBackground(read);
  copy->isReadable = bool(copy->state);
}

Routine CloudAccount::ReadCommon() {
  if (common_) co_return;
  // The packed text is copied first, so the background work doesn't touch the profile.
  const auto read = [packed = Profile().cloud_common] {
    return packed.empty() ? StateOfNewPlayer() : ReadState(UnpackState(packed));
  };
  common_ = co_await InBackground(read);
}

// Where the server has gone back, as after a loss, it gets what is here.
void CloudAccount::TakeNewer(Copy copy) {
  PlayerDataModel& profile = Profile();
  // If the profile is at revision 12 and the server at 9, nothing is joined. The profile goes back
  // to 9, the revision its next upload names, and mustSend_ makes that upload go even if nothing
  // has changed.
  if (!copy.state || copy.revision < profile.cloud_revision) {
    mustSend_ = true;
    profile.cloud_revision = copy.revision;
    return;
  }
  if (copy.revision == profile.cloud_revision) return;
  // Joined still needs the old common_, so that is replaced only afterwards.
  PlayerDataService::Instance()->SetDataFromServer(Joined(copy));
  common_ = copy.state;
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
}

PlayerDataModel CloudAccount::Joined(const Copy& copy) const {
  const Json whole = Profile().ToJson();
  // If the common state couldn't be read, the server's copy stands in for it, and whatever differs
  // here counts as changed here.
  const SharedState& common = common_ ? common_ : copy.state;
  Json joined = ProfileJoin::Join(
      *common, ProfileJoin::SharedPart(ProfileJoin::CountedOnce(whole, *common, *copy.state)), *copy.state);
  PlayerDataModel profile =
      std::move(*PlayerDataModel::FromJson(ProfileJoin::WithOwnPart(std::move(joined), whole)));
  // The common state is the server's copy, not the joined one. What this device added therefore
  // still differs and goes up with the next snapshot.
  profile.cloud_common = copy.packed;
  profile.cloud_revision = copy.revision;
  return profile;
}
