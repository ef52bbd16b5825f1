/*
 * Checks the texts of a trial against fixed limits and turns them into numbers. A text equal to
 * kNoText stands for no assumption: it passes the check and is read as kNoReal.
 */
#include "quote/warrants/TrialConditions.h"

#include "resources/texts/Warrants.h"

namespace
{
// Indexed by field number, so the order matters. The length of the upper limit is also the most
// characters a text may have.
constexpr TrialLimits kLimits[TrialConditions::kFields] = {
    {text::StockPrice, "1.00", "99999.99"},
    {text::Volatility, "1.00", "999.99"},
    {text::HoldingDays, "0", "720"},
};

double ReadValue(const CString& text) { return text == kNoText ? kNoReal : ToDouble(text); }
} // namespace

const TrialLimits& GetTrialLimits(int field) { return kLimits[field]; }

WarrantTrial TrialConditions::GetTrial() const
{
    const double percent = ReadValue(volatility);
    // The percentage becomes a fraction, "25.5" to 0.255; a missing one must not be divided, or it
    // would no longer equal kNoReal.
    return {
        .price = ReadValue(price), .volatility = percent == kNoReal ? kNoReal : percent / 100, .holdDays = ToInt(days)};
}

bool IsTrialValueValid(const CString& text, const TrialLimits& limits)
{
    if (text == kNoText) return true;
    // "0015" is refused for the days although 15 is in range, since "720" has three characters.
    if (text.empty() || text.size() > CString(limits.most).size()) return false;
    const double value = ToDouble(text);
    return value >= ToDouble(limits.least) && value <= ToDouble(limits.most);
}

std::optional<TrialComplaint> CheckConditions(const TrialConditions& conditions)
{
    if (conditions.underlying.empty()) return TrialComplaint{.message = text::UnderlyingNeeded};
    TrialComplaint complaint;
    for (int field = 0; field < TrialConditions::kFields; ++field) {
        const TrialLimits& limits = kLimits[field];
        if (IsTrialValueValid(conditions.GetField(field), limits)) continue;
        // The first bad field starts the message and is the one kept; later ones only add their
        // line.
        if (complaint.field < 0) complaint = {CString(text::OutOfRange) + "\n", field};
        const int longest = static_cast<int>(CString(limits.most).size());
        complaint.message +=
            "\n" + CString(limits.name) + limits.least + "~" + limits.most + "," + Format(text::TooManyDigits, longest);
    }
    return complaint.field < 0 ? std::nullopt : std::optional(complaint);
}
