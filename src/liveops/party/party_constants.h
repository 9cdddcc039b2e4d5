#pragma once

namespace LiveOp::PartySystem {

struct PartyConstants {
  static constexpr const char *TypeAlbum = "Discover_album", *TypeCrossPromo = "CrossPromo", *TypeAP = "Ap",
                              *TypeLoading = "Loading", *TypeMainMenu = "Main_menu", *TypeResult = "Result",
                              *TypeSfx = "Sfx", *TypeSOTD = "Sotd";

  // What is set from afar: the addresses of the parties, for everybody and for testers.
  static constexpr const char *RemotePartyIDs = "PARTY_EVENT", *RemotePartyIDs_test = "PARTY_EVENT_Staging",
                              *RemotePartyIDs_dev = "PARTY_EVENT_Test";

  // Files and a folder of the player.
  static constexpr const char *PartyCachePath = "partyList", *PartyDataDirectory = "Party",
                              *CachedAssetListPath = "partyPreloadAssetList", *AlbumCachePath = "partyalbum";

  // Preferences; the first and the last end with a party's id.
  static constexpr const char *PrefPartyPrefix = "party_active_", *PrefPartyCheat = "party_cheat_enable",
                              *PrefPartyCheatTime = "party_cheat_timespan",
                              *PrefPartyTestConfig = "party_test_config",
                              *LocalPartyPrefix = "party_fakedata_";
};

}  // namespace LiveOp::PartySystem
