/*
 * Carries what parties bring into the rest of the game. It hooks onto the manager, then onto each
 * party received: preloading fetches files, activation puts the features into the shared Look and
 * the preferences, and deactivation takes them out again. Presentation, session and home don't
 * know parties; they ask through functions set at the start, which read the Look at the moment of
 * asking. Loads can end after their party has, so their callbacks compare what they fetched with
 * what is wanted now.
 */
#include "liveops/party/party_listener.h"

#include "actions/home_questions.h"
#include "audio/audio_effect_manager.h"
#include "bridge/qrd_helper.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "liveops/party/party_manager.h"
#include "presentation/presentation_questions.h"
#include "session/song_of_the_day.h"

using namespace LiveOp::PartySystem;

DESCRIBE(PartyListener) {}

namespace {

constexpr int kPage = 100;  // songs

// The pages of a playlist, until it is whole or one brings nothing new.
void FetchSongs(const std::shared_ptr<SongOfTheDayFeature>& day, size_t known) {
  // Each answer adds to the playlist kept by QRDHelper, and known is its total before the page.
  // For 250 songs the totals could run 100, 200, 250, with the last one complete. A total that
  // doesn't grow ends the calls, which would otherwise go on for ever.
  QRDHelper::Instance()->GetSongByPlaylist(day->playlistId, kPage, [day, known](const SongPage& page) {
    const auto& lists = QRDHelper::Instance()->CachePlaylists;
    const auto list = lists.find(day->playlistId);
    // On an error the songs stay as they were, and nothing is refreshed.
    if (!page.error.empty() || list == lists.end()) return;
    const size_t now = size_t(list->second.Total());
    if (!list->second.isCompleted && now > known) return FetchSongs(day, now);
    day->sotd.songs = list->second.songs;
    // The party may have ended or given way to another meanwhile; then nobody sees this day, and
    // there is nothing to refresh.
    if (PartyListener::Current().songOfTheDay == day) SongOfTheDay::Instance()->RefreshSOTD();
  });
}

// Each answer is nullopt while no party has something to offer, which leaves the choice to the one
// who asked.
[[maybe_unused]] const bool partyAnswers = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByPresentation().partyCosmetics = []() -> std::optional<CosmeticIds> {
    const auto& play = PartyListener::Current().play;
    if (!play) return std::nullopt;
    return CosmeticIds{play->themeBundleName, play->tileBundleName, play->moodBundleName};
  };
  AskedBySession().songOfTheDayFeature = []() -> std::optional<SOTDFeature> {
    const auto& day = PartyListener::Current().songOfTheDay;
    // Held back until FetchSongs has brought the songs, so that no empty song of the day is shown.
    if (!day || day->sotd.songs.empty()) return std::nullopt;
    return day->sotd;
  };
  AskedByHome().promotionPlace = []() -> std::optional<int> {
    const auto& promotion = PartyListener::Current().promotion;
    if (!promotion || !promotion->IsReady()) return std::nullopt;
    return promotion->position;
  };
});

}  // namespace

PartyListener::Look& PartyListener::Current() {
  return PerRun<Look>();
}

bool PartyListener::IsDataCached(const std::string& url) {
  const Ref<PartyManager> manager = PartyManager::Instance();
  // Only tells what AddPreloadUrl has recorded. Without a manager, or for a blank address, the
  // answer is no.
  return manager && !Trim(url).empty() && manager->CachedAssets().contains(url);
}

void PartyListener::OnFirstFrame() {
  const Ref<PartyManager> manager = PartyManager::Instance();
  manager->OnPartyReceive.Add(this, &PartyListener::OnPartyReceive);
  // The manager announces a list after it has ended the old parties and before it requests the new
  // ones, so what is forgotten here can be set again by parties of the new list.
  manager->OnListReceive.Add(this, [] { ForgetNextStart(); });
}

void PartyListener::OnPartyReceive(const PartyPtr& party) {
  // The manager calls this before it starts the party's routine, so even the first preload is
  // heard.
  party->OnPreload.Add(this, &PartyListener::OnPreload);
  party->OnActivate.Add(this, &PartyListener::OnActivate);
  party->OnDeactivate.Add(this, &PartyListener::OnDeactivate);
}

// ---- Ahead of it

void PartyListener::OnPreload(const Party::PartyEventArgs& args) {
  for (const FeaturePtr& feature : args.party->features) {
    for (const PreloadProperty& property : feature->Preloads()) Fetch(property);
  }
}

// Pictures and sounds are only fetched: whoever shows one unpacks it. What isn't one is asked for again.
void PartyListener::Fetch(const PreloadProperty& property) {
  const std::string& value = property.value;
  // The insert has to stand last: it marks the value as being fetched, and only end takes the mark
  // away. It also keeps two features with the same address from loading it twice.
  if (Trim(value).empty() || IsDataCached(value) || !fetching_.insert(value).second) return;
  const auto end = [this, value](bool isHere) {
    // The mark goes on failure too, so that a later preload can try again.
    fetching_.erase(value);
    if (isHere) PartyManager::Instance()->AddPreloadUrl(value);
  };
  const auto fail = [end](const std::string&) { end(false); };
  if (property.type == PreloadProperty::PropertyType::Bundle) {
    Resources2::Load_AssetBundle<Template>(value)
        .Set_OnError(this, fail)
        .Set_OnComplete(this, [end](const Ref<Template>& loaded) { end(bool(loaded)); });
    return;
  }
  const bool isPicture = property.type == PreloadProperty::PropertyType::Image;
  const auto take = [end, isPicture](const std::string& file) {
    int width = 0, height = 0;
    // A server may answer with a page in place of the file. A picture therefore needs a readable
    // size, and a sound mustn't begin with "<", as HTML does.
    end(isPicture ? ReadPictureSize(file, width, height) : !Trim(file).starts_with('<'));
  };
  Resources2::Load_WebCache<std::string>(value)
      .PreferWebContent()
      .Set_OnError(this, fail)
      .Set_OnComplete(this, take);
}

// ---- On and off

void PartyListener::OnActivate(const Party::PartyEventArgs& args) {
  const Party& party = *args.party;
  Look& now = Current();
  if (const auto play = party.First<APFeature>()) now.play = play;
  if (const auto menu = party.First<MainMenuFeature>()) now.menu = menu;
  if (const auto result = party.First<ResultFeature>()) now.result = result;
  if (const auto loading = party.First<LoadingFeature>()) {
    // Only set where the feature has an address, so an empty one doesn't wipe what is already
    // kept.
    if (!loading->loadingUrl.empty()) preferences().SetText(PrefLoadingUrl, loading->loadingUrl);
    if (!loading->indicatorUrl.empty()) preferences().SetText(PrefIndicatorUrl, loading->indicatorUrl);
    preferences().Save();
  }
  if (const auto sounds = party.First<SfxFeature>()) TakeSounds(*sounds);
  if (party.First<AlbumFeature>()) albums_.Add(*this, args.party);
  // The card's list of pictures and the playlist are asked for right at activation, so without a
  // network these two are left out. The kinds above are taken up offline as well.
  if (NetworkReachability() == Reachability::None) return;
  if (const auto promotion = party.First<AlbumPromoFeature>()) {
    // The former card would otherwise go on taking turns, though no one sees it.
    if (now.promotion) now.promotion->End();
    now.promotion = promotion;
    promotion->Begin();
  }
  if (const auto day = party.First<SongOfTheDayFeature>()) {
    now.songOfTheDay = day;
    if (QRDHelper::IsSetUp() && !day->playlistId.empty()) FetchSongs(day, 0);
  }
}

void PartyListener::OnDeactivate(const Party::PartyEventArgs& args) {
  const Party& party = *args.party;
  Look& now = Current();
  if (party.First<APFeature>()) now.play = nullptr;
  if (party.First<MainMenuFeature>()) now.menu = nullptr;
  if (party.First<ResultFeature>()) now.result = nullptr;
  if (party.First<LoadingFeature>()) {
    preferences().Delete(PrefLoadingUrl);
    preferences().Delete(PrefIndicatorUrl);
    preferences().Save();
  }
  if (party.First<SfxFeature>()) {
    preferences().Delete(PrefLoadingBGMUrl);
    preferences().Save();
    GiveSoundBack();
  }
  if (party.First<AlbumFeature>()) albums_.Remove(*this, args.party);
  if (party.First<AlbumPromoFeature>()) {
    // There may be none, as a party that was activated offline didn't set its card.
    if (now.promotion) now.promotion->End();
    now.promotion = nullptr;
  }
  if (party.First<SongOfTheDayFeature>() && now.songOfTheDay) {
    // The Look is emptied before the refresh, because the refresh may ask for the feature and
    // mustn't get the old one. If the songs hadn't come, the day was never offered, so no refresh
    // is needed.
    const bool hadSongs = !std::exchange(now.songOfTheDay, nullptr)->sotd.songs.empty();
    if (hadSongs) SongOfTheDay::Instance()->RefreshSOTD();
  }
}

// A party that is in no list any more can't end.
void PartyListener::ForgetNextStart() {
  Preferences& kept = preferences();
  bool isChanged = false;
  for (const char* const key : {PrefLoadingUrl, PrefIndicatorUrl, PrefLoadingBGMUrl}) {
    if (!kept.Has(key)) continue;
    kept.Delete(key);
    isChanged = true;
  }
  // Written to disk only if a key was really there.
  if (isChanged) kept.Save();
}

// ---- Sounds

void PartyListener::TakeSounds(const SfxFeature& sounds) {
  if (!sounds.bgmLoadingUrl.empty()) {
    preferences().SetText(PrefLoadingBGMUrl, sounds.bgmLoadingUrl);
    preferences().Save();
  }
  if (sounds.soundPlayClickUrl.empty()) return;
  // Remembers which sound is wanted, so that the callback can tell a late clip from the current
  // one.
  playSound_ = sounds.soundPlayClickUrl;
  Resources2::Load_WebCache<AudioClip>(playSound_)
      .Set_OnComplete(this, [this, url = playSound_](const Ref<AudioClip>& clip) {
        if (url != playSound_ || !clip) return;
        Ref<AudioClip>& sound = AudioEffectManager::Instance()->playGame;
        // Kept only the first time. If a second party follows the first, playGame already holds
        // the first party's clip, and saving that would lose the game's own sound.
        if (!ownPlaySound_) ownPlaySound_ = sound;
        sound = clip;
      });
}

void PartyListener::GiveSoundBack() {
  // Also turns away a clip that is still loading, as its address no longer matches.
  playSound_.clear();
  // The exchange empties ownPlaySound_, so that the next party saves the game's sound anew.
  if (ownPlaySound_) AudioEffectManager::Instance()->playGame = std::exchange(ownPlaySound_, {});
}
