// pictures/: drawings on a grid, and the bitmaps, icons and cursors that are made of them.
//
//     colors Normal                           names for colors; the other palettes need only what differs
//         ink 40546c
//     drawing Page                            on 16 x 16, unless its size follows
//         fill paper M3 1 H10 L13 4 V15 H3 Z  a path as SVG writes it
//         line ink 1 M3.5 1.5 V14.5           with its width
//         dot ink 8 8 2                       center and radius
//         ring ink 1 8 8 5
//         with Star 8 8 8                     another drawing: left, top and size
//     bitmap 55 ListButtons 16 x 16           a row of pictures of this size; or several rows: columns 6
//         Search                              a drawing, and a palette if it is not Normal
//         -                                   an empty place
//     icons 159 LoggingIn 16 x 16             each picture is an icon; the ids follow the first one
//     cursors 101 Tools 32 x 32 at 2 2        the same, with the spot that points; "beside Pointer" puts that drawing
//                                             into the upper left quarter and each picture into the lower right one
//
// "schemes" after a bitmap's size makes one for each color scheme, with ids in a row; after a drawing it puts a picture
// for each scheme there. A drawing with the name of a command is that command's picture.
#pragma once

#include "compiler/Commands.h"
#include "compiler/Drawing.h"

#include <set>

class PictureReader : public SourceReader
{
public:
    explicit PictureReader(const CommandReader& commands) : commands_(commands) {}

    CString TakeIds() override;
    CString WriteTable() const override;

protected:
    void ReadLine(Line& line) override;
    void EndFile() override { block_ = Block::None; }

private:
    using Palette = std::map<CString, Color>;
    struct Shape {
        CString color;
        std::vector<Outline> path;
        double width = 0; // of its line; 0 when it is filled
        CString drawing;  // another one, in a square
        Spot corner;
        double size = 0;
    };
    struct Drawing {
        CSize size{16, 16};
        std::vector<Shape> shapes;
    };
    struct Image {
        CString drawing; // empty for an empty place
        CString palette;
    };
    struct Strip {
        CString name;    // only the first of several
        CSize size;      // of one picture
        CPoint spot;     // of a cursor
        int columns = 0; // 0: one row
        bool hasSchemes = false;
        CString pointer; // a drawing that stands beside each picture
        std::vector<Image> images;
    };
    using Strips = std::map<int, Strip>;
    enum class Block { None, Colors, Drawing, Strip };

    void BeginBlock(Line& line);
    void BeginStrip(Line& line, const CString& kind);
    void Reserve(int id, int count);
    void ReadColor(Line& line);
    void ReadShape(Line& line);
    void ReadImage(Line& line);

    void Draw(Picture& picture, const CString& drawing, const CString& palette, Spot corner, double scale) const;
    Picture Render(const Strip& strip) const;
    Strips Expand(const CString& kind) const;
    CString TakeNames(const char* space, const char* type, const CString& kind);
    CString WriteStrips(const char* table, const Strips& strips) const;

    const CommandReader& commands_;
    std::map<CString, Palette> palettes_;
    std::map<CString, Drawing> drawings_;
    std::map<CString, Strips> strips_; // by their kind: bitmap, icons, cursors
    std::map<CString, std::set<int>> ids_;
    std::map<CString, NameTable> names_;
    Block block_ = Block::None;
    Palette* palette_ = nullptr;
    Drawing* drawing_ = nullptr;
    CString kind_;
    int id_ = 0; // of the strip
    Strip* strip_ = nullptr;
};
