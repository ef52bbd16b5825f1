// Orders on their way out. Only the deal manager of kyTrade comes here: it has checked them, and shown them.
#pragma once

#include "LmProxy2/Request.h"
#include "core/Time.h"

enum class LmOrderAction { New, Cancel, Reduce, Reprice, KeepAfterAll, Subscribe, Unsubscribe };

// Exactly what the server is told.
struct LMP_ORDER {
    Lm_TT TT = Lm_TT::None;
    CString code; // as the brokerage calls it
    Lm_BS BS = Lm_BS::None;
    CString code2;
    Lm_BS BS2 = Lm_BS::None;
    Lm_OT OT = Lm_OT::Cash;
    Lm_PT PT = Lm_PT::Limit;
    Lm_COND Cond = Lm_COND::ROD;
    Lm_OFFSET Offset = Lm_OFFSET::New;
    CString price;
    int lot = 1; // its shares; all quantities are shares or contracts
    int volume = 0;
    int date = 0;
    CString broker;
    CString currency;
    int endDate = 0;
    CString triggerPrice;

    // Of one that the server has.
    CString OID;
    CString orderNo;
    bool isPreOrder = false;
    int current = 0;
    int matched = 0;
    int takenOff = 0; // by this change
};

struct LmOrderAnswer {
    enum class Outcome { Accepted, Refused, NotSent, Unknown };

    Outcome outcome = Outcome::Unknown;
    CString errorCode;
    CString message;
    CString OID;
    CString orderNo;
    CTime TDate;
    bool isPreOrder = false;
};

// Whether one request can carry several.
constexpr bool TakesSeveral(LmOrderAction action)
{
    return action == LmOrderAction::New || action == LmOrderAction::Cancel;
}

// Orders of one account and market. The request has its account and its text to sign.
RequestPtr LmpRequest_Order(ITSObject& object, const LMP_ACCOUNT_INFO& account, LmOrderAction action,
                            const std::vector<LMP_ORDER>& orders);

// One answer for each of its orders. Where there is no result, or it says nothing of one, the outcome is unknown.
std::vector<LmOrderAnswer> LmpResult_Order(const ResultPtr& result, std::size_t count);
