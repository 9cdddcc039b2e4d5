/*
 * Offers the pack that contains the current song after a trial, and returns to the song list once
 * it is bought. ShowUIPack finds the pack and chooses between a popular panel and the normal parts
 * by the name of the current theme. The ways out meet in ReturnSongList, which acts once and only
 * after isShowed is set.
 */
#include "shop/trial/buy_pack_in_main_game.h"

#include "analytics/analytics_helper.h"
#include "cards/album_purchase.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "session/global_service.h"
#include "shop/trial/trial_themes_ctrl.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(PopularSongObject) {
  field("obj", &PopularSongObject::obj).Required();
  field("SongId", &PopularSongObject::SongId);
  field("contentFade", &PopularSongObject::contentFade);
  field("bgFade", &PopularSongObject::bgFade);
}
DESCRIBE(BuyPackInMainGame) {
  base<TrialContent>();
  field("normalObs", &BuyPackInMainGame::normalObs);
  field("popularObs", &BuyPackInMainGame::popularObs);
  field("content", &BuyPackInMainGame::content).Required();
  field("titlePopularTween", &BuyPackInMainGame::titlePopularTween);
  method("BuyPack", &BuyPackInMainGame::BuyPack);
  method("ReturnSongList", &BuyPackInMainGame::ReturnSongList);
  method("FadeInContent", &BuyPackInMainGame::FadeInContent);
  method("ShowPopularPackContentEffectTitle", &BuyPackInMainGame::ShowPopularPackContentEffectTitle);
}

namespace {

constexpr float kContentWaits = 1.5f, kPanelFades = 0.5f;  // seconds

void FadeInPanel(const Ref<CanvasGroup>& group) {
  // A fade that is not set is skipped, so callers may pass optional groups unchecked.
  if (group) TweenNumber(*group, 0, 1, kPanelFades, [=](float alpha) { group->alpha = alpha; });
}

}  // namespace

void BuyPackInMainGame::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnBuySong, this, &BuyPackInMainGame::OnPurchased);
}

void BuyPackInMainGame::ShowUIPack() {
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  // A pack that is already set is kept; the search by song runs only without one.
  if (const auto& packs = ConfigManager::Instance()->configSongPack; !dataPack && song && packs)
    dataPack = packs->GetPackContanSongId(song->GetCorrectSongId());
  // Set before the early return, because ReturnSongList does nothing while this is false and the
  // player would stay here.
  isShowed = true;
  if (!dataPack) return ReturnSongList();
  const auto& theme = CantrelGameplayData::Instance()->currentThemes;
  // Needs at least one panel, since Panel() falls back on the first.
  const bool isPopular =
      !popularObs.empty() && theme && theme->object().name().find("POPULAR") != std::string::npos;
  // Compared by address, so just one panel shows even if two carry the same SongId.
  for (const PopularSongObject& panel : popularObs) panel.obj->SetActive(isPopular && &panel == &Panel());
  for (const Ref<SceneObject>& part : normalObs) part->SetActive(!isPopular);
  if (isPopular) {
    object().SetActive(true);
    content->alpha = 0;
    FadeInPanel(Panel().bgFade);
    AnalyticsHelper::Instance().LogNormalAnalytic("popular_trial_show");
  } else {
    ShowTrialStep(dataPack);
  }
  AnalyticsHelper::Instance().LogNormalAnalytic("Freetrial_pack_show", "SongpackID",
                                                std::to_string(dataPack->id));
}

// The album's, else the first.
const PopularSongObject& BuyPackInMainGame::Panel() const {
  // SongId is matched with the id of the pack, not with that of a song.
  const auto mine =
      std::find_if(popularObs.begin(), popularObs.end(),
                   [this](const PopularSongObject& panel) { return panel.SongId == dataPack->id; });
  return mine == popularObs.end() ? popularObs.front() : *mine;
}

void BuyPackInMainGame::FadeInContent() {
  CallLater(kContentWaits,
            [this] {
              // Checked when the wait ends, not at the call, as Panel() reads both the panels and
              // the pack.
              if (!popularObs.empty() && dataPack) FadeInPanel(Panel().contentFade);
              isShowed = true;
            },
            {.owner = this});
}

void BuyPackInMainGame::ShowPopularPackContentEffectTitle() {
  FadeInPanel(titlePopularTween);
}

void BuyPackInMainGame::BuyPack() {
  // A purchase may be reported here and by OnPurchased as well; ReturnSongList lets only the first
  // one through.
  if (isShowed && BuyAlbum(dataPack, "freetrial")) ReturnSongList();
}

void BuyPackInMainGame::OnPurchased(Message&) {
  if (HasSold()) ReturnSongList();
}

void BuyPackInMainGame::ReturnSongList() {
  // `clicked` is set only once isShowed holds, so a call that comes too early does not use up the
  // single return.
  if (isShowed && !std::exchange(clicked, true)) ReturnFromTrial();
}
