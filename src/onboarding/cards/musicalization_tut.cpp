/*
 * Shows the card that explains a kind of tile, and after a miss a sentence with hands that point
 * at the missed tile. Both ways lay out the board first and end in Open, which starts the wait
 * before a click on OnCloseClick counts. The hands are placed from the field's lastDieTile, so it
 * must still be the missed tile when ShowActionTut is called.
 */
#include "onboarding/cards/musicalization_tut.h"

#include "base/preference_keys.h"
#include "charts/midi_generator_new.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/slide/slide_tile.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(MusicalizationTut) {
  field("bg", &MusicalizationTut::bg).Required();
  field("allTut", &MusicalizationTut::allTut);
  field("tutActions", &MusicalizationTut::tutActions);
  field("textObj", &MusicalizationTut::textObj).Required();
  field("gotObj", &MusicalizationTut::gotObj).Required();
  field("instructionTxt", &MusicalizationTut::instructionTxt).Required();
  method("OnCloseClick", &MusicalizationTut::OnCloseClick);
  method("ShowSample", &MusicalizationTut::ShowSample);
  method("ShowSampleLong", &MusicalizationTut::ShowSampleLong);
}

namespace {

// Kinds count from 1, so lists and texts are indexed with kind - 1, and 0 stands for no kind at
// all.
enum TileKindToLearn { kSlide = 1, kCompanion, kBigTile };
constexpr double kCardStays = 3, kActionStays = 1;  // seconds before it can be closed
constexpr float kDim = 0.65f;

// Switches on the one object of this kind and the others off; kind 0 switches all of them off.
void Activate(const std::vector<Ref<SceneObject>>& objects, int kind) {
  for (size_t i = 0; i < objects.size(); ++i) objects[i]->SetActive(int(i) + 1 == kind);
}

// The hand's own height below its fingertip tells how far below the line it stands.
void PutHand(SceneObject& hand, float x, const TileBase& tile, float depth) {
  const float line = GamePlayCore::Instance()->perfectLine->Position().y;
  hand.SetPosition({x, line + tile.tileSizeY / 2 - depth});
}

}  // namespace

void MusicalizationTut::ShowBoard(float dimness) {
  object().SetActive(true);
  bg->colour = Colour{0, 0, 0, dimness};
  bg->object().SetActive(true);
  gotObj->SetActive(false);
}

void MusicalizationTut::ShowTut(int kind, std::function<void()> closed) {
  ShowBoard(kDim);
  textObj->SetActive(false);
  Activate(allTut, kind);
  if (kind >= kSlide && kind <= kBigTile) {
    constexpr const char* kSeen = PreferenceKey::kSeenTiles;
    // One bit for each kind: 1, 2 and 4. If slides were seen already (1), a big tile makes it 1 |
    // 4 = 5.
    preferences().SetInt(kSeen, preferences().GetInt(kSeen) | 1 << (kind - 1));
    preferences().Save();
  }
  Open(std::move(closed), kCardStays, gotObj);
}

void MusicalizationTut::OnCloseClick() {
  Close([this] {
    // The slide hand's loop has no end of its own, and would switch the hand on again after the
    // card is gone.
    moveSlide.Kill();
    Activate(allTut, 0);
    Activate(tutActions, 0);
    for (SceneObject* part : {&bg->object(), textObj.Get(), gotObj.Get()}) part->SetActive(false);
  });
}

// ---- After a miss

void MusicalizationTut::ShowActionTut(int kind, std::function<void()> closed) {
  constexpr const char* kTexts[] = {"1125", "1124", "1126"};
  // Dimness 0 leaves the field in full view, but the background is still active and takes the
  // touches.
  ShowBoard(0);
  Activate(allTut, 0);
  textObj->SetActive(true);
  if (kind >= kSlide && kind <= kBigTile) instructionTxt->SetText(Localization::Get(kTexts[kind - 1]));
  // Without a missed tile the sentence stands alone, with no hand.
  if (const TileBase* const missed = GamePlayCore::Instance()->lastDieTile.Get()) {
    if (kind == kBigTile) PointAtBigTile(*missed);
    if (kind == kCompanion) PointAtPair(*missed);
    if (const auto* const slide = dynamic_cast<const SlideTile*>(missed); slide && kind == kSlide)
      PointAtSlide(*slide);
  }
  Open(std::move(closed), kActionStays, nullptr);
}

void MusicalizationTut::PointAtBigTile(const TileBase& tile) {
  constexpr float kAside = 1.6f, kDepth = 5.3f;
  const GamePlayCore& field = *GamePlayCore::Instance();
  // The place across is measured from the field's left mark and not from the tile's lane; only the
  // height follows the tile.
  PutHand(*tutActions[2], field.left->Position().x + field.tileSizeX * 2 + kAside, tile, kDepth);
  tutActions[2]->SetActive(true);
}

// One hand for the missed tile, one for its companion; they face each other.
void MusicalizationTut::PointAtPair(const TileBase& tile) {
  constexpr float kDepth = 4.65f, kTilt = 6.75f, kMarkHeight = 2.25f;
  constexpr float kNear = 0.425f, kFar = 0.725f, kMarkNear = 0.42f,
                  kMarkFar = 0.7f;  // beside the lane's middle
  const GamePlayCore& field = *GamePlayCore::Instance();
  // The order of the children matters: hand, its mark, the other hand, its mark.
  const auto parts = tutActions[1]->children();
  SceneObject &handA = *parts[0], &markA = *parts[1], &handB = *parts[2], &markB = *parts[3];
  // Below NOTE_MAIN hand B takes the missed tile, and hand A the first other active tile that
  // isn't lower. Otherwise hand A takes the missed tile, and hand B the outer lane of the other
  // half: lane 3 for a miss in lane 1, lane 0 for one in lane 2.
  if (tile.noteData->nodeID < MidiGeneratorNew::NOTE_MAIN) {
    PutHand(handB, field.LaneCentre(tile.lane), tile, kDepth);
    const auto isOther = [&](const Ref<TileBase>& other) {
      return other && other != &tile && other->Bottom() >= tile.Bottom();
    };
    const auto other = std::ranges::find_if(field.activeTiles, isOther);
    if (other != field.activeTiles.end()) PutHand(handA, field.LaneCentre((*other)->lane), **other, kDepth);
  } else {
    PutHand(handA, field.LaneCentre(tile.lane), tile, kDepth);
    PutHand(handB, field.LaneCentre(tile.lane < 2 ? 3 : 0), tile, kDepth);
  }
  // Has to be worked out once both hands stand in their lanes and before they are shifted.
  const float side = handB.Position().x > handA.Position().x ? 1 : -1;
  handB.SetLocalScale({side, 1});
  handA.SetLocalScale({-side, 1});
  handB.SetLocalRotation(kTilt * side);
  // Hands move outwards and marks back in. With A at 1 and B at 3, the hands go to 0.575 and
  // 3.725, and the marks to 0.995 and 3.025, nearly over the lanes' middles.
  handB.SetPosition(handB.Position() + Vec3(kFar * side, 0));
  handA.SetPosition(handA.Position() - Vec3(kNear * side, 0));
  markB.SetPosition(handB.Position() + Vec3(-kMarkFar * side, kMarkHeight));
  markA.SetPosition(handA.Position() + Vec3(kMarkNear * side, kMarkHeight));
  tutActions[1]->SetActive(true);
}

void MusicalizationTut::PointAtSlide(const SlideTile& tile) {
  constexpr float kRests = 0.25f, kMoves = 1.25f;
  if (tile.Arrows().empty()) return;
  // Keeps the index within the list: of 5 arrows, -1 becomes 0 and 7 becomes 4.
  const size_t last =
      std::min(size_t(std::max(tile.GetLastArrowOfFirstSegIdx(), 0)), tile.Arrows().size() - 1);
  const Vec3 from = {tile.Arrows().front()->Position().XY(), 0},
             to = {tile.Arrows()[last]->Position().XY(), 0};
  SceneObject& hand = *tutActions[0];
  hand.SetPosition(from);
  Sequence show(*this);
  show.AppendCall([&hand] { hand.SetActive(true); })
      .AppendInterval(kRests)
      .Append(TweenPosition(hand, to, kMoves))
      .AppendInterval(kMoves)
      .AppendCall([&hand, from] {
        // Hidden before it goes back to the start, so that the jump isn't seen. One round takes
        // 0.25 + 1.25 + 1.25 = 2.75 seconds.
        hand.SetActive(false);
        hand.SetPosition(from);
      })
      .SetLoops(-1);
  moveSlide = show;
}
