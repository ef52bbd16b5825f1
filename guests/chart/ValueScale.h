// The one mapping between the values of a plot and its rows of pixels. Drawing, hit tests and tools all ask it.
#pragma once

#include <vector>

// The smallest of 1, 2 and 5 times a power of ten that is at least this large.
double GetRoundStep(double atLeast);

struct ValueScale {
    double low = 0;
    double high = 0;
    int top = 0;    // the row of the high value
    int bottom = 0; // and that of the low one

    bool IsEmpty() const { return !(high > low) || bottom <= top; }
    bool Contains(double value) const { return value >= low && value <= high; }

    // Both go on beyond the ends, rows as far as lines can be drawn. An empty scale has all values in its middle.
    int ToY(double value) const;
    double ToValue(int y) const;

    // The round step whose lines lie at least so many pixels apart, and is a multiple of the unit: a tick of the price,
    // or 1 for whole numbers. 0 for an empty scale.
    double GetStep(int minPixels, double unit = 0) const;
    // The multiples of that step within the scale, from low to high.
    std::vector<double> GetRoundValues(int minPixels, double unit = 0) const;

    friend bool operator==(const ValueScale&, const ValueScale&) = default;
};
