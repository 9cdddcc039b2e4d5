/*
 * Turns a note's lanes and durations into a path, has it drawn as a strip, and fills that strip
 * from below while a finger stays on it. Setup and later changes of lane or length run through
 * SetLane, which makes the points anew and hands them to both renderers. The touch area and the
 * arrows follow later, when tileRenderer has made its strip and calls back. After a press the
 * finger's place is kept in screen space, and UpdatePosition compares it with the moving path,
 * raising progress until the tile is complete. From progress 1 on, the path keeps its shape.
 */
#include "gameplay/tiles/slide/slide_tile.h"

#include "charts/midi_generator_new.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/long/tile_long.h"
#include "gameplay/tiles/tile_config.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(SlideTile) {
  base<TileBase>();
  field("scoreBonus", &SlideTile::scoreBonus);
  field("polygonCollider2D", &SlideTile::polygonCollider2D).Required();
  field("tileRenderer", &SlideTile::tileRenderer).Required();
  field("holdRenderer", &SlideTile::holdRenderer).Required();
  field("lineRenderer", &SlideTile::lineRenderer);
  field("line", &SlideTile::line);
  field("holdEffect", &SlideTile::holdEffect);
  field("firstArrow", &SlideTile::firstArrow);
  field("offsetFirstArrow", &SlideTile::offsetFirstArrow);
  field("arrows", &SlideTile::arrows).Required();
}

namespace {

// A path of up to 24 points fits the memory taken in OnCreated; a longer one makes the vectors
// grow.
constexpr size_t kUsualPoints = 24;
constexpr float kFull = 0.99f;  // from here on the fill is drawn to the end
constexpr float kCompletedSlideAlpha = 0.5f;
constexpr float kSteps = 1000;  // of the fill
// The longest piece holds 3 arrows, so their indices end at 2.
constexpr int kLastHintArrow = 2;

// In degrees, with 0 for straight up: a way of (0, 1) gives 90 - 90 = 0, a way of (1, 1) gives 45
// - 90 = -45.
float RotationAlong(Vec2 way) {
  return std::atan2(way.y, way.x) * 57.29578f - 90;
}

// A long piece has room for more arrows.
int ArrowsOn(float rise) {
  return rise > 8 ? 3 : rise > 6 ? 2 : 1;
}

}  // namespace

void SlideTile::OnCreated() {
  TileBase::OnCreated();
  const TileConfig& config = TileConfig::Current();
  modOffsetX = config.sliderOffsetX;
  modOffsetY = config.sliderOffsetY;
  modPercentY = 1 - config.sliderPercentY;
  distanFillNoteWithTouch = config.sliderFill;
  scaleWidth = config.tileSlideWidth;
  if (line) line->object().SetActive(config.showLine);
  linePoints.reserve(kUsualPoints);
  intSegLane.reserve(kUsualPoints);
  // The outline needs more room than the path: 24 cross-sections give 48 edge points, 4 corners
  // and, at one turn per piece, 23 more, 75 in all.
  if (polygonCollider2D) polygonCollider2D->points.reserve(4 * kUsualPoints);
  if (lineRenderer) lineRenderer->points.reserve(kUsualPoints);
  for (const Ref<SceneObject>& arrow : arrows) {
    // An arrow without particles still gets an empty entry, so one index serves both lists.
    particles.emplace_back(arrow ? arrow->GetInChildren<ParticleSystem>(true) : nullptr);
  }
  if (tileRenderer) tileRenderer->OnBuildCompleted = [this] { UpdateCollider(); };
}

void SlideTile::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileBase::Setup(std::move(note), setup);
  PlaceAtStart();
  SetSize(setup.sizeX, setup.sizeY);
  shouldUpdateEffect = hasExited = false;
  // Must be cleared before SetLane below, which does nothing while progress is still 1 from the
  // last use.
  progress = 0;
  idxParticle = 0;
  finger.reset();
  if (scoreBonus) scoreBonus->ResetMe(true);
  // CompleteTile dims this strip, so a tile that is used again needs its full alpha back.
  if (tileRenderer) tileRenderer->SetAlpha(1);
  if (holdRenderer) holdRenderer->SetAlpha(1);
  if (lineRenderer) lineRenderer->object().SetActive(true);
  if (firstArrow) {
    firstArrow->SetActive(true);
    OrvHelpers::SetLocalScaleX(*firstArrow, setup.sizeX / GamePlayCore::DEFAULT_X_SIZE);
  }
  contentSize.y = TileLong::LengthOf(*noteData, setup);
  SetLane(lane);
}

// ---- The path

// It rises in its first lane until its second note, then runs from note to note.
void SlideTile::SetLane(int newLane) {
  if (IsComplete()) return;
  lane = newLane;
  const Vec3 place = object().Position();
  if (Field()) object().SetPosition({Field()->LaneCentre(0), place.y, place.z});
  // A strip wider than its lane moves right by half the surplus: width 2 and scaleWidth 1.2 give a
  // shift of 0.2. At a scale of 1 or less there is none.
  const float half = contentSize.x / 2, shift = std::max(0.0f, (scaleWidth - 1) * half);
  linePoints.assign(1, {shift + LaneX(lane), 0});
  const Cantrel::NoteData& note = *noteData;
  size_t count = intSegLane.size();
  // The shortest of the three lists decides. A missing one counts as empty, which leaves a single
  // point, and the renderers hide a strip of one point.
  count = std::min(count, note.segmentMidi ? note.segmentMidi->size() : 0);
  count = std::min(count, note.segmentDurationScaled ? note.segmentDurationScaled->size() : 0);
  int before = lane;
  float y = 0;
  for (size_t i = 0; i < count; ++i) {
    const int next = intSegLane[i];
    float x = shift + LaneX(next);
    // A quick step goes only half the way over.
    if (float((*note.segmentMidi)[i]) < MidiGeneratorNew::tickPerTile()) x += next < before ? half : -half;
    // Heights add up from piece to piece: speed 10, a duration of 0.5 and a scale of 2 put this
    // point 2.5 above the last.
    y += cameraSpeed * (*note.segmentDurationScaled)[i] / currentScale;
    linePoints.push_back({x, y});
    // The next turn is judged from the note's own lane, even if its point was moved half a lane
    // aside.
    before = next;
  }
  if (hit_box) {
    // The margin is added below only: with a height of 4 and a margin of 0.4 the box is 4.4 high
    // around 1.8, so it reaches from -0.4 to 4.
    const float margin = contentSize.x * modOffsetY;
    hit_box->size = {contentSize.x, tileSizeY + margin};
    hit_box->offset = {shift + LaneX(lane), (tileSizeY - margin) / 2};
  }
  BuildMesh();
}

// The length doesn't move the points. It decides where the strips are cut and which height a share
// of progress stands for.
void SlideTile::SetNewLength(float length) {
  if (IsComplete()) return;
  contentSize.y = length;
  SetLane(lane);
}

void SlideTile::UpdateLanePos(int newLane, float newX) {
  if (IsComplete()) return;
  TileBase::UpdateLanePos(newLane, newX);
  SetLane(newLane);
}

void SlideTile::BuildMesh() {
  if (tileRenderer) {
    tileRenderer->InitWithPoints(linePoints, contentSize, scaleWidth);
    tileRenderer->Build(false);
  }
  if (holdRenderer) {
    // A fill that has begun survives a change of the path: at progress 0.4 and a length of 10 it
    // is drawn up to 4 again.
    holdRenderer->InitWithPoints(linePoints, {contentSize.x, progress * contentSize.y}, scaleWidth);
    holdRenderer->Build(progress >= kFull);
  }
}

void SlideTile::UpdateCollider() {
  const LineMesh& strip = tileRenderer->strip();
  // At least two cross-sections are needed: OutlinePath reads the last two vertices without asking
  // again.
  if (strip.mesh.vertices.size() < 4) return;
  if (lineRenderer) lineRenderer->points.assign(strip.limitedPoints.begin(), strip.limitedPoints.end());
  PlaceArrows(strip);
  if (polygonCollider2D) OutlinePath(strip);
}

void SlideTile::PlaceArrows(const LineMesh& strip) {
  const std::vector<Vec2>& points = strip.meshPoints;
  if (points.size() < 2 || strip.limitedPoints.empty()) return;
  if (firstArrow) {
    firstArrow->SetLocalPosition({strip.limitedPoints[0] + offsetFirstArrow, firstArrow->LocalPosition().z});
    firstArrow->SetLocalRotation(RotationAlong(points[1] - points[0]));
  }
  // The index runs on from piece to piece, so the arrows lie in order from the bottom up.
  // UpdatePosition relies on that when it plays them one after another.
  size_t index = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 way = points[i] - points[i - 1];
    const int count = ArrowsOn(way.y);
    for (int k = 1; k <= count; ++k) {
      // Spread evenly, with a gap at both ends: a piece that rises 7 gets 2 arrows, at 1/3 and 2/3
      // of its way.
      PlaceArrow(index++, points[i - 1] + way * (float(k) / float(count + 1)), RotationAlong(way));
    }
  }
  // Arrows left over from a longer path are hidden, not removed, and can serve again.
  for (; index < arrows.size(); ++index) {
    if (arrows[index]) arrows[index]->SetActive(false);
  }
}

void SlideTile::PlaceArrow(size_t index, Vec2 place, float rotation) {
  if (arrows.empty() || !arrows[0]) return;
  // Indices arrive one by one, so a single copy of the first arrow is enough here. It enters both
  // lists to keep them equally long.
  if (index == arrows.size()) {
    SceneObject& made = Instantiate(*arrows[0], &object());
    arrows.emplace_back(made);
    particles.emplace_back(made.GetInChildren<ParticleSystem>(true));
  }
  SceneObject& arrow = *arrows[index];
  arrow.SetLocalPosition({place, arrow.LocalPosition().z});
  arrow.SetLocalRotation(rotation);
  arrow.SetActive(true);
}

// Up along the right edges and down along the left ones, a margin away from them.
void SlideTile::OutlinePath(const LineMesh& strip) {
  const auto& vertices = strip.mesh.vertices;
  std::vector<Vec2>& outline = polygonCollider2D->points;
  const Vec2 margin = Vec2{modOffsetX, modOffsetY} * contentSize.x;
  outline.clear();
  const size_t last = vertices.size() - 1;
  outline.push_back(vertices[1].position + Vec2{margin.x, -margin.y});
  // Each cross-section has its left vertex first, so odd indices follow the right edge and even
  // ones the left.
  for (size_t i = 1; i <= last; i += 2) {
    if (i > 1) AddTurn(i, vertices[i - 2].position, {margin.x, 0});
    outline.push_back(vertices[i].position + Vec2{margin.x, 0});
  }
  outline.push_back(vertices[last].position + margin);
  outline.push_back(vertices[last - 1].position + Vec2{-margin.x, margin.y});
  for (size_t i = last - 1;; i -= 2) {
    outline.push_back(vertices[i].position - Vec2{margin.x, 0});
    // Has to leave before i -= 2, which would wrap around below 0.
    if (i == 0) break;
    // On the way down the turn comes after its upper vertex, on the way up before it; otherwise
    // the outline would double back.
    AddTurn(i, vertices[i - 2].position, {-margin.x, 0});
  }
  outline.push_back(vertices[0].position - margin);
  if (line && line->object().IsActive()) line->points.assign(outline.begin(), outline.end());
}

// Where the path turns away from an edge, the touch area keeps that edge for a part of the next piece.
void SlideTile::AddTurn(size_t vertex, Vec2 before, Vec2 margin) {
  const Vec2 here = tileRenderer->strip().mesh.vertices[vertex].position;
  // The sign of the margin tells the edges apart: on the right one the path turns away by going
  // left, on the left one by going right.
  const bool turnsAway = margin.x > 0 ? before.x > here.x : before.x < here.x;
  if (modPercentY <= 0 || !turnsAway) return;
  // With modPercentY at 0.125, a piece from y 0 to 8 keeps its lower x up to y 7 and only then
  // slants over.
  polygonCollider2D->points.push_back(Vec2{before.x, here.y - (here.y - before.y) * modPercentY} + margin);
}

float SlideTile::GetPosXByY(float y) const {
  if (!tileRenderer) return startX;
  const std::vector<Vec2>& points = tileRenderer->strip().meshPoints;
  const float height = object().ToLocal({0, y}).y;
  for (size_t i = 0; i < points.size(); ++i) {
    if (points[i].y < height || (i > 0 && points[i].y == points[i - 1].y)) continue;
    const Vec2 from = points[i > 0 ? i - 1 : 0], to = points[i];
    // Between (0, 0) and (2, 4) a height of 1 gives a share of 0.25 and so x 0.5. Below the path
    // its first point counts, above it startX.
    const float share = to.y > from.y ? Clamp01((height - from.y) / (to.y - from.y)) : 1;
    return object().ToWorld({Lerp(from.x, to.x, share), 0}).x;
  }
  return startX;
}

int SlideTile::GetLastArrowOfFirstSegIdx() const {
  const float end = linePoints.size() > 1 ? linePoints[1].y : 0;
  const auto found = std::find_if(arrows.begin(), arrows.end(), [end](const Ref<SceneObject>& arrow) {
    return arrow && arrow->LocalPosition().y >= end;
  });
  return std::min(int(found - arrows.begin()), kLastHintArrow);
}

// ---- The finger

void SlideTile::OnPointerDown(const Touch& touch) {
  if (isHit && Field() && Field()->IsPausedByInterupt()) Field()->UnPauseInterup();
  // Once the finger has left or the fill is complete, a new press can't take the slide up again.
  if (!hasExited) TileBase::OnPointerDown(touch);
}

void SlideTile::OnHit(const Touch& touch) {
  // A finger begins it at its lower end only.
  if (isHit || (Field() && Field()->isEnded) || touch.World().y >= Bottom() + tileSizeY) return;
  Hit(touch.World());
  // Hit may refuse, for instance behind a shield, so the finger is bound only after the tile
  // counts as hit.
  if (isHit) finger = touch.finger;
}

void SlideTile::Hit(Vec3 worldPosition) {
  if (isHit || isShieldHit || !TakeHit(worldPosition)) return;
  DoHitEffect(worldPosition);
  if (OnTileHit_PointerDown) OnTileHit_PointerDown(*this, worldPosition);
  Haptic();
  SetEnableHitbox(false);
}

void SlideTile::DoHitEffect(Vec3 worldPosition) {
  // Screen space, because a resting finger sends no new position while its place in the world has
  // to be worked out anew in each frame.
  if (CurrentCamera()) posScreen = CurrentCamera()->ToScreen(worldPosition).XY();
  shouldUpdateEffect = true;
  if (firstArrow) firstArrow->SetActive(false);
  if (holdEffect) holdEffect->object().SetActive(true);
}

void SlideTile::OnDrag(const Touch& touch) {
  if (finger == touch.finger) posScreen = touch.position;
}

void SlideTile::OnPointerUp(const Touch& touch) {
  if (!isHit || finger != touch.finger) return;
  TileBase::OnPointerUp(touch);
  EndHitEffect();
}

// The path moves under a finger that lies still: whether it is still there is asked in every frame.
void SlideTile::UpdatePosition(float deltaTime, float currentCameraSpeed) {
  TileBase::UpdatePosition(deltaTime, currentCameraSpeed);
  if (!shouldUpdateEffect || !CurrentCamera()) return;
  const Vec3 touch = CurrentCamera()->ToWorld(posScreen);
  // Asked before the fill grows, so the frame in which the finger leaves adds nothing. If Hit was
  // called without a touch, no finger is set and the fill goes on unasked.
  if (finger && polygonCollider2D && !polygonCollider2D->Contains(touch)) return EndHitEffect();
  const float fillTop = touch.y + distanFillNoteWithTouch;
  // A finger at y 3 fills up to 4.25 with the default reach; with the bottom at 0 and a length of
  // 10 the share is 0.425. A length of 0 counts as full.
  const float share = contentSize.y > 0 ? Clamp01((fillTop - Bottom()) / contentSize.y) : 1;
  const float filled = float(Round(double(share) * kSteps)) / kSteps;
  // The fill only grows: a finger that slides back down takes nothing away, and steps below 0.001
  // make no new strip.
  if (filled > progress) {
    progress = filled;
    UpdateProgress();
  }
  // At most one arrow is passed per frame, from 1 unit below it on. A hidden one is passed without
  // playing.
  if (idxParticle < particles.size() && arrows[idxParticle] &&
      fillTop >= arrows[idxParticle]->Position().y - 1) {
    if (particles[idxParticle] && arrows[idxParticle]->IsActive()) particles[idxParticle]->Play();
    ++idxParticle;
  }
  // Asks the unrounded share: 0.9996 already rounds to a progress of 1, but the tile completes
  // only at the very end.
  if (share >= 1) CompleteTile();
}

void SlideTile::UpdateProgress() {
  const bool isFull = progress >= kFull;
  if (holdRenderer) {
    // With a length of 10, progress 0.5 draws up to 5, while 0.992 draws the full 10 and leaves
    // out the closing rows.
    holdRenderer->SetHeight(isFull ? contentSize.y : progress * contentSize.y);
    holdRenderer->Build(isFull);
  }
  if (!holdEffect || !holdRenderer) return;
  if (!holdEffect->IsPlaying()) holdEffect->Play();
  const Vec2 end = holdRenderer->EndPosition();
  holdEffect->object().SetLocalPosition({end, holdEffect->object().LocalPosition().z});
}

// Progress stays as it is, so GetCompletePercent still reports how far the player came.
void SlideTile::EndHitEffect() {
  shouldUpdateEffect = false;
  hasExited = true;
}

void SlideTile::CompleteTile() {
  progress = 1;
  EndHitEffect();
  if (tileRenderer) tileRenderer->SetAlpha(kCompletedSlideAlpha);
  // The dimmed path alone remains. Build switches the fill's object on again when the tile is next
  // used.
  if (holdRenderer) holdRenderer->object().SetActive(false);
  if (lineRenderer) lineRenderer->object().SetActive(false);
  bonus = scoreBonus ? scoreBonus->AddAndShowScore(*this) : 0;
  OnHitCompleted();
}

void SlideTile::OnUnused() {
  shouldUpdateEffect = false;
  // Each part comes back by its own way: the strips through Build, lineRenderer in Setup,
  // holdEffect in DoHitEffect.
  for (const Ref<SlideTileRenderer>& strip : {tileRenderer, holdRenderer}) {
    if (strip) strip->object().SetActive(false);
  }
  if (lineRenderer) lineRenderer->object().SetActive(false);
  if (holdEffect) holdEffect->object().SetActive(false);
}
