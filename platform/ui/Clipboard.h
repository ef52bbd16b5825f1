// What the user copies and pastes: one thing, in as many forms as there may be takers for it.
#pragma once

#include "ui/Bitmap.h"

#include <map>

struct ClipboardContent {
    CString text;
    CBitmap picture;
    std::map<CString, CString> own; // bytes that only this program reads, by the name of their format
};

// Takes the place of all that was there.
void SetClipboard(const ClipboardContent& content);

// Empty when the clipboard holds no such thing.
CString GetClipboardText();
CBitmap GetClipboardPicture();
CString GetClipboardData(const CString& format);
