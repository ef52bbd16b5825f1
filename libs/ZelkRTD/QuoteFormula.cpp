/*
 * Lets a worksheet cell show one field of a quote: GetQuoteFormula writes a formula that calls an
 * address, and the topic behind it answers from linked quotes. ZelkRTDInit must come first, since
 * the formula also asks the topic whether a field is text.
 */
#include "ZelkRTD/QuoteFormula.h"

#include "kyExcelAp/ExcelServer.h"
#include "kyExcelAp/LinkedQuotes.h"

namespace
{
constexpr const char* kTopic = "value";

class CValueTopic final : public ISheetTopic
{
public:
    CValueTopic(IStockService& stocks, const QuoteReader& reader) : quotes(stocks, reader)
    {
        SetSheetTopic(kTopic, this);
    }
    // Runs before quotes is destroyed, so no request can be handed to a topic without its quotes.
    ~CValueTopic() { SetSheetTopic(kTopic, nullptr); }

    SheetAnswer Answer(const SheetRequest& request) override
    {
        if (request.symbols.size() != 1 || request.fields.size() != 1) return {};
        // Null means the quote has not arrived yet, which is answered as incomplete instead of as
        // an empty value.
        const auto rows = quotes.Read(request);
        return rows ? SheetAnswer{.text = rows->front().front(), .contentType = "text/plain"}
                    : SheetAnswer{.isComplete = false};
    }

    CLinkedQuotes quotes;
};

std::unique_ptr<CValueTopic> values;
} // namespace

void ZelkRTDInit(IStockService& stocks, const QuoteReader& reader)
{
    values = std::make_unique<CValueTopic>(stocks, reader);
}

void ZelkRTDFini() { values.reset(); }

void OnZelkRTDNotify(const RvNotify& notify)
{
    // Notifications may come before Init or after Fini.
    if (values) values->quotes.OnNotify(notify);
}

CString GetQuoteFormula(const CString& symbol, int field)
{
    const CString address = GetSheetAddress(kTopic, {{symbol}, {field}});
    if (address.empty()) return {};
    const CString text = Format("WEBSERVICE(\"%s\")", address);
    if (values->quotes.IsText(field)) return "=" + text;
    return Format("=IFERROR(NUMBERVALUE(%s;\".\");%s)", text, text); // times, and what is missing, stay as they are
}
