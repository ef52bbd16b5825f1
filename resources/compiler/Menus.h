// menus/: menus, tool bars and keys, written as they look. What stands indented below a line belongs to it.
//
//     menu 12 Favorites
//         AddFavorite "加入我的最爱(&A)..."       a command and its caption; without one it shows the command's name
//         -                                       a separator
//         "排列方式" >                            a sub-menu
//             OneColumn "1栏"
//         with PaneItems                          the items of a list that several menus share; keys of another table
//     items PaneItems
//     toolbar 6993 Standard "一般" 16 x 16        the size of its pictures
//     keys 15 Standard
//         Ctrl+Z UndoMove
//
// A sub-menu may have a command as well, by which the program finds and fills it.
#pragma once

#include "compiler/Commands.h"

class MenuReader : public SourceReader
{
public:
    MenuReader(const CommandReader& commands, TextReader& texts) : commands_(commands), texts_(texts) {}

    CString TakeIds() override;
    CString WriteTable() const override;

protected:
    void ReadLine(Line& line) override;
    void EndFile() override { block_ = Block::None; }

private:
    struct Item {
        CString caption;
        int command = 0;
        bool isPopup = false;
        std::vector<Item> items;
    };
    struct Menu {
        CString name;
        std::vector<Item> items;
    };
    struct ToolBar {
        CString name;
        CSize size; // of a picture
        std::vector<int> buttons;
    };
    struct Key {
        int key = 0;
        bool control = false;
        bool shift = false;
        bool alt = false;
        int command = 0;
    };
    struct KeyTable {
        CString name;
        std::vector<Key> keys;
    };
    enum class Block { None, Menu, ToolBar, Keys };
    struct Level {
        int owner = 0; // indent of the line whose items these are
        std::vector<Item>* items = nullptr;
        int indent = 0; // of the items
    };

    void BeginBlock(Line& line);
    void ReadItem(Line& line);
    void ReadButton(Line& line);
    void ReadKey(Line& line);
    std::vector<Item>& FindItems(int indent);
    static CString WriteItems(const CString& table, const std::vector<Item>& items);

    const CommandReader& commands_;
    TextReader& texts_;
    NameTable menuNames_, barNames_, keyNames_;
    std::map<int, Menu> menus_;
    std::map<CString, std::vector<Item>> lists_;
    std::map<int, ToolBar> bars_;
    std::map<int, KeyTable> keys_;
    Block block_ = Block::None;
    int id_ = 0;
    std::vector<Level> levels_;
};
