// How it stands with the certificates that sign a customer's orders.
#pragma once

#include "LmProxy2/TSObject.h"
#include "core/Time.h"

enum class CAState {
    Valid = 1,
    Missing = 0,
    EndsSoon = -1,
    Ended = -2,
    Wrong = -3,
    EndsSoonAtServer = -5,
    EndedAtServer = -6,
    Fault = -99,
};

inline bool CanSign(CAState state)
{
    return state == CAState::Valid || state == CAState::EndsSoon || state == CAState::EndsSoonAtServer;
}

CString VerifyCAInfo(const CString& identity); // the serial of his certificate on this machine; empty without one

CAState GetCAStatus(const CAInfo& record, int warningDays); // as its plug-in sees it
CAState VerifyServerCADate(CAState state, const CAInfo& record, CTime now);
CString DescribeCAState(CAState state, const CAInfo& record, const CString& userID); // empty: all is well

// One record for each certificate, however many accounts it serves.
std::vector<CAInfo> GetDistinctCAInfo(const std::vector<CAInfo>& records);
// They remember a text of the brokerage for this user. False: none does.
bool CheckCAReminders(const std::vector<CAInfo>& records, const CString& userID, const CString& reminder);
void ResetCA(const std::vector<CAInfo>& records); // the plug-ins forget the keys that they have opened

// "12345678-9" is "1234****-9", and "1234567" is "123****".
CString MaskAccount(const CString& account);
