/*
 * Shows the standings of a match as plain text over the field, one line per player. Setup opens
 * the panel and may be called again; RefreshUI rebuilds the text from the room, and OnFinish turns
 * the title into the final place. WatchOthers hides the panel by a bus message, not directly, so
 * that the match screen switches result and field together.
 */
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/sample_texts.h"
#include "online/match/match_result.h"
#include "online/match/player_in_game.h"
#include "ui/text/fill_text.h"

using namespace Mutiplayer;

// Who stands where, as a message over the field. Its OK leads home.
class MatchResultMessage : public MatchResult {
  DESCRIBED;

 public:
  void Setup() override {
    // Only the first time, so that a repeat leaves the title alone.
    if (!isSetup_) title->SetText(Localization::Get("191"));
    isSetup_ = true;
    object().SetActive(true);
    RefreshUI();
  }
  void RefreshUI() override;
  void OnFinish(int position) override;
  bool IsSetup() const override { return isSetup_; }
  bool CanBack() const override { return true; }
  void WatchOthers();
  void ShowSample();

 private:
  bool isSetup_ = false, isOver_ = false;
  Ref<TextOrv> title, list;
  Ref<SceneObject> watch;
  Ref<PlayerInGameController> places;
};

DESCRIBE(MatchResultMessage) {
  field("title", &MatchResultMessage::title).Required();
  field("list", &MatchResultMessage::list).Required();
  field("watch", &MatchResultMessage::watch).Required();
  // Not required: ShowSample takes its absence as the sign that no match is behind the panel.
  field("places", &MatchResultMessage::places);
  method("CloseResult", &MatchResultMessage::CloseResult);
  method("ShowSample", &MatchResultMessage::ShowSample);
  method("WatchOthers", &MatchResultMessage::WatchOthers);
}

void MatchResultMessage::RefreshUI() {
  if (!places->Room()) return;
  std::string text;
  bool isWatchable = false;
  for (const auto& player : places->Room()->list_player_view) {
    const bool isMine = player->sid == places->Sid();
    if (!text.empty()) text += '\n';
    text += std::to_string(player->rank) + "   " + (isMine ? Localization::Get("You") : player->user_name) +
            "   " + std::to_string(player->score);
    // One other player still running is enough; oneself doesn't count.
    isWatchable |= !isMine && player->status == int(PLAYER_VIEW_STATUS::RUNNING);
  }
  list->SetPlainText(text);
  watch->SetActive(!isOver_ && isWatchable &&
                   ABTestManager::Instance()->ABTestNextEvolution().isUsingSpectator);
}

void MatchResultMessage::OnFinish(int position) {
  // Set before Setup, whose RefreshUI reads it to hide the watch button. Setup in turn comes
  // before the title, which it may set itself. Position 0 reads as place 1.
  isOver_ = true;
  Setup();
  title->SetText(FillText("MatchPlace", {std::to_string(position + 1)}));
}

void MatchResultMessage::WatchOthers() {
  if (places->WatchFirst(true)) MessageBus::Announce(Message(MessageBusType::HideOnlineResult, true));
}

void MatchResultMessage::ShowSample() {
  if (places) return;  // on its screen a match fills it
  title->SetText(Localization::Get("191"));
  list->SetPlainText("1   Clara   1204\n2   Maurice   1180\n3   " + SampleTexts::Long().substr(0, 40) +
                     "   96\n4   Béla   12");
}
