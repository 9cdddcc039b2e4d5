/*
 * Reports an item for sale once its corner lies within the window of its page. The items under one
 * TargetReActiveAction share its set of values, which is emptied when that is disabled, so the
 * next opening counts afresh.
 */
#include "shop/send_event_imp.h"

#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"

DESCRIBE(TargetReActiveAction) {}
DESCRIBE(SendEventImp) {
  field("evt", &SendEventImp::evt);
  field("param", &SendEventImp::param);
  field("val", &SendEventImp::val);
  field("isInorgFirstFrame", &SendEventImp::isInorgFirstFrame);
}

// Its upper left corner is in the window; the upper and right edges don't belong to that.
bool SendEventImp::IsSeen() const {
  // Corner 0 is the lower left, 1 the upper left and 2 the upper right. In a window from x = 0 to
  // 100, a corner at 0 is in and one at 100 is out.
  const Vec3 corner = RectOf(object()).WorldCorners()[1];
  const auto window = RectOf(targetReactive->object()).WorldCorners();
  return corner.x >= window[0].x && corner.x < window[2].x && corner.y >= window[0].y &&
         corner.y < window[2].y;
}

void SendEventImp::OnFrame() {
  if (!targetReactive) targetReactive = object().GetInParents<TargetReActiveAction>();
  if (val.empty() || !targetReactive || targetReactive->seen.count(val) || !IsSeen()) return;
  // The first frame in which it is seen is passed over, and a later one counts. The flag is never
  // reset, so this happens once in the component's life.
  if (isInorgFirstFrame && !std::exchange(isDoneInorg, true)) return;
  // The value is marked even when there is no event name, and items with equal values count as
  // one.
  targetReactive->seen.insert(val);
  if (!evt.empty()) Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(evt, param, val);
}
