// Tables that say which value goes where. They are written as text and read by the compiler, which refuses a slip:
//   FieldTable{"TDate F0  TT F1  BS H0"}     attribute "TDate" goes into field 0, "BS" into hidden column 0
//   MemberTable{"1 F13  5..9 F0  20 H3"}     member 1 takes field 13, members 5 to 9 take fields 0 to 4
//   MemberTable{"5 P1  7 P6"}                member 5 takes value 1 of the row that is sent
#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <string_view>

struct Place {
    static constexpr int kNumbers = 160; // of each kind

    constexpr Place() = default;
    // F field, H hidden column, P parameter
    constexpr Place(char kind, int ofKind) : number(ofKind), slot(kind == 'H' ? kNumbers + ofKind : ofKind) {}

    int number = 0;
    int slot = 0; // in a row of a reply, where the hidden columns follow the fields
};

namespace tables
{
class Reader
{
public:
    explicit constexpr Reader(std::string_view text) : rest_(text) {}

    constexpr std::string_view Word()
    {
        while (!rest_.empty() && (rest_[0] == ' ' || rest_[0] == '\n'))
            rest_.remove_prefix(1);
        const auto word = rest_.substr(0, rest_.find_first_of(" \n"));
        rest_.remove_prefix(word.size());
        return word;
    }
    static constexpr Place ToPlace(std::string_view word, int offset = 0)
    {
        if (word.size() < 2 || std::string_view("FHP").find(word[0]) == std::string_view::npos) throw "no place";
        const int number = Number(word.substr(1)) + offset;
        if (number >= Place::kNumbers) throw "no such place";
        return {word[0], number};
    }
    static constexpr int Number(std::string_view digits)
    {
        int number = 0;
        for (const char digit : digits) {
            if (digit < '0' || digit > '9') throw "no number";
            number = number * 10 + digit - '0';
        }
        return number;
    }

private:
    std::string_view rest_;
};

template <class Entry>
class Entries
{
public:
    constexpr auto begin() const { return entries_.begin(); }
    constexpr auto end() const { return entries_.begin() + count_; }
    constexpr std::size_t size() const { return static_cast<std::size_t>(count_); }
    constexpr bool empty() const { return count_ == 0; }

protected:
    constexpr void Add(const Entry& entry) { entries_.at(static_cast<std::size_t>(count_++)) = entry; }

private:
    std::array<Entry, 128> entries_{};
    int count_ = 0;
};
} // namespace tables

struct FieldEntry {
    std::string_view attribute;
    Place place;
};

class FieldTable : public tables::Entries<FieldEntry>
{
public:
    consteval FieldTable() = default;
    // A part that several tables share may follow the table's own.
    consteval FieldTable(std::string_view own, std::string_view shared = {})
    {
        for (const auto text : {own, shared}) {
            tables::Reader reader(text);
            for (auto name = reader.Word(); !name.empty(); name = reader.Word())
                Add({name, tables::Reader::ToPlace(reader.Word())});
        }
        for (const auto& [name, place] : *this) {
            if (place.slot < Place::kNumbers) fieldCount_ = std::max(fieldCount_, place.number + 1);
        }
    }

    constexpr int GetFieldCount() const { return fieldCount_; } // from 0 to the highest

private:
    int fieldCount_ = 0;
};

struct MemberEntry {
    int member = 0;
    Place place;
};

class MemberTable : public tables::Entries<MemberEntry>
{
public:
    consteval MemberTable(std::string_view text)
    {
        tables::Reader reader(text);
        for (auto members = reader.Word(); !members.empty(); members = reader.Word()) {
            const auto dots = members.find("..");
            const int first = tables::Reader::Number(members.substr(0, dots));
            const int last = dots == members.npos ? first : tables::Reader::Number(members.substr(dots + 2));
            const auto place = reader.Word();
            for (int i = 0; first + i <= last; ++i)
                Add({first + i, tables::Reader::ToPlace(place, i)});
        }
    }
};
