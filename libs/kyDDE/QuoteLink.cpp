#include "kyDDE/QuoteLink.h"

#include "core/Cipher.h"
#include "core/HttpServer.h"
#include "core/Thread.h"
#include "ui/Wnd.h"

#include <unistd.h>

namespace
{
// Users of one machine get ports of their own, the same at each start.
int GetPort() { return 20'000 + static_cast<int>(::getuid() % 10'000); }

CString GetKey(CSettingsKey settings)
{
    CString key = settings.GetSecret("SpreadsheetKey");
    if (key.empty()) {
        key = ToHex(RandomBytes(16));
        settings.Set("SpreadsheetKey", SettingSecret(key));
    }
    return key;
}

// A cell of the table. A text that a spreadsheet would take for a formula stays a text there.
CString ToCell(const CString& text)
{
    const bool isNumber = text.find_first_not_of("+-.,%0123456789") == CString::npos;
    const bool isFormula = !isNumber && CString("=+-@").find(text[0]) != CString::npos;
    return "\"" + CString(isFormula ? "'" : "") + Replace(text, "\"", "\"\"") + "\"";
}

// Asks the program on behalf of the server's thread.
inline constexpr Message<CString(const CString& symbols, const CString& fields)> WM_WRITETABLE{0x401};

class Writer : public CWnd
{
public:
    explicit Writer(ReadQuoteField read) : read_(read)
    {
        On(WM_WRITETABLE, &Writer::WriteTable);
        Create({});
    }
    ~Writer() override { DestroyWindow(); }

private:
    CString WriteTable(const CString& symbols, const CString& fields)
    {
        CString table = WriteRow({}, fields);
        for (const CString& symbol : Split(symbols, ","))
            table += WriteRow(symbol, fields);
        return table;
    }
    CString WriteRow(const CString& symbol, const CString& fields) const
    {
        std::vector<CString> cells;
        for (const CString& field : Split(fields, ","))
            cells.push_back(ToCell(read_(symbol, ToInt(field))));
        return Join(cells, ",") + "\r\n";
    }

    ReadQuoteField read_;
};

class Link
{
public:
    Link(ReadQuoteField read, const CSettingsKey& settings)
        : writer_(read), path_("/" + GetKey(settings) + "/"),
          server_(
              std::make_unique<CHttpServer>([this](const WebRequest& request) { return Answer(request); }, GetPort()))
    {
    }

    // A request may be waiting for this thread, which goes on answering while the server ends on another one.
    ~Link()
    {
        CWorkerThread([this](const CEvent&) { server_.reset(); }).Stop(kForever);
    }

    CString GetAddress(const CString& symbols, const CString& fields) const
    {
        const CString address = server_->GetAddress();
        return Left(address, static_cast<int>(address.size()) - 1) + path_ + symbols + "/" + fields + ".csv";
    }

private:
    WebReply Answer(const WebRequest& request) const
    {
        const std::vector<CString> parts = Split(request.target, "/");
        if (request.target.compare(0, path_.size(), path_) != 0 || parts.size() != 4) return {.status = 404};
        const CString fields = Replace(parts[3], ".csv", "");
        WebReply reply{.body = SendMessage(writer_.GetSafeHwnd(), WM_WRITETABLE(parts[2], fields))};
        reply.headers.Set("Content-Type", "text/csv; charset=utf-8");
        return reply;
    }

    Writer writer_;
    CString path_;
    std::unique_ptr<CHttpServer> server_;
};

std::unique_ptr<Link> quoteLink;
} // namespace

void InitDDEServer(ReadQuoteField read, CSettingsKey settings) { quoteLink = std::make_unique<Link>(read, settings); }
void FiniDDEServer() { quoteLink.reset(); }

CString GetQuoteTableAddress(const std::vector<CString>& symbols, const std::vector<int>& fields)
{
    std::vector<CString> numbers;
    for (const int field : fields)
        numbers.push_back(std::to_string(field));
    return quoteLink ? quoteLink->GetAddress(Join(symbols, ","), Join(numbers, ",")) : CString();
}
