/*
 * Runs the popup in which a player names a missing song. OnSet empties both fields, puts the hint
 * back and logs the impression. The request button either turns the hints into red refusals and
 * leaves the popup open, or logs the two texts, closes the popup, announces that it is done and
 * shows a toast.
 */
#include "discovery/items/request_song_popup_handler.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(Orvane::RequestSongPopupHandler) {
  using Popup = Orvane::RequestSongPopupHandler;
  base<SVView>();
  field("requestSongNameField", &Popup::requestSongNameField).Required();
  field("requestArtistField", &Popup::requestArtistField).Required();
  field("subSongNameLbl", &Popup::subSongNameLbl).Required();
  field("subArtistLbl", &Popup::subArtistLbl).Required();
  method("OnRequestBtnClicked", &Popup::OnRequestBtnClicked);
  method("OnCloseButtonClicked", &Popup::OnCloseButtonClicked);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace Orvane {

constexpr Colour kHintColour{0xA7 / 255.0f, 0x9F / 255.0f, 0xC9 / 255.0f}, kRefusedColour{1, 0, 0};

void RequestSongPopupHandler::OnSet(const Any& given) {
  SVView::OnSet(given);
  requestSongNameField->SetText("");
  requestArtistField->SetText("");
  ShowHints(Localization::Get("RequestHint"), "", kHintColour);
  AnalyticsHelper::Instance().LogSongRequestPopupImpression();
}

void RequestSongPopupHandler::ShowHints(std::string_view song, std::string_view artist, Colour colour) {
  subSongNameLbl->SetText(song);
  subArtistLbl->SetText(artist);
  // Both labels take one colour, so a refusal reddens the two together, and the next OnSet has to
  // give the hint colour back.
  subSongNameLbl->colour = subArtistLbl->colour = colour;
}

// Only a field without a single character counts as empty, so one space is enough to pass.
bool RequestSongPopupHandler::ValidateRequest() const {
  return !requestSongNameField->Text().empty() || !requestArtistField->Text().empty();
}

void RequestSongPopupHandler::RefuseEmpty() {
  ShowHints(Localization::Get("RequestNoSong"), Localization::Get("RequestNoArtist"), kRefusedColour);
}

void RequestSongPopupHandler::OnRequestBtnClicked() {
  // A refused request is neither logged nor announced, and what the player typed stays in the
  // fields.
  if (!ValidateRequest()) return RefuseEmpty();
  AnalyticsHelper::Instance().LogSongRequest(requestSongNameField->Text(), requestArtistField->Text());
  OnClose();
  MessageBus::Announce(Message(MessageBusType::DoneShowRequestSongPopup));
  Playlist::UI::ToastMessage::ShowText(Localization::Get("RequestSent"), 0.25f);
}

void RequestSongPopupHandler::ShowSample() {
  ShowHints(Localization::Get("RequestHint"), "", kHintColour);
}
// Calls the refusal directly, without validation, so a long name and both refusals are seen at the
// same time.
void RequestSongPopupHandler::ShowSampleLong() {
  requestSongNameField->SetText("Twelve variations on Ah! vous dirai-je, maman, for four hands");
  RefuseEmpty();
}

}  // namespace Orvane
