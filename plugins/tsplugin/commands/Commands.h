// Every command of the trading server, by subject. A subject is one source file: its tables, its commands, and at its
// end the entries that name group and sub-command of each.
#pragma once

#include "protocol/Command.h"

#include <array>
#include <span>

using CommandEntries = std::span<const DUDCommandEntry>;

CommandEntries GetStockOrderCommands();
CommandEntries GetIntervalOrderCommands();
CommandEntries GetMatchCommands();
CommandEntries GetOrderListCommands();
CommandEntries GetHoldingCommands();
CommandEntries GetPositionCommands();
CommandEntries GetAccountCommands();
CommandEntries GetHongKongCommands();
CommandEntries GetFuturesOrderCommands();
CommandEntries GetFuturesIntervalCommands();
CommandEntries GetFuturesListCommands();
CommandEntries GetMoneyCommands();
CommandEntries GetStrategyOrderCommands();
CommandEntries GetSettlementCommands();
CommandEntries GetBankBalanceCommands();
CommandEntries GetTradeReportCommands();
CommandEntries GetAcrossMarketCommands();

inline auto GetCommandEntries()
{
    return std::array{GetStockOrderCommands(),
                      GetIntervalOrderCommands(),
                      GetMatchCommands(),
                      GetOrderListCommands(),
                      GetHoldingCommands(),
                      GetPositionCommands(),
                      GetAccountCommands(),
                      GetHongKongCommands(),
                      GetFuturesOrderCommands(),
                      GetFuturesIntervalCommands(),
                      GetFuturesListCommands(),
                      GetMoneyCommands(),
                      GetStrategyOrderCommands(),
                      GetSettlementCommands(),
                      GetBankBalanceCommands(),
                      GetTradeReportCommands(),
                      GetAcrossMarketCommands()};
}
