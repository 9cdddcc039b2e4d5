/*
 * Fills one row of a ranking board from a `Facts` record. The two derived rows turn their own
 * records into `Facts` and hand them to `RankRow::Show`, which sets texts, medals, marks and rim
 * at once. Another player's picture comes later: the facts wait in `unseen_` until the row has
 * stayed enabled for `pictureAfter` seconds. Disabling the row stops that wait but keeps the
 * facts, and enabling it starts the wait again.
 */
#include "rankings/songs/rank_row.h"

#include "config/config_manager.h"
#include "config/holder/small_records.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/global_service.h"
#include "session/multiplier_system.h"
#include "ui/text/fill_text.h"

DESCRIBE(RankRow) {
  field("place", &RankRow::place).Required();
  field("level", &RankRow::level).Required();
  field("figure", &RankRow::figure).Required();
  // The fields that aren't required may be missing: `Show` checks `multiplier` for null, and with
  // no `marks` its loops do nothing.
  field("multiplier", &RankRow::multiplier);
  field("medals", &RankRow::medals).Required();
  field("portrait", &RankRow::portrait).Required();
  field("userName", &RankRow::userName).Required();
  field("ownRim", &RankRow::ownRim).Required();
  field("marks", &RankRow::marks);
  field("star", &RankRow::star);
  field("crown", &RankRow::crown);
  field("starAndCrownHideColor", &RankRow::starAndCrownHideColor);
}
DESCRIBE(LevelRankingSongItemView_UI) {
  base<RankRow>();
}
DESCRIBE(GlobalLeaderBoardItem_UI) {
  base<RankRow>();
}

// Without the check for an empty id, a profile that has no `facebook_id` would match each row
// without an id.
bool RankRow::IsPlayer(const std::string& id) {
  return !id.empty() && id == Profile().facebook_id;
}

void RankRow::Show(const Facts& facts) {
  constexpr float kAlone = -15;  // a name without a second line stands lower
  const bool isMe = facts.isMe || IsPlayer(facts.id);
  // Places up to 1000 are written in full. Beyond that they are shortened only while multipliers
  // are in use, and a place below 1 becomes "-".
  const bool isShort = facts.place <= 1000 || !MultiplierSystem::IsUsingMultiplier();
  place->SetText(facts.place < 1 ? "-"
                 : isShort       ? std::to_string(facts.place)
                                 : GlobalService::InterpolateRankToString(facts.place));
  // Each medal is set either way, so a row filled a second time loses its old one. Place 2 lights
  // only the second, place 0 none.
  for (int i = 0; i < int(medals.size()); ++i) medals[size_t(i)]->SetActive(facts.place == i + 1);
  // Only the id puts the player's own name here. Callers that set `isMe` without an id must pass
  // the name themselves.
  const std::string& name = IsPlayer(facts.id) ? LevelRankingService::OwnName() : facts.name;
  userName->SetPlainText(name.empty() ? Localization::Get("Unknown") : name);
  const bool hasLevel = !facts.hasMarks && facts.level > 0 &&
                        !ConfigManager::Instance()->SongSuggestionOption().isRemoveLevel();
  level->object().SetActive(hasLevel);
  RectOf(userName->object()).position.y = hasLevel || facts.hasMarks ? 0 : kAlone;
  level->SetText(FillText("198", "-", std::to_string(facts.level)));
  figure->SetText(facts.figure);
  if (multiplier) {
    // A multiplier of 0, which the board by crowns leaves in place, hides the label.
    multiplier->object().SetActive(facts.multiplier > 0 && MultiplierSystem::IsUsingMultiplier());
    multiplier->SetText("x" + std::to_string(facts.multiplier));
  }
  ownRim->SetActive(isMe);
  // Crowns win over stars: with 2 crowns and 3 stars the row shows two crowns.
  ShowPlayerRank(facts.crowns > 0 ? facts.crowns : facts.stars, facts.crowns > 0);
  for (const Ref<Image>& mark : marks) mark->object().SetActive(facts.hasMarks);

  // The earlier player's wait and facts go first, or their picture could still arrive in a row
  // that now shows somebody else.
  asking_.Stop();
  unseen_.reset();
  if (isMe)
    return portrait->Show({.isMe = true, .userId = "profile", .country = facts.country});  // with its face
  portrait->Show({.country = facts.country});
  portrait->picture->SetAddress("");
  if (facts.id.empty() && facts.picture.empty()) return;
  unseen_ = facts;
  AskForPicture();
}

// Does nothing once the picture was asked for, so `OnEnabled` may call it freely.
void RankRow::AskForPicture() {
  if (!unseen_) return;
  const auto ask = [this] {
    // Taking the facts out empties `unseen_`, so the next enabling doesn't ask again. The value is
    // there, because `Show` stops the call before it resets it.
    const Facts facts = *std::exchange(unseen_, std::nullopt);
    if (facts.picture.empty()) return portrait->Show({.userId = facts.id, .country = facts.country});
    portrait->picture->SetAddress(facts.picture);
  };
  asking_.Stop();
  asking_ = CallLater(pictureAfter, ask, {.owner = this});
}

void RankRow::ShowPlayerRank(int count, bool areCrowns) {
  for (int i = 0; i < int(marks.size()); ++i) {
    marks[size_t(i)]->sprite = areCrowns ? crown : star;
    // With a count of 2, the first two marks get the plain colour and the third the hiding one.
    marks[size_t(i)]->colour = i < count ? Colour() : starAndCrownHideColor;
  }
}

void LevelRankingSongItemView_UI::InitUI(const InfoPlayerInSong& player, int itsPlace) {
  // With 500 in `score` and 800 in `scoreMult` this gives 800 while multipliers are in use,
  // otherwise 500. A result of 0 is shown as "-".
  const int score =
      MultiplierSystem::IsUsingMultiplier() ? std::max(player.score, player.scoreMult) : player.score;
  Show({.place = itsPlace,
        .id = player.player_id,
        .name = player.player_name,
        .country = player.country,
        .multiplier = player.multiplier,
        .figure = score > 0 ? std::to_string(score) : "-",
        .stars = player.star,
        .crowns = player.crown,
        .hasMarks = true});
}

void LevelRankingSongItemView_UI::InitUIGlobal(const UserGlobalBySong& player, bool isMe) {
  Show({.place = player.rank,
        .id = player.facebook_id,
        .name = isMe ? LevelRankingService::OwnName() : player.facebook_name,
        .country = player.country,
        .level = player.level,
        .multiplier = std::max(player.multiplier, 1),
        .figure = player.score > 0 ? std::to_string(player.score) : "-",
        .isMe = isMe});
}

void GlobalLeaderBoardItem_UI::Show(int itsPlace, const std::string& id, const std::string& name,
                                    const std::string& country, int itsLevel, int crowns) {
  // The qualifier is needed, because this class's own `Show` hides the one of the base.
  RankRow::Show({.place = itsPlace,
                 .id = id,
                 .name = name,
                 .country = country,
                 .level = itsLevel,
                 .figure = std::to_string(crowns)});
}

void GlobalLeaderBoardItem_UI::InitUIMe(int itsPlace) {
  const PlayerDataModel& player = Profile();
  RankRow::Show({.place = itsPlace,
                 .name = LevelRankingService::OwnName(),
                 .country = player.country,
                 .level = player.Level(),
                 .figure = std::to_string(player.GetTotalCrown()),
                 .isMe = true});
}
