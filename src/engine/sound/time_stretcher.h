#pragma once

#include <memory>

namespace soundtouch {
class SoundTouch;
}

namespace engine {

// Changes the tempo of sound and keeps its pitch. Set for music with a beat: attacks stay within a few
// milliseconds of their place, and none is lost up to a tempo of 1.5.
class TimeStretcher {
 public:
  TimeStretcher(int channels, int frequency, double tempo);
  ~TimeStretcher();

  void SetTempo(double tempo);
  // Makes room for putting that many frames at a time and taking all that is ready, at any tempo from 0.25 to
  // 4: from then on it allocates nothing. Before anything is put.
  void Reserve(int count);
  // Interleaved frames in, and what is ready out; answers how many frames came.
  void Put(const float* frames, int count);
  int Take(float* frames, int most);
  int Ready() const;
  // No more will be put: what is still inside becomes ready.
  void Finish();

 private:
  double tempo_;
  std::unique_ptr<soundtouch::SoundTouch> stretcher_;
};

}  // namespace engine
