// The verification of accounts beside the login. Nothing here waits for a server: a question has a number, under which
// its answer is posted. On the windows' thread.
#pragma once

#include "NelmProxy/VerificationService.h"
#include "ui/Message.h"

#include <optional>
#include <variant>

struct NelmAnswer {
    int request = 0;
    std::variant<VerifyResult, SalesAuth> result;
};

inline constexpr Message<void(int request)> WM_NELMPOSTED{0x482};
inline constexpr Message<void(const NelmAnswer& answer)> WM_NELMNEWS{0x482}; // from window to window

// --- Start and end
void NelmSetService(std::shared_ptr<IVerificationService> service); // without one no server is ever reached
void NelmProxyInit(HWND window);                                    // WM_NELMPOSTED goes there from now on
void NelmProxyFini();

void NelmConnect(const NelmServer& server);
void NelmDisConnect(); // no question of before is answered any more
void NelmSetServerTime(CTime now);

// --- Questions. 0: there is no connection, and no answer follows.
int NelmGetSalesAuth();
int NelmVerify(const NelmParamVerify& account);
void NelmRelease(int request);                        // its answer is no longer wanted
std::optional<NelmAnswer> NelmGetNotify(int request); // once; none when it was released meanwhile

// Also before the connection.
void NelmUniqueAID(const CString& account, bool isWanted);
// A pushed row says that the list of accounts has changed: it is asked for again. False: there is no connection.
bool NelmAsyncTDFReady();
