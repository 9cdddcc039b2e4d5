#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <limits>

namespace engine {

// Which second of a sound belongs to which frame of the output. The audio thread writes it and never waits;
// anyone may read it.
class TimeLine {
 public:
  // Until the first mark, and before it, the sound stands at `seconds`.
  explicit TimeLine(double seconds) {
    for (Piece& piece : pieces_) piece.seconds = seconds;
  }

  // Goes on from another line: what is being heard still belongs to that one.
  void Follow(const TimeLine& before) {
    const Piece& last = before.pieces_[before.turn_.load(std::memory_order_acquire) / 2 % 2];
    pieces_[newest_].frame = last.frame.load();
    pieces_[newest_].seconds = last.seconds.load();
    pieces_[newest_].perFrame = last.perFrame.load();
  }

  // From `frame` on the sound runs from `seconds`, by `perFrame` with each frame.
  void Mark(int64_t frame, double seconds, double perFrame) {
    const Piece& last = pieces_[newest_];
    if (last.perFrame == perFrame && std::abs(last.At(double(frame)) - seconds) < 1e-6) return;
    // Two pieces are enough: what is being heard is at most a few buffers old.
    const int other = 1 - newest_;
    const uint32_t turn = turn_.load(std::memory_order_relaxed);
    turn_.store(turn + 1, std::memory_order_relaxed);
    std::atomic_thread_fence(std::memory_order_release);
    pieces_[other].frame.store(double(frame), std::memory_order_relaxed);
    pieces_[other].seconds.store(seconds, std::memory_order_relaxed);
    pieces_[other].perFrame.store(perFrame, std::memory_order_relaxed);
    newest_ = other;
    turn_.store(turn + 2, std::memory_order_release);
  }

  double At(double frame) const {
    while (true) {
      const uint32_t turn = turn_.load(std::memory_order_acquire);
      const Piece& newer = pieces_[(turn / 2) % 2];
      const Piece& older = pieces_[1 - (turn / 2) % 2];
      const double start = newer.frame.load(std::memory_order_relaxed);
      // The older piece ends where the newer one begins.
      const double seconds =
          frame >= start ? newer.At(frame) : older.At(std::max(frame, double(older.frame)));
      std::atomic_thread_fence(std::memory_order_acquire);
      if (turn % 2 == 0 && turn_.load(std::memory_order_relaxed) == turn) return seconds;
    }
  }

 private:
  struct Piece {
    std::atomic<double> frame = 0, seconds = 0, perFrame = 0;
    double At(double place) const {
      return seconds.load(std::memory_order_relaxed) +
             (place - frame.load(std::memory_order_relaxed)) * perFrame.load(std::memory_order_relaxed);
    }
  };
  std::array<Piece, 2> pieces_;
  std::atomic<uint32_t> turn_ = 0;  // odd while a piece is being written
  int newest_ = 0;                  // the audio thread's own: turn_ / 2 % 2
};

}  // namespace engine
