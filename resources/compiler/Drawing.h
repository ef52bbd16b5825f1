// Draws filled shapes and lines with smooth edges, and packs the picture as a PNG file.
#pragma once

#include "core/Text.h"

#include <optional>
#include <vector>

struct Color {
    std::uint8_t red = 0, green = 0, blue = 0, alpha = 0;
};

struct Spot {
    double x = 0, y = 0;
};
using Outline = std::vector<Spot>; // a fill closes it

// The outlines of a path as SVG writes it, with M, L, H, V, Q, C, Z and their small letters for relative places.
std::optional<std::vector<Outline>> ReadPath(std::string_view path);
Outline MakeCircle(Spot center, double radius);

class Picture
{
public:
    Picture(int width, int height);

    // Lengths are in pixels.
    void Fill(const std::vector<Outline>& shape, Color color);
    void Stroke(const std::vector<Outline>& path, double width, Color color);
    void Add(const Picture& picture, int left, int top);

    CString ToPng() const;

private:
    void Blend(int x, int y, Color color, double share);

    int width_;
    int height_;
    std::vector<Color> pixels_;
};
