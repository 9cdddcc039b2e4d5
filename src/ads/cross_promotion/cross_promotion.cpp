/*
 * Shows other games from the remote configuration as cards in a popup or as a row in a list, and
 * remembers which were clicked. Entries pass as raw texts from the manager to the cards, and each
 * card splits its own and rejects one with too few fields. A click opens the link and stores it in
 * the preferences, where RefeshData reads it to leave that game out of the next draw. A row
 * therefore handles a click first and draws again afterwards.
 */
#include "ads/cross_promotion/cross_promotion.h"

#include "actions/actions.h"
#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/ui/layout.h"
#include "navigation/scene_manager.h"
#include "ui/fitting/orv_helpers.h"

// Leads to all of them.
class MoreGamesRow : public Component {
 public:
  void OnClickMoreGames() {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::CrossPromotionPopup);
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("cross_promotion_show");
  }
};

DESCRIBE(MoreGamesRow) {
  method("OnClickMoreGames", &MoreGamesRow::OnClickMoreGames);
}
DESCRIBE(ItemCrossPromotion_UI) {
  field("img", &ItemCrossPromotion_UI::img).Required();
  field("name", &ItemCrossPromotion_UI::name);
  method("OnClickPlay", &ItemCrossPromotion_UI::OnClickPlay);
}
DESCRIBE(ItemCrossPromotionSongList_UI) {
  base<ItemCrossPromotion_UI>();
  field("lblTitle", &ItemCrossPromotionSongList_UI::lblTitle).Required();
}
DESCRIBE(CrossPromotionPopup) {
  base<SVView>();
  field("itemCross", &CrossPromotionPopup::itemCross).Required();
  field("content", &CrossPromotionPopup::content).Required();
  field("none", &CrossPromotionPopup::none).Required();
  method("OnClickClose", &CrossPromotionPopup::OnClickClose);
  method("ShowSample", &CrossPromotionPopup::ShowSample);
  method("ShowSampleEmpty", &CrossPromotionPopup::ShowSampleEmpty);
}

namespace {

// Positions after a split at "#", so the order must match the entries. In "p#i#l##e#t" the empty
// other link still takes position 3, which puts the event at 4 and the title at 5.
enum EntryField : size_t { kPicture, kIcon, kLink, kOtherLink, kClickEvent, kTitle, kCardSeen, kRowSeen };
constexpr const char* kClicked = "CACHE_CROSS_ITEM_CLICK";  // links with "," between

void SendPlain(const std::string& event) {
  if (!event.empty()) Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(event);
}

const std::vector<std::string>& ConfiguredGames() {
  return ConfigManager::Instance()->configsFrb->crossPromotionStore;
}

}  // namespace

// ---- The list

CrossPromotionsManager& crossPM() {
  CrossPromotionsManager& manager = PerRun<CrossPromotionsManager>();
  // Called on each access, but only the first gets past isInit_. The configuration has to be
  // loaded by then.
  manager.Init(ConfiguredGames());
  return manager;
}

void CrossPromotionsManager::Init(const std::vector<std::string>& entries) {
  if (std::exchange(isInit_, true)) return;
  RefeshData(entries);
  if (ConfigManager::Instance()->configs->cacheimgcross) CacheImgCross();
}

void CrossPromotionsManager::RefeshData(const std::vector<std::string>& entries) {
  const std::string clicked = preferences().GetText(kClicked);
  newData_.clear();
  std::string first;
  for (const std::string& entry : entries) {
    const std::vector<std::string> fields = Split(entry, '#');
    // Fewer than three fields means no link. CacheImgCross relies on this when it reads picture
    // and icon without a check.
    if (fields.size() <= kLink) continue;
    if (first.empty()) first = entry;
    if (clicked.find(fields[kLink]) == clicked.npos) newData_.push_back(entry);
  }
  // If all of three games were clicked, the list holds the first alone, so a row still has
  // something to show.
  if (newData_.empty() && !first.empty()) newData_.push_back(first);
}

const std::vector<std::string>& CrossPromotionsManager::GetNewDataCross() {
  // Read anew each time, as clicks and the configuration change. The reference returned is to the
  // list that the next call rewrites, so it isn't to be kept.
  RefeshData(ConfiguredGames());
  return newData_;
}

std::vector<std::string> CrossPromotionsManager::GetAllData() const {
  return ConfiguredGames();
}

// So that they are there when they are shown.
void CrossPromotionsManager::CacheImgCross() {
  for (const std::string& entry : newData_) {
    const std::vector<std::string> fields = Split(entry, '#');
    for (const size_t picture : {kPicture, kIcon}) LoadWebImage::PreloadImage(fields[picture]);
  }
}

// ---- A card

bool ItemCrossPromotion_UI::Apply(const std::string& entry, size_t fields, size_t picture, size_t seenEvent) {
  const std::vector<std::string> parts = Split(entry, '#');
  // The number asked for must exceed the positions read below without a check. A card asks for 5
  // fields, a row for 6 because it needs the title.
  if (parts.size() < fields) return false;
  img->UpdateImageURL(parts[picture]);
  link = parts[kLink];
  customEvent = parts[kClickEvent];
  if (parts.size() > seenEvent) customEventImp = parts[seenEvent];
  return inited_ = true;
}

bool ItemCrossPromotion_UI::Init(const std::string& entry) {
  const std::vector<std::string> parts = Split(entry, '#');
  if (name && parts.size() > kTitle) name->SetText(Localization::Get(parts[kTitle]));
  return Apply(entry, kClickEvent + 1, kPicture, kCardSeen);
}

void ItemCrossPromotion_UI::OnClickPlay() {
  if (link.empty() || customEvent.empty()) return;
  Orvane::ActionSystem::OpenPage(link);
  SendPlain(customEvent);
  const std::string clicked = preferences().GetText(kClicked);
  preferences().SetText(kClicked, clicked.empty() ? link : clicked + "," + link);
  preferences().Save();
}

// Tells each time that it comes into view.
void ItemCrossPromotion_UI::OnFrame() {
  const bool isVisible = inited_ && RectTransformExtension::IsVisible(RectOf(object()));
  // The event goes out when the card turns from unseen to seen, not on each frame. OnDisabled
  // clears viewInScene_, so a card that is switched on again in view counts anew.
  if (isVisible && !viewInScene_) SendPlain(customEventImp);
  viewInScene_ = isVisible;
}

// ---- A row

bool ItemCrossPromotionSongList_UI::Init(const std::string& entry) {
  if (!Apply(entry, kTitle + 1, kIcon, kRowSeen)) return false;
  // The key is kept, not the text, so that OnLanguageChanged can translate it again.
  locallizeTitle_ = Split(entry, '#')[kTitle];
  lblTitle->SetText(Localization::Get(locallizeTitle_));
  return true;
}

bool ItemCrossPromotionSongList_UI::ShowAny(const std::vector<std::string>& entries) {
  if (entries.empty()) return false;
  Init(entries[size_t(Dice().Range(0, int(entries.size())))]);
  return true;
}

void ItemCrossPromotionSongList_UI::OnClickPlay() {
  // Has to come first. After a tap at 10.0 seconds one at 10.3 is ignored, since it would open the
  // game that has just been drawn; one at 10.6 counts.
  if (wait_.IsSecondTap()) return;
  ItemCrossPromotion_UI::OnClickPlay();
  RanCross();
}

void ItemCrossPromotionSongList_UI::OnEnabled() {
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &ItemCrossPromotionSongList_UI::OnLanguageChanged);
  RanCross();
}

void ItemCrossPromotionSongList_UI::OnLanguageChanged(Message&) {
  if (!locallizeTitle_.empty()) lblTitle->SetText(Localization::Get(locallizeTitle_));
}

// ---- The popup

void CrossPromotionPopup::OnFirstFrame() {
  SVView::OnFirstFrame();
  InitListItemCross();
  LogInfo("CrossPromotionPopup start");
}

void CrossPromotionPopup::InitListItemCross() {
  bool hasAny = false;
  for (const std::string& entry : crossPM().GetAllData()) {
    SceneObject& card = Instantiate(itemCross->object(), content.Get());
    const bool isGood = card.Get<ItemCrossPromotion_UI>()->Init(entry);
    card.SetActive(isGood);
    hasAny |= isGood;
  }
  none->SetActive(!hasAny);
  content->parent()->SetActive(hasAny);
  content->parent()->GetOrAdd<LayoutElement>().preferredHeight = PreferredSizeOf(*content).y;
}

void PromoteForSample() {
  // Six fields each, enough for a card and for a row; the events for being seen are left out. They
  // replace the configured games, for the rows too.
  ConfigManager::Instance()->configsFrb->crossPromotionStore = {
      "jar:covers/winter.png#jar:covers/winter.png#http://localhost/winter##Cross_Winter#Winter",
      "jar:covers/ode-to-joy.png#jar:covers/ode-to-joy.png#http://localhost/joy##Cross_Joy#Ode to Joy",
      "jar:covers/night-express.png#jar:covers/night-express.png#http://localhost/"
      "express##Cross_Express#Night Express"};
}

void CrossPromotionPopup::ShowSample() {
  PromoteForSample();
  InitListItemCross();
}

void CrossPromotionPopup::ShowSampleEmpty() {
  ConfigManager::Instance()->configsFrb->crossPromotionStore.clear();
  // Goes through a copy, because destroying cards may change the list of children. itemCross is
  // spared, as the next cards are copied from it.
  for (SceneObject* card : std::vector(content->children().begin(), content->children().end())) {
    if (card != &itemCross->object()) Destroy(*card);
  }
  InitListItemCross();
}
