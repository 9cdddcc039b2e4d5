/*
 * Posts a message as JSON to the address in the setting teamChatUrl, and lays out the page that
 * tries it. The page's buttons build a routine through one of the IPost overloads, and the page's
 * component runs it. The longer overload only puts an attachment together and hands on to the
 * shorter, which sends and waits.
 */
#include "devtools/samples/slack_webhook.h"

#include "devtools/samples/sample_desk.h"
#include "engine/data/describe.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"

DESCRIBE(SlackAttachment) {
  field("title", &SlackAttachment::title);
  field("text", &SlackAttachment::text);
  field("color", &SlackAttachment::color);
}
DESCRIBE(SlackMessage) {
  field("text", &SlackMessage::text);
  field("attachments", &SlackMessage::attachments);
}

// Takes parts from 0 to 1 and cuts fractions off: 0.5 * 255 is 127.5, which becomes 7F. Alpha is
// left out.
std::string SlackAttachment::GetHex(Colour color) {
  char text[32];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", int(color.r * 255), int(color.g * 255),
                int(color.b * 255));
  return text;
}

Routine SlackWebhook::IPost(SlackMessage msg) {
  co_await NextFrame();
  const auto request = SendHttp(PostJson(Setting("teamChatUrl"), WriteJson(msg).Dump()));
  co_await Until(request);
  // A Status error means that the server did answer, so it isn't logged.
  if (request->error() != HttpError::None && request->error() != HttpError::Status)
    SampleLog(request->errorText(), LogLevel::Warning);
}

Routine SlackWebhook::IPost(std::string text, std::string attachmentTitle, std::string attachmentText,
                            Colour attachmentColor) {
  SlackMessage message{std::move(text), {}};
  message.attachments.emplace_back(std::move(attachmentTitle), std::move(attachmentText), attachmentColor);
  return IPost(std::move(message));
}

// Of the page: its routines end with it.
class TeamMessages : public Component {};

void LayTeamMessage(SampleDesk& desk) {
  Component& page = desk.Add<TeamMessages>();
  InputField& text = desk.Type("A message");
  const auto words = [&text] { return text.Text().empty() ? "A test message" : text.Text(); };
  const auto send = [&page](Routine post) {
    // The setting is read at each press. Without an address the routine is dropped and a warning
    // is logged instead.
    if (Setting("teamChatUrl").empty())
      return SampleLog("No teamChatUrl is set: tools/arena gives its players one.", LogLevel::Warning);
    page.StartRoutine(std::move(post));
  };
  desk.Press("Send it", [=] { send(SlackWebhook::IPost({words(), {}})); });
  desk.Press("Send with colour", [=] {
    send(SlackWebhook::IPost(words(), "Samples", "With an orange edge", {1, 0.5f, 0}));
  });
}
