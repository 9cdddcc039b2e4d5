#pragma once

#include "engine/data/math.h"
#include "game.h"

// A message to the team's chat, from a build that is being tried.
struct SlackAttachment {
  std::string title, text, color;  // "#FF7F00"
  SlackAttachment() = default;
  SlackAttachment(std::string title, std::string text, Colour color)
      : title(std::move(title)), text(std::move(text)), color(GetHex(color)) {}
  static std::string GetHex(Colour color);
};
struct SlackMessage {
  std::string text;
  std::vector<SlackAttachment> attachments;
};

struct SlackWebhook {
  // Nobody hears of an answer, only of a server that can't be reached.
  static Routine IPost(SlackMessage msg);
  static Routine IPost(std::string text, std::string attachmentTitle, std::string attachmentText,
                       Colour attachmentColor);
};
