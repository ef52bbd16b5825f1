#include "trade/reports/match/MatchReportStore.h"

#include "resources/texts/TradeReports.h"
#include "services/MsgSymbol.h"

namespace
{
// The lines that came last. A line that cannot be one ends the update.
template <class Take>
bool ReadUpdate(const CMsgSymbol& subscription, Take take)
{
    const std::vector<CString>& rows = subscription.GetRows();
    const int first = std::max(subscription.GetUpdateStart(), 0);
    const int end = std::min(first + std::max(subscription.GetUpdateCount(), 0), static_cast<int>(rows.size()));
    for (int row = first; row < end; ++row) {
        const MatchLine kind = GetMatchLine(rows[row]);
        if (kind == MatchLine::Broken) return false;
        if (kind != MatchLine::Stock && kind != MatchLine::Contract) continue;
        take(rows[row], kind, CMatchReportRec{.messageID = subscription.GetTopic().id, .line = row});
    }
    return true;
}
} // namespace

// --- The list

bool CMatchReportStore::ImportMessage(const CMsgSymbol& subscription)
{
    const MsgTopic& topic = subscription.GetTopic();
    std::erase_if(reports_, [&](const CMatchReportRec& report) {
        return report.messageID == topic.id && report.account == topic.key && subscription.IsChangedRow(report.line);
    });
    return ReadUpdate(subscription, [this](const CString& line, MatchLine kind, const CMatchReportRec& blank) {
        // What is added later stands above.
        for (int leg = kind == MatchLine::Contract && HasSecondLeg(line) ? 1 : 0; leg >= 0; --leg) {
            CMatchReportRec report = blank;
            if (kind == MatchLine::Stock) report.ParseStock(line);
            else report.ParseFutOptLeg(line, leg);
            Add(std::move(report));
        }
    });
}

void CMatchReportStore::Add(CMatchReportRec report)
{
    const auto place = std::ranges::find_if(
        reports_, [&report](const CMatchReportRec& other) { return other.moment <= report.moment; });
    const CString key = report.BuildDuplicateKey();
    for (auto other = place; other != reports_.end() && other->moment == report.moment; ++other)
        if (other->isSecondLeg == report.isSecondLeg && other->BuildDuplicateKey() == key) return;
    reports_.insert(place, std::move(report));
    if (GetCount() > kMost) reports_.pop_back();
}

void CMatchReportStore::RemoveSubscription(const MsgTopic& topic)
{
    std::erase_if(reports_, [&topic](const CMatchReportRec& report) {
        return report.messageID == topic.id && report.account == topic.key;
    });
}

const CMatchReportRec* CMatchReportStore::GetAt(int index) const
{
    return index >= 0 && index < GetCount() ? &reports_[index] : nullptr;
}

// --- The ticker

// All rows are told again whenever another window asks for them.
void CMatchReportFeed::Push(std::deque<CMatchReportRec>& reports, CMatchReportRec report)
{
    const auto getPlace = [](const CMatchReportRec& each) { return std::tie(each.messageID, each.account, each.line); };
    std::erase_if(reports, [&](const CMatchReportRec& former) { return getPlace(former) == getPlace(report); });
    const auto older = std::ranges::find_if(
        reports, [&report](const CMatchReportRec& former) { return former.moment <= report.moment; });
    reports.insert(older, std::move(report));
    if (reports.size() > kMost) reports.pop_back();
}

bool CMatchReportFeed::ImportMessage(const CMsgSymbol& subscription)
{
    return ReadUpdate(subscription, [this](const CString& line, MatchLine kind, CMatchReportRec report) {
        if (kind == MatchLine::Stock) report.ParseStock(line);
        else if (HasSecondLeg(line)) report.ParseFutOptSpread(line);
        else report.ParseFutOptLeg(line, 0);
        Push(recent_, report);
        Push(queue_, std::move(report));
    });
}

CMatchReportRec CMatchReportFeed::Next()
{
    if (queue_.empty()) queue_ = recent_;
    if (queue_.empty()) return {.message = text::MatchNothing};
    CMatchReportRec next = std::move(queue_.front());
    queue_.pop_front();
    return next;
}

void CMatchReportFeed::Clear()
{
    recent_.clear();
    queue_.clear();
}
