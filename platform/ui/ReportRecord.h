// What a report shows: records, each a row of items. An item knows its value, draws itself and takes the user's input.
#pragma once

#include "ui/Font.h"
#include "ui/Input.h"
#include "ui/ReportColumn.h"
#include "ui/ToolTip.h"

#include <optional>

class CDC;
class CXTPReportControl;
class CXTPReportRecord;
class CXTPReportRecordItem;

// Where something is drawn or happens. It keeps record and column alive, whatever a handler does to the report.
struct ReportCell {
    CXTPReportControl* control = nullptr;
    int row = -1;                             // -1, without record and item: the titles, or below the last row
    std::shared_ptr<CXTPReportRecord> record; // in virtual mode the one that stands for all
    std::shared_ptr<CXTPReportColumn> column;
    CXTPReportRecordItem* item = nullptr;
    CRect rect;
    std::optional<CPoint> point; // of the mouse
    int hit = 0;                 // the command of the button, or the number of the link, that was clicked

    int GetItemIndex() const { return column ? column->itemIndex : -1; }
};

// How a cell is drawn this time.
struct ReportMetrics {
    CString text;
    COLORREF color;
    std::optional<COLORREF> background; // none: the row's
    bool isBold = false;
    unsigned alignment = 0;
    std::optional<CFont> font; // none: the report's
};

// By which rows are sorted: numbers come after texts.
using ReportSortKey = std::pair<std::optional<double>, CString>;

class CXTPReportRecordItem
{
public:
    CXTPReportRecordItem() = default;
    virtual ~CXTPReportRecordItem() = default;

    virtual CString GetCaption() const { return caption_; }
    void SetCaption(CString caption) { caption_ = std::move(caption); } // stands for the value until that changes
    virtual CString GetGroupCaption() const { return GetCaption(); }
    virtual std::optional<double> GetNumber() const { return {}; }
    ReportSortKey GetSortKey() const; // its number, or else its text

    // Changes show after the report's RedrawControl.
    std::optional<COLORREF> textColor;
    std::optional<COLORREF> backgroundColor;
    bool isBold = false;
    bool isEditable = true; // if its column is
    bool isEnabled = true;  // else it is grey too
    bool isLink = false;
    bool hasCheckbox = false;
    bool isChecked = false;
    CString toolTip; // none: the text, where it is cut off
    std::int64_t data = 0;

    CXTPReportRecordItemEditOptions& GetEditOptions(); // its own from now on
    const CXTPReportRecordItemEditOptions& GetEditOptions(const ReportCell& cell) const;
    virtual bool ReactsToUser(const ReportCell& cell) const
    {
        return isEnabled && isEditable && cell.column->isEditable;
    }

    // --- What the report asks.
    virtual void GetItemMetrics(const ReportCell&, ReportMetrics&) {}
    virtual void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics);
    virtual int GetExtraWidth(const ReportCell& cell) const; // what it draws beside its text
    virtual bool ShowsHand(const ReportCell&) const { return isLink; }
    virtual std::optional<ToolTip> GetToolTip(const ReportCell& cell) const;
    virtual int HitTest(const ReportCell&) const { return 0; } // which of its parts; a click begins and ends on one
    virtual void OnClick(const ReportCell& cell);              // without a point it is the space bar
    virtual bool RepeatsClick(const ReportCell&) const { return hasCheckbox; } // a double click is two clicks
    virtual bool OnKeyDown(const ReportCell&, Key) { return false; }
    virtual bool Spin(const ReportCell&, int /*direction*/)
    {
        return false;
    } // by plus and minus; false: it has no steps

    virtual bool TakesText(const ReportCell&) const { return false; }
    // Its key acts on the item, and what is typed with it begins nothing elsewhere.
    virtual bool HasLetter(const CString& /*typed*/) const { return false; }
    virtual CString GetEditText() const { return GetCaption(); }
    // Takes what the user typed, or keeps its value and answers why.
    virtual CString OnEditChanged(const ReportCell&, const CString&) { return {}; }
    virtual std::vector<ReportChoice> GetChoices(const ReportCell& cell) const { return GetEditOptions(cell).choices; }
    virtual bool IsChosen(const ReportChoice& choice) const { return choice.text == GetCaption(); }
    virtual void OnChosen(const ReportCell&, const ReportChoice&) {}
    // What he may enter there has room in its column, or all beside that would move.
    virtual std::vector<CString> ListLongTexts(const ReportCell& cell) const;

protected:
    virtual const CString& GetSortText() const { return caption_; }
    virtual bool HasDropButton(const ReportCell& cell) const;
    virtual void OnDrawCaption(CDC& dc, const ReportCell& cell, const CRect& room, const ReportMetrics& metrics);
    virtual void OnCheckClicked(const ReportCell& cell);
    CRect GetDropButtonRect(const ReportCell& cell) const; // empty without one

    CString caption_;

private:
    std::unique_ptr<CXTPReportRecordItemEditOptions> editOptions_;
};

// With choices it takes nothing but these.
class CXTPReportRecordItemText : public CXTPReportRecordItem
{
public:
    explicit CXTPReportRecordItemText(CString value = {}) { caption_ = std::move(value); }
    const CString& GetValue() const { return caption_; }
    void SetValue(CString value) { caption_ = std::move(value); }

    bool TakesText(const ReportCell& cell) const override { return GetEditOptions(cell).choices.empty(); }
    CString OnEditChanged(const ReportCell& cell, const CString& text) override;
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;
};

class CXTPReportRecordItemNumber : public CXTPReportRecordItem
{
public:
    // Without a format it has the decimals that it needs.
    explicit CXTPReportRecordItemNumber(double value = 0, CString format = {})
        : value_(value), format_(std::move(format))
    {
    }
    double GetValue() const { return value_; }
    void SetValue(double value);
    void SetFormatString(CString format) { format_ = std::move(format); }

    CString GetCaption() const override { return caption_.empty() ? FormatNumber(value_) : caption_; }
    std::optional<double> GetNumber() const override { return value_; }
    bool TakesText(const ReportCell&) const override { return true; }
    CString GetEditText() const override { return FormatNumber(value_); }
    CString OnEditChanged(const ReportCell& cell, const CString& text) override;

protected:
    CString FormatNumber(double value) const;
    virtual CString CheckValue(const ReportCell& cell, double value) const; // why it is refused; empty: it is not
    void OnDrawCaption(CDC& dc, const ReportCell& cell, const CRect& room, const ReportMetrics& metrics) override;

private:
    double value_;
    CString format_;
};

// Sorted by its moment, in seconds since 1970, and shown as its owner wrote that.
class CXTPReportRecordItemDateTime : public CXTPReportRecordItem
{
public:
    CXTPReportRecordItemDateTime(std::int64_t seconds, CString caption) : seconds_(seconds)
    {
        caption_ = std::move(caption);
    }
    std::int64_t GetValue() const { return seconds_; }
    std::optional<double> GetNumber() const override { return static_cast<double>(seconds_); }

private:
    std::int64_t seconds_;
};

// Changes show after the report's Populate; a record that was removed takes no more input until then.
class CXTPReportRecords
{
public:
    using Ptr = std::shared_ptr<CXTPReportRecord>;

    CXTPReportRecords() = default;
    ~CXTPReportRecords() { RemoveAll(); }
    CXTPReportRecords(const CXTPReportRecords&) = delete;
    CXTPReportRecords& operator=(const CXTPReportRecords&) = delete;

    CXTPReportRecord& Add(Ptr record) { return InsertAt(GetCount(), std::move(record)); }
    CXTPReportRecord& InsertAt(int index, Ptr record);
    void RemoveAt(int index);
    void RemoveAll(); // what comes now is another list, for which no place is held

    int GetCount() const { return static_cast<int>(all_.size()); }
    CXTPReportRecord* GetAt(int index) const { return index >= 0 && index < GetCount() ? all_[index].get() : nullptr; }
    int IndexOf(const CXTPReportRecord& record) const; // -1: not here
    const std::vector<Ptr>& GetAll() const { return all_; }

private:
    friend class CXTPReportControl;

    std::vector<Ptr> all_;
    bool isAnotherList_ = false; // since the last Populate
};

class CXTPReportRecord
{
public:
    virtual ~CXTPReportRecord() = default;

    template <class Item, class... Arguments>
    Item& AddItem(Arguments&&... arguments)
    {
        return static_cast<Item&>(*items_.emplace_back(std::make_unique<Item>(std::forward<Arguments>(arguments)...)));
    }
    int GetItemCount() const { return static_cast<int>(items_.size()); }
    // Null where it has none, or one of another class.
    template <class Item = CXTPReportRecordItem>
    Item* GetItem(int index) const
    {
        if (items_.empty()) const_cast<CXTPReportRecord*>(this)->MakeItems(); // they are its own, only late
        return index >= 0 && index < GetItemCount() ? dynamic_cast<Item*>(items_[index].get()) : nullptr;
    }
    std::optional<ReportSortKey> GetSortKey(int index); // of the item there, if it has one

    CXTPReportRecords& GetChilds() { return children_; } // the rows below it, which open and close
    const CXTPReportRecords& GetChilds() const { return children_; }
    bool IsRemoved() const { return isRemoved_; }

    // For each cell that is drawn, before its item is asked. In virtual mode this is where the text comes from.
    virtual void GetItemMetrics(const ReportCell&, ReportMetrics&) {}
    virtual std::optional<COLORREF> GetRowColor(const CXTPReportControl&, int /*row*/) const { return {}; }
    virtual bool IsFiltered() const { return false; } // true: it gets no row

    bool isExpanded = false;
    CString preview; // a second line below its cells, once no row moves by that under his mouse
    std::int64_t data = 0;
    std::optional<ReportSortKey> placedBy; // its key when the report last asked for that
    bool hasPreview = false;               // as the report has made room for it

protected:
    // One of thousands, of which he sees few, has its items made here: all once the first of them is asked for, or one,
    // for another record, where it is only sorted. False: there is none at this index.
    virtual bool MakeItem(CXTPReportRecord& /*record*/, int /*index*/) { return false; }

private:
    friend class CXTPReportRecords;
    void MakeItems();
    void MarkRemoved(bool removed);

    std::vector<std::unique_ptr<CXTPReportRecordItem>> items_;
    CXTPReportRecords children_;
    bool isRemoved_ = false;
};
