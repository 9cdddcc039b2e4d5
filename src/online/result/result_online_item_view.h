#pragma once

#include "engine/ui/controls.h"
#include "online/net/battle_records.h"
#include "online/result/result_song_shard_component.h"
#include "rankings/pictures/player_portrait.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

// A player on the result of a battle. The row stays that player's, and moves to the place that they have.
class ResultOnlineItemView : public Component {
  DESCRIBED;

 public:
  using Player = std::shared_ptr<Mutiplayer::ServerPlayerView>;

  Event<const Player&> watching;  // the player wants to see that one

  void SetIndex(int place);  // from 1
  // While the battle goes on. Who it is, is drawn once.
  void RefreshItem(const std::string& ownSid, const Player& player);
  // How it ended for them. `points` is what their place brings in the season.
  void ShowRubyResult(const Player& player, size_t players, int points);
  bool OffersSignIn() const { return loginObj->IsActive(); }
  // Whether the own row does, once the battle ends like this.
  static bool WillOfferSignIn(const Mutiplayer::ServerPlayerView& own, int points);
  void ShowSignedIn();  // the player's own row, once they have an account

  void StandAt(float y, bool isRising);
  void ComeToRest(float delay);  // with light on the first one

  const Player& M_player() const { return m_player; }
  bool IsMe() const { return isMe; }
  int ShownScore() const { return cacheScore; }
  ResultSongShardComponent& Shards() const { return *shards; }

  void ViewPlayer() { watching(m_player); }
  void SignInHere();
  void OnFrame() override;

 private:
  void SetScore(int score);
  void UpdateStatus(const Mutiplayer::ServerPlayerView& player);
  void SetState(const char* state);
  void ShowButton(SceneObject& button, bool shown);
  void ShowWho(const Mutiplayer::ServerPlayerView& player);

  Ref<TextOrv> lbScore, lbIndex, rank, lbCupShow;
  Ref<MoveTextBox> lbName;
  Ref<PlayerPortrait> portrait;
  Ref<VisualState> statusVS;  // "Top", "Running", "Die", "Out", "Placed", "Normal"
  Ref<SceneObject> loginObj, cupObj, noPoints, viewMeBtn, mine;
  Ref<SceneObject> figures;  // score and points, beside the button
  Ref<Image> flash, sweep;   // light on the first, and along the player's own row
  Ref<ResultSongShardComponent> shards;

  Player m_player;
  int index = 0;
  bool isMe = false;
  int cacheScore = INT_MIN, cacheStatus = INT_MIN;
  float shownScore_ = 0, scoreStep_ = 0;  // on its way to the other, by so much a second
  int writtenScore_ = INT_MIN;
  bool isPlaced_ = false;
};
