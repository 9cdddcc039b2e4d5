/*
 * Moves the clock that parties go by, and builds the tool page around it. TextsOf turns a time
 * into six texts, Corrected puts a typed one right, and Apply joins them into a date and gives
 * PartyManager the distance from its own clock as a signed span. The page is written from
 * PartyManager's state, so buttons that change that state ask for a rebuild afterwards. Between
 * rebuilds only PartiesPage remembers what the tester has chosen.
 */
#include "devtools/pages/gm_party_tool.h"

#include <cstdio>

#include "config/files/game_setting_initial.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/panel/debug_party_ui.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/colour.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "liveops/party/party_manager.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

using Framework::Layout;
using LiveOp::PartySystem::PartyConditionChecker;
using LiveOp::PartySystem::PartyManager;
using LiveOp::PartySystem::PartyPtr;

namespace {

constexpr int64_t kTicksPerHour = 3600 * kTicksPerSecond;

template <class... Values>
std::string Written(const char* format, Values... values) {
  // A longer text would be cut at 63 characters, not written past the end. The longest here is a
  // span, which stays well below that.
  char text[64];
  std::snprintf(text, sizeof text, format, values...);
  return text;
}

// Local ticks less those of the same moment in universal time, so zones east of it are positive:
// +05:30 gives 19800 seconds' worth of ticks.
int64_t ZoneOf(LocalTime time) {
  return time.ticks - Time().ToUtc(time).ticks;
}

// As the party's clock keeps it.
std::string WrittenSpan(int64_t ticks) {
  // The sign is taken off first, or each part of a negative span would carry its own. Minus 93784
  // seconds becomes "-1.02:03:04.0000000". Seven digits of fraction presuppose ten million ticks
  // in a second.
  const int64_t seconds = std::abs(ticks) / kTicksPerSecond;
  return Written("%s%lld.%02lld:%02lld:%02lld.%07lld", ticks < 0 ? "-" : "", (long long)(seconds / 86400),
                 (long long)(seconds / 3600 % 24), (long long)(seconds / 60 % 60), (long long)(seconds % 60),
                 (long long)(std::abs(ticks) % kTicksPerSecond));
}

}  // namespace

// The offset's width of three includes its sign, as in "+01". The division drops part hours
// towards zero, so +05:30 reads "+05" and -03:30 reads "-03"; Apply makes up for that when the
// field is left alone.
GM_PartyTool::TimeTexts GM_PartyTool::TextsOf(LocalTime time) {
  const DateParts date = time.Parts();
  return {Written("%04d", date.year),   Written("%02d", date.month),
          Written("%02d", date.day),    Written("%02d", date.hour),
          Written("%02d", date.minute), Written("%+03d", int(ZoneOf(time) / kTicksPerHour))};
}

// Gives back padded text for whatever was typed, since Apply puts the pieces into a date of fixed
// width. Field 0 is the year, 5 the offset, and 1 to 4 share a table of ranges; no other index is
// allowed.
std::string GM_PartyTool::Corrected(size_t field, const std::string& typed) {
  std::string_view text = Trim(typed);
  if (field == 0) {
    // The year isn't clamped: what is unreadable or outside 2023 to 9999 becomes 2023, so 12000
    // doesn't end up as 9999.
    const auto year = ParseInt(text);
    return Written("%04d", year && *year > 2022 && *year < 10000 ? int(*year) : 2023);
  }
  if (field == 5) {
    const bool isBehind = text.starts_with("-") || text.starts_with("−");
    // Without a digit the search gives npos, which substr would throw on; the size gives an empty
    // piece instead, and so hour 0. "-7" becomes "-07", and "+14" becomes "+12".
    const size_t digits = std::min(text.find_first_of("0123456789"), text.size());
    const int64_t hours = std::clamp<int64_t>(ParseInt(text.substr(digits)).value_or(0), 0, 12);
    return (isBehind ? "-" : "+") + Written("%02d", int(hours));
  }
  // Unreadable text becomes the least value, and an hour of 45 becomes 23. The day may be 31 in
  // any month here; whether that month has it shows only when Apply parses the whole date.
  constexpr std::pair<int, int> kRanges[] = {{1, 12}, {1, 31}, {0, 23}, {0, 59}};
  const auto& [least, most] = kRanges[field - 1];
  return Written("%02d", int(std::clamp<int64_t>(ParseInt(text).value_or(least), least, most)));
}

std::string GM_PartyTool::Apply(const TimeTexts& texts) {
  const auto& [year, month, day, hour, minute, offset] = texts;
  // Makes, for example, "2026-12-24T18:05:00+01:00". Seconds are zero, so the clock is always set
  // to a full minute.
  const auto date =
      ParseDate(year + "-" + month + "-" + day + "T" + hour + ":" + minute + ":00" + offset + ":00");
  if (!date)
    return "cant convert date: " + FillText(FMT_SAVE_DATE, {month, year, day, hour, minute, offset}) +
           ", exception: there is no such day";
  PartyManager& parties = *PartyManager::Instance();
  // Read while the old span still counts, because the offset on the page was written from that
  // same clock and is compared with it below.
  const LocalTime now = parties.CurrentTime();
  // The field has whole hours; who leaves it alone means the device's zone, with its half hour.
  const int64_t zone = offset == TextsOf(now)[5] ? ZoneOf(now) : date->offsetTicks;
  const LocalTime wanted = Time().ToLocal(UtcTime{date->ticks - zone});
  // The old span is reset before the new one is measured, since CurrentTime includes it. With 2
  // hours in force and a wish for 5 hours ahead, the difference would otherwise come out as 3.
  parties.SetFakeTime("");
  parties.SetFakeTime(WrittenSpan(wanted.ticks - parties.CurrentTime().ticks));
  preferences().Save();
  return "";
}

std::string GM_PartyTool::ClockLine() {
  const PartyManager& parties = *PartyManager::Instance();
  const auto [year, month, day, hour, minute, offset] = TextsOf(parties.CurrentTime());
  return FillText(parties.CheatEnabled() ? FMT_FAKE_TIME : FMT_SERVER_TIME,
                  {day + "/" + month + "/" + year + " " + hour + ":" + minute + " " + offset});
}

// ---- Its page

namespace {

struct PartiesPage {
  bool isActiveOnly = false;
  std::string edited;  // the party whose file is open, or ""
};

// The status is read only after the condition has been checked again, so asking also updates the
// party.
bool IsPartyOn(const PartyPtr& party) {
  party->CheckCondition();
  return party->GetConditionStatus() == PartyConditionChecker::Status::Success;
}

void ShowClockFields(const GM_PartyTool::TimeTexts& texts) {
  constexpr const char* kNames[] = {"Year", "Month", "Day", "Hour", "Minute", "Zone"};
  std::vector<Ref<InputField>> fields;
  // What nobody has changed stays, such as a zone beyond those that can be typed.
  const auto read = [texts](size_t field, const std::string& typed) {
    // A zone of "+13" passes untouched, where Corrected would make it "+12". The texts are copied
    // into the function because it lives on in the handlers after this one has returned.
    return typed == texts[field] ? typed : GM_PartyTool::Corrected(field, typed);
  };
  for (const size_t first : {0, 3}) {
    const Layout::Horizontal row;
    for (size_t i = first; i < first + 3; ++i) {
      const Layout::Vertical column;
      Layout::Text(kNames[i]);
      InputField& field = Layout::Field("", texts[i]);
      fields.emplace_back(field);
      field.submitted.Add(&field,
                          [&field, i, read](const std::string& text) { field.SetSilently(read(i, text)); });
    }
  }
  // Each field is read and corrected again here, since a press needn't be preceded by a submitted
  // text.
  PagePieces::MainButton("Apply", [fields, read] {
    GM_PartyTool::TimeTexts typed;
    for (size_t i = 0; i < fields.size(); ++i) typed[i] = read(i, fields[i]->Text());
    const std::string fault = GM_PartyTool::Apply(typed);
    if (!fault.empty()) Orvane::Playlist::UI::ToastMessage::ShowText(fault, 3);
    TellInPanel(fault.empty() ? GM_PartyTool::ClockLine() : fault);
    CallLater(0, RefreshToolPage);
  });
}

// The editor is copied into the Save button and gets the field's text only when pressed. Its two
// callbacks cover both outcomes: save for an edited party, the other for a fault.
void ShowPartyFile(const PartyPtr& party) {
  const Ref<InputField> field = PagePieces::LongField("Its file. The id stays.", party->json);
  DebugPartyUI editor;
  const auto save = [](const PartyPtr& edited) {
    PartyManager& parties = *PartyManager::Instance();
    // The edited party takes its predecessor's place in the running list, found by id. Where no
    // such id is listed nothing is added, but the file is saved all the same.
    const auto old = std::ranges::find(parties.parties, edited->id, &LiveOp::PartySystem::Party::id);
    if (old != parties.parties.end()) *old = edited;
    parties.SaveEditedParty(edited->id, edited->json);
    TellInPanel("Saved: from the next start on it takes the place of the other, while the clock is yours");
    CallLater(0, RefreshToolPage);
  };
  editor.SetData(*party, save, [](const std::string& fault) {
    Orvane::Playlist::UI::ToastMessage::ShowText(fault, 3);
    TellInPanel(fault);
  });
  Layout::Button("Save", [editor, field]() mutable {
    editor.jsonField = field->Text();
    editor.OnSaveClicked();
  });
}

void ShowParties(PartiesPage& page, const std::vector<PartyPtr>& all) {
  const auto active = size_t(std::ranges::count_if(all, IsPartyOn));
  // The page is held by reference, which works because it is kept per run and outlasts the
  // buttons.
  const auto show = [&page](bool isActiveOnly) {
    return [&page, isActiveOnly] {
      page.isActiveOnly = isActiveOnly;
      CallLater(0, RefreshToolPage);
    };
  };
  {
    const Layout::Horizontal row;
    Layout::Button(FillText(GM_PartyTool::FMT_PARTY_ACTIVE, {std::to_string(active)}), show(true));
    Layout::Button(FillText(GM_PartyTool::FMT_PARTY_ALL, {std::to_string(all.size())}), show(false));
  }
  if (page.isActiveOnly ? active == 0 : all.empty()) Layout::Text("There is no party.");
  for (const PartyPtr& party : all) {
    // Taken once for each writing of the page: the row goes on showing this state until the page
    // is written anew.
    const bool isOn = IsPartyOn(party);
    if (page.isActiveOnly && !isOn) continue;
    Layout::Row(
        party->id, [isOn] { return std::string(isOn ? "• on" : "off"); },
        [&page, id = party->id] {
          // A second touch closes the file. As only one id is kept, opening one party closes the
          // other.
          page.edited = page.edited == id ? "" : id;
          CallLater(0, RefreshToolPage);
        });
    if (party->id == page.edited) ShowPartyFile(party);
  }
}

void BuildPartiesPage() {
  if (!PartyManager::Instance())
    return void(Layout::Text("The game hasn't begun, and nobody knows of parties."));
  PartyManager& parties = *PartyManager::Instance();
  const bool isFake = parties.CheatEnabled();
  const auto turn = [&parties](bool isOn) {
    return [&parties, isOn] {
      parties.SetCheatEnabled(isOn);
      CallLater(0, RefreshToolPage);
    };
  };
  if (isFake)
    PagePieces::WhatIsOn("The clock is yours, and so are edited parties", "Take them out", turn(false));
  Label& clock = *Layout::Piece("devtools/Clock").Get<Label>();
  clock.SetPlainText(GM_PartyTool::ClockLine());
  if (isFake) clock.colour = *ParseColour("#FFC857");
  // Developer mode is needed only to turn the fake clock on. One that is already on can still be
  // set or taken out without it.
  if (!GameSettingInitial::Instance()->bDevMode)
    Layout::Text("The clock can be moved in developer mode only.");
  else if (!isFake) Layout::Button("Move the clock", turn(true));
  if (isFake) ShowClockFields(GM_PartyTool::TextsOf(parties.CurrentTime()));
  Layout::Button("Refresh", RefreshToolPage);
  ShowParties(PerRun<PartiesPage>(), parties.parties);
}

// Runs when the program loads, long before there may be a PartyManager, so the note asks for it
// each time and is empty without one. The note is added only if adding the page succeeded.
[[maybe_unused]] const bool hasPartiesPage =
    AddToolPage({"Parties", "Their clock and their files", BuildPartiesPage}) &&
    AddPanelNote({[] {
                    const Ref<PartyManager> parties = PartyManager::Instance();
                    return std::string(parties && parties->CheatEnabled() ? "Parties' clock" : "");
                  },
                  "Parties"});

}  // namespace
