// What a quote table's own last column says of its symbols. The market has no such field.
#pragma once

#include "core/Text.h"
#include "resources/colors/Schemes.h"

#include <optional>

struct QuoteMessage {
    CString text;
    color::Slot color = color::Text;
};

class IQuoteMessages
{
public:
    virtual std::optional<QuoteMessage> GetSignalTextAndColor(const CString& symbol) const = 0;

protected:
    ~IQuoteMessages() = default;
};
