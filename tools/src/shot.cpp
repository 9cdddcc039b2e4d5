// Draws a scene or template as a player would see it, without a display:
//   shot SCREEN out.png [--size 720x1280] [--language Japanese] [--after SECONDS] [--say METHOD] [--notch
//   PIXELS]
//
// SCREEN is a scene, or a template by its name (RewardSongPopup) or, where two have one name, its path
// (shop/SongRow). A component that describes a method "ShowSample" fills itself with sample data; --say calls
// another method as well, "ShowSampleLong" or "ShowSampleTheme=VALLEY" for example. Whatever the game logs
// goes to the terminal.

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"

using namespace engine;

namespace {

constexpr Colour kInk{0x0E / 255.0f, 0x0B / 255.0f, 0x1F / 255.0f};

struct Request {
  std::string screen, out, language;
  Vec2 size{720, 1280};
  double notch = 0;    // as high a part at the top isn't safe to use
  double seconds = 1;  // what moves in has arrived by then
  std::vector<std::string> calls{"ShowSample"};
};

[[noreturn]] void Fail(const std::string& message) {
  std::fprintf(stderr, "shot: %s\n", message.c_str());
  std::exit(1);
}

Request Read(int count, char** words) {
  Request request;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    const auto next = [&]() -> std::string {
      if (++i == count) Fail(word + " needs a value");
      return words[i];
    };
    if (word == "--size") {
      const std::vector<std::string> sides = Split(next(), 'x');
      const auto width = ParseInt(sides[0]), height = ParseInt(sides.back());
      if (sides.size() != 2 || !width || !height || *width < 1 || *height < 1 || *width > 8192 ||
          *height > 8192)
        Fail("a size is written 720x1280");
      request.size = {float(*width), float(*height)};
    } else if (word == "--after") {
      const auto seconds = ParseNumber(next());
      if (!seconds || *seconds < 0) Fail("--after needs seconds");
      request.seconds = *seconds;
    } else if (word == "--notch") {
      const auto notch = ParseNumber(next());
      if (!notch || *notch < 0) Fail("--notch needs pixels");
      request.notch = *notch;
    } else if (word == "--language") {
      request.language = next();
    } else if (word == "--say") {
      request.calls.push_back(next());
    } else if (request.screen.empty()) {
      request.screen = word;
    } else if (!request.out.empty()) {
      Fail("what is " + word + "?");
    } else {
      request.out = std::filesystem::absolute(word);
    }
  }
  if (request.out.empty()) {
    Fail(
        "shot SCREEN out.png [--size 720x1280] [--language Japanese] [--after SECONDS] [--say METHOD] "
        "[--notch PIXELS]");
  }
  return request;
}

// By its path, by the end of it, or by its name alone.
Ref<Template> FindTemplate(const std::string& name) {
  if (const Ref<Template> exact = LoadResource<Template>(name)) return exact;
  const std::string wanted = ToLower(name);
  std::vector<std::string> found;
  std::string called, near;
  for (const std::string& path : ListResources<Template>("")) {
    const std::string lower = ToLower(path), line = "\n  " + path.substr(1);
    if (lower.ends_with("/" + wanted)) found.push_back(path), called += line;
    if (lower.find(wanted, lower.rfind('/')) != lower.npos) near += line;
  }
  if (found.size() == 1) return LoadResource<Template>(found[0]);
  if (!found.empty()) Fail("there are several called " + name + ":" + called);
  Fail("there is no scene or template " + name + (near.empty() ? "" : ", but" + near));
}

// A template stands alone: it gets a camera, and a canvas if it is a piece of an interface.
void ShowTemplate(const std::string& name) {
  const Ref<Template> shown = FindTemplate(name);
  if (!shown) Fail("can't read the template " + name);
  SceneObject* parent = nullptr;
  const bool isPiece = shown->root().Get<UiRect>() && !shown->root().GetInChildren<Canvas>(true);
  if (isPiece) parent = &SceneObject::Make("Canvas").Add<Canvas>().object();
  Instantiate(*shown, parent).SetActive(true);
}

void Show(TestApp& app, const Request& request) {
  if (HasResource("scenes/" + request.screen)) {
    const std::shared_ptr<SceneLoad> load = LoadScene(request.screen);
    for (int frame = 0; frame < 600 && !load->IsDone(); ++frame) app.step();
    if (load->HasFailed()) Fail(load->error());
  } else {
    ShowTemplate(request.screen);
  }
  if (!Camera::Main()) {
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    camera.background = kInk;
    camera.object().SetPosition({0, 0, -10});
  }
  app.step(10);  // a scene may bring others
  for (const std::string& call : request.calls) {
    const size_t end = call.find('=');
    const Any text(call.substr(std::min(end + 1, call.size())));
    for (SceneObject* root : RootObjects())
      root->Broadcast(call.substr(0, end), end == call.npos ? nullptr : &text);
  }
  app.run(request.seconds);
}

}  // namespace

int main(int count, char** words) {
  const Request request = Read(count, words);
  TestApp app({.screen = request.size});
  SetFakeScreen(request.size, {0, 0, request.size.x, request.size.y - float(request.notch)});
  if (const Ref<TextAsset> texts = LoadResource<TextAsset>("localization")) Localization::Load(texts->text);
  if (!request.language.empty()) {
    Localization::SetLanguage(request.language);
    if (Localization::language() != request.language) Fail("there are no texts in " + request.language);
  }
  MessageBus::Instance()->Initialize();
  Show(app, request);
  const bool written = app.screenshot(request.out);
  for (const LogLine& line : app.log()) {
    if (line.level != LogLevel::Info) std::fprintf(stderr, "%s\n", line.text.c_str());
  }
  if (!written) Fail("can't write " + request.out);
}
