#pragma once

#include <optional>

#include "base/bus/singletons.h"
#include "results/ordering/asw_post.h"
#include "results/ordering/vrax_model.h"
#include "services/event_params.h"

// In which order a player sees the buttons for more after a song. It counts what players of an experiment do
// from its first use on, and asks a ranking model, draws an order for good, or a new one each time.
class VRAXAnalytics : public MonoSingleton<VRAXAnalytics> {
 public:
  using Order = std::vector<int>;  // numbers of buttons, the best first
  static constexpr int FB_LOGIN_INDEX = 0, Leadboard_INDEX = 4;

  static void Begin();  // at the game's start, for who is in the experiment
  // Answers none for the usual buttons, and nothing at all outside the experiment.
  void GetData(const std::function<void(const std::optional<Order>&)>& result);
  void CountEvent(std::string name, const Orvane::Utils::Params& parameters);
  static void SetBattleModePlay();
  static void SetLeadboardSong_click();
  void Save();
  // The best three by the model's scores, one for each button.
  static Order GetIndexTop3(const std::vector<float>& scores);

  void OnCreated() override;
  void OnPaused(bool paused) override {
    if (paused) Save();
  }
  void OnDisabled() override { Save(); }

 private:
  VRAXModel* Model();  // none outside the experiment
  bool IsOpen();       // a day after it was first asked
  void LogEngagement();
  void SendData();
  void OnCompleteGetDataAws(const std::string& serverData);
  Order DrawOrder();
  Order KeptOrder();

  std::optional<VRAXModel> model_;
  LocalTime timeStart;
  Order indexTop3Item{0, 2};
};
