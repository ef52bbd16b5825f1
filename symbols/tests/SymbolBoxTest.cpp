/*
 * Drives the symbol box as a customer does, with keys, mouse and focus, and checks what its list
 * offers and which text it executes. Owner is a window with the bar on it and records the text at
 * each NC_EXECUTE. The fixture logs in, opens the bar with the keyboard in it and the text
 * "before", and the tests type from there. Recent symbols come at once, while found ones come
 * later in a message, so the tests wait for those with Shows. The last test checks how typed text
 * is matched to a symbol without any window.
 */
#include "RvProxy/testing/TestFeed.h"
#include "base/SysParam.h"
#include "core/testing/TestFolder.h"
#include "resources/commands/Symbols.h"
#include "resources/dialogs/Lists.h"
#include "services/testing/TestServices.h"
#include "symbols/RecentSymbols.h"
#include "symbols/SymbolEditToolBar.h"
#include "symbols/SymbolResolution.h"
#include "testing/Steps.h"
#include "ui/CommandBars.h"

#include <gtest/gtest.h>

namespace
{
std::shared_ptr<TestFeed> MakeFeed()
{
    auto feed = std::make_shared<TestFeed>();
    feed->exchanges = {{kExchTW, "上市", 20261224}, {kExchHK, "港股", 20261224}};
    feed->symbols = {MakeStock("2330.TW", "晶圆一"), MakeStock("2303.TW", "晶圆二"), MakeStock("1233.TW", "A&B食品")};
    // Sixty symbols share one name: too many for the list, and too many for the name to mean one
    // of them.
    for (int code = 9001; code <= 9060; ++code)
        feed->symbols.push_back(MakeStock(Format("%d.TW", code), "同名"));
    feed->symbols.push_back(MakeStock("0050.TW", "基金"));
    // Hong Kong codes that differ only in leading zeros, for the tests that complete short codes.
    for (const auto& [id, name] :
         {std::pair("2330.HK", "Harbour Trade"), {"00005.HK", "银行"}, {"00050.HK", "渡轮"}, {"0005.HK", "第5页"}}) {
        feed->symbols.push_back(MakeStock(id, name));
        feed->symbols.back().exchange = kExchHK;
    }
    return feed;
}

// A pane with a symbol bar.
class Owner : public CWnd
{
public:
    Owner()
    {
        On(ControlId<CWnd>{cmd::SymbolBarBox.value}, NC_EXECUTE, &Owner::OnExecute);
        Create({.rect = {0, 0, 400, 400}, .style = WS_VISIBLE});
        bar.Create(*this, 1, 140);
        // Typed keys go to the window in front, so the owner has to be there before a test types.
        SetForegroundWindow();
        input::Settle();
    }
    ~Owner() override { DestroyWindow(); }

    CKYSymbolEditToolBar bar;
    std::vector<CString> executed;

private:
    bool OnExecute()
    {
        executed.push_back(bar.GetEditText());
        return true;
    }
};

class SymbolBox : public testing::Test
{
protected:
    SymbolBox()
    {
        services.LogIn("2330.HK");
        // The recent symbols are shared by the whole program, so each test starts and ends with
        // none.
        GetRecentSymbols().Clear();
        owner = std::make_unique<Owner>();
        Box().SetSearchExchanges({kExchTW, kExchHK});
        owner->bar.SetEditText("before");
        owner->bar.ShowBar(CKYSymbolEditToolBar::Keyboard::Take);
    }
    ~SymbolBox() override { GetRecentSymbols().Clear(); }

    CKYSymbolEditComboBox& Box() { return owner->bar.GetBox(); }
    const CKYSymbolEditComboBoxList& List() { return Box().GetList(); }

    // As the customer sees it.
    CString GetListText()
    {
        std::vector<CString> texts;
        // A separator is written as "-" and the row that leads to the search dialog as ">". A
        // hidden list reads as empty, whatever entries it still has.
        for (const SymbolCandidate& entry : List().GetEntries()) {
            using enum SymbolCandidate::Kind;
            texts.push_back(entry.kind == Separator ? "-" : entry.kind == More ? ">" : entry.id);
        }
        return List().IsWindowVisible() ? Join(texts, " ") : CString();
    }
    // Without the pause after typing.
    void SearchFor(const CString& text)
    {
        Box().SetWindowText(text);
        // The down key starts the search at once, so no test has to sit out the pause.
        input::PressKey(VK_DOWN);
    }
    bool Shows(const CString& entries)
    {
        return Await([&] { return GetListText() == entries; });
    }

    const CTestFolder folder;
    CTestServices services{MakeFeed()};
    const CTestFront front;
    std::unique_ptr<Owner> owner;
};

TEST_F(SymbolBox, OffersRecentSymbolsAtOnceAndWhatIsFoundAfterAPause)
{
    // 2303.TW does not contain 233, and 2339.TW is not among the feed's symbols, so neither is
    // offered. 2330.TW begins with the text and comes before 1233.TW, although that was added
    // later.
    for (const char* const id : {"2330.TW", "1233.TW", "2303.TW", "2339.TW"})
        GetRecentSymbols().AddSymbol(id);
    input::Type("233");
    EXPECT_EQ(GetListText(), "2330.TW 1233.TW");
    ASSERT_TRUE(Shows("2330.TW 1233.TW - 2330.TW 1233.TW 2330.HK"));
    // Four presses lead past the separator to 1233.TW among the symbols that were found.
    for (int row = 0; row < 4; ++row)
        input::PressKey(VK_DOWN);
    input::SavePicture(*owner, "symbol box");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner->executed, std::vector<CString>{"1233.TW"});
    EXPECT_EQ(GetListText(), "");

    // Return has already executed the text, so losing the focus afterwards must not do it again.
    owner->SetFocus();
    EXPECT_EQ(owner->executed.size(), 1u) << "leaving it has executed it again";
}

TEST_F(SymbolBox, FindsByCodeAndName)
{
    // Names match in any part and without regard to case, codes with or without their exchange,
    // and a leading dot is ignored. Results come in order of code, so 2303 precedes 2330 although
    // the feed lists them the other way round.
    const std::pair<CString, CString> kCases[] = {
        {"晶圆", "2303.TW 2330.TW"},
        {"trade", "2330.HK"},
        {"2330.hk", "2330.HK"},
        {".2303", "2303.TW"},
    };
    for (const auto& [typed, found] : kCases) {
        SearchFor(typed);
        EXPECT_TRUE(Shows(found)) << typed;
    }
    // The limit to TW has to hold for recent symbols as well as for found ones, so 2330.HK appears
    // in neither part.
    GetRecentSymbols().AddSymbol("2330.HK");
    Box().SetAllowedExchanges({"TW"});
    SearchFor("2330");
    EXPECT_TRUE(Shows("2330.TW"));
}

TEST_F(SymbolBox, DropsAnAnswerToAnOlderTextAndOneThatComesTooLate)
{
    const auto answer = [this](const char* text) {
        // Plays the part of the search: the message carries the text that was looked for, and the
        // box compares it with what it holds now.
        SendMessage(Box().GetSafeHwnd(), WM_SYMBOLSFOUND({text, {"2303.TW"}}));
        return GetListText();
    };
    input::Type("230");
    EXPECT_EQ(answer("23"), "");
    EXPECT_EQ(answer("230"), "2303.TW");
    // No row has been chosen, so Return executes the typed text itself. After that even an answer
    // to the right text must not open the list again.
    input::PressKey(VK_RETURN);
    EXPECT_EQ(answer("230"), "");
    EXPECT_EQ(owner->executed, std::vector<CString>{"230"});
}

TEST_F(SymbolBox, MayEndWhileItSearches)
{
    for (int round = 0; round < 20; ++round) {
        CKYSymbolEditToolBar bar;
        bar.Create(*owner, 2, 100);
        bar.SetEditText("9");
        bar.ShowBar(CKYSymbolEditToolBar::Keyboard::Take);
        // The bar goes away right after the click, without waiting for any answer. Twenty rounds
        // vary the moment at which an answer can meet a box that has ended.
        SendMessage(bar.GetBox().GetSafeHwnd(), WM_LBUTTONDOWN({}, {}));
        bar.DestroyWindow();
    }
    input::Settle();
    EXPECT_TRUE(owner->executed.empty());
}

TEST_F(SymbolBox, LeadsFromALongListToTheSearchDialog)
{
    SearchFor("同名");
    // Fifty symbols and the row for more, which is therefore row 50.
    ASSERT_TRUE(Await([this] { return List().GetEntries().size() == 51; }));
    // Scrolls to the end first, since the last row has to be in view before it can be clicked.
    input::Wheel(List(), {20, 20}, -30);
    input::SavePicture(*owner, "symbol box with more");
    const auto choose = [] {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        EXPECT_EQ(dialog.GetDlgItem(dialog::SearchSymbol::Text)->GetWindowText(), "同名");
        dialog.GetDlgItem(dialog::SearchSymbol::Ok)->Click();
    };
    const CPoint more = List().GetEntryRect(50).CenterPoint();
    // The click opens a dialog and does not return before it closes, so the second step has to run
    // while it is open. Its OK takes the first symbol found, 9001.TW.
    input::During({[&] { input::Click(List(), more); }, choose}, [] {});
    EXPECT_EQ(owner->executed, std::vector<CString>{"9001.TW"});
}

TEST_F(SymbolBox, IsLeftByEscapeWithItsOldTextAndOtherwiseExecutes)
{
    GetRecentSymbols().AddSymbol("2330.TW");
    input::Type("2");
    input::PressKey(VK_ESCAPE);
    // Escape gives back the text from before the typing and the focus to the owner, and executes
    // nothing.
    EXPECT_EQ(owner->bar.GetEditText(), "before");
    EXPECT_TRUE(owner->HasFocus() && owner->executed.empty());

    // Selected so that "23" replaces "before" and is not added to it.
    Box().SelectAll();
    input::Type("23");
    input::Click(*owner, {390, 390});
    input::Settle();
    EXPECT_EQ(GetListText(), "") << "a click elsewhere closes the list";
    // The click has only closed the list; it is the loss of focus that executes the text, and just
    // once.
    owner->SetFocus();
    EXPECT_EQ(owner->executed, std::vector<CString>{"23"});
}

TEST_F(SymbolBox, KeepsTheHeightToWhichItsListWasDragged)
{
    GetRecentSymbols().AddSymbol("2330.TW");
    SearchFor("");
    const CPoint grip{50, List().GetClientRect().bottom - 3};
    input::Press(List(), grip);
    // Dragged almost to the top, the list still keeps five rows. The drag must neither end the
    // typing nor execute anything.
    input::Move(List(), {50, 2});
    input::Release(List(), {50, 2});
    EXPECT_EQ(List().GetPageRows(), 5);
    EXPECT_TRUE(Box().IsEditing() && owner->executed.empty());

    // The old window goes before the new one is made, so the height can only come from what was
    // kept outside it.
    owner.reset();
    owner = std::make_unique<Owner>();
    Box().BeginTyping("2");
    EXPECT_EQ(List().GetPageRows(), 5);
}

TEST_F(SymbolBox, KeepsWhatHeTypesBeforeItsWindowHasTheKeyboard)
{
    // Another owner takes the foreground, so the two characters reach the box before it has the
    // keyboard. The third is really typed, and has to follow them and not replace them.
    Owner other;
    Box().BeginTyping("2");
    Box().BeginTyping("3");
    owner->SetForegroundWindow();
    input::Settle();
    input::Type("3");
    EXPECT_EQ(Box().GetWindowText(), "233");
}

TEST_F(SymbolBox, ACodeReplacesTheOneThatWasPutThereWhileHeWasAway)
{
    for (const bool isBegun : {false, true}) {
        const Owner other;
        // In the first round the text is set from outside, in the second it is the 2317 typed
        // before. Either way the new code replaces it and does not become "23172317".
        if (!isBegun) owner->bar.SetEditText("meanwhile");
        owner->SetForegroundWindow();
        input::Settle();
        input::Type("2317");
        EXPECT_EQ(owner->bar.GetEditText(), "2317") << isBegun;
    }
}

TEST_F(SymbolBox, KnowsWhichSymbolATextMeans)
{
    // Without an exchange 2330 means the one in TW. A whole name or code with name is enough, in
    // simplified or traditional characters, but a shared name or part of one is not. Hong Kong
    // codes are filled up to five digits, so even "0005.HK" means 00005.HK, while "50" alone means
    // nothing: 0050.TW and 00050.HK both end in it.
    const std::pair<CString, CString> kCases[] = {
        {" 2330 ", "2330.TW"},
        {"2330.hk", "2330.HK"},
        {"晶圆二", "2303.TW"},
        {"晶圓二", "2303.TW"},
        {"harbour trade", "2330.HK"},
        {"2330 Harbour Trade", "2330.HK"},
        {"2330 晶圆一", "2330.TW"},
        {".2303", "2303.TW"},
        {"同名", ""},
        {"晶圆", ""},
        {"5", "00005.HK"},
        {"5.hk", "00005.HK"},
        {"50.hk", "00050.HK"},
        {"0005", "00005.HK"},
        {"0005.HK", "00005.HK"},
        {"50", ""},
        {".", ""},
    };
    for (const auto& [typed, meant] : kCases)
        EXPECT_EQ(LookUpTypedSymbol(typed).value_or(""), meant) << typed;
    // The chart puts this text into its symbol box, so executing it unchanged has to lead back to
    // the same symbol.
    for (const char* const id : {"2330.TW", "2330.HK"})
        EXPECT_EQ(LookUpTypedSymbol(*GetSymbolInfoText(id)), id);
    EXPECT_EQ(ConvertSymbolID("2330.TW", SymbolNaming::NameAndCode), "晶圆一(2330)");
    // A symbol that is not known keeps its ID in place of a name.
    EXPECT_EQ(ConvertSymbolID("0000.TW", SymbolNaming::NameAndCode), "0000.TW");
}
} // namespace
