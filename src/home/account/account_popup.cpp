/*
 * Shows the signed-in account, the state of its cloud copy and the host that keeps it, and offers
 * signing in or out. OnFrame compares the live sign-in and state with what was last shown and
 * refills the texts only on a difference. Real data and samples both go through Fill, so they
 * share one layout. Signing out is asynchronous and closes the popup when it is done.
 */
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "home/account/account_texts.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_service.h"
#include "services/sign_in.h"
#include "session/sign_in.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// Who has signed in, how their copy stands, and where it is.
class AccountPopup : public SVView {
 public:
  Ref<TextOrv> name, state, about;
  Ref<SceneObject> signIn, signOut;

  void OnEnabled() override;
  void OnFrame() override;
  void OnSignIn();
  void OnSignOut();
  void ShowSample();
  void ShowSampleLong();

 private:
  void ShowAccount();
  void Fill(const std::string& who, const std::string& how, const std::string& where, bool isSignedIn);

  // Empty until the first ShowAccount, so it differs from any real state.
  std::optional<CloudAccount::State> shown_;
  bool isSignedIn_ = false, isLeaving_ = false, isSample_ = false;
};

DESCRIBE(AccountPopup) {
  base<SVView>();
  field("name", &AccountPopup::name).Required();
  field("state", &AccountPopup::state).Required();
  field("about", &AccountPopup::about).Required();
  field("signIn", &AccountPopup::signIn).Required();
  field("signOut", &AccountPopup::signOut).Required();
  method("OnSignIn", &AccountPopup::OnSignIn);
  method("OnSignOut", &AccountPopup::OnSignOut);
  method("ShowSample", &AccountPopup::ShowSample);
  method("ShowSampleLong", &AccountPopup::ShowSampleLong);
}

namespace {

// "192.168.1.5" of "http://192.168.1.5:8092/cloud".
std::string HostOf(std::string url) {
  if (const size_t scheme = url.find("://"); scheme != url.npos) url.erase(0, scheme + 3);
  // The path goes before the search for '@', so an '@' inside the path is not taken for the end of
  // a user name.
  url = url.substr(0, url.find_first_of("/?#"));
  if (const size_t user = url.rfind('@'); user != url.npos) url.erase(0, user + 1);
  // The last colon starts the port: "host:80" gives "host". Text ending in a bracket is a bare
  // IPv6 address, whose own colons must stay.
  return url.substr(0, url.rfind(':') == url.npos || url.ends_with(']') ? url.npos : url.rfind(':'));
}

}  // namespace

void AccountPopup::OnEnabled() {
  SVView::OnEnabled();
  isLeaving_ = false;
  ShowAccount();
}

void AccountPopup::OnFrame() {
  const bool isSignedIn = CloudAccount::IsSignedIn();
  // A sample would otherwise be overwritten on the next frame.
  if (!isSample_ && (isSignedIn != isSignedIn_ || CloudAccount::Instance()->CurrentState() != shown_))
    ShowAccount();
}

void AccountPopup::ShowAccount() {
  isSignedIn_ = CloudAccount::IsSignedIn();
  shown_ = CloudAccount::Instance()->CurrentState();
  const std::string& signedIn = Profile().facebook_name;
  // Signed out there is normally no state to tell, but an unreadable copy is reported even then.
  const std::string how =
      isSignedIn_ || shown_ == CloudAccount::State::Unreadable ? AccountStateText(*shown_) : "";
  Fill(isSignedIn_ ? signedIn : SignInProvider::Name(), how, HostOf(Setting("cloudBaseUrl")), isSignedIn_);
}

void AccountPopup::Fill(const std::string& who, const std::string& how, const std::string& where,
                        bool isSignedIn) {
  name->SetPlainText(who);
  // The parent is switched, so whatever surrounds the text goes with it when there is nothing to
  // say.
  state->object().parent()->SetActive(!how.empty());
  state->SetText(how);
  about->SetText(FillText("AccountAbout", {where}));
  signIn->SetActive(!isSignedIn);
  signOut->SetActive(isSignedIn);
}

void AccountPopup::OnSignIn() {
  SignIn("profile");
}

void AccountPopup::OnSignOut() {
  // A second tap while the first sign-out is still running does nothing; OnEnabled allows it
  // again.
  if (std::exchange(isLeaving_, true)) return;
  // This bypasses shown_, so the text stays until OnFrame sees a real change.
  state->SetText(AccountStateText(CloudAccount::State::Saving));
  // The popup may be gone by the time the sign-out ends, so the callback holds a Ref and checks
  // it.
  CloudAccount::Instance()->SignOut([self = Ref(this)] {
    if (self) self->OnClose();
  });
}

void AccountPopup::ShowSample() {
  isSample_ = true;
  Fill("Clara", AccountStateText(CloudAccount::State::Saved), "192.168.1.5", true);
}
void AccountPopup::ShowSampleLong() {
  isSample_ = true;
  Fill("Maximiliane von Hohenstein-Waldenburg", AccountStateText(CloudAccount::State::Unreadable),
       "progress.brasswick.some-long-name.example", false);
}
