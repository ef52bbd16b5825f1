// The settings of the mini mode, in the user's file "minimode.xml".
#pragma once

#include "core/Text.h"

enum class MiniHotKey { Mini, Hidden }; // shows the small window alone; hides everything

// A virtual key. False, and the key stays as it was, when the user has chosen none.
bool GetHotkey(MiniHotKey which, const CString& file, int& key);
bool SetHotkey(MiniHotKey which, const CString& file, int key); // false: the file waits until it can be written
