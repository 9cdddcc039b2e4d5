/*
 * Runs the arena: it opens the listed services over one database, passes requests, steps and
 * commands to them, and writes the folders the players start from. A request goes through AnswerTo
 * and Find to the first service that has an answer; a command goes through Do in the same manner.
 * Each such call runs inside Whole, which makes its SQL one transaction. Services must be open
 * before commands run, and commands before Furnish, as the folders show what both have changed.
 */
#include "kit/arena/house.h"

#include <algorithm>
#include <filesystem>
#include <random>

#include "engine/app/log.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "services/remote_files.h"

using engine::Json;

DESCRIBE(arena::MadePlayer) {
  using Player = arena::MadePlayer;
  field("id", &Player::id);
  field("name", &Player::name);
  field("country", &Player::country);
  field("picture", &Player::picture);
  field("level", &Player::level);
  field("crowns", &Player::crowns);
  field("rating", &Player::rating);
  field("skill", &Player::skill);
}

namespace arena {
namespace {

// Made at the first call, so services can list themselves while statics are still being set up,
// whichever file comes first.
std::vector<MakeService>& AllServices() {
  static std::vector<MakeService> all;
  return all;
}

// Swaps the first kThisMachine in the address for the host. The address must contain it: otherwise
// find gives npos and replace throws.
std::string At(const std::string& host, std::string url) {
  const std::string_view here = House::kThisMachine;
  return url.replace(url.find(here), here.size(), host);
}

}  // namespace

bool ListService(MakeService make) {
  AllServices().push_back(make);
  return true;
}

// Takes off the unit, then a plus sign, and multiplies: "+3d" becomes 3 * 86400 = 259200, "-10m"
// becomes -600. A number without a unit is no span.
std::optional<double> ReadSpan(std::string_view text) {
  constexpr std::pair<char, double> kUnits[] = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
  for (const auto& [unit, seconds] : kUnits) {
    if (!text.ends_with(unit)) continue;
    text.remove_suffix(1);
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto number = engine::ParseNumber(text);
    return number ? std::optional(*number * seconds) : std::nullopt;
  }
  return std::nullopt;
}

std::string NewSecret() {
  // Not the house's own dice, which give the same sequence again for the same seed.
  std::random_device dice;
  std::string bytes;
  for (int i = 0; i < 16; ++i) bytes += char(dice());
  return engine::ToHex(bytes);
}

// ---- Requests

Fields Fields::Read(std::string_view text) {
  Fields fields;
  // The text is split before anything is unescaped, so an escaped & or = stays part of its value.
  // Likewise + turns into a space first, while %2B still ends up as a plus: "a+b%2Bc" reads as "a
  // b+c".
  for (std::string pair : engine::Split(text, '&')) {
    std::ranges::replace(pair, '+', ' ');
    const size_t end = std::min(pair.find('='), pair.size());
    // A pair without = is a name with an empty value; both limits keep substr within the text. Of
    // two fields with the same name the later one stays.
    std::string value = engine::UnescapeUrl(pair.substr(std::min(end + 1, pair.size())));
    if (!engine::IsValidUtf8(value)) throw Unreadable("a field isn't UTF-8");
    if (!pair.empty()) fields.values_[engine::UnescapeUrl(pair.substr(0, end))] = std::move(value);
  }
  return fields;
}
const std::string& Fields::operator[](std::string_view name) const {
  // Static, because a reference to it is handed out for each name that isn't there.
  static const std::string none;
  const auto found = values_.find(name);
  return found == values_.end() ? none : found->second;
}

// What it throws as Unreadable becomes a 400 in AnswerTo, so services needn't catch it.
Json Request::ReadJson() const {
  Json::Parsed parsed = Json::Parse(body);
  if (!parsed) throw Unreadable(parsed.error);
  if (!parsed.value.IsObject()) throw Unreadable("the body is no object");
  return std::move(parsed.value);
}
Fields Request::ReadForm() const {
  return Fields::Read(body);
}

// ---- The house

// Somebody at a service's WebSocket.
class House::Listener : public engine::SocketTalk {
 public:
  // Talk goes one way here, from Push to the listener; what comes in is dropped.
  void OnText(std::string_view, double) override {}
  void OnGone(std::string_view) override {}
};

// The folder is made within the database's initialiser, since the file is opened there and needs
// it. This relies on options_ being declared before database_.
House::House(const Wires& wires, Options options)
    : wires_(wires),
      options_(std::move(options)),
      database_((std::filesystem::create_directories(options_.folder), options_.folder + "/arena.db")),
      songs_(options_.project, Url(Songs::kPlace)),
      dice_(options_.seed) {
  players_.LoadFromString(engine::ReadFile(options_.project + "/assets/arena/players.txt").value_or(""));
  Sql("CREATE TABLE IF NOT EXISTS arena(clockAhead)");
  for (const auto& row : Sql("SELECT clockAhead FROM arena"))
    clockAhead_ = engine::ParseNumber(row[0]).value_or(0);
  for (const MakeService make : AllServices()) {
    // The service gets its house before OnOpen, which already uses it for SQL and addresses.
    services_.push_back(make());
    services_.back()->house_ = this;
    Whole([this] { services_.back()->OnOpen(); });
  }
  for (const Words& words : options_.commands) {
    for (const std::string& line : engine::Split(Do(words), '\n')) Say(line);
  }
  Furnish();
  // Hooked up last, so that no request or step meets services that aren't open yet.
  wires_.http.Answers([this](const engine::HttpPeer::Asked& asked) { return AnswerTo(asked); });
  wires_.sockets.onStep = [this] { Step(); };
}

House::~House() {
  // The wires are only borrowed and both handlers hold this house, so they must go before it does.
  wires_.http.Answers(nullptr);
  wires_.sockets.onStep = nullptr;
}

std::string House::Url(std::string_view path) const {
  return At(options_.host, wires_.http.Url(path));
}
std::string House::SocketUrl(std::string_view path) const {
  return At(options_.host, wires_.sockets.Url(path));
}

engine::UtcTime House::Now() const {
  return options_.clock.utc().AddSeconds(clockAhead_);
}

void House::Say(const std::string& line) const {
  if (options_.say) options_.say(line);
}

House::Rows House::Sql(std::string_view sql, const std::vector<engine::Database::Value>& values) {
  const auto run = [this](std::string_view text, const std::vector<engine::Database::Value>& its) {
    if (!database_.Run(text, its)) throw std::runtime_error(database_.error());
  };
  // The transaction begins with the first statement inside a Whole, so a call that needs no SQL
  // opens none. With depth_ at 0 a statement stands for itself.
  if (depth_ > 0 && !std::exchange(hasBegun_, true)) run("BEGIN", {});
  run(sql, values);
  return database_.rows();
}

// Calls may nest, as when a command calls Furnish: the inner ones join the transaction, and only
// the outermost commits it or rolls it back. An exception skips Commit, and End's destructor does
// the rest.
template <class Call>
std::invoke_result_t<Call> House::Whole(const Call& call) {
  struct End {
    House& house;
    bool isWell = false;
    explicit End(House& its) : house(its) { ++house.depth_; }
    ~End() {
      if (--house.depth_ == 0 && std::exchange(house.hasBegun_, false) && !isWell)
        house.database_.Run("ROLLBACK");
    }
    void Commit() {
      if (house.depth_ == 1 && house.hasBegun_) {
        // Sql throws if this fails; hasBegun_ and isWell are still unchanged then, so the
        // destructor rolls back.
        house.Sql("COMMIT");
        house.hasBegun_ = false;
      }
      isWell = true;
    }
  } end(*this);
  if constexpr (std::is_void_v<std::invoke_result_t<Call>>) {
    call();
    end.Commit();
  } else {
    auto result = call();
    end.Commit();
    return result;
  }
}

// Turns whatever Find throws into an answer, so that a failing service doesn't bring down the
// arena. The caller of a 500 gets a general sentence, the reason goes to Say. The delay set by
// command comes on top of the answer's own.
Answer House::AnswerTo(const engine::HttpPeer::Asked& asked) {
  Answer answer;
  // Cut before unescaping, so an escaped question mark stays in the path. "/a?b=1" gives end 2,
  // path "/a" and query "b=1"; without a question mark the query is empty.
  const size_t end = std::min(asked.path.find('?'), asked.path.size());
  const std::string path = engine::UnescapeUrl(asked.path.substr(0, end));
  try {
    answer = Find({.method = asked.method,
                   .path = path,
                   .query = Fields::Read(asked.path.substr(std::min(end + 1, asked.path.size()))),
                   .headers = asked.headers,
                   .body = asked.body});
  } catch (const Unreadable& fault) {
    answer = {.status = 400, .body = fault.what()};
  } catch (const std::exception& fault) {
    Say(asked.method + " " + path + " failed: " + fault.what());
    answer = {.status = 500, .body = "The arena is at fault."};
  }
  answer.delay += delay_;
  Say(asked.method + " " + path + " " + std::to_string(answer.status));
  return answer;
}

Answer House::Find(const Request& request) {
  // Ahead of the services, so they don't even see such a request. The map is sorted: of "/a" and
  // "/a/b" the shorter comes first and decides for both.
  for (const auto& [path, status] : failing_) {
    if (request.path.starts_with(path)) return {.status = status};
  }
  for (const auto& service : services_) {
    std::optional<Answer> answer = Whole([&] { return service->OnRequest(request); });
    if (answer) return std::move(*answer);
  }
  // Files are the last resort, so a service can answer in place of one.
  auto file = request.method == "GET" ? engine::ReadFileIn(options_.project + "/assets/arena", request.path)
                                      : std::nullopt;
  if (file) return {.body = std::move(*file)};
  return {.status = 404, .body = "There is no such thing."};
}

void House::Step() {
  const double now = options_.clock.seconds();
  // Each service gets a transaction and a catch of its own, so one that fails neither stops the
  // others nor undoes their work.
  const auto call = [this](const auto& action) {
    try {
      Whole(action);
    } catch (const std::exception& fault) {
      Say(std::string("A service failed: ") + fault.what());
    }
  };
  for (const auto& service : services_) call([&] { service->OnStep(now); });
  // Taken out of ends_ first: a battle end told during these calls waits for the next step, and
  // the list being walked doesn't change.
  for (const BattleEnd& end : std::exchange(ends_, {})) {
    for (const auto& service : services_) call([&] { service->OnBattleEnd(end); });
  }
}

void House::OpenSocket(const std::string& path) {
  wires_.sockets.Answers(
      path, [this, path](const engine::WebSocketPeer::Asked& asked) -> engine::WebSocketPeer::Answer {
        if (!asked.isSocket) return {};
        const auto listener = std::make_shared<Listener>();
        // Kept weakly, as the listener belongs to its connection; once that lets go of it, Push
        // finds it expired.
        listeners_[path].push_back(listener);
        return {.talk = listener};
      });
}

int House::Push(const std::string& path, const std::string& text) {
  auto& all = listeners_[path];
  // Must come before the loop, which uses lock() without asking whether anybody is left.
  std::erase_if(all, [](const std::weak_ptr<Listener>& one) { return one.expired(); });
  for (const std::weak_ptr<Listener>& one : all) one.lock()->Say(text);
  return int(all.size());
}

// ---- What it is told to do

std::string House::Do(const Words& words) {
  const std::string word = words.empty() ? "" : words[0];
  const auto isMeant = [&word](const Command& command) {
    return engine::Split(command.words, ' ')[0] == word;
  };
  std::vector<Command> all{{"clock +3d", "moves the time on, or back by -10m, or -90s"},
                           {"delay SECONDS", "lets each answer take so long"},
                           {"fail /PATH STATUS", "answers so to whatever begins with that path"},
                           {"fail /PATH", "lets it work again"}};
  try {
    if (const auto done = DoOwn(words)) return *done;
    for (const auto& service : services_) {
      const std::vector<Command> its = service->Commands();
      all.insert(all.end(), its.begin(), its.end());
      if (std::ranges::none_of(its, isMeant)) continue;
      if (const auto done = Whole([&] { return service->OnCommand(words); })) return *done;
    }
  } catch (const std::exception& fault) {
    return std::string("That failed: ") + fault.what();
  }
  // Of a command that exists, only how it is said.
  if (std::ranges::any_of(all, isMeant)) std::erase_if(all, std::not_fn(isMeant));
  std::string lines;
  for (const Command& command : all) {
    constexpr size_t kColumn = 26;
    lines += (lines.empty() ? "" : "\n") + command.words;
    // Fills up to column 26: "clock +3d" has 9 letters and gets 17 spaces. Words of 25 letters or
    // more still get one.
    lines += std::string(kColumn - std::min(command.words.size(), kColumn - 1), ' ') + command.does;
  }
  return lines;
}

std::optional<std::string> House::DoOwn(const Words& words) {
  const std::string word = words.empty() ? "" : words[0];
  if (word == "clock") {
    const auto span = words.size() == 2 ? ReadSpan(words[1]) : std::nullopt;
    if (!span) return std::nullopt;
    // Spans add up: "+3d" said twice is six days ahead. The sum is stored, and the constructor
    // reads it at the next start.
    clockAhead_ += *span;
    // Do calls DoOwn outside any Whole; without this one, a failure between the two statements
    // would lose the row.
    Whole([this] {
      Sql("DELETE FROM arena");
      Sql("INSERT INTO arena VALUES(?)", {clockAhead_});
    });
    const engine::UtcTime now = Now();
    return "It is " + engine::ToText(engine::WrittenDate{now.ticks, engine::WrittenDate::Zone::Utc, 0}) + ".";
  }
  if (word == "delay") {
    const auto seconds = words.size() == 2 ? engine::ParseNumber(words[1]) : std::nullopt;
    if (!seconds || *seconds < 0) return std::nullopt;
    delay_ = *seconds;
    return "Each answer takes " + engine::ToText(delay_) + " s.";
  }
  if (word == "fail") {
    const auto status = words.size() == 3 ? engine::ParseInt(words[2]) : std::nullopt;
    const bool isPath = words.size() > 1 && words[1].starts_with('/');
    // A third word that is no status from 100 to 599 is refused here, so a missing status further
    // down means that just the path was given.
    if (!isPath || (words.size() > 2 && (!status || *status < 100 || *status > 599))) return std::nullopt;
    failing_.erase(words[1]);
    if (!status) return words[1] + " works again.";
    failing_[words[1]] = int(*status);
    return words[1] + " answers " + words[2] + ".";
  }
  return std::nullopt;
}

// ---- The players' folders

void House::Furnish() {
  const auto write = [](const std::string& path, const Json& json) {
    if (!engine::WriteFile(path, json.Dump(2))) throw std::runtime_error("can't write " + path);
  };
  for (const std::string& name : playerFolders) {
    const std::string folder = options_.folder + "/" + name;
    const auto kept = engine::ReadFile(folder + "/settings.json");
    PlayerFolder player{.name = name,
                        .settings = kept ? Json::Parse(*kept).value : Json::Object(),
                        .preferences = Json::Object(),
                        .remote = {}};
    for (const auto& service : services_) Whole([&] { service->OnFurnish(player); });
    for (std::string& file : player.remote) {
      // Services may name a file of tools/remote or give an absolute path.
      if (!file.starts_with('/')) file = options_.project + "/tools/remote/" + file;
    }
    const Json::Parsed remote = JoinRemoteFiles(player.remote);
    if (!remote) throw std::runtime_error(remote.error);
    write(folder + "/remote.json", remote.value);
    // Set after the services had their turn, so the player reads the file just written.
    player.settings.Set("remoteSource", folder + "/remote.json");
    write(folder + "/settings.json", player.settings);
    // Only for a new folder; later the preferences there stay as they are.
    if (!kept) write(folder + "/preferences.json", player.preferences);
  }
}

}  // namespace arena
