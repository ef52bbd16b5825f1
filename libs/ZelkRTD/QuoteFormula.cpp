#include "ZelkRTD/QuoteFormula.h"

#include "kyExcelAp/ExcelServer.h"
#include "kyExcelAp/LinkedQuotes.h"

namespace
{
constexpr const char* kTopic = "value";

class CValueTopic final : public ISheetTopic
{
public:
    explicit CValueTopic(IStockService& stocks) : quotes(stocks) { SetSheetTopic(kTopic, this); }
    ~CValueTopic() { SetSheetTopic(kTopic, nullptr); }

    SheetAnswer Answer(const SheetRequest& request) override
    {
        SheetAnswer answer{.contentType = "text/plain"};
        if (request.symbols.size() != 1 || request.fields.size() != 1) return answer;
        answer.isComplete = quotes.Want(request.symbols);
        answer.text = quotes.GetText(request.symbols.front(), request.fields.front());
        return answer;
    }

    CLinkedQuotes quotes;
};

std::unique_ptr<CValueTopic> values;
} // namespace

void ZelkRTDInit(IStockService& stocks) { values = std::make_unique<CValueTopic>(stocks); }
void ZelkRTDFini() { values.reset(); }

void OnZelkRTDNotify(const RvNotify& notify)
{
    if (values) values->quotes.OnNotify(notify);
}

CString GetQuoteFormula(const CString& symbol, int field)
{
    const CString address = GetSheetAddress(kTopic, {{symbol}, {field}});
    return address.empty() ? address : Format("=WEBSERVICE(\"%s\")", address);
}
