// A place with all its tabs on the clipboard.
#pragma once

#include <memory>

struct PagePane;

inline constexpr const char* kPaneClipboardFormat = "Kyro 1.0 Clip board Data";

bool IsPaneOnClipboard();
// Why these fail is told (kyCommon/ErrorState.h). What claims to be a place and is none is taken off the clipboard.
bool CopyPaneToClipboard(const PagePane& place);
std::unique_ptr<PagePane> PastePaneFromClipboard();
