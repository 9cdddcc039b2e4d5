/*
 * Puts the text that a battle message is opened with into its label; data that holds no string
 * gives an empty label.
 */
#include "online/lobby/message_online.h"

#include "config/text/localization.h"
#include "navigation/messages/sample_texts.h"

DESCRIBE(MessageOnline) {
  base<SVView>();
  field("lbCommand", &MessageOnline::lbCommand).Required();
  method("ShowSample", &MessageOnline::ShowSample);
  method("ShowSampleLong", &MessageOnline::ShowSampleLong);
}

void MessageOnline::OnSet(const Any& data) {
  lbCommand->SetText(data.Or(std::string()));
}

void MessageOnline::ShowSample() {
  OnSet(Localization::Get("193"));
}
void MessageOnline::ShowSampleLong() {
  OnSet(SampleTexts::Long());
}
