#pragma once

#include <string>

// The folder of the package made from tests/content: small examples of everything, and worlds that the game doesn't
// have (sales, advanced chapters). Packed on first use; "late/" holds files that arrive over the network. Ends in "/".
const std::string& testPackage();
