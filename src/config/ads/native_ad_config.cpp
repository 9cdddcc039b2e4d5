/*
 * Describes the cross-promotion games for reading from text, and moves on from the one shown to
 * another not yet noted as opened. What was opened is kept in the preferences under each game's
 * crossname, while the list in memory only shrinks.
 */
#include "config/ads/native_ad_config.h"

#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"

DESCRIBE(CrossPromotionModel) {
  using Game = CrossPromotionModel;
  field("crossname", &Game::crossname);
  field("title", &Game::title);
  field("textbtn", &Game::textbtn);
  field("subtitle", &Game::subtitle);
  field("socialcontext", &Game::socialcontext);
  field("enableinandroid", &Game::enableinandroid);
  field("enableinios", &Game::enableinios);
  field("iconURL", &Game::iconURL);
  field("appstoreURL", &Game::appstoreURL);
  field("googleplayURL", &Game::googleplayURL);
}
DESCRIBE(NativeAdConfig) {
  field("crossdefault", &NativeAdConfig::crossdefault);
  field("currentcross", &NativeAdConfig::currentcross);
  field("data", &NativeAdConfig::data);
}

void NativeAdConfig::ResetAndRandomNewCross() {
  if (data.empty()) {
    currentcross = crossdefault;
    return;
  }
  // With no current game, nothing was opened yet, so this pass drops the games not meant for
  // Android instead.
  if (!currentcross.crossname.empty()) {
    engine::preferences().SetInt(currentcross.crossname, 1);
    engine::preferences().Save();
  } else {
    std::erase_if(data, [](const CrossPromotionModel& game) { return !game.enableinandroid; });
  }
  // Comes after the note above, so the game just left is dropped too: with A, B and C listed and A
  // shown, the draw is between B and C. A missing preference reads as -1, meaning not opened.
  std::erase_if(data, [](const CrossPromotionModel& game) {
    return engine::preferences().GetInt(game.crossname, -1) != -1;
  });
  currentcross = data.empty() ? crossdefault : data[size_t(engine::Dice().Range(0, int(data.size())))];
}
