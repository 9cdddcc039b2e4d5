/*
 * Checks tables read from tab-separated text, where a header names the columns and DESCRIBE ties
 * them to the fields of a record. A load parses all rows first, and only if every one is good does
 * it add them and call OnDataLoaded, which builds the indexes that the searches need. Songs is the
 * usual table with defaults and optional columns, and Signs is one that keeps lines beginning like
 * comments.
 */
#include "config/tables/data_table.h"

#include "config/tables/file_helpers_thread.h"
#include "engine/app/test_app.h"

using namespace engine;

namespace {

struct Song {
  int id = 0;
  std::string name;
  float speed = 0;
  bool open = false;
  int plays = 0;
  std::string note = "none";
};

class Songs : public GConfigDataTable<Song> {
 public:
  Songs() : GConfigDataTable("Songs") {}
  int loads = 0;
  // The indexes have to be rebuilt after each load to cover the new rows. Only id and name get
  // one, which leaves speed for the tests of a missing index.
  void OnDataLoaded() override {
    ++loads;
    RebuildIndexField<int>("id");
    RebuildIndexField<std::string>("name");
  }
};

// A table whose lines may begin with anything.
struct TableSign {
  std::string name;
  int id = 0;
};
class Signs : public GConfigDataTable<TableSign> {
 public:
  Signs() : GConfigDataTable("Signs") {}

 protected:
  bool SkipsComments() const override { return false; }
};

}  // namespace

DESCRIBE(TableSign) {
  field("name", &TableSign::name);
  field("id", &TableSign::id);
}
// A default for an empty cell is written as text, as it would stand in the table. plays is never
// expected in the header, and note may be missing at the end of a row; id has no default, so an
// empty one is a fault.
DESCRIBE(Song) {
  field("id", &Song::id);
  field("name", &Song::name).IfEmpty("DEFAULT");
  field("speed", &Song::speed).IfEmpty("3.0");
  field("open", &Song::open);
  field("plays", &Song::plays).NoColumn();
  field("note", &Song::note).MayEnd();
}

TEST(DataTable, ReadsRowsAndFindsThemByTheirKeys) {
  TestApp app;
  Songs songs;
  // The blank line and the indented comment are skipped, and both kinds of line ending are taken.
  // Row 2 stops after FALSE, so its note keeps "none".
  ASSERT_TRUE(
      songs.AppendConfigFromData("id\tname\tspeed\topen\tnote\r\n\r\n // none\n1\tOde\t1.5\t1\tslow\r\n"
                                 "2\t\t\tFALSE\n1\tGalop\t2\t0\t"));
  ASSERT_EQ(songs.count(), 3);
  EXPECT_EQ(songs.records[0]->note, "slow");
  EXPECT_TRUE(songs.records[0]->open);
  EXPECT_EQ(songs.records[1]->name, "DEFAULT");
  EXPECT_EQ(songs.records[1]->speed, 3);
  EXPECT_EQ(songs.records[1]->note, "none");
  // Two rows share id 1: the single search gives the first of them, the other search both.
  EXPECT_EQ(songs.FindRecordByIndex("id", 1), songs.records[0]);
  EXPECT_EQ(songs.FindRecordsByIndex("id", 1).size(), 2u);
  EXPECT_EQ(songs.FindRecordByIndex("name", std::string("Galop")), songs.records[2]);
  songs.DeleteRecordByIndex("id", 1);
  EXPECT_EQ(songs.FindRecordByIndex("id", 1), nullptr);
  // Deleting by key takes both rows out of the index but leaves them in records.
  EXPECT_EQ(songs.count(), 3);
  EXPECT_EQ(songs.FindRecordByIndex("speed", 1.0f), nullptr);
  EXPECT_EQ(app.logged("Index not found 1: speed"), 1);
  // Without an index the single search logs and returns null, while this one throws. A key of
  // another type than the index throws in both cases or neither is found.
  EXPECT_THROW(songs.FindRecordsByIndex("speed", 1.0f), std::logic_error);
  EXPECT_THROW(songs.FindRecordByIndex("id", std::string("1")), std::logic_error);
}

TEST(DataTable, AFaultRejectsTheWholeTextAndKeepsTheRows) {
  TestApp app;
  Songs songs;
  const std::string head = "id\tname\tspeed\topen\n", good = head + "1\tOde\t1\t1\n";
  songs.AppendConfigFromData(good);
  // In turn: an id that is no number in the second row, a row without open, a word that is no
  // truth value, an empty id, and a text without a header.
  for (const std::string& bad : {head + "2\ta\t1\t1\nx\tb\t1\t1", head + "2\ta\t1", head + "2\ta\t1\tmaybe",
                                 head + "\ta\t1\t1", std::string()}) {
    EXPECT_FALSE(songs.AppendConfigFromData(bad)) << bad;
    EXPECT_EQ(songs.count(), 1);
  }
  EXPECT_EQ(songs.loads, 1);
  EXPECT_NE(songs.AppendConfigFromDataForCheck(head + "2\ta\t1\t1\nx\tb\t1\t1").find("line 3"),
            std::string::npos);

  // Loading replaces the one old row, while appending adds to what is there: 2 rows, then 3.
  songs.LoadFromString(head + "7\tNew\t1\t1\n8\tNewer\t1\t1");
  EXPECT_EQ(songs.count(), 2);
  EXPECT_EQ(songs.FindRecordByIndex("id", 7)->name, "New");
  songs.AppendConfigFromData(good);
  EXPECT_EQ(songs.count(), 3);
}

TEST(DataTable, TakesAnEmptyOneAndLinesThatLookLikeComments) {
  TestApp app;
  Songs songs;
  // A header alone is a valid table and still calls OnDataLoaded, unlike an empty text.
  EXPECT_TRUE(songs.AppendConfigFromData("id\tname\tspeed\topen\n"));
  EXPECT_EQ(songs.count(), 0);
  EXPECT_EQ(songs.loads, 1);

  Signs signs;
  ASSERT_TRUE(signs.AppendConfigFromData("name\tid\n//rock\t5"));
  ASSERT_EQ(signs.count(), 1);
  EXPECT_EQ(signs.records[0]->name, "//rock");
}

TEST(DataTable, IsReadOnAWorkerThread) {
  TestApp app;
  std::shared_ptr<Songs> songs;
  FileHelpersThread().LoadFromString<Songs>("id\tname\tspeed\topen\n1\tOde\t1\t1",
                                            [&](auto read) { songs = read; });
  // The result is handed over in a step of the app, not on the worker, so it cannot be here yet
  // however fast the reading was.
  EXPECT_FALSE(songs);
  app.step();
  ASSERT_TRUE(songs);
  EXPECT_EQ(songs->FindRecordByIndex("id", 1)->name, "Ode");
}
