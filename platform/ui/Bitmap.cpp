/*
 * Holds pictures as shared, unchanging QImages, nearly all brought into one pixel format by a
 * common constructor. Copies of a bitmap share their pixels; cutting and greying make new ones. An
 * image list cuts a strip into such bitmaps and hands them out by index. What cannot be found or
 * read becomes an empty bitmap, so callers need no error path.
 */
#include "ui/Bitmap.h"

#include "core/Resource.h"
#include "ui/DC.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Surface.h"

#include <QBuffer>
#include <QImage>
#include <algorithm>

namespace
{
constexpr auto kFormat = QImage::Format_ARGB32_Premultiplied; // the fastest to draw

QImage Read(std::string_view file)
{
    return QImage::fromData(reinterpret_cast<const uchar*>(file.data()), static_cast<int>(file.size()));
}

std::string_view GetFile(const PictureResource* picture) { return picture ? picture->file : std::string_view(); }

// Has each pixel changed, as colour and transparency apart.
CBitmap Change(const QImage& original, auto change)
{
    // In the premultiplied format colours are already scaled by their alpha: white at alpha 128 is
    // stored as 128, not 255. A change of colour needs the unscaled value; the constructor below
    // converts back.
    QImage picture = original.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < picture.height(); ++y) {
        auto* const row = reinterpret_cast<QRgb*>(picture.scanLine(y));
        std::transform(row, row + picture.width(), row, change);
    }
    return CBitmap(picture);
}
} // namespace

// Even an empty bitmap points to a QImage, a null one, so the methods can ask it for its size
// without testing the pointer.
CBitmap::CBitmap() : CBitmap(QImage()) {}
CBitmap::CBitmap(const QImage& picture) : picture_(std::make_shared<const QImage>(picture.convertToFormat(kFormat))) {}
CBitmap::CBitmap(std::string_view file) : CBitmap(Read(file)) {}
CBitmap::CBitmap(BitmapId id) : CBitmap(GetFile(FindResource(id))) {}
CBitmap::CBitmap(IconId id) : CBitmap(GetFile(FindResource(id))) {}
CBitmap::CBitmap(CommandId id) : CBitmap(GetFile(FindResource(id))) {}
CBitmap::CBitmap(const CDC& dc, const CRect& rect)
    : CBitmap(dc.GetSurface().GetPicture().copy(ToToolkit(dc.ToDevice(rect))))
{
}

CBitmap::CBitmap(CSize size, const std::vector<COLORREF>& pixels)
{
    QImage picture(size.cx, size.cy, kFormat);
    auto pixel = pixels.begin();
    for (int y = 0; y < size.cy; ++y) {
        // Pixels beyond the size are ignored.
        for (int x = 0; x < size.cx && pixel != pixels.end(); ++x)
            picture.setPixel(x, y, ToToolkit(*pixel++));
    }
    picture_ = std::make_shared<const QImage>(std::move(picture));
}

CSize CBitmap::GetSize() const { return {picture_->width(), picture_->height()}; }

COLORREF CBitmap::GetPixel(CPoint at) const
{
    // A place outside the picture gives the default colour.
    return picture_->valid(at.x, at.y) ? FromToolkit(picture_->pixel(at.x, at.y)) : COLORREF{};
}

CBitmap CBitmap::Cut(const CRect& rect) const { return CBitmap(picture_->copy(ToToolkit(rect))); }

CBitmap CBitmap::Greyed() const
{
    // Lighter than the original, so that a dark sign does not look enabled.
    return Change(*picture_, [](QRgb pixel) {
        // Black becomes 128 and white 128 + 255 / 3 = 213, so the result stays in the light half.
        // Transparency is kept.
        const int grey = 128 + qGray(pixel) / 3;
        return qRgba(grey, grey, grey, qAlpha(pixel));
    });
}

CString CBitmap::ToFile(const char* format) const
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    picture_->save(&buffer, format);
    return bytes.toStdString();
}

CImageList::CImageList(BitmapId id)
{
    const PictureResource* const picture = FindResource(id);
    if (!picture) return;
    // Must be set before Add, which cuts the strip by it.
    size_ = picture->imageSize;
    Add(CBitmap(picture->file));
}

void CImageList::Add(const CBitmap& strip)
{
    // Only whole pictures count: a strip of 50 with a width of 16 gives three, and the last 2
    // columns are dropped.
    for (int x = 0; x + size_.cx <= strip.GetSize().cx; x += size_.cx)
        pictures_.push_back(strip.Cut({x, 0, x + size_.cx, size_.cy}));
}

const CBitmap& CImageList::GetImage(int index) const
{
    // Static, since a reference is returned. One to a picture in the list holds only until the
    // next Add, which may move them.
    static const CBitmap none;
    return index >= 0 && index < GetImageCount() ? pictures_[static_cast<std::size_t>(index)] : none;
}

void CImageList::Draw(CDC& dc, int index, CPoint at) const { dc.DrawBitmap(at, GetImage(index)); }
