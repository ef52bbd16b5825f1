// A page of a pane's settings that is nothing but a table. It lays itself out, and each row reads and writes one value:
//
//     CSettingsPage page_{text::SectorContentPage, {
//         setting::Frame(text::SectorChartKind),
//         setting::Check(text::SectorChartShown, &Data::showChart),
//         setting::Radios(&Data::layout, {{text::SectorChartRight, 1}, {text::SectorChartBelow, 2}}),
//         setting::Check(text::SectorChartRotates, &Data::chartRotate),
//         setting::IfChecked(setting::Number(text::MarketCycleTime, &Data::chartCycleTime, {3, 180})),
//         setting::NextColumn(),
//         setting::Fonts(),
//     }};
//
// A row writes only what the customer changed, so a stored value that it cannot show outlives a look at the page.
#pragma once

#include "panes/ModePropertySheet.h"

#include <functional>

namespace setting
{
// A member of the settings, a pair of their operations, or two functions.
template <class T>
struct Value {
    template <class Settings, class Member>
    Value(Member Settings::*member)
        : get([member](const CModeData& all) { return static_cast<T>(static_cast<const Settings&>(all).*member); }),
          set([member](CModeData& all, const T& value) {
              static_cast<Settings&>(all).*member = static_cast<Member>(value);
          })
    {
    }
    template <class Reader, class Result, class Writer, class Ignored, class Argument>
    Value(Result (Reader::*read)() const, Ignored (Writer::*write)(Argument))
        : get([read](const CModeData& all) { return static_cast<T>((static_cast<const Reader&>(all).*read)()); }),
          set([write](CModeData& all, const T& value) {
              (static_cast<Writer&>(all).*write)(static_cast<std::remove_cvref_t<Argument>>(value));
          })
    {
    }
    Value(std::function<T(const CModeData&)> read, std::function<void(CModeData&, const T&)> write)
        : get(std::move(read)), set(std::move(write))
    {
    }

    std::function<T(const CModeData&)> get;
    std::function<void(CModeData&, const T&)> set;
};

struct Option {
    CString text;
    int value = 0;
};

class Row;
using RowPtr = std::shared_ptr<Row>;

RowPtr Check(CString text, Value<bool> value);
RowPtr Number(CString label, Value<int> value, CDataExchange::Range range, CString unit = {});
// Value and range are whole numbers: 250 with two decimals is shown as 2.50.
RowPtr Decimal(Value<int> value, CDataExchange::Range range, int decimals, CString unit = {});
RowPtr Address(CString label, Value<CString> value);
// Its id, for what the customer types as he does beside the tool bar. What is unknown is refused.
RowPtr Symbol(CString label, Value<CString> id);
RowPtr Day(CString label, Value<int> date);
RowPtr Choice(CString label, Value<int> value, std::vector<Option> options);   // in a box
RowPtr Choice(CString label, Value<int> value, std::vector<Option> (*list)()); // as the market tells when it is shown
RowPtr Radios(Value<int> value, std::vector<Option> options);                  // one below the other
// At least one must be ticked, unless the page may do without. Values that stay keep their order.
RowPtr CheckList(
    Value<std::vector<int>> value, std::vector<Option> options, int visibleRows = 6,
    std::function<bool()> mayBeEmpty = [] { return false; });
RowPtr Note(CString text);

// What all kinds keep in the same way.
RowPtr SymbolList();
RowPtr FontSize();
RowPtr Fonts();    // the size and both faces
RowPtr TextFont(); // for panes that draw all their text alike

RowPtr Frame(CString title);  // around the rows up to the next frame or column
RowPtr NextColumn();          // the rest stands in the right half
RowPtr IfChecked(RowPtr row); // grey, unless the nearest check box above is ticked

class Layout;
} // namespace setting

class CSettingsPage : public CModePropertyPage
{
public:
    CSettingsPage(CString title, std::vector<setting::RowPtr> rows);
    ~CSettingsPage() override;

    bool WindowProc(const Msg& msg) override;

protected:
    const DialogTemplate* FindTemplate() const override;
    void InitControls() override;
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;
    void OnCommand(CommandId id) override;

private:
    void EnableRows();

    std::vector<setting::RowPtr> rows_;
    std::unique_ptr<setting::Layout> layout_;
};
