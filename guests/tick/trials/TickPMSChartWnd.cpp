/*
 * Draws trial matches with the ordinary intraday chart, by way of a source that presents them as
 * trades. CreateSource sets up a key and wraps it in CTrialSource, which turns repeated volumes
 * into increases. The sessions come from the symbol's trial hours, and the time labels are built
 * from those sessions.
 */
#include "RvProxy/Attributes.h"
#include "kyStock/ValidValues.h"
#include "tick/intraday/OwnChartSettings.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/ViewKinds.h"
#include "tick/trials/TickPreMarketSimWnd.h"

namespace
{
constexpr int kMinute = 60;
constexpr int kBySeconds = 5;

// Reads the trials as trades. A trial repeats the volume of those before it: of each minute the largest one counts.
class CTrialSource : public CTickSource
{
public:
    using CTickSource::CTickSource;

    int GetTickCurrentIndex(int kind) const override
    {
        // Other kinds count as empty, so the chart finds nothing but the trials.
        return kind == tick::Trades ? CTickSource::GetTickCurrentIndex(tick::TrialFutures) : 0;
    }
    int GetTickField(int kind, int entry, int field) const override
    {
        if (kind != tick::Trades) return kNoInt;
        return field == field::Volume ? GetNewVolume(entry) : Read(entry, field);
    }
    std::shared_ptr<const CTickSource> Copy() const override
    {
        // The copy has a key of its own and must again be a CTrialSource, or a request for trades
        // would no longer lead to the trials.
        auto copy = std::make_shared<CStockKey>();
        copy->fnDupCopy(GetKey());
        return std::make_shared<const CTrialSource>(std::move(copy));
    }

private:
    int Read(int entry, int field) const { return CTickSource::GetTickField(tick::TrialFutures, entry, field); }
    // Counts only what a trial adds to the largest before it in its minute. Volumes of 10, 30, 20
    // and 45 become 10, 20, 0 and 15, which add up to 45, the largest.
    int GetNewVolume(int entry) const
    {
        const int minute = Read(entry, field::Time) / kMinute;
        int largest = 0;
        // Stops at the first entry of another minute, so it relies on entries being in order of
        // time.
        for (int other = entry - 1; other >= 0 && Read(other, field::Time) / kMinute == minute; --other)
            largest = std::max(largest, Read(other, field::Volume));
        return std::max(Read(entry, field::Volume) - largest, 0);
    }
};

// Takes hours and minutes as one number: 845 gives 8 * 3600 + 45 * 60 = 31500.
int ToSeconds(int clock) { return clock / 100 * 3600 + clock % 100 * kMinute; }
} // namespace

CTickPMSChartWnd::CTickPMSChartWnd() : settings_(MakeChartSettings(tickview::PreMarket))
{
    settings_->chart = kBySeconds; // there are only minutes of them
    settings_->showAvgLine = false;
    settings_->showMaxMinPrice = true;
    settings_->volume = CTickModeData::VolumeOverlaid;
}

// The window goes while settings_ and the overrides still exist; in the base destructor, virtual
// calls would no longer reach this class.
CTickPMSChartWnd::~CTickPMSChartWnd() { DestroyWindow(); }

void CTickPMSChartWnd::OnSettingsChanged()
{
    // The call names CTickChildWnd because this class's own GetPaneModeData returns settings_, not
    // the settings of the pane.
    TakeFonts(*settings_, CTickChildWnd::GetPaneModeData());
    CTickChartWnd::OnSettingsChanged();
}

std::shared_ptr<CTickSource> CTickPMSChartWnd::CreateSource(const CString& symbol) const
{
    auto key = std::make_shared<CTAStockKey>();
    if (!key->Setup(symbol)) return nullptr;
    key->UpdateQuote();
    return std::make_shared<CTrialSource>(std::move(key));
}

std::vector<SessionHours> CTickPMSChartWnd::InitSessions() const
{
    std::vector<SessionHours> sessions;
    for (const char* const name : {"V1", "V2"}) {
        CString hours;
        // A window without hours is left out, so there may be two sessions, one or none.
        if (!GetKey().GetExtAttrField(attribute::TrialHours, name, hours) || hours.empty()) continue;
        // Start and end are packed into eight digits: 08300845 is split into 830 and 845, or 30600
        // and 31500 seconds.
        const int packed = ToInt(hours);
        sessions.push_back({ToSeconds(packed / 10000), ToSeconds(packed % 10000)});
    }
    return sessions;
}

// Every five minutes; where one window ends and the next begins, both times.
std::vector<TimeLabel> CTickPMSChartWnd::GetTimeLabels() const
{
    constexpr int kStep = 5 * kMinute;
    std::vector<TimeLabel> labels;
    for (const SessionHours& session : InitSessions()) {
        for (int time = session.start; time <= session.end; time += kStep) {
            const CString text = FormatTime(time, false);
            const int offset = GetAxis().TimeToOffset(time);
            // The first label of a later window replaces the last one of the window before,
            // keeping its text in front. It takes the offset of the new start.
            if (!labels.empty() && time == session.start)
                labels.back() = {offset, labels.back().text + "/" + text, true};
            else labels.push_back({offset, text, false});
        }
    }
    return labels;
}
