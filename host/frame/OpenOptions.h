// How a link is opened as a page.
#pragma once

struct OpenOptions {
    enum class Failure { ToldAsFile, ToldAsLink, Untold };

    Failure failure = Failure::ToldAsFile;
    bool addsToRecent = true;
};

inline constexpr OpenOptions kOpenQuietly{.failure = OpenOptions::Failure::Untold};
