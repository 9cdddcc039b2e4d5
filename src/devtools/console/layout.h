#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/layout.h"

namespace Framework {

// Writes a page of the developers' tools as a list in code. A guard opens a group, which takes all that
// follows until the guard goes:
//
//   Layout::Title("Lamps");
//   {
//     Layout::Horizontal row;
//     Layout::Button("On", [] { lamps().Light(); return "lit"; });
//     Layout::Button("Off", [] { lamps().Snuff(); return "dark"; });
//   }
//
// What is pressed answers in place, for a second, with the text that its function gives.
class Layout {
 public:
  using Answer = std::function<std::string()>;

  class Group {
   public:
    ~Group() { Dispose(); }
    Group(const Group&) = delete;
    void Dispose();  // closes it at once; a second time nothing happens
    SceneObject& object() const { return *made_; }

   protected:
    explicit Group(SceneObject& made);

   private:
    Ref<SceneObject> made_, before_;
    bool _disposed = false;
  };

  // Below an object that is there already, whose content goes.
  struct Area : Group {
    explicit Area(SceneObject& place);
  };
  // Side by side, all as wide as each other; and below each other, as a page is anyway.
  struct Horizontal : Group {
    Horizontal();
  };
  struct Vertical : Group {
    Vertical();
  };
  struct AlignToCenter : Group {
    AlignToCenter();
  };
  struct Scroll {
    // A window of that height over more.
    struct ScrollView : Group {
      explicit ScrollView(float height);
    };
  };

  // The texts of what follows have that colour.
  class SetColor {
   public:
    explicit SetColor(Colour colour);
    ~SetColor() { Dispose(); }
    SetColor(const SetColor&) = delete;
    void Dispose();

   private:
    std::optional<Colour> _color;
    bool _disposed = false;
  };
  // Whether what follows can be pressed.
  class GUIEnabled {
   public:
    explicit GUIEnabled(bool isEnabled);
    ~GUIEnabled() { Dispose(); }
    GUIEnabled(const GUIEnabled&) = delete;
    void Dispose();

   private:
    bool _enabled;
    bool _disposed = false;
  };

  // ---- What stands in groups

  static void Title(std::string_view text);
  static Label& Text(std::string_view text, bool hasMarks = false);  // on as many lines as it takes
  template <class F>
  static engine::Button& Button(std::string_view text, F pressed) {
    if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
      return AddButton(text, [pressed]() mutable {
        pressed();
        return std::string();
      });
    } else {
      return AddButton(text, std::move(pressed));
    }
  }
  // A name and what it is now, asked again after each press.
  static void Row(std::string_view name, std::function<std::string()> value,
                  std::function<void()> pressed = {});
  static engine::Slider& Slider(std::string_view name, float min, float max, float value,
                                std::function<void(float)> changed);
  // `submitted` comes with the Return key.
  static InputField& Field(std::string_view hint, std::string_view text,
                           std::function<void(const std::string&)> submitted = {});
  static DropDown& Choice(std::vector<std::string> options, int value, std::function<void(int)> changed);
  static SceneObject& Piece(std::string_view name);  // any template

 private:
  static engine::Button& AddButton(std::string_view text, Answer pressed);
};

}  // namespace Framework
