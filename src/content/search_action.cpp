/*
 * Hands a finished search to the client with both callbacks and logs its steps under a short
 * random code.
 */
#include "content/search_action.h"

#include "content/qrd_sdk.h"

namespace Music::QRD {

QRDSearchAction::QRDSearchAction(QRDSDK& client, SearchSongRequest request)
    : client_(client), request_(std::move(request)), _code("[" + Utils::RandomCode(1) + "] ") {
  QRDDebug::Log(_code + "SearchAction is created");
}

// Catches a chain that was built but lacks its Run at the end, which would otherwise do nothing
// without a word.
QRDSearchAction::~QRDSearchAction() {
  QRDDebug::ErrorIf(!_executed,
                    _code + "SearchAction is NOT executed. Please invoke method Run to execute it");
}

void QRDSearchAction::Run() {
  _executed = true;
  client_.Search(request_, searchError_, searchSuccess_);
  QRDDebug::Log(_code + "SearchAction is executed");
}

}  // namespace Music::QRD
