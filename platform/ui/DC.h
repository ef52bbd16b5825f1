// Device contexts: what a window, a picture in memory or another surface is drawn on.
//
// Right and bottom edge of every rectangle lie outside it, and a line leaves out its last pixel. The selected objects
// are values. What is drawn on a window stays until something draws over it, whether in a paint message or not.
//
// Behind a text lies the background colour, which FillSolidRect sets too, until SetBkMode(TRANSPARENT).
#pragma once

#include "core/Color.h"
#include "ui/Font.h"
#include "ui/Message.h"
#include "ui/Region.h"

#include <span>
#include <utility>

class CBitmap;
class CWnd;
class Surface;

inline constexpr int PS_SOLID = 0;
inline constexpr int PS_DASH = 1;
inline constexpr int PS_DOT = 2;
inline constexpr int PS_DASHDOT = 3;
inline constexpr int PS_DASHDOTDOT = 4;
inline constexpr int PS_NULL = 5;
// Ends of wide lines, added to the style; round without them.
inline constexpr int PS_ENDCAP_SQUARE = 0x100;
inline constexpr int PS_ENDCAP_FLAT = 0x200;
inline constexpr int PS_GEOMETRIC = 0x10000;

struct CPen {
    int style = PS_SOLID;
    int width = 1; // 0 is one pixel under every mapping
    COLORREF color;
    friend bool operator==(const CPen&, const CPen&) = default;
};

enum class BrushStyle { Solid, Halftone, Null }; // halftone: every other pixel, the rest in the background colour

struct CBrush {
    COLORREF color;
    BrushStyle style = BrushStyle::Solid;
    friend bool operator==(const CBrush&, const CBrush&) = default;
};

inline constexpr CPen kNullPen{PS_NULL, 0, {}};
inline constexpr CBrush kNullBrush{{}, BrushStyle::Null};

// How pens and brushes mix with what is there. The first two take themselves away when drawn once more.
inline constexpr int R2_NOT = 6;
inline constexpr int R2_XORPEN = 7;
inline constexpr int R2_COPYPEN = 13;

inline constexpr int TRANSPARENT = 1;
inline constexpr int OPAQUE = 2;

inline constexpr int MM_TEXT = 1;
inline constexpr int MM_ISOTROPIC = 7;
inline constexpr int MM_ANISOTROPIC = 8;

inline constexpr unsigned DT_LEFT = 0;
inline constexpr unsigned DT_CENTER = 1;
inline constexpr unsigned DT_RIGHT = 2;
inline constexpr unsigned DT_VCENTER = 4;
inline constexpr unsigned DT_BOTTOM = 8;
inline constexpr unsigned DT_WORDBREAK = 0x10;
inline constexpr unsigned DT_SINGLELINE = 0x20;
inline constexpr unsigned DT_NOCLIP = 0x100;
inline constexpr unsigned DT_CALCRECT = 0x400; // only measures
inline constexpr unsigned DT_NOPREFIX = 0x800; // else "&" underlines the next character
inline constexpr unsigned DT_END_ELLIPSIS = 0x8000;

inline constexpr unsigned BDR_RAISEDOUTER = 1;
inline constexpr unsigned BDR_SUNKENOUTER = 2;
inline constexpr unsigned BDR_RAISEDINNER = 4;
inline constexpr unsigned BDR_SUNKENINNER = 8;
inline constexpr unsigned BF_LEFT = 1;
inline constexpr unsigned BF_TOP = 2;
inline constexpr unsigned BF_RIGHT = 4;
inline constexpr unsigned BF_BOTTOM = 8;
inline constexpr unsigned BF_RECT = BF_LEFT | BF_TOP | BF_RIGHT | BF_BOTTOM;

enum class Gradient { Horizontal, Vertical }; // from left to right, from top to bottom

class CDC
{
public:
    virtual ~CDC();
    CDC(const CDC&) = delete;
    CDC& operator=(const CDC&) = delete;

    virtual bool IsPrinting() const { return false; }

    // Each gives back what was selected before; the guards below do so by themselves.
    CPen SelectObject(CPen pen) { return std::exchange(pen_, std::move(pen)); }
    CBrush SelectObject(CBrush brush) { return std::exchange(brush_, std::move(brush)); }
    CFont SelectObject(CFont font) { return std::exchange(font_, std::move(font)); }
    int SetROP2(int mode) { return std::exchange(rop_, mode); }
    int SetBkMode(int mode) { return std::exchange(bkMode_, mode); }
    COLORREF SetTextColor(COLORREF color) { return std::exchange(textColor_, color); }
    COLORREF SetBkColor(COLORREF color) { return std::exchange(bkColor_, color); }
    const CPen& GetCurrentPen() const { return pen_; }
    const CFont& GetCurrentFont() const { return font_; }
    COLORREF GetTextColor() const { return textColor_; }
    COLORREF GetBkColor() const { return bkColor_; }

    // Lines with the pen, insides with the brush.
    CPoint MoveTo(CPoint to) { return std::exchange(position_, to); }
    void LineTo(CPoint to);
    void Polyline(const std::vector<CPoint>& points);
    void Polygon(const std::vector<CPoint>& points);
    void Rectangle(const CRect& rect);
    void Ellipse(const CRect& rect);

    void FillRect(const CRect& rect, const CBrush& brush);
    void FillSolidRect(const CRect& rect, COLORREF color);
    void FillRgn(const CRgn& region, const CBrush& brush);
    void FrameRect(const CRect& rect, const CBrush& brush); // one pixel wide, inside the rectangle
    void GradientFill(const CRect& rect, COLORREF from, COLORREF to, Gradient direction);
    void InvertRect(const CRect& rect);
    void Draw3dRect(const CRect& rect, COLORREF topLeft, COLORREF bottomRight);
    void DrawEdge(const CRect& rect, unsigned edge, unsigned sides = BF_RECT);
    COLORREF GetPixel(CPoint at) const;

    // Answers where the text stands. A lone line or several are placed in the rectangle as a whole.
    CRect DrawText(std::string_view text, const CRect& rect, unsigned flags);
    void TextOut(CPoint at, std::string_view text);
    CSize GetTextExtent(std::string_view text) const { return ::GetTextExtent(font_, text); }

    void BitBlt(const CRect& rect, const CDC& source, CPoint from);
    void StretchBlt(const CRect& rect, const CDC& source, const CRect& from);
    void DrawBitmap(CPoint at, const CBitmap& bitmap);
    void StretchBitmap(const CRect& rect, const CBitmap& bitmap);

    // Where drawing has an effect; empty when nowhere.
    CRect GetClipBox() const;
    bool RectVisible(const CRect& rect) const; // at least a part of it
    void IntersectClipRect(const CRect& rect);

    int SetMapMode(int mode);
    CPoint SetViewportOrg(CPoint origin);
    CPoint SetWindowOrg(CPoint origin);
    // Under MM_ISOTROPIC and MM_ANISOTROPIC the window's extent is shown as large as the viewport's.
    CSize SetViewportExt(CSize extent);
    CSize SetWindowExt(CSize extent);
    CPoint LPtoDP(CPoint point) const;

protected:
    struct Axis {
        double scale = 1;
        double shift = 0;
        bool IsPlain() const { return scale == 1 && shift == 0; }
        int ToDevice(int value) const;
    };
    // What a context draws on: only within the limit, whatever clip is selected.
    struct Canvas {
        std::shared_ptr<Surface> surface;
        CRgn limit;
        Axis x;
        Axis y;
    };
    // On a fine screen a point is several pixels. The limit is in points.
    static Canvas MakeCanvas(std::shared_ptr<Surface> surface, const CRgn& limit, double pixelsPerPoint);
    explicit CDC(Canvas canvas);
    Surface& GetSurface() const { return *canvas_.surface; }

private:
    friend class CDCClipSelector;
    friend class CPaintDC;
    friend class CBitmap;

    void Map();
    template <class T>
    T Remap(T& setting, T value);
    CRgn ToDevice(const CRgn& region) const;
    CRect ToDevice(const CRect& rect) const;
    void DrawLineOfText(CPoint at, std::string_view text, const CRect& room);
    // What follows is in pixels of the surface.
    int GetWidth(int units) const; // of a line: at least one
    bool IsPenThin() const { return pen_.width <= 1; }
    CFont GetDeviceFont() const;
    void Fill(const CRgn& region, const CBrush& brush, int rop);
    void DrawOutline(std::span<const CPoint> points);
    bool DrawShape(const CRgn& shape, const CRgn& edge);

    Canvas canvas_;
    CRgn clip_; // within the canvas's limit

    CPen pen_;
    CBrush brush_{RGB(255, 255, 255)};
    CFont font_;
    COLORREF textColor_;
    COLORREF bkColor_ = RGB(255, 255, 255);
    int rop_ = R2_COPYPEN;
    int bkMode_ = OPAQUE;
    CPoint position_;

    int mapMode_ = MM_TEXT;
    CPoint viewportOrg_;
    CPoint windowOrg_;
    CSize viewportExt_{1, 1};
    CSize windowExt_{1, 1};
    Axis x_;
    Axis y_;
};

// Of one surface in memory, black at first.
class CMemDC : public CDC
{
public:
    explicit CMemDC(CSize size, double pixelsPerPoint = 1);
};

// Draws on a window at any time.
class CClientDC : public CDC
{
public:
    explicit CClientDC(CWnd& window);
    ~CClientDC() override;

private:
    HWND window_;
};

// Draws what has become invalid, and nothing else; the window counts as painted from here on. Only OnPaint makes one.
class CPaintDC : public CDC
{
public:
    explicit CPaintDC(CWnd& window);
    ~CPaintDC() override;
    bool IsPrinting() const override { return printing_; }

private:
    static Canvas Begin(CWnd& window);

    HWND window_;
    bool printing_ = false;
};

// Selects something for as long as it lives, and then what was selected before.
template <class T, T (CDC::*Select)(T)>
class CDCSelector
{
public:
    CDCSelector(CDC& dc, T value) : dc_(dc), previous_((dc.*Select)(std::move(value))) {}
    ~CDCSelector() { (dc_.*Select)(std::move(previous_)); }
    CDCSelector(const CDCSelector&) = delete;
    CDCSelector& operator=(const CDCSelector&) = delete;

private:
    CDC& dc_;
    T previous_;
};

using CDCPenSelector = CDCSelector<CPen, &CDC::SelectObject>;
using CDCBrushSelector = CDCSelector<CBrush, &CDC::SelectObject>;
using CDCFontSelector = CDCSelector<CFont, &CDC::SelectObject>;
using CROP2 = CDCSelector<int, &CDC::SetROP2>;
using CBkMode = CDCSelector<int, &CDC::SetBkMode>;
using CColorText = CDCSelector<COLORREF, &CDC::SetTextColor>;
using CColorBk = CDCSelector<COLORREF, &CDC::SetBkColor>;

// Narrows the clip to a rectangle for as long as it lives.
class CDCClipSelector
{
public:
    CDCClipSelector(CDC& dc, const CRect& rect) : dc_(dc), previous_(dc.clip_) { dc.IntersectClipRect(rect); }
    ~CDCClipSelector() { dc_.clip_ = std::move(previous_); }
    CDCClipSelector(const CDCClipSelector&) = delete;
    CDCClipSelector& operator=(const CDCClipSelector&) = delete;

private:
    CDC& dc_;
    CRgn previous_;
};
