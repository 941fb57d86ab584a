#pragma once

namespace standin {

// Tournament holes lie above the map's, and daily holes above those. Their features price them.
constexpr int LastMapHole = 999999, FirstDailyHole = 2000000;

}  // namespace standin
