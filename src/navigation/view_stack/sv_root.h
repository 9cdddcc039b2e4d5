#pragma once

#include <map>
#include <set>
#include <string>

#include "base/bus/message_bus.h"
#include "engine/draw/camera.h"
#include "navigation/view_stack/sv_manager.h"

namespace quillet::sv2 {

// The layer of popups: one that is asked for politely waits until the others are closed.
class PopupViewCtrl : public SVManager {
 public:
  PopupViewCtrl() { typeView = TypeView::POPUP; }
  void OnCreated() override;
  void OnEmpty() override;
  void OnMergeSceneShowLoading(Message&);
};

// Holds all popups, screens and overlays that are templates, in layers over everything but the loading
// overlay. It is there for the whole run, with the layers of the template "ViewStack".
//
//   SV_Root::Instance()->LoadPopup("LevelUpVFXPopup", level, true);
class SV_Root : public MonoSingleton<SV_Root> {
 public:
  using ViewCallback = std::function<void(SVView&)>;
  using ErrorCallback = std::function<void(const std::string& error)>;

  Ref<Canvas> canvas;
  Ref<Camera> camera;
  std::map<TypeView, Ref<SVManager>> DictManager;

  // Shows a template with its data. A queueable popup waits while another one shows or loads.
  void LoadPopup(const std::string& popupName, const Any& data = {}, bool queueable = false);
  void LoadScreen(const std::string& screenName, const Any& data = {});
  void LoadOverlay(const std::string& screenName, const Any& data = {});
  Event<const std::string&> OnPopupLoaded, OnSceneLoaded;  // has its data

  void Close();      // the top popup
  void OnKeyBack();  // for the top popup, else the screen
  void CloseAllPopup() { CloseAllView(TypeView::POPUP); }
  void CloseAllView(TypeView type);

  SVView* top() const { return TopView(TypeView::POPUP); }  // the popup in front, or none
  // The numbers of their openings, the one in front last.
  std::vector<uint64_t> OpenPopups() const;
  SVView* currentScreenView() const { return TopView(TypeView::SCREEN); }
  std::string CurrentPopup() const { return TopName(TypeView::POPUP); }  // "" when there is none
  std::string CurrentScreen() const { return TopName(TypeView::SCREEN); }
  bool HavePopup() const { return !CurrentPopup().empty(); }
  bool HaveScreen() const { return !CurrentScreen().empty(); }
  bool HavePopupOrScreen() const { return HavePopup() || HaveScreen(); }
  bool LoadingPopup() const { return !loadingPopups_.empty(); }
  bool IsLoading() const { return !loadingViews_.empty() || LoadingPopup(); }

  // Finds a view of a layer, or makes it, which takes some frames. One that is being made isn't made twice:
  // the second request is dropped.
  void GetView(const std::string& viewName, TypeView type, ViewCallback getComplete,
               ErrorCallback getError = {});
  void AddLayer(SVManager& layer);
  // What is still being loaded won't be shown.
  void ForgetLoadingPopups() { loadingPopups_.clear(); }

  // Lets go of the assets that nobody uses, but never in the middle of a song.
  void OnLowMemory();
  static constexpr double TIME_INTERVAL_LIMIT = 15;  // seconds of real time between two times

  void OnCreated() override;

 private:
  void Load(const std::string& name, TypeView type, const Any& data);
  void OnKey(std::string_view key);
  SVManager* Layer(TypeView type) const;
  SVView* TopView(TypeView type) const;
  std::string TopName(TypeView type) const;

  std::set<std::string> loadingViews_, loadingPopups_;
  std::optional<double> timeInterval_;  // when memory was last freed
};

}  // namespace quillet::sv2

using quillet::sv2::SV_Root;
