#include "compiler/Drawing.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <zlib.h>

namespace
{
constexpr int kSteps = 12;    // lines that stand for a curve
constexpr int kSlices = 8;    // in which a pixel's height is measured; its width is measured exactly
constexpr double kThin = 1.5; // a line up to here ends square, so that it fills whole pixels

Spot operator+(Spot a, Spot b) { return {a.x + b.x, a.y + b.y}; }
Spot operator-(Spot a, Spot b) { return {a.x - b.x, a.y - b.y}; }
Spot operator*(Spot a, double factor) { return {a.x * factor, a.y * factor}; }

class PathReader
{
public:
    explicit PathReader(std::string_view path) : rest_(path) {}

    bool Read()
    {
        char command = 0;
        while (SkipBlanks()) {
            if (std::isalpha(static_cast<unsigned char>(rest_[0]))) {
                command = rest_[0];
                rest_.remove_prefix(1);
            }
            if (!ReadStep(command)) return false;
        }
        return true;
    }
    std::vector<Outline> outlines;

private:
    bool SkipBlanks()
    {
        rest_.remove_prefix(std::min(rest_.find_first_not_of(" ,"), rest_.size()));
        return !rest_.empty();
    }

    bool ReadStep(char command)
    {
        const bool relative = command >= 'a';
        const Spot base = relative ? at_ : Spot{};
        switch (relative ? command - 'a' + 'A' : command) {
        case 'M': outlines.emplace_back(); return LineTo(base + TakeSpot());
        case 'L': return LineTo(base + TakeSpot());
        case 'H': return LineTo({base.x + TakeNumber(), at_.y});
        case 'V': return LineTo({at_.x, base.y + TakeNumber()});
        case 'Q': {
            const Spot control = base + TakeSpot();
            const Spot end = base + TakeSpot();
            return CurveTo(at_ + (control - at_) * (2.0 / 3), end + (control - end) * (2.0 / 3), end);
        }
        case 'C': {
            const Spot first = base + TakeSpot();
            const Spot second = base + TakeSpot();
            return CurveTo(first, second, base + TakeSpot());
        }
        case 'Z': return !outlines.empty() && !outlines.back().empty() && LineTo(outlines.back().front());
        default: return false;
        }
    }

    double TakeNumber()
    {
        SkipBlanks();
        double number = 0;
        const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), number);
        good_ = good_ && error == std::errc{};
        rest_.remove_prefix(static_cast<std::size_t>(end - rest_.data()));
        return number;
    }

    Spot TakeSpot()
    {
        const double x = TakeNumber();
        return {x, TakeNumber()};
    }

    bool LineTo(Spot end)
    {
        if (!good_ || outlines.empty()) return false;
        outlines.back().push_back(end);
        at_ = end;
        return true;
    }

    bool CurveTo(Spot first, Spot second, Spot end)
    {
        const Spot start = at_;
        for (int i = 1; i <= kSteps; ++i) {
            const double t = static_cast<double>(i) / kSteps;
            const double s = 1 - t;
            if (!LineTo(start * (s * s * s) + first * (3 * s * s * t) + second * (3 * s * t * t) + end * (t * t * t)))
                return false;
        }
        return true;
    }

    std::string_view rest_;
    Spot at_;
    bool good_ = true;
};

// Where an outline passes a row, and which way.
struct Crossing {
    double x;
    int direction;
};

std::vector<Crossing> FindCrossings(const std::vector<Outline>& shape, double y)
{
    std::vector<Crossing> crossings;
    for (const Outline& outline : shape) {
        for (std::size_t i = 0; i < outline.size(); ++i) {
            const Spot a = outline[i];
            const Spot b = outline[(i + 1) % outline.size()];
            if ((a.y <= y) == (b.y <= y)) continue;
            crossings.push_back({a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x), a.y < b.y ? 1 : -1});
        }
    }
    std::ranges::sort(crossings, {}, &Crossing::x);
    return crossings;
}

// Adds to each pixel how much of its width lies between left and right.
void AddSpan(std::vector<double>& row, double left, double right)
{
    const int first = std::max(static_cast<int>(std::floor(left)), 0);
    const int last = std::min(static_cast<int>(std::ceil(right)), static_cast<int>(std::ssize(row)));
    for (int x = first; x < last; ++x)
        row[static_cast<std::size_t>(x)] += std::min(right, x + 1.0) - std::max(left, static_cast<double>(x));
}

void AppendNumber(CString& file, unsigned long number)
{
    for (const int shift : {24, 16, 8, 0})
        file += static_cast<char>(number >> shift & 0xFF);
}

void AppendChunk(CString& file, const CString& content)
{
    AppendNumber(file, content.size() - 4);
    file += content;
    AppendNumber(file, crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size())));
}
} // namespace

std::optional<std::vector<Outline>> ReadPath(std::string_view path)
{
    PathReader reader(path);
    if (!reader.Read()) return std::nullopt;
    return std::move(reader.outlines);
}

Outline MakeCircle(Spot center, double radius)
{
    constexpr int kCorners = 4 * kSteps;
    Outline circle;
    for (int i = 0; i < kCorners; ++i) {
        const double angle = 2 * std::numbers::pi * i / kCorners;
        circle.push_back(center + Spot{std::cos(angle), std::sin(angle)} * radius);
    }
    return circle;
}

Picture::Picture(int width, int height)
    : width_(width), height_(height), pixels_(static_cast<std::size_t>(width * height))
{
}

void Picture::Blend(int x, int y, Color color, double share)
{
    Color& pixel = pixels_[static_cast<std::size_t>(y * width_ + x)];
    const double over = share * color.alpha / 255;
    const double under = (1 - over) * pixel.alpha / 255;
    if (over + under <= 0) return;
    const auto mix = [&](int above, int below) {
        return static_cast<std::uint8_t>(std::lround((above * over + below * under) / (over + under)));
    };
    pixel = {mix(color.red, pixel.red),
             mix(color.green, pixel.green),
             mix(color.blue, pixel.blue),
             static_cast<std::uint8_t>(std::lround(255 * (over + under)))};
}

void Picture::Fill(const std::vector<Outline>& shape, Color color)
{
    for (int y = 0; y < height_; ++y) {
        std::vector<double> row(static_cast<std::size_t>(width_));
        for (int slice = 0; slice < kSlices; ++slice) {
            int inside = 0;
            double left = 0;
            for (const auto& [x, direction] : FindCrossings(shape, y + (slice + 0.5) / kSlices)) {
                if (inside == 0) left = x;
                inside += direction;
                if (inside == 0) AddSpan(row, left, x);
            }
        }
        for (int x = 0; x < width_; ++x)
            if (row[static_cast<std::size_t>(x)] > 0)
                Blend(x, y, color, std::min(row[static_cast<std::size_t>(x)] / kSlices, 1.0));
    }
}

// Every piece of the line is a shape of its own; all turn the same way, so that they join without gaps.
void Picture::Stroke(const std::vector<Outline>& path, double width, Color color)
{
    std::vector<Outline> shape;
    for (const Outline& outline : path) {
        for (std::size_t i = 0; i + 1 < outline.size(); ++i) {
            const Spot a = outline[i];
            const Spot b = outline[i + 1];
            const double length = std::hypot(b.x - a.x, b.y - a.y);
            if (length == 0) continue;
            const Spot ahead = (b - a) * (width / 2 / length);
            const Spot aside{-ahead.y, ahead.x};
            const Spot more = width <= kThin && outline.size() < kSteps ? ahead : Spot{};
            shape.push_back({a - more - aside, b + more - aside, b + more + aside, a - more + aside});
        }
        if (width > kThin)
            for (const Spot corner : outline)
                shape.push_back(MakeCircle(corner, width / 2));
    }
    Fill(shape, color);
}

void Picture::Add(const Picture& picture, int left, int top)
{
    for (int y = 0; y < picture.height_; ++y)
        for (int x = 0; x < picture.width_; ++x)
            Blend(left + x, top + y, picture.pixels_[static_cast<std::size_t>(y * picture.width_ + x)], 1);
}

CString Picture::ToPng() const
{
    CString pixels;
    for (int y = 0; y < height_; ++y) {
        pixels += '\0'; // the row as it is
        for (int x = 0; x < width_; ++x) {
            const Color& pixel = pixels_[static_cast<std::size_t>(y * width_ + x)];
            for (const std::uint8_t part : {pixel.red, pixel.green, pixel.blue, pixel.alpha})
                pixels += static_cast<char>(part);
        }
    }
    uLongf size = compressBound(pixels.size());
    CString packed(size, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()),
              &size,
              reinterpret_cast<const Bytef*>(pixels.data()),
              pixels.size(),
              Z_BEST_COMPRESSION);
    packed.resize(size);

    CString file = "\x89PNG\r\n\x1a\n";
    CString header = "IHDR";
    AppendNumber(header, static_cast<unsigned long>(width_));
    AppendNumber(header, static_cast<unsigned long>(height_));
    header += CString{8, 6, 0, 0, 0}; // 8 bits of red, green, blue and alpha each
    AppendChunk(file, header);
    AppendChunk(file, "IDAT" + packed);
    AppendChunk(file, "IEND");
    return file;
}
