/*
 * Shows two kinds of help: cards with a picture and sentences, closed by a click, and hands over
 * missed tiles, which go away when the audio resumes. The cards go through Open and Close of the
 * base, and _tutState carries the kind of card from one to the other for the statistics. The hands
 * bypass both: CheckShowHandTut puts them up, and the active parent of _tutRevive tells
 * OnAudioResume that there is something to take down.
 */
#include "onboarding/cards/tutorial_improv.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(TutorialImprov) {
  using Tutorial = TutorialImprov;
  field("_animator", &Tutorial::_animator).Required();
  field("_leftHand", &Tutorial::_leftHand).Required();
  field("_rightHand", &Tutorial::_rightHand).Required();
  field("_bg", &Tutorial::_bg).Required();
  field("_gotText", &Tutorial::_gotText).Required();
  field("_tutText1", &Tutorial::_tutText1).Required();
  field("_tutText2", &Tutorial::_tutText2).Required();
  field("_tutRevive", &Tutorial::_tutRevive).Required();
  field("timeForClose", &Tutorial::timeForClose);
  method("OnCloseClick", &Tutorial::OnCloseClick);
  method("ShowSample", &Tutorial::ShowSample);
  method("ShowSampleLong", &Tutorial::ShowSampleLong);
}

namespace {

// The values index the event names, sentences and pictures, so their order must match those
// arrays.
enum ImprovedCard { kMainCard, kSlideCard };

// What the statistics hear of a card: the first two by its state.
constexpr const char* kCardShown[] = {"main_gameplay_tutorial_popup_shown", "slider_tutorial_popup_shown"};
constexpr const char* kCardClosed[] = {"main_gameplay_tutorial_popup_close", "slider_tutorial_popup_close"};

// Sends the count as it stands and raises it afterwards: a count of 1 is sent as 1 and stored as
// 2. The song's name goes along for the slide card only, and is empty when there is no song.
void TellCard(const char* event, int state) {
  constexpr const char* kCount = "accumulated_count";
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  const int count = events.GetAccumulatedCount(event, 1);
  if (state == kSlideCard) {
    const auto song = GlobalService::Instance()->CurrentSongPlay();
    events.LogNormalAnalyticMultipleKeyValue(
        event, {{kCount, count}, {"song_name", song ? song->NameForEvents() : ""}});
  } else {
    events.LogNormalAnalytic(event, kCount, std::to_string(count));
  }
  events.SetAccummulatedCount(event, count + 1);
}

// Raises the stored count without sending an event.
void CountOnly(const char* event) {
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  events.SetAccummulatedCount(event, events.GetAccumulatedCount(event, 1) + 1);
}

}  // namespace

void TutorialImprov::OnEnabled() {
  if (GamePlayCore* const field = GamePlayCore::Instance().Get())
    field->OnAudioResume.Add(this, &TutorialImprov::OnAudioResume);
}
void TutorialImprov::OnDisabled() {
  // The field may be gone by the time this is disabled; then there is nothing to unsubscribe from.
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnAudioResume.Remove(this, &TutorialImprov::OnAudioResume);
}

// ---- The cards

void TutorialImprov::ShowTut(int state, std::function<void()> closed) {
  constexpr const char* kSentences[] = {"1339", "1340"};
  constexpr const char* kPictures[] = {"Gameplay", "Slider"};
  // Kept for OnCloseClick, which has to report the closing of the same card.
  _tutState = state;
  _bg->SetActive(true);
  // Any other state has no picture, first sentence or event, but still shows the second sentence
  // and can be closed.
  const bool hasCard = state == kMainCard || state == kSlideCard;
  if (hasCard) {
    _animator->object().SetActive(true);
    _animator->SetTrigger(kPictures[state]);
    TellCard(kCardShown[state], state);
  }
  const int seen = preferences().GetInt(PreferenceKey::kSeenTiles);
  // The same bit that MusicalizationTut sets for its kind 1; the others are kept, so 4 becomes 5.
  if (state == kSlideCard) preferences().SetInt(PreferenceKey::kSeenTiles, seen | 1);
  _tutText1->SetText(hasCard ? Localization::Get(kSentences[state]) : "");
  _tutText1->object().SetActive(hasCard);
  _tutText2->SetText(Localization::Get("TapAndHoldAtLine"));
  _tutText2->object().SetActive(true);
  _gotText->SetActive(false);
  Open(std::move(closed), timeForClose, _gotText);
}

void TutorialImprov::OnCloseClick() {
  // Does nothing until timeForClose has passed. The callback given to ShowTut runs after this
  // block, so a card that it opens isn't hidden by it.
  Close([this] {
    if (_tutState == kMainCard || _tutState == kSlideCard) TellCard(kCardClosed[_tutState], _tutState);
    for (SceneObject* part : {&_animator->object(), _bg.Get(), &_tutText1->object(), &_tutText2->object(),
                              _gotText.Get(), _leftHand.Get(), _rightHand.Get()})
      part->SetActive(false);
  });
}

// ---- The hands

bool TutorialImprov::CheckShowHandTut() {
  constexpr float kLongPhone = 2, kTablet = 1.5f;
  constexpr size_t kMany = 3;
  const Ref<GamePlayLoseLogic> loss = GamePlayLoseLogic::GetInstance(false);
  if (!loss) return false;
  const std::vector<Ref<TileBase>> missed = loss->GetDualLowestTile();
  // Height over width picks the set of offsets: 2400 by 1080 is about 2.2 and counts as a long
  // phone, 1920 by 1080 about 1.8 and is normal, 2048 by 1536 about 1.3 and is a tablet.
  const float shape = ScreenSize().y / ScreenSize().x;
  Vec3 place{xNormal, yNormal};
  float size = sizeNormal;
  if (shape >= kLongPhone) {
    place = {xIphoneX, yIphoneX}, size = sizeIphoneX;
  } else if (shape <= kTablet) {
    place = {xIpad, yIpad}, size = sizeIpad;
  }
  // There is one hand for each half of the lanes, so of two tiles in the same half the later one
  // in the list gets it. The offset across is mirrored for the left hand.
  for (const Ref<TileBase>& tile : missed) {
    const bool isRight = tile->lane >= GamePlayCore::MAX_LANE / 2;
    SceneObject& hand = isRight ? *_rightHand : *_leftHand;
    hand.SetLocalScale(size);
    hand.SetPosition(tile->object().Position() + Vec3(isRight ? place.x : -place.x, place.y));
    hand.SetActive(true);
  }
  _tutRevive->SetText(missed.size() >= kMany ? "You missed the tile(s), tap to continue"
                                             : "You missed the tile, tap to continue");
  // The words appear even if the list of tiles is empty; only a missing lose logic makes the
  // method return false.
  _tutRevive->object().parent()->SetActive(true);
  CountOnly("free_revive_tutorial_shown");
  return true;
}

void TutorialImprov::OnAudioResume() {
  SceneObject& words = *_tutRevive->object().parent();
  // Audio can resume without the hands having been shown. This check keeps the closing from being
  // counted then, or twice for one showing.
  if (!words.IsActive()) return;
  CountOnly("free_revive_tutorial_close");
  for (SceneObject* part : {_leftHand.Get(), _rightHand.Get(), &words}) part->SetActive(false);
}
