// The rows in which the customer types a text. One that understands it refuses what it does not know.
#include "panes/SettingsLayout.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Lists.h"
#include "symbols/SymbolResolution.h"
#include "ui/Edits.h"

namespace setting
{
namespace
{
class TextRow : public ValueRow<CString>
{
public:
    TextRow(CString label, Value<CString> value, ControlKind kind)
        : ValueRow(std::move(label), std::move(value)), kind_(kind)
    {
    }

    void Place(Layout& layout, CDialog& page) override
    {
        id_ = {layout.Add(kind_, layout.TakeLabelledLine(label_))};
        page_ = &page;
    }
    // What he left as it was stays, and what is grey cannot be mended.
    void Exchange(CDataExchange& dx) override
    {
        // Comes first, because IsChanged and FindFault judge what is in shown_. An unchanged text
        // is not examined, so a stored symbol that can no longer be looked up does not block the
        // other settings.
        dx(id_, shown_);
        if (!dx.IsSaving() || !IsChanged() || !page_->GetDlgItem(id_)->IsWindowEnabled()) return;
        // Only the copy under examination is trimmed; shown_ keeps its blanks, and a setter that
        // minds them has to trim again.
        if (const CString fault = FindFault(Trim(shown_)); !fault.empty()) dx.Refuse(id_.value, fault);
    }

protected:
    // An empty answer means no fault, so a plain TextRow accepts any text.
    virtual CString FindFault(const CString& /*typed*/) const { return {}; }

private:
    const ControlKind kind_;
    CDialog* page_ = nullptr;
    ControlId<CEdit> id_{};
};

class SymbolRow : public TextRow
{
public:
    // Wraps the value of an id into one of readable text. Both functions keep their own copy of
    // id, so the caller's may go.
    SymbolRow(CString label, const Value<CString>& id)
        : TextRow(std::move(label),
                  {[id](const CModeData& settings) {
                       const CString symbol = id.get(settings);
                       // An id without such a text is shown as it is.
                       return GetSymbolInfoText(symbol).value_or(symbol);
                   },
                   [id](CModeData& settings, const CString& text) {
                       const CString typed = Trim(text);
                       // Blanks alone clear the symbol. A text that the look-up does not know is
                       // stored as typed, which can happen where Exchange has not examined it.
                       id.set(settings, typed.empty() ? CString() : LookUpTypedSymbol(typed).value_or(typed));
                   }},
                  ControlKind::Symbol)
    {
    }

protected:
    CString FindFault(const CString& typed) const override
    {
        return typed.empty() || LookUpTypedSymbol(typed) ? CString() : Format(CString(text::UnknownSymbol), typed);
    }
};

// What is grey cannot be mended.
class DayRow : public ValueRow<int>
{
public:
    using ValueRow::ValueRow;

    void Place(Layout& layout, CDialog& page) override
    {
        id_ = {layout.Add(ControlKind::DatePicker, layout.TakeLabelledLine(label_))};
        page_ = &page;
    }
    void Exchange(CDataExchange& dx) override
    {
        CDateTimeCtrl& day = *page_->GetDlgItem(id_);
        if (!dx.IsSaving()) return day.SetDate(shown_);
        const int entered = day.GetDate();
        // 0 means that no day could be read. shown_ then keeps its former date, and only an
        // enabled field is refused.
        if (entered != 0) shown_ = entered;
        else if (day.IsWindowEnabled()) dx.Refuse(id_.value, text::NoSuchDay);
    }

private:
    CDialog* page_ = nullptr;
    ControlId<CDateTimeCtrl> id_{};
};
} // namespace

RowPtr Address(CString label, Value<CString> value)
{
    return std::make_shared<TextRow>(std::move(label), std::move(value), ControlKind::Figures);
}

RowPtr Symbol(CString label, Value<CString> id) { return std::make_shared<SymbolRow>(std::move(label), id); }
RowPtr Day(CString label, Value<int> date) { return std::make_shared<DayRow>(std::move(label), date); }
} // namespace setting
