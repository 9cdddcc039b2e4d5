#pragma once

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "navigation/screen_stack/ss_scene_manager.h"

// A screen or popup that says what happens to it.
class SampleScene : public SSController {
 public:
  std::string destroys;  // a scene that it takes down as it gets its data
  bool throws = false;   // as it gets its data

  static std::vector<std::string>& Words();
  static std::vector<std::string> TakeWords() { return std::exchange(Words(), {}); }

  void OnCreated() override { Say("created"); }
  void OnEnabled() override;
  void OnDisabled() override { Say("disabled"); }
  void OnEnableFS() override { Say("enableFS"); }
  void OnSet(const Any& data) override;
  void OnShow() override { Say("show"); }
  void OnHide() override { Say("hide"); }
  void OnFocus(bool isFocus) override { Say(isFocus ? "focus" : "blur"); }

 private:
  void Say(const std::string& what) { Words().push_back(object().name() + " " + what); }
};

// Scene files that are gone after the test, beside those of the game.
class SampleScenes : public testing::Test {
 protected:
  SampleScenes() {
    for (const char* name : {"Hall", "Stage", "Garden", "Notes"}) Write(name);
    const char* const kPopsUp =
        "<Object name='Canvas'><Canvas/><Object name='Box' "
        "size='9x9'><SSuGUIScaleAnimation/></Object></Object>";
    for (const char* name : {"Gift", "Rating", "Letter"}) Write(name, kPopsUp);
  }
  ~SampleScenes() override { DeleteFolder(folder_); }

  void Write(const std::string& name, const std::string& more = "",
             const std::string& root = "<SampleScene/>") {
    WriteFile(folder_ + "/scenes/" + name + ".xml",
              "<Scene><Object name='" + name + "'><SSRoot/>" + root + more + "</Object></Scene>");
  }

  const std::string folder_ = testing::TempDir() + "brasswick-stack-" + std::to_string(getpid());
};
