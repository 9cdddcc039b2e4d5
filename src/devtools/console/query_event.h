#pragma once

#include <string>

// Runs typed SQL on the player's database, to look into it and to repair it.
class QueryEvent {
 public:
  std::string queryInput, queryResult;

  void RunQuery();  // "select" anywhere makes it a query
  void ListTablesInfo();
  void ClearQueryResult() { queryResult.clear(); }
  void CopyQueryResult() const;
};
