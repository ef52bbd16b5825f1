#include "kyUI/HtmlExternal.h"

namespace
{
using Arguments = std::vector<CString>;

template <class T>
auto Read(const Arguments& arguments, std::size_t place)
{
    const CString text = place < arguments.size() ? arguments[place] : CString();
    if constexpr (std::is_same_v<T, int>) return ToInt(text);
    else return text;
}

template <class Result, class... P>
CString Invoke(CHtmlExternal& external, Result (CHtmlExternal::*operation)(P...), const Arguments& arguments)
{
    const auto call = [&]<std::size_t... Place>(std::index_sequence<Place...>)
    {
        return (external.*operation)(Read<P>(arguments, Place)...);
    };
    constexpr std::index_sequence_for<P...> kPlaces;
    if constexpr (std::is_void_v<Result>) return call(kPlaces), CString();
    else if constexpr (std::is_same_v<Result, CString>) return call(kPlaces);
    else return std::to_string(int{call(kPlaces)});
}

template <auto Member>
CString Call(CHtmlExternal& external, const Arguments& arguments)
{
    return Invoke(external, Member, arguments);
}

struct Operation {
    std::string_view name; // in the script
    CString (*call)(CHtmlExternal&, const Arguments&);
};
using E = CHtmlExternal;
constexpr Operation kOperations[] = {
    {"SetPageTitle", Call<&E::SetPageTitle>},
    {"SetPageContext", Call<&E::SetPageContext>},
    {"SetCommandSymbols", Call<&E::SetCommandSymbols>},
    {"SetSymbolUrlMap", Call<&E::SetSymbolUrlMap>},
    {"SetPageOption", Call<&E::SetPageOption>},
    {"PageNotify", Call<&E::PageNotify>},
    {"OnWriteLog", Call<&E::OnWriteLog>},
    {"RecalcScroll", Call<&E::RecalcScroll>},
    {"GetValue", Call<&E::GetValue>},
    {"GetClientSize", Call<&E::GetClientSize>},
    {"IsActivePane", Call<&E::IsActivePane>},
    {"SetFrameValues", Call<&E::SetFrameValues>},
    {"GetFrameValue", Call<&E::GetFrameValue>},
    {"SetFrameNamedValue", Call<&E::SetFrameNamedValue>},
    {"GetFrameNamedValue", Call<&E::GetFrameNamedValue>},
    {"SetModeValue", Call<&E::SetModeValue>},
    {"GetModeValue", Call<&E::GetModeValue>},
    {"RegValueExists", Call<&E::RegValueExists>},
    {"FindSymbolQuery", Call<&E::FindSymbolQuery>},
    {"AddSymbolsToGroup", Call<&E::AddSymbolsToGroup>},
    {"StartSymbolInput", Call<&E::StartSymbolInput>},
    {"ShowSymbolMenu", Call<&E::ShowSymbolMenu>},
    {"GetSymbolTitle", Call<&E::GetSymbolTitle>},
    {"GetSymbolLists", Call<&E::GetSymbolLists>},
    {"GetAccountHoldings", Call<&E::GetAccountHoldings>},
    {"OpenLinkByFlag", Call<&E::OpenLinkByFlag>},
    {"OpenTypedLink0", Call<&E::OpenTypedLink0>},
    {"OpenTypedLink52", Call<&E::OpenTypedLink52>},
    {"OpenTypedLink62", Call<&E::OpenTypedLink62>},
    {"OpenMenuUrl", Call<&E::OpenMenuUrl>},
    {"OpenInBrowser", Call<&E::OpenInBrowser>},
    {"DownloadFile", Call<&E::DownloadFile>},
    {"GetHtmlData", Call<&E::GetHtmlData>},
    {"AddHtmlData", Call<&E::AddHtmlData>},
    {"RemoveHtmlData", Call<&E::RemoveHtmlData>},
    {"ClearHtmlData", Call<&E::ClearHtmlData>},
    {"SubscribeQuotes", Call<&E::SubscribeQuotes>},
    {"SubscribeQuotesJSON", Call<&E::SubscribeQuotesJSON>},
    {"UnsubscribeQuotes", Call<&E::UnsubscribeQuotes>},
    {"ReadQuote", Call<&E::ReadQuote>},
    {"ReadSymbolQuoteJSON", Call<&E::ReadSymbolQuoteJSON>},
    {"AddTick", Call<&E::AddTick>},
    {"AddTickJSON", Call<&E::AddTickJSON>},
    {"RemoveTick", Call<&E::RemoveTick>},
    {"ReadTick", Call<&E::ReadTick>},
    {"ReadTickJSONCall", Call<&E::ReadTickJSONCall>},
    {"SelectMenu", Call<&E::SelectMenu>},
    {"SetMenuText1", Call<&E::SetMenuText1>},
    {"SetMenuText2", Call<&E::SetMenuText2>},
    {"SetMenuFilter", Call<&E::SetMenuFilter>},
    {"SetChequeSelection", Call<&E::SetChequeSelection>},
    {"SetChequeSelectionToOwner", Call<&E::SetChequeSelectionToOwner>},
    {"GetChequeSelection", Call<&E::GetChequeSelection>},
    {"GetChequeSelection2", Call<&E::GetChequeSelection2>},
    {"KYCSubmit", Call<&E::KYCSubmit>},
    {"KYCNavigate", Call<&E::KYCNavigate>},
    {"Alert", Call<&E::Alert>},
    {"BringToFront", Call<&E::BringToFront>},
};
} // namespace

std::vector<CString> GetExternalNames()
{
    std::vector<CString> names;
    for (const Operation& operation : kOperations)
        names.emplace_back(operation.name);
    return names;
}

CString CallExternal(CHtmlExternal& external, const CString& name, const Arguments& arguments)
{
    const auto operation = std::ranges::find(kOperations, name, &Operation::name);
    return operation == std::end(kOperations) ? CString() : operation->call(external, arguments);
}
