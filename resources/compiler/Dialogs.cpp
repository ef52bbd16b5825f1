#include "compiler/Dialogs.h"

#include <algorithm>
#include <span>

struct DialogReader::Kind {
    const char* word;
    const char* name;       // in ControlKind
    const char* operatedBy; // the class that operates it
    int border;             // what it takes beside its text
};

const DialogReader::Kind DialogReader::kKinds[] = {
    {"label", "Label", "CStatic", 0},
    {"link", "Link", "CStatic", 0},
    {"picture", "Picture", "CStatic", 0},
    {"line", "Line", "CStatic", 0},
    {"frame", "Frame", "CStatic", 12},
    {"placeholder", "Placeholder", "CWnd", 0},
    {"words", "Edit", "CEdit", 4},
    {"figures", "Figures", "CEdit", 4},
    {"symbol", "Symbol", "CEdit", 4},
    {"number", "Number", "CEdit", 14},
    {"button", "Button", "CButton", 6},
    {"check", "CheckBox", "CButton", 12},
    {"radio", "RadioButton", "CButton", 12},
    {"combo", "ComboBox", "CComboBox", 14},
    {"dropdown", "DropDownList", "CComboBox", 14},
    {"list", "ListBox", "CListBox", 0},
    {"checklist", "CheckListBox", "CCheckListBox", 0},
    {"listview", "ListView", "CListCtrl", 0},
    {"tree", "TreeView", "CTreeCtrl", 0},
    {"tabs", "TabControl", "CTabCtrl", 0},
    {"progress", "ProgressBar", "CProgressCtrl", 0},
    {"slider", "Slider", "CSliderCtrl", 0},
    {"date", "DatePicker", "CDateTimeCtrl", 0},
    {"time", "TimePicker", "CDateTimeCtrl", 0},
};

namespace
{
// The members of ControlStyle and DialogStyle, in the order in which C++ wants them.
constexpr std::string_view kControlStyles[] = {
    "hidden", "disabled", "group",     "noTabStop",  "right",         "center",     "middle",
    "lines",  "readOnly", "password",  "digits",     "defaultButton", "icon",       "menu",
    "sorted", "multiple", "labelEdit", "checkBoxes", "noHeader",      "ownerDrawn",
};
constexpr std::string_view kDialogStyles[] = {"child", "noCaption", "resizable", "minimizeBox", "topmost"};

std::set<CString> TakeStyles(Line& line, std::span<const std::string_view> known)
{
    std::set<CString> styles;
    while (!line.IsAtEnd() && !line.TakeIf("items")) {
        const CString word = line.TakeWord();
        if (std::ranges::find(known, word) == known.end()) throw Mistake{Format("there is no style '%s' here", word)};
        styles.insert(word);
    }
    return styles;
}

CString WriteStyles(const std::set<CString>& styles, std::span<const std::string_view> known)
{
    CString members;
    for (const auto word : known)
        if (styles.contains(CString(word))) members += Format("%s.%s = true", members.empty() ? "" : ", ", word);
    return "{" + members + "}";
}

constexpr int kLineHeight = 12; // letters are 8 high, but Chinese ones need air

// A letter of 4 by 8 units is 6 by 12 pixels.
int ToPixels(int units) { return (units * 3 + 1) / 2; }
} // namespace

const DialogReader::Kind& DialogReader::FindKind(const CString& word)
{
    const auto kind = std::ranges::find(kKinds, word, &Kind::word);
    if (kind == std::end(kKinds)) throw Mistake{Format("there is no control '%s'", word)};
    return *kind;
}

void DialogReader::ReadLine(Line& line)
{
    if (line.GetIndent() == 0) return BeginDialog(line);
    if (!dialog_) throw Mistake{"this belongs to no dialog"};
    const Control control = ReadControl(line);
    CheckRoom(control);
    CheckPlace(control, *dialog_);
    if (control.name == dialog_->name) throw Mistake{"a control cannot have the name of its dialog"};
    if (control.id != 0) dialog_->controlNames.Add(control.id, control.name, line.GetPlace());
    dialog_->controls.push_back(control);
}

void DialogReader::BeginDialog(Line& line)
{
    dialog_ = nullptr;
    if (!line.TakeIf("dialog")) throw Mistake{"expected a dialog"};
    const int id = line.TakeId();
    const CString name = line.TakeName();
    Dialog dialog{.name = name, .title = line.TakeText()};
    dialog.size = line.TakeSize();
    dialog.styles = TakeStyles(line, kDialogStyles);
    names_.Add(id, name, line.GetPlace());
    dialog_ = &(dialogs_[id] = std::move(dialog));
}

DialogReader::Control DialogReader::ReadControl(Line& line)
{
    Control control{.place = line.GetPlace()};
    if (line.StartsWithDigit()) {
        control.id = line.TakeId();
        control.name = line.TakeName();
        if (control.name == "Id") throw Mistake{"Id is the dialog itself"};
    }
    control.kind = &FindKind(line.TakeWord());
    control.left = line.TakeNumber(0, 1000);
    control.top = line.TakeNumber(0, 1000);
    control.width = line.TakeNumber(1, 1000);
    control.height = line.TakeNumber(1, 1000);
    if (line.StartsWithText()) control.text = line.TakeText();
    control.styles = TakeStyles(line, kControlStyles);
    while (!line.IsAtEnd())
        control.items.push_back(line.TakeText());
    return control;
}

// A text that its control cuts off helps nobody.
void DialogReader::CheckRoom(const Control& control)
{
    if (control.Has("icon") || control.Has("lines") || control.Has("hidden")) return;
    const int width = control.width - control.kind->border;
    int rows = 0;
    for (std::string_view rest = control.text; !rest.empty();) {
        const auto row = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(row.size() + 1, rest.size()));
        const int length = 4 * (MbLength(row) - static_cast<int>(std::ranges::count(row, '&')));
        rows += std::max(1, (length + width - 1) / std::max(width, 1));
    }
    const int places = control.kind->border == 0 ? control.height / kLineHeight : 1;
    if (rows > std::max(places, 1)) throw Mistake{Format("'%s' is cut off", control.text)};
}

bool DialogReader::Control::Overlaps(const Control& other) const
{
    return left < other.left + other.width && other.left < left + width && top < other.top + other.height &&
           other.top < top + height;
}

void DialogReader::CheckPlace(const Control& control, const Dialog& dialog)
{
    const auto isFrame = [](const Control& one) { return one.kind->word == std::string_view("frame"); };
    const auto takesPlace = [&](const Control& one) { return !one.Has("hidden") && !isFrame(one); };
    if (isFrame(control))
        for (const Control& other : dialog.controls)
            if (control.Overlaps(other)) throw Mistake{"a frame comes before what it holds"};
    if (!takesPlace(control)) return;
    if (control.left + control.width > dialog.size.cx || control.top + control.height > dialog.size.cy)
        throw Mistake{"the control does not fit into the dialog"};
    for (const Control& other : dialog.controls)
        if (takesPlace(other) && control.Overlaps(other))
            throw Mistake{Format("the control covers the one at %s", other.place)};
}

// Radio buttons in a row are a group; the word is only needed where one group follows another.
bool DialogReader::BeginsGroup(const std::vector<Control>& controls, std::size_t index)
{
    const auto isRadio = [&](std::size_t i) { return controls[i].kind->word == std::string_view("radio"); };
    return controls[index].Has("group") || index == 0 || isRadio(index) != isRadio(index - 1);
}

CString DialogReader::TakeIds()
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n\n";
    std::set<CString> classes;
    for (const Kind& kind : kKinds)
        classes.insert(kind.operatedBy);
    for (const CString& name : classes)
        header += Format("class %s;\n", name);
    header += "\nnamespace dialog\n{\n";
    for (const auto& [id, dialog] : dialogs_) {
        if (!IsNew("dialog", dialog.name)) continue;
        header += Format("struct %s {\n    static constexpr DialogId Id{%d};\n", dialog.name, id);
        for (const Control& control : dialog.controls)
            if (control.id != 0)
                header += Format("    static constexpr ControlId<%s> %s{%d}; // %s\n",
                                 control.kind->operatedBy,
                                 control.name,
                                 control.id,
                                 Quote(control.text));
        header += "};\n\n";
    }
    return header + "} // namespace dialog\n";
}

CString DialogReader::WriteControl(const std::vector<Control>& controls, std::size_t index, const CString& items)
{
    const Control& control = controls[index];
    std::set<CString> styles = control.styles;
    if (BeginsGroup(controls, index)) styles.insert("group");
    return Format("    {ControlKind::%s, %d, {%d, %d, %d, %d}, %s, %s, {%s}},\n",
                  control.kind->name,
                  control.id,
                  ToPixels(control.left),
                  ToPixels(control.top),
                  ToPixels(control.left + control.width),
                  ToPixels(control.top + control.height),
                  Quote(control.text),
                  WriteStyles(styles, kControlStyles),
                  items);
}

CString DialogReader::WriteTable() const
{
    CString tables;
    CString dialogs = "constexpr DialogTemplate kDialogs[] = {\n";
    for (const auto& [id, dialog] : dialogs_) {
        const CString table = "kDialog" + dialog.name;
        CString controls;
        for (std::size_t i = 0; i < dialog.controls.size(); ++i) {
            CString items;
            if (!dialog.controls[i].items.empty()) {
                items = Format("%s_%d", table, i);
                tables += Format("constexpr std::string_view %s[] = {\n", items);
                for (const CString& item : dialog.controls[i].items)
                    tables += Format("    %s,\n", Quote(item));
                tables += "};\n";
            }
            controls += WriteControl(dialog.controls, i, items);
        }
        if (!controls.empty()) tables += Format("constexpr ControlTemplate %s[] = {\n%s};\n", table, controls);
        dialogs += Format("    {%d, %s, {%d, %d}, %s, {%s}},\n",
                          id,
                          Quote(dialog.title),
                          ToPixels(dialog.size.cx),
                          ToPixels(dialog.size.cy),
                          WriteStyles(dialog.styles, kDialogStyles),
                          controls.empty() ? CString() : table);
    }
    return tables + dialogs + "};\n";
}
