// The colours of a scheme that tools draw with.
#pragma once

namespace toolcolor
{
enum Slot : int {
    FirstLine = 269, // and one for each further kind of line
    CrossHair = 281,
    UpArrow = 286,
    DownArrow = 287,
    RectangleLine = 288,
    CircleLine = 289,
    CommentFrame = 290,
    CircleFill = 291,
    RectangleFill = 292,
    InspectorHair = 476,
};
}
