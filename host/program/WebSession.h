// A partner's web page drives the program from outside: it starts it with the values of its own session, renews them,
// and ends the login with its own. The values are "a=user&b=session&c=token", encoded as in a web address; they are
// never shown or logged.
#pragma once

#include "core/Text.h"

class CFrameMgr;

// "logoutTovy,a%3DA123". False: the text is no such command.
bool HandleWebSessionCommand(CFrameMgr& frames, const CString& text);

// "/launchTovy values" among the arguments of the start. True: it has begun the login.
bool HandleZTLCmd(CFrameMgr& frames, const std::vector<CString>& arguments);
