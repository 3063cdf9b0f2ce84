#pragma once

// What client and server both know of the lookbook.
namespace lookbook_rules {

constexpr int MostFollowed = 1000; // by one player

} // namespace lookbook_rules
