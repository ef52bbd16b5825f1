// The store of strategies, whose alerts the house pushes to everybody.
#include "exchange/Companies.h"
#include "exchange/Sensors.h"
#include "server/Routes.h"

namespace house
{
namespace
{
WebReply ShowStrategies(const Visit&)
{
    Sheet sheet{"策略中心", {"策略", "条件"}, {}, 2};
    for (const Sensor& sensor : ListSensors())
        sheet.rows.push_back({sensor.name, sensor.message});
    return MakePage(sheet.title, sheet.ToHtml() + "<p>这些策略的讯号会自动送到「即时监控」的警示列表。");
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
