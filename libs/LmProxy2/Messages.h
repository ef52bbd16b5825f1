// Reports that servers push: of orders, fills and notices. A message id names a connection; within it each key has its
// numbered rows, which are kept here and told only when they change. On the windows' thread.
#pragma once

#include "LmProxy2/MessageSource.h"
#include "ui/Message.h"

enum class MsgKind {
    Status = 0, // of a connection
    Reset = 1,  // the rows are gone
    Row = 2,
    Rows = 3,
    Closing = 4,     // the connection is about to end
    Instance = 5,    // a text beside the rows
    Connections = 7, // one of them has changed, or some were closed
    Dynamic = 10,    // a text with numbered fields
};

struct LmMsgNotify {
    MsgKind kind = MsgKind::Status;
    CString id;
    CString key;
    int first = 0; // rows count from 1
    int count = 0;
    CString text;
    MsgStatus status = MsgStatus::None;
};

inline constexpr Message<void(LmMsgNotify)> WM_MSGPOSTED{0x478};
inline constexpr Message<void(CString text)> WM_MSGREPORT{0x48C}; // concerns no row

bool IsConnected(MsgStatus status);

void LmSetMessageSource(std::shared_ptr<IMessageSource> source); // without one every connection fails
void LmMInit(HWND window);                                       // both messages go there from now on
void LmMFini();                                                  // closes what is open and forgets all rows

// Its outcome is told as MsgKind::Status. Several users may connect under one id, which ends for all of them at once.
void LmMsgConnect(const MsgConnection& connection);
void LmMsgDisconnect(const CString& id);

// Before or after the connection. The program counts its users itself. False: id or key is empty.
bool LmAddMsg(const CString& id, const CString& key);
void LmRemoveMsg(const CString& id, const CString& key);

int LmGetMsgSymbolCount(const CString& id, const CString& key);
// Their bytes, in the region's code page. None unless all that are asked for are there.
std::vector<CString> LmGetMsgSymbolData(const CString& id, const CString& key, int first, int count);
