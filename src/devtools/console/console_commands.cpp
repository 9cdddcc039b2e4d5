/*
 * Turns a line of text into a call of a registered function and gives its answer back as text.
 * ExecuteCommand keeps access keys from the log, logs the line and hands it to RunLine, which
 * splits it with ReadTokens, looks up the first word and tries that command's overloads on the
 * rest. ReadTokens calls RunLine for bracketed parts, so the two recurse into each other. Commands
 * have to be added through AddCommandProvider before a line can find them. A line that fits no
 * command throws a ConsoleCommandException, which ExecuteCommand turns into the answer.
 */
#include "devtools/console/console_commands.h"

#include <algorithm>

#include "engine/data/text.h"
#include "game.h"

namespace Framework {
namespace {

struct ConsoleRegistry {
  // A map leaves its entries in place when others are added, so the pointers that GetCommand hands
  // out outlast later additions. Each list keeps the order of adding, which is the order in which
  // overloads are tried.
  std::map<std::string, ConsoleCommands::Overloads> consoleMethods;  // by lower-case name
};

bool IsBlank(char c) {
  return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

// Where the bracket that opens the text is closed.
size_t FindMatch(std::string_view text, char close) {
  int depth = 0;
  // The first character is the opener, so only brackets of its own kind are counted: "[a [b] c] d"
  // goes through the depths 1, 2, 1, 0 and gives 8. Without a closer the answer is npos.
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == text[0]) ++depth;
    if (text[i] == close && --depth == 0) return i;
  }
  return text.npos;
}

std::string RunLine(std::string_view line);

// The words of a line, those of nested lines already their answers.
std::vector<CommandToken> ReadTokens(std::string_view rest) {
  std::vector<CommandToken> tokens;
  // Each pass takes one token off the front. A quote or bracket that is never closed is not an
  // error: it falls through to the last case and is read as a plain word.
  for (rest = Trim(rest); !rest.empty(); rest = Trim(rest)) {
    if (rest[0] == '"') {
      size_t end = 1;
      while (end < rest.size() && (rest[end] != '"' || rest[end - 1] == '\\')) ++end;
      if (end < rest.size()) {
        std::string text(rest.substr(1, end - 1));
        // Drops the backslash before each inner quote and steps past the quote that stays, so
        // \"hi\" inside the text becomes "hi".
        for (size_t at = 0; (at = text.find("\\\"", at)) != text.npos; ++at) text.erase(at, 1);
        tokens.push_back({.text = std::move(text)});
        rest.remove_prefix(end + 1);
        continue;
      }
    }
    // The nested line runs here, while the outer one is still being split, so its effects stay
    // even if the outer command then turns out to be unknown. Its answer is one token, however
    // many blanks it has.
    if (rest[0] == '[' || rest[0] == '{') {
      const size_t end = FindMatch(rest, rest[0] == '[' ? ']' : '}');
      if (end != rest.npos) {
        tokens.push_back({.text = RunLine(rest.substr(1, end - 1))});
        rest.remove_prefix(end + 1);
        continue;
      }
    }
    // A list ends at the first closing bracket. Its inside is read by the same rules, so "(1 2 3)"
    // is one token with three items.
    if (const size_t end = rest.find(')'); rest[0] == '(' && end != rest.npos) {
      tokens.push_back({.list = ReadTokens(rest.substr(1, end - 1)), .isList = true});
      rest.remove_prefix(end + 1);
      continue;
    }
    const size_t end = size_t(std::find_if(rest.begin(), rest.end(), IsBlank) - rest.begin());
    tokens.push_back({.text = std::string(rest.substr(0, end))});
    rest.remove_prefix(end);
  }
  return tokens;
}

// For names and error texts: a list of 1 and 2 becomes "(1 2)". The size test leaves out the blank
// before the first item, when the text is still just the bracket.
std::string ToText(const CommandToken& token) {
  if (!token.isList) return token.text;
  std::string text = "(";
  for (const CommandToken& item : token.list) text += (text.size() > 1 ? " " : "") + ToText(item);
  return text + ")";
}

std::string RunLine(std::string_view line) {
  std::vector<CommandToken> tokens = ReadTokens(line);
  if (tokens.empty()) return "";
  // Nested lines are answers by now, so the name may itself come from one. A list can't be a name
  // and ends up as an unknown command.
  const std::string name = ToText(tokens[0]);
  const ConsoleCommands::Overloads* const overloads =
      tokens[0].isList ? nullptr : ConsoleCommands::GetCommand(name);
  if (!overloads) throw ConsoleCommandException("Unknown command \"" + name + "\"");

  const auto runFirstFitting =
      [overloads](std::span<const CommandToken> values) -> std::optional<std::string> {
    // An overload that doesn't fit gives no value and its function is not called, so trying
    // several in turn runs one at most.
    for (const CmdMethodInfo& command : *overloads) {
      if (auto answer = command.run(values)) return answer;
    }
    return std::nullopt;
  };
  const std::span<const CommandToken> values = std::span(tokens).subspan(1);
  if (auto answer = runFirstFitting(values)) return *answer;
  // The items of a leading list are tried as the parameters themselves, so "coin (5)" works like
  // "coin 5". This comes second, so that a command with a real list parameter gets its list whole.
  if (!values.empty() && values[0].isList) {
    if (auto answer = runFirstFitting(values[0].list)) return *answer;
  }
  std::string given;
  for (const CommandToken& value : values) given += (given.empty() ? "" : " ") + ToText(value);
  throw ConsoleCommandException("Could not find matching parameter list for command \"" + name +
                                "\" with parameters [" + given + "].");
}

template <class T>
bool ReadNumber(const CommandToken& token, T& value) {
  const std::optional<int64_t> number = token.isList ? std::nullopt : ParseInt(token.text);
  // The way to T and back must keep the number: 3000000000 becomes -1294967296 as an int32_t, so
  // it doesn't fit and value stays untouched.
  if (!number || *number != int64_t(T(*number))) return false;
  value = T(*number);
  return true;
}

std::string HelpOf(const ConsoleCommands::Overloads& overloads, bool withDetail) {
  std::string text;
  for (const CmdMethodInfo& command : overloads) {
    if (!text.empty()) text += "\n";
    text += "> " + command.declaration() + "\n> " + command.briefDescription + "\n";
    if (withDetail && !command.detailDescription.empty()) text += "> " + command.detailDescription + "\n";
  }
  return text;
}

}  // namespace

namespace detail {
bool ConvertToken(const CommandToken& token, int32_t& value) {
  return ReadNumber(token, value);
}
bool ConvertToken(const CommandToken& token, int64_t& value) {
  return ReadNumber(token, value);
}
bool ConvertToken(const CommandToken& token, float& value) {
  const std::optional<double> number = token.isList ? std::nullopt : ParseNumber(token.text);
  value = float(number.value_or(0));
  return number.has_value();
}
bool ConvertToken(const CommandToken& token, std::string& value) {
  // Any single word fits a string. Of two overloads with one parameter each, a string one added
  // first would therefore take numbers too.
  value = token.text;
  return !token.isList;
}
}  // namespace detail

// Gives "coin (Int32 rb)" or "CheckQuality()". There must be a name for each parameter type, as
// at() throws on a missing one.
std::string CmdMethodInfo::declaration() const {
  if (parameterTypes.empty()) return name + "()";
  std::string text;
  for (size_t i = 0; i < parameterTypes.size(); ++i) {
    text += (i == 0 ? " (" : ", ") + parameterTypes[i] + " " + parameterNames.at(i);
  }
  return name + text + ")";
}

void ConsoleCommands::AddCommandProvider(std::vector<CmdMethodInfo> commands) {
  for (CmdMethodInfo& command : commands) {
    // The key is made from the name before the command is moved into the list. A name that is
    // known already gets one more overload, not a replacement.
    PerRun<ConsoleRegistry>().consoleMethods[ToLower(command.name)].push_back(std::move(command));
  }
}

// The registry has them by lower-case name already.
std::vector<const ConsoleCommands::Overloads*> ConsoleCommands::GetAllCommands() {
  std::vector<const Overloads*> all;
  for (const auto& [name, overloads] : PerRun<ConsoleRegistry>().consoleMethods) all.push_back(&overloads);
  return all;
}

const ConsoleCommands::Overloads* ConsoleCommands::GetCommand(std::string_view name) {
  const auto& known = PerRun<ConsoleRegistry>().consoleMethods;
  const auto found = known.find(ToLower(name));
  return found == known.end() ? nullptr : &found->second;
}

std::string ConsoleCommands::GetAllCommandHelps() {
  std::string text;
  for (const Overloads* overloads : GetAllCommands())
    text += (text.empty() ? "" : "\n") + HelpOf(*overloads, false);
  return std::string(23, '-') + "\n" + text + std::string(22, '-') + "\n";
}

std::string ConsoleCommands::GetCommandHelp(const std::string& name) {
  const Overloads* const overloads = GetCommand(name);
  // An unknown name is an ordinary answer here, not an exception, so it comes without "ERROR: ".
  if (!overloads) return "Command \"" + name + "\" not found.";
  const std::string frame = std::string(89, '-') + "\n";
  return frame + HelpOf(*overloads, true) + frame;
}

// The log never has an access key, not even in the line that brings it, or in one within that.
static void HideKeysOf(std::string line) {
  std::ranges::replace_if(line, IsBlank, ' ');
  std::vector<std::string> words = Split(line, ' ');
  for (std::string& word : words) {
    // Strips quotes and brackets so that names and keys inside nested lines are found bare. A word
    // made only of opening ones becomes empty.
    word.erase(0, word.find_first_not_of("\"([{"));
    word.erase(word.find_last_not_of("\")]}") + 1);
  }
  for (size_t i = 0; i < words.size(); ++i) {
    // A nested line can begin at any word, so each word is tried as a command name.
    const ConsoleCommands::Overloads* const overloads = ConsoleCommands::GetCommand(words[i]);
    if (!overloads) continue;
    for (const CmdMethodInfo& command : *overloads) {
      const auto key = std::ranges::find(command.parameterNames, "accessKey");
      if (key == command.parameterNames.end()) continue;
      // For "ChangeQrdServer url key" the command is word 0 and accessKey is parameter 1, so
      // hiding starts at word 2. It goes on to the end of the line, because a quoted value with
      // blanks is spread over several words.
      const size_t first = i + 1 + size_t(key - command.parameterNames.begin());
      for (size_t hidden = first; hidden < words.size(); ++hidden) HideInLog(words[hidden]);
    }
  }
}

std::string ConsoleCommands::ExecuteCommand(const std::string& line) {
  // Has to come before the line is logged, or the key would already be written.
  HideKeysOf(line);
  LogInfo("Execute:" + line);
  try {
    return RunLine(line);
  } catch (const ConsoleCommandException& error) {
    return "ERROR: " + std::string(error.what());
  }
}

}  // namespace Framework
