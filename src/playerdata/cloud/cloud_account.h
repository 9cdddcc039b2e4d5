#pragma once

#include "base/bus/singletons.h"
#include "engine/time/routine.h"
#include "playerdata/cloud/account_answer.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/merge/profile_join.h"
#include "playerdata/profile_neighbours.h"

class PlayerDataModel;

// Whether somebody could sign in here: never for children, and not without a server.
struct SignInWithAppleHelper {
  static bool IsActive();
};

// The account of who plays here, and its copy of their profile on a server.
//
// Two devices change that copy, and none knows of the other. So each remembers the last state that both had,
// and joins what has changed since on either side. An upload is on the disk before it leaves, with an id;
// without an answer the same one goes again, and the server knows it. What is newer waits for that.
class CloudAccount : public MonoSingleton<CloudAccount> {
 public:
  enum class State : uint8_t { Saved, Saving, Waiting, Unreadable };
  enum class SignInEnd : uint8_t { SignedIn, Dropped, NoProvider, NoServer, Unreadable, NotSaved };

  static bool IsSignedIn();  // also without a network
  State CurrentState() const;
  Event<> onStateChanged;

  // ---- Who plays (cloud_account.cpp)

  void Begin();  // as the game starts
  void SignIn(std::function<void(SignInEnd)> done);
  // Sends what is due; the game goes on with what is there.
  void SignOut(std::function<void()> done);

  // ---- Their copy (cloud_exchange.cpp)

  bool IsReady() const { return isReady_; }  // the account has answered in this run
  void UploadNow() { isForced_ = true; }
  void UploadNow(std::function<void(const CloudLoginResult&)> callback);
  // Takes up what other devices have sent, then calls, also without an answer.
  void FetchNews(std::function<void()> then);

  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnQuit() override;

 private:
  using Json = engine::Json;
  using Callbacks = std::vector<std::function<void(const CloudLoginResult&)>>;
  using SharedState = std::shared_ptr<const Json>;

  // As it came from the server.
  struct Copy {
    bool isReadable = true;
    SharedState state;  // none: there is none yet
    std::string packed;
    int64_t revision = 0;
  };
  struct LogInResult {
    SignInEnd end = SignInEnd::NoServer;
    AccountAnswer answer;
    Copy copy;
  };
  static constexpr int kNoAnswer = -1;
  struct Upload {
    SharedState state, common;
    bool mustSend = false;
    std::string packed;  // empty: the server has all of it
  };

  Routine LogIn(std::shared_ptr<LogInResult> result);
  Routine LogInAgain();
  Routine SignInNow(std::function<void(SignInEnd)> done);
  Routine SignOutNow(std::function<void()> done);
  SignInEnd TakeAccount(const LogInResult& logIn, AccountChoice::Answer choice);
  static bool HasProgress(const LogInResult& logIn);
  static PlayerDataModel OwnProfile(const LogInResult& logIn);
  static PlayerDataModel WithGuest(const LogInResult& logIn);
  static void SetOwner(PlayerDataModel& profile, const AccountAnswer& account);
  void Replace(PlayerDataModel next, const AccountAnswer& account, bool isAnothers);
  static void Welcome(const std::string& id);
  static void SaveNow();
  static AccountChoice ChoiceOf(const LogInResult& logIn);

  Routine Exchange();
  static SharedState StateOfNewPlayer();
  Routine ReadCopy(std::shared_ptr<Copy> copy, std::string text);
  Routine ReadCommon();
  Upload Snapshot();
  static void Pack(Upload& upload);
  void KeepToSend(const Upload& upload);
  void EndUpload();
  void DropUpload();
  void Send();
  void TakeNewer(Copy copy);
  PlayerDataModel Joined(const Copy& copy) const;
  void Fail(Callbacks told = {}, int code = kNoAnswer);
  void SetState(State state);

  State state_ = State::Saved;
  bool isReady_ = false;
  bool isForced_ = false;  // doesn't wait for the next check
  bool mustSend_ = false;  // the server has less than both had
  double nextTry_ = 0;     // real time
  std::string session_;
  std::shared_ptr<CloudTask<AccountAnswer>> sent_;
  Callbacks callbacks_, waitForNews_;
  SharedState common_, sending_;  // as the profile has them packed; none: not read yet
  std::optional<Copy> newer_;     // to be taken up
  RoutineHandle work_;
};
