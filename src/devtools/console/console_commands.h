#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Framework {

// A word of a command line, or a list of them: "(1 2 3)".
struct CommandToken {
  std::string text = {};
  std::vector<CommandToken> list = {};
  bool isList = false;
};

class ConsoleCommandException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

namespace detail {
bool ConvertToken(const CommandToken& token, int32_t& value);
bool ConvertToken(const CommandToken& token, int64_t& value);
bool ConvertToken(const CommandToken& token, float& value);
bool ConvertToken(const CommandToken& token, std::string& value);
template <class T>
bool ConvertToken(const CommandToken& token, std::vector<T>& values) {
  if (!token.isList) return false;
  for (const CommandToken& item : token.list) {
    if (!ConvertToken(item, values.emplace_back())) return false;
  }
  return true;
}

template <class T>
std::string ParameterType() {
  if constexpr (std::is_same_v<T, int32_t>) return "Int32";
  else if constexpr (std::is_same_v<T, int64_t>) return "Int64";
  else if constexpr (std::is_same_v<T, float>) return "Single";
  else if constexpr (std::is_same_v<T, std::string>) return "String";
  else return ParameterType<typename T::value_type>() + "[]";
}

template <class F>
struct CommandFunction : CommandFunction<decltype(&F::operator())> {};
template <class Result, class Class, class... Args>
struct CommandFunction<Result (Class::*)(Args...) const> {
  static std::vector<std::string> Types() { return {ParameterType<std::decay_t<Args>>()...}; }

  template <class F>
  static std::optional<std::string> Run(const F& function, std::span<const CommandToken> tokens) {
    if (tokens.size() != sizeof...(Args)) return std::nullopt;
    std::tuple<std::decay_t<Args>...> values;
    size_t next = 0;
    const bool fits =
        std::apply([&](auto&... value) { return (ConvertToken(tokens[next++], value) && ...); }, values);
    if (!fits) return std::nullopt;
    if constexpr (std::is_void_v<Result>) {
      std::apply(function, values);
      return "";
    } else {
      return std::apply(function, values);
    }
  }
};
}  // namespace detail

// One command, or one of several with the same name. Its parameters' types are those of its function.
//
//   {"coin", {"rb"}, "coin", [](int32_t coins) { PlayerDataService::Instance()->AddCoin(coins); }}
struct CmdMethodInfo {
  std::string name;
  std::vector<std::string> parameterNames;
  std::string briefDescription, detailDescription;
  std::vector<std::string> parameterTypes;
  std::function<std::optional<std::string>(std::span<const CommandToken>)> run;  // none: the words don't fit

  template <class F>
  CmdMethodInfo(std::string name, std::vector<std::string> parameterNames, std::string brief, F function,
                std::string detail = {})
      : name(std::move(name)),
        parameterNames(std::move(parameterNames)),
        briefDescription(std::move(brief)),
        detailDescription(std::move(detail)),
        parameterTypes(detail::CommandFunction<F>::Types()),
        run([function](std::span<const CommandToken> tokens) {
          return detail::CommandFunction<F>::Run(function, tokens);
        }) {}

  std::string declaration() const;
};

// The developers' commands: a line of text in, a text out.
class ConsoleCommands {
 public:
  using Overloads = std::vector<CmdMethodInfo>;

  static void AddCommandProvider(std::vector<CmdMethodInfo> commands);
  static std::vector<const Overloads*> GetAllCommands();  // by name
  static const Overloads* GetCommand(std::string_view name);
  static std::string GetAllCommandHelps();
  static std::string GetCommandHelp(const std::string& name);

  // What is wrong with the line is its answer, too: "ERROR: ..."
  static std::string ExecuteCommand(const std::string& line);
};

// All of the game's commands; made known on the first call of this.
void AddGameCommands();

}  // namespace Framework
