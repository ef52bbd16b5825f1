// Finds futures and options by who makes their prices, by their end and by their side.
#include "exchange/Brokers.h"
#include "exchange/Random.h"
#include "server/Routes.h"

#include "RvProxy/RvTypes.h"
#include "clock/Calendar.h"
#include "core/Time.h"
#include "core/Xml.h"

namespace house
{
namespace
{
// Each contract has one broker who always quotes it.
const char* GetMaker(const Security& contract) { return kBrokers[Mix(contract.key, 43) % std::size(kBrokers)].first; }

WebReply FindContracts(const Visit& visit)
{
    constexpr int kLasts = 30 * 60; // seconds
    const int type = ToInt(visit.Get("ST")), end = ToInt(visit.Get("EndDateE"));
    const CString maker = visit.Get("Broker"), side = visit.Get("CP");
    const auto isWanted = [&](const Security& contract) {
        return contract.exchange == kExchTF && contract.type == type && contract.expiry > 0 &&
               contract.id.find('*') == CString::npos && (end == 0 || TradingDayDate(contract.expiry) <= end) &&
               (maker.empty() || maker == GetMaker(contract)) && (side.empty() || (side == "C") == contract.isCall);
    };
    CXmlNode result = MakeXml("Result");
    const CTime until(CTime::GetCurrentTime().GetTime() + kLasts); // by the program's own clock
    result.SetAttribute("ExpireTime", until.Format("%Y/%m/%d %H:%M:%S"));
    for (const Security& contract : visit.model.GetListing().All()) {
        if (!isWanted(contract)) continue;
        CXmlNode row = result.AppendChild("Row");
        row.SetAttribute("ID", CString(contract.Code()));
        row.SetAttribute("Market", "TF");
    }
    WebReply reply{.body = result.ToText()};
    reply.headers.Set("Content-Type", "text/xml; charset=utf-8");
    return reply;
}

constexpr Route kRoutes[] = {{"/contracts/search", FindContracts}};
} // namespace

Routes GetContractRoutes() { return kRoutes; }
} // namespace house
