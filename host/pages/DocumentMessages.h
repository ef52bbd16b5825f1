// What a document, or the dialog with its file, asks of the main window that holds it. All are sent.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CkyDoc;

// The title under which the menus offer this link; empty when they do not.
inline constexpr Message<CString(const CString& link)> WM_FINDLINKTITLE{0x6A0};
// The document of this workspace has another title.
inline constexpr Message<void(int slot, const CString& title)> WM_PAGETITLECHANGED{0x6A1};
// A workspace shows something else now, by a link or by its history.
inline constexpr Message<void()> WM_PAGESHOWN{0x6A2};
// The active workspace is about to get another page.
inline constexpr Message<void()> WM_OPENINGPAGE{0x6A6};
// This workspace came to the front.
inline constexpr Message<void(int slot)> WM_CHILDACTIVATED{0x6A5};
// The customer opened it, or saved it under a name.
inline constexpr Message<void(const CkyDoc& document)> WM_ADDRECENTPAGE{0x6A3};
// A page was saved, or he has said that it need not be: what is stored for a crash must not bring it back.
inline constexpr Message<void()> WM_PAGESETTLED{0x6A8};
// He has changed what a page holds: a crash must not cost him that.
inline constexpr Message<void()> WM_PAGECHANGED{0x6A9};
// A page file, or a folder with some, has another path. Every main window hears it, so who shares a file with the
// others finds it changed already.
inline constexpr Message<void(const CString& from, const CString& to)> WM_PAGERENAMED{0x6A7};
// He wants the start page of this workspace.
inline constexpr Message<void(int slot)> WM_OPENSTARTPAGE{0x6A4};
