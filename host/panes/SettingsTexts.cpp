// The rows in which the customer types words. One that understands them refuses what it does not know.
#include "core/Time.h"
#include "panes/SettingsLayout.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Lists.h"
#include "symbols/SymbolResolution.h"

namespace setting
{
namespace
{
class TextRow : public ValueRow<CString>
{
public:
    TextRow(CString label, Value<CString> value, int longest)
        : ValueRow(std::move(label), std::move(value)), longest_(longest)
    {
    }

    void Place(Layout& layout, CDialog& page) override
    {
        id_ = {layout.Add(ControlKind::Edit, layout.TakeLabelledLine(label_))};
        page_ = &page;
    }
    // What he left as it was stays, and what is grey cannot be mended.
    void Exchange(CDataExchange& dx) override
    {
        dx(id_, shown_, longest_);
        if (!dx.IsSaving() || !IsChanged() || !page_->GetDlgItem(id_)->IsWindowEnabled()) return;
        if (const CString fault = FindFault(Trim(shown_)); !fault.empty()) dx.Refuse(id_.value, fault);
    }

protected:
    virtual CString FindFault(const CString& /*typed*/) const { return {}; }

private:
    const int longest_;
    CDialog* page_ = nullptr;
    ControlId<CEdit> id_{};
};

class SymbolRow : public TextRow
{
public:
    SymbolRow(CString label, const Value<CString>& id)
        : TextRow(std::move(label),
                  {[id](const CModeData& settings) {
                       const CString symbol = id.get(settings);
                       return GetSymbolInfoText(symbol).value_or(symbol);
                   },
                   [id](CModeData& settings, const CString& text) {
                       const CString typed = Trim(text);
                       id.set(settings, typed.empty() ? CString() : LookUpTypedSymbol(typed).value_or(typed));
                   }},
                  -1)
    {
    }

protected:
    CString FindFault(const CString& typed) const override
    {
        return typed.empty() || LookUpTypedSymbol(typed) ? CString() : Format(CString(text::UnknownSymbol), typed);
    }
};

// 20261226 or 2026/12/26.
std::optional<int> ReadDay(const CString& typed)
{
    CString digits = typed;
    std::erase_if(digits, [](char each) { return each < '0' || each > '9'; });
    const int day = digits.size() == 8 ? ToInt(digits) : 0;
    return IsValidDate(day) ? std::optional(day) : std::nullopt;
}

class DayRow : public TextRow
{
public:
    DayRow(CString label, const Value<int>& date)
        : TextRow(std::move(label),
                  {[date](const CModeData& settings) {
                       const int day = date.get(settings);
                       return Format("%04d/%02d/%02d", day / 10000, day / 100 % 100, day % 100);
                   },
                   [date](CModeData& settings, const CString& typed) {
                       if (const std::optional<int> day = ReadDay(typed)) date.set(settings, *day);
                   }},
                  kLongest)
    {
    }

protected:
    CString FindFault(const CString& typed) const override
    {
        return ReadDay(typed) ? CString() : CString(text::NoSuchDay);
    }

private:
    static constexpr int kLongest = 10;
};
} // namespace

RowPtr Text(CString label, Value<CString> value, int longest)
{
    return std::make_shared<TextRow>(std::move(label), std::move(value), longest);
}

RowPtr Symbol(CString label, Value<CString> id) { return std::make_shared<SymbolRow>(std::move(label), id); }
RowPtr Day(CString label, Value<int> date) { return std::make_shared<DayRow>(std::move(label), date); }
} // namespace setting
