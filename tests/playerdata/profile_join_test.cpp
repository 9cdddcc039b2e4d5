/*
 * Checks how two devices' profiles become one. Join takes the last state both had in common, the
 * one here and the one there, and works out from the common one what each side gained, spent or
 * removed. The first test walks the model's type information, so that a new member without a join
 * kind fails; the others feed JSON through Join and compare the outcome. With Who::Guest, the side
 * here is a guest's progress going into an account, and the account's series come first.
 */
#include "playerdata/merge/profile_join.h"
#include "engine/app/test_app.h"
#include "playerdata/merge/join_kind.h"
#include "playerdata/player_data_model.h"

namespace {

// Goes down into records only where they are joined member by member or picked as a whole; the
// other kinds don't look inside, so members there need no kind. A record that reached itself
// through such fields would make this recursion endless.
void ExpectKinds(const TypeInfo& type) {
  for (const Field* const field : type.fields()) {
    const JoinKind* const kind = JoinKindOf(*field);
    EXPECT_TRUE(kind) << type.name() << "." << field->name << " doesn't say how two devices join it";
    if (!kind || (*kind != JoinKind::Parts && *kind != JoinKind::Chosen)) continue;
    const ValueType* inner = field->type;
    while (inner->item) inner = inner->item;
    if (const TypeInfo* const record = TypeInfo::Find(inner->id)) ExpectKinds(*record);
  }
}

Json FromText(const char* text) {
  const Json::Parsed parsed = Json::Parse(text);
  EXPECT_TRUE(parsed) << text << parsed.error;
  return parsed.value;
}

}  // namespace

TEST(ProfileJoin, EachMemberNamesItsKind) {
  TestApp app;
  ExpectKinds(*TypeInfo::Of<PlayerDataModel>());
}

// Balances add up both changes: 100 rubies with 30 more here and 40 fewer there make 90. Spending
// 80 and 90 of the same 100 would make -70, which is held at 0. Not every number works like this:
// elo falls by 20 and by 10 and ends at 100, not 90, and quest counts of 3 and 2 from 0 give 3,
// not 5.
TEST(ProfileJoin, KeepsWhatWasEarnedOnEitherSide) {
  TestApp app;
  // Levels are joined as total experience, at 50 a level. In the case from level 98 each side
  // gained one level, so 5990 + 50 + 50 = 6090 are there to spend at level 98. That is 121 levels
  // and 40 over: level 219 with 40.
  struct {
    const char *common, *here, *there, *joined;
  } const cases[] = {
      {R"({"ruby":100})", R"({"ruby":130})", R"({"ruby":60})", R"({"ruby":90})"},
      {R"({"ruby":100})", R"({"ruby":20})", R"({"ruby":10})", R"({"ruby":0})"},
      {R"({"ruby":100})", R"({"ruby":110})", R"({"ruby":110})", R"({"ruby":120})"},
      {R"({"elo":120})", R"({"elo":100})", R"({"elo":110})", R"({"elo":100})"},
      {R"({"new_song_data":{}})", R"({"new_song_data":{"7":{"id":7,"star":3,"score":900,"playedCount":2}}})",
       R"({"new_song_data":{"7":{"id":7,"star":2,"score":1000,"playedCount":1}}})",
       R"({"new_song_data":{"7":{"id":7,"star":3,"score":1000,"playedCount":3}}})"},
      // From a common 3 with nothing: 50 more here, 100 more there.
      {R"({"levelNew":3,"xp":0})", R"({"levelNew":4,"xp":0})", R"({"levelNew":5,"xp":0})",
       R"({"levelNew":6,"xp":0})"},
      {R"({"levelNew":98,"xp":5990})", R"({"levelNew":99,"xp":5990})", R"({"levelNew":99,"xp":5990})",
       R"({"levelNew":219,"xp":40})"},
      {R"({"favorite":["1","2"]})", R"({"favorite":["2","3"]})", R"({"favorite":["1","2","4"]})",
       R"({"favorite":["2","4","3"]})"},
      {R"({"playlists":[{"Id":"a","Name":"Evening","SongIds":["1"]},{"Id":"b","SongIds":[]}]})",
       R"({"playlists":[{"Id":"a","Name":"Night","SongIds":["1"]}]})",
       R"({"playlists":[{"Id":"a","Name":"Evening","SongIds":["1","2"]},{"Id":"b","SongIds":["5"]}]})",
       R"({"playlists":[{"Id":"a","Name":"Night","SongIds":["1","2"]}]})"},
      {R"({"listSongPlayed":[]})",
       R"({"listSongPlayed":[{"songID":1,"lastTimePlayed":5},{"songID":2,"lastTimePlayed":1}]})",
       R"({"listSongPlayed":[{"songID":3,"lastTimePlayed":4},{"songID":1,"lastTimePlayed":2}]})",
       R"({"listSongPlayed":[{"songID":1,"lastTimePlayed":5},{"songID":3,"lastTimePlayed":4},{"songID":2,"lastTimePlayed":1}]})"},
      {R"({"song_buy":{}})", R"({"song_buy":{"1":5,"2":7}})", R"({"song_buy":{"1":9}})",
       R"({"song_buy":{"1":5,"2":7}})"},
      {R"({"questCycle":1,"currentQuests":{"quests":[{"count":0,"requirement":4}]}})",
       R"({"questCycle":1,"currentQuests":{"quests":[{"count":3,"requirement":4}]}})",
       R"({"questCycle":1,"currentQuests":{"quests":[{"count":2,"requirement":4}]}})",
       R"({"questCycle":1,"currentQuests":{"quests":[{"count":3,"requirement":4}]}})"},
      {R"({"huntingWord":"BALLAD","huntedLetters":["L"]})",
       R"({"huntingWord":"BALLAD","huntedLetters":["L","L"]})",
       R"({"huntingWord":"BALLAD","huntedLetters":["L","B"]})",
       R"({"huntingWord":"BALLAD","huntedLetters":["L","B","L"]})"},
      // The clock there ran a year ahead: this day's word waits beside the other.
      {R"({"wordHuntLastCycleTime":"2026-01-14T00:00:00","huntingWord":"FORTE","countCycleWordHunt":3})",
       R"({"wordHuntLastCycleTime":"2026-01-15T00:00:00","huntingWord":"BALLAD","huntedLetters":["L"],"countCycleWordHunt":4})",
       R"({"wordHuntLastCycleTime":"2027-01-15T00:00:00","huntingWord":"BALLAD","countCycleWordHunt":4,"claimedWordHunts":[3]})",
       R"({"wordHuntLastCycleTime":"2027-01-15T00:00:00","huntingWord":"BALLAD","countCycleWordHunt":4,"claimedWordHunts":[3],
           "otherWords":[{"wordHuntLastCycleTime":"2026-01-15T00:00:00","countCycleWordHunt":4,"huntingWord":"BALLAD",
                          "huntedLetters":["L"],"claimedWordHunts":[3]}]})"},
      // The stars of both, and a gift that was taken on either; the tenth tournament comes after the ninth.
      {R"({"tournament_id":"t9","crownsTournament":2})",
       R"({"tournament_id":"t9","crownsTournament":14,"claimedPersonalReward":0})",
       R"({"tournament_id":"t9","crownsTournament":12,"claimedPersonalReward":1})",
       R"({"tournament_id":"t9","crownsTournament":24,"claimedPersonalReward":1})"},
      {R"({"tournament_id":"t9","crownsTournament":2})", R"({"tournament_id":"t9","crownsTournament":5})",
       R"({"tournament_id":"t10","crownsTournament":1})", R"({"tournament_id":"t10","crownsTournament":1})"},
      // What was owed to both and given here is gone there, too.
      {R"({"boxes":2,"owedForAds":{"songsToChoose":1,"chest":2}})",
       R"({"boxes":0,"owedForAds":{"songsToChoose":0,"chest":-1}})",
       R"({"boxes":3,"owedForAds":{"songsToChoose":1,"chest":2}})",
       R"({"boxes":1,"owedForAds":{"songsToChoose":0,"chest":-1}})"},
      {R"({"sync_local_data":{"battleModeRanking":{"curSeason":4,"curPoints":10,"history":[{"season":3,"claimed":false}]}}})",
       R"({"sync_local_data":{"battleModeRanking":{"curSeason":4,"curPoints":90,"history":[{"season":3,"claimed":true}]}}})",
       R"({"sync_local_data":{"battleModeRanking":{"curSeason":5,"curPoints":2,"history":[{"season":3,"claimed":false},{"season":4}]}}})",
       R"({"sync_local_data":{"battleModeRanking":{"curSeason":5,"curPoints":2,"history":[{"season":3,"claimed":true},{"season":4}]}}})"},
      // The gift of that day was only looked at here.
      {R"({"dailyRewardNormal":null})", R"({"dailyRewardNormal":{"timeOpen":864000000900,"claimed":false}})",
       R"({"dailyRewardNormal":{"timeOpen":864000000100,"claimed":true}})",
       R"({"dailyRewardNormal":{"timeOpen":864000000100,"claimed":true}})"},
      {R"({"dailyQuestsClaimed":{"day":0,"ids":[]}})",
       R"({"dailyQuestsClaimed":{"day":864000000000,"ids":[1]}})",
       R"({"dailyQuestsClaimed":{"day":864000000000,"ids":[2,3]}})",
       R"({"dailyQuestsClaimed":{"day":864000000000,"ids":[2,3,1]}})"},
      // This device's name, and members of a version to come.
      {R"({"username":"A","lamps":1,"moons":1})", R"({"username":"B","lamps":1,"moons":2})",
       R"({"username":"C","lamps":[2],"moons":3})", R"({"username":"B","lamps":[2],"moons":2})"},
  };
  // Lists drop what either side removed and put the other side's order first: 1 was removed here,
  // 4 added there and 3 here, so the favourites are 2, 4, 3. Removal also wins over a change:
  // playlist "b" stays deleted although a song was added to it there. Within playlist "a", the new
  // name from here and the new song from there both survive. Letters count repeats, so a second L
  // found here is added to the L and B from there.
  for (const auto& [common, here, there, joined] : cases) {
    const Json result = ProfileJoin::Join(FromText(common), FromText(here), FromText(there));
    // The comparison is made on parsed values, so the expected text may be laid out freely.
    EXPECT_TRUE(ProfileJoin::IsSame(result, FromText(joined))) << result.Dump() << "\n" << joined;
  }
}

// The guest played on the 15th, the account last on the 14th with a count of 4. The account's word
// stays the main one, and the guest's goes to otherWords, renumbered from 0 to 5 to follow the
// account's 4. The daily gift keeps the account's 5 claimed days but takes the guest's later
// opening time.
TEST(ProfileJoin, AGuestsFirstDayDoesntEndTheAccountsSeries) {
  TestApp app;
  const Json guest = FromText(
      R"({"wordHuntLastCycleTime":"2026-01-15T00:00:00","countCycleWordHunt":0,"huntingWord":"PIANO",
          "huntedLetters":["P","O"],
          "dailyRewardNormal":{"timeOpen":864000000000000,"claimed":true,"currentClaimed":1,"loop":false}})");
  const Json own = FromText(
      R"({"wordHuntLastCycleTime":"2026-01-14T00:00:00","countCycleWordHunt":4,"huntingWord":"FORTE",
          "dailyRewardNormal":{"timeOpen":863000000000000,"claimed":true,"currentClaimed":5,"loop":false}})");
  // An empty common state means that the two sides share no past, so everything in both counts as
  // their own.
  const Json joined = ProfileJoin::Join(Json::Object(), guest, own, ProfileJoin::Who::Guest);
  EXPECT_EQ(joined["countCycleWordHunt"].AsInt(), 4);
  const Json& word = joined["otherWords"].items().at(0);
  EXPECT_EQ(word["countCycleWordHunt"].AsInt(), 5) << "today's is the account's next";
  EXPECT_EQ(word["huntedLetters"].size(), 2u);
  EXPECT_EQ(joined["dailyRewardNormal"]["currentClaimed"].AsInt(), 5);
  EXPECT_EQ(joined["dailyRewardNormal"]["timeOpen"].AsInt(), 864000000000000);
}

// The last one that the account was in may still have a chest for it; the guest's stars come once it enters
// theirs.
TEST(ProfileJoin, AGuestsTournamentDoesntEndTheAccounts) {
  TestApp app;
  const Json guest = FromText(R"({"tournament_id":"t10","crownsTournament":3})");
  // Between two devices of one player, t10 replaces t9. Here the account's t9 stays although the
  // guest's is later, and only an account with an empty tournament id takes over t10.
  for (const auto& [own, joined] : {std::pair(R"({"tournament_id":"t9","crownsTournament":12})", "t9"),
                                    std::pair(R"({"tournament_id":"","crownsTournament":0})", "t10")}) {
    const Json result = ProfileJoin::Join(Json::Object(), guest, FromText(own), ProfileJoin::Who::Guest);
    EXPECT_EQ(result["tournament_id"].AsText(), joined);
  }
}
