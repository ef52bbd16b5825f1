/*
 * Checks how a value of a quote becomes a text, a colour and pixels in a cell. The tests with the
 * fixture put quotes into the feed of a MarketHost, take a CStockKey from GetKey, resolve text and
 * colour with ResolveQuoteFieldText and, where drawing matters, hand them to DrawQuoteCell on a
 * memory dc whose pixels they read back. Quotes are set before a key is taken, since GetKey is
 * what asks for them and waits. The tests of formats and fonts need no fixture and compare strings
 * and sizes.
 */
#include "draw/FieldColors.h"
#include "draw/Formats.h"
#include "draw/SymbolStates.h"
#include "draw/tests/QuoteTable.h"
#include "kySymbol/SymbolTable.h"
#include "kySymbol/tests/TestSource.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

namespace
{
// The host and its feed are made anew for each test, but the colour rules lie in the global
// GetSysParam and would outlive it, so they are cleared before and after. SetUp loads scheme 0,
// and SetRule relies on that.
class CellTest : public testing::Test
{
protected:
    void SetUp() override
    {
        LoadResources();
        colors_.LoadScheme(0);
        host_ = std::make_unique<MarketHost>(MakeSymbols(), MakeSteps());
        SetQuotes(host_->feed);
        GetSysParam().fieldColors.clear();
    }
    ~CellTest() override { GetSysParam().fieldColors.clear(); }

    // UpdateQuote asks for the quote and Settle lets it arrive, so the key can be read as soon as
    // it is handed out.
    std::unique_ptr<CStockKey> GetKey(const CString& id)
    {
        auto key = std::make_unique<CStockKey>();
        key->Setup(id);
        key->UpdateQuote();
        host_->Settle();
        return key;
    }
    // The list has kSchemeCount entries for each field, and fields count from 1, so (field - 1) *
    // kSchemeCount is the entry of scheme 0. The assign sets all others back to kColorByField: a
    // second call replaces the first rule and does not add to it.
    void SetRule(int field, unsigned rule)
    {
        GetSysParam().fieldColors.assign(999 * kSchemeCount, kColorByField);
        GetSysParam().fieldColors[(field - 1) * kSchemeCount] = rule;
    }

    std::unique_ptr<MarketHost> host_;
    CColorSet colors_;
};

TEST_F(CellTest, ShowsValuesAsCustomersKnowThem)
{
    struct Case {
        const char* symbol;
        int field;
        const char* text;
        color::Slot color;
    };
    // 1095.00 with +15.00 means a reference of 1080.00, hence Rise. The inner volume has the
    // colour Fall although the price of its symbol rose, and a value that is missing is "--" in
    // the plain text colour. Prices at a limit have colours of their own, apart from Rise and
    // Fall.
    constexpr Case kCases[] = {
        {"2330.TW", field::Price, "1095.00", color::Rise},
        {"2317.TW", field::Price, "181.00", color::Fall},
        {"2412.TW", field::Price, "124.00", color::Text},
        {"2454.TW", field::Price, "1430.00", color::LimitUpText},
        {"2603.TW", field::Price, "185.00", color::LimitDownText},
        {"TXF1.TF", field::Price, "23256", color::Rise},
        {"2330.TW", field::Change, "+15.00", color::Rise},
        {"2317.TW", field::ChangeRatio, "-1.36%", color::Fall},
        {"2330.TW", field::TotalVolume, "28164", color::Text},
        {"2330.TW", field::InnerVolume, "9388", color::Fall},
        {"2330.TW", field::Name, "晨曜電", color::SymbolName},
        {"9999.TW", field::Price, "--", color::Text},
        {"2330.TW", field::OpenInterest, "--", color::Text},
    };
    for (const Case& each : kCases) {
        const QuoteValue shown = ResolveQuoteFieldText(colors_, *GetKey(each.symbol), each.field);
        EXPECT_EQ(shown.text, each.text) << each.symbol << " " << each.field;
        EXPECT_EQ(shown.color, colors_.GetColor(each.color)) << each.symbol << " " << each.field;
    }
}

TEST_F(CellTest, AHaltOfOddLotsHasItsOwnMarkWhereThereIsRoom)
{
    // The first symbol is halted in its odd lots alone, the second in its whole lots alone, so
    // that a mix-up of the two states shows.
    host_->feed.SetQuote("2330.TW", {{field::OddState, '0'}, {field::OddMatchDelayed, '2'}});
    host_->feed.SetQuote("2317.TW", {{field::State, '2'}});
    const auto delayed = GetKey("2330.TW");
    EXPECT_EQ(CString(FindOddLotBadge(*delayed)->meaning), "暂缓撮合且瞬间趋涨");

    CMemDC dc({100, 30});
    dc.SelectObject(CFont({.height = -16}));
    const CRect narrow{10, 0, 29, 30};
    const CRect wide{10, 0, 100, 30};
    // DrawHaltMark gives back the room that is left beside its mark. 19 pixels are too few for it,
    // so the whole rect comes back; of the 90 pixels in the wide one it takes 24, from 10 to 34.
    EXPECT_EQ(DrawHaltMark(dc, narrow, *delayed, colors_), narrow);
    EXPECT_EQ(DrawHaltMark(dc, wide, *GetKey("2317.TW"), colors_), wide) << "only its whole lots are halted";
    // This pixel must be read before the next call, which draws its mark on the same dc. Until
    // then it is black, so neither call above has painted here.
    EXPECT_EQ(dc.GetPixel({14, 7}), RGB(0, 0, 0));
    EXPECT_EQ(DrawHaltMark(dc, wide, *delayed, colors_), (CRect{34, 0, 100, 30}));
    EXPECT_EQ(dc.GetPixel({14, 7}), colors_.GetColor(FindOddLotBadge(*delayed)->ink));
}

// A spread of futures may stand at 0, and symbols without limits have limits of 0.
TEST_F(CellTest, APriceOfZeroIsAtNoLimit)
{
    // Compared alone, a price of 0 would equal both limits at once.
    host_->feed.SetQuote("TXF1.TF", {{field::Price, 0}, {field::LimitUp, 0}, {field::LimitDown, 0}});
    EXPECT_EQ(GetPriceLimit(*GetKey("TXF1.TF"), 0), PriceLimit::None);
}

TEST_F(CellTest, TheCustomersColoursGoBeforeTheFieldsOwn)
{
    // Both keys are made before a rule is set: a rule counts from the moment a colour is asked
    // for, without a new key.
    const auto rising = GetKey("2330.TW"), atLimit = GetKey("2603.TW");
    const auto getColor = [&](const CStockKey& key, int field) {
        return ResolveQuoteFieldText(colors_, key, field).color;
    };
    SetRule(field::Price, kColorByPriceExchanged);
    EXPECT_EQ(getColor(*rising, field::Price), colors_.GetColor(color::Fall));
    SetRule(field::TotalVolume, kColorByPrice);
    EXPECT_EQ(getColor(*rising, field::TotalVolume), colors_.GetColor(color::Rise));
    // This symbol is at its lower limit, yet a volume that follows the price gets the plain Fall
    // and not the LimitDownText that the price itself has.
    EXPECT_EQ(getColor(*atLimit, field::TotalVolume), colors_.GetColor(color::Fall));
    // A rule may also be a colour itself, which then comes back unchanged.
    SetRule(field::TotalVolume, 0x00123456);
    EXPECT_EQ(getColor(*rising, field::TotalVolume), COLORREF{0x00123456});
    // With a list this short the rule just set no longer counts, and the volume falls back to its
    // own colour.
    GetSysParam().fieldColors.resize(12); // of a program with other fields
    EXPECT_EQ(getColor(*rising, field::TotalVolume), colors_.GetColor(color::Text));
}

TEST_F(CellTest, NamesHaveTheColourOfTheirGroup)
{
    constexpr int kSymbolGroups = 6;
    // The rows name the groups, and 32 is the second. The set is asked for once and settled here,
    // so that it is there before a colour depends on it.
    host_->feed.infoSets[kSymbolGroups] = {.rows = {{{"31"}}, {{"32"}}}};
    CStockKey::GetInfoData(kSymbolGroups);
    host_->Settle();

    TestSource source;
    // With one exchange authorised, 2330.HK is not in the table and gets the colour of symbols
    // without data. 2317.TW is the one that is given a group, while 2330.TW has none and keeps the
    // usual colour of names.
    source.authorized = {kExchTW};
    source.symbols[1].facts.Set({field::NameGroup, 32});
    CSymbolTableMgr table(source);
    table.InitAuthorizedExch();
    GetSysParam().symbolColors.clear();
    EXPECT_EQ(colors_.GetSymbolTextColor("2330.TW", table), colors_.GetColor(color::SymbolName));
    EXPECT_EQ(colors_.GetSymbolTextColor("2330.HK", table), colors_.GetColor(color::SymbolWithoutData));
    EXPECT_EQ(colors_.GetSymbolTextColor("2317.TW", table), RGB(255, 255, 255));
    // Without a list the group was white. Now its colour comes from the seventh entry, which is
    // the only one that is not 0, so a wrong index would show as black.
    GetSysParam().symbolColors = {0, 0, 0, 0, 0, 0, 0x112233};
    EXPECT_EQ(colors_.GetSymbolTextColor("2317.TW", table), COLORREF{0x112233});
    GetSysParam().symbolColors.clear();
}

// Tables show the match of the moment, and what tells of trades keeps to these.
TEST_F(CellTest, ATrialMatchIsShownAndColouredAsAPriceButIsNoTrade)
{
    // Prices are whole numbers of hundredths: 109'000 is 1090.00, and a change of 1'000 is +10.00
    // against a reference of 1080.00.
    const Fields rising = {{field::TrialTime, 32'000},
                           {field::TrialPrice, 109'000},
                           {field::TrialVolume, 503},
                           {field::TrialTotalVolume, 28'164},
                           {field::TrialChange, 1'000}};
    // In state '3' there is a trial match and no trade yet, so the traded price is "--". In state
    // '0' the trial fields are still in the quote but must be passed over: 1070.00 is below
    // 1080.00, hence Fall. In state '6' there are both, and the trial match is shown while the
    // trade stays readable.
    const struct {
        int state;
        int price;
        const char* shown;
        const char* traded;
        const char* volume;
        color::Slot color;
    } kCases[] = {{'3', 0, "1090.00", "--", "503", color::Rise},
                  {'0', 107'000, "1070.00", "1070.00", "12", color::Fall},
                  {'6', 107'000, "1090.00", "1070.00", "503", color::Rise}};
    SetRule(field::TotalVolume, kColorByPrice);
    host_->feed.SetQuote("2330.TW", rising);
    for (const auto& each : kCases) {
        SCOPED_TRACE(static_cast<char>(each.state));
        // This adds to the quote set above and leaves its trial fields as they are; without them
        // the states '3' and '6' would have nothing to show.
        host_->feed.SetQuote("2330.TW", {{field::State, each.state}, {field::Price, each.price}, {field::Volume, 12}});
        const auto key = GetKey("2330.TW");
        EXPECT_EQ(CalcFieldValue(*key, field::Price).text, each.shown);
        EXPECT_EQ(CalcFieldValue(*key, field::Volume).text, each.volume);
        EXPECT_EQ(ReadTradedValue(*key, field::Price).text, each.traded);
        EXPECT_EQ(ReadTradedValue(*key, field::Volume).text, "12");
        // The loop must end with true, since the check after it is about a page that fills the
        // screen. There 1070.00 is a low under the reference and still gets Rise in the first and
        // the last case.
        for (const bool fillsScreen : {false, true}) {
            colors_.SetFillsScreen(fillsScreen);
            EXPECT_EQ(ResolveQuoteFieldText(colors_, *key, field::Price).color, colors_.GetColor(each.color));
            EXPECT_EQ(ResolveQuoteFieldText(colors_, *key, field::TotalVolume).color, colors_.GetColor(each.color));
        }
        // A page that fills the screen has all prices in the colour of the last one.
        EXPECT_EQ(GetPriceColor(colors_, *key, field::Low, 107'000), colors_.GetColor(each.color));
    }
}

// A mark that hinders trading goes before the direction of the last price.
TEST_F(CellTest, TellsTheStateOfASymbolBesideItsPrice)
{
    const CFontRef font(CFont({.face = "Verdana", .height = -14}));
    // Draws the price and returns only the strip at the right edge, 3 pixels and the width of a
    // digit, where the marks stand. Two states can so be compared by their marks, whatever the
    // digits look like.
    const auto draw = [&](int state, int right, bool hasRightMarks = true) {
        host_->feed.SetQuote("2330.TW", {{field::State, state}, {field::Authorisation, right}});
        const auto key = GetKey("2330.TW");
        const QuoteValue shown = ResolveQuoteFieldText(colors_, *key, field::Price);
        CMemDC dc({90, 20});
        DrawQuoteCell(dc,
                      colors_,
                      font,
                      *key,
                      {.field = field::Price, .rect = {0, 0, 90, 20}, .shown = shown, .hasRightMarks = hasRightMarks});
        std::vector<std::uint32_t> beside; // the price
        for (int y = 0; y < 20; ++y) {
            for (int x = 90 - 3 - font.GetDigitWidth(); x < 90; ++x)
                beside.push_back(dc.GetPixel({x, y}).value);
        }
        return beside;
    };
    // The letters are states of the symbol, and a right of 1 stands for data that come late. An
    // arrow in the colour of the price is expected while trading goes on and must be gone once the
    // day has ended.
    const auto rise = draw('0', 0), ended = draw('1', 0), halted = draw('2', 0), delayed = draw('2', 1);
    EXPECT_TRUE(std::ranges::count(rise, colors_.GetColor(color::Rise).value));
    EXPECT_FALSE(std::ranges::count(ended, colors_.GetColor(color::Rise).value));
    EXPECT_NE(ended, halted);
    EXPECT_NE(halted, delayed);
    // Views of a single symbol leave out how late the data are once the day is over.
    EXPECT_EQ(draw('0', 1, false), draw('0', 1));
    EXPECT_NE(draw('1', 1), ended);
    EXPECT_EQ(draw('1', 1, false), ended);
    // Before the first trial match there is nothing to tell, so the strip must have one single
    // colour, that of its first pixel.
    const auto beforeTrial = draw('3', 0);
    EXPECT_EQ(std::ranges::count(beforeTrial, beforeTrial.front()), std::ssize(beforeTrial));
}

TEST_F(CellTest, MarksLimitsAndStaysWithinItsCell)
{
    const CFontRef font(CFont({.face = "Verdana", .height = -14}));
    constexpr CRect kCell{20, 10, 110, 30};
    for (const auto& [id, ground] : {std::pair{"2454.TW", color::LimitUpGround}, {"2603.TW", color::LimitDownGround}}) {
        const auto key = GetKey(id);
        const QuoteValue shown = ResolveQuoteFieldText(colors_, *key, field::Price);
        // From a cell with ample room down to a single pixel, since marks and grounds must be
        // clipped even where nothing fits.
        for (const int width : {90, 30, 12, 4, 1}) {
            CMemDC dc({140, 40});
            // An odd colour that stands for untouched pixels: whatever differs from it outside the
            // cell was painted there by mistake.
            dc.FillSolidRect({0, 0, 140, 40}, RGB(1, 2, 3));
            const CRect cell{kCell.left, kCell.top, kCell.left + width, kCell.bottom};
            DrawQuoteCell(dc, colors_, font, *key, {.field = field::Price, .rect = cell, .shown = shown});
            int marked = 0, outside = 0;
            for (int y = 0; y < 40; ++y) {
                for (int x = 0; x < 140; ++x) {
                    marked += dc.GetPixel({x, y}) == colors_.GetColor(ground);
                    outside += !cell.Contains({x, y}) && dc.GetPixel({x, y}) != RGB(1, 2, 3);
                }
            }
            EXPECT_EQ(outside, 0) << width;
            // The ground of the limit is asked for at full width only, more than 300 of its 90 *
            // 20 = 1800 pixels. Narrower cells just have to keep within their borders.
            EXPECT_TRUE(width < 90 || marked > 300) << id;
        }
    }
}

TEST_F(CellTest, ANumberThatDoesNotFitShowsNoneOfItsDigits)
{
    constexpr int kHeight = 20;
    const CFontRef font(CFont({.face = "Verdana", .height = -14}));
    const auto key = GetKey("2330.TW");
    // Marks are left out, so that a difference between two pictures can come from the text alone.
    const auto draw = [&](int field, const CString& text, int width) {
        CMemDC dc({width, kHeight});
        const CRect cell{0, 0, width, kHeight};
        dc.FillSolidRect(cell, RGB(0, 0, 0));
        const QuoteValue shown{text, 1, RGB(255, 255, 255)};
        DrawQuoteCell(dc, colors_, font, *key, {.field = field, .rect = cell, .shown = shown, .hasMarks = false});
        const CBitmap picture(dc, cell);
        std::vector<COLORREF> pixels;
        for (int index = 0; index < width * kHeight; ++index)
            pixels.push_back(picture.GetPixel({index % width, index / width}));
        return pixels;
    };
    for (const int field : std::initializer_list<int>{field::Price, field::Change, field::TotalVolume}) {
        const int whole = MeasureQuoteCell(font, field, "5642.50", false);
        // The two numbers are equally long and differ at each digit. If their pictures are the
        // same, no digit of either can be read.
        const auto showsDigits = [&](int width) {
            return draw(field, "5642.50", width) != draw(field, "7389.96", width);
        };
        // The measured width is the exact border: there the digits show, and at one pixel less
        // none of them may, as a number that is cut could be taken for another.
        EXPECT_TRUE(showsDigits(whole)) << field;
        for (int width = 1; width < whole; ++width)
            EXPECT_FALSE(showsDigits(width)) << field << " in " << width;
        EXPECT_NE(draw(field, "5642.50", whole - 1), draw(field, "", whole - 1)) << "it must not look empty";
    }
}

TEST_F(CellTest, LightsUpOnlyWhereItsValueHasRoom)
{
    const CFontRef font(CFont({.face = "Verdana", .height = -14}));
    const auto key = GetKey("2330.TW");
    const QuoteValue shown = ResolveQuoteFieldText(colors_, *key, field::Price);
    // Draws the same price with or without the look of a new value, so that the two pictures
    // differ by that look alone.
    const auto draw = [&](int width, bool isNew, ValueChange look, std::optional<COLORREF> ground) {
        const CRect cell{0, 0, width, 20};
        CMemDC dc(cell.Size());
        DrawQuoteCell(dc,
                      colors_,
                      font,
                      *key,
                      {.field = field::Price,
                       .rect = cell,
                       .shown = shown,
                       .isNew = isNew,
                       .newLook = look,
                       .newGround = ground});
        std::vector<std::uint32_t> pixels;
        for (int place = 0; place < width * 20; ++place)
            pixels.push_back(dc.GetPixel({place % width, place / width}).value);
        return pixels;
    };
    for (const ValueChange look : {ValueChange::Frame, ValueChange::Background, ValueChange::Line}) {
        for (const std::optional<COLORREF> ground : {std::optional<COLORREF>(), std::optional(RGB(60, 0, 0))}) {
            EXPECT_NE(draw(90, true, look, ground), draw(90, false, look, ground));
            // 12 pixels are too few for 1095.00, so isNew must not change a single pixel there.
            EXPECT_EQ(draw(12, true, look, ground), draw(12, false, look, ground));
        }
    }
}

// The colour of prices at a limit is nearly that of a white pane.
TEST_F(CellTest, NoFieldIsWrittenInTheColourOfItsGround)
{
    colors_.LoadScheme(2);
    const CFontRef font;
    const auto key = GetKey("2454.TW");
    const int price = key->GetField(field::Price);
    // Once with the colours of the fields themselves and once with all of them following the
    // price, which brings the limit colour to many more fields.
    for (const unsigned rule : {kColorByField, kColorByPrice}) {
        GetSysParam().fieldColors.assign(999 * kSchemeCount, rule);
        for (int field = 1; field < 1000; ++field) {
            const QuoteValue shown{"1430", price, GetColorOfField(colors_, *key, field, price, "1430")};
            // Fields in another colour do not matter here. One in LimitUpText must have the ground
            // that belongs to it, or it could hardly be read on a white pane.
            if (shown.color != colors_.GetColor(color::LimitUpText)) continue;
            CMemDC dc({60, 20});
            DrawQuoteCell(dc, colors_, font, *key, {.field = field, .rect = {0, 0, 60, 20}, .shown = shown});
            const CBitmap picture(dc, {0, 0, 60, 20});
            bool hasGround = false;
            for (int x = 0; x < 60; ++x)
                hasGround |= picture.GetPixel({x, 4}) == colors_.GetColor(color::LimitUpGround);
            EXPECT_TRUE(hasGround) << field;
        }
    }
}

TEST_F(CellTest, BarsShowTheirPartAndTellWhatIsOutside)
{
    const CFontRef font;
    // An empty key will do, since a bar is drawn from the value and the ends that are handed over.
    const CStockKey none;
    const auto count = [&](int field, int value, color::Slot slot) {
        CMemDC dc({104, 20});
        const QuoteValue shown{.text = "x", .value = value};
        DrawQuoteCell(dc,
                      colors_,
                      font,
                      none,
                      {.field = field, .rect = {0, 0, 104, 20}, .shown = shown, .lowest = -200, .highest = 400});
        int pixels = 0;
        for (int x = 0; x < 104; ++x)
            pixels += dc.GetPixel({x, 6}) == colors_.GetColor(slot);
        return pixels;
    };
    constexpr int kChangeBar = 161;
    // The bar has 100 of the 104 pixels, and its full length stands for 400, the larger of the two
    // ends: 200 gives 50 pixels and -100 gives 25 in the other colour. 500 lies beyond the highest
    // value and gets no bar.
    EXPECT_EQ(count(kChangeBar, 200, color::Rise), 50);
    EXPECT_EQ(count(kChangeBar, -100, color::Fall), 25);
    EXPECT_EQ(count(kChangeBar, 500, color::Rise), 0);
    // A share counts in hundredths of a percent. -1 is no share, so the empty ground fills all 100
    // pixels; 7500 is 75 percent and leaves 25 pixels to the other side. At 0 and at 10000 the
    // side without a share has not one pixel.
    EXPECT_EQ(count(field::OuterShare, -1, color::BarGround), 100);
    EXPECT_EQ(count(field::OuterShare, 0, color::Rise), 0);
    EXPECT_EQ(count(field::OuterShare, 10000, color::LimitDownGround), 0);
    EXPECT_EQ(count(field::OuterShare, 7500, color::LimitDownGround), 25);
}

TEST(Formats, WriteAmountsInShort)
{
    LoadResources();
    // Thousands begin at 10000 and have one decimal, which is dropped if it is 0; millions and
    // billions keep two. The unit is chosen before rounding, so 999999 becomes 1000K and not
    // 1.00M.
    constexpr std::pair<double, const char*> kLetters[] = {{9999, "9999"},
                                                           {10000, "10K"},
                                                           {15500, "15.5K"},
                                                           {100000, "100K"},
                                                           {999999, "1000K"},
                                                           {1000000, "1.00M"},
                                                           {-25000000, "-25.00M"},
                                                           {2.5e9, "2.50B"}};
    for (const auto& [value, text] : kLetters)
        EXPECT_EQ(FormatValueWithLetterUnit(value), text);
    // Only the digits are compared and not the unit behind them: 150000000 is 1.50 times
    // 100000000, and -123456 is cut here after -12.3 times 10000.
    EXPECT_EQ(FormatValueWithUnit(150000000).substr(0, 4), "1.50");
    EXPECT_EQ(FormatValueWithUnit(-123456).substr(0, 5), "-12.3");
    EXPECT_EQ(FormatValueWithUnit(100), "100"); // not 1
    EXPECT_EQ(FormatValueWithUnit(12.5, SmallValues::Decimals), "12.5");
    EXPECT_EQ(FormatValueWithUnit(12, SmallValues::Decimals), "12");
}

TEST(Formats, VolumesAreWrittenAsTheirMarketCounts)
{
    struct Case {
        int type;
        int subType;
        int field;
        double value;
        Decimals decimals;
        const char* text;
    };
    // An index counts in ten thousands: 123456 is 12.3456 and becomes 12.35. 50 is 0.0050, which
    // fixed decimals turn into 0.01 for the market but not for a sector. Bills count in millions,
    // so 2.6e6 becomes 3. For kTypeOtherStock the subtype decides whether a letter is used.
    constexpr Case kCases[] = {
        {kTypeMarketIndex, 0, 40, 123456, Decimals::Fixed, "12.35"},
        {kTypeMarketIndex, 0, 13, 50, Decimals::Adaptive, "0.0050"},
        {kTypeMarketIndex, 0, 13, 50, Decimals::Fixed, "0.01"},
        {kTypeMarketIndex, 0, 13, 0, Decimals::Fixed, "0"},
        {kTypeSectorIndex, 0, field::Volume, 50, Decimals::Fixed, "0.0050"},
        {kTypeOptionSpot, 0, field::TotalVolume, 4971125, Decimals::Fixed, "497.11"}, // an index beside its options
        {kTypeStock, 0, field::TotalVolume, 28164, Decimals::Fixed, "28164"},
        {kTypeStock, 0, field::TotalVolume, kNoReal, Decimals::Fixed, "--"},
        {kTypeOtherStock, 2, field::TotalVolume, 1500000, Decimals::Fixed, "1.50M"},
        {kTypeOtherStock, 1, field::TotalVolume, 1500000, Decimals::Fixed, "1500000"},
        {kTypeBill, 0, field::TotalVolume, 2.6e6, Decimals::Fixed, "3"},
        {kTypeBill, 0, field::TotalVolume, -1, Decimals::Fixed, "--"},
    };
    std::vector<FeedSymbol> symbols;
    for (const Case& each : kCases) {
        // Type and subtype belong to a symbol, so each case gets one of its own, from 1000.TW on.
        // The index joins the two lists again below.
        symbols.push_back(MakeStock(Format("%d.TW", 1000 + symbols.size()), "x"));
        symbols.back().type = each.type;
        symbols.back().subType = each.subType;
    }
    MarketHost host(symbols);
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        CStockKey key;
        ASSERT_TRUE(key.Setup(symbols[i].id));
        EXPECT_EQ(FormatFieldValue(key, kCases[i].field, kCases[i].value, kCases[i].decimals), kCases[i].text) << i;
    }
}

TEST(Formats, DecimalsAreCutNotRounded)
{
    // TruncateDecimals changes the text it is given, so the lambda works on a copy, and the comma
    // makes the cut happen before the copy is returned.
    const auto truncate = [](CString text, int count) { return TruncateDecimals(text, count), text; };
    EXPECT_EQ(truncate("12.3", 3), "12.300");
    EXPECT_EQ(truncate("12.399", 1), "12.3");
    EXPECT_EQ(truncate("12.9", 0), "12");
    // A text that ends in a unit is left as it is; cut at the point, it would lose its K.
    EXPECT_EQ(truncate("1.5K", 0), "1.5K");
    // Zeros at the end do not count as decimals.
    EXPECT_EQ(GetDecimalCount("12.3400"), 2);
    EXPECT_EQ(GetDecimalCount("100"), 0);
}

TEST(Fonts, StepThroughTheirSizesAndStopAtTheEnds)
{
    // Three steps up from 16 is 22. Beyond the last size the step stops at 32, and 17 is not one
    // of the sizes, which gives 0.
    EXPECT_EQ(GetFontSizeStep(16, 3), 22);
    EXPECT_EQ(GetFontSizeStep(30, 5), 32);
    EXPECT_EQ(GetFontSizeStep(17, 1), 0);
    LoadResources();
    CModeFontSet fonts;
    // 30 is one step below the largest size, so the first increase succeeds and the second is
    // refused.
    fonts.SetFontSize(30);
    const int height = fonts.GetFont(FontKind::Text).GetHeight();
    EXPECT_LT(fonts.GetFont(FontKind::Text, -3).GetHeight(), height);
    EXPECT_TRUE(fonts.IncreaseFontSize());
    EXPECT_GT(fonts.GetFont(FontKind::Text).GetHeight(), height);
    EXPECT_FALSE(fonts.IncreaseFontSize());
}
} // namespace
