/*
 * Builds the rows of a settings page: the functions at the end hand out shared rows, whose classes
 * stay hidden in the unnamed namespace. Place has to run first, as it adds the controls to the
 * Layout and creates the box objects or ids that Fill, Exchange, Read and Write then use. Rows
 * derived from ValueRow work on shown_, which Exchange moves to and from the controls. The rows
 * for symbol lists and fonts talk to CModeData directly in Read and Write instead. Where options
 * are offered, the position of an item in its control is its index in options_, so both have to be
 * filled in the same order.
 */
#include "panes/SettingsLayout.h"

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "draw/Fonts.h"
#include "kyUI/SpinBox.h"
#include "model/ModeData.h"
#include "panes/SymbolListPicker.h"
#include "resources/texts/Controls.h"

namespace setting
{
namespace
{
constexpr int kCheckHeight = 18;
constexpr int kNumberWidth = 60;

// The width is fixed, whatever the room offers: a room from 100 to 300 gives 100 to 160.
CRect CutToNumber(const CRect& room) { return {room.left, room.top, room.left + kNumberWidth, room.bottom}; }

// The layout knows the control only by its id; the object that drives it belongs to the caller.
// Box may be any class that can be built from a page and the id of a combo box.
template <class Box>
std::unique_ptr<Box> AddBox(Layout& layout, CDialog& page, const CRect& rect)
{
    return std::make_unique<Box>(&page, ControlId<CComboBox>{layout.Add(ControlKind::DropDownList, rect)});
}

// With its unit behind it.
ControlId<CEdit> AddNumber(Layout& layout, CRect room, const CString& unit)
{
    const int id = layout.Add(ControlKind::Number, CutToNumber(room));
    // With a room from 100 to 300 the field takes 100 to 160 and the unit starts at 164. The room
    // is a copy, so the caller's rectangle stays as it was.
    room.left += kNumberWidth + 4;
    if (!unit.empty()) layout.Add(ControlKind::Label, room, unit);
    return {id};
}

class CheckRow : public ValueRow<bool>
{
public:
    using ValueRow::ValueRow;

    void Place(Layout& layout, CDialog& page) override
    {
        id_ = {layout.Add(ControlKind::CheckBox, layout.TakeLine(kCheckHeight), label_)};
        page_ = &page;
    }
    void Exchange(CDataExchange& dx) override { dx(id_, shown_); }
    // Asks the control and not shown_, so the answer is right even before a save has moved the
    // tick into shown_. Needs page_, thus Place first.
    std::optional<bool> GetCheck() const override { return page_->GetDlgItem(id_)->GetCheck(); }

private:
    CDialog* page_ = nullptr;
    ControlId<CButton> id_{};
};

class NumberRow : public ValueRow<int>
{
public:
    NumberRow(CString label, Value<int> value, CDataExchange::Range range, CString unit)
        : ValueRow(std::move(label), std::move(value)), range_(range), unit_(std::move(unit))
    {
    }

    void Place(Layout& layout, CDialog& page) override
    {
        id_ = AddNumber(layout, layout.TakeLabelledLine(label_), unit_);
        page_ = &page;
    }
    // What is grey cannot be mended, so it is not refused either.
    void Exchange(CDataExchange& dx) override
    {
        // Loading fills the field in any case. Saving passes over a disabled field altogether:
        // range_ is not applied, and shown_ keeps the value it had.
        if (!dx.IsSaving() || page_->GetDlgItem(id_)->IsWindowEnabled()) dx(id_, shown_, range_);
    }

private:
    const CDataExchange::Range range_;
    const CString unit_;
    CDialog* page_ = nullptr;
    ControlId<CEdit> id_{};
};

class DecimalRow : public ValueRow<int>
{
public:
    // The label is empty, yet Place still takes a labelled line for it, as NumberRow does.
    DecimalRow(Value<int> value, CDataExchange::Range range, int decimals, CString unit)
        : ValueRow({}, std::move(value)), range_(range), decimals_(decimals), unit_(std::move(unit))
    {
    }

    void Place(Layout& layout, CDialog& page) override
    {
        // The spin box is built around the number field, so the field's id has to come from
        // AddNumber first.
        box_ = std::make_unique<CKYSpinBox>(&page, AddNumber(layout, layout.TakeLabelledLine(label_), unit_));
    }
    void Exchange(CDataExchange& dx) override { DDX_SpinBox(dx, *box_, shown_, range_, decimals_); }

private:
    const CDataExchange::Range range_;
    const int decimals_;
    const CString unit_;
    std::unique_ptr<CKYSpinBox> box_;
};

// One of several options, whichever control offers them.
class OptionRow : public ValueRow<int>
{
public:
    OptionRow(CString label, Value<int> value, std::vector<Option> options)
        : ValueRow(std::move(label), std::move(value)), options_(std::move(options))
    {
    }

protected:
    // Translates between the value that is stored and the place that the control knows. With the
    // values 5, 10 and 30 and shown_ at 10, place is 1; if the customer picks the third option, dx
    // sets place to 2 and shown_ becomes 30. If two options share a value, the first one is shown
    // for it.
    template <class Control>
    void ExchangePlace(CDataExchange& dx, ControlId<Control> id)
    {
        const auto found = std::ranges::find(options_, shown_, &Option::value);
        // A stored value that is not among the options becomes -1, which means no selection.
        int place = found == options_.end() ? -1 : static_cast<int>(found - options_.begin());
        dx(id, place);
        // While nothing is selected, shown_ is left alone, so a value that the options lack
        // survives a save.
        if (place >= 0) shown_ = options_[place].value;
    }

    // In the order of the items or radio buttons, because a place is used as an index here. Not
    // const, since ListedChoiceRow replaces it in Fill.
    std::vector<Option> options_;
};

class ChoiceRow : public OptionRow
{
public:
    using OptionRow::OptionRow;

    void Place(Layout& layout, CDialog& page) override
    {
        box_ = AddBox<CComboBox>(layout, page, layout.TakeLabelledLine(label_));
    }
    void Fill() override
    {
        // Adds without clearing, so it counts on an empty box; item 0 then stands for options_[0].
        for (const Option& option : options_)
            box_->AddString(option.text);
    }
    // Place adds the box after the labelled line has been taken, so the row's last id is the box.
    void Exchange(CDataExchange& dx) override { ExchangePlace(dx, ControlId<CComboBox>{ids.last}); }

private:
    std::unique_ptr<CComboBox> box_;
};

// The market may answer later, so it is asked now already.
class ListedChoiceRow : public ChoiceRow
{
public:
    // The list is asked here for the base class and once more in Fill, which is why the function
    // itself is kept.
    ListedChoiceRow(CString label, Value<int> value, std::vector<Option> (*list)())
        : ChoiceRow(std::move(label), std::move(value), list()), list_(list)
    {
    }
    void Fill() override
    {
        // Has to come before the base class fills the box: items from a newer answer than options_
        // would be translated into the wrong values.
        options_ = list_();
        ChoiceRow::Fill();
    }

private:
    std::vector<Option> (*const list_)();
};

class RadiosRow : public OptionRow
{
public:
    using OptionRow::OptionRow;

    void Place(Layout& layout, CDialog&) override
    {
        for (const Option& option : options_)
            layout.Add(ControlKind::RadioButton, layout.TakeLine(kCheckHeight), option.text);
    }
    // The first button stands for the whole group, and the place counts from it: the third button
    // is 2. The buttons must therefore be added one after the other, in the order of options_.
    void Exchange(CDataExchange& dx) override { ExchangePlace(dx, ControlId<CButton>{ids.first}); }
};

// Edits a set of values as ticks. The stored order is kept, and so are values for which there is
// no row.
class CheckListRow : public ValueRow<std::vector<int>>
{
public:
    CheckListRow(Value<std::vector<int>> value, std::vector<Option> options, int rows, std::function<bool()> mayBeEmpty)
        : ValueRow({}, std::move(value)), options_(std::move(options)), rows_(rows), mayBeEmpty_(std::move(mayBeEmpty))
    {
    }

    void Place(Layout& layout, CDialog& page) override
    {
        // Five rows give 5 * 18 + 4 = 94 in height; what exceeds them has to be scrolled to.
        const int id = layout.Add(ControlKind::CheckListBox, layout.TakeLine(rows_ * kCheckHeight + 4));
        list_ = std::make_unique<CCheckListBox>(&page, ControlId<CCheckListBox>{id});
    }
    void Fill() override
    {
        for (const Option& option : options_)
            list_->AddString(option.text);
    }
    void Exchange(CDataExchange& dx) override
    {
        bool isAnyTicked = false;
        for (int row = 0; row < list_->GetCount(); ++row) {
            isAnyTicked |= list_->GetCheck(row);
            // Relies on Fill having added one item per option, in the same order.
            const int value = options_[row].value;
            const bool isThere = std::ranges::count(shown_, value) > 0;
            // Loading only sets ticks; saving changes shown_ in place. With options 3, 5, 7 and
            // shown_ {7, 3}, taking the tick from 3 and giving one to 5 leads to {7} and then {7,
            // 5}; 7 stays where it was.
            if (!dx.IsSaving()) list_->SetCheck(row, isThere);
            else if (!list_->GetCheck(row)) std::erase(shown_, value);
            else if (!isThere) shown_.push_back(value);
        }
        // Counts ticks and not shown_, which may still hold values without a row. mayBeEmpty_ is
        // asked at the moment of saving, so it can depend on other settings, and it must hold a
        // function, since calling an empty one throws.
        if (dx.IsSaving() && !isAnyTicked && list_->IsWindowEnabled() && !mayBeEmpty_())
            dx.Refuse(ids.first, text::TickAtLeastOne);
    }

private:
    const std::vector<Option> options_;
    const int rows_;
    const std::function<bool()> mayBeEmpty_;
    std::unique_ptr<CCheckListBox> list_;
};

class SymbolListRow : public Row
{
public:
    void Place(Layout& layout, CDialog& page) override
    {
        categories_ = AddBox<CComboBox>(layout, page, layout.TakeLabelledLine(text::ListCategoryLabel));
        lists_ = AddBox<CComboBox>(layout, page, layout.TakeLabelledLine(text::ListLabel));
    }
    // Attaching leaves both boxes empty; Read then names the kind of pane and so fills them.
    void Fill() override { picker_.Attach(*categories_, *lists_); }
    void Read(const CModeData& settings) override { picker_.SelectListID(settings.GetMode(), settings.GetListID()); }
    void Write(CModeData& settings) override
    {
        const std::optional<CListID> list = picker_.GetSelection();
        // Without a selection the stored list stays, and the same list is not set again. Settings
        // that name no list yet take whatever is selected.
        if (list && (!settings.GetListID() || *list != *settings.GetListID())) settings.SetListID(*list);
    }
    void OnChosen(int control) override
    {
        // A choice in the other box needs no answer, because Write asks the picker for the
        // selection.
        if (control == categories_->GetDlgCtrlID()) picker_.OnCategoryChanged();
    }

private:
    std::unique_ptr<CComboBox> categories_;
    std::unique_ptr<CComboBox> lists_;
    // Declared after the boxes it drives, so it is destroyed before them.
    CSymbolListPicker picker_;
};

class FontSizeRow : public Row
{
public:
    void Place(Layout& layout, CDialog& page) override
    {
        sizes_ = AddBox<CFontSizeCombo>(layout, page, CutToNumber(layout.TakeLabelledLine(text::FontSizeLabel)));
    }
    void Fill() override { sizes_->Fill(); }
    void Read(const CModeData& settings) override { sizes_->SelectSize(settings.fontSize); }
    void Write(CModeData& settings) override { settings.fontSize = sizes_->GetSelectedSize(); }

private:
    std::unique_ptr<CFontSizeCombo> sizes_;
};

class FontsRow : public FontSizeRow
{
public:
    explicit FontsRow(bool hasDigits) : hasDigits_(hasDigits) {}
    void Place(Layout& layout, CDialog& page) override
    {
        FontSizeRow::Place(layout, page);
        Add(layout, page, text::TextFaceLabel, &CModeData::textFont);
        if (hasDigits_) Add(layout, page, text::DigitFaceLabel, &CModeData::digitFont);
    }
    void Fill() override
    {
        FontSizeRow::Fill();
        for (const auto& [box, face] : boxes_)
            box->Fill();
    }
    void Read(const CModeData& settings) override
    {
        FontSizeRow::Read(settings);
        // An empty face stands for the default one, here as well as in Write.
        for (const auto& [box, face] : boxes_)
            box->SelectFace(settings.useDefaultFaces ? CString() : settings.*face);
    }
    void Write(CModeData& settings) override
    {
        FontSizeRow::Write(settings);
        const auto isDefault = [](const Box& box) { return box.first->GetFace().empty(); };
        // Nobody has chosen a face, so the stored ones and the flag stay. If only the text face is
        // chosen, the flag is cleared below, and the digit face is stored as empty.
        if (settings.useDefaultFaces && std::ranges::all_of(boxes_, isDefault)) return;
        for (const auto& [box, face] : boxes_)
            settings.*face = box->GetFace();
        settings.useDefaultFaces = false;
    }

private:
    using Box = std::pair<std::unique_ptr<CFontFaceCombo>, CString CModeData::*>;
    void Add(Layout& layout, CDialog& page, TextId label, CString CModeData::*face)
    {
        boxes_.emplace_back(AddBox<CFontFaceCombo>(layout, page, layout.TakeLabelledLine(label)), face);
    }

    const bool hasDigits_;
    // Pairs a box with the member of CModeData that it edits, so Read and Write need no case for
    // the digits. Without hasDigits_ there is one pair, and digitFont is not touched.
    std::vector<Box> boxes_;
};

class NoteRow : public Row
{
public:
    explicit NoteRow(CString text) : text_(std::move(text)) {}
    void Place(Layout& layout, CDialog&) override { layout.Add(ControlKind::Label, layout.TakeLine(), text_); }

private:
    const CString text_;
};

class FrameRow : public Row
{
public:
    explicit FrameRow(CString title) : title_(std::move(title)) {}
    void Place(Layout& layout, CDialog&) override { layout.BeginFrame(title_); }

private:
    const CString title_;
};

// Adds no control. BeginsColumn lets whoever goes through the rows recognise the break without
// placing it.
class ColumnRow : public Row
{
public:
    void Place(Layout& layout, CDialog&) override { layout.NextColumn(); }
    bool BeginsColumn() const override { return true; }
};
} // namespace

RowPtr Check(CString text, Value<bool> value) { return std::make_shared<CheckRow>(std::move(text), std::move(value)); }

RowPtr Number(CString label, Value<int> value, CDataExchange::Range range, CString unit)
{
    return std::make_shared<NumberRow>(std::move(label), std::move(value), range, std::move(unit));
}

RowPtr Decimal(Value<int> value, CDataExchange::Range range, int decimals, CString unit)
{
    return std::make_shared<DecimalRow>(std::move(value), range, decimals, std::move(unit));
}

RowPtr Choice(CString label, Value<int> value, std::vector<Option> options)
{
    return std::make_shared<ChoiceRow>(std::move(label), std::move(value), std::move(options));
}

// Takes a plain function, so a lambda given here must not capture anything. Use it where the
// options can change between building the row and filling it; the other overload fixes them at
// once.
RowPtr Choice(CString label, Value<int> value, std::vector<Option> (*list)())
{
    return std::make_shared<ListedChoiceRow>(std::move(label), std::move(value), list);
}

RowPtr Radios(Value<int> value, std::vector<Option> options)
{
    return std::make_shared<RadiosRow>(CString(), std::move(value), std::move(options));
}

RowPtr CheckList(Value<std::vector<int>> value, std::vector<Option> options, int visibleRows,
                 std::function<bool()> mayBeEmpty)
{
    return std::make_shared<CheckListRow>(std::move(value), std::move(options), visibleRows, std::move(mayBeEmpty));
}

RowPtr Note(CString text) { return std::make_shared<NoteRow>(std::move(text)); }
RowPtr SymbolList() { return std::make_shared<SymbolListRow>(); }
RowPtr FontSize() { return std::make_shared<FontSizeRow>(); }
RowPtr Fonts() { return std::make_shared<FontsRow>(true); }
RowPtr TextFont() { return std::make_shared<FontsRow>(false); }
RowPtr Frame(CString title) { return std::make_shared<FrameRow>(std::move(title)); }
RowPtr NextColumn() { return std::make_shared<ColumnRow>(); }

// Marks the row it is given and hands back the same object, not a copy, so it can be wrapped
// around one of the calls above. The row must not be null.
RowPtr IfChecked(RowPtr row)
{
    row->needsCheck = true;
    return row;
}
} // namespace setting
