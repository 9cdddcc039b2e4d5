/*
 * Notes the real time at which the start reaches each of five stages, and logs all five times at
 * the last one. The steps register themselves while the program's static objects are set up, so no
 * other code has to call anything here. The times are kept in the run's own RuntimeTrace.
 */
#include "base/logging/runtime_trace.h"

#include "engine/data/text.h"
#include "engine/time/clock.h"

namespace {

template <float RuntimeTrace::*kTime>
void Note() {
  PerRun<RuntimeTrace>().*kTime = float(Time().RealTime());
}

void NoteLast() {
  // Comes before the test for a window, so t4 is set in headless runs too and is there for the log
  // below.
  Note<&RuntimeTrace::t4>();
  // A run without a window starts for a test or a tool, whose log tells of other things.
  if (App::Current()->options().headless) return;
  const RuntimeTrace& times = PerRun<RuntimeTrace>();
  LogInfo("RuntimeTrace:\nSubsystemRegistration: " + ToText(times.t0) +
          "\nAfterAssembliesLoaded: " + ToText(times.t1) + "\nBeforeSplashScreen: " + ToText(times.t2) +
          "\nBeforeSceneLoad: " + ToText(times.t3) + "\nAfterSceneLoad: " + ToText(times.t4));
}

// The array's values go unread: it is there because its initializers make the calls that register
// the steps.
[[maybe_unused]] const bool runtimeTraceRegistered[] = {
    AddStartStep(StartStage::ProgramEntered, Note<&RuntimeTrace::t0>),
    AddStartStep(StartStage::TypesDescribed, Note<&RuntimeTrace::t1>),
    AddStartStep(StartStage::WindowOpen, Note<&RuntimeTrace::t2>),
    AddStartStep(StartStage::BeforeFirstScene, Note<&RuntimeTrace::t3>),
    AddStartStep(StartStage::AfterFirstScene, NoteLast),
};

}  // namespace
