// The store of strategies, whose alerts the house pushes to everybody.
#include "market/Sensors.h"
#include "web/Routes.h"

namespace house
{
namespace
{
WebReply ShowStrategies(const Visit&)
{
    CString rows;
    for (const Sensor& sensor : ListSensors())
        rows += Format("<tr><td>%s<td>%s", sensor.name, sensor.message);
    return MakePage("策略中心",
                    "<h3>策略中心</h3><p>这些策略的讯号会自动送到「即时监控」的警示列表。</p>"
                    "<table><tr><th>策略<th>条件" +
                        rows + "</table>");
}

// Everybody may see them, so any token does.
WebReply GiveToken(const Visit&)
{
    WebReply reply{.body = R"({"Success":true,"Result":{"token":"HOUSE","home":"/strategy/home","logout":"/notice"}})"};
    reply.headers.Set("Content-Type", "application/json");
    return reply;
}

constexpr Route kRoutes[] = {
    {"/strategy/home", ShowStrategies},
    {"/strategy/token", GiveToken},
};
} // namespace

Routes GetStrategyRoutes() { return kRoutes; }
} // namespace house
