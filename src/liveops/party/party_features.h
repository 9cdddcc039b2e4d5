#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/object/ref.h"
#include "engine/scene/scenes.h"
#include "engine/time/event.h"
#include "engine/time/scheduler.h"
#include "session/session_questions.h"

// What a party's file can bring, each kind under its name in "type". What the file leaves out is empty.
namespace LiveOp::PartySystem {

// An object of any scene that gives way to a template.
struct PartyBundle {
  std::string bundleName;
  std::string targetToReplace;  // its name or path
};
using BundlePtr = std::shared_ptr<PartyBundle>;

// Something to fetch before the party begins.
struct PreloadProperty {
  enum class PropertyType : int32_t { Audio, Image, Bundle };
  PropertyType type;
  std::string value;  // an address, or a bundle's name
};

struct BaseFeature {
  virtual ~BaseFeature() = default;
  virtual std::vector<PreloadProperty> Preloads() const { return {}; }

  std::string type;
  std::vector<BundlePtr> listBundles;
};
using FeaturePtr = std::shared_ptr<BaseFeature>;

// An album of the content service.
struct AlbumFeature : BaseFeature {
  std::string displayNameLocId, displayDescriptionLocId;
  std::string coverSquareUrl, coverSlantUrl, backgroundUrl, backgroundSpecialUrl;
  std::string playlistId;
  int position = 0;

  std::vector<PreloadProperty> Preloads() const override;
};

// A card between home's songs. Its pictures take turns.
struct AlbumPromoFeature : BaseFeature, std::enable_shared_from_this<AlbumPromoFeature> {
  static constexpr const char* kUsualLayout = "crosspromo/middleright";

  std::string logoUrl, featureName, description, buttonImgUrl, buttonContent, buttonAction;
  std::string backgroundUrl;    // of a text with an address in each line
  int backgroundCycleTime = 0;  // seconds; below 1 the first picture stays
  int position = 0;             // between the songs
  std::string layoutType, descriptionColor, textButtonColor;
  engine::LocalTime startAt;  // as those of its party
  std::string PartyId;

  std::string currentBgUrl;
  engine::Ref<engine::Sprite> currentBg;  // held, so that the card has it at once
  engine::Event<std::string> OnBgChanged;
  engine::Ref<engine::Template> layout;  // once it has come

  // Loads the layout and begins the turns; they end with the party.
  void Begin();
  void End();
  bool IsReady() const { return layout && isPictureHere_; }
  std::vector<PreloadProperty> Preloads() const override;

  // Whose turn it is, from 0, and the seconds until the next; 0 where nothing changes any more.
  struct Turn {
    size_t index = 0;
    double left = 0;
  };
  static Turn TurnAt(double secondsSinceStart, int cycle, size_t count);

 private:
  void LoadLayout(const std::string& name);
  void TakeTurn();
  void AwaitTurn(engine::LocalTime begins);
  void Show(const std::string& url);

  engine::DelayedCall next_;
  bool isOn_ = false, isPictureHere_ = false;
};

// What a song is played on.
struct APFeature : BaseFeature {
  std::string themeBundleName, tileBundleName, moodBundleName;
};

// The first screen of the next start.
struct LoadingFeature : BaseFeature {
  std::string loadingUrl, indicatorUrl;
  std::vector<PreloadProperty> Preloads() const override;
};

struct MainMenuFeature : BaseFeature {
  std::string backgroundUrl, headerImageURL;
  std::string colorHexCode, colorButtonOnHexCode, colorButtonOffHexCode;  // of the bar of tabs
  std::string sceneVfxBundle, buttonPlayDecorImageUrl;
  std::vector<PreloadProperty> Preloads() const override;
};

struct ResultFeature : BaseFeature {
  std::string backgroundUrl;
  std::vector<PreloadProperty> Preloads() const override;
};

// The sound on the way into a song, and the menu's music of the next start.
struct SfxFeature : BaseFeature {
  std::string soundPlayClickUrl, bgmLoadingUrl;
  std::vector<PreloadProperty> Preloads() const override;
};

// The songs of a playlist, one after the other as today's song.
struct SongOfTheDayFeature : BaseFeature {
  SOTDFeature sotd;
  std::string playlistId, albumName;
  std::vector<PreloadProperty> Preloads() const override;
};

// A feature as its party's file has it; throws at the first fault.
FeaturePtr ReadFeature(const engine::Json& element);

}  // namespace LiveOp::PartySystem
