#pragma once

#include "engine/ui/controls.h"
#include "rankings/friends/facebook_result_controller.h"
#include "results/presentation/result_pieces.h"

// On the line below a result's score, over either presentation: the place in the song, which opens its board,
// the sign for sharing, and the player's friends.
class ResultStanding : public Component {
 public:
  Ref<SceneObject> line, trophy, share;
  Ref<SceneObject> signIn;  // an invitation, for developers
  Ref<TextOrv> place;
  Ref<FacebookResultController> friends;

  // A new player's first result has none of it. `header` is the presentation that it lies over.
  void ShowRun(std::shared_ptr<const RunResult> run, const NewResultScrollAnim& header, bool isFirst);
  void Present();  // all has rung
  void Follow(float scrolled);

  void ShowLeaderBoard();
  void Share();

  void OnCreated() override;
  void OnEnabled() override;
  void ShowSample(const std::string& its, bool isLong);

 private:
  void ShowPlace();
  void ShowFriends();
  void OnFriends(Message&);
  void OnShared(Message&);
  void OnAccount(Message&);

  std::shared_ptr<const RunResult> run_;
  Ref<SceneObject> best_;  // the line that friends take
  bool isPresented_ = false;
};
