#pragma once

#include "base/bus/message_bus.h"
#include "cards/price_tag.h"
#include "cards/song_cover.h"
#include "cards/song_purchase.h"
#include "engine/ui/controls.h"
#include "missions/daily/daily_quest.h"
#include "playerdata/profile_neighbours.h"
#include "rewards/reward_flight.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

enum class RewardVideoResult : int32_t;

// One of today's quests: its way, what it brings, and a button that leads to a song for it or collects that.
class AchivementItem : public Component {
  DESCRIBED;

 public:
  std::function<void()> OnTrainingQuest = [] {};  // before the player is sent to play
  Ref<RewardFlight> flight;                       // takes diamonds to their counter
  bool isCurrent = true;                          // plays count for this one, and not for others

  void ResetUI(const QuestElementModel& data, int index);
  void setProgress(float progress) { imgFillProgress->SetSilently(std::clamp(progress, 0.0f, 1.0f)); }
  void RefreshState();
  void OffABLogic();  // how it looked before there were songs among them
  void ClaimQuest();  // its button

  const QuestElementModel& Quest() const { return qModel; }

 private:
  void ShowSong();
  std::string ButtonState() const;
  void GoToPlay();
  void GoToSong();
  void PlayOneOf(const std::vector<SongRow>& songs);
  void Play(const SongRow& song);
  void Buy();
  void AskForVideo();
  void OnVideo(RewardVideoResult result);
  void ProgressDataClaimed();

  Ref<TextOrv> lbTitle, lbEXPReward, lbRubyReward, lbProgress;
  Ref<SceneObject> progressGroup;
  Ref<Slider> imgFillProgress;
  Ref<SceneObject> lockState, inRunningState, finishState, claimedState, RubyObj;
  Ref<VisualState> stateOnOffAb;   // an ordinary quest, one with a song, or the older look
  Ref<VisualState> stateAbOp1;     // how far it is
  Ref<VisualState> songPlayBtnVS;  // what the button does
  Ref<VisualState> kind;           // the picture for what counts
  Ref<SongCover> songCover;
  Ref<MoveTextBox> songTitle, singerName;
  Ref<TextOrv> songDescription;
  Ref<PriceTag> btnText;

  ConfigDailyQuest::Row quest;
  QuestElementModel qModel;
  int m_index = 0;
  SongRow song_;     // of a quest that names one
  SongPrice price_;  // that the player sees
};
