#include "MsgBusProxy/MsgBus.h"

#include "LmProxy2/Messages.h"

namespace
{
CString loginKey;
}

void RvMsgSetAuth(const CString& key) { loginKey = key; }

void RvMsgConnect(const MessageChannel& channel)
{
    LmMsgConnect({.id = channel.name,
                  .server = channel.host,
                  .port = channel.port,
                  .mode = MsgDataMode::Bus,
                  .secret = loginKey,
                  .text = channel.text});
}

void RvMsgDisconnect(const CString& name) { LmMsgDisconnect(name); }
