/*
 * Builds the rows, buttons and text windows that tool pages share, out of Layout and ready-made
 * pieces. Each call adds to the page being written at that moment, so the order of calls is the
 * order on the screen. LongText makes the window that ShowLines then fills.
 */
#include "devtools/pages/page_pieces.h"

#include "devtools/console/layout.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/colour.h"
#include "engine/data/text.h"
#include "engine/input/clipboard.h"

using Framework::Layout;

// The gold colour lasts as long as the local object, so it ends with this row.
void PagePieces::WhatIsOn(const std::string& text, const std::string& wayBack,
                          std::function<void()> takeOut) {
  const Layout::SetColor gold(*ParseColour("#FFC857"));
  Layout::Row(
      text, [wayBack] { return wayBack; }, std::move(takeOut));
}

void PagePieces::CopyAndClear(const Ref<InputField>& field, const char* copied, const char* cleared) {
  Layout::Button("Copy", [=] {
    SetClipboard(field->Text());
    TellInPanel(copied);
  });
  Layout::Button("Clear", [=] {
    field->SetText("");
    TellInPanel(cleared);
  });
}

RecyclingList& PagePieces::LongText(float above) {
  constexpr float kLeast = 300;
  SceneObject& window = Layout::Piece("devtools/Lines");
  // Of a panel 900 high with 250 above, 650 are left; with 700 above it would be 200, and the
  // least height of 300 is used.
  const float room = RectOf(GMTool::Instance()->Panel().scroll->object()).Height() - above;
  RectOf(window).SetHeight(std::max(room, kLeast));
  return *window.Get<RecyclingList>();
}

void PagePieces::ShowLines(RecyclingList& window, const std::string& text) {
  std::vector<std::string> lines = Split(text, '\n');
  // Blank lines are dropped, so an index here isn't the line's number in the text.
  std::erase(lines, "");
  // Counted before the lines are moved into the function below, which owns them and hands them out
  // by index whenever the window asks.
  const int count = int(lines.size());
  window.Show(count, [&window, lines = std::move(lines)](int index) {
    SceneObject& line = window.Take("Line");
    line.Find("Text")->Get<Label>()->SetPlainText(lines[size_t(index)]);
    ForceLayout(line);
    return &line;
  });
}

void PagePieces::MainButton(const std::string& text, std::function<void()> pressed) {
  SceneObject& piece = Layout::Piece("devtools/MainButton");
  piece.SetName(text);
  piece.Find("Label")->Get<Label>()->SetPlainText(text);
  piece.Get<engine::Button>()->clicked.Add(&piece, std::move(pressed));
}

InputField& PagePieces::LongField(const std::string& hint, const std::string& text) {
  Layout::Text(hint);
  InputField& field = *Layout::Piece("devtools/LongField").GetInChildren<InputField>(true);
  field.SetSilently(text);
  const Layout::Horizontal row;
  // Holds a Ref of its own, since the local reference is gone when the button is pressed.
  Layout::Button("Paste", [field = Ref(field)] { field->SetText(Clipboard()); });
  CopyAndClear(field);
  return field;
}
