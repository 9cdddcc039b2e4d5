/*
 * Picks a localization key by phase or by the ending of a rank and fills in the time or the
 * number.
 */
#include "rankings/tournaments/tournament_texts.h"

#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

// Underscores in the stored name become spaces; an empty name falls back to the localized word.
std::string TournamentName() {
  std::string name = preferences().GetText(Tournament::TOUR_NAME);
  std::ranges::replace(name, '_', ' ');
  return name.empty() ? Localization::Get("Tournament") : name;
}

std::string TournamentTimeText(const Tournament::Moment& now, const char* ahead) {
  using enum Tournament::Phase;
  if (now.phase == Over) return Localization::Get("TournamentOver");
  const char* const key = now.phase == Running ? "TournamentEndsIn" : ahead;
  return FillText(key, {GlobalService::GetTimeText(now.seconds)});
}

// English has four endings for places, and other languages may say all in one way.
std::string TournamentPlaceText(int rank) {
  // 21 gives last 1 and teens 2, so "TournamentCame1"; 112 gives teens 1, so
  // "TournamentCameOther".
  const int last = rank % 10, teens = rank % 100 / 10;
  const bool isOwn = last >= 1 && last <= 3 && teens != 1;
  return FillText("TournamentCame" + (isOwn ? std::to_string(last) : "Other"), {std::to_string(rank)});
}
