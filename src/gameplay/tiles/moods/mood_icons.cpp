/*
 * Swaps the pictures of up to three renderers for those of a mood. The mood's number comes from
 * GlobalService when the component is enabled, and from a MoodChange message after that, which
 * takes effect after a short delay. Both ways end in ChangeBgMainSprite, which looks the number up
 * in a map.
 */
#include "gameplay/tiles/moods/mood_icons.h"

#include "engine/data/describe.h"
#include "session/global_service.h"

DESCRIBE(MoodIcons) {
  field("iconSprite", &MoodIcons::iconSprite);
  field("touchSprite", &MoodIcons::touchSprite);
  field("lineSprite", &MoodIcons::lineSprite);
  field("moodChangeIcons", &MoodIcons::moodChangeIcons);
  field("moodChangeTouchs", &MoodIcons::moodChangeTouchs);
  field("moodChangeLine", &MoodIcons::moodChangeLine);
  field("mapIndexForIcon", &MoodIcons::mapIndexForIcon);
  field("timeChangeIcon", &MoodIcons::timeChangeIcon);
}

void MoodIcons::OnCreated() {
  MessageBus::Subscribe(MessageBusType::MoodChange, this, &MoodIcons::OnMoodChange);
}

void MoodIcons::OnEnabled() {
  ChangeBgMainSprite(GlobalService::Instance()->bgIdxMoodChange);
}

void MoodIcons::Show(bool show) {
  if (iconSprite) iconSprite->object().SetActive(show);
}

void MoodIcons::OnMoodChange(Message& message) {
  // A message whose data isn't an int gives null here and is ignored.
  const int* const mood = message.data.As<int>();
  if (!mood) return;
  // The number is copied into the callback, since the message need not outlast this call.
  CallLater(timeChangeIcon, [this, mood = *mood] { ChangeBgMainSprite(mood); },
            {.owner = this, .gameTime = true});
}

void MoodIcons::ChangeBgMainSprite(int mood) {
  if (mapIndexForIcon.empty()) return;
  // With the default map, mood 4 gives picture 3, and so does mood 9, which is clamped to the last
  // entry; mood -1 counts as 0. A negative entry turns into a huge index, which the check below
  // refuses.
  const size_t picture =
      size_t(mapIndexForIcon[size_t(std::clamp(mood, 0, int(mapIndexForIcon.size()) - 1))]);
  const auto change = [picture](const Ref<SpriteRenderer>& shown, const std::vector<Ref<Sprite>>& pictures) {
    // Each list is checked by itself, so a renderer whose list is too short keeps the picture it
    // has.
    if (shown && picture < pictures.size()) shown->sprite = pictures[picture];
  };
  change(iconSprite, moodChangeIcons);
  change(touchSprite, moodChangeTouchs);
  change(lineSprite, moodChangeLine);
}
