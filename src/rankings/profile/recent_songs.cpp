/*
 * Fills a fixed set of cards with the songs played last, and shows another object when there are
 * none. Refresh runs on enabling and again after PlayerDataSyncFinished, since the profile may
 * hold other songs by then.
 */
#include "base/bus/message_bus.h"
#include "cards/song_card_ugui.h"
#include "cards/songs_of_rows.h"
#include "config/holder/home_tab.h"
#include "engine/data/describe.h"

using Orvane::Cantrels::SongCardUGUI;

// What the player has played last, to be played again from here.
class RecentSongs : public Component {
 public:
  std::vector<Ref<SongCardUGUI>> cards;
  Ref<SceneObject> none;  // in their place, with a way to the songs

  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &RecentSongs::OnOtherState);
    Refresh();
  }
  void ChooseSong();

 private:
  void OnOtherState(Message&) { Refresh(); }
  void Refresh();
};

DESCRIBE(RecentSongs) {
  field("cards", &RecentSongs::cards).Required();
  field("none", &RecentSongs::none).Required();
  method("ChooseSong", &RecentSongs::ChooseSong);
}

void RecentSongs::Refresh() {
  // No more songs are asked for than there are cards. With five cards and three songs, the last
  // two cards are switched off and skipped, as songs[3] doesn't exist.
  const std::vector<SongRow> songs = SongsOfRow(E_DISCOVERY::RECENTLY_PLAY, int(cards.size()));
  none->SetActive(songs.empty());
  for (size_t i = 0; i < cards.size(); ++i) {
    SongCardUGUI& card = *cards[i];
    card.object().SetActive(i < songs.size());
    if (i >= songs.size()) continue;
    card.SetModel(songs[i]);
    card.SetTxtIndex(int(i) + 1), card.tempPos = int(i) + 1, card.from = "profile";
  }
}

void RecentSongs::ChooseSong() {
  // Home is asked for first; the second message then makes ProfilerUserPopup close.
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
  MessageBus::Announce(Message(MessageBusType::UserProfileClose));
}
