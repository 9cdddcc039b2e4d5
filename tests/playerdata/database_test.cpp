/*
 * Checks the SQLite store of events and notifications: how inserts wait and are written, which
 * queries from outside are let through, and how tables are dropped and made again. Inserts are
 * queued and reach the file on a later frame or by a flush, so Ask flushes before it reads. The
 * path is set once the app is there, and a restart keeps the file.
 */
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/database/sqlite_tables.h"

using namespace engine;

namespace {

class DatabaseTest : public testing::Test {
 protected:
  DatabaseTest() { SQLiteService::SetDatabasePathNative(); }
  // Gives the first column of the first row. A table that doesn't exist gives INT32_MIN rather
  // than 0, so a failed query can be told from an empty table.
  int Ask(const std::string& text) {
    SQLiteActions::Flush();
    int answer = 0;
    service.ExecuteQuery(text, [&](const SQLiteResult& result) { answer = result.GetIntValueInRow(0, 0); });
    return answer;
  }
  // The parameters are shared because the row is written after this call has returned.
  static void Insert(const std::string& event, Orvane::Utils::Params params = {}) {
    SQLiteTableEvent::Insert(event, std::make_shared<const Orvane::Utils::Params>(std::move(params)));
  }
  TestApp app;
  SQLiteService service;
};

}  // namespace

TEST_F(DatabaseTest, EventsAreCountedByTheirNames) {
  EXPECT_EQ(Ask("select count(*) from song_start"), 0);
  for (int i = 0; i < 3; ++i) Insert("song_start", {{"id", i}});
  // Typographic quotes have to work like plain ones here.
  EXPECT_EQ(Ask("select count(*) from song_start where params like \u2018%id%\u2019"), 3);
  EXPECT_EQ(Ask("select count(*) from nothing"), INT32_MIN);

  // These go into one common table with the name as a value. The last must be stored as text,
  // quote and all, and not run as SQL.
  const std::string odd[] = {"ad_impression", "Open scene", "localnotification",
                             "x'); drop table song_start;--"};
  for (const std::string& name : odd) Insert(name);
  EXPECT_EQ(Ask("select count(distinct name) from OtherEvents"), 4);
}

TEST_F(DatabaseTest, AnEventCostsTheFrameNoFile) {
  Insert("song_start");
  EXPECT_FALSE(FileExists(SQLiteService::DatabasePath()));
  app.step();
  EXPECT_TRUE(FileExists(SQLiteService::DatabasePath()));
}

TEST_F(DatabaseTest, AConditionFromOutsideOnlyReads) {
  Insert("song_start");
  SQLiteActions::Flush();
  int answer = 0;
  const auto take = [&](const SQLiteResult& result) { answer = result.GetIntValueInRow(0, 0); };
  for (const char* text : {"delete from song_start", "select 1; drop table song_start",
                           "pragma user_version=1", "pragma user_version", "attach 'x' as y",
                           "insert into song_start values('', 1) returning 1", "", "select"}) {
    EXPECT_FALSE(service.ExecuteReadOnlyQuery(text, take)) << text;
  }
  // A with clause, a closing comment and stray semicolons still make a single reading statement.
  // The count of 1 also shows that the refused delete and insert did nothing.
  EXPECT_TRUE(service.ExecuteReadOnlyQuery(
      "with s as (select * from song_start) select count(*) from s; -- ;", take));
  EXPECT_EQ(answer, 1);
}

// While the table done is empty the recursion goes on without end and has to be broken off. With a
// row in it, it would stop after x = 1, but the same text stays refused until the app restarts.
TEST_F(DatabaseTest, AConditionWithoutEndIsAskedOnceInARun) {
  constexpr const char* kCondition =
      "with recursive n(x) as (select 1 union all select x + 1 from n where not exists (select * from done)) "
      "select count(*) from n";
  const auto isAnswered = [&] { return service.ExecuteReadOnlyQuery(kCondition, {}); };
  EXPECT_FALSE(isAnswered()) << "there is no such table yet";
  service.ExecuteNonQuery("create table done(x)");
  EXPECT_FALSE(isAnswered()) << "has no end";
  service.ExecuteNonQuery("insert into done values(1)");
  EXPECT_FALSE(isAnswered()) << "isn't asked again";
  app.restart();
  EXPECT_TRUE(isAnswered());
}

TEST_F(DatabaseTest, DropsEveryTableAndMakesThemAgain) {
  Insert("order");
  SQLiteTableLocalNotification::InsertOrUpdateIfExist({{.notificationId = "a", .expectedShowTimeUnix = 5}});
  // Writes the same id again, now as logged, which brings the sum to 1.
  SQLiteTableLocalNotification::InsertOrUpdateIfExist(
      {{.notificationId = "a", .expectedShowTimeUnix = 5, .eventLogged = true}});
  EXPECT_EQ(Ask("select sum(eventLogged) from LocalNotification"), 1);
  // Left in the queue on purpose, without a flush before the restart.
  Insert("late");
  app.restart();  // nothing that waits is lost
  EXPECT_EQ(Ask("select count(*) from late"), 1);
  service.DropAllTables();
  EXPECT_EQ(Ask("select count(*) from sqlite_master"), 0);
  // The table is gone by now, so the insert has to make it anew. Its name is an SQL keyword, hence
  // the quotes in the query.
  Insert("order");
  EXPECT_EQ(Ask("select count(*) from \"order\""), 1);
}
