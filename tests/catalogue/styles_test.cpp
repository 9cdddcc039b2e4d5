// The dress of cards and buttons, pictures from bundles, and the catalogues of sprites.

#include <gmock/gmock.h>

#include "catalogue/assets/addressables/addressable_assets_database.h"
#include "catalogue/assets/bundles/load_ab.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/styles/button_bg_style.h"
#include "catalogue/assets/styles/song_card_bg_style.h"
#include "catalogue/bundle_server.h"
#include "config/shipped.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "picture.h"

namespace {

class StylesTest : public Shipped {
 protected:
  StylesTest() {
    Ship("so/SongCard_BGStyle.json", R"({"listStyle": [{"id": "plain", "url": "card|plain"},
        {"id": "dawn", "connerColor": ["#FF0000", "#00FF00", "#0000FF", "#FFFFFF"]},
        {"id": "http://nowhere", "connerColor": ["white", "white", "white", "white"]}],
        "themesPopular": [{"packId": 4, "songType": "PACK", "bgStyleId": "plain"}, {"songId": 7, "bgStyleId": "dawn"},
        {"songType": "COIN", "bgStyleId": "gold"}]})");
    Ship("so/Button_BGStyle.json", R"({"listConnerStyle": [{"id": "both", "textColor": "#000000",
        "connerColor": ["#FF0000", "#00FF00", "#0000FF", "#FFFFFF"]}],
        "listColorStyle": [{"id": "both", "onlycolor": "#FF0000"}, {"id": "red", "onlycolor": "#FF0000", "textColor": "#00FF00"}]})");
    Ship("card/plain.png", WhitePng());
    app_ = &Start();
  }
  // A picture of the web, so many pixels high.
  void Serve(const std::string& path, int height, double delay = 0) {
    server_.Answers(path, {.body = WhitePng(10, height), .delay = delay});
  }

  HttpPeer server_;
  TestApp* app_;
};

// The parts of a card wired by hand. Its image has a sprite of its own from the start, as that is
// what the loader has to put back when a style brings no picture.
struct Card {
  Card() {
    SceneObject& root = SceneObject::Make("Card");
    loader = root.Add<BGStyleLoader>();
    loader->img = root.Add<Image>();
    loader->uiGradient = root.Add<CornerGradient>();
    SceneObject& corner = SceneObject::Make("Corner", &root);
    corner.Add<UiRect>();
    loader->imgCorner = corner.Add<Image>();
    loader->img->sprite = Sprite::Make(Texture::Make(1, 1, "abcd"));
  }
  Ref<BGStyleLoader> loader;
};

}  // namespace

TEST_F(StylesTest, ACardWearsWhatWasNamedLast) {
  const Card card;
  const Ref<Sprite> own = card.loader->img->sprite;
  const auto shown = [&] { return card.loader->img->sprite; };
  const std::string slow = server_.Url("/a/card.png"), quick = server_.Url("/b/card.png");
  // The picture named first arrives a second later than the one named last and must not replace
  // it. Their heights differ, and so do their addresses, though the file name is the same.
  Serve("/a/card.png", 10, 1);
  Serve("/b/card.png", 20);
  card.loader->SetId(slow);
  card.loader->SetId(quick);
  app_->run(2);
  EXPECT_EQ(shown(), ImageFactory::GetWithoutCheck(quick));
  EXPECT_NE(ImageFactory::GetWithoutCheck(slow), shown()) << "one file name, two pictures";

  // This style has corner colours and no picture, so the card's own sprite returns and the
  // gradient goes on.
  card.loader->SetId("dawn");
  EXPECT_EQ(shown(), own);
  EXPECT_TRUE(card.loader->uiGradient->IsEnabled());
  card.loader->SetId("plain");
  app_->run(0.1);
  EXPECT_EQ(shown()->name, "plain");
  EXPECT_FALSE(card.loader->uiGradient->IsEnabled());
  const Card next;
  next.loader->SetId("plain");
  EXPECT_EQ(next.loader->img->sprite->name, "plain") << "at once";
  // Were the id looked up among the styles first, the four white corners would switch the gradient
  // on.
  card.loader->SetId("http://nowhere");
  EXPECT_FALSE(card.loader->uiGradient->IsEnabled()) << "an address, even if a style has that name";
  for (const char* unknown : {"none", ""}) {
    card.loader->SetId(unknown);
    EXPECT_EQ(shown(), own);
  }
}

TEST_F(StylesTest, ACardWearsWhatItsSongAlbumOrKindDoes) {
  const struct {
    int id, album;
    SongTypes kind;
    const char *own, *style;
  } kCases[] = {{7, 4, SongTypes::PACK, "", "dawn"},
                {8, 4, SongTypes::PACK, "", "plain"},
                {8, 5, SongTypes::PACK, "", ""},
                {8, 4, SongTypes::COIN, "", "gold"},
                {7, 4, SongTypes::PACK, "night", "night"}};
  // The song's own name wins, then an entry for its id, then one for album and kind together, then
  // one for the kind alone. Song 7 is "dawn" although its album 4 is "plain"; song 8 in album 4 is
  // "plain" as PACK but "gold" as COIN.
  for (const auto& [id, album, kind, own, style] : kCases) {
    ConfigSongDataItem song;
    song.id = id;
    song.packid = album;
    song.SetTypes_S(kind);
    song.bgitemsongurl = own;
    EXPECT_EQ(SongCard_BGStyle::StyleOf(song), style) << id << " " << album;
  }
}

TEST_F(StylesTest, ABadgeIsTwentySevenHigh) {
  const Card card;
  Serve("/old.png", 27, 1);
  Serve("/new.png", 54);
  card.loader->SetIdCorner(server_.Url("/old.png"));
  card.loader->SetIdCorner(server_.Url("/new.png"));
  app_->run(2);
  const Image& badge = *card.loader->imgCorner;
  // The new picture is 54 high and 27 / 54 = 0.5. The rectangle keeps the full 54 and the scale
  // brings it down. The old picture, which arrives later, would have set a scale of 1.
  EXPECT_EQ(badge.object().LocalScale(), Vec2(0.5f, 0.5f));
  EXPECT_NEAR(RectOf(badge.object()).Height(), 54, 0.01f);
  card.loader->SetIdCorner("");
  EXPECT_FALSE(badge.object().IsActive());
}

TEST_F(StylesTest, AButtonTakesItsCornersBeforeAColour) {
  SceneObject& root = SceneObject::Make("Button");
  BtnStyleLoader& button = root.Add<BtnStyleLoader>();
  button.btnReference = {root.Add<Image>(), {}, root.Add<CornerGradient>()};
  const Ref<Label> text = SceneObject::Make("Text", &root).Add<Label>();
  const Ref<CornerGradient> corners = button.btnReference.uIGradient;
  button.SetId("red");
  EXPECT_EQ(button.btnReference.img->colour, Colour(1, 0, 0));
  EXPECT_EQ(text->colour, Colour(0, 1, 0));
  EXPECT_FALSE(corners->IsEnabled());
  button.SetId("both");
  // The red of the style before has to be taken back, or it would tint the corners.
  EXPECT_EQ(button.btnReference.img->colour, Colour());
  EXPECT_TRUE(corners->IsEnabled());

  Geometry shape;
  shape.AddQuad({0, 0, 10, 10}, {}, Colour32(255, 255, 255, 128));
  corners->Rewrite(shape);
  // The first corner of the quad takes the fourth colour of the style, and the others take the
  // first three in order. The alpha of 128 stays that of the shape.
  const Colour32 expected[] = {{255, 255, 255, 128}, {255, 0, 0, 128}, {0, 255, 0, 128}, {0, 0, 255, 128}};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(shape.vertices[i].colour, expected[i]) << i;

  button.SetId("none");
  EXPECT_FALSE(corners->IsEnabled());
  EXPECT_EQ(app_->logged("id not found none"), 1);
}

TEST_F(StylesTest, APictureThatIsMissingLeavesTheUsualOne) {
  LoadABImage2& picture = SceneObject::Make("Picture").Add<LoadABImage2>();
  picture.object().Add<Image>();
  picture.defaultSprite = Sprite::Make(Texture::Make(1, 1, "abcd"));
  SetReachability(Reachability::None);
  picture.UpdateABLink("card|plain");
  // A picture in the device's own files needs no network, so it loads although none can be
  // reached.
  app_->run(0.5);
  EXPECT_TRUE(picture.isLoadSuccess) << "it lies on the device";
  EXPECT_EQ(picture.img->colour.a, 1);
  // Offline, a picture that cannot be found changes nothing: "plain" and the mark of success both
  // stay.
  picture.UpdateABLink("card|none");
  app_->run(0.5);
  EXPECT_TRUE(picture.isLoadSuccess);
  EXPECT_EQ(picture.img->sprite->name, "plain");
  // With a network the same link is tried in earnest, and its failure brings the default sprite.
  SetReachability(Reachability::LocalNetwork);
  picture.Load();
  app_->run(0.5);
  EXPECT_FALSE(picture.isLoadSuccess);
  EXPECT_EQ(picture.img->sprite, picture.defaultSprite);
}

TEST_F(StylesTest, AWaitingLayoutGivesWayAfterThreeSeconds) {
  // The loader finds its layouts and the picture "1" by the names of the objects, so the
  // attributes and the names have to agree.
  Ship("templates/Waiting.xml",
       R"(<Object name="Slow"><LoadWaitingImg WaitingLayout="Waiting" ObjLayout="Content" ListLoadAbImg="1"/>
      <Object name="Content"><CanvasGroup/><CanvasGroupController/><Object name="1"><Image/><LoadABImage2/></Object></Object>
      <Object name="Waiting"><CanvasGroup/><CanvasGroupController/></Object></Object>)");
  for (const bool comes : {false, true}) {
    SceneObject& slow = Instantiate(*LoadResource<Template>("templates/Waiting"));
    const auto isWaiting = [&] { return slow.Find("Waiting")->IsActive(); };
    const auto isShown = [&] { return slow.Find("Content")->Get<CanvasGroup>()->alpha == 1; };
    app_->run(1);
    EXPECT_TRUE(isWaiting() && !isShown());
    if (comes) slow.FindBelow("1")->Get<LoadABImage2>()->UpdateABLink("card|plain");
    // Without a picture this ends at 2.9 s, just short of the limit, and the waiting layout must
    // still be there. With one, 0.1 s is enough to show the content.
    app_->run(comes ? 0.1 : 1.9);
    EXPECT_EQ(isShown(), comes);
    app_->run(2);
    EXPECT_TRUE(!isWaiting() && isShown());
    // The line was logged in the first round, when the picture did not come. The second round must
    // not add another.
    EXPECT_EQ(app_->logged("Fail to waiting this gameObject Slow"), 1);
  }
}

TEST_F(StylesTest, CataloguesAreLoadedWholeAndOnce) {
  Ship("config/addressables.json",
       R"({"keys": {"letter": "notes/letter"}, "labels": {"Avatars": "avatar"}})");
  Ship("avatar/avatar_1.png", WhitePng());
  Ship("avatar/avatar_2.png", WhitePng());
  Ship("notes/letter.txt", "dear");
  // The app starts again so that it reads the index shipped just above.
  app_->restart();
  using Database = AddressableAssetsDatabase;
  // The name is found whatever its case. Both calls return before the index is read and are
  // completed later, the unknown name with an error and no sprite.
  const auto first = Database::GetAvatar("AVATAR_2"), none = Database::GetAvatar("avatar_9");
  const auto catalogue = Database::WaitForSpriteAssetsDownloading(AddressablesLabel::Avatars);
  EXPECT_FALSE(first->IsDone()) << "the index is on its way";
  app_->run(0.2);
  ASSERT_TRUE(first->IsDone() && none->IsDone());
  EXPECT_EQ(first->sprite->name, "avatar_2");
  EXPECT_FALSE(none->sprite);
  EXPECT_NE(none->error, "");
  EXPECT_TRUE(Database::GetAvatar("avatar_1")->IsDone()) << "at once";
  // Asking again gives the same handle, so the catalogue is not loaded twice.
  EXPECT_EQ(Database::WaitForSpriteAssetsDownloading(AddressablesLabel::Avatars), catalogue);

  std::string told;
  AddressablesLoader& loader = *AddressablesLoader::Instance();
  loader.LoadAssetAsync<TextAsset>("letter", [&](const Ref<TextAsset>& text) { told += text->text; });
  // The index has no entry for this label, so the last callback gets the failed handle, whose name
  // is put into the text.
  loader.LoadAssetsAsync<Sprite>(
      AddressablesLabel::Default, {}, {},
      [&](const AddressablesLoader::Handle& handle) { told += " no " + handle->debugName; });
  // The index is already there, yet neither callback may come from within the call.
  EXPECT_EQ(told, "");
  app_->run(0.2);
  EXPECT_THAT(told, testing::AllOf(testing::HasSubstr("dear"), testing::HasSubstr(" no Default")));
  loader.ReleaseAllHandles();
  // The release empties the handle that the test still holds, so nobody may go on using its assets
  // afterwards.
  EXPECT_TRUE(catalogue->assets.empty());
}
