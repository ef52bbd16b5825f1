/*
 * Decides which sources of alerts can be offered: ordinary alerts always, strategy alerts only
 * with a configured store and Nelm verification off, and an unknown kind not at all.
 */
#include "alerts/list/AlertKinds.h"

#include "alerts/store/StrategyStoreAddress.h"
#include "resources/texts/Panes.h"
#include "services/MgrNelm.h"

bool IsAlertKindAvailable(int kind)
{
    switch (kind) {
    case kStrategyAlerts: return !IsNelmVerifyOn() && CStrategyStoreAddress::IsConfigured();
    case kOrdinaryAlerts: return true;
    default: return false;
    }
}

CString GetAlertKindName(int kind)
{
    switch (kind) {
    case kStrategyAlerts: return text::StrategySignals;
    case kOrdinaryAlerts: return text::OrdinaryAlerts;
    default: return {};
    }
}

std::vector<int> FillAlertKinds()
{
    std::vector<int> kinds;
    // The order here is the order of the result.
    for (const int kind : {kStrategyAlerts, kOrdinaryAlerts})
        if (IsAlertKindAvailable(kind)) kinds.push_back(kind);
    return kinds;
}
