/*
 * Drives a scene that shows the game's widgets on five pages and lets its language be switched
 * while it runs. OnCreated loads the table of texts, and OnFirstFrame then fills pages, lists,
 * grids and the text box with sample content. DESCRIBE ties the scene's objects to the fields and
 * gives the methods names under which they can be called from outside. After that the progress bar
 * is moved in each frame, and the rest waits for such a call.
 */
#include "config/framework/custom_asset.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "ui/effects/scale_anim_bar.h"
#include "ui/input_lock.h"
#include "ui/lists/loop_list_grid_layout.h"
#include "ui/lists/simple_loop_list_view.h"
#include "ui/lists/snap_scroll_view.h"
#include "ui/panels.h"
#include "ui/text/move_text_box.h"

// Fills the scene in which every widget can be seen at work, and changes its language.
class Gallery : public Component {
 public:
  Ref<SnapScrollView> pages;
  Ref<SimpleLoopListView> rows;
  Ref<LoopListGridLayout> cells, noCells;
  Ref<CanvasGroupController> panel;
  Ref<MoveTextBox> typedName;
  Ref<ScaleAnimBar> tabLight;
  Ref<Slider> progress;
  Ref<SceneObject> dressed;

  void OnCreated() override;
  void OnFirstFrame() override;
  void SetLanguage(const std::string& name) { Localization::SetLanguage(name); }
  void TogglePanel() { panel->ToggleFadeOnOff(!panel->isON(), 0.3f); }
  void MoveLight(float x) { tabLight->PlayAnim(x, 0); }
  // The remainder of a quarter of the game time climbs from 0 towards 1 and starts over: at time 3
  // the bar stands at 0.75, at 4 it is back at 0 and at 6 it is at 0.5.
  void OnFrame() override { progress->SetValue(float(std::fmod(Time().GameTime() / 4, 1))); }
  // Opens the card anew while the seasonal look is on.
  void Season();

  // For pictures: tools/shot Gallery out.png --say Lists --say Japanese
  template <int kPage>
  void ShowPage() {
    // The page is a template argument so that each page has a method without parameters, which
    // --say can call by its name alone.
    pages->SetPage(kPage, 0);
  }
  // The names given here have to match the column heads of kTexts letter for letter, brackets
  // included.
  void English() { SetLanguage("English"); }
  void Japanese() { SetLanguage("Japanese"); }
  void Vietnamese() { SetLanguage("Vietnamese"); }
  void Hindi() { SetLanguage("Hindi"); }
  void Korean() { SetLanguage("Korean"); }
  void ChineseSimplified() { SetLanguage("Chinese (Simplified)"); }
  void ChineseTraditional() { SetLanguage("Chinese (Traditional)"); }
};

DESCRIBE(Gallery) {
  field("pages", &Gallery::pages).Required();
  field("rows", &Gallery::rows).Required();
  field("cells", &Gallery::cells).Required();
  field("noCells", &Gallery::noCells).Required();
  field("panel", &Gallery::panel).Required();
  field("typedName", &Gallery::typedName).Required();
  field("tabLight", &Gallery::tabLight).Required();
  field("progress", &Gallery::progress).Required();
  field("dressed", &Gallery::dressed).Required();
  method("SetLanguage", &Gallery::SetLanguage);
  method("TogglePanel", &Gallery::TogglePanel);
  method("MoveLight", &Gallery::MoveLight);
  // The numbers follow the order of the names in OnFirstFrame's pages->Init: a page added in the
  // middle shifts those after it.
  method("Texts", &Gallery::ShowPage<0>);
  method("Lists", &Gallery::ShowPage<1>);
  method("Pictures", &Gallery::ShowPage<2>);
  method("Widgets", &Gallery::ShowPage<3>);
  method("Effects", &Gallery::ShowPage<4>);
  method("Season", &Gallery::Season);
  method("English", &Gallery::English);
  method("Japanese", &Gallery::Japanese);
  method("Vietnamese", &Gallery::Vietnamese);
  method("Hindi", &Gallery::Hindi);
  method("Korean", &Gallery::Korean);
  method("ChineseSimplified", &Gallery::ChineseSimplified);
  method("ChineseTraditional", &Gallery::ChineseTraditional);
}

namespace {

// More languages than the game speaks, to see their letters.
constexpr std::string_view kTexts =
    "KEY\tEnglish\tJapanese\tVietnamese\tHindi\tKorean\tChinese (Simplified)\tChinese (Traditional)\n"
    "title\tTonight's recital\t今夜の演奏会\tBuổi hòa nhạc đêm nay\tआज रात का संगीत\t오늘 밤의 "
    "연주회\t今夜的音乐会\t"
    "今夜的音樂會\n"
    "line\tThe keys are lit and the hall is quiet: play what you hear.\t"
    "鍵盤に灯がともり、会場は静かです。聞こえるままに弾いてください。\t"
    "Phím đàn đã sáng, khán phòng lặng yên: hãy chơi điều bạn nghe thấy.\t"
    "कुंजियाँ जगमगा रही हैं और सभागार शांत है: जो सुनो वही बजाओ।\t"
    "건반에 불이 켜지고 홀은 고요합니다. 들리는 대로 연주하세요.\t"
    "琴键已亮，大厅安静：听到什么就弹什么。骨直\t琴鍵已亮，大廳安靜：聽到什麼就彈什麼。骨直\n"
    "play\tplay\t弾く\tchơi\tबजाओ\t연주\t弹奏\t彈奏\n";

void SetCaption(SceneObject& object, const std::string& text) {
  // An object without a label is left as it is.
  if (Label* label = object.GetInChildren<Label>()) label->SetText(text);
}

}  // namespace

void Gallery::OnCreated() {
  MessageBus::Instance()->Initialize();
  Localization::Load(kTexts);
}

void Gallery::OnFirstFrame() {
  pages->Init({"Texts", "Lists", "Pictures", "Widgets", "Effects"});
  // Rows count from 0 and captions from 1, so index 999 reads "Row 1000".
  rows->Init(1000, [](int index, SimpleLoopListView::SItem& row) {
    SetCaption(row.object(), "Row " + std::to_string(index + 1));
  });
  cells->InitScrollView(50, [](auto&&, LoopListGridItem& cell, int index) {
    SetCaption(cell.object(), std::to_string(index + 1));
  });
  // No cells at all, so the empty function has nothing to fill.
  noCells->InitScrollView(0, {});
  typedName->SetPlainText("<b>Clara</b> & the <i>very</i> long evening of études");
}

void Gallery::Season() {
  const auto& settings = Norq::CustomAsset::CustomAssetInit::Instance()->Config().GameConfigManager;
  settings->FeatureConfig->SeasonalUIConfig.Read(
      Json::Object({{"_preferDefaultValue", true},
                    {"_defaultIsEnabledValue", true},
                    {"_defaultConfigValue", Json::Object({{"EnableSeasonalUI", true}})}}));
  // The copy is made by a later call, after the setting has changed, and goes under the same
  // parent as dressed. The call is owned by this object.
  CallLater(0, [this] { Instantiate(*dressed, dressed->parent()); }, {.owner = this});
}
