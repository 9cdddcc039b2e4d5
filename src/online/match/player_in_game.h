#pragma once

#include <array>

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "online/match/emotions.h"
#include "online/match/spectator_mode.h"
#include "online/match/waiting_panel.h"
#include "online/net/client_handler.h"
#include "rankings/pictures/player_portrait.h"
#include "ui/text/text_orv.h"

// The place of one player above the lanes: who it is, the position and the score.
class PlayerInGame : public Component {
  DESCRIBED;

 public:
  using Player = std::shared_ptr<Mutiplayer::ServerPlayerView>;

  void Refresh(const std::string& ownSid, const Player& player);
  // A picture that is there moves along with its player.
  struct Face {
    Ref<PlayerPortrait> portrait;
    Player player;
  };
  const Face& face() const { return face_; }
  void TakeFace(const Face& face);
  void SetupRankImg(int place);  // from 0
  // What stands here comes from there, measured from this place; the one who rises lies in front.
  void ComeFrom(float x, bool rises);
  float Shift() const { return shift_; }  // of what stands here, on its way
  void ShowEmoticon(EmotionType type);
  void ShowPassEmotion(EmotionType type);
  void ViewPlayer();
  const Player& player() const { return m_player; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void UpdateStatus();
  void ShowSpectator();
  void Move(float x);
  void OnStopEmotes(Message&) { isStopEmotes = true; }

  Ref<TextOrv> position, score, rank;  // the last one is that of the season
  Ref<Image> rankImg, flash;
  std::vector<Ref<Sprite>> rankSprite;                    // by position
  Ref<SceneObject> content, frame, die, viewMeBtn, mine;  // a rim for the player's own place
  std::vector<Ref<SceneObject>> spectatorSprite;  // another one who plays, the watched one, one who is out
  Ref<EmotionComponent> emotionComp;
  Ref<EmotionGFXComponent> emotionGfxComp;

  Player m_player;
  Face face_;
  std::optional<EmotionSystem> emotions_;
  bool isStopEmotes = false;
  int shownScore_ = -1, shownRank_ = -1;
  float from_ = 0, shift_ = 0, way_ = 1;  // the last one is the share of the time since then
};

// The places of all players, in the room's order. It chooses another player to watch when the watched one is
// out.
class PlayerInGameController : public Mutiplayer::ClientHandler {
  DESCRIBED;

 public:
  void Setup();                                   // once, when the match begins
  void TakePlaces(WaittingPanelControll& cards);  // the same, and they come from there
  void Refresh();
  void OnRoomEmo(const std::string& sid, int emotion) override;
  void Show(bool shown);
  void BringToFront();  // for who watches: places can be pressed
  // Who is first of those who still play; `now`, or when the field is next shown. False: nobody does.
  bool WatchFirst(bool now);
  const std::vector<Ref<PlayerInGame>>& places() const { return listItem; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnFakeDie(Message&);
  void LayOut();
  void FollowWatched();

  std::vector<Ref<PlayerInGame>> listItem;
  Ref<Canvas> canvas;
  Ref<CanvasGroup> group;
  float laneWidth = 0;  // where no GamePlayCore tells it

  struct Seen {
    std::string sid;
    int rank = 0;  // 0: none yet
  };
  std::vector<Seen> LastRank;  // in the places' order
  int numUserDie = 0;
  std::string fakedDeath_;  // of whom the field has been told
};
