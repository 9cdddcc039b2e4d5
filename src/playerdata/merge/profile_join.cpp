/*
 * Joins two states of a profile that grew out of a common one, member by member, by the JoinKind
 * that each described member was given. Joiner does the work: Record goes through the members,
 * Value settles a single one, and Group settles those that must come from one side together.
 * SharedPart takes out what stays on the device and WithOwnPart puts it back from the device's own
 * profile. Gain notes what a change added to the amounts, and CountedOnce uses such notes to take
 * back a gift that the other side has counted too, before a join would add both.
 */
#include "playerdata/merge/profile_join.h"

#include <mutex>
#include <unordered_set>

#include "engine/data/describe.h"
#include "playerdata/merge/join_kind.h"
#include "playerdata/player_data_model.h"

using namespace engine;

namespace {

// Types are described when they are first asked for, by any thread.
struct NamedKinds {
  std::mutex lock;
  std::unordered_map<const Field*, JoinKind> all;
};
NamedKinds& TheKinds() {
  static NamedKinds& kinds = *new NamedKinds();  // outlives every static object
  return kinds;
}

}  // namespace

Field& Joined(Field& field, JoinKind kind) {
  NamedKinds& kinds = TheKinds();
  const std::scoped_lock hold(kinds.lock);
  // Kinds are found by the field's address, so a Field has to stay where it was when it was
  // described.
  kinds.all[&field] = kind;
  return field;
}

// The pointer is used after the lock is released. That works because an unordered_map doesn't move
// its elements when others are added; a container that does would break the callers.
const JoinKind* JoinKindOf(const Field& field) {
  NamedKinds& kinds = TheKinds();
  const std::scoped_lock hold(kinds.lock);
  const auto found = kinds.all.find(&field);
  return found == kinds.all.end() ? nullptr : &found->second;
}

namespace {

using ProfileJoin::IsSame;

// ---- Experience

constexpr int kLastOwnLevel = 99;  // each level beyond needs as much as the first

// GetRequiredXP gives 0 above level 99, by which LevelOf would divide, so those levels ask for
// level 1's amount instead.
int64_t NeededAt(int64_t level) {
  return PlayerDataModel::GetRequiredXP(level > kLastOwnLevel ? 1 : int(level));
}
// All experience ever needed to stand at this level, plus the rest. Level 7 with 20 is 5 * 50 +
// 100 + 20 = 370. Levels from 100 on are multiplied rather than looped over, so a huge level costs
// no time.
int64_t WholeExperience(int64_t level, int64_t xp) {
  int64_t sum = xp + std::max<int64_t>(level - kLastOwnLevel - 1, 0) * NeededAt(kLastOwnLevel + 1);
  for (int64_t each = 1; each < std::min<int64_t>(level, kLastOwnLevel + 1); ++each) sum += NeededAt(each);
  return sum;
}
// The reverse of WholeExperience: 370 less five times 50 and once 100 leaves 20 at level 7. If the
// loop gets past level 99, the remaining levels come from one division.
std::pair<int64_t, int64_t> LevelOf(int64_t sum) {
  int64_t level = 1;
  for (; level <= kLastOwnLevel && sum >= NeededAt(level); ++level) sum -= NeededAt(level);
  const int64_t beyond = level > kLastOwnLevel ? sum / NeededAt(level) : 0;
  return {level + beyond, sum - beyond * NeededAt(level)};
}

// ---- Which side is further

int CompareFigures(double a, double b) {
  return a < b ? -1 : a > b;
}

// By the first difference; of two lists the longer one.
int CompareStates(const Json& a, const Json& b) {
  if (a.IsText() || b.IsText()) return a.AsText().compare(b.AsText());
  if (a.IsArray() || b.IsArray()) return CompareFigures(double(a.size()), double(b.size()));
  if (!a.IsObject() && !b.IsObject()) {
    if (a.IsNumber() || b.IsNumber()) return CompareFigures(a.AsNumber(), b.AsNumber());
    return int(a.AsBool()) - int(b.AsBool());
  }
  // Members are compared in their order, so an earlier one outweighs all that follow.
  for (const Json::Member& member : (a.IsObject() ? a : b).members()) {
    if (const int order = CompareStates(a[member.first], b[member.first])) return order;
  }
  return 0;
}

// Each quest counts as the part of it that is done, at most 1, so overshooting one doesn't make up
// for another: 5 of 10 and 12 of 10 give 1.5. The lower bound keeps a requirement of 0 from
// dividing by zero.
double MissionsDone(const Json& pack) {
  double done = 0;
  for (const Json& quest : pack["quests"].items())
    done += std::min(quest["count"].AsNumber() / std::max(quest["requirement"].AsNumber(), 1e-3), 1.0);
  return done;
}

// ---- Joining

struct JoinedMember {
  JoinKind kind = JoinKind::Own;  // what this version doesn't know, too
  const ValueType* type = nullptr;
};

const ValueType* Inner(const ValueType* type) {
  while (type && type->kind == ValueType::Kind::Box) type = type->item;
  return type;
}

// Serves one join. "Here" is this device, "there" the other side, which is the account when a
// guest joins it. members_ remembers the kind and type of each name, so a list of many records
// asks for them once and not once per record.
class Joiner {
 public:
  explicit Joiner(ProfileJoin::Who who) : isGuest_(who == ProfileJoin::Who::Guest) {}

  Json Record(const TypeInfo& type, const Json& common, const Json& here, const Json& there) {
    Json joined = Json::Object();
    joined.members().reserve(std::max(here.size(), there.size()));
    uint32_t groups = 0;  // that are joined already
    const auto take = [&](const std::string& name) {
      const JoinedMember member = MemberOf(type, name);
      // This test rests on the order of JoinKind: the kinds that are one thing stand from Level to
      // Season. A new one has to go between them, or its members would be joined singly.
      if (member.kind < JoinKind::Level || member.kind > JoinKind::Season) {
        if (Json value = Value(member, common[name], here[name], there[name]); !value.IsNull())
          joined.members().emplace_back(name, std::move(value));
        return;
      }
      const uint32_t group = 1u << int(member.kind);
      // The first member met of such a kind brings in its whole group; the bit that is set then
      // makes the others of the group pass without effect.
      if (!(std::exchange(groups, groups | group) & group))
        Group(type, member.kind, common, here, there, joined);
    };
    // The members of there come first and in their order, then those that only here has. IsSame is
    // quickest when two states keep the same order.
    for (const Json::Member& member : there.members()) take(member.first);
    for (const Json::Member& member : here.members()) {
      if (!there.Find(member.first)) take(member.first);
    }
    return joined;
  }

 private:
  JoinedMember MemberOf(const TypeInfo& type, const std::string& name) {
    auto& known = members_[&type];
    const auto [found, isNew] = known.try_emplace(name);
    // A name without a field keeps the default, Own without a type, and is remembered like the
    // others.
    if (!isNew) return found->second;
    if (const Field* const field = type.FindField(name)) {
      const JoinKind* const kind = JoinKindOf(*field);
      found->second = {kind ? *kind : JoinKind::Own, Inner(field->type)};
    }
    return found->second;
  }

  // Null for what is gone.
  Json Value(const JoinedMember& member, const Json& common, const Json& here, const Json& there) {
    if (member.kind == JoinKind::Apart) return {};
    // If only one side has changed the member, that side's state stands, and if it was removed,
    // the null makes Record leave it out. The kinds matter only where both have changed it.
    if (IsSame(there, common)) return here;
    if (IsSame(here, common)) return there;  // two equal changes are two, though: both count
    // One side removed it and the other changed it: the change wins. Below this point neither side
    // is null, on which the joins for the single kinds rely.
    if (here.IsNull()) return there;
    if (there.IsNull()) return here;
    switch (member.kind) {
      case JoinKind::Parts: return Parts(member, common, here, there);
      case JoinKind::Best: return Best(common, here, there);
      case JoinKind::Owned: return Owned(here, there);
      case JoinKind::Amount: return Amount(common, here, there, 0);
      case JoinKind::Rating: return Amount(common, here, there, 100);
      case JoinKind::Chosen: return Entries(member, common, here, there);
      case JoinKind::History: return History(here, there);
      case JoinKind::Further: return Further(here, there);
      default: return isGuest_ ? there : here;
    }
  }

  Json Parts(const JoinedMember& member, const Json& common, const Json& here, const Json& there) {
    using Kind = ValueType::Kind;
    // Without a type there is nothing to tell the parts by, so one side's value is taken whole.
    if (!member.type) return isGuest_ ? there : here;
    if (member.type->kind == Kind::List || member.type->kind == Kind::Map)
      return Entries(member, common, here, there);
    return Record(*TypeInfo::Find(member.type->id), common, here, there);
  }

  // ---- Lists and maps whose entries are found again: a map's by their keys, records by their first member,
  // all else by itself.

  struct Entry {
    std::string key;
    // Points into the state it was read from, which has to outlive the entry.
    const Json* value;
  };
  static std::vector<Entry> EntriesOf(const Json& json, const std::string& idName) {
    std::vector<Entry> entries;
    entries.reserve(json.size());
    for (const Json::Member& member : json.members()) entries.push_back({member.first, &member.second});
    for (const Json& item : json.items()) {
      const Json& id = idName.empty() ? item : item[idName];
      // An id that isn't text is known by its dump, so numbers and whole records can serve as keys
      // too.
      entries.push_back({id.IsText() ? id.AsText() : id.Dump(), &item});
    }
    return entries;
  }
  static std::unordered_map<std::string_view, const Json*> ByKey(const std::vector<Entry>& entries) {
    std::unordered_map<std::string_view, const Json*> found;
    found.reserve(entries.size());
    // Of two entries with the same key the first is kept. The keys are views into the entries'
    // strings, so the vector must neither change nor go away while the map is used.
    for (const Entry& entry : entries) found.emplace(entry.key, entry.value);
    return found;
  }

  Json Entries(const JoinedMember& member, const Json& common, const Json& here, const Json& there) {
    const ValueType* const item = member.type ? Inner(member.type->item) : nullptr;
    const TypeInfo* const record = item ? TypeInfo::Find(item->id) : nullptr;
    // Only records in a list need the name of their first field; a map has its own keys, and plain
    // items are their own ids.
    const std::string idName = record && there.IsArray() ? record->fields()[0]->name : "";
    const std::vector<Entry> commonList = EntriesOf(common, idName), hereList = EntriesOf(here, idName),
                             thereList = EntriesOf(there, idName);
    const auto inCommon = ByKey(commonList), inHere = ByKey(hereList), inThere = ByKey(thereList);
    // Lookups return references, so a missing entry needs a lasting null to refer to.
    static const Json none;
    const auto in = [](const auto& map, const std::string& key) -> const Json& {
      const auto found = map.find(key);
      return found == map.end() ? none : *found->second;
    };
    Json joined = there.IsArray() ? Json::Array() : Json::Object();
    const auto add = [&](const std::string& key, Json value) {
      if (joined.IsArray()) joined.items().push_back(std::move(value));
      else joined.members().emplace_back(key, std::move(value));
    };
    // What one side has removed is gone; a record that the other has bettered since stays.
    const auto addLone = [&](const Entry& entry) {
      // An entry that only one side has is new if the common state lacks it, and stays. If the
      // common state has it, the other side removed it: for Chosen that is final, for the other
      // kinds only if the entry left here is unchanged.
      const Json& before = in(inCommon, entry.key);
      const bool isRemoved =
          !before.IsNull() && (member.kind == JoinKind::Chosen || IsSame(*entry.value, before));
      if (!isRemoved) add(entry.key, *entry.value);
    };
    for (const Entry& entry : thereList) {
      const Json& own = in(inHere, entry.key);
      // Where both sides have the entry, records are joined member by member, against a null
      // common one if both added it. For entries of no described type the copy of there stands.
      if (own.IsNull()) addLone(entry);
      else if (!record) add(entry.key, *entry.value);
      else add(entry.key, Record(*record, in(inCommon, entry.key), own, *entry.value));
    }
    for (const Entry& entry : hereList) {
      if (!inThere.contains(entry.key)) addLone(entry);
    }
    return joined;
  }

  // ---- The other kinds

  template <class Join>
  static Json ForEachMember(const Json& here, const Json& there, const Join& join) {
    // Begins with there to keep its order. For a name that one side lacks, join gets a null for
    // that side.
    Json joined = there;
    for (Json::Member& member : joined.members()) member.second = join(member.first);
    for (const Json::Member& member : here.members()) {
      if (!there.Find(member.first)) joined.members().emplace_back(member.first, join(member.first));
    }
    return joined;
  }

  static Json Best(const Json& common, const Json& here, const Json& there) {
    if (here.IsObject())
      return ForEachMember(
          here, there, [&](const std::string& name) { return Best(common[name], here[name], there[name]); });
    // On a tie the value of there is taken.
    return CompareStates(here, there) > 0 ? here : there;
  }

  static Json Owned(const Json& here, const Json& there) {
    // A flag set on either side is set.
    if (here.kind() == Json::Kind::Bool) return here.AsBool() || there.AsBool();
    Json joined = there;
    if (there.IsObject()) {  // when it was got: the first time counts
      // The names are views into there and the places are indexes, because joined may move its
      // members as it grows. A key got at 500 here and at 300 there ends with 300.
      std::unordered_map<std::string_view, size_t> places;
      for (const Json::Member& member : there.members()) places.emplace(member.first, places.size());
      for (const Json::Member& member : here.members()) {
        const auto found = places.find(member.first);
        if (found == places.end()) joined.members().push_back(member);
        else if (member.second.IsNumber() &&
                 CompareStates(member.second, joined.members()[found->second].second) < 0)
          joined.members()[found->second].second = member.second;
      }
      return joined;
    }
    // Items are the same if their dumps are. Those of there come first, then what only here has.
    std::unordered_set<std::string> known;
    for (const Json& item : there.items()) known.insert(item.Dump());
    for (const Json& item : here.items()) {
      if (known.insert(item.Dump()).second) joined.Add(item);
    }
    return joined;
  }

  // Adds both changes to the common figure: from 10, with 12 here and 15 there, comes 12 + 15 - 10
  // = 17. If both spend, the sum can fall too low and is held at least: 40 and 30 from 100 would
  // give -30 and become 0. A rating of 110 that fell to 104 and 103 would be 97 and becomes 100.
  static Json Amount(const Json& common, const Json& here, const Json& there, int least) {
    if (here.IsObject())
      return ForEachMember(here, there, [&](const std::string& name) {
        return Amount(common[name], here[name], there[name], least);
      });
    if (here.kind() == Json::Kind::Float || there.kind() == Json::Kind::Float)
      return std::max(here.AsNumber() + there.AsNumber() - common.AsNumber(), double(least));
    // Summed in 64 bits and then limited, so the result fits an int.
    return std::clamp<int64_t>(here.AsInt() + there.AsInt() - common.AsInt(), least, INT32_MAX);
  }

  static Json History(const Json& here, const Json& there) {
    constexpr const char* kTime = "lastTimePlayed";
    std::vector<const Json*> played;
    for (const Json* const side : {&there, &here}) {
      for (const Json& song : side->items()) played.push_back(&song);
    }
    // The latest comes first, so of entries that differ only in their time the loop below keeps
    // the latest. At equal times there goes before here, as the sort is stable.
    std::ranges::stable_sort(played, std::greater(),
                             [&](const Json* song) { return (*song)[kTime].AsInt(); });
    std::unordered_set<std::string> known;
    Json joined = Json::Array();
    for (const Json* const song : played) {
      Json key = *song;
      key.Remove(kTime);
      if (known.insert(key.Dump()).second) joined.Add(*song);
    }
    return joined;
  }

  // The later day, which comes first; of one day the side where more was done. What was claimed there isn't
  // claimed again.
  Json Further(const Json& here, const Json& there) const {
    const std::string& day = there.members()[0].first;
    // Only whole days are compared. Two different hours of one day are the same day, and then the
    // other members decide.
    const auto dayOf = [&day](const Json& side) { return side[day].AsInt() / kTicksPerDay; };
    int order = CompareFigures(double(dayOf(here)), double(dayOf(there)));
    const bool isSameDay = order == 0;
    for (size_t i = 1; i < there.size() && order == 0; ++i) {
      const Json::Member& member = there.members()[i];
      order = CompareStates(here[member.first], member.second);
    }
    // With all equal, there is taken.
    Json further = order > 0 ? here : there;
    for (Json::Member& member : further.members()) {
      // The lists of the side that lost are added as well, but only within one day: those of
      // another day don't belong to this one.
      if (isSameDay && member.second.IsArray())
        member.second = Owned((order > 0 ? there : here)[member.first], member.second);
      // A guest's day is the account's, but its place in the calendar isn't a new player's.
      if (isGuest_ && (member.first == "currentClaimed" || member.first == "loop"))
        member.second = there[member.first];
    }
    return further;
  }

  // ---- What is one thing

  void Group(const TypeInfo& type, JoinKind kind, const Json& common, const Json& here, const Json& there,
             Json& joined) {
    // The names are taken from the description and not from a state, so a member missing on one
    // side is compared too, and the described order sets which member decides first.
    std::vector<std::string> names;
    for (const Field* const field : type.fields()) {
      const JoinKind* const its = JoinKindOf(*field);
      if (its && *its == kind) names.push_back(field->name);
    }
    const auto isSame = [&](const Json& a, const Json& b) {
      return std::ranges::all_of(names, [&](const std::string& name) { return IsSame(a[name], b[name]); });
    };
    const bool isChangedHere = !isSame(here, common), isChangedThere = !isSame(there, common);
    const bool isInBoth = isChangedHere && isChangedThere;
    // Here names[0] has to be the level and names[1] the experience, as described. Common level 5
    // with 0 is 200 in all, level 6 with 0 is 250 and level 5 with 40 is 240; 250 + 240 - 200 =
    // 290 is level 6 with 40, so both gains count.
    if (isInBoth && kind == JoinKind::Level) {
      const auto whole = [&](const Json& side) {
        return WholeExperience(std::max<int64_t>(side[names[0]].AsInt(), 1), side[names[1]].AsInt());
      };
      const auto [level, xp] = LevelOf(std::max<int64_t>(whole(here) + whole(there) - whole(common), 0));
      joined.Set(names[0], level);
      joined.Set(names[1], xp);
      return;
    }
    // Only a change on both sides calls for a choice. If one side alone has changed, the whole
    // group is its own; if neither has, it makes no difference.
    const Json& from = isInBoth        ? (IsFrom(kind, names, common, here, there) ? here : there)
                       : isChangedHere ? here
                                       : there;
    for (const std::string& name : names) {
      if (const Json* const value = from.Find(name)) joined.Set(name, *value);
    }
    // This has to follow the copying above: the letters replace the copied ones, and KeepOtherWord
    // reads from joined which day was taken.
    if (isInBoth && kind == JoinKind::WordHunt) {
      JoinLetters(here, there, joined);
      const Field* const others = type.FindField("otherWords");
      if (others)
        isGuest_ ? KeepGuestsWord(*others, here, there, joined)
                 : KeepOtherWord(*others, common, here, there, joined);
    }
    if (isInBoth && kind == JoinKind::Tournament) JoinStars(common, here, there, joined);
  }

  // True takes the group from here. A joining guest's word gives way to the account's;
  // KeepGuestsWord may still save it as a page.
  bool IsFrom(JoinKind kind, const std::vector<std::string>& names, const Json& common, const Json& here,
              const Json& there) const {
    if (kind == JoinKind::WordHunt && isGuest_) return false;
    const Json &ours = here["tournament_id"], &theirs = there["tournament_id"],
               &before = common["tournament_id"];
    if (kind == JoinKind::Tournament && !IsSame(ours, theirs)) {
      if (isGuest_) return theirs.AsText().empty();  // the account's last one may still have a chest
      // The side that still has the common tournament is behind, so the other one, which has moved
      // on, is taken. If both have moved on to different ones, IsFurther decides.
      if (IsSame(ours, before) || IsSame(theirs, before)) return IsSame(theirs, before);
    }
    return IsFurther(kind, names, here, there);
  }

  static bool IsFurther(JoinKind kind, const std::vector<std::string>& names, const Json& here,
                        const Json& there) {
    // The first member that differs decides. Mission packs are measured by how much of them is
    // done, since their members compared in order wouldn't tell that. A full tie gives there.
    for (const std::string& name : names) {
      const int order = kind == JoinKind::Missions && here[name].IsObject()
                            ? CompareFigures(MissionsDone(here[name]), MissionsDone(there[name]))
                            : CompareStates(here[name], there[name]);
      if (order != 0) return order > 0;
    }
    return false;
  }

  // Takes just the members that a WordPage has, so the open word's state can stand in the list of
  // other words.
  static Json PageOf(const Json& side) {
    Json page = Json::Object();
    for (const Field* const field : TypeInfo::Of<WordPage>()->fields())
      page.Set(field->name, side[field->name]);
    return page;
  }

  // Of two days the one that isn't open now is kept under its date: a clock may have run ahead.
  void KeepOtherWord(const Field& others, const Json& common, const Json& here, const Json& there,
                     Json& joined) {
    constexpr const char *kDate = "wordHuntLastCycleTime", *kClaimed = "claimedWordHunts";
    const std::string& name = others.name;
    // The pages that both sides already keep are joined first, as a list of records; the day that
    // lost is added after that.
    Json words = Value({JoinKind::Parts, Inner(others.type)}, common[name], here[name], there[name]);
    if (!IsSame(here[kDate], there[kDate])) {
      if (words.IsNull()) words = Json::Array();
      // The group took one of the two days whole, and its date in joined tells which. The page is
      // made from the other side.
      Json word = PageOf(IsSame(joined[kDate], here[kDate]) ? there : here);
      word.Set(kClaimed, Owned(here[kClaimed], there[kClaimed]));
      words.Add(std::move(word));
    }
    if (!words.IsNull()) joined.Set(name, std::move(words));
  }

  // A guest's word of a later day than the account's last one is the next of the account's series.
  static void KeepGuestsWord(const Field& others, const Json& here, const Json& there, Json& joined) {
    constexpr const char *kDate = "wordHuntLastCycleTime", *kPlace = "countCycleWordHunt",
                         *kClaimed = "claimedWordHunts";
    // A guest's word of the same day or an earlier one is dropped.
    if (CompareStates(here[kDate], there[kDate]) <= 0) return;
    Json word = PageOf(here);
    // Place 6 is followed by 0, which begins a new series with nothing claimed. Otherwise the
    // account's claimed days go along: at place 2 with 0 and 1 claimed, the guest's word gets
    // place 3.
    const int64_t place = (there[kPlace].AsInt() + 1) % HuntedWord::kSeries;
    Json claimed = place > 0 && there[kClaimed].IsArray() ? there[kClaimed] : Json::Array();
    const std::vector<Json>& paid = here[kClaimed].items();
    // If the guest had claimed the gift at the old place, the new place is marked as claimed, so 0
    // and 1 become 0, 1 and 3.
    if (std::ranges::find(paid, here[kPlace]) != paid.end()) claimed.Add(place);
    word.Set(kPlace, place);
    word.Set(kClaimed, std::move(claimed));
    Json words = there[others.name].IsArray() ? there[others.name] : Json::Array();
    words.Add(std::move(word));
    joined.Set(others.name, std::move(words));
  }

  // Of the same tournament the stars of both, and what was claimed on either.
  static void JoinStars(const Json& common, const Json& here, const Json& there, Json& joined) {
    constexpr const char *kId = "tournament_id", *kStars = "crownsTournament",
                         *kClaimed = "claimedPersonalReward";
    if (!IsSame(here[kId], there[kId])) return;
    // The common figure counts only if it is of this same tournament. If both sides entered it
    // since, nothing is subtracted: 5 here and 8 there make 13, whatever the last tournament had.
    const Json before = IsSame(common[kId], there[kId]) ? common[kStars] : Json();
    joined.Set(kStars, Amount(before, here[kStars], there[kStars], 0));
    joined.Set(kClaimed, Best({}, here[kClaimed], there[kClaimed]));
  }

  // Of the same word the letters of both, and of the same week what was claimed on either.
  static void JoinLetters(const Json& here, const Json& there, Json& joined) {
    const auto isSameIn = [&](const char* name) { return IsSame(here[name], there[name]); };
    if (!isSameIn("wordHuntLastCycleTime")) return;
    if (isSameIn("countCycleWordHunt"))
      joined.Set("claimedWordHunts", Owned(here["claimedWordHunts"], there["claimedWordHunts"]));
    if (!isSameIn("huntingWord")) return;
    Json letters = there["huntedLetters"];
    // Letters of there that no letter of here has matched yet. Each match uses one up, so with A,
    // B there and A, A here the first A matches, the second is added, and the result is A, B, A.
    std::vector<Json> left = letters.items();
    for (const Json& letter : here["huntedLetters"].items()) {  // a word may have one twice
      const auto found = std::ranges::find(left, letter);
      if (found == left.end()) letters.Add(letter);
      else left.erase(found);
    }
    joined.Set("huntedLetters", std::move(letters));
  }

  const bool isGuest_;
  std::unordered_map<const TypeInfo*, std::unordered_map<std::string, JoinedMember>> members_;
};

const TypeInfo& ProfileType() {
  return *TypeInfo::Of<PlayerDataModel>();
}

bool IsApart(const TypeInfo& type, const std::string& name) {
  const Field* const field = type.FindField(name);
  const JoinKind* const kind = field ? JoinKindOf(*field) : nullptr;
  // Names that begin with cloud_ stay on the device even if no field describes them.
  return name.starts_with("cloud_") || (kind && *kind == JoinKind::Apart);
}

// Calls for each record inside the record that isn't a thing of its own.
template <class State, class Visit>
void ForEachRecord(const TypeInfo& type, State& json, const Visit& visit) {
  for (auto& member : json.members()) {
    const Field* const field = type.FindField(member.first);
    const JoinKind* const kind = field ? JoinKindOf(*field) : nullptr;
    // Lists aren't entered, nor are records of other kinds, which are handled whole.
    if (!kind || *kind != JoinKind::Parts || !member.second.IsObject()) continue;
    if (const TypeInfo* const record = TypeInfo::Find(Inner(field->type)->id)) visit(*record, member);
  }
}

void DropApart(const TypeInfo& type, Json& json) {
  std::erase_if(json.members(), [&](const Json::Member& member) { return IsApart(type, member.first); });
  ForEachRecord(type, json,
                [](const TypeInfo& record, Json::Member& member) { DropApart(record, member.second); });
}

void AddApart(const TypeInfo& type, Json& json, const Json& from) {
  for (const Json::Member& member : from.members()) {
    if (IsApart(type, member.first)) json.Set(member.first, member.second);
  }
  // Goes only into records that json has. A record missing there isn't created, even if from has
  // members in it that stay on the device.
  ForEachRecord(type, json, [&from](const TypeInfo& record, Json::Member& member) {
    AddApart(record, member.second, from[member.first]);
  });
}

// The later state decides the shape, and the members of an object are subtracted one by one. A
// loss comes out negative: 50 to 30 is -20.
Json Difference(const Json& before, const Json& after) {
  if (after.kind() == Json::Kind::Float) return after.AsNumber() - before.AsNumber();
  if (!after.IsObject()) return after.AsInt() - before.AsInt();
  Json difference = Json::Object();
  for (const Json::Member& member : after.members())
    difference.Set(member.first, Difference(before[member.first], member.second));
  return difference;
}

Json GainOf(const TypeInfo& type, const Json& before, const Json& after) {
  Json gain = Json::Object();
  for (const Json::Member& member : after.members()) {
    const Field* const field = type.FindField(member.first);
    const JoinKind* const kind = field ? JoinKindOf(*field) : nullptr;
    // Only members of the kind Amount are noted, and only if they changed. Records inside are
    // noted under their own names, and one without a change is left out.
    if (kind && *kind == JoinKind::Amount && !IsSame(before[member.first], member.second))
      gain.Set(member.first, Difference(before[member.first], member.second));
  }
  ForEachRecord(type, after, [&](const TypeInfo& record, const Json::Member& member) {
    if (Json its = GainOf(record, before[member.first], member.second); !its.empty())
      gain.Set(member.first, std::move(its));
  });
  return gain;
}

void TakeBack(Json& from, const Json& gain) {
  for (const Json::Member& member : gain.members()) {
    Json* const its = from.Find(member.first);
    // A gain of 50 taken from 170 leaves 120. What the profile no longer has is passed over.
    if (its && member.second.IsObject()) TakeBack(*its, member.second);
    else if (its) *its = Difference(member.second, *its);
  }
}

}  // namespace

Json ProfileJoin::Gain(const Json& before, const Json& after) {
  return GainOf(ProfileType(), before, after);
}

Json ProfileJoin::CountedOnce(Json profile, const Json& common, const Json& there) {
  const auto has = [](const Json& state, const std::string& name) {
    return std::ranges::find(state["givenOnce"].items(), Json(name)) != state["givenOnce"].items().end();
  };
  // Copied, because TakeBack changes the profile while the list is gone through.
  const Json amounts = profile["giftAmounts"];
  for (const auto& [name, gain] : amounts.members()) {
    // The other side got the same gift after the common state. Starting at 100, a gift of 50 on
    // both sides would join to 150 + 150 - 100 = 200; with here set back to 100 it comes to 150. A
    // gift that the common state knows is in its figures already, so it stays.
    if (has(there, name) && !has(common, name)) TakeBack(profile, gain);
  }
  return profile;
}

Json ProfileJoin::Join(const Json& common, const Json& here, const Json& there, Who who) {
  return Joiner(who).Record(ProfileType(), common, here, there);
}

Json ProfileJoin::SharedPart(Json profile) {
  DropApart(ProfileType(), profile);
  return profile;
}

Json ProfileJoin::WithOwnPart(Json shared, const Json& profile) {
  AddApart(ProfileType(), shared, profile);
  return shared;
}

// Ignores the order of members and takes a null member for a missing one, so a state that merely
// writes out an empty member doesn't pass for a change. Numbers of different kinds are compared by
// value.
bool ProfileJoin::IsSame(const Json& a, const Json& b) {
  if (a.kind() != b.kind()) return a.IsNumber() && a == b;
  if (a.IsArray()) return std::ranges::equal(a.items(), b.items(), IsSame);
  if (!a.IsObject()) return a == b;
  // They stand in the same order, as a rule.
  std::unordered_map<std::string_view, const Json*> others;
  const auto find = [&](const std::string& name) -> const Json* {
    // The index is built only once a member isn't at its expected place, so states in the same
    // order are compared without it.
    if (others.empty()) {
      for (const Json::Member& member : b.members()) others.emplace(member.first, &member.second);
    }
    const auto found = others.find(name);
    return found == others.end() ? nullptr : found->second;
  };
  size_t place = 0, shared = 0;
  for (const Json::Member& member : a.members()) {
    const bool isNext = place < b.size() && b.members()[place].first == member.first;
    const Json* const other = isNext ? &b.members()[place].second : find(member.first);
    ++place;
    if (other) ++shared;
    if (other ? !IsSame(member.second, *other) : !member.second.IsNull()) return false;
  }
  // If as many were matched as b has, there is nothing left to check. Otherwise b has members that
  // a lacks, which is a difference unless they are null.
  return shared == b.size() || std::ranges::all_of(b.members(), [&](const Json::Member& member) {
           return member.second.IsNull() || a.Find(member.first);
         });
}
