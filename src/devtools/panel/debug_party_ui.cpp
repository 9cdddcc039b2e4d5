#include "devtools/panel/debug_party_ui.h"

#include "devtools/console/layout.h"
#include "devtools/panel/tool_pages.h"
#include "engine/input/clipboard.h"
#include "liveops/party/party_manager.h"

using Framework::Layout;
using LiveOp::PartySystem::Party;
using LiveOp::PartySystem::PartyManager;
using LiveOp::PartySystem::PartyPtr;

void DebugPartyUI::SetData(const Party& party, OnSave onSave, OnError onError) {
  eventName = party.id;
  jsonField = party.json;
  onSave_ = std::move(onSave);
  onError_ = std::move(onError);
}

void DebugPartyUI::OnSaveClicked() {
  if (jsonField.empty()) return onError_("json data cannot be null");
  const PartyPtr party = Party::ParseFromJSON(jsonField);
  if (!party) return onError_("Save error: it doesn't read as a party, and the log says why");
  if (party->id != eventName) return onError_("Save error: you should've not change id");
  onSave_(party);
}

namespace {

void ShowPartyToEdit(const Party& party) {
  Layout::Title(party.id);
  const Ref<Label> text = Layout::Text(party.json);
  DebugPartyUI editor;
  editor.SetData(
      party,
      [text](const PartyPtr& edited) {
        PartyManager::Instance()->SaveEditedParty(edited->id, edited->json);
        if (text) text->SetPlainText(edited->json + "\nFrom the next start on.");
      },
      [text](const std::string& message) {
        if (text) text->SetPlainText(message);
      });
  const Layout::Horizontal row;
  Layout::Button("Copy, to edit it", [json = party.json] {
    SetClipboard(json);
    return std::string("Copied");
  });
  Layout::Button("Paste and save", [editor]() mutable {
    editor.jsonField = Clipboard();
    editor.OnSaveClicked();
  });
}

void BuildPartiesPage() {
  PartyManager& manager = *PartyManager::Instance();
  Layout::Row(
      "Edited ones count, in developer mode", [&manager] { return std::string(manager.CheatEnabled() ? "ON" : "OFF"); },
      [&manager] { manager.SetCheatEnabled(!manager.CheatEnabled()); });
  if (manager.parties.empty()) Layout::Text("There is no party.");
  for (const PartyPtr& party : manager.parties) ShowPartyToEdit(*party);
}

[[maybe_unused]] const bool hasPartiesPage =
    AddToolPage({"Parties", "Their files, to be edited", BuildPartiesPage});

}  // namespace
