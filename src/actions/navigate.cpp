/*
 * Leads the player to a tab of the home screen and on along the rest of a path. ANavigate only
 * reads the path; the work is done by ANavigateCoroutine, which outlives both the action and the
 * screen it began on. That closes the templates, opens home if it isn't there, waits for it and
 * hands the way to its HomeShell. The reactions travel along in NavigateData, wrapped so that
 * calling either one also ends the navigation.
 */
#include "actions/action_questions.h"
#include "actions/actions.h"
#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(Orvane::ActionSystem::ANavigateData) {
  field("path", &Orvane::ActionSystem::ANavigateData::path);
}

namespace Orvane::ActionSystem {
namespace {

constexpr double kLongestWait = 10, kQuietAfter = 2;  // seconds of real time
constexpr Scenes kHome = Scenes::MergeSceneUI_3;

struct Navigating {
  bool is = false;
};

// `segment` is the first part of a path and must match exactly, capitals included; `description`
// is the word for analytics.
struct Tab {
  const char *segment, *description;
  MergeSceneType tab;
};
constexpr Tab kTabs[] = {{"HOME", "home", MergeSceneType::HOME},
                         {"QUEST", "mission", MergeSceneType::QUEST},
                         {"ONLINE", "battle", MergeSceneType::ONLINE},
                         {"DISCOVERY", "discover", MergeSceneType::DISCOVERY}};

// Null while home isn't there yet: the stack, its root or the component in it may each be missing.
HomeShell* FindHome() {
  const auto stack = SSSceneManager::Instance();
  SSRoot* const root = stack ? stack->GetRoot(GetName(kHome)) : nullptr;
  return root ? root->object().GetInChildren<HomeShell>(true) : nullptr;
}

// Lasts as long as the run: the screens that a navigation begins on may go.
class ANavigateCoroutine : public MonoSingleton<ANavigateCoroutine> {
 public:
  void Begin(NavigateData way) {
    const int turn = ++turn_;
    // Stops the delayed call left by the navigation before, which would otherwise clear
    // isNavigating in the middle of this one.
    quiet_.Stop();
    ANavigate::isNavigating() = true;
    AskedByActions().allowOnboardingHints(false);
    // The turn is kept by value, so End can tell whether this navigation is still the latest. The
    // reaction is called without a check because AnyAction::Run passes none that are empty.
    const auto ended = [self = Ref<ANavigateCoroutine>(this), turn](Reaction reaction) -> Reaction {
      return [self, turn, reaction = std::move(reaction)] {
        if (self) self->End(turn);
        reaction();
      };
    };
    way.onSuccess = ended(std::move(way.onSuccess));
    way.onFail = ended(std::move(way.onFail));
    StartRoutine(Go(std::move(way)));
  }

  void OnCreated() override {
    MessageBus::Subscribe(MessageBusType::OnMergeSceneOpened, this, &ANavigateCoroutine::OnHomeOpened);
  }

 private:
  Routine Go(NavigateData way) {
    CloseTemplates();
    const auto scenes = ::Cantrels::SceneManager::Instance();
    if (::Cantrels::SceneManager::FileOf(kHome) != GetName(kHome)) {
      // An older home has the tab at most.
      scenes->OpenScene(kHome, way.mergeScene);
      // Counts as a failure even though the tab was passed on, since nobody follows the rest of
      // the path.
      co_return way.onFail();
    }
    const bool isPresent = scenes->CurrentScene() == kHome;
    if (!isPresent || !FindHome()) {
      // Read before the scene is opened, so that an opening reported during the call to OpenScene
      // is noticed too.
      const int before = openings_;
      if (isPresent) {
        ActionSystemLogs::Log("merge scene is loading wait for open event");
      } else {
        const auto onLoaded = [self = Ref<ANavigateCoroutine>(this)](SSController&) {
          // Out of a song the menu comes first, and then opens home.
          if (self && ::Cantrels::SceneManager::Instance()->CurrentScene() == kHome) ++self->openings_;
        };
        scenes->OpenScene(kHome, MergeSceneType::HOME, false, false, onLoaded);
      }
      // Both onLoaded and OnHomeOpened raise openings_, and the wait only looks for a difference,
      // so it doesn't matter if one opening is counted twice. When the time runs out the routine
      // goes on all the same, and FindHome decides between going in and failing.
      const double latest = Time().GameTime() + kLongestWait;
      const auto hasCome = [this, before, latest] {
        return openings_ != before || Time().GameTime() > latest;
      };
      co_await Until(hasCome);
    }
    if (HomeShell* const home = FindHome()) {
      // Home has to call one of the two reactions, at once or later: without that End never runs,
      // and isNavigating stays true.
      home->Navigate(way);
    } else {
      ActionSystemLogs::Log("null MUI3 ");
      way.onFail();
    }
  }

  // One that ends while a later one is under way changes nothing for that.
  void End(int turn) {
    if (turn != turn_) return;
    AskedByActions().allowOnboardingHints(true);
    // The flag stays up for two more seconds, while onboarding hints are allowed again at once.
    quiet_ = CallLater(kQuietAfter, [] { ANavigate::isNavigating() = false; }, {.owner = this});
  }
  void OnHomeOpened(Message&) { ++openings_; }

  int turn_ = 0, openings_ = 0;
  DelayedCall quiet_;
};

}  // namespace

void CloseTemplates() {
  using quillet::sv2::TypeView;
  for (const TypeView type : {TypeView::SCREEN, TypeView::POPUP, TypeView::OVERLAY})
    SV_Root::Instance()->CloseAllView(type);
}

bool& ANavigate::isNavigating() {
  return PerRun<Navigating>().is;
}

// "DISCOVERY/ALBUM/46" gives the DISCOVERY tab and the paths "ALBUM" and "46". The first part is
// removed even if it names no tab, and startScene then stays NONE, as it does without a param.
// Split has to return at least one part, because front() and erase() rely on it.
ANavigate::Way ANavigate::Parse() const {
  Way way;
  if (!param) return way;
  way.paths = Split(param->path, '/');
  for (const Tab& known : kTabs) {
    if (way.paths.front() == known.segment) way.startScene = known.tab;
  }
  way.paths.erase(way.paths.begin());
  return way;
}

bool ANavigate::CheckParam() const {
  return Parse().startScene != MergeSceneType::NONE;
}

void ANavigate::Execute(const Reaction& success, const Reaction& fail) {
  const Way way = Parse();
  // A path without a known tab fails here, before any screen is closed or a running navigation
  // loses its turn.
  if (way.startScene == MergeSceneType::NONE) {
    ActionSystemLogs::Log("invalid param ");
    return fail();
  }
  ANavigateCoroutine::Instance()->Begin({way.startScene, way.paths, success, fail});
}

// "DISCOVERY/ALBUM" becomes "discover.album_all" and "DISCOVERY/ALBUM/46" becomes
// "discover.album_single". Whatever follows HOME or ONLINE only adds ".song" or ".cm", and QUEST
// is "mission" with or without more. An unknown tab gives an empty text.
std::string ANavigate::Description() const {
  const auto [tab, paths] = Parse();
  std::string text;
  for (const Tab& known : kTabs) {
    if (tab == known.tab) text = known.description;
  }
  if (paths.empty()) return text;
  if (tab == MergeSceneType::ONLINE) return text + ".cm";
  if (tab == MergeSceneType::HOME) return text + ".song";
  if (tab != MergeSceneType::DISCOVERY) return text;
  for (const auto& [segment, name] : {std::pair("ALBUM", ".album"), std::pair("GENRE", ".genre"),
                                      std::pair("ARTIST", ".artist"), std::pair("PLAYLIST", ".playlists")}) {
    if (paths.front() == segment) return text + name + (paths.size() > 1 ? "_single" : "_all");
  }
  return text;
}

}  // namespace Orvane::ActionSystem
