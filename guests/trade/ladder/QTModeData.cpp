/*
 * Turns the settings of one quick-trade window into XML and back, and corrects loaded values that
 * can't be used. Each version describes its elements in a table of pointers to members; Write and
 * Read both walk that table, so a field added there is saved and loaded without further code. Load
 * finds the window's element by its index, reads what is there over the present values and applies
 * its corrections last. Only the items of the color set are handled outside the table. The fifth
 * version can also fill itself from the application's settings.
 */
#include "trade/ladder/QTModeData.h"

#include "core/Settings.h"
#include "core/Xml.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeColor.h"
#include "kyUtil/AttrSet.h"
#include "trade/touch/MITTask.h"

namespace
{
using Me = CQTModeData;

constexpr const char* kColorSet = "ColorSet";
constexpr const char* kPlace = "DLG";
constexpr const char* kLastStock = "LastStock";

// The dialog would show any other value as one of these.
constexpr struct {
    // Both ends are allowed. Load sets a value outside them to 1 and not to the nearer end, so 1
    // has to lie within every range: a spreadNum of 400 becomes 1, not 10.
    int CQTModeData::*value;
    int least, most;
} kChoices[] = {{&Me::spreadPt, 1, 3}, {&Me::spreadNum, 1, 10}, {&Me::fontSize, 0, 3}};

// The place in this list is the index of the color item. A list that is too short would still
// compile, with zeros at its end.
constexpr int kDefaultGrounds[CQTModeData::kColors] = {55, 55, 57, 59, 59, 63, 64, 65, 66, 50, 51, 51, 54, 51};

CString Escape(CString text)
{
    // The ampersand has to come first. After the others it would change their results too, and "<"
    // would end as "&amp;lt;". The apostrophe is here because Write puts values between
    // apostrophes.
    constexpr std::pair<const char*, const char*> kMarks[] = {{"&", "&amp;"}, {"<", "&lt;"}, {"'", "&apos;"}};
    for (const auto& [mark, written] : kMarks)
        text = Replace(text, mark, written);
    return text;
}

// No value means that the text could not be read, which lets Read keep what the field had.
std::optional<int> ReadInt(const CString& text)
{
    int value = 0;
    return FromAttr(text, value) ? std::optional(value) : std::nullopt;
}

std::vector<int> ReadInts(const CString& text)
{
    std::vector<int> values;
    // A part that can't be read is left out and those behind it move up: "1,x,3" gives 1 and 3.
    for (const CString& part : Split(text, ","))
        if (const std::optional<int> value = ReadInt(part)) values.push_back(*value);
    return values;
}

std::vector<CString> SplitProducts(const CString& text)
{
    std::vector<CString> products = Split(text, ",");
    // Empty names, as between two commas, are no products.
    std::erase(products, CString());
    return products;
}

COLORREF ToColor(int value) { return {static_cast<std::uint32_t>(value)}; }
int ToNumber(COLORREF color) { return static_cast<int>(color.value); }
} // namespace

std::vector<CQTModeData::ColorItem> CQTModeData::GetDefaultColors()
{
    std::vector<ColorItem> items;
    for (int index = 0; index < kColors; ++index)
        items.push_back({GetColor(static_cast<ColorIndexVaz>(kDefaultGrounds[index])), {}, index});
    return items;
}

// --- The file

CString CQTModeData::Write(const Element& element) const
{
    CString line = Format("\t<%s", element.name);
    // The last branch takes texts without asking, so a field needs one of its members set. Flags
    // are written as 1 or 0. Only texts can hold marks that need Escape.
    for (const Field& field : element.fields) {
        const CString value = field.flag      ? std::to_string(this->*field.flag)
                              : field.number  ? std::to_string(this->*field.number)
                              : field.text    ? Escape(this->*field.text)
                              : field.numbers ? ToAttr(this->*field.numbers)
                                              : Escape(Join(this->*field.texts, ","));
        line += Format(" %s='%s'", field.name, value);
    }
    return line + element.end + "\n";
}

CString CQTModeData::ToXml() const
{
    CString text = Format("<QTModeData Index='%d' >\n", index);
    for (const Element& element : GetElements()) {
        text += Write(element);
        // Its start tag ends with " >" and is still open here, so the items and the closing tag
        // follow. All other elements are complete after Write.
        if (CString(element.name) != kColorSet) continue;
        for (const ColorItem& item : colors)
            text += Format("\t\t<Item Index='%d' BKColor='%d' FnColor='%d' />\n",
                           item.index,
                           ToNumber(item.background),
                           ToNumber(item.text));
        text += "\t</ColorSet>\n";
    }
    return text + "</QTModeData>\n";
}

void CQTModeData::Load(const CXmlNode& root, int bar)
{
    index = bar;
    for (const CXmlNode& data : root.GetChildren("QTModeData")) {
        // An element without an index counts as -1, so it is not taken for window 0.
        if (data.GetInt("Index", -1) != bar) continue;
        for (const Element& element : GetElements())
            if (const CXmlNode node = data.SelectSingleNode(element.name)) Read(node, element);
    }
    // The fifth version does store this switch, so it has to be cleared after the fields are read.
    // A stored 1 has no effect.
    marketPriceOrder = false;
    lastVol = std::max(lastVol, 0);
    for (const auto& choice : kChoices)
        if (this->*choice.value < choice.least || this->*choice.value > choice.most) this->*choice.value = 1;
    for (int* const price : {&mitBuyPrice, &mitSellPrice}) // with any other one an order would wait for ever
        *price = std::clamp(*price, touchprice::Flat, touchprice::MostSteps);
}

void CQTModeData::Read(const CXmlNode& node, const Element& element)
{
    const CString name = element.name;
    for (const Field& field : element.fields) {
        // A name in the table may carry a blank that is written but is no part of the attribute's
        // name, as "SplitVol " does.
        const std::optional<CString> value = node.FindAttribute(Trim(field.name));
        if (!value || (field.needs && !node.FindAttribute(field.needs))) continue;
        if (field.text) this->*field.text = *value;
        if (field.numbers) this->*field.numbers = ReadInts(*value);
        if (field.texts) this->*field.texts = SplitProducts(*value);
        const std::optional<int> number = ReadInt(*value);
        // Any number but 0 turns a flag on. One that is unreadable leaves it.
        if (field.flag && number) this->*field.flag = *number != 0;
        if (field.number && number) this->*field.number = *number;
        // With XPT='100' and YPT='x' all four become 0, and CX and CY are not read any more. A
        // missing attribute does not lead here, as the loop has passed over it.
        if (name == kPlace && !number) {
            xpt = ypt = cx = cy = 0; // half a place is none
            break;
        }
    }
    if (name == kColorSet) ReadColors(node);
    constexpr int kContracts[] = {1, 2, 3, 6, 16, 17};
    // This waits for the end of the loop, so that lastDeal and lastProdID are both those of the
    // file.
    if (name == kLastStock && std::ranges::count(kContracts, lastDeal) > 0)
        lastProdID = COrderUtil::GetOrderedSymbol(lastProdID);
}

void CQTModeData::ReadColors(const CXmlNode& set)
{
    std::vector<ColorItem> read;
    for (const CXmlNode& item : set.GetChildren())
        read.push_back({ToColor(item.GetInt("BKColor")),
                        ToColor(item.GetInt("FnColor")),
                        item.GetInt("Index", static_cast<int>(read.size()))});
    // A set without items keeps the former colors. One with too few is stored, but GetLadderColors
    // won't use it.
    if (!read.empty()) colors = std::move(read);
}

void CQTModeData::FilterFiveProd()
{
    std::vector<CString> kept;
    for (const CString& product : fiveProd) {
        // The exchange is what follows the last dot. "MXFN01.TF" and "HELD.*" stay; "2330.TW"
        // goes, and so does a name without a dot or with nothing on one side of it.
        const std::size_t dot = product.rfind('.');
        const CString exchange = dot == CString::npos || dot == 0 ? CString() : product.substr(dot + 1);
        if (!exchange.empty() && CompareNoCase(exchange, "tw") != 0) kept.push_back(product);
    }
    // If nothing would be left, the list stays as it was, stocks included.
    if (!kept.empty()) fiveProd = std::move(kept);
}

// --- Rules

void CQTModeData::SetVolList(const std::vector<int>& list)
{
    volumes = list;
    std::erase(volumes, 0);
}

// Every side but Buy gets the price for selling.
int CQTModeData::GetMITPrice(Lm_BS side) const { return side == Lm_BS::Buy ? mitBuyPrice : mitSellPrice; }

void CQTModeData::SetMITPrice(Lm_BS side, int price)
{
    // Load moves a bad price to the nearest end; here it is ignored, and the price chosen before
    // stays.
    if (price >= touchprice::Flat && price <= touchprice::MostSteps)
        (side == Lm_BS::Buy ? mitBuyPrice : mitSellPrice) = price;
}

std::vector<CQTModeData::ColorItem> CQTModeData::GetLadderColors() const
{
    // Only the number of items counts here, not their indexes.
    return colors.size() == kColors ? colors : GetDefaultColors();
}

// --- What the versions keep

namespace
{
using Element = CQTModeData::Element;
using FieldList = std::vector<CQTModeData::Field>;

FieldList Concat(std::initializer_list<FieldList> parts)
{
    FieldList all;
    for (const FieldList& part : parts)
        all.insert(all.end(), part.begin(), part.end());
    return all;
}

// A flag is the second member of Field and can do without its name. The other kinds need a
// designator, or the pointer would meet the wrong member.
const FieldList kClicks{{"DblClk", &Me::dblClk},
                        {"ShowCom", &Me::showCom},
                        {"RBtnDel", &Me::rBtnDel},
                        {.name = "LockMatchPrice", .number = &Me::lockMatchPrice}};
const FieldList kPrices{{"SpreadOrder", &Me::spreadOrder},
                        {.name = "SpreadPt", .number = &Me::spreadPt},
                        {.name = "SpreadNum", .number = &Me::spreadNum},
                        {"SideBar", &Me::sideBar},
                        {"TopMost", &Me::topMost},
                        {.name = "Vol", .numbers = &Me::volumes},
                        {"FiveCenter", &Me::fiveCenter}};
const Element kLastOrder{kLastStock,
                         {{.name = "LastDeal", .number = &Me::lastDeal},
                          {.name = "LastProdID", .text = &Me::lastProdID},
                          {.name = "LastAccount", .text = &Me::lastAccount},
                          {.name = "LastVol", .number = &Me::lastVol},
                          {.name = "LastOffset", .number = &Me::lastOffset},
                          {.name = "LastCond", .number = &Me::lastCond},
                          {.name = "LastTT", .number = &Me::lastTT},
                          {.name = "LastOT", .number = &Me::lastOT}}};
const Element kKeys{"Key", {{"Enable", &Me::hotKeys}, {.name = "Check", .numbers = &Me::keyCheck}}};
// Show comes first, so it is already read when a bad coordinate ends the loop in Read.
const Element kWindow{kPlace,
                      {{"Show", &Me::show},
                       {.name = "XPT", .number = &Me::xpt},
                       {.name = "YPT", .number = &Me::ypt},
                       {.name = "CX", .number = &Me::cx},
                       {.name = "CY", .number = &Me::cy}}};
const Element kFiveProducts{"FiveProd", {{.name = "ProdID", .texts = &Me::fiveProd}}};
const Element kProducts{"ProdList", {{.name = "ProdID", .texts = &Me::prodList}}};
} // namespace

const std::vector<CQTModeData::Element>& CQTModeData5::GetElements() const
{
    // Built at the first call from the tables above. A call from the initialization of a global
    // object elsewhere could find those still empty.
    static const std::vector<Element> elements = {
        {"Normal",
         Concat({kClicks,
                 {{"AutoQuery", &Me::autoQuery}},
                 kPrices,
                 {{"MarketPriceOrder", &Me::marketPriceOrder}, {"ShowFullMatch", &Me::showFullMatch}}})},
        kLastOrder,
        kKeys,
        kWindow,
        {kColorSet, {{.name = "FontSize", .number = &Me::fontSize}}, " >"},
        kFiveProducts,
        kProducts,
        {"MIT",
         {{"Enable", &Me::mitEnable},
          {.name = "BuyPrice", .number = &Me::mitBuyPrice},
          {.name = "SellPrice", .number = &Me::mitSellPrice},
          {.name = "VolMonitor", .number = &Me::volMonitor}}},
    };
    return elements;
}

const std::vector<CQTModeData::Element>& CQTModeData4::GetElements() const
{
    // SplitVol is written as "SplitVol ='0'" and found again by its trimmed name. MatchRpt is
    // ignored in an element that has no SplitVol.
    static const std::vector<Element> elements = {
        {"Normal",
         Concat({kClicks,
                 kPrices,
                 {{"TimerHolding", &Me::timerHolding},
                  {"EnableSplit", &Me::enableSplit},
                  {.name = "SplitVol ", .number = &Me::splitVol}, // the blank belongs to the file
                  {.name = "MatchRpt", .flag = &Me::matchRpt, .needs = "SplitVol"}}}),
         "/>"},
        kLastOrder,
        kKeys,
        kWindow,
        {kColorSet, {{.name = "FontSize", .number = &Me::fontSize}, {"FontStyle", &Me::fontStyle}}, " >"},
        kFiveProducts,
        kProducts,
        {"QuotWhite", {{"Enable", &Me::quotWhite}}},
    };
    return elements;
}

// --- What the windows of a version share

void CQTModeData::CopyCommonFrom(const CQTModeData& other)
{
    dblClk = other.dblClk;
    rBtnDel = other.rBtnDel;
    showCom = other.showCom;
    // Takes the effective value: if the other window has its hot keys on, the copy gets false even
    // where the switch itself is set.
    spreadOrder = other.GetSpreadOrder();
    spreadPt = other.spreadPt;
    spreadNum = other.spreadNum;
    hotKeys = other.hotKeys;
    keyCheck = other.keyCheck;
}

void CQTModeData4::CopyCommonFrom(const CQTModeData& other)
{
    CQTModeData::CopyCommonFrom(other);
    timerHolding = other.timerHolding;
    enableSplit = other.enableSplit;
    splitVol = other.splitVol;
}

// --- Before there was a file

// "volumes and switches; hot keys; font and colors", in a section of the application's settings.
bool CQTModeData5::LoadLegacyRegistry()
{
    constexpr const char* kSection = "Settings";
    constexpr bool CQTModeData::*kSwitches[] = {&Me::dblClk, &Me::rBtnDel, &Me::showCom, &Me::spreadOrder};
    // Places in the first part: 0 to 7 are volumes, 8 to 11 the switches in the order of
    // kSwitches, and 12 to 15 those named here.
    constexpr int kVolumes = 8, kSpreadPt = 12, kSpreadNum = 13, kSideBar = 14, kMarket = 15, kCount = 16;
    // Read before the check below, so it is set even when the result is false.
    lockMatchPrice = GetProfileInt(kSection, "TradeBarLock", 1);
    std::vector<CString> parts = Split(GetProfileString(kSection, "TradeBarSettingNew"), ";");
    std::erase(parts, CString());
    if (parts.empty()) return false;
    // Missing parts become empty ones, so that all three can be read below.
    parts.resize(3);

    std::vector<int> numbers = ReadInts(parts[0]);
    // A short list is filled up with zeros: missing switches are off, and spreadNum is raised to 1
    // below.
    numbers.resize(std::max<std::size_t>(numbers.size(), kCount));
    volumes.assign(numbers.begin(), numbers.begin() + kVolumes);
    for (int place = 0; place < std::ssize(kSwitches); ++place)
        this->*kSwitches[place] = numbers[kVolumes + place] != 0;
    spreadPt = numbers[kSpreadPt];
    spreadNum = std::max(numbers[kSpreadNum], 1);
    sideBar = numbers[kSideBar] != 0;
    marketPriceOrder = numbers[kMarket] != 0;
    if (const std::vector<int> keys = ReadInts(parts[1]); !keys.empty()) {
        hotKeys = keys[0] != 0;
        // The first number is the switch and the rest are the keys: "1,0,4" turns them on with
        // places 0 and 4.
        keyCheck.assign(keys.begin() + 1, keys.end());
    }
    const std::vector<int> look = ReadInts(parts[2]); // the font, how many numbers follow, and pairs of colors
    if (!look.empty()) fontSize = look[0];
    // Item 0 has its pair at places 2 and 3, item 1 at 4 and 5. Six numbers thus fill two items;
    // the others keep their colors, and half a pair is ignored.
    for (std::size_t item = 0; item < colors.size() && 2 * item + 3 < look.size(); ++item) {
        colors[item].background = ToColor(look[2 * item + 2]);
        colors[item].text = ToColor(look[2 * item + 3]);
    }
    topMost = GetProfileInt(kSection, "TopMost", 1) != 0;
    return true;
}
