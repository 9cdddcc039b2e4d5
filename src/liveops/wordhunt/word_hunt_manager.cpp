/*
 * Holds the word being hunted and the letters found so far, changes to the next word when its time
 * is over, and slides a box with the word into view. The profile code receives the manager through
 * a hook and starts it with Init. From then on Collect adds letters, while
 * GenenateNewCycleIfNeeded decides whether the word may change. The keys are derived from word_
 * and huntedLetters_, so RefreshText has to follow each change to either of them.
 */
#include "liveops/wordhunt/word_hunt_manager.h"

#include <sstream>

#include "analytics/word_hunt_events.h"
#include "base/time/time_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

using DailyActivities::WordHunt::WordHuntManager;

DESCRIBE_ENUM(WordHuntManager::RewardPopupLocation) {
  using enum WordHuntManager::RewardPopupLocation;
  value("result", result);
  value("wordhunt", wordhunt);
  value("trigger", trigger);
}
DESCRIBE(DailyActivities::WordHunt::WordHuntManager) {
  field("showDebug", &WordHuntManager::showDebug);
  field("debugSize", &WordHuntManager::debugSize);
}

namespace {

// One word per line, trimmed. Reading stops at the first blank line, so words below one are
// ignored. A missing resource gives an empty list.
std::vector<std::string> ShippedWords() {
  std::vector<std::string> words;
  const Ref<TextAsset> text = LoadResource<TextAsset>("words");
  std::istringstream lines(text ? text->text : "");
  for (std::string line; std::getline(lines, line) && !Trim(line).empty();) words.emplace_back(Trim(line));
  return words;
}

std::string Joined(const std::vector<std::string>& letters) {
  std::string text;
  for (const std::string& letter : letters) text += (text.empty() ? "" : ", ") + letter;
  return text;
}

[[maybe_unused]] const bool huntsWords = AddStartStep(StartStage::TypesDescribed, [] {
  // Asked anew at each call; null means that the experiment is off. Age isn't checked here, unlike
  // in HasWordHunt.
  AskedByProfile().wordHunt = []() -> ProfileWordHunt* {
    return ABTestManager::Instance()->ABTestWordHunt().enabled ? WordHuntManager::Instance().Get() : nullptr;
  };
});

}  // namespace

bool HasWordHunt() {
  return ABTestManager::Instance()->ABTestWordHunt().enabled && whoPlays().IsGrownUp();
}

// ---- The word

void WordHuntManager::Init(const std::string& word, const std::vector<std::string>& huntedLetters) {
  word_ = word;
  huntedLetters_ = huntedLetters;
  Verbose("Current word: " + word_);
  Verbose("Hunted letter: " + Joined(huntedLetters_));
  const auto& named = ABTestManager::Instance()->ABTestWordHunt().words;
  wordDatabase_.assign(named.begin(), named.end());
  // Blank entries go first, so that a list made only of blanks also falls back to the shipped
  // words.
  std::erase_if(wordDatabase_, [](const std::string& entry) { return Trim(entry).empty(); });
  if (wordDatabase_.empty()) wordDatabase_ = ShippedWords();
  RefreshText();
  GenenateNewCycleIfNeeded();
}

bool WordHuntManager::IsLastCycleEnded() const {
  const LocalTime now = TimeManager::Instance()->GameTime();
  const WordPage page{Profile()};
  // The start belongs to the word and the end doesn't. A time before the start counts as over too,
  // as when the clock has been set back.
  return now < page.Start() || now >= page.End();
}

void WordHuntManager::GenenateNewCycleIfNeeded() {
  const bool isFirst = word_.empty();
  // With no word yet, the time doesn't matter. An unpaid gift, an empty list or a scene that holds
  // the field puts the change off, so callers may simply try again later.
  if ((!isFirst && !IsLastCycleEnded()) || IsRewardClaimable() || wordDatabase_.empty() ||
      HoldsField(::Cantrels::SceneManager::Instance()->CurrentScene()))
    return;
  if (isFirst) return GenerateNewWord();
  const std::string before = Profile().wordHuntLastCycleTime;
  if (!Profile().OpenWord(TimeManager::Instance()->GameTime())) {
    // GenerateNewWord picks the entry after word_, so the profile's word has to be in place first.
    word_ = Profile().huntingWord;
    PlayerDataService::Instance()->IncreaseWordHuntCycle();
    GenerateNewWord();
  } else if (Profile().wordHuntLastCycleTime != before) {
    word_ = Profile().huntingWord;
    huntedLetters_ = Profile().huntedLetters;
    RefreshText();
  }
}

// Takes the entry after the present word and wraps around. With PIANO and SONG in the list,
// "piano" leads to SONG, while SONG or an unlisted word leads to PIANO. The list mustn't be empty,
// which the caller has checked.
void WordHuntManager::GenerateNewWord() {
  const auto isPresent = [this](const std::string& entry) { return EqualsIgnoreCase(entry, word_); };
  auto next = std::ranges::find_if(wordDatabase_, isPresent);
  if (next != wordDatabase_.end()) ++next;
  word_ = ToUpper(next == wordDatabase_.end() ? wordDatabase_.front() : *next);
  Verbose("Generate " + word_);
  huntedLetters_.clear();
  RefreshText();
  OnWordGenerated(word_, huntedLetters_);
}

void WordHuntManager::RefreshText() {
  keys_.clear();
  // Split by code points rather than bytes, so an accented letter stored as one code point stays
  // one key.
  for (const char32_t letter : ToUtf32(word_)) keys_.push_back({ToUtf8(std::u32string(1, letter))});
  // Each found letter marks the first open key that matches. For NOON, the letters N and N mark
  // the first and the last key; a third N would mark nothing.
  for (const std::string& hunted : huntedLetters_) {
    const auto found = std::ranges::find_if(
        keys_, [&hunted](const HuntedKey& key) { return !key.isFound && key.letter == hunted; });
    if (found != keys_.end()) found->isFound = true;
  }
}

// Positions and letters run in parallel. PIANO with P and A found gives 1, 3, 4 and I, N, O.
std::pair<std::vector<int>, std::vector<std::string>> WordHuntManager::GetLettersToCollect() const {
  std::pair<std::vector<int>, std::vector<std::string>> missing;
  for (size_t i = 0; i < keys_.size(); ++i) {
    if (keys_[i].isFound) continue;
    missing.first.push_back(int(i));
    missing.second.push_back(keys_[i].letter);
  }
  return missing;
}

bool WordHuntManager::IsCollectedAllWords() const {
  // Without the check for empty, all_of would call a missing word complete and its gift claimable.
  return !keys_.empty() && std::ranges::all_of(keys_, &HuntedKey::isFound);
}

bool WordHuntManager::Collect(const std::string& letter) {
  const auto isNeeded = [&letter](const HuntedKey& key) { return !key.isFound && key.letter == letter; };
  if (std::ranges::none_of(keys_, isNeeded)) return false;
  Verbose("Collect " + letter);
  hasUpdate_ = true;
  huntedLetters_.push_back(letter);
  // The keys are brought up to date before the events, so listeners already see this letter as
  // found.
  RefreshText();
  OnCollected(huntedLetters_);
  if (IsCollectedAllWords()) {
    Verbose("Complete " + word_);
    OnCompleted(huntedLetters_);
  }
  return true;
}

std::string WordHuntManager::GetCollectedText() const {
  std::string text;
  for (const HuntedKey& key : keys_) text += key.Text();
  return text;
}

// ---- Its box

void WordHuntManager::MakeBox() {
  if (wordHuntNotificationBox) return;
  SceneObject& layer = Instantiate(*LoadResource<Template>("templates/liveops/WordHuntLayer"), &object());
  layer.SetActive(true);
  wordHuntNotificationBox = RectOf(*layer.FindBelow("Box"));
  wordHuntNotificationText = layer.GetInChildren<WordKeys>(true);
  debugText_ = layer.FindBelow("Debug")->Get<Label>();
}

void WordHuntManager::ShowNotification(bool forceShow, std::function<void()> onFinish) {
  constexpr float kSlides = 0.5f, kStays = 1, kMargin = 20;
  if (!hasUpdate_ && !forceShow) {
    // The caller's next step hangs on onFinish, so it runs at once when there is nothing to show.
    if (onFinish) onFinish();
    return;
  }
  hasUpdate_ = false;
  MakeBox();
  // A slide still under way would move the same box against the new one.
  slide_.Kill();
  UiRect& box = *wordHuntNotificationBox;
  box.position = {};
  box.object().SetActive(true);
  wordHuntNotificationText->Show(keys_);
  const float canvasHeight = RectOf(*box.object().parent()).Height();
  // The part of the screen above the safe area, in canvas units. With a top of 2340 on a screen of
  // 2400 and a canvas 1920 high it is 48, and a box 200 high then stops at -268.
  const float safeAreaOffset = (1 - SafeArea().Top() / ScreenSize().y) * canvasHeight;
  const float shown = -kMargin - box.Height() - safeAreaOffset;
  const auto move = [&box](float from, float to) {
    return TweenNumber(box, from, to, kSlides, [&box](float y) { box.position.y = y; });
  };
  slide_ = Sequence(box);
  slide_.Append(move(0, shown)).AppendInterval(kStays).Append(move(shown, 0)).AppendCall([&box, onFinish] {
    box.object().SetActive(false);
    if (onFinish) onFinish();
  });
}

void WordHuntManager::Verbose(const std::string& line) {
  constexpr size_t kLines = 10;
  if (!showDebug) return;
  LogInfo("[WordHunt] " + line);
  log.push_back("[WordHunt] " + line);
  if (log.size() > kLines) log.erase(log.begin());
  MakeBox();
  std::string all;
  for (const std::string& one : log) all += one + "\n";
  debugText_->style.size = float(debugSize);
  debugText_->SetPlainText(all);
}
