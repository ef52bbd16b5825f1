#include "ui/DC.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Surface.h"
#include "ui/inside/Typeface.h"

#include <cmath>

namespace
{
constexpr std::string_view kEllipsis = "...";

struct Line {
    std::string_view text;
    std::size_t begin = 0; // within the whole text
};

// Takes the marks of underlined characters out: "&" before the one, "&&" for a single "&". Answers where it stands.
std::size_t TakePrefixes(CString& text)
{
    std::size_t underlined = CString::npos;
    for (std::size_t at = text.find('&'); at != CString::npos; at = text.find('&', at + 1)) {
        text.erase(at, 1);
        if (at < text.size() && text[at] != '&') underlined = at;
    }
    return underlined;
}

// The length of the longest beginning that fits. Lines break at blanks and beside every character that is no letter;
// a word that alone is too wide stays whole.
std::size_t FindBreak(std::string_view text, const Typeface& face, int room)
{
    std::size_t last = 0;
    char32_t previous = 0;
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t at = text.size() - rest.size();
        const char32_t next = TakeCharacter(rest);
        if (at > 0 && (next == U' ' || next >= 0x80 || previous >= 0x80)) last = at;
        room -= face.GetWidth(next);
        if (room < 0 && next != U' ' && last > 0) return last;
        previous = next;
    }
    return text.size();
}

std::vector<Line> BreakLines(std::string_view text, const Typeface& face, unsigned flags, int room)
{
    if (flags & DT_SINGLELINE) return {{text}};
    std::vector<Line> lines;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        const std::string_view whole = text.substr(begin, end - begin);
        const std::size_t length = flags & DT_WORDBREAK ? FindBreak(whole, face, room) : whole.size();
        lines.push_back({whole.substr(0, length), begin});
        begin += length;
        if (length < whole.size()) begin = std::min(text.find_first_not_of(' ', begin), text.size());
        if (begin == end) ++begin;
    }
    return lines;
}

CString Shorten(std::string_view text, const Typeface& face, int room)
{
    room -= face.GetWidth(kEllipsis);
    if (room < 0) return {}; // a part of the dots would look like a full stop
    std::size_t kept = 0;
    for (std::string_view rest = text; !rest.empty(); kept = text.size() - rest.size()) {
        room -= face.GetWidth(TakeCharacter(rest));
        if (room < 0) break;
    }
    return CString(text.substr(0, kept)).append(kEllipsis);
}

int Scale(int value, double scale) { return static_cast<int>(std::lround(value * scale)); }

int Align(int from, int to, int length, unsigned flags, unsigned middle, unsigned end)
{
    return flags & middle ? from + (to - from - length) / 2 : flags & end ? to - length : from;
}
} // namespace

// Under a mapping the font is as many times larger.
CFont CDC::GetDeviceFont() const
{
    if (y_.scale == 1) return font_;
    LOGFONT font = font_.GetLogFont();
    font.height = -std::max(1, Scale(font_.GetTypeface().GetToolkitFont().pixelSize(), std::abs(y_.scale)));
    return CFont(font);
}

// Nothing of it leaves the room, which is in pixels.
void CDC::DrawLineOfText(CPoint at, std::string_view text, const CRect& room)
{
    const CFont font = GetDeviceFont();
    const Typeface &measured = font_.GetTypeface(), &face = font.GetTypeface();
    const CSize size{measured.GetWidth(text), measured.GetMetrics().height};
    const CRect place = ToDevice({at.x, at.y, at.x + size.cx, at.y + size.cy});
    const double scale = std::abs(y_.scale);
    const int ascent = Scale(measured.GetMetrics().ascent, scale), turned = font_.GetLogFont().escapement;

    // Setting a clip takes as long as drawing a short text, so it is left alone where it would change nothing.
    const CRgn clip = clip_;
    const bool fits = !turned && Intersect(place, room) == place && face.KeepsWithin(text);
    if (!fits) clip_ = clip_ & CRgn(room);

    if (bkMode_ == OPAQUE && !turned) GetSurface().Fill(ToToolkit(place), {0, ToToolkit(bkColor_)}, clip_.GetPixels());
    const int reach = turned ? place.Width() + place.Height() : place.Height(); // as far as ink may stand out
    QPainter& painter = GetSurface().GetPainter(ToToolkit(place.Inflate(reach, reach)), clip_.GetPixels());
    const QColor color = QColor::fromRgb(ToToolkit(textColor_));
    if (painter.pen().color() != color) painter.setPen(color);
    if (turned) {
        painter.translate(place.left, place.top);
        painter.rotate(-turned / 10.0);
        face.Draw(painter, {0, ascent}, text, measured, scale);
        painter.resetTransform();
    } else {
        face.Draw(painter, {place.left, place.top + ascent}, text, measured, scale);
    }
    clip_ = clip;
}

// It is laid out at its own size, whatever the mapping: what has room in one window has it in every picture of that.
CRect CDC::DrawText(std::string_view text, const CRect& rect, unsigned flags)
{
    CString shown(text);
    const std::size_t underlined = flags & DT_NOPREFIX ? CString::npos : TakePrefixes(shown);

    const Typeface& face = font_.GetTypeface();
    const std::vector<Line> lines = BreakLines(shown, face, flags, rect.Width());
    const int lineHeight = face.GetMetrics().height, height = static_cast<int>(lines.size()) * lineHeight;
    const bool measures = flags & DT_CALCRECT;
    const CRect allowed = flags & DT_NOCLIP ? clip_.GetRgnBox() : ToDevice(rect);

    CRect taken;
    int y = measures ? rect.top : Align(rect.top, rect.bottom, height, flags, DT_VCENTER, DT_BOTTOM);
    for (Line line : lines) {
        CString shortened;
        int width = face.GetWidth(line.text);
        if (width > rect.Width() && flags & DT_END_ELLIPSIS) {
            line.text = shortened = Shorten(line.text, face, rect.Width());
            width = face.GetWidth(line.text);
        }
        const int x = measures ? rect.left : Align(rect.left, rect.right, width, flags, DT_CENTER, DT_RIGHT);
        const CRect place{x, y, x + width, y + lineHeight};
        taken = Unite(taken, place);
        y += lineHeight;
        if (measures) continue;

        DrawLineOfText(place.TopLeft(), line.text, allowed);
        if (underlined - line.begin >= line.text.size()) continue;
        std::string_view rest = line.text.substr(underlined - line.begin);
        const int begin = x + face.GetWidth(line.text.substr(0, underlined - line.begin));
        const int under = place.top + face.GetMetrics().ascent + 1;
        const CRect mark = ToDevice({begin, under, begin + face.GetWidth(TakeCharacter(rest)), under + 1});
        GetSurface().Fill(ToToolkit(Intersect(mark, allowed)), {0, ToToolkit(textColor_)}, clip_.GetPixels());
    }
    return taken;
}

void CDC::TextOut(CPoint at, std::string_view text) { DrawLineOfText(at, text, clip_.GetRgnBox()); }
