/*
 * Sends the text in queryInput to the database and leaves rows, or the number of changed rows, as
 * text in queryResult, which can then be copied to the clipboard.
 */
#include "devtools/console/query_event.h"

#include "engine/data/text.h"
#include "engine/input/clipboard.h"
#include "playerdata/database/sqlite_service.h"

void QueryEvent::RunQuery() {
  if (queryInput.empty()) return;
  SQLiteActions::Flush();  // what the game has still to write counts, too
  SQLiteService database;
  if (engine::ToLower(queryInput).find("select") != std::string::npos) {
    database.ExecuteQuery(queryInput,
                          [this](const SQLiteResult& rows) { queryResult = rows.ToStringFull(); });
  } else {
    database.ExecuteNonQuery(queryInput, [this](int changed) { queryResult = std::to_string(changed); });
  }
}

void QueryEvent::ListTablesInfo() {
  // Overwrites whatever was typed. The statement contains "SELECT", so RunQuery takes the branch
  // that returns rows.
  queryInput =
      "WITH all_tables AS (SELECT name FROM sqlite_master WHERE type = 'table') SELECT at.name table_name, "
      "pti.* FROM "
      "all_tables at INNER JOIN pragma_table_info(at.name) pti ORDER BY table_name";
  RunQuery();
}

void QueryEvent::CopyQueryResult() const {
  engine::SetClipboard(queryResult);
}
