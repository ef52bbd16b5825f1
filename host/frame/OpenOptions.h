// How a link is opened as a page.
#pragma once

struct OpenOptions {
    enum class Failure { ToldAsFile, ToldAsLink, Untold };

    Failure failure = Failure::ToldAsFile;
    bool addsToRecent = true;
};

inline constexpr OpenOptions kOpenQuietly{.failure = OpenOptions::Failure::Untold};
// For pages that the program opens by itself: they are none of the recent ones.
inline constexpr OpenOptions kOpenUnasked{.failure = OpenOptions::Failure::Untold, .addsToRecent = false};
