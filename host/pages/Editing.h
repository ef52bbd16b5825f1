// What is typed into a box means that, and no command or symbol. A page of the web has boxes, too. A list that drops
// down takes keys, but no text.
#pragma once

#include "core/Text.h"

class CMainFrame;
struct Msg;

bool IsEditing();              // such a box has the focus
bool IsTyping(const Msg& msg); // and may mean this message: function keys are no text, nor is Ctrl+N
// What is typed anywhere else begins a symbol. False: it is no beginning of one.
bool BeginsSymbol(const CString& typed);
bool BeginSymbol(CMainFrame& frame, const CString& typed);
bool BeginSymbol(CMainFrame* frame, const Msg& msg); // for windows without a page around them
