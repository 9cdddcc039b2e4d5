// The scene "Styles": each style on a card and on a button, and pictures from bundles.

#include "cards/song_card_ugui.h"
#include "catalogue/assets/bundles/load_ab.h"
#include "catalogue/assets/styles/button_bg_style.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/scene/scenes.h"
#include "engine/time/scheduler.h"

// Builds its samples on the first frame, and again whenever one of the two described methods is
// called. Both go through Fill, which differs only in the texts that it puts on the cards, so
// short and long ones can be compared on the same styles.
class StyleSamples : public Component {
 public:
  Ref<SceneObject> cards, buttons;
  std::vector<Ref<LoadABImage2>> slow;

  void OnFirstFrame() override { ShowSample(); }
  void ShowSample() { Fill("Ode", "Beethoven"); }
  void ShowSampleLong() {
    Fill("Twelve variations on Ah! vous dirai-je, maman, for four hands",
         "Wolfgang Amadeus Mozart, arranged by his sister");
  }

 private:
  void Fill(const std::string& title, const std::string& artist);
};

DESCRIBE(StyleSamples) {
  field("cards", &StyleSamples::cards).Required();
  field("buttons", &StyleSamples::buttons).Required();
  field("slow", &StyleSamples::slow);
  method("ShowSample", &StyleSamples::ShowSample);
  method("ShowSampleLong", &StyleSamples::ShowSampleLong);
}

void StyleSamples::Fill(const std::string& title, const std::string& artist) {
  // Both lists are emptied first, or a second call would add its samples to the old ones. The loop
  // ends only because DestroyNow takes the child out of the list at once; a delayed removal would
  // keep it running for ever.
  for (const Ref<SceneObject>& list : {cards, buttons}) {
    while (!list->children().empty()) DestroyNow(*list->children().front());
  }
  const Ref<Template> card = LoadResource<Template>("kit/SongCard"),
                      button = LoadResource<Template>("templates/StyledButton");
  const char* const covers[] = {"ode-to-joy", "winter", "fur-elise", "lanterns"};
  int count = 0;
  for (const SongCard_BGStyle::BGStyleInfo& style : SongCard_BGStyle::Api()->listStyle) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    // Must stand before the cover is chosen, as count goes up there. The first style gets id 950
    // and the first cover; the fifth gets 954 and, with 4 % 4 = 0, the first cover again.
    song->id = 950 + count;
    song->songName = title;
    song->singerName = artist;
    song->levelUnlock = -3;
    song->coverUrl = "jar:covers/" + std::string(covers[count++ % 4]) + ".png";
    song->bgitemsongurl = style.id;
    if (style.id == "gold") song->bgCornerImgUrl = "jar:new_ad_icon.png";
    Instantiate(*card, cards.Get()).Get<Orvane::Cantrels::SongCardUGUI>()->SetModel(song);
  }
  const auto add = [&](const std::string& id) {
    SceneObject& made = Instantiate(*button, buttons.Get());
    made.GetInChildren<Label>()->SetText(id);
    made.Get<BtnStyleLoader>()->SetId(id);
  };
  for (const auto& style : Button_BGStyle::Api()->listColorStyle) add(style.id);
  for (const auto& style : Button_BGStyle::Api()->listConnerStyle) add(style.id);

  constexpr double kApart = 0.7;  // seconds, as from a slow server
  const char* const pictures[] = {"piano_album", "band_album", "guitar_album"};
  for (size_t i = 0; i < slow.size(); ++i) {
    // The pictures come one by one, after 0.7, 1.4 and 2.1 seconds and so on. On a second Fill a
    // picture that still has the same link stays as it is, because UpdateABLink ignores a link
    // that didn't change.
    CallLater(kApart * double(i + 1),
              [image = slow[i], name = pictures[i % 3]] {
                // The picture may be gone by the time the call comes.
                if (image) image->UpdateABLink(std::string("songlist/cover|") + name);
              },
              {.owner = this});
  }
}
