#pragma once

// Where a part of a packet holds a field.
struct TickField {
    int field;
    char type; // i four bytes, h two, c one, d a real number, t a text
    int offset;
};

// Null: the kind lacks it, or there is no such kind.
const TickField* FindPartAField(int kind, int field);
const TickField* FindPartBField(int kind, int field);
