/*
 * Posts one form for the seasons or tournaments, parses the answer in the background and hands the
 * caller a typed record. SendRequest packs the steps that know the type into an Exchange, so Send
 * deals only with ResultData. A failure leaves the same way as a success, through done.
 */
#include "rankings/seasons/api_ranking_client.h"

#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/net/http.h"

DESCRIBE(BattleMode::APIRankingClient) {}

namespace BattleMode {

void APIRankingClient::Send(const Exchange& exchange) {
  constexpr double kPatience = 20;  // seconds
  const std::string& key = ConfigManager::Instance()->configsFrb->defaultConfig.access_key_ranking;
  HttpHeaders form = {{"accessKey", key}, {"version", GameConst::VERSION()}};
  if (exchange.body) form.emplace_back("data", exchange.body->Dump());
  HttpCall call = PostForm(exchange.address, form);
  call.headers.emplace_back("accesskey", key);
  call.limits.whole = kPatience;

  // A failed read may leave the record half filled, so it is emptied first; the reason is set
  // afterwards, or emptying would wipe it.
  const auto fail = [exchange](const std::string& why, bool isUnheard = false) {
    exchange.empty();
    exchange.reply->detail = why;
    exchange.reply->isUnheard = isUnheard;
    exchange.done();
  };
  SendHttp(
      std::move(call),
      [this, exchange, fail](HttpRequest& request) {
        const HttpError error = request.error();
        // A call that reached the service and then broke off, without a status error, isn't
        // unheard: it may have taken effect there.
        const bool isUnheard = error == HttpError::Status || !request.HasReachedPeer();
        if (error != HttpError::None) return fail(request.errorText(), isUnheard);
        const auto isRead = std::make_shared<bool>(false);
        const auto read = [exchange, isRead, text = request.TakeBody()] {
          *isRead = exchange.read(Json::Parse(text).value);
        };
        RunInBackground(
            read, [exchange, fail, isRead] { *isRead ? exchange.done() : fail("The answer can't be read."); },
            *this);
      },
      *this);
}

}  // namespace BattleMode
