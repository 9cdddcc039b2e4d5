#pragma once

#include "online/net/battle_records.h"
#include "rankings/pictures/player_portrait.h"
#include "ui/text/text_orv.h"

// One line in the history of a chat. Of each pair the first is for the player's own lines, the second for
// others'.
class ChatContentItem : public Component {
 public:
  std::vector<Ref<SceneObject>> whoObj;
  std::vector<Ref<TextOrv>> contentChat;
  std::vector<Ref<Image>> contentChatBoder;
  Ref<PlayerPortrait> avatar;
  Ref<TextOrv> userChatName;
  float maxWidth = 320;
  Vec2 posTextChat{-17, 0};  // of the text from the edge of its bubble

  void Show(const Mutiplayer::ServerPlayerView& who, const std::string& text, bool isMine);
};
