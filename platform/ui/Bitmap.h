// Pictures as values: bitmaps, icons with their own transparency, and strips of small pictures.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Ids.h"
#include "core/Text.h"

#include <memory>
#include <string_view>
#include <vector>

class CDC;
class QImage;

class CBitmap
{
public:
    CBitmap(); // empty: drawing it has no effect
    // The bytes of a picture's file: BMP, PNG, ICO and others. Empty when they are no picture.
    explicit CBitmap(std::string_view file);
    // Out of the resources.
    explicit CBitmap(BitmapId id);
    explicit CBitmap(IconId id);
    explicit CBitmap(CommandId id); // its sign in menus and on bars
    // Row by row from the top.
    CBitmap(CSize size, const std::vector<COLORREF>& pixels);
    // What is drawn on a context.
    CBitmap(const CDC& dc, const CRect& rect);

    bool IsEmpty() const { return GetSize() == CSize{}; }
    CSize GetSize() const;
    COLORREF GetPixel(CPoint at) const;

    [[nodiscard]] CBitmap Cut(const CRect& rect) const;
    [[nodiscard]] CBitmap Greyed() const; // the look of what is disabled

    // The bytes of a file: "BMP", "PNG".
    CString ToFile(const char* format) const;

    // The window layer's own.
    explicit CBitmap(const QImage& picture);
    const QImage& GetPicture() const { return *picture_; }

private:
    std::shared_ptr<const QImage> picture_;
};

// Pictures of one size, named by their place in the row.
class CImageList
{
public:
    explicit CImageList(CSize size) : size_(size) {}
    explicit CImageList(BitmapId id); // a row of pictures out of the resources

    void Add(const CBitmap& strip); // one picture or several side by side

    CSize GetSize() const { return size_; }
    int GetImageCount() const { return static_cast<int>(pictures_.size()); }
    const CBitmap& GetImage(int index) const; // empty where the row has none
    void Draw(CDC& dc, int index, CPoint at) const;

private:
    CSize size_;
    std::vector<CBitmap> pictures_;
};
