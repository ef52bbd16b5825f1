/*
 * Reads menus, shared item lists, tool bars and key tables, and writes them as constant C++ tables
 * and named ids. A line without indent opens a block, and block_ then decides which method takes
 * the indented lines below it. Items nest to any depth: levels_ is the stack of item lists that
 * are open at the moment. Commands are looked up by name while reading, so only their numbers
 * reach the tables. TakeIds and WriteTable work from the finished maps, in the order of the ids.
 */
#include "compiler/Menus.h"

#include <algorithm>

namespace
{
// Virtual-key codes by the names that the files use; letters and digits are their own codes.
const std::map<CString, int> kKeys = {
    {"Tab", 9},    {"Enter", 13},  {"Escape", 27}, {"Space", 32}, {"PageUp", 33}, {"PageDown", 34}, {"End", 35},
    {"Home", 36},  {"Left", 37},   {"Up", 38},     {"Right", 39}, {"Down", 40},   {"Insert", 45},   {"Delete", 46},
    {"Plus", 107}, {"Minus", 109}, {"F1", 112},    {"F2", 113},   {"F3", 114},    {"F4", 115},      {"F5", 116},
    {"F6", 117},   {"F7", 118},    {"F8", 119},    {"F9", 120},   {"F10", 121},   {"F11", 122},     {"F12", 123},
};

// A single letter or digit gives its character code, so "Z" becomes 90; longer names must stand in
// kKeys. The cast is needed because isalnum is undefined for negative characters.
int ToKey(const CString& name)
{
    if (name.size() == 1 && std::isalnum(static_cast<unsigned char>(name[0]))) return name[0];
    const auto key = kKeys.find(name);
    if (key == kKeys.end()) throw Mistake{Format("there is no key '%s'", name)};
    return key->second;
}

// Removes the prefix from the text itself, so that the next call sees only what remains.
bool TakePrefix(CString& text, std::string_view prefix)
{
    if (!text.starts_with(prefix)) return false;
    text.erase(0, prefix.size());
    return true;
}

const char* ToCode(bool value) { return value ? "true" : "false"; }
} // namespace

void MenuReader::ReadLine(Line& line)
{
    if (line.GetIndent() == 0) return BeginBlock(line);
    switch (block_) {
    case Block::Menu: return ReadItem(line);
    case Block::ToolBar: return ReadButton(line);
    case Block::Keys: return ReadKey(line);
    case Block::None: throw Mistake{"this belongs to no menu, tool bar or keys"};
    }
}

void MenuReader::BeginBlock(Line& line)
{
    // The old block is closed before anything here can throw, so lines below a faulty heading are
    // refused instead of landing in the block before it.
    block_ = Block::None;
    levels_.clear();
    if (line.TakeIf("items")) {
        const CString name = line.TakeName();
        line.ExpectEnd();
        // Asked before lists_[name] below, which would silently open the earlier list again and
        // add to it.
        if (lists_.contains(name)) throw Mistake{Format("the name %s is already taken", name)};
        levels_ = {{0, &lists_[name]}};
        block_ = Block::Menu;
        return;
    }
    const CString kind = line.TakeWord();
    id_ = line.TakeId();
    const CString name = line.TakeName();
    if (kind == "menu") {
        menuNames_.Add(id_, name, line.GetPlace());
        // The level points into the map, whose entries keep their address when other menus are
        // added.
        levels_ = {{0, &(menus_[id_] = {.name = name}).items}};
        block_ = Block::Menu;
    } else if (kind == "toolbar") {
        barNames_.Add(id_, name, line.GetPlace());
        if (line.StartsWithText()) texts_.Add(id_, line.TakeText(), line.GetPlace());
        bars_[id_] = {.name = name, .size = line.TakeSize()};
        block_ = Block::ToolBar;
    } else if (kind == "keys") {
        keyNames_.Add(id_, name, line.GetPlace());
        keys_[id_] = {.name = name};
        block_ = Block::Keys;
    } else {
        throw Mistake{Format("expected menu, items, toolbar or keys, not '%s'", kind)};
    }
    line.ExpectEnd();
}

// The items among which a line of this indent stands.
std::vector<MenuReader::Item>& MenuReader::FindItems(int indent)
{
    while (indent <= levels_.back().owner)
        levels_.pop_back();
    Level& level = levels_.back();
    if (level.items->empty()) level.indent = indent;
    if (indent != level.indent) throw Mistake{"this line is not indented like those above it"};
    return *level.items;
}

void MenuReader::ReadItem(Line& line)
{
    std::vector<Item>& items = FindItems(line.GetIndent());
    if (line.TakeIf("with")) {
        const CString name = line.TakeName();
        const auto list = lists_.find(name);
        if (list == lists_.end()) throw Mistake{Format("there are no items %s above", name)};
        // The items are copied with their sub-menus as they stand now; lines added to the list
        // later do not reach this menu.
        items.insert(items.end(), list->second.begin(), list->second.end());
        return line.ExpectEnd();
    }
    // A separator is an item left at its defaults. The two checks below keep other items from
    // looking like one: without a '>' an item must have both a caption and a command.
    Item item;
    if (!line.TakeIf("-")) {
        if (!line.StartsWithText()) item.command = commands_.Get(line.TakeName());
        item.caption = line.StartsWithText() ? line.TakeText() : commands_.GetShortName(item.command);
        item.isPopup = line.TakeIf(">");
        if (item.caption.empty() && !item.isPopup) throw Mistake{"this command has no text"};
        if (item.command == 0 && !item.isPopup) throw Mistake{"an item needs a command or, as a sub-menu, a '>'"};
    }
    line.ExpectEnd();
    items.push_back(item);
    // Points at the stored copy, not at the local item. The pointer would dangle once this vector
    // grows, but FindItems pops the level before anything more is added here.
    if (item.isPopup) levels_.push_back({.owner = line.GetIndent(), .items = &items.back().items});
}

void MenuReader::ReadButton(Line& line)
{
    // Command 0 marks a separator.
    bars_[id_].buttons.push_back(line.TakeIf("-") ? 0 : commands_.Get(line.TakeName()));
    line.ExpectEnd();
}

void MenuReader::ReadKey(Line& line)
{
    std::vector<Key>& keys = keys_[id_].keys;
    if (line.TakeIf("with")) {
        const CString table = line.TakeName();
        const auto id = keyNames_.Find(table);
        if (!id) throw Mistake{Format("there are no keys %s above", table)};
        keys.insert(keys.end(), keys_[*id].keys.begin(), keys_[*id].keys.end());
        return line.ExpectEnd();
    }
    CString name = line.TakeWord();
    Key key;
    // The prefixes are tried once each, in this order. "Ctrl+Shift+Z" works, but "Shift+Ctrl+Z"
    // leaves "Ctrl+Z" as the name of the key, which ToKey refuses.
    key.control = TakePrefix(name, "Ctrl+");
    key.shift = TakePrefix(name, "Shift+");
    key.alt = TakePrefix(name, "Alt+");
    key.key = ToKey(name);
    key.command = commands_.Get(line.TakeName());
    line.ExpectEnd();
    keys.push_back(key);
}

CString MenuReader::TakeIds()
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n";
    const auto write = [&](const char* space, const char* type, const auto& resources) {
        header += Format("\nnamespace %s\n{\n", space);
        for (const auto& [id, resource] : resources)
            if (IsNew(space, resource.name)) header += Format("inline constexpr %s %s{%d};\n", type, resource.name, id);
        header += Format("} // namespace %s\n", space);
    };
    write("menu", "MenuId", menus_);
    write("toolbar", "ToolBarId", bars_);
    write("keys", "AcceleratorsId", keys_);
    return header;
}

// The tables of the sub-menus come before the one that names them.
CString MenuReader::WriteItems(const CString& table, const std::vector<Item>& items)
{
    CString before;
    CString rows;
    for (const Item& item : items) {
        CString subMenu;
        if (!item.items.empty()) {
            subMenu = Format("%s_%d", table, &item - items.data());
            before += WriteItems(subMenu, item.items);
        }
        rows += Format("    {%s, %d, %s, {%s}},\n", Quote(item.caption), item.command, ToCode(item.isPopup), subMenu);
    }
    return before + Format("constexpr MenuItemTemplate %s[] = {\n%s};\n", table, rows);
}

CString MenuReader::WriteTable() const
{
    // The arrays gather in one text and the rows that refer to them in three others, so that every
    // array is declared before its use. A tool bar 6993 named Standard gives the array
    // kBarStandard and the row {6993, {16, 16}, kBarStandard}.
    CString tables;
    CString menus, bars, keys;
    for (const auto& [id, menu] : menus_) {
        if (!menu.items.empty()) tables += WriteItems("kMenu" + menu.name, menu.items);
        menus += Format("    {%d, {%s}},\n", id, menu.items.empty() ? CString() : "kMenu" + menu.name);
    }
    for (const auto& [id, bar] : bars_) {
        tables += Format("constexpr int kBar%s[] = {", bar.name);
        for (const int button : bar.buttons)
            tables += Format("%d, ", button);
        tables += "};\n";
        bars += Format("    {%d, {%d, %d}, kBar%s},\n", id, bar.size.cx, bar.size.cy, bar.name);
    }
    for (const auto& [id, table] : keys_) {
        tables += Format("constexpr Accelerator kKeys%s[] = {\n", table.name);
        for (const Key& key : table.keys)
            tables += Format("    {%d, %s, %s, %s, %d},\n",
                             key.key,
                             ToCode(key.control),
                             ToCode(key.shift),
                             ToCode(key.alt),
                             key.command);
        tables += "};\n";
        keys += Format("    {%d, kKeys%s},\n", id, table.name);
    }
    return tables + "constexpr MenuTemplate kMenus[] = {\n" + menus +
           "};\nconstexpr ToolBarTemplate kToolBars[] = {\n" + bars +
           "};\nconstexpr AcceleratorTable kAccelerators[] = {\n" + keys + "};\n";
}
