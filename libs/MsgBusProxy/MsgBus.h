// Reports that need no trading login: the login names their channels, and its key opens them. Their rows are read and
// told like all others (LmProxy2/Messages.h), under the channel's name. On the windows' thread.
#pragma once

#include "KYSProxy/KYSTypes.h"

void RvMsgSetAuth(const CString& key); // before the connections

void RvMsgConnect(const MessageChannel& channel);
void RvMsgDisconnect(const CString& name);
