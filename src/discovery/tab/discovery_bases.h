#pragma once

#include "base/bus/message_bus.h"
#include "cards/songs_of_rows.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/ui/recycling_list.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// What the rows, full lists and items of the discovery tab share.

// One row as the tab's layout names it.
struct DiscoveryCateModel {
  int id = 0;             // an E_DISCOVERY
  std::string name;       // for analytics
  std::string localized;  // the key of its title
  int pos = 0;            // in the tab; below 1 it isn't shown
  int limit = 0;          // items
  int packid = 0;
};

class LayoutDiscovery;  // the tab's controller, to which rows and items lead their choices

class BaseDiscoveryScrollview : public Component {
 public:
  using Model = std::shared_ptr<DiscoveryCateModel>;

  std::string ItemName;  // the pattern of its items
  Ref<RecyclingList> loopList;
  Ref<TextOrv> title;
  Ref<SceneObject> seeAllBtn;

  // Applies a change of the live event; false: not now, ask again when the row is shown.
  virtual bool UpdateContent(const Any& /*party*/) { return true; }
  virtual void InitData(Model model, Ref<LayoutDiscovery> layout);
  virtual void OnSeeAllClicked();
  virtual void Refresh() {}
  std::string GetCateName() const { return _data ? _data->name : ""; }
  E_DISCOVERY Kind() const { return E_DISCOVERY(_data->id); }
  int GetSiblingIndex() const;

  void OnCreated() override;
  void OnEnabled() override;

 protected:
  virtual void ShowTitle();  // and what else says something in the player's language

  bool isInit = false;
  Model _data;
  Ref<LayoutDiscovery> _layout;

 private:
  void OnLanguageChanged(Message&) { ShowTitle(); }
  void OnPartyStatusChange(Message& message);

  std::optional<Any> party_;  // that waits to be applied
};

// A full list that slides over the tab.
class BaseListDiscovery : public Component {
 public:
  static constexpr float ANIM_TIME = 0.25f;

  Ref<SceneObject> listRect;
  Ref<TextOrv> titleTxt, playedTxt;
  Ref<VisualState> titleVS;  // one line, or two

  void SetTitle(std::string_view title, int played, int total, bool showPlayed);
  void SetTitleAndDescription(std::string_view title, std::string_view description);
  void MoveIn(bool skipAnim);
  void MoveOut();
  void Center();
  void OnBack();  // its arrow

 private:
  void SlideTo(float x, bool leaves);
  float ScreenWidth() const;
};

template <class T>
class BaseDiscoveryItem : public Component {
 public:
  Ref<SceneObject> xmasSnow;

  virtual void SetData(T data, Ref<LayoutDiscovery> layout, BaseDiscoveryScrollview::Model model) {
    _data = std::move(data);
    _layout = layout;
    _model = std::move(model);
    artistFromSuggestion = false;
    if (xmasSnow) xmasSnow->SetActive(ConfigManager::Instance()->configsFrb->showXmasHat2);
  }
  void SetTempPos(int pos) { tempPos = pos; }
  void SetArtistFromSuggestion() { artistFromSuggestion = true; }

 protected:
  T _data{};
  Ref<LayoutDiscovery> _layout;
  BaseDiscoveryScrollview::Model _model;
  int tempPos = 0;  // in its row, from 1
  bool artistFromSuggestion = false;
};
