/*
 * Reads the field numbers out of a header and an XML file with a pattern for each, and looks every
 * match up in the table of traits.
 */
#include "kyStock/FieldTraits.h"

#include <fstream>
#include <regex>

// A column without a row would be a grey number without a word of warning.
TEST(FieldTraits, EachNamedFieldAndEachOfferedColumnHasItsRow)
{
    const std::pair<const char*, std::regex> kSources[] = {
        {LIBS "/RvProxy/Fields.h", std::regex(R"(constexpr \w+ (\w+)(?:\{| = )(\d+)[};])")},
        {LIBS "/kyRcFile/package/files/fields.xml", std::regex(R"re(<Field (ID)="(\d+)")re")}};
    // Field 0 gives the row for unknown fields; the others are compared with it by address.
    const FieldTraits& none = GetFieldTraits(0);
    for (const auto& [path, field] : kSources) {
        int found = 0;
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);) {
            std::smatch match;
            if (!std::regex_search(line, match, field)) continue;
            ++found;
            EXPECT_NE(&GetFieldTraits(std::stoi(match[2])), &none) << match[1] << " " << match[2];
        }
        // A file that can't be opened, or a pattern that no longer fits, would otherwise pass
        // without a single check.
        EXPECT_GT(found, 100) << path;
    }
}
