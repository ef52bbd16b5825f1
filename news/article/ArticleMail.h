// Hands an article to the desktop's mail program, where the customer chooses who gets it. Nothing is sent by itself.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CWnd;

// Posted to the window that wanted to mail: there is no mail program, or it failed.
inline constexpr Message<void()> WM_MAILFAILED{0x613};

void MailArticle(const CWnd& sender, const CString& title, const CString& article);
void TellMailFailed(CWnd& sender);
