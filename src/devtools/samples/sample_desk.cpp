// The scene "Samples": a list of them, and the page of the one that was chosen.

#include "devtools/samples/sample_desk.h"

#include "base/bus/message_bus.h"
#include "base/logging/logger.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/app/log_news.h"
#include "engine/data/describe.h"
#include "engine/ui/layout.h"

namespace {

// One tab of the list: `name` is written on it, `question` stands above the opened page, and `lay`
// fills that page each time the tab is opened.
struct Sample {
  const char* name;
  const char* question;
  void (*lay)(SampleDesk& desk);
};
// The places in this table are fixed by the Choose<n> methods described for Samples: "Battle" is
// fifth and so Choose<4>. A sample put in the middle shifts all those after it, and their numbers
// must follow.
constexpr Sample kSamples[] = {
    {"Metronome", "Are the beats even, and is each fourth louder?", LayMetronome},
    {"Player 2", "Does the second player keep the time?", LaySecondPlayer},
    {"Services", "Which services does the game reach?", LayServices},
    {"Ads there", "How often was an ad there when asked for?", LayAdsThere},
    {"Battle", "Does the battle server understand us?", LayBattle},
    {"Codecs", "Does a protected file open with its key alone?", LayCodecs},
    {"Message", "Does a message reach the team's chat?", LayTeamMessage},
    {"Ids", "Which ad networks are in the sheet?", LayNetworkIds},
    {"Touches", "What does a finger tell the thing below it?", LayTouches},
    {"Text", "Where does a long text break?", LayTextWrap},
    {"Albums", "Does the table of albums read?", LayAlbums},
    {"Cost", "What does asking the screen's size cost a frame?", LayFrameCost},
    {"Log", "Do lines of all kinds reach the log?", LayLogLines},
    {"Picture", "Does what a camera drew become a file?", LayPicture},
    {"Typing", "Which letters does a field take?", LayTyping},
};

constexpr int kMostAnswers = 60;

}  // namespace

// Writes to the common log, not to the page. The line reaches the page because OnFirstFrame
// listens to that log, so a text that begins like a tagged line wouldn't be shown there.
void SampleLog(std::string_view text, LogLevel level) {
  Log({level, std::string(text)});
}

// ---- The page

SceneObject& SampleDesk::Put(std::string_view pattern, SceneObject& where) const {
  SceneObject& made = Instantiate(*patterns_.Find(pattern), &where);
  made.SetActive(true);
  return made;
}

SceneObject& SampleDesk::Show(float height) {
  // The layout element is added at the first call and reused later, so calling this again just
  // changes the height.
  show_.GetOrAdd<LayoutElement>().preferredHeight = height;
  return show_;
}

// The button keeps `action` for as long as the page stands, far longer than the function that laid
// it. Whatever the action holds by reference has to last as long.
Button& SampleDesk::Press(std::string_view text, std::function<void()> action) {
  SceneObject& made = Put("Button", buttons_);
  made.SetName(text);
  made.Find("Label")->Get<Label>()->SetText(text);
  Button& button = *made.Get<Button>();
  button.clicked.Add(std::move(action));
  return button;
}

InputField& SampleDesk::Type(std::string_view hint) {
  SceneObject& made = Put("Field", buttons_);
  made.Find("Placeholder")->Get<Label>()->SetText(hint);
  return *made.Get<InputField>();
}

DropDown& SampleDesk::Choose(std::vector<std::string> options) {
  DropDown& choice = *Put("Choice", buttons_).Get<DropDown>();
  choice.options = std::move(options);
  // Comes after the options, since the number points into them.
  choice.SetSilently(0);
  return choice;
}

Label& SampleDesk::Say(std::string_view text) {
  Label& label = *Put("Text", buttons_).Get<Label>();
  label.SetText(text);
  return label;
}

// ---- The scene

// Holds the list that a log's viewer scrolls.
class UIState : public Component {
 public:
  Ref<ScrollView> logScroller;
};
DESCRIBE(UIState) {
  field("logScroller", &UIState::logScroller);
}

// The tabs are made once from kSamples and stay; `opened_` is the one page below them and is
// replaced at each choice. Log lines from three sources meet in Answer.
class Samples : public Component {
 public:
  void ClearAnswers() const;
  Ref<SceneObject> list, names, page, patterns, question;
  Ref<UIState> answers;

  void OnCreated() override;
  void OnFirstFrame() override;
  void Open(const Sample& sample);
  // Turns the tab on and lets its handler call Open, so that the list shows the same choice as the
  // page. It needs the tabs, which OnFirstFrame makes.
  template <int kSample>
  void Choose() {
    toggles_[kSample]->SetOn(true);
  }

 private:
  void PutListAtTheSide();
  void Answer(std::string_view text, LogLevel level);
  std::vector<Ref<Toggle>> toggles_;
  Ref<SceneObject> opened_;
};

DESCRIBE(Samples) {
  field("list", &Samples::list).Required();
  field("names", &Samples::names).Required();
  field("page", &Samples::page).Required();
  field("patterns", &Samples::patterns).Required();
  field("question", &Samples::question).Required();
  field("answers", &Samples::answers).Required();
  // For pictures: tools/shot Samples out.png --say Battle
  method("Metronome", &Samples::Choose<0>);
  method("Player2", &Samples::Choose<1>);
  method("Services", &Samples::Choose<2>);
  method("AdsThere", &Samples::Choose<3>);
  method("Battle", &Samples::Choose<4>);
  method("Codecs", &Samples::Choose<5>);
  method("Message", &Samples::Choose<6>);
  method("Ids", &Samples::Choose<7>);
  method("Touches", &Samples::Choose<8>);
  method("Text", &Samples::Choose<9>);
  method("Albums", &Samples::Choose<10>);
  method("Cost", &Samples::Choose<11>);
  method("Log", &Samples::Choose<12>);
  method("Picture", &Samples::Choose<13>);
  method("Typing", &Samples::Choose<14>);
}

// What the start of the game would have done.
void Samples::OnCreated() {
  MessageBus::Instance()->Initialize();
  FireBaseConfigManager::Instance()->InitializeFirebase();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
}

void Samples::OnFirstFrame() {
  // The list moves to the side once the width is more than 0.65 of the height. A parent of 1080 by
  // 1920 has its limit at 1248 and stays as it is; one of 1536 by 2048 has it at about 1331 and
  // changes.
  if (const Vec2 size = RectOf(*page->parent()).Size(); size.x > size.y * 0.65f) PutListAtTheSide();
  SampleDesk desk(*page, *patterns, *names, *page);
  for (const Sample& sample : kSamples) {
    SceneObject& tab = desk.Put("Name", *names);
    tab.SetName(sample.name);
    tab.Find("Label")->Get<Label>()->SetText(sample.name);
    Toggle& toggle = *tab.Get<Toggle>();
    toggle.group = names->Get<ToggleGroup>();
    // The tabs share a group, so a choice also turns the former tab off, and that change must not
    // open anything. Holding `sample` by reference is sound, as kSamples lasts for the whole
    // program.
    toggle.changed.Add(this, [this, &sample](bool on) {
      if (on) Open(sample);
    });
    // Added in the order of kSamples, which makes the number in Choose<n> fit both.
    toggles_.emplace_back(toggle);
  }
  // Tagged lines come below, without the tag.
  LogNews().Add(this, [this](const LogLine& line) {
    if (!line.text.starts_with("<b><color=")) Answer(line.text, line.level);
  });
  // Every type besides Log and Warning counts as an error, so exceptions aren't shown as mere
  // information.
  const auto levelOf = [](LogType type) {
    return type == LogType::Log       ? LogLevel::Info
           : type == LogType::Warning ? LogLevel::Warning
                                      : LogLevel::Error;
  };
  // Those of other features tell of what goes on beside the samples.
  const std::vector<std::string> tags = LogV2Type::GetAllValueFields();
  LogV2::OnLogCallback().Add(this, [=, this](LogType type, const std::string& tag, const std::string& text) {
    // Lines tagged DEV pass, and so do those whose tag isn't in the list. The other known tags are
    // left out.
    if (tag == LogV2Type::DEV || std::ranges::find(tags, tag) == tags.end()) Answer(text, levelOf(type));
  });
  // Assigned rather than added, so it takes the place of any former handler, and no owner is
  // named. The handler therefore checks by itself that this component is still there.
  Util::Logger::onLog() = [self = Ref(this), levelOf](const Util::LogMessage& message) {
    if (self) self->Answer(message.CategoryName + ": " + message.Text, levelOf(message.LogType));
  };
}

void Samples::PutListAtTheSide() {
  // The list takes 16 to 186 from the left edge. The page begins at 2 * 16 + 170 = 202, which
  // leaves the same margin of 16 between the two.
  constexpr float kWidth = 170, kMargin = 16;
  UiRect& side = RectOf(*list);
  side.SetAnchor("stretch-left");
  side.SetOffsets({kMargin, kMargin}, {kMargin + kWidth, -kMargin});
  RectOf(*page).SetOffsets({kMargin * 2 + kWidth, kMargin}, {-kMargin, -kMargin});
  names->Get<GridLayout>()->columns = 1;
  ScrollView& scroll = *list->Get<ScrollView>();
  scroll.horizontal = false, scroll.vertical = true;
}

void Samples::ClearAnswers() const {
  for (SceneObject* const line : answers->logScroller->content->children()) Destroy(*line);
}
void SampleDesk::ClearAnswers() const {
  // Climbs from the page to the component that owns the answers, so a copied desk can clear them
  // too.
  page_.GetInParents<Samples>()->ClearAnswers();
}

// Replaces the page of the former sample. The new one is put right after the question, so the two
// stay together whatever else lies in the page.
void Samples::Open(const Sample& sample) {
  Destroy(opened_);
  SceneObject& made = SampleDesk(*page, *patterns, *page, *page).Put("Page", *page);
  made.SetSiblingIndex(question->SiblingIndex() + 1);
  opened_ = made;
  question->Get<Label>()->SetText(sample.question);
  // Before the sample is laid, so that lines it logs while laying remain to be read.
  ClearAnswers();
  // This desk ends with this function. The buttons and fields it makes belong to the scene and
  // stay, but an action that needs the desk itself must hold a copy.
  SampleDesk desk(made, *patterns, *made.FindBelow("Buttons"), *made.Find("Show"));
  sample.lay(desk);
}

void Samples::Answer(std::string_view text, LogLevel level) {
  ScrollView& scroll = *answers->logScroller;
  SceneObject& lines = *scroll.content;
  Label& line = *Instantiate(*patterns->Find("Line"), &lines).Get<Label>();
  line.colour = *ParseColour(level == LogLevel::Info      ? "ivory"
                             : level == LogLevel::Warning ? "gold"
                                                          : "rose");
  line.SetPlainText(text);
  line.object().SetActive(true);
  // The new line is already among the children, so the limit is passed at the 61st, and the first
  // child, which is the oldest, goes.
  if (lines.children().size() > kMostAnswers) Destroy(*lines.children().front());
  // Put off instead of done at once, as the line has only just been added to what is scrolled. The
  // scroll view is named as the owner because the action holds a reference to it.
  CallLater(0, [&scroll] { scroll.SetPosition({0, 0}); }, {.owner = &scroll, .id = "newest answer"});
}
