#pragma once

#include <algorithm>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/time/date.h"

// The pages of a diary that aren't open: weeks, or words of a day. Each keeps its own date. One to come was
// made by a clock that ran ahead, or is read by one that is behind now; nobody can know which, so it waits
// for its date.
//
// A page has a Name, a Start and an End; its Progress says what would be lost with it, and IsOwed that it has
// won something that isn't paid.
template <class Page>
class DatedPages {
 public:
  explicit DatedPages(std::vector<Page>& pages) : pages_(pages) {}

  // Who travels may be back in yesterday: that is no wrong clock.
  static bool IsToCome(const Page& page, engine::LocalTime now) { return page.Start() > now.AddDays(1); }

  // Of two states of one page the better one stays.
  void Put(Page page) {
    const auto known = std::ranges::find(pages_, page.Name(), &Page::Name);
    if (known == pages_.end()) pages_.push_back(std::move(page));
    else if (page.Progress() > known->Progress()) *known = std::move(page);
  }

  // The page to be open now, which then is none of these: first those that are over and unpaid, then today's.
  std::optional<Page> Take(engine::LocalTime now) {
    std::ranges::stable_sort(pages_, std::greater(), &Page::Progress);
    std::ranges::stable_sort(pages_, {}, &Page::Start);
    const auto isPast = [now](const Page& page) { return page.End() <= now && !page.IsOwed(); };
    const auto first =
        std::ranges::find_if(pages_, [&](const Page& page) { return !IsToCome(page, now) && !isPast(page); });
    std::optional<Page> open;
    if (first != pages_.end()) {
      open = std::move(*first);
      pages_.erase(first);
    }
    // The last ones that are over stay: perhaps it is the clock that has run ahead, also day by day.
    std::erase_if(pages_, [](const Page& page) { return page.Progress() == 0; });
    const auto past = std::ranges::find_if_not(pages_, isPast);
    if (past - pages_.begin() > kOverKept) pages_.erase(pages_.begin(), past - kOverKept);
    return open;
  }

 private:
  static constexpr int kOverKept = 7;
  std::vector<Page>& pages_;
};
