#include "RvProxy/testing/MarketHost.h"
#include "core/Missing.h"
#include "edition/Language.h"
#include "kyReport/Columns.h"
#include "kyReport/StockTradeRec.h"
#include "kyTrade/Order.h"
#include "testing/Steps.h"
#include "ui/DC.h"

namespace
{
constexpr ControlId<CRevUvezudAzev> kReport{7};
enum Cell {
    Check,
    Delete,
    Account,
    Session,
    Credit,
    Side,
    Market,
    Product,
    Quote,
    Volume,
    Price,
    Currency,
    Lasting,
    Send
};
using Texts = std::vector<CString>;
using Spin = CVazRecItemComboSpin;

constexpr KyroFieldReport kColumns[] = {
    {.make = MakeColumn<CVuvAriZadUzove>, .itemIndex = Check, .isEditable = true},
    {.itemIndex = Delete},
    {.itemIndex = Account},
    {.make = MakeColumn<CZuzEravevOze>, .itemIndex = Session, .isEditable = true},
    {.make = MakeColumn<CZuzEravevOze>, .itemIndex = Credit, .isEditable = true},
    {.make = MakeColumn<CZuzEravevOze>, .itemIndex = Side, .isEditable = true},
    {.itemIndex = Product},
    {.itemIndex = Quote, .alignment = DT_RIGHT},
    {.make = MakeColumn<CZuzEravevOze>, .itemIndex = Volume, .alignment = DT_RIGHT, .isEditable = true},
    {.make = MakeColumn<CZuzEravevOze>, .itemIndex = Price, .alignment = DT_RIGHT, .isEditable = true},
    {.itemIndex = Send},
};

FeedSymbol MakeSymbol()
{
    FeedSymbol symbol = MakeStock("2330.TW", "晨曜电");
    symbol.spreadRule = 1;
    return symbol;
}

class OrderRows : public CWnd, public testing::Test
{
protected:
    OrderRows()
    {
        LoadLanguageLibrary(0);
        On(kReport, RN_BUTTONCLICK, &OrderRows::OnButton);
        On(kReport, RN_VALUECHANGED, &OrderRows::OnChanged);
        On(kReport, RN_CONTROLCHANGED, &OrderRows::OnChanged);
        On(kReport, RN_BEFOREDRAW, &OrderRows::OnBeforeDraw);
        Create({.rect = {0, 0, 780, 130}, .style = WS_POPUP | WS_VISIBLE});
        report.Create(*this, kReport.value, GetClientRect());
        CCustomReportHeader::InitHeader(report, kColumns);
        static_cast<CZuzEravevOze*>(report.GetColumns().Find(Price))
            ->SetPicker(std::make_unique<CVazPricePicker2>(PickerMode::BoardLot));
        static_cast<CZuzEravevOze*>(report.GetColumns().Find(Volume))
            ->SetPicker(std::make_unique<CVazVolPicker>(PickerMode::BoardLot));
        report.GetColumns().Find(Credit)->editOptions.choices = {{"现股", 0}, {"融资", 5}};
        for (const double price : {49.95, 20.0, 30.0}) {
            const auto order = std::make_shared<COrder>();
            EXPECT_TRUE(order->SetSymbol("2330.TW"));
            order->DealAccUI = "1234567-8";
            order->BS = price == 20 ? Lm_BS::Sell : Lm_BS::Buy;
            order->Price = order->LivePrice = price;
            order->Vol = 2000;
            report.AddRecord2(std::make_shared<CStockTradeRec>(
                true, CActionArgs{{rowcommand::Delete}}, order, CActionArgs{{rowcommand::Send}}));
        }
        report.Populate();
        report.AdjustColWidth(CXTPReportControl::Fit::Stretch);
        SetForegroundWindow();
        input::Settle();
    }
    ~OrderRows() override { DestroyWindow(); }

    CPoint At(int row, int column) { return report.GetCell(row, column).rect.CenterPoint(); }
    void ClickPart(int column, Spin::Part part)
    {
        const ReportCell cell = report.GetCell(0, column);
        input::Click(report, static_cast<Spin*>(cell.item)->GetPartRect(cell, part).CenterPoint());
    }
    void Enter(int column, const CString& text)
    {
        ClickPart(column, Spin::Text);
        input::Type(text);
        input::PressKey(VK_RETURN);
    }

    void OnButton(const ReportCell& cell)
    {
        told.push_back(Format("%d:%d", cell.row, cell.hit));
        if (cell.hit != rowcommand::Delete) return;
        report.GetRecords().RemoveAt(report.GetRecords().IndexOf(*cell.record));
        report.Populate();
    }
    void OnChanged(const ReportCell& cell) { told.push_back(cell.item->GetCaption()); }
    void OnBeforeDraw(const ReportCell& cell)
    {
        if (auto* const buttons = dynamic_cast<CRecordItemVirtualButton*>(cell.item))
            buttons->actions[0].isEnabled = cell.row == 1;
    }

    MarketHost market{{MakeSymbol()}, {{.rule = 1, .decimals = 2, .ranges = {{0, 5000, 5}, {5000, -1, 10}}}}};
    CRevUvezudAzev report;
    Texts told;
};

TEST_F(OrderRows, PricesStepByTheSymbolsRuleAndNothingInvalidIsTaken)
{
    ClickPart(Price, Spin::Up);
    input::Type("+-");
    EXPECT_EQ(std::exchange(told, {}), (Texts{"50", "50.1", "50"}));

    const std::pair<int, const char*> kRefused[] = {
        {Price, "50.05"}, {Price, "0"}, {Price, "-5"}, {Volume, "0"}, {Volume, "1.5"}, {Volume, "99999999999"}};
    for (const auto& [column, text] : kRefused) {
        Enter(column, text);
        EXPECT_NE(report.GetRefusal(), "") << text;
    }
    EXPECT_EQ(told, Texts{});
    input::SavePicture(report, "order-row-refusal");

    for (int count = 0; count < 2; ++count)
        ClickPart(Volume, Spin::Down);
    EXPECT_EQ(told, Texts{"1"});
}

TEST_F(OrderRows, APriceThatIsEnteredEndsTheMarketType)
{
    const auto& price = *report.GetRowRecord(0)->GetItem<CVazRecItemComboSpinButton>(Price);
    ClickPart(Price, Spin::Button);
    EXPECT_EQ(price.GetPriceType(), Lm_PT::Market);
    Enter(Price, "49.95");
    EXPECT_EQ(price.GetPriceType(), Lm_PT::Limit);

    const auto chooseSecond = [] { input::PressKey(VK_DOWN), input::PressKey(VK_DOWN), input::PressKey(VK_RETURN); };
    input::During({[&] { input::SavePicture(report, "order-row-picker"); }, chooseSecond},
                  [&] { ClickPart(Price, Spin::Drop); });
    EXPECT_EQ(price.GetPriceType(), Lm_PT::LimitUp);
    EXPECT_TRUE(price.IsPickerChoice());
    EXPECT_EQ(told, (Texts{"市价", "49.95", "涨停"}));
}

TEST_F(OrderRows, ADoubleClickNeitherDeletesNorSendsTwice)
{
    input::DoubleClick(report, At(0, Delete));
    input::DoubleClick(report, At(1, Send));
    EXPECT_EQ(told, (Texts{"0:6905", "1:6907"}));
}

// A row that came above would put another order under the click that he is about to make.
TEST_F(OrderRows, AReportIsAtHandWhileHeAimsAtAButton)
{
    for (const int column : {Delete, Check}) {
        input::Move(report, At(0, column));
        EXPECT_TRUE(report.IsAtHand()) << column;
        input::Move(report, At(0, Product));
        EXPECT_FALSE(report.IsAtHand()) << column;
    }
}

TEST_F(OrderRows, InVirtualModeAButtonIsAsItsOwnRowHasIt)
{
    const auto row = std::make_shared<CStockTradeRec>();
    row->AddItem<CRecordItemVirtualCheck>();
    auto& buttons =
        row->AddItem<CRecordItemVirtualButton>(CActionArgs{{rowcommand::CancelOrder}, {rowcommand::ChangeVolume}});
    report.SetVirtualMode(row, 3);
    const auto at = [&](int line, int button) {
        return buttons.GetButtonRect(report.GetCell(line, Delete), button).CenterPoint();
    };
    input::Click(report, at(0, 0));
    input::Click(report, at(1, 0));
    input::Press(report, at(1, 1));
    input::Release(report, at(1, 0));
    input::Click(report, At(2, Check));
    EXPECT_EQ(told, (Texts{"1:6901", "2:0"}));
    EXPECT_FALSE(row->GetItem(Check)->isChecked);
}

TEST_F(OrderRows, InVirtualModeAMenuOfButtonsIsItsOwnRowsAndEndsWhenTheRowsChange)
{
    const auto row = std::make_shared<CStockTradeRec>();
    row->AddItem<CRecordItemVirtualCheck>();
    row->AddItem<CRecordItemVirtualButton>(CActionArgs{{rowcommand::CancelOrder}, {rowcommand::ChangeVolume}});
    report.SetVirtualMode(row, 3);
    report.SetFocus();
    for (const int key : {VK_DOWN, VK_DOWN, VK_RIGHT})
        input::PressKey(key);
    const auto drop = [] { input::PressKey(VK_DOWN, {.alt = true}); };
    const auto chooseFirst = [] { input::PressKey(VK_DOWN), input::PressKey(VK_RETURN); };
    input::During({chooseFirst}, drop);
    input::During({[&] { report.SetVirtualMode(row, 4), chooseFirst(); }}, drop);
    EXPECT_EQ(told, Texts{"1:6901"});
    EXPECT_NE(report.GetRefusal(), "");
}

TEST_F(OrderRows, EachMarketHasItsCellsWhereTheViewsExpectThem)
{
    struct List {
        Lm_DEAL deal;
        int side, volume, price, last;
    };
    for (const List list :
         {List{Lm_DEAL::Emerging, 5, 8, 9, 11}, {Lm_DEAL::Futures, 3, 7, 8, 11}, {Lm_DEAL::Overseas, 3, 7, 8, 9}}) {
        SCOPED_TRACE(static_cast<int>(list.deal));
        const auto order = std::make_shared<COrder>();
        order->DealType = list.deal;
        const CStockTradeRec row(true, {{rowcommand::Delete}}, order, {{rowcommand::Send}});
        EXPECT_TRUE(dynamic_cast<CVazRecItemRadio*>(row.GetItem(list.side)));
        EXPECT_TRUE(dynamic_cast<Spin*>(row.GetItem(list.volume)));
        EXPECT_TRUE(dynamic_cast<CVazRecItemComboSpinButton*>(row.GetItem(list.price)));
        EXPECT_TRUE(row.GetItem(list.last));
        EXPECT_FALSE(row.GetItem(list.last + 1));
    }
}

TEST_F(OrderRows, OfferNoSideThatHeCannotChoose)
{
    const auto isSaleOffered = [this] {
        const ReportCell cell = report.GetCell(0, Side);
        CMemDC dc({cell.rect.right, cell.rect.bottom});
        dc.FillSolidRect(cell.rect, RGB(255, 255, 255));
        cell.item->Draw(dc, cell, {});
        for (int x = cell.rect.CenterPoint().x + 4; x < cell.rect.right; ++x) // behind the end of the other word
            for (int y = cell.rect.top; y < cell.rect.bottom; ++y)
                if (dc.GetPixel({x, y}) != RGB(255, 255, 255)) return true;
        return false;
    };
    EXPECT_TRUE(isSaleOffered());
    report.GetColumns().Find(Side)->isEditable = false;
    EXPECT_FALSE(isSaleOffered());
}

TEST_F(OrderRows, AreReadableInEveryScheme)
{
    const auto brightness = [](COLORREF color) {
        return (3 * GetRValue(color) + 6 * GetGValue(color) + GetBValue(color)) / 10;
    };
    input::PictureSheet sheet;
    input::Click(report, At(1, Account));
    for (const std::optional<int> kind : {std::optional<int>(), {0}, {1}, {2}, {3}, {4}, {5}}) {
        SetKyColorSet(*this, kind);
        input::Settle();
        sheet.Add(report);
        for (int row = 0; row < 3; ++row) {
            const COLORREF ground = input::PixelOf(report, report.GetCell(row, Product).rect.TopLeft());
            EXPECT_GT(std::abs(brightness(ground) - brightness(report.GetPaintManager().colors.text)), 140);
        }
    }
    sheet.Save("order-row-schemes");
}

TEST(NumberCell, GroupsItsDigitsAndKnowsWhatIsMissing)
{
    EXPECT_EQ(CReportRecordItemNumber(-123456.5, 2, "元", "$").GetCaption(), "$-123,456.50元");
    EXPECT_EQ(CReportRecordItemNumber(1234567.125).GetCaption(), "1,234,567.125");
    EXPECT_EQ(CReportRecordItemNumber(kNoReal).GetCaption(), "--");
}
} // namespace
