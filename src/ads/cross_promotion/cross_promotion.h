#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/assets/load_web_image.h"
#include "engine/time/clock.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/lists/item_in_song_list.h"
#include "ui/text/text_orv.h"

// After a click a row shows another game, for which the second tap of a quick finger wasn't meant.
class TapRest {
 public:
  bool IsSecondTap() {
    constexpr double kRests = 0.5;  // seconds
    const double now = Time().FrameRealTime();
    if (last_ && !HasCome(*last_ + kRests, now)) return true;
    last_ = now;
    return false;
  }

 private:
  std::optional<double> last_;
};

// Other games of ours, as the remote configuration names them. An entry is one text with "#" between:
// picture, icon, link, another store's link, the click's event, the title's key, then the events of a card
// and of a row that are seen.
class CrossPromotionsManager {
 public:
  void Init(const std::vector<std::string>& entries);  // once
  // Those that the player hasn't opened; if that is none, the first.
  const std::vector<std::string>& GetNewDataCross();
  std::vector<std::string> GetAllData() const;
  bool CheckHaveCross() const { return !newData_.empty(); }
  void RefeshData(const std::vector<std::string>& entries);

 private:
  void CacheImgCross();

  std::vector<std::string> newData_;
  bool isInit_ = false;
};
// That of this run, made with the configuration.
CrossPromotionsManager& crossPM();
void PromoteForSample();  // some of them

// One of them as a card.
class ItemCrossPromotion_UI : public ItemInSongList {
 public:
  virtual bool Init(const std::string& entry);  // false for one that lacks something
  virtual void OnClickPlay();

  void OnFrame() override;
  void OnDisabled() override { viewInScene_ = false; }

  Ref<LoadWebImage> img;
  Ref<TextOrv> name;

 protected:
  bool Apply(const std::string& entry, size_t fields, size_t picture, size_t seenEvent);
  std::string link, customEvent, customEventImp;

 private:
  bool inited_ = false, viewInScene_ = false;
};

// One of them as a row among songs or settings. After a click it shows another.
class ItemCrossPromotionSongList_UI : public ItemCrossPromotion_UI {
 public:
  bool Init(const std::string& entry) override;
  void OnClickPlay() override;
  // Any that the player hasn't opened, or any at all; false where there are none.
  bool RanCross() { return ShowAny(crossPM().GetNewDataCross()); }
  bool RanAllCross() { return ShowAny(crossPM().GetAllData()); }

  void OnEnabled() override;

  Ref<TextOrv> lblTitle;

 private:
  bool ShowAny(const std::vector<std::string>& entries);
  void OnLanguageChanged(Message&);
  std::string locallizeTitle_;
  TapRest wait_;
};

// All of them below each other.
class CrossPromotionPopup : public SVView {
 public:
  void OnFirstFrame() override;
  void OnClickClose() { OnClose(); }
  void ShowSample();
  void ShowSampleEmpty();

  Ref<ItemCrossPromotion_UI> itemCross;
  Ref<SceneObject> content, none;

 private:
  void InitListItemCross();
};
