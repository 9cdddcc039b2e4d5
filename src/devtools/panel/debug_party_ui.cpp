/*
 * Holds a party's JSON while it is edited, and hands it to onSave_ once it parses under the same
 * id.
 */
#include "devtools/panel/debug_party_ui.h"

using LiveOp::PartySystem::Party;
using LiveOp::PartySystem::PartyPtr;

void DebugPartyUI::SetData(const Party& party, OnSave onSave, OnError onError) {
  eventName = party.id;
  jsonField = party.json;
  onSave_ = std::move(onSave);
  onError_ = std::move(onError);
}

// SetData must come first, since it supplies both callbacks and the id to compare with.
void DebugPartyUI::OnSaveClicked() {
  if (jsonField.empty()) return onError_("json data cannot be null");
  const PartyPtr party = Party::ParseFromJSON(jsonField);
  if (!party) return onError_("Save error: it doesn't read as a party, and the log says why");
  if (party->id != eventName) return onError_("Save error: you should've not change id");
  onSave_(party);
}
