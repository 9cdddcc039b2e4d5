// Small instruments: for fingers, texts, tables, frames, log lines, pictures and typing.

#include <chrono>

#include "base/logging/logger.h"
#include "catalogue/songs/config_song_pack.h"
#include "devtools/samples/sample_desk.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/files/files.h"
#include "engine/ui/canvas.h"

// ---- Fingers

class TestDrag : public Component, public TouchTarget {
 public:
  void OnFirstFrame() override { Tell("Start"); }
  void OnPressed(const Touch&) override { Tell("Down"); }
  void OnReleased(const Touch&) override { Tell("Up"); }
  void OnEntered(const Touch&) override { Tell("Enter"); }
  void OnLeft(const Touch&) override { Tell("Exit"); }
  void OnMoved(const Touch&) override { Tell("Move"); }
  void OnCancelled(const Touch&) override { Tell("Cancel"); }
  // Drags are taken whatever the argument says, so that the drag events below are logged as well.
  bool TakesDrag(bool) const override { return true; }
  void OnDragStarted(const Touch&) override { Tell("Begin drag"); }
  void OnDragged(const Touch&) override { Tell("Drag"); }

 private:
  // The object's name follows the event, which keeps several such objects apart in the log.
  void Tell(const char* event) { LogV2::Log(std::string(event) + " " + object().name()); }
};
DESCRIBE(TestDrag) {}

void LayTouches(SampleDesk& desk) {
  SceneObject& card = desk.Put("Card", desk.Show(240));
  RectOf(card).Stretch();
  card.Add<TestDrag>();
}

// ---- Texts

class TestNUI : public Component {
 public:
  Ref<Label> lbtext;
  // Letters reckoned to a line when the label's height is set. It is a divisor, so it must not be
  // 0.
  int maxCharacter = 10;
  void OnFirstFrame() override;
};
DESCRIBE(TestNUI) {
  field("lbtext", &TestNUI::lbtext);
  field("maxCharacter", &TestNUI::maxCharacter);
}

// Shows a sentence in the label and logs how the layout broke it. The label must have been set by
// then.
void TestNUI::OnFirstFrame() {
  constexpr std::string_view kSentence = "The quick tile meets a waiting hand";
  constexpr int kLineHeight = 28;
  constexpr size_t kFrom = 30;
  const int length = int(kSentence.size());
  // The division is between whole numbers and drops the rest: 35 letters at 10 a line give 3
  // lines, so a height of 84.
  if (length > maxCharacter) RectOf(lbtext->object()).SetHeight(float(length / maxCharacter * kLineHeight));
  lbtext->SetText(kSentence);
  const TextLayout& layout = lbtext->Layout();
  std::string wrapped;
  for (size_t i = 0; i < kSentence.size(); ++i) {
    // The caret moves right within a line, so a caret further left than the one before it marks
    // the start of a new line.
    const bool isNewLine = i > 0 && layout.CaretAt(i).x < layout.CaretAt(i - 1).x;
    if (isNewLine) wrapped += '\n';
    wrapped += kSentence[i];
  }
  const Vec2 size = layout.Size(), caret = layout.CaretAt(kFrom);
  // The height of one line; the lower bound of 1 keeps an empty layout from dividing by zero.
  const float line = size.y / float(std::max(layout.LineCount(), 1));
  LogV2::LogError("size: " + ToText(size.x, 0) + " x " + ToText(size.y, 0));
  LogV2::LogError("text: " + wrapped);
  // Looks up the place one line below the caret at byte 30. What is logged is a byte position in
  // the text.
  LogV2::LogError("line indfex: " + std::to_string(layout.ByteAt(caret + Vec2{0, line})));
}

void LayTextWrap(SampleDesk& desk) {
  SceneObject& text = desk.Put("Text", desk.Show(160));
  // The narrow width is what makes the sentence wrap, and showing the overflow keeps lines beyond
  // the label's height in view.
  RectOf(text).SetWidth(130);
  text.Get<Label>()->style.overflow = TextOverflow::Show;
  desk.Add<TestNUI>().lbtext = text.Get<Label>();
}

// ---- Tables

class TestCSV : public Component {
 public:
  Ref<TextAsset> txt;
  void ParseCSV();
};
DESCRIBE(TestCSV) {
  field("txt", &TestCSV::txt);
}

void TestCSV::ParseCSV() {
  // The table is new for each press, so packs don't pile up when the button is used again.
  ConfigSongPack table;
  if (!table.AppendConfigFromData(txt->text)) return SampleLog("Fail to parse", LogLevel::Error);
  for (const auto& pack : table.GetAllPacks())
    SampleLog(std::to_string(pack->id) + "-------" + pack->backgroundUrlspecial);
}

void LayAlbums(SampleDesk& desk) {
  TestCSV& albums = desk.Add<TestCSV>();
  albums.txt = LoadResource<TextAsset>("albums");
  // The reference is to the component on the page, not to a local object, so it still holds after
  // this function has returned.
  desk.Press("Parse the albums", [&] { albums.ParseCSV(); });
}

// ---- Frames

class TestPerformance : public Component {
 public:
  int count = 10000;
  void OnFrame() override;
  void OnChangeCount(const std::string& val);
  void Measure();

 private:
  volatile float read_ = 0;  // so that the reading isn't left out
};
DESCRIBE(TestPerformance) {
  field("count", &TestPerformance::count);
  method("OnChangeCount", &TestPerformance::OnChangeCount);
}

// This load runs in each frame while the component is there, not only when it is measured. A count
// of 10000 means 20000 calls of ScreenSize.
void TestPerformance::OnFrame() {
  for (int i = 0; i < count; ++i) read_ = ScreenSize().x + ScreenSize().y;
}
void TestPerformance::OnChangeCount(const std::string& val) {
  const std::optional<int64_t> number = ParseInt(val);
  // The second test catches numbers too large for an int: 3000000000 would come back from the cast
  // as another number. The throw leaves the old count in place.
  if (!number || *number != int(*number)) throw std::invalid_argument("\"" + val + "\" is no whole number");
  count = int(*number);
}
// Times one extra round of the same work as a frame does, on a clock that doesn't jump when the
// time of day is set.
void TestPerformance::Measure() {
  const auto start = std::chrono::steady_clock::now();
  OnFrame();
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  SampleLog(std::to_string(count) + " times: " + ToText(time.count(), 3) + " ms a frame");
}

void LayFrameCost(SampleDesk& desk) {
  TestPerformance& test = desk.Add<TestPerformance>();
  InputField& input = desk.Type("How often a frame");
  input.digits = true;
  input.SetSilently(std::to_string(test.count));
  desk.Press("Measure", [&] {
    // The typed count is taken over only at the press. If it is refused, the exception skips the
    // measuring.
    test.OnChangeCount(input.Text());
    test.Measure();
  });
}

// ---- Log lines

class LoggerDemo : public Component {
 public:
  float m_msgInterval = 5;
  std::vector<std::string> categoryNames = {"Network", "Sound", "Game", "Lobby", "Message"};
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void WriteOne();
  // Seconds left until the next line.
  float m_timer = 0;
};
DESCRIBE(LoggerDemo) {
  field("m_msgInterval", &LoggerDemo::m_msgInterval);
  field("categoryNames", &LoggerDemo::categoryNames);
}

void LoggerDemo::OnFirstFrame() {
  LogV2::Log("A plain line of the log");
  // Starts with a full interval, so the first random line doesn't come at once.
  m_timer = m_msgInterval;
}
void LoggerDemo::OnFrame() {
  m_timer -= Time().DeltaTime();
  if (m_timer > 0) return;
  WriteOne();
  // The timer is set anew rather than added to, so time overshot by a frame is dropped and a long
  // frame brings one line, not several.
  m_timer = m_msgInterval;
}
void LoggerDemo::WriteOne() {
  // The list must not be empty, for one of its names is always picked.
  const std::string& category = categoryNames[size_t(Dice().Range(0, int(categoryNames.size())))];
  // Four of the kinds have a case of their own; the roll that is left over becomes the exception
  // line.
  switch (Dice().Range(0, 5)) {
    case 0: return LogV2::LogError("LogError", category);
    case 1: return Util::Logger::Log("LogAssert", category, LogType::Assert);
    case 2: return LogV2::LogWarning("LogWarning", category);
    case 3: return LogV2::Log("LogInfo", category);
    default: Util::Logger::Log("LogException", category, LogType::Exception);
  }
}

void LayLogLines(SampleDesk& desk) {
  LoggerDemo& demo = desk.Add<LoggerDemo>();
  // A new interval counts from the next line on: pressed with 4 seconds left, the line still comes
  // after those 4, and then each second.
  desk.Press("Each second", [&] { demo.m_msgInterval = 1; });
  desk.Press("Each 5 seconds", [&] { demo.m_msgInterval = 5; });
}

// ---- Pictures

class RenderTextureExporter : public Component {
 public:
  Ref<RenderTexture> renderTexture;
  void ExportToPNG(const std::string& filePath);
};
DESCRIBE(RenderTextureExporter) {
  method("ExportToPNG", &RenderTextureExporter::ExportToPNG);
}

void RenderTextureExporter::ExportToPNG(const std::string& filePath) {
  std::string pixels = renderTexture->Pixels();
  // Pixels take four bytes, the last of them alpha. Setting bytes 3, 7, 11 and so on to 255 makes
  // the picture opaque, whatever alpha the drawing left.
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = '\xFF';
  // Starts as false and is shared by both functions below: the first writes the result and the
  // second reads it afterwards.
  const auto isWritten = std::make_shared<bool>();
  // The pixels are read beforehand, and path and size are copied into the functions. So neither
  // touches the component, which may be gone before the file is written.
  RunInBackground(
      [=, width = renderTexture->width(), height = renderTexture->height()] {
        *isWritten = WriteFile(filePath, EncodePng(width, height, pixels));
      },
      [=] {
        *isWritten ? SampleLog("RenderTexture exported to PNG at: " + filePath)
                   : SampleLog(filePath + " can't be written", LogLevel::Error);
      });
}

void LayPicture(SampleDesk& desk) {
  constexpr int kWidth = 360, kHeight = 640;
  RenderTextureExporter& exporter = desk.Add<RenderTextureExporter>();
  exporter.renderTexture = RenderTexture::Make(kWidth, kHeight);
  desk.Press("Draw and export", [&] {
    Camera& camera = *Camera::Main();
    // The camera draws into the exporter's texture for one picture. Its former target is kept and
    // put back right after, or later frames would go into the texture too.
    const Ref<RenderTexture> screen = std::exchange(camera.target, exporter.renderTexture);
    camera.Render();
    camera.target = screen;
    exporter.ExportToPNG(CacheFolder() + "/samples/picture.png");
  });
}

// ---- Typing

class DemoInputText : public Component {
 public:
  Ref<InputField> input;
  Ref<Label> lbValidation, lbMobileKeyBoard;
  void ChangeValidation();
  void ChangeKeyBoard();
  // Needs the input to be set before the first frame. From then on each change of the text passes
  // through Validate.
  void OnFirstFrame() override { input->changed.Add(this, &DemoInputText::Validate); }

 private:
  void Validate(const std::string& text);
  // Places in the two tables below. At -1 nothing has been chosen yet, so the first press takes
  // entry 0.
  int val = -1, keyBoard = -1;
};
DESCRIBE(DemoInputText) {
  field("input", &DemoInputText::input);
  field("lbValidation", &DemoInputText::lbValidation);
  field("lbMobileKeyBoard", &DemoInputText::lbMobileKeyBoard);
  method("ChangeValidation", &DemoInputText::ChangeValidation);
  method("ChangeKeyBoard", &DemoInputText::ChangeKeyBoard);
}

namespace {

// A kind judges one letter at a time. isFirst says that no letter has been kept so far, which
// isn't the same as being first in what was typed.
struct KindOfText {
  const char* name;
  bool (*takes)(char32_t letter, bool isFirst);
};
bool IsDigit(char32_t letter) {
  return letter >= '0' && letter <= '9';
}
bool IsLatin(char32_t letter) {
  return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
}
// The order here is the order in which the button goes through them. "User name" takes small
// letters only, as capitals have codes below 'a'.
constexpr KindOfText kKindsOfText[] = {
    {"Anything", [](char32_t, bool) { return true; }},
    {"Whole number", [](char32_t c, bool isFirst) { return IsDigit(c) || (c == '-' && isFirst); }},
    {"Number", [](char32_t c, bool isFirst) { return IsDigit(c) || c == '.' || (c == '-' && isFirst); }},
    {"Letters and digits", [](char32_t c, bool) { return IsLatin(c) || IsDigit(c); }},
    {"User name", [](char32_t c, bool) { return (IsLatin(c) && c >= 'a') || IsDigit(c); }},
    {"Name",
     [](char32_t c, bool isFirst) { return IsLatin(c) || c > 127 || (!isFirst && (c == ' ' || c == '\'')); }},
    {"File name",
     [](char32_t c, bool) {
       // Refuses control characters, which lie below the space, and the signs that Windows doesn't
       // allow in file names.
       return c >= ' ' && std::u32string_view(U"\\/:*?\"<>|").find(c) == std::u32string_view::npos;
     }},
};
constexpr const char* kKeyboards[] = {"Ordinary", "Latin",         "Signs", "Addresses",
                                      "Digits",   "Phone numbers", "Names", "E-mail"};

}  // namespace

void DemoInputText::ChangeValidation() {
  // Goes round the table: from -1 to 0, and from the last entry, 6, back to 0.
  val = (val + 1) % int(std::size(kKindsOfText));
  lbValidation->SetText(kKindsOfText[val].name);
  // The text that is already there is put to the new rule at once, not only at the next key.
  Validate(input->Text());
}
// A computer has one keyboard: the choice only has a name.
void DemoInputText::ChangeKeyBoard() {
  keyBoard = (keyBoard + 1) % int(std::size(kKeyboards));
  lbMobileKeyBoard->SetText(kKeyboards[keyBoard]);
}
// Keeps the letters that the chosen kind takes and writes the text back if some were dropped. With
// "Whole number", "a-5" becomes "-5", because the minus is the first letter kept, and "5-3"
// becomes "53".
void DemoInputText::Validate(const std::string& text) {
  if (val < 0) return;
  std::u32string taken;
  // Works on whole code points, so a letter of several bytes is kept or dropped as one.
  for (const char32_t letter : ToUtf32(text)) {
    if (kKindsOfText[val].takes(letter, taken.empty())) taken += letter;
  }
  // Set silently, so that the correction doesn't set off another round of Validate.
  if (const std::string kept = ToUtf8(taken); kept != text) input->SetSilently(kept);
}

void LayTyping(SampleDesk& desk) {
  DemoInputText& demo = desk.Add<DemoInputText>();
  demo.input = desk.Type("Type here");
  // Fills the cell beside the field. Cells stand two in a row, so each button below gets its label
  // next to it.
  desk.Say("");
  desk.Press("Next kind of text", [&] { demo.ChangeValidation(); });
  // Matches the start, when no kind is chosen and all text passes; the first press shows the same
  // name again.
  demo.lbValidation = desk.Say("Anything");
  desk.Press("Next keyboard", [&] { demo.ChangeKeyBoard(); });
  demo.lbMobileKeyBoard = desk.Say("Ordinary");
}
