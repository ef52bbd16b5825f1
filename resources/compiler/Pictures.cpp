/*
 * Reads palettes, drawings and strips of pictures, then renders the strips and writes them as
 * tables of PNG bytes with named ids. Drawings stay lists of shapes in grid units until
 * WriteTable, so one drawing can serve at many sizes and in many palettes. There Expand splits the
 * strips into single resources, Render lays out the places of each, and Draw puts the shapes in.
 * While reading, palette_, drawing_ and strip_ point at the map entry that the current block
 * fills, and names must be known before a line refers to them.
 */
#include "compiler/Pictures.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace
{
constexpr const char* kNormal = "Normal";
constexpr const char* kSchemes[] = {"Black", "Blue", "White", "Black", "Blue", "White"}; // the later three: projectors

double TakeLength(Line& line)
{
    const CString word = line.TakeWord();
    double length = 0;
    // The number must take up the whole word, so "3.5px" is refused and not read as 3.5.
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), length);
    if (error != std::errc{} || end != word.data() + word.size())
        throw Mistake{Format("expected a length, not '%s'", word)};
    return length;
}

Spot TakeSpot(Line& line)
{
    const double x = TakeLength(line);
    return {x, TakeLength(line)};
}

// Takes all that is left of the line, so a path has to come last.
std::vector<Outline> TakePath(Line& line)
{
    CString text;
    while (!line.IsAtEnd())
        text += line.TakeWord() + " ";
    const auto path = ReadPath(text);
    if (!path) throw Mistake{"the path is wrong"};
    return *path;
}

// A stroke does not join the ends by itself, so a ring would stay open without the first spot
// repeated at the end. The outline must not be empty.
Outline Close(Outline outline)
{
    outline.push_back(outline.front());
    return outline;
}
} // namespace

void PictureReader::ReadLine(Line& line)
{
    if (line.GetIndent() == 0) return BeginBlock(line);
    switch (block_) {
    case Block::Colors: return ReadColor(line);
    case Block::Drawing: return ReadShape(line);
    case Block::Strip: return ReadImage(line);
    case Block::None: throw Mistake{"this belongs to no colors, drawing or pictures"};
    }
}

void PictureReader::BeginBlock(Line& line)
{
    block_ = Block::None;
    const CString kind = line.TakeWord();
    if (kind == "colors") {
        // A palette named again is continued, not replaced.
        palette_ = &palettes_[line.TakeName()];
        block_ = Block::Colors;
    } else if (kind == "drawing") {
        const CString name = line.TakeName();
        const auto [entry, isNew] = drawings_.try_emplace(name);
        if (!isNew) throw Mistake{Format("there is already a drawing %s", name)};
        drawing_ = &entry->second;
        if (!line.IsAtEnd()) drawing_->size = line.TakeSize();
        block_ = Block::Drawing;
    } else if (kind == "bitmap" || kind == "icons" || kind == "cursors") {
        BeginStrip(line, kind);
        block_ = Block::Strip;
    } else {
        throw Mistake{Format("expected colors, drawing, bitmap, icons or cursors, not '%s'", kind)};
    }
    line.ExpectEnd();
}

// The options are tried once each, so they must stand in this order: columns, at, schemes, beside.
void PictureReader::BeginStrip(Line& line, const CString& kind)
{
    const int id = line.TakeId();
    Strip strip{.name = line.TakeName()};
    strip.size = line.TakeSize();
    if (line.TakeIf("columns")) strip.columns = line.TakeNumber(1, 100);
    if (line.TakeIf("at")) {
        // The spot must lie within one picture: 0 to 31 when that is 32 wide.
        strip.spot.x = line.TakeNumber(0, strip.size.cx - 1);
        strip.spot.y = line.TakeNumber(0, strip.size.cy - 1);
    }
    strip.hasSchemes = line.TakeIf("schemes");
    if (line.TakeIf("beside")) {
        strip.pointer = line.TakeName();
        if (!drawings_.contains(strip.pointer)) throw Mistake{Format("there is no drawing %s above", strip.pointer)};
    }
    names_[kind].AddName(strip.name);
    // Must be set before Reserve, which picks the set of ids by kind_.
    kind_ = kind;
    id_ = id;
    // A bitmap's ids are known now: with schemes, bitmap 55 takes 55 to 60. Icons and cursors take
    // theirs in ReadImage, as their pictures come.
    if (kind == "bitmap") Reserve(id, strip.hasSchemes ? static_cast<int>(std::size(kSchemes)) : 1);
    strip_ = &(strips_[kind][id] = strip);
}

void PictureReader::Reserve(int id, int count)
{
    for (int i = id; i < id + count; ++i)
        if (!ids_[kind_].insert(i).second) throw Mistake{Format("%d is already taken", i)};
}

void PictureReader::ReadColor(Line& line)
{
    const CString name = line.TakeWord();
    const std::uint32_t value = line.TakeColor();
    // Red is in the highest byte and alpha in the lowest: 0x40546CFF gives red 0x40, green 0x54,
    // blue 0x6C and alpha 0xFF.
    const auto part = [value](int shift) { return static_cast<std::uint8_t>(value >> shift & 0xFF); };
    (*palette_)[name] = {part(24), part(16), part(8), part(0)};
    line.ExpectEnd();
}

void PictureReader::ReadShape(Line& line)
{
    const CString kind = line.TakeWord();
    Shape shape;
    if (kind == "with") {
        shape.drawing = line.TakeName();
        if (!drawings_.contains(shape.drawing)) throw Mistake{Format("there is no drawing %s above", shape.drawing)};
        shape.corner = TakeSpot(line);
        shape.size = TakeLength(line);
    } else {
        shape.color = line.TakeWord();
        // Draw falls back to Normal for a color that another palette lacks, so each color must
        // exist there, and be read before the shapes that use it.
        if (!palettes_[kNormal].contains(shape.color)) throw Mistake{Format("there is no color '%s'", shape.color)};
        if (kind == "line" || kind == "ring") shape.width = TakeLength(line);
        if (kind == "fill" || kind == "line") {
            shape.path = TakePath(line);
        } else if (kind == "dot" || kind == "ring") {
            const Spot center = TakeSpot(line);
            shape.path = {Close(MakeCircle(center, TakeLength(line)))};
        } else {
            throw Mistake{Format("expected fill, line, dot, ring or with, not '%s'", kind)};
        }
    }
    line.ExpectEnd();
    drawing_->shapes.push_back(shape);
}

void PictureReader::ReadImage(Line& line)
{
    // Counts the pictures before this one is added: below icons 159 the first line takes 159 and a
    // second 160. An empty place takes an id too.
    if (kind_ != "bitmap") Reserve(id_ + static_cast<int>(std::ssize(strip_->images)), 1);
    if (line.TakeIf("-")) {
        strip_->images.emplace_back();
        return line.ExpectEnd();
    }
    const CString drawing = line.TakeName();
    if (!drawings_.contains(drawing)) throw Mistake{Format("there is no drawing %s above", drawing)};
    if (line.TakeIf("schemes")) {
        for (const char* const scheme : kSchemes)
            strip_->images.push_back({drawing, scheme});
    } else {
        strip_->images.push_back({drawing, line.IsAtEnd() ? kNormal : line.TakeName()});
        if (!palettes_.contains(strip_->images.back().palette)) throw Mistake{"there are no such colors"};
    }
    line.ExpectEnd();
}

// Maps each spot of the grid to corner + spot * scale, and scales line widths alike. Drawings
// within the drawing are drawn by recursion with the same palette.
void PictureReader::Draw(Picture& picture, const CString& drawing, const CString& palette, Spot corner,
                         double scale) const
{
    const auto findColor = [&](const CString& name) {
        const Palette& colors = palettes_.at(palette);
        const auto color = colors.find(name);
        return color != colors.end() ? color->second : palettes_.at(kNormal).at(name);
    };
    const Drawing& source = drawings_.at(drawing);
    for (const Shape& shape : source.shapes) {
        if (!shape.drawing.empty()) {
            const Drawing& inner = drawings_.at(shape.drawing);
            // The longer side of the inner drawing fills the square. At scale 2 and corner 0,
            // "with Star 8 8 8" puts a 16 x 16 Star at 16, 16 with scale 2 * 8 / 16 = 1.
            Draw(picture,
                 shape.drawing,
                 palette,
                 {corner.x + shape.corner.x * scale, corner.y + shape.corner.y * scale},
                 scale * shape.size / std::max(inner.size.cx, inner.size.cy));
            continue;
        }
        // A copy, since the stored path is needed again in grid units for other sizes.
        std::vector<Outline> path = shape.path;
        for (Outline& outline : path)
            for (Spot& spot : outline)
                spot = {corner.x + spot.x * scale, corner.y + spot.y * scale};
        if (shape.width > 0) picture.Stroke(path, shape.width * scale, findColor(shape.color));
        else picture.Fill(path, findColor(shape.color));
    }
}

Picture PictureReader::Render(const Strip& strip) const
{
    const int count = static_cast<int>(strip.images.size());
    // At least one column and one row, so a strip without pictures neither divides by zero nor
    // gets an empty size. Rows are rounded up: 7 pictures in 6 columns need (7 + 5) / 6 = 2.
    const int columns = strip.columns > 0 ? strip.columns : std::max(count, 1);
    Picture picture(strip.size.cx * columns, strip.size.cy * std::max((count + columns - 1) / columns, 1));
    for (int i = 0; i < count; ++i) {
        const Image& image = strip.images[static_cast<std::size_t>(i)];
        if (image.drawing.empty()) continue;
        const Drawing& drawing = drawings_.at(image.drawing);
        // The smaller ratio lets the whole drawing fit, and the rest is shared between both sides.
        // A 16 x 16 drawing in a place of 20 x 16 gets scale 1 and starts at x = 2. Rounding the
        // corner down keeps it on a whole pixel, so that lines on the grid stay sharp.
        const double scale = std::min(1.0 * strip.size.cx / drawing.size.cx, 1.0 * strip.size.cy / drawing.size.cy);
        const Spot corner{std::floor((strip.size.cx - drawing.size.cx * scale) / 2),
                          std::floor((strip.size.cy - drawing.size.cy * scale) / 2)};
        Picture one(strip.size.cx, strip.size.cy);
        if (strip.pointer.empty()) {
            Draw(one, image.drawing, image.palette, corner, scale);
        } else {
            // In a 32 x 32 cursor the picture is 16 x 16 and starts at 15, 15, which leaves the
            // last column and row free. The pointer comes after it and shares its scale, which is
            // taken from the picture's drawing, not the pointer's own.
            Picture quarter(strip.size.cx / 2, strip.size.cy / 2);
            Draw(quarter, image.drawing, image.palette, {}, scale / 2);
            one.Add(quarter, strip.size.cx / 2 - 1, strip.size.cy / 2 - 1);
            Draw(one, strip.pointer, image.palette, {}, scale / 2);
        }
        // With 6 columns of 16 x 16, picture 7 goes to column 1 of row 1, at 16, 16.
        picture.Add(one, i % columns * strip.size.cx, i / columns * strip.size.cy);
    }
    return picture;
}

// One resource for each scheme, and for each of the icons and cursors.
PictureReader::Strips PictureReader::Expand(const CString& kind) const
{
    Strips all;
    const auto strips = strips_.find(kind);
    if (strips == strips_.end()) return all;
    for (const auto& [first, strip] : strips->second) {
        int id = first;
        if (kind != "bitmap") {
            // Each picture becomes a strip of its own that keeps the size, spot and pointer, with
            // ids counted up from the first.
            for (const Image& image : strip.images)
                (all[id++] = strip).images = {image};
        } else if (strip.hasSchemes) {
            // The scheme replaces whatever palette a picture was given on its own line.
            for (const char* const scheme : kSchemes)
                for (Image& image : (all[id++] = strip).images)
                    image.palette = scheme;
        } else {
            all[id] = strip;
        }
    }
    return all;
}

// Walks the strips as they were read, not as Expand splits them, so a bitmap 55 with schemes gets
// one constant, 55, and the others are counted from it.
CString PictureReader::TakeNames(const char* space, const char* type, const CString& kind)
{
    CString names = Format("\nnamespace %s\n{\n", space);
    const auto strips = strips_.find(kind);
    if (strips != strips_.end())
        for (const auto& [id, strip] : strips->second)
            if (IsNew(space, strip.name)) names += Format("inline constexpr %s %s{%d};\n", type, strip.name, id);
    return names + Format("} // namespace %s\n", space);
}

CString PictureReader::TakeIds()
{
    return "#pragma once\n\n#include \"core/Ids.h\"\n" + TakeNames("bitmap", "BitmapId", "bitmap") +
           TakeNames("icon", "IconId", "icons") + TakeNames("cursor", "CursorId", "cursors");
}

CString PictureReader::WriteStrips(const char* table, const Strips& strips) const
{
    CString rows = Format("constexpr PictureResource %s[] = {\n", table);
    for (const auto& [id, strip] : strips)
        rows += Format("    {%d, {%d, %d}, {%d, %d}, %s},\n",
                       id,
                       strip.size.cx,
                       strip.size.cy,
                       strip.spot.x,
                       strip.spot.y,
                       QuoteBytes(Render(strip).ToPng()));
    return rows + "};\n";
}

CString PictureReader::WriteTable() const
{
    // A drawing becomes a command's picture only if Find knows its name. It is rendered at 16 x 16
    // in the Normal colors, whatever the size of its own grid.
    Strips commands;
    for (const auto& [name, drawing] : drawings_)
        if (const auto command = commands_.Find(name))
            commands[*command] = {.name = name, .size = {16, 16}, .images = {{name, kNormal}}};
    return WriteStrips("kCommandPictures", commands) + WriteStrips("kBitmaps", Expand("bitmap")) +
           WriteStrips("kIcons", Expand("icons")) + WriteStrips("kCursors", Expand("cursors"));
}
