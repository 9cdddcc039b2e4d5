#pragma once

#include <fstream>

#include "base/net/www.h"
#include "catalogue/assets/r2_asset.h"
#include "engine/object/type_name.h"
#include "engine/time/clock.h"

// Steps of loading that go on over frames, of each kind a few at a time: for who loads something of many
// parts.
//
//   R2_Begin<R2_WWW<std::string>>(url)->SetOnComplete([](const std::string& text) { ... });
namespace R2_Routines {

class R2_Routine : public std::enable_shared_from_this<R2_Routine> {
 public:
  virtual ~R2_Routine() = default;

  // It begins at once, or as soon as there is room for it.
  void StartRoutine();
  void EndRoutine();
  bool IsDone() const { return ended_; }  // for Until

  // Once a frame, by Resources2: each takes its step, the oldest first.
  static void StepAll();

 protected:
  virtual bool canStartRoutine() const { return true; }
  virtual void Start() {}
  virtual void Update() {}
  virtual void End() {}

 private:
  bool started_ = false, willStart_ = false, ended_ = false;
};

template <class Routine, class... Args>
std::shared_ptr<Routine> R2_Begin(Args&&... args) {
  const auto routine = std::make_shared<Routine>(std::forward<Args>(args)...);
  routine->StartRoutine();
  return routine;
}

template <class T, class TSelf>
class R2_Loader : public R2_Routine {
 public:
  static constexpr int Loader_M = 5;  // that run at once
  static int& Loader_N() { return PerRun<Count>().running; }

  std::string error;
  T dataT{};
  bool isError() const { return !error.empty(); }

  TSelf& SetOnStart(std::function<void()> callback) { return Add(onStart, std::move(callback)); }
  TSelf& SetOnProgress(std::function<void(float)> callback) { return Add(onProgress, std::move(callback)); }
  TSelf& SetOnComplete(std::function<void(const T&)> callback) {
    return Add(onComplete, std::move(callback));
  }
  TSelf& SetOnError(std::function<void(const std::string&)> callback) {
    return Add(onError, std::move(callback));
  }
  TSelf& SetOnEnd(std::function<void()> callback) { return Add(onEnd, std::move(callback)); }

 protected:
  bool canStartRoutine() const override { return Loader_N() < Loader_M; }
  void Start() override {
    ++Loader_N();
    onStart();
  }
  void End() override {
    --Loader_N();
    if (error.empty()) {
      onComplete(dataT);
    } else {
      onError(error);
    }
    onEnd();
  }

  Event<> onStart, onEnd;
  Event<float> onProgress;
  Event<T> onComplete;
  Event<std::string> onError;

 private:
  struct Count {
    int running = 0;
  };
  template <class Callbacks, class Callback>
  TSelf& Add(Callbacks& callbacks, Callback callback) {
    callbacks.Add(std::move(callback));
    return static_cast<TSelf&>(*this);
  }
};

// A download: T is a text (or bytes), a Texture or an AudioClip.
template <class T>
class R2_WWW : public R2_Loader<typename R2_Result<T>::Type, R2_WWW<T>> {
  using WWW = quillet::WebRequest::WWW;
  using Base = R2_Loader<typename R2_Result<T>::Type, R2_WWW<T>>;

 public:
  explicit R2_WWW(std::string url, float timeout = 0) : url(std::move(url)), timeout(timeout) {}
  const std::string url;
  const float timeout;  // seconds from its start; 0: none

 private:
  void Start() override {
    www_.emplace(url, WWW::GetRequestType(typeid(T)));
    begun_ = Time().GameTime();
    Base::Start();
  }
  void Update() override {
    if (www_->isDone()) return this->EndRoutine();
    this->onProgress(www_->progress());
    if (timeout <= 0 || !HasCome(begun_ + timeout, Time().GameTime())) return;
    this->error = "Timeout loading \n" + url;
    www_->Dispose();
    this->EndRoutine();
  }
  void End() override {
    if (this->error.empty() && !www_->error().empty()) this->error = www_->error() + "\n" + url;
    if (!this->error.empty()) {
      LogWarning("Error loading dataT : " + this->error);
    } else if constexpr (std::is_same_v<T, std::string>) {
      this->dataT = www_->text();
    } else if constexpr (std::is_same_v<T, Texture>) {
      this->dataT = www_->texture();
    } else {
      this->dataT = www_->GetAudioClip();
    }
    Base::End();
    www_.reset();
  }

  std::optional<WWW> www_;
  double begun_ = 0;
};

// A file in pieces, one a frame.
class R2_ReadAllBytesAsync : public R2_Loader<std::string, R2_ReadAllBytesAsync> {
 public:
  explicit R2_ReadAllBytesAsync(std::string path) : path(std::move(path)) {}
  const std::string path;

 private:
  void Start() override;
  void Update() override;

  std::ifstream stream_;
  size_t offset_ = 0;
};

// Any pending operation that can tell IsDone and Progress.
template <class T>
class R2_AsyncOperation : public R2_Routine {
 public:
  R2_AsyncOperation(std::shared_ptr<T> operation, std::function<void(T&)> onComplete)
      : o(std::move(operation)), onComplete_(std::move(onComplete)) {}
  const std::shared_ptr<T> o;
  Event<float> onProgress;

 private:
  void Update() override {
    if (o->IsDone()) return EndRoutine();
    onProgress(o->Progress());
  }
  void End() override {
    if (onComplete_) onComplete_(*o);
  }
  std::function<void(T&)> onComplete_;
};

// Calls back after so many frames, at least one.
class R2_WaitNFrame : public R2_Routine {
 public:
  explicit R2_WaitNFrame(std::function<void()> onComplete, int nFrame = 1)
      : nFrame_(nFrame), onComplete_(std::move(onComplete)) {}

 private:
  void Update() override {
    if (nFrame_-- <= 1) EndRoutine();
  }
  void End() override { onComplete_(); }
  int nFrame_;
  std::function<void()> onComplete_;
};

}  // namespace R2_Routines
