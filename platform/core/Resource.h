// What a language library holds, and the look-up by id that the whole program shares.
#pragma once

#include "core/Geometry.h"
#include "core/Ids.h"
#include "core/Library.h"
#include "core/Text.h"

#include <algorithm>
#include <span>
#include <string_view>

struct TextResource {
    int id;
    std::string_view text;
};

// An item is a command, a sub-menu (which may have a command as its name) or, without both, a separator.
struct MenuItemTemplate {
    std::string_view caption;
    int command;
    bool isPopup;
    std::span<const MenuItemTemplate> items;
};

// A pop-up's items stand here at once, without a menu bar around them.
struct MenuTemplate {
    int id;
    std::span<const MenuItemTemplate> items;
};

// Its title is the text of the same id.
struct ToolBarTemplate {
    int id;
    CSize imageSize;
    std::span<const int> buttons; // commands; 0 is a separator
};

struct Accelerator {
    int key; // virtual-key code
    bool control;
    bool shift;
    bool alt;
    int command;
};

struct AcceleratorTable {
    int id;
    std::span<const Accelerator> keys;
};

enum class ControlKind {
    Label,
    Link,        // a label that can be clicked
    Picture,     // shows the icon or bitmap that the program gives it
    Line,        // separates areas
    Frame,       // a titled frame around other controls
    Placeholder, // measured and replaced by a window that the program makes
    Edit,        // for words
    Figures,     // an edit for figures, codes, addresses and passwords: no input method gets in
    Symbol,      // an edit for a code, which keeps input methods out until he clicks into it to write a name
    Number,      // an edit with arrows
    Button,
    CheckBox,
    RadioButton,
    ComboBox,     // a list with an edit for figures
    DropDownList, // a list without one
    ListBox,
    CheckListBox,
    ListView,
    TreeView,
    TabControl,
    ProgressBar,
    Slider,
    DatePicker,
    TimePicker,
};

// What differs from a control's plain form.
struct ControlStyle {
    bool hidden : 1 = false;
    bool disabled : 1 = false;
    bool group : 1 = false; // the arrow keys stay between this control and the next one that begins a group
    bool noTabStop : 1 = false;
    bool right : 1 = false; // its text, which else begins at the left
    bool center : 1 = false;
    bool middle : 1 = false;   // a label's text, from top to bottom
    bool lines : 1 = false;    // an edit of several lines, which scrolls
    bool readOnly : 1 = false; // an edit that only shows
    bool password : 1 = false;
    bool digits : 1 = false;
    bool defaultButton : 1 = false; // Enter presses it
    bool icon : 1 = false;          // a button with a picture, which the program gives it; its text is the tip
    bool menu : 1 = false;          // a button that opens a menu
    bool sorted : 1 = false;
    bool multiple : 1 = false;   // several rows can be selected
    bool labelEdit : 1 = false;  // the names of its items can be edited
    bool checkBoxes : 1 = false; // in a list view or a tree
    bool noHeader : 1 = false;
    bool ownerDrawn : 1 = false;
};

struct ControlTemplate {
    ControlKind kind;
    int id;     // 0 when the program does not speak to it
    CRect rect; // in pixels, as all measures here
    std::string_view text;
    ControlStyle style;
    std::span<const std::string_view> items; // what a list holds from the start
};

struct DialogStyle {
    bool child : 1 = false;     // a page or bar inside another window, without border and caption
    bool noCaption : 1 = false; // a window of its own with nothing but a border
    bool resizable : 1 = false;
    bool minimizeBox : 1 = false;
    bool topmost : 1 = false;
};

// The controls are in the order of the Tab key.
struct DialogTemplate {
    int id;
    std::string_view title;
    CSize size; // without border and caption
    DialogStyle style;
    std::span<const ControlTemplate> controls;
};

// Pictures side by side, all of one size, in a PNG file with smooth edges: no color of it is a mask.
struct PictureResource {
    int id;
    CSize imageSize;
    CPoint hotSpot; // of a cursor
    std::string_view file;
};

struct FileResource {
    FileId id;
    std::string_view content;
};

// What a language library exports under kResourcesExport; its lists, but for the files, are in the order of their ids.
struct Resources {
    std::span<const TextResource> texts;
    std::span<const MenuTemplate> menus;
    std::span<const ToolBarTemplate> toolBars;
    std::span<const AcceleratorTable> accelerators;
    std::span<const DialogTemplate> dialogs;
    std::span<const PictureResource> commandPictures; // 16 x 16, by command
    std::span<const PictureResource> bitmaps;
    std::span<const PictureResource> icons;
    std::span<const PictureResource> cursors;
    std::span<const FileResource> files;
};
inline constexpr const char* kResourcesExport = "LibraryResources";

// Makes this library the first that every look-up asks. False, and nothing changes, when it holds no resources.
bool SetResourceHandle(HINSTANCE library);

// A constant of this type beside a library's resources has the look-ups ask them too, after the first library.
class LinkResources
{
public:
    explicit LinkResources(const Resources& resources);
};

// The same for what the program file itself holds; it answers only as long as no library is set.
class LinkProgramResources
{
public:
    explicit LinkProgramResources(const Resources& resources);
};

// Empty when no library has a text for the id.
CString LoadString(int id);

// Null when there is none.
const MenuTemplate* FindResource(MenuId id);
const ToolBarTemplate* FindResource(ToolBarId id);
const AcceleratorTable* FindResource(AcceleratorsId id);
const DialogTemplate* FindResource(DialogId id);
const PictureResource* FindResource(CommandId id); // its picture in menus and on bars
const PictureResource* FindResource(BitmapId id);
const PictureResource* FindResource(IconId id);
const PictureResource* FindResource(CursorId id);
const FileResource* FindResource(FileId id); // letter case is ignored

// In a list of one library. Only the lower 16 bits of an id count.
template <class Resource>
const Resource* FindIn(std::span<const Resource> list, int id)
{
    const auto found = std::ranges::lower_bound(list, id & 0xFFFF, {}, &Resource::id);
    return found != list.end() && found->id == (id & 0xFFFF) ? &*found : nullptr;
}
const FileResource* FindIn(std::span<const FileResource> list, FileId id);
