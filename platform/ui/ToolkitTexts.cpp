/*
 * Gives the toolkit's own menu texts, such as those for editing and scrolling, in the words of the
 * program's string resources. The toolkit asks the installed translator with its English text,
 * which is looked up in a table of resource ids.
 */
#include "ui/inside/ToolkitTexts.h"

#include "core/Resource.h"

#include <QCoreApplication>
#include <QTranslator>

namespace
{
// By the ids of the language library.
constexpr std::pair<std::string_view, int> kTexts[] = {
    {"&Undo", 64155},       {"&Redo", 64156},       {"Cu&t", 64157},         {"&Copy", 64158},
    {"&Paste", 64159},      {"Delete", 64160},      {"Select All", 64161},   {"&Select All", 64161},
    {"&Step up", 64162},    {"Step &down", 64163},  {"Scroll here", 64164},  {"Top", 64165},
    {"Bottom", 64166},      {"Left edge", 64167},   {"Right edge", 64168},   {"Page up", 64169},
    {"Page down", 64170},   {"Page left", 64171},   {"Page right", 64172},   {"Scroll up", 64173},
    {"Scroll down", 64174}, {"Scroll left", 64175}, {"Scroll right", 64176},
};

class Texts : public QTranslator
{
public:
    using QTranslator::QTranslator;

    // No translation file is loaded here, so the base class would call itself empty.
    bool isEmpty() const override { return false; }
    // A null text: it stays as it is.
    QString translate(const char*, const char* source, const char*, int) const override
    {
        // The whole text must match, with its ampersand, hence two entries for 64161. The context
        // is ignored.
        const auto found = std::ranges::find(kTexts, source, &std::pair<std::string_view, int>::first);
        if (found == std::end(kTexts)) return {};
        const CString text = LoadString(found->second);
        return text.empty() ? QString() : QString::fromStdString(text);
    }
};
} // namespace

// The application owns the translator, so it must exist before this call.
void SetToolkitTexts() { QCoreApplication::installTranslator(new Texts(QCoreApplication::instance())); }
