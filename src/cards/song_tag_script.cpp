/*
 * Draws a song's tag: its text, colours and width. UpdateUI looks the tag up among the configured
 * styles with FindStyle, and falls back to plain colours if there is none. A tag without a style,
 * or with a lone gradient colour, is logged through ComplainOnce but still drawn. Everything is
 * set anew on each call, so one tag can show different texts in turn.
 */
#include "cards/song_tag_script.h"

#include <set>

#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "ui/hex_colour.h"

DESCRIBE(Orvane::SongTagScript) {
  field("_text", &Orvane::SongTagScript::_text).Required();
  field("_background", &Orvane::SongTagScript::_background).Required();
}

namespace Orvane {
namespace {

using Norq::GameConfig::FontStyle;
using Norq::GameConfig::GameConfigManager;
using Norq::GameConfig::SongTagDifficultyConfigData;

constexpr float kTagMargin = 24, kWidestTag = 120;
constexpr Colour kPlainText{0xA7 / 255.0f, 0x9F / 255.0f, 0xC9 / 255.0f},
    kPlainGround{0x2C / 255.0f, 0x24 / 255.0f, 0x59 / 255.0f};

struct LoggedTags {
  std::set<std::string, std::less<>> texts;
};

// Complains about a tag once, however often it comes by.
void ComplainOnce(std::string_view tag, const std::string& complaint) {
  // The set is keyed by the tag alone, so a tag's first complaint also silences a different one
  // about it later.
  if (PerRun<LoggedTags>().texts.emplace(tag).second) LogError(complaint);
}

// Ignores case, and the first match wins. The result points into styles, so it is good only while
// that vector lives unchanged.
const SongTagDifficultyConfigData* FindStyle(const std::vector<SongTagDifficultyConfigData>& styles,
                                             std::string_view tag) {
  const std::string wanted = ToLower(tag);
  for (const SongTagDifficultyConfigData& style : styles) {
    if (ToLower(style.title) == wanted) return &style;
  }
  return nullptr;
}

}  // namespace

void SongTagScript::UpdateUI(std::string_view tag) {
  const auto config = GameConfigManager::Shared().FeatureConfig->SongDifficulty.Config();
  const SongTagDifficultyConfigData* const style = FindStyle(config->songTagConfigData, tag);
  if (!style) ComplainOnce(tag, "difficulty not found: " + std::string(tag));
  _text->style.markup = false;
  _text->style.bold =
      config->songTagFontStyle == FontStyle::Bold || config->songTagFontStyle == FontStyle::BoldAndItalic;
  _text->style.italic =
      config->songTagFontStyle == FontStyle::Italic || config->songTagFontStyle == FontStyle::BoldAndItalic;
  _text->SetText(Localization::Get(tag, tag, false, false));
  _text->colour = style ? HextoColor(style->titleColor) : kPlainText;

  const size_t colours = style ? style->gradientColors.size() : 0;
  if (colours == 1) ComplainOnce(tag, "gradientColors count < 2: 1");
  GradientTextEffect* const gradient = _background->object().Get<GradientTextEffect>();
  if (gradient) {
    if (colours >= 2) {
      gradient->colors = {HextoColor(style->gradientColors[0]), HextoColor(style->gradientColors[1])};
      gradient->Redraw();
    }
    // Switched off as well as on, since the tag shown before may have had a gradient.
    gradient->SetEnabled(colours >= 2);
  }
  // No style gives the plain ground, no gradient colour the style's backgroundColor, and a single
  // one is used flat. From two on, the first two go to the gradient and the ground gets a default
  // colour.
  if (!style) {
    _background->colour = kPlainGround;
  } else if (colours < 2) {
    _background->colour = HextoColor(colours == 1 ? style->gradientColors[0] : style->backgroundColor);
  } else {
    _background->colour = {};
  }
  // Measured last, as text, bold and italic all bear on the width. A text 80 wide makes a tag of
  // 104; one of 110 would make 134 and is held at 120.
  RectOf(object()).SetWidth(std::min(_text->PreferredSize().x + kTagMargin, kWidestTag));
}

}  // namespace Orvane
