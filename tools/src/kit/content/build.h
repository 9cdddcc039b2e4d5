#pragma once

#include <functional>
#include <string>
#include <vector>

namespace kit {

struct Product {
  std::vector<std::string> names;  // files below the product folder: one content, under every name
  std::string bytes;
};

// Something to be made, as long as its sources are the same: once.
struct Job {
  std::string title;                 // its name in the build's memory and on the screen
  std::vector<std::string> sources;  // files; a folder stands for all files in it
  std::string rule;                  // whatever else the result depends on
  std::function<std::vector<Product>()> make;
};

struct BuildReport {
  int made = 0, kept = 0;           // what came out as it was before counts as kept
  std::vector<std::string> titles;  // of what was made, sorted
  std::vector<std::string> faults;  // what went wrong, sorted; empty when all is well
};

// Keeps a product folder in step with its jobs: makes what has changed, several jobs at once, and removes
// what no job makes any more. The memory of it lies beside the folder. Two builds of one folder wait for each
// other.
class ProductFolder {
 public:
  explicit ProductFolder(std::string folder);
  ~ProductFolder();
  // Runs one round of jobs and answers whether all went well. Later rounds may read what earlier ones made.
  bool Run(const std::vector<Job>& jobs);
  // Ends the build; the folder then holds exactly the products of all rounds.
  BuildReport Finish();

  const std::string& path() const { return path_; }
  // Hears the titles of what a round makes, before it does.
  std::function<void(const std::vector<std::string>& titles)> onBegin;

 private:
  struct Memory;
  std::string path_;
  std::unique_ptr<Memory> memory_;
};

// Calls `work` for 0 to count - 1 on all cores; the first exception comes out when all have ended.
void ForAll(size_t count, const std::function<void(size_t)>& work);

}  // namespace kit
