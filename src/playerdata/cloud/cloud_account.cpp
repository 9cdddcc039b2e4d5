/*
 * Ties the profile on this device to an account on the server. LogIn asks the provider for an
 * identity, checks the server's answer and reads its copy; SignInNow and LogInAgain both build on
 * it. After a sign-in by the player, TakeAccount keeps, joins or swaps the profile, and stores one
 * that is swapped out in a file aside. SignOutNow allows a last upload some time, clears the
 * session and brings back a waiting guest. The profile's cloud_owner tells whose it is throughout,
 * even after signing out.
 */
#include "playerdata/cloud/cloud_account.h"

#include "base/sdk/orv_sdk_service.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "engine/scene/scenes.h"
#include "playerdata/cloud/orv_passport.h"
#include "playerdata/cloud/server_time_sync.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_file.h"
#include "playerdata/who_plays.h"
#include "services/sign_in.h"

DESCRIBE(CloudAccount) {}
DESCRIBE(AccountAnswer) {
  field("result_code", &AccountAnswer::result_code);
  field("server_time", &AccountAnswer::server_time);
  field("revision", &AccountAnswer::revision);
  field("data", &AccountAnswer::data);
  field("session", &AccountAnswer::session);
  field("user_id", &AccountAnswer::user_id);
  field("user_name", &AccountAnswer::user_name);
  field("is_new", &AccountAnswer::is_new);
}

namespace {

constexpr double kSignOutPatience = 5;    // seconds
constexpr const char* kGuest = "-guest";  // no account's id begins like this
constexpr int kSongsOfBeginner = 1;       // that of the first lesson

PlayerDataService& Player() {
  return *PlayerDataService::Instance();
}

AccountChoice::Copy FiguresOf(const PlayerDataModel& profile) {
  return {profile.Level(), profile.GetTotalStar(), profile.GetTotalCrown(), profile.Ruby()};
}

bool IsBeginner(const PlayerDataModel& profile) {
  // One song or none. SignInNow doesn't ask such a guest which progress to keep.
  return profile.GetTotalUniqueSongPlayed() <= kSongsOfBeginner;
}

// Of what never leaves the device, the account may have left some here, too.
void TakeLeft(PlayerDataModel& guest, const PlayerDataModel& own) {
  // Weekly figures of both are added up. The chest, tournament and season notes are single values,
  // so the account's fill only the gaps and the guest's stay.
  if (own.weeklyChallenge) {
    if (!guest.weeklyChallenge) guest.weeklyChallenge.emplace();
    guest.weeklyChallenge->Add(*own.weeklyChallenge);
  }
  if (guest.askedChest.empty()) guest.askedChest = own.askedChest;
  if (guest.untoldTournament.reward.empty()) guest.untoldTournament = own.untoldTournament;
  if (guest.untoldSeason.IsNull()) guest.untoldSeason = own.untoldSeason;
  guest.giftAmounts = own.giftAmounts;  // a guest notes none
}

}  // namespace

// The id has 1 to 64 characters and starts with a letter or digit, so "a-1" passes and "-guest"
// can't be mistaken for an account. The name may be empty and is measured in bytes: 256 leaves
// room for 64 characters of four bytes each.
bool AccountAnswer::HasSoundNames() const {
  constexpr size_t kLongest = 64;
  const auto isLetter = [](char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
  };
  const auto isOfId = [&](char c) { return isLetter(c) || c == '-' || c == '_'; };
  // Without the cast, the bytes of non-English letters would be negative where char is signed, and
  // would count as control characters.
  const auto isControl = [](char c) { return uint8_t(c) < ' ' || c == 127; };
  return !user_id.empty() && user_id.size() <= kLongest && isLetter(user_id[0]) &&
         std::ranges::all_of(user_id, isOfId) && user_name.size() <= 4 * kLongest && IsValidUtf8(user_name) &&
         std::ranges::none_of(user_name, isControl);
}

bool SignInWithAppleHelper::IsActive() {
  return SignInProvider::IsActive() && !Setting("cloudBaseUrl").empty() && whoPlays().IsGrownUp();
}

bool CloudAccount::IsSignedIn() {
  const PlayerDataModel& profile = Player().GetPlayerData();
  // Signing out clears facebook_id but keeps cloud_owner, so an owner alone doesn't mean signed
  // in. The two must be equal.
  return !profile.cloud_owner.empty() && profile.facebook_id == profile.cloud_owner;
}

// Who has put another account into the settings signs in anew.
void CloudAccount::Begin() {
  PlayerDataModel& profile = Player().GetPlayerData();
  if (!IsSignedIn() || !SignInProvider::IsActive() || SignInProvider::Id() == profile.cloud_owner) return;
  // cloud_owner stays, so that TakeAccount can later tell that this profile belongs to another
  // account and put it aside.
  profile.facebook_id.clear();
  profile.facebook_name.clear();
  profile.NeedSaveOnly();
}

// ---- Signing in

Routine CloudAccount::LogIn(std::shared_ptr<LogInResult> result) {
  struct Asked {
    bool isAnswered = false;
    std::optional<SignInIdentity> identity;
  };
  // Shared with the callback, which may still come after this routine has been stopped.
  const auto asked = std::make_shared<Asked>();
  SignInProvider::SignIn([asked](const std::optional<SignInIdentity>& identity) {
    *asked = {true, identity};
  });
  const auto isAnswered = [asked] { return asked->isAnswered; };
  co_await Until(isAnswered);
  if (!asked->identity) {
    result->end = SignInEnd::NoProvider;
    co_return;
  }
  HideInLog(asked->identity->token);
  const auto* const passport = FindOfType<Orvane::OrvSDK::IOrvPassport>();
  const auto task = ParseCloudClient::CallCloudFunctionAsync<AccountAnswer>(
      "Login", Json::Object({{"provider", asked->identity->provider},
                             {"token", asked->identity->token},
                             {"device_id", passport ? passport->ORV_DEVICE_ID() : ""}}));
  co_await Until(task);
  const AccountAnswer& answer = task->Result().result;
  if (task->IsFaulted() || task->Result().code != 0 || answer.result_code != 1) {
    LogWarning("The account didn't answer: " + (task->IsFaulted() ? task->Fault() : task->Result().error));
    co_return;
  }
  // The id must be the one that the provider gave, because it becomes the owner of the profile and
  // the name under which a profile is put aside.
  if (answer.session.empty() || !answer.HasSoundNames() || answer.user_id != asked->identity->id) {
    LogError("The account's answer makes no sense");
    co_return;
  }
  HideInLog(answer.session);
  serverTimeSync().TakeAnswer(answer.server_time);
  result->answer = answer;
  const auto copy = std::make_shared<Copy>(Copy{.revision = answer.revision});
  std::string data = std::exchange(result->answer.data, {});
  co_await ReadCopy(copy, std::move(data));
  result->copy = std::move(*copy);
  // A copy that can't be read is kept apart from no copy at all. Otherwise HasProgress could take
  // the account for an empty one.
  result->end = result->copy.isReadable ? SignInEnd::SignedIn : SignInEnd::Unreadable;
}

// Behind the game, after a restart or a long pause.
Routine CloudAccount::LogInAgain() {
  const auto logIn = std::make_shared<LogInResult>();
  co_await LogIn(logIn);
  // The provider may now answer with a different account. That one isn't taken here: the profile
  // stays untouched and the state goes to Waiting.
  const bool isOwner = logIn->answer.user_id == Player().GetPlayerData().cloud_owner;
  if (logIn->end != SignInEnd::SignedIn || !isOwner) {
    SetState(logIn->end == SignInEnd::Unreadable ? State::Unreadable : State::Waiting);
    Fail();
    co_return;
  }
  session_ = logIn->answer.session;
  newer_ = std::move(logIn->copy);
  isReady_ = isForced_ = true;
}

void CloudAccount::SignIn(std::function<void(SignInEnd)> done) {
  if (!SignInWithAppleHelper::IsActive() || IsSignedIn() || work_.IsRunning()) {
    // A refusal also reaches `done`, but through CallLater instead of from inside this call.
    CallLater(0, [done = std::move(done)] { done(SignInEnd::Dropped); });
  } else {
    work_ = StartRoutine(SignInNow(std::move(done)));
  }
}

Routine CloudAccount::SignInNow(std::function<void(SignInEnd)> done) {
  const auto logIn = std::make_shared<LogInResult>();
  co_await LogIn(logIn);
  if (logIn->end == SignInEnd::SignedIn) {
    const auto isBetweenSongs = [] { return !AskedByProfile().isSongUnderWay(); };
    co_await Until(isBetweenSongs);  // a late answer may find the player in one
    const PlayerDataModel& profile = Player().GetPlayerData();
    if (profile.cloud_owner == logIn->answer.user_id) co_await ReadCommon();
    // Together is the answer unless the player is asked, which happens only if a guest past the
    // first lesson meets an account with progress. It is shared because the question's callback
    // sets it later.
    const auto choice =
        std::make_shared<std::optional<AccountChoice::Answer>>(AccountChoice::Answer::Together);
    if (profile.cloud_owner.empty() && HasProgress(*logIn) && !IsBeginner(profile)) {
      AccountChoice question = ChoiceOf(*logIn);
      choice->reset();
      question.choose = [choice](AccountChoice::Answer answer) { *choice = answer; };
      AskedByProfile().chooseCopy(question);
      const auto isChosen = [choice] { return choice->has_value(); };
      co_await Until(isChosen);
    }
    // Up to here the player's progress is as it was. An answer of Neither ends in Dropped, for
    // which no failure is announced.
    logIn->end = TakeAccount(*logIn, **choice);
  }
  if (logIn->end == SignInEnd::Unreadable) SetState(State::Unreadable);
  if (logIn->end == SignInEnd::NoProvider) MessageBus::Announce(Message(MessageBusType::FacebookLoginFailed));
  if (logIn->end == SignInEnd::NoServer || logIn->end == SignInEnd::Unreadable ||
      logIn->end == SignInEnd::NotSaved)
    MessageBus::Announce(Message(MessageBusType::LoginParseFailed));
  done(logIn->end);
}

// The figures come from profiles built for the comparison, so asking changes nothing in the one
// being played.
AccountChoice CloudAccount::ChoiceOf(const LogInResult& logIn) {
  return {.name = logIn.answer.user_name,
          .here = FiguresOf(Player().GetPlayerData()),
          .there = FiguresOf(OwnProfile(logIn)),
          .together = FiguresOf(WithGuest(logIn))};
}

// All of it is in one frame, and the profile's file has the old state or the new one.
CloudAccount::SignInEnd CloudAccount::TakeAccount(const LogInResult& logIn, AccountChoice::Answer choice) {
  if (choice == AccountChoice::Answer::Neither) return SignInEnd::Dropped;
  PlayerDataModel& profile = Player().GetPlayerData();
  const AccountAnswer& account = logIn.answer;
  // Three ways lead on. A profile of another account, or a guest's that is to stay apart, is put
  // aside and replaced. A guest's is joined with an account that has progress. In the other cases,
  // such as a new account or the same owner again, the profile stays and only gets its owner.
  const bool isGuest = profile.cloud_owner.empty(),
             isOther = !isGuest && profile.cloud_owner != account.user_id;
  if (isOther || (isGuest && choice == AccountChoice::Answer::Apart)) {
    // Must succeed before Replace, as the file is then the only place that has the old profile. On
    // failure nothing has changed yet.
    if (!ProfileFile::SaveAside(isGuest ? kGuest : profile.cloud_owner, profile.ToJson()))
      return SignInEnd::NotSaved;
    PlayerDataModel next = OwnProfile(logIn);
    // Notes that a guest's profile lies aside. If account A took over from a guest and B now
    // follows A, the flag passes on to B, and signing out of B can still bring the guest back.
    next.cloud_guest_waits = isGuest || profile.cloud_guest_waits;
    Replace(std::move(next), account, true);
  } else if (isGuest && HasProgress(logIn)) {
    Replace(WithGuest(logIn), account, false);
  } else {
    // A guest's profile has no earlier tie to this account, so it takes the server's revision. A
    // profile that already belongs to the account keeps its own.
    if (isGuest) profile.cloud_revision = logIn.copy.revision;
    SetOwner(profile, account);
  }
  session_ = account.session;
  newer_ = logIn.copy;
  isReady_ = isForced_ = true;
  // After the profile is settled, so the reward lands in the account's and not in one put aside,
  // and before SaveNow, which stores it along.
  if (account.is_new) Welcome(account.user_id);
  AskedByProfile().endDoubleExperience();
  SaveNow();
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  SetState(State::Saving);
  return SignInEnd::SignedIn;
}

bool CloudAccount::HasProgress(const LogInResult& logIn) {
  return logIn.copy.state || ProfileFile::LoadAside(logIn.answer.user_id);
}

// What they left on this device, else what the server has.
PlayerDataModel CloudAccount::OwnProfile(const LogInResult& logIn) {
  // The file left here goes first, since it may hold progress that was not uploaded before signing
  // out. It keeps its own revision, while the server's copy goes to newer_ in TakeAccount.
  if (const std::optional<Json> left = ProfileFile::LoadAside(logIn.answer.user_id))
    return std::move(*PlayerDataModel::FromJson(*left));
  PlayerDataModel profile;
  if (logIn.copy.state) profile = std::move(*PlayerDataModel::FromJson(*logIn.copy.state));
  profile.cloud_common = logIn.copy.packed;
  profile.cloud_revision = logIn.copy.revision;
  return profile;
}

// The account's own, and what a guest has earned here. What the account still has to send stays so.
PlayerDataModel CloudAccount::WithGuest(const LogInResult& logIn) {
  const PlayerDataModel own = OwnProfile(logIn);
  const Json guest = Player().GetPlayerData().ToJson();
  // Only the shared parts are joined, with the state of a new player given as the starting point
  // of both. The part that belongs to the device comes from the guest, which is why TakeLeft has
  // to fetch the account's leftovers afterwards.
  Json joined = ProfileJoin::Join(*StateOfNewPlayer(), ProfileJoin::SharedPart(guest),
                                  ProfileJoin::SharedPart(own.ToJson()), ProfileJoin::Who::Guest);
  PlayerDataModel profile =
      std::move(*PlayerDataModel::FromJson(ProfileJoin::WithOwnPart(std::move(joined), guest)));
  // What is known of the server's copy, and what is still to be sent, concerns the account, so
  // these four come from `own`.
  profile.cloud_common = own.cloud_common;
  profile.cloud_revision = own.cloud_revision;
  profile.cloud_upload = own.cloud_upload;
  profile.cloud_sending = own.cloud_sending;
  TakeLeft(profile, own);
  const PlayerDataModel& before = Player().GetPlayerData();
  // If the join has changed the id under which the guest entered a tournament, the old id is noted
  // with its crowns and claim. With the same id there is nothing to note.
  if (!before.tournament_id.empty() && before.appsflyer_id != profile.appsflyer_id)
    profile.guestEntrant = {before.appsflyer_id, false, before.tournament_id, before.crownsTournament,
                            before.claimedPersonalReward};
  return profile;
}

void CloudAccount::SetOwner(PlayerDataModel& profile, const AccountAnswer& account) {
  // Setting both to the same id is what makes IsSignedIn true.
  profile.cloud_owner = profile.facebook_id = account.user_id;
  profile.facebook_name = account.user_name;
  if (profile.device_id.empty()) profile.device_id = Orvane::OrvSDK::SystemHelper::deviceUniqueID();
  profile.NeedSaveOnly();
}

void CloudAccount::Replace(PlayerDataModel next, const AccountAnswer& account, bool isAnothers) {
  // Refers to the profile in use, so the push ids have to be copied before `next` takes its place.
  const PlayerDataModel& before = Player().GetPlayerData();
  SetOwner(next, account);
  next.push_id = before.push_id;
  next.OneSignal = before.OneSignal;
  next.OneSignalUserID = before.OneSignalUserID;
  isAnothers ? Player().LetAnotherPlay(std::move(next)) : Player().SetDataFromServer(std::move(next));
  // Both were made for the profile that has just gone and must not be used with the new one.
  common_.reset();
  sending_.reset();
}

void CloudAccount::Welcome(const std::string& id) {
  const auto give = [] { Player().AddRuby(ConfigManager::Instance()->configs->REWARD_FIRST_TIME_LOGIN); };
  // The account's id is part of the key, so each account gets its own reward. The greeting is
  // shown only when the reward was really given.
  if (Player().GiveOnce("first sign-in of " + id, give)) AskedByProfile().greetNewAccount();
}

void CloudAccount::SaveNow() {
  PlayerDataModel& profile = Player().GetPlayerData();
  // Marked as saved before it is written. If writing fails, the mark is taken back and the
  // ordinary Save is used.
  profile.SetSaved();
  if (ProfileFile::SaveForGood(profile.ToJson())) return;
  profile.NeedSaveOnly();
  Player().Save();
}

// ---- Signing out

void CloudAccount::SignOut(std::function<void()> done) {
  StartRoutine(SignOutNow(std::move(done)));
}

Routine CloudAccount::SignOutNow(std::function<void()> done) {
  UploadNow([](const CloudLoginResult&) {});
  const double end = Time().GameTime() + kSignOutPatience;
  const auto isOver = [this, end] {
    // Goes on as soon as the upload and other work are done, or after 5 seconds, so a dead
    // connection can't hold up signing out.
    return (callbacks_.empty() && !work_.IsRunning()) || Time().GameTime() >= end;
  };
  co_await Until(isOver);
  // Stopped before the fields below are cleared, or the routine could fill them again.
  StopRoutine(work_);
  sent_.reset();
  newer_.reset();
  Fail();
  session_.clear();
  isReady_ = isForced_ = false;

  PlayerDataModel& profile = Player().GetPlayerData();
  // cloud_owner is left, so the same account can sign in again and carry on with this profile.
  profile.facebook_id.clear();
  profile.facebook_name.clear();
  if (profile.cloud_guest_waits) {
    const std::optional<Json> guest = ProfileFile::LoadAside(kGuest);
    // The swap needs both a guest's file that can be read and the account's profile stored aside.
    // If either fails, the account's profile stays in use and the flag is kept.
    if (guest && ProfileFile::SaveAside(profile.cloud_owner, profile.ToJson())) {
      Player().LetAnotherPlay(std::move(*PlayerDataModel::FromJson(*guest)));
      common_.reset();
      sending_.reset();
    }
  }
  // SaveNow asks for the profile itself, so it stores the guest's if the swap has taken place.
  SaveNow();
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  SetState(State::Saved);
  done();
}
