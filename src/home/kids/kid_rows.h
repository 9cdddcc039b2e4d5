#pragma once

#include "discovery/tab/discovery_bases.h"

// Greets the child above its rows.
class HelloKidDiscovery : public Component {
 public:
  Ref<TextOrv> kidName;
  void ApplyKidName();

  void OnCreated() override;

 private:
  void OnSetKidModeName(Message&) { ApplyKidName(); }
};

// A child's row in the discovery tab: one picture that opens its songs.
class KidDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  void OnPlaylistClicked();
};
