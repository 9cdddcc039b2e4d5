// How panels and their parts slide.

#include "discovery/packs/song_pack_ugui.h"
#include "engine/app/test_app.h"
#include "home/menu/anim_controller_ugui.h"
#include "home/menu/anim_swich_tab_controll.h"
#include "home/menu/state_swich_anim_control.h"

namespace {

// Panels are built from bare objects, without any screen, and the tests compare the places of
// their parts while the app moves time on.
struct Slides : testing::Test {
  SceneObject& Place(const char* name, float x, float y, SceneObject* parent = nullptr) {
    SceneObject& made = SceneObject::Make(name, parent);
    made.SetLocalPosition({x, y, 0});
    return made;
  }
  // With three parts, one below the other.
  template <class Panel>
  Panel& Make(float x = 0) {
    SceneObject& object = SceneObject::Make("Panel");
    for (int i = 0; i < 3; ++i) Place(std::to_string(i).c_str(), x, float(300 - 200 * i), &object);
    // The parts are there before the panel is added, so it can find them from its first moment.
    // They lie at y = 300, 100 and -100.
    return object.Add<Panel>();
  }
  static float X(const Component& panel, int part) {
    return panel.object().children()[size_t(part)]->LocalPosition().x;
  }
  TestApp app;
};

}  // namespace

TEST_F(Slides, BringAPanelsUpperPartFirst) {
  AnimHorizontal& panel = Make<AnimHorizontal>();
  panel.centerPos = Place("Middle", 0, 0);
  panel.rightPos = Place("Right", 1000, 0);
  panel.topPos = Place("Top", 0, 900);
  panel.init(PosCache::RIGHT);
  EXPECT_EQ(X(panel, 2), 1000);

  panel.SwitchTo(PosCache::CENTER);
  app.run(0.1);
  // The parts travel from 1000 to 0, so a smaller x is further along: the upper part leads and the
  // lowest comes last.
  EXPECT_LT(X(panel, 0), X(panel, 1));
  EXPECT_LT(X(panel, 1), X(panel, 2));
  app.run(0.18);
  // At 0.28 seconds the panel doesn't count as in the scene yet; at 0.33 it must, with its last
  // part exactly in the middle.
  EXPECT_FALSE(panel.activeInScene);
  app.run(0.05);
  EXPECT_TRUE(panel.activeInScene);
  EXPECT_EQ(X(panel, 2), 0);
}

TEST_F(Slides, OfOlderTabsEndWithTheirFlags) {
  // The tab is never handed this object, yet its flags have to follow the tab's motion:
  // ngangRunning for SwichAnim, docRunning for SwichAnimDown.
  StateSwichAnimControl& shared = SceneObject::Make("Shared").Add<StateSwichAnimControl>();
  AnimSwichTabControll& tab = Make<AnimSwichTabControll>();
  tab.objTop = Place("Top", 0, 900);
  tab.objBot = Place("Bottom", 0, -900);
  int entered = 0;
  tab.finishActiveInScene = [&] { ++entered; };

  tab.SwichAnim(0);
  app.run(0.4);
  EXPECT_TRUE(tab.running && shared.ngangRunning);
  EXPECT_EQ(entered, 0);
  app.run(0.15);
  EXPECT_FALSE(tab.running || shared.ngangRunning);
  EXPECT_EQ(entered, 1);
  EXPECT_EQ(X(tab, 2), 0);

  // A motion of 5 seconds on an object outside the tab. Cutting the tab's own motion short must
  // not stop it.
  Tween others = TweenLocalX(SceneObject::Make("Other"), 100, 5);
  tab.SwichAnimDown();
  app.run(0.1);
  tab.SwichAnimRight(1300);  // cuts the way down short
  app.run(1);
  EXPECT_FALSE(tab.running || shared.docRunning || shared.ngangRunning || tab.activeInScene);
  EXPECT_TRUE(others.IsRunning());
  EXPECT_EQ(X(tab, 0), 1300);

  // Without an active part no motion runs whose end could clear the flags, so they have to be
  // cleared another way, or the tab would count as moving for good.
  for (SceneObject* const part : tab.object().children()) part->SetActive(false);
  tab.SwichAnimDown();  // nothing to move
  app.step(3);
  EXPECT_FALSE(tab.running || shared.docRunning);
}

TEST_F(Slides, BringAnOlderBoardBackToWhereItWas) {
  AnimSwichLvRanking& board = Make<AnimSwichLvRanking>();
  board.objTop = Place("Top", 0, 900);
  board.objBot = Place("Bottom", 0, -900);
  // One second lets the way down finish, and 0.1 breaks it off halfway. Both times the parts must
  // return to 300, 100 and -100, not to wherever they were when the way up began.
  for (const double cutShort : {1.0, 0.1}) {
    board.SwichAnimDown();
    app.run(cutShort);
    board.SwichAnimUP({});
    app.run(1);
    for (int part = 0; part < 3; ++part)
      EXPECT_EQ(board.object().children()[size_t(part)]->LocalPosition().y, 300 - 200 * part);
  }
}

TEST_F(Slides, TakeAnOpenAlbumAlongAsFarAsItReachesIn) {
  AnimSwichTabControll& songs = Make<AnimSwichTabControll>();
  songs.tabtype = MergeSceneType::SONGLIST;
  // The mark is at 250 and the first part at 300, so a closed album lies beyond it and stays
  // behind, which leaves two parts to move. Grown by 260 it reaches in, and all three move.
  songs.objTop = Place("Top", 0, 250);
  songs.objBot = Place("Bottom", 0, -900);
  SceneObject& above = *songs.object().children()[0];
  for (const float size : {SongPackUGUI::kClosed, SongPackUGUI::kClosed + 260}) {
    above.SetActive(false);
    above.GetOrAdd<SongPackUGUI>()._size = size;
    // Disabled before its object becomes active again, so that the size set by hand is the one
    // SwichAnim meets.
    above.GetOrAdd<SongPackUGUI>().SetEnabled(false);
    above.SetActive(true);
    songs.SwichAnim(-1300);
    app.step(3);
    EXPECT_EQ(songs.lObjAnim.size(), size == SongPackUGUI::kClosed ? 2u : 3u);
  }
}

TEST_F(Slides, PutTheOlderPanelsAroundTheirTab) {
  AnimControllerUGUI& panels = SceneObject::Make("Panels").Add<AnimControllerUGUI>();
  AnimHorizontal &songs = Make<AnimHorizontal>(), &search = Make<AnimHorizontal>();
  panels.SetAnimSong(songs);
  panels.SetAnimSearch(search);
  // Search waits on the left at first, but after it has been visited and songs returns, it goes
  // out to the right.
  EXPECT_EQ(search.posCacheType, PosCache::LEFT);
  panels.OnChangeScene(MergeSceneType::SEARCH);
  EXPECT_EQ(songs.posCacheType, PosCache::LEFT);
  EXPECT_EQ(search.posCacheType, PosCache::CENTER);
  panels.OnChangeScene(MergeSceneType::SONGLIST);
  EXPECT_EQ(search.posCacheType, PosCache::RIGHT);
}
