// The inside of a page that is made of a table: its rows, and where their controls stand.
#pragma once

#include "panes/SettingsPage.h"

#include <deque>

namespace setting
{
// Hands out places from the top down, and becomes the page's template.
class Layout
{
public:
    static constexpr int kLineHeight = 21;

    Layout(CString title, int columns);

    void BeginRow(bool isIndented);
    void BeginFrame(const CString& title);
    void NextColumn();
    void Finish();

    CRect TakeLine(int height = kLineHeight);
    CRect TakeLabelledLine(const CString& label);                           // what the label leaves of it
    int Add(ControlKind kind, const CRect& rect, const CString& text = {}); // its id

    int GetNextId() const;
    const DialogTemplate& GetTemplate() const { return dialog_; }

private:
    void EndFrame();
    CRect GetColumn() const;

    const int columns_;
    int column_ = 0;
    int top_ = 0;
    int indent_ = 0;
    bool beginsGroup_ = false;
    std::optional<std::size_t> frame_; // the control that is still open at its bottom
    std::deque<CString> texts_;        // the template only points at them
    std::vector<ControlTemplate> controls_;
    DialogTemplate dialog_;
};

class Row
{
public:
    virtual ~Row() = default;

    virtual void Place(Layout& layout, CDialog& page) = 0;
    virtual void Fill() {}
    virtual void Read(const CModeData&) {}
    virtual void Exchange(CDataExchange&) {}
    virtual void Write(CModeData&) {}
    virtual void OnChosen(int /*control*/) {}
    virtual std::optional<bool> GetCheck() const { return {}; }
    virtual bool BeginsColumn() const { return false; }

    bool needsCheck = false;
    CommandRange ids{}; // of its controls
};

// A row that shows one value.
template <class T>
class ValueRow : public Row
{
public:
    ValueRow(CString label, Value<T> value) : label_(std::move(label)), value_(std::move(value)) {}

    void Read(const CModeData& settings) override { shown_ = read_ = value_.get(settings); }
    void Write(CModeData& settings) override
    {
        if (IsChanged()) value_.set(settings, read_ = shown_);
    }

protected:
    bool IsChanged() const { return shown_ != read_; }

    const CString label_;
    T shown_{};

private:
    const Value<T> value_;
    T read_{};
};
} // namespace setting
