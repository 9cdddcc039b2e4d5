#pragma once

#include <set>

#include "base/bus/singletons.h"
#include "engine/sound/clip.h"
#include "liveops/party/party.h"
#include "liveops/party/party_albums.h"

namespace LiveOp::PartySystem {

// Tells the game what the parties bring: screens find it here, the next start in its preferences. Of two
// parties the later one is seen, and the end of either takes its kinds away.
class PartyListener : public Component {
 public:
  static constexpr const char *PrefLoadingUrl = "Party_LoadingUrl", *PrefIndicatorUrl = "Party_IndicatorUrl",
                              *PrefLoadingBGMUrl = "Party_LoadingBGMUrl";

  // Each is none while no party has one.
  struct Look {
    std::shared_ptr<APFeature> play;
    std::shared_ptr<MainMenuFeature> menu;
    std::shared_ptr<ResultFeature> result;
    std::shared_ptr<AlbumPromoFeature> promotion;
    std::shared_ptr<SongOfTheDayFeature> songOfTheDay;
  };
  static Look& Current();
  // Whether a picture or sound of a party is on the device.
  static bool IsDataCached(const std::string& url);

  void OnFirstFrame() override;

 private:
  void OnPartyReceive(const PartyPtr& party);
  void OnPreload(const Party::PartyEventArgs& args);
  void OnActivate(const Party::PartyEventArgs& args);
  void OnDeactivate(const Party::PartyEventArgs& args);

  void Fetch(const PreloadProperty& property);
  void TakeSounds(const SfxFeature& sounds);
  void GiveSoundBack();
  static void ForgetNextStart();

  PartyAlbums albums_;
  std::set<std::string> fetching_;
  std::string playSound_;        // of a party, on the way into a song
  Ref<AudioClip> ownPlaySound_;  // that it stands for
};

}  // namespace LiveOp::PartySystem
