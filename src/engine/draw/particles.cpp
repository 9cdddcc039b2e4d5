/*
 * Keeps, moves and draws particles. Each system enters itself in a shared list, and once a frame
 * StepAll simulates the acting ones in short steps: old particles age and move, dead ones are
 * closed up, then new ones spawn. Draw turns what is alive into quads, one batch for each sprite,
 * over the trails. Particles and their trails lie in two parallel lists, so whatever moves or
 * removes in one must do so in the other.
 */
#include "engine/draw/particles.h"

#include <numbers>
#include "engine/data/describe.h"

#include "engine/app/app.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/painter.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr float kDegree = std::numbers::pi_v<float> / 180;
constexpr float kGravity = 9.81f;
constexpr int kUsualParticles = 64;
constexpr float kLongestStep = 0.05f;  // longer frames are taken in several

// Inside a function, so that the list exists as soon as it is first asked for. Its plain pointers
// hold because constructor and destructor enter and remove them.
std::vector<ParticleSystem*>& systems() {
  static std::vector<ParticleSystem*> systems;
  return systems;
}

// Particles have numbers of their own, so that a prettier effect changes no game.
struct Seeds {
  uint32_t next = 1;
};

void StepAll() {
  const float seconds = Time().DeltaTime();
  // By index, since a system that is made during the loop may move the list and would break
  // iterators.
  for (size_t i = 0; i < systems().size(); ++i) {
    if (systems()[i]->IsActing()) systems()[i]->Simulate(seconds);
  }
}
// Its only purpose is to enter StepAll among the frame's steps while globals are set up.
[[maybe_unused]] const bool steps = AddFrameStep(FrameStep::Animation, StepAll);

// The picture for systems without sprites: white, with an opacity that falls from the middle by
// the square. Halfway out the light is 0.5, so alpha is 63. It is made once for each run.
Texture& Dot() {
  struct Kept {
    Ref<Texture> texture;
  };
  Ref<Texture>& dot = PerRun<Kept>().texture;
  if (!dot) {
    constexpr int kSide = 32;
    std::string pixels;
    for (int i = 0; i < kSide * kSide; ++i) {
      const float x = float(i % kSide) - (kSide - 1) / 2.0f, y = float(i / kSide) - (kSide - 1) / 2.0f;
      const float light = std::max(0.0f, 1 - std::hypot(x, y) / (kSide / 2.0f));
      pixels += "\xff\xff\xff";
      pixels += char(light * light * 255);
    }
    dot = Texture::Make(kSide, kSide, std::move(pixels));
  }
  return *dot;
}

}  // namespace

// The last bit is always set, because a random state of 0 would give nothing but 0 for ever.
ParticleSystem::ParticleSystem() : random_(PerRun<Seeds>().next++ * 2654435761u | 1) {
  systems().push_back(this);
}
ParticleSystem::~ParticleSystem() {
  std::erase(systems(), this);
}

float ParticleSystem::Random(Vec2 range) {
  random_ ^= random_ << 13;
  random_ ^= random_ >> 17;
  random_ ^= random_ << 5;
  // The upper 24 bits fit a float exactly and give 0 up to just under 1. Lerp may still round up
  // to the end of the range, so whoever picks an index from it must guard against that.
  return Lerp(range.x, range.y, float(random_ >> 8) / float(1 << 24));
}

template <class Action>
void ParticleSystem::ForAll(bool withChildren, Action action) {
  if (!withChildren) {
    action(*this);
    return;
  }
  object().Visit(true, [&](const SceneObject& o) {
    for (const auto& component : o.components()) {
      if (auto* system = dynamic_cast<ParticleSystem*>(component.get())) action(*system);
    }
    return false;
  });
}

void ParticleSystem::Play(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    system.isPlaying_ = true;
    // The delay is time below 0, during which nothing is emitted. Particles that are still alive
    // stay.
    system.time_ = -system.startDelay;
    system.owed_ = 0;
  });
}
void ParticleSystem::Stop(bool withChildren) {
  // Ends only the emission; living particles go on to their end.
  ForAll(withChildren, [](ParticleSystem& system) { system.isPlaying_ = false; });
}
void ParticleSystem::Clear(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    // Both lists together, as they share their indices. It doesn't stop the system.
    system.particles_.clear();
    system.ways_.clear();
  });
}

void ParticleSystem::OnEnabled() {
  // Now, so that a small effect never takes memory in the middle of a play.
  particles_.reserve(size_t(std::clamp(maxParticles, 0, kUsualParticles)));
  if (playsAtOnce) Play(false);
}
void ParticleSystem::OnDisabled() {
  isPlaying_ = false;
  Clear(false);
}

void ParticleSystem::Emit(int count) {
  for (; count > 0; --count) Spawn();
}

// Builds the particle in the system's own units and turns it into the world's only at the end. At
// the limit it does nothing, so an Emit that is too large is cut short.
void ParticleSystem::Spawn() {
  if (int(particles_.size()) >= maxParticles) return;
  Particle p;
  Vec2 way{std::cos(direction * kDegree), std::sin(direction * kDegree)};
  switch (shape) {
    case ParticleShape::Point: break;
    case ParticleShape::Circle:
    case ParticleShape::Ring: {
      const float at = Random({0, 2 * std::numbers::pi_v<float>});
      // The root spreads them evenly over the area: a quarter of a disc lies within half its
      // radius, and 0.25 gives just that half.
      const float far = shape == ParticleShape::Ring ? radius : radius * std::sqrt(Random({0, 1}));
      way = {std::cos(at), std::sin(at)};
      p.position = way * far * shapeScale;
      break;
    }
    case ParticleShape::Box:
      p.position = Vec2{Random({-0.5f, 0.5f}), Random({-0.5f, 0.5f})} * shapeScale;
      break;
    case ParticleShape::Cone: {
      // Place and direction come from one number, so that the cone fans out. With direction 90 and
      // angle 30, the right end starts at +radius and flies at 60 degrees.
      const float across = Random({-1, 1});
      p.position = Vec2{way.y, -way.x} * (across * radius) * shapeScale;
      const float turned = (direction - across * angle) * kDegree;
      way = {std::cos(turned), std::sin(turned)};
      break;
    }
  }
  p.velocity = way * Random(startSpeed);
  const float size = Random(startSize);
  p.size = {size * startSizeX, size * startSizeY};
  p.rotation = Random(startRotation);
  p.spin = Random(spin);
  p.colour = Lerp(startColour, startColour2, Random({0, 1}));
  // Never 0, as age is divided by it.
  p.lifetime = std::max(Random(lifetime), 1e-3f);
  if (!sprites.empty())
    p.picture = std::min(int(Random({0, float(sprites.size())})), int(sprites.size()) - 1);
  if (randomCell) p.custom.w = std::floor(Random({0, float(tilesX * tilesY)}));
  if (inWorld) {
    const Affine world = WorldAffine(object());
    const Vec2 from = world.origin;
    // A velocity has no place: taking the origin off again leaves only the turn and the scale.
    p.velocity = world.Apply(p.velocity) - from;
    p.position = world.Apply(p.position);
    p.size = {p.size.x * world.x.Length(), p.size.y * world.y.Length()};
  }
  particles_.push_back(p);
  // Gives the new particle an empty trail, and also older ones if trails were turned on later.
  if (trail > 0) ways_.resize(particles_.size());
}

// Steps are short so that fast particles don't depend much on the frame rate: 0.12 seconds become
// 0.05, 0.05 and 0.02. A speed of 0 or less holds everything still.
void ParticleSystem::Simulate(float seconds) {
  seconds *= speed;
  while (seconds > 0) {
    const float step = std::min(seconds, kLongestStep);
    Step(step);
    seconds -= step;
  }
}

void ParticleSystem::Step(float seconds) {
  // Down is the world's, also for a system that is turned.
  Vec2 fall{0, -kGravity * gravity * seconds};
  if (!inWorld && gravity != 0) {
    // Gravity is turned back by the system's own rotation. Turned by 90 degrees, it falls along
    // its own negative x, which is down in the world.
    const float turned = -object().Rotation() * kDegree;
    fall = {-fall.y * std::sin(turned), fall.y * std::cos(turned)};
  }
  // Stops at 0, so that a strong drag halts a particle and doesn't throw it back.
  const float kept = std::max(0.0f, 1 - drag * seconds);
  // The living move up over the dead and keep their order, which is also the order of drawing.
  size_t alive = 0;
  for (size_t i = 0; i < particles_.size(); ++i) {
    Particle& p = particles_[i];
    p.age += seconds;
    if (p.age >= p.lifetime) continue;
    p.velocity = (p.velocity + fall) * kept;
    // The curve scales only the way covered, not the velocity, so it doesn't add up from step to
    // step.
    p.position +=
        p.velocity * (speedOverLife.keys.empty() ? seconds : seconds * speedOverLife.At(p.age / p.lifetime));
    p.rotation += p.spin * seconds;
    if (trail > 0 && i < ways_.size()) {
      Way& way = ways_[i];
      way.sinceLast += seconds;
      // A point every trail / kTrailPoints seconds makes a full set cover the trail's time. The
      // newest is first; once full, the oldest drops out.
      if (way.count == 0 || way.sinceLast >= trail / kTrailPoints) {
        way.count = std::min(way.count + 1, kTrailPoints);
        std::move_backward(way.points, way.points + way.count - 1, way.points + way.count);
        way.points[0] = p.position;
        way.sinceLast = 0;
      }
      if (alive != i) ways_[alive] = way;
    }
    if (alive != i) particles_[alive] = p;
    ++alive;
  }
  particles_.resize(alive);
  if (trail > 0) ways_.resize(alive);

  // New ones, over as many rounds as the step goes through.
  const float round = std::max(duration, 1e-3f);
  // With a duration of 1, a step of 0.05 from 0.98 goes to 1 and then, if it loops, from 0 to
  // 0.03. New particles come after the moving, so they start with age 0.
  for (float left = seconds; isPlaying_ && left > 0;) {
    const float from = time_, to = std::min(time_ + left, round);
    time_ = to;
    left -= to - from;
    for (const Burst& burst : bursts) {
      // The start counts and the end doesn't, so a burst on the border between two steps goes off
      // once.
      if (burst.time >= from && burst.time < to)
        Emit(int(Random({float(burst.count), float(std::max(burst.count, burst.countTo)) + 0.999f})));
    }
    // Fractions are carried over: 10 a second over 0.05 seconds is half a particle, so one comes
    // every second step. Time before 0 is the delay and adds nothing.
    owed_ += Random(rate) * std::max(to - std::max(from, 0.0f), 0.0f);
    const int due = int(owed_);
    owed_ -= float(due);
    Emit(due);
    if (time_ < round) break;
    time_ = 0;
    // Without loops this was the only round, and the while condition ends here.
    isPlaying_ = loops;
  }
}

Rect ParticleSystem::BoundsAt(const Affine& world) const {
  if (particles_.empty()) return {world.origin.x, world.origin.y, 0, 0};
  Vec2 low = particles_[0].position, high = low;
  float largest = 0;
  for (const Particle& p : particles_) {
    low = {std::min(low.x, p.position.x), std::min(low.y, p.position.y)};
    high = {std::max(high.x, p.position.x), std::max(high.y, p.position.y)};
    largest = std::max({largest, p.size.x, p.size.y, stretches ? p.velocity.Length() * stretch : 0,
                        p.velocity.Length() * trail});
  }
  const Rect own{low.x - largest, low.y - largest, high.x - low.x + 2 * largest,
                 high.y - low.y + 2 * largest};
  return inWorld ? own : world.Around(own);
}

void ParticleSystem::Draw(Painter& painter, const Affine& world) {
  if (particles_.empty()) return;
  // Kept between calls for its memory. That is possible because the painter copies what it is
  // given.
  static Geometry geometry;
  const Affine place = inWorld ? Affine{} : world;
  const int cells = std::max(tilesX, 1) * std::max(tilesY, 1);

  if (trail > 0) {
    geometry.Clear();
    static std::vector<Vec2> points;
    // Half a pixel in the place's units, so that the soft edge looks alike at any zoom.
    const float soft = 0.5f / std::max(painter.PixelsPerUnit(place), 1e-6f);
    for (size_t i = 0; i < ways_.size(); ++i) {
      const Particle& p = particles_[i];
      // From where the particle is now back through its points, newest first, fading out towards
      // the oldest.
      points.assign(1, p.position);
      points.insert(points.end(), ways_[i].points, ways_[i].points + ways_[i].count);
      const Colour colour = p.colour * colourOverLife.At(p.age / p.lifetime);
      AddLine(geometry, points, {p.size.x * trailWidth, 0, colour, colour.WithAlpha(0)}, soft);
    }
    painter.Draw(geometry, place, nullptr, material.Get());
  }

  const int slots = std::max(int(sprites.size()), 1);
  for (int slot = 0; slot < slots; ++slot) {
    const Sprite* sprite = sprites.empty() ? nullptr : sprites[size_t(slot)].Get();
    // Particles that drew this slot live on without being seen.
    if (!sprites.empty() && (!sprite || !sprite->texture)) continue;
    const Rect uv = sprite ? sprite->Uv() : Rect{0, 0, 1, 1};
    const auto isHere = [slot, slots](const Particle& p) { return slots == 1 || p.picture == slot; };
    geometry.Clear();
    Geometry::Vertex* corner =
        geometry.AddQuads(slots == 1 ? particles_.size() : size_t(std::ranges::count_if(particles_, isHere)));
    for (const Particle& p : particles_) {
      if (!isHere(p)) continue;
      const float share = p.age / p.lifetime;
      const float grown = sizeOverLife.keys.empty() ? 1 : sizeOverLife.At(share);
      Vec2 half{p.size.x * grown / 2, p.size.y * grown / 2};
      float angle = p.rotation * kDegree;
      if (stretches) {
        // Stretched ones point along their velocity, and their own rotation is left out. Half of
        // the extra length goes to either side.
        angle = std::atan2(p.velocity.y, p.velocity.x);
        half.x += p.velocity.Length() * stretch / 2;
      }
      const Vec2 x = angle != 0 ? Vec2{std::cos(angle), std::sin(angle)} : Vec2{1, 0};
      const Vec2 along = x * half.x, up = Vec2{-x.y, x.x} * half.y;

      Rect shown = uv;
      if (cells > 1) {
        int column = int(p.custom.x), row = int(p.custom.y);
        if (!cellFromCustom) {
          // With 4 by 2 tiles and one round, a share of 0.6 gives cell 4, which is column 0 of row
          // 1. The remainder wraps further rounds and a random first cell.
          const int cell = (int(p.custom.w) + int(share * sheetRounds * float(cells))) % cells;
          column = cell % tilesX;
          row = cell / tilesX;
        }
        // The upper corners take uv.y, so rows count from the top of the picture.
        shown = {uv.x + uv.width * float(column) / float(tilesX),
                 uv.y + uv.height * float(row) / float(tilesY), uv.width / float(tilesX),
                 uv.height / float(tilesY)};
      }
      const Colour32 colour(colourOverLife.colours.empty() && colourOverLife.alphas.empty()
                                ? p.colour
                                : p.colour * colourOverLife.At(share));
      *corner++ = {p.position - along - up, {shown.x, shown.Top()}, {0, 0}, colour};
      *corner++ = {p.position - along + up, {shown.x, shown.y}, {0, 1}, colour};
      *corner++ = {p.position + along + up, {shown.Right(), shown.y}, {1, 1}, colour};
      *corner++ = {p.position + along - up, {shown.Right(), shown.Top()}, {1, 0}, colour};
    }
    painter.Draw(geometry, place, sprite ? sprite->texture.Get() : &Dot(), material.Get());
  }
}

}  // namespace engine

DESCRIBE_ENUM(engine::ParticleShape) {
  value("Point", engine::ParticleShape::Point);
  value("Circle", engine::ParticleShape::Circle);
  value("Ring", engine::ParticleShape::Ring);
  value("Box", engine::ParticleShape::Box);
  value("Cone", engine::ParticleShape::Cone);
}
DESCRIBE(engine::ParticleSystem::Burst) {
  using Burst = engine::ParticleSystem::Burst;
  field("time", &Burst::time);
  field("count", &Burst::count);
  field("countTo", &Burst::countTo);
}
// A field that is to be known by name needs a line here as well as in the class.
DESCRIBE(engine::ParticleSystem) {
  using P = engine::ParticleSystem;
  base<engine::Renderer>();
  field("duration", &P::duration);
  field("loops", &P::loops);
  field("playsAtOnce", &P::playsAtOnce);
  field("startDelay", &P::startDelay);
  field("lifetime", &P::lifetime);
  field("startSpeed", &P::startSpeed);
  field("startSize", &P::startSize);
  field("startSizeX", &P::startSizeX);
  field("startSizeY", &P::startSizeY);
  field("startRotation", &P::startRotation);
  field("spin", &P::spin);
  field("startColour", &P::startColour);
  field("startColour2", &P::startColour2);
  field("gravity", &P::gravity);
  field("drag", &P::drag);
  field("speed", &P::speed);
  field("maxParticles", &P::maxParticles);
  field("rate", &P::rate);
  field("bursts", &P::bursts);
  field("shape", &P::shape);
  field("radius", &P::radius);
  field("shapeScale", &P::shapeScale);
  field("angle", &P::angle);
  field("direction", &P::direction);
  field("sizeOverLife", &P::sizeOverLife);
  field("colourOverLife", &P::colourOverLife);
  field("speedOverLife", &P::speedOverLife);
  field("inWorld", &P::inWorld);
  field("sprites", &P::sprites);
  field("tilesX", &P::tilesX);
  field("tilesY", &P::tilesY);
  field("sheetRounds", &P::sheetRounds);
  field("randomCell", &P::randomCell);
  field("cellFromCustom", &P::cellFromCustom);
  field("stretches", &P::stretches);
  field("stretch", &P::stretch);
  field("trail", &P::trail);
  field("trailWidth", &P::trailWidth);
  method("Play", &P::Play);
  method("Stop", &P::Stop);
}
