// The indices by which panes name a whole market.
#pragma once

inline constexpr const char* kListedMarket = "TSE.TW";
inline constexpr const char* kOtcMarket = "OTC.TW";
inline constexpr const char* kEmergingMarket = "EMG.TW"; // of it everything is counted one by one
