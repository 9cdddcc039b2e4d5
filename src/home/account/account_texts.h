#pragma once

#include <string>

#include "playerdata/cloud/cloud_account.h"

// How the account's copy stands, in words.
std::string AccountStateText(CloudAccount::State state);
