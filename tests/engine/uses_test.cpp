// The engine as the game uses it: a field of tiles, and popups that wait for each other.

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "game.h"

using testing::ElementsAre;

namespace {

// Falls by its speed each frame and reports when it is below 0. It doesn't hide itself: the
// listener has to, or it would report again in the next frame.
class SampleTile : public Component {
 public:
  int lane = 0;
  float speed = 0;
  Event<SampleTile&> onMissed;

  void OnFrame() override {
    object().SetLocalPosition(object().LocalPosition() - Vec3(0, speed * Time().SmoothDeltaTime()));
    if (object().LocalPosition().y < 0) onMissed(*this);
  }
};

// Lets tiles fall, takes presses, and uses each tile again.
class SampleField : public Component {
 public:
  // The model that new tiles are copied from. It lies among the field's children, so Spawn has to
  // leave it out when it looks for a free tile.
  Ref<SampleTile> tile;
  float speed = 2, height = 4, reach = 1;
  int hits = 0, misses = 0, made = 0;

  void Spawn(int lane) {
    SampleTile* next = nullptr;
    // Tiles that were hit or missed are inactive, so the search has to include inactive children.
    for (SampleTile* free : object().GetAllInChildren<SampleTile>(true)) {
      if (!free->object().IsActive() && free != tile.Get()) next = free;
    }
    if (!next) {
      next = &Instantiate(*tile, &object());
      // Added only when a tile is made. A tile keeps its listener when it is used again, and a
      // second one would count each miss twice.
      next->onMissed.Add(this, &SampleField::OnMissed);
      ++made;
    }
    next->lane = lane;
    next->speed = speed;
    // A used tile still stands where it was hit or missed, so it goes back to the top before it is
    // shown.
    next->object().SetLocalPosition({float(lane), height});
    next->object().SetActive(true);
  }

  // The lowest tile in reach takes the press.
  bool Press(int lane) {
    SampleTile* lowest = nullptr;
    // Without the argument that Spawn gives, tiles already hit or missed are left out and can't be
    // hit twice.
    for (SampleTile* t : object().GetAllInChildren<SampleTile>()) {
      const float y = t->object().LocalPosition().y;
      if (t->lane == lane && y <= reach && (!lowest || y < lowest->object().LocalPosition().y)) lowest = t;
    }
    if (!lowest) return false;
    ++hits;
    lowest->object().SetActive(false);
    return true;
  }

 private:
  void OnMissed(SampleTile& missed) {
    ++misses;
    missed.object().SetActive(false);
  }
};

TEST(Uses, TilesFallArePressedAndUsedAgain) {
  TestApp app;
  SampleField& field = SceneObject::Make("SampleField").Add<SampleField>();
  SceneObject& model = SceneObject::Make("SampleTile", &field.object());
  model.SetActive(false);
  field.tile = model.Add<SampleTile>();
  // A tile falls half a unit in each beat. The one of six beats ago is at 4 - 7 * 0.5 = 0.5 and in
  // reach, while the next in its lane is still at 2.5. Of the 34 beats from 6 on, 12 are multiples
  // of 3, which leaves 22 presses.
  for (int beat = 0; beat < 40; ++beat) {
    field.Spawn(beat % 4);
    app.run(0.25);
    if (beat >= 6 && beat % 3) field.Press((beat - 6) % 4);
  }
  // The last tile needs 2 seconds for its fall, so by the end each tile is either hit or missed:
  // 22 + 18 = 40.
  app.run(3);
  EXPECT_EQ(field.hits, 22);
  EXPECT_EQ(field.misses, 18);
  // A tile that is missed falls for 2 seconds, or eight beats, so about that many are in use at
  // once and the others are used again.
  EXPECT_LE(field.made, 9);
}

// Shows one of several looks: for each state, members of components below by path.
class SampleLooks : public Component {
 public:
  struct Change {
    std::string state, object, component, member;
    Json value;
  };
  std::vector<Change> changes;

  // Matches components and members by name, so both must be described as below. Changes apply in
  // their order: of two for the same member, the later one stays.
  void Set(std::string_view state) {
    for (const Change& change : changes) {
      if (change.state != state) continue;
      for (const auto& part : object().Find(change.object)->components()) {
        if (part->Type()->name() == change.component) SetMember(*part, change.member, change.value);
      }
    }
  }
};

class SampleLabel : public Component {
 public:
  std::string text;
};

class SamplePopup : public Component {
 public:
  Event<const std::string&> onAnswer;
  void Answer(std::string button) {
    // Listeners hear the answer before the popup is destroyed, and the queue goes on only after
    // that.
    onAnswer(button);
    Destroy(object());
  }
};

// Shows one popup after the other.
class SamplePopupQueue : public Component {
 public:
  Ref<SceneObject> model;
  std::vector<std::string> answers;

  void Show(std::string state) {
    waiting_.push_back(std::move(state));
    // A running routine finds the new state in waiting_ by itself; a second one would show two
    // popups at once.
    if (!routine_.IsRunning()) routine_ = StartRoutine(ShowAll());
  }

 private:
  Routine ShowAll() {
    while (!waiting_.empty()) {
      SceneObject& popup = Instantiate(*model, &object());
      popup.GetInChildren<SampleLooks>()->Set(waiting_.front());
      waiting_.erase(waiting_.begin());
      popup.Get<SamplePopup>()->onAnswer.Add(this, &SamplePopupQueue::OnAnswer);
      popup.SetLocalScale(0.8f);
      TweenScale(popup, 1, 0.25f);
      // The reference turns empty when the popup is destroyed, which is what the routine waits
      // for; popup itself must not be used after that.
      const Ref<SceneObject> shown = popup;
      const auto isGone = [shown] { return !shown; };
      co_await Until(isGone);
    }
  }
  void OnAnswer(const std::string& button) { answers.push_back(button); }

  std::vector<std::string> waiting_;
  RoutineHandle routine_;
};

TEST(Uses, PopupsWaitForEachOther) {
  TestApp app;
  // The model is asleep and owned by the test, so the searches below find only its copies.
  const std::unique_ptr<SceneObject> model = SceneObject::MakeAsleep("Popup");
  model->Add<SamplePopup>();
  SceneObject::Make("Title", model.get()).Add<SampleLabel>();
  model->Add<SampleLooks>().changes = {{"offline", "Title", "SampleLabel", "text", "No connection"},
                                       {"gift", "Title", "SampleLabel", "text", "A gift!"}};
  SamplePopupQueue& queue = SceneObject::Make("Popups").Add<SamplePopupQueue>();
  queue.model = *model;

  queue.Show("offline");
  queue.Show("gift");
  // No frame has passed yet: the first popup is made within Show, before the routine first waits.
  EXPECT_EQ(FindOfType<SampleLabel>()->text, "No connection");
  app.run(0.5);
  EXPECT_EQ(FindAllOfType<SamplePopup>().size(), 1u);
  EXPECT_EQ(FindOfType<SamplePopup>()->object().LocalScale(), (Vec2{1, 1}));
  const Any retry = std::string("RETRY");
  EXPECT_EQ(FindObject("Popups")->Broadcast("Answer", &retry), 1);
  app.step(2);
  EXPECT_EQ(FindOfType<SampleLabel>()->text, "A gift!");
  FindOfType<SamplePopup>()->Answer("TAKE");
  app.step();
  EXPECT_EQ(FindOfType<SamplePopup>(), nullptr);
  EXPECT_THAT(queue.answers, ElementsAre("RETRY", "TAKE"));
}

}  // namespace

DESCRIBE(SampleTile) {
  field("lane", &SampleTile::lane);
}
DESCRIBE(SampleLooks::Change) {
  field("state", &SampleLooks::Change::state);
  field("object", &SampleLooks::Change::object);
  field("component", &SampleLooks::Change::component);
  field("member", &SampleLooks::Change::member);
  field("value", &SampleLooks::Change::value);
}
DESCRIBE(SampleLooks) {
  field("changes", &SampleLooks::changes);
}
DESCRIBE(SampleLabel) {
  field("text", &SampleLabel::text);
}
// Broadcast finds Answer by this name; the value it carries must be a std::string, as the method
// takes one.
DESCRIBE(SamplePopup) {
  method("Answer", &SamplePopup::Answer);
}
