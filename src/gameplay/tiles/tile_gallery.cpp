/*
 * Builds a still display of tiles from a described list, without a field or a chart. For each
 * entry it makes up a note and a setup, creates the tile from its template and runs the same Setup
 * as in play. A tile with a finger on it is then hit and updated once, which draws it as held.
 */
#include "gameplay/tiles/tile_gallery.h"

#include "charts/midi_generator_new.h"
#include "engine/data/describe.h"

DESCRIBE(TileGallery::Shown) {
  using Shown = TileGallery::Shown;
  field("tile", &Shown::tile).Required();
  field("lane", &Shown::lane);
  field("row", &Shown::row);
  field("type", &Shown::type);
  field("length", &Shown::length);
  field("lanes", &Shown::lanes);
  field("number", &Shown::number);
  field("finger", &Shown::finger);
}
DESCRIBE(TileGallery) {
  field("laneWidth", &TileGallery::laneWidth);
  field("tiles", &TileGallery::tiles);
}

void TileGallery::OnFirstFrame() {
  // Must come first: a long tile needs the camera to turn the finger's place into a fill.
  TileBase::CurrentCamera() = Camera::Main();
  int order = 0;
  for (const Shown& shown : tiles) {
    if (shown.tile) Show(shown, order++);
  }
}

void TileGallery::Show(const Shown& shown, int order) const {
  constexpr float kRow = MidiGeneratorNew::SIZE_Y_TILE;
  const auto note = std::make_shared<Cantrel::NoteData>();
  note->type = shown.type;
  note->noteOrder = order;
  note->velocity = note->numberOfTap = shown.number;
  // With a speed and scale of 1, duration and length are the same number, so a length of 3 rows
  // becomes a tile 3 rows high.
  note->duration = note->durationScaleApplied =
      shown.length * kRow;  // the field climbs one unit a second here
  if (!shown.lanes.empty()) {
    note->segmentLane = shown.lanes;
    note->segmentMidi.emplace(shown.lanes.size(), 0);
    // The pieces share the length equally: 2 rows over 4 lanes make half a row each.
    note->segmentDurationScaled.emplace(shown.lanes.size(), shown.length * kRow / float(shown.lanes.size()));
  }
  TileSetup setup;
  setup.startX = object().Position().x + shown.lane * laneWidth;
  setup.startY = object().Position().y + shown.row * kRow;
  setup.sizeX = laneWidth;
  setup.sizeY = kRow;
  setup.cameraSpeed = 1;

  SceneObject& made = Instantiate(*shown.tile, &object());
  made.SetActive(true);
  TileBase* const tile = made.Get<TileBase>();
  // A template that is no tile is still placed, but has nothing to set up.
  if (!tile) return made.SetPosition({setup.startX, setup.startY});
  // The lanes go in before Setup, so that they are there when it runs.
  if (std::vector<int>* const lanes = tile->SegmentLanes()) *lanes = shown.lanes;
  tile->Setup(note, setup);
  if (shown.finger <= 0) return;
  // The press is kept within the first row, where the head is: a finger at 2 rows presses at 0.99.
  tile->Hit({setup.startX, setup.startY + std::min(shown.finger, 0.99f) * kRow});
  // The hit only records the finger; the fill is drawn by an update, even with no time passed.
  tile->UpdatePosition(0, 0);
}
