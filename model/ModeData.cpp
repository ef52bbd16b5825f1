/*
 * Creates the settings object for a kind of pane from its number and holds the behaviour that the
 * kinds share. MakeModeData takes the class name from a table and has the object created by that
 * name; MakeStoredModeData falls back to an object that carries the stored attributes and children
 * along, and Clone relies on it so that such settings can be copied too. The kinds call
 * SaveChoices and LoadChoices from their own Save and Load.
 */
#include "model/ModeData.h"

#include "base/SysParam.h"
#include "draw/Fonts.h"
#include "kySymbol/ListID.h"

namespace
{
// In the order of pane::Kind.
constexpr std::array<std::string_view, pane::kKindCount> kClasses = {
    "",
    "CTickModeData",
    "CBarModeData",
    "CAdvModeData",
    "CQuoteModeData",
    "DUDModeData",
    "COptionModeData",
    "CBidAskModeData",
    "CSignalModeData",
    "CSectorModeData",
    "CKChartModeData",
    "CNewsModeData",
    "CMultiChartModeData",
    "CUserPaneModeData",
    "CMatchReportModeData",
    "CQuickReportModeData",
    "CEffectModeData",
};

// Lets 1 to 16 pass, which also keeps the index into kClasses in range.
bool IsKind(int mode) { return mode > pane::None && mode < pane::kKindCount; }

class CStoredModeData : public CModeData
{
public:
    void CopyFrom(const CModeData& source) override { *this = static_cast<const CStoredModeData&>(source); }
    bool Load(CAttrSet& element, int) override
    {
        stored_ = MakeXml("Kept").AppendCopy(element.GetNode());
        return true;
    }
    bool Save(CAttrSet& element, int) const override
    {
        CXmlNode node = element.GetNode();
        for (const auto& [name, value] : stored_.GetAttributes())
            node.SetAttribute(name, value);
        for (const CXmlNode& child : stored_.GetChildren())
            node.AppendCopy(child);
        return true;
    }

private:
    CXmlNode stored_; // never changed, so copies may share it
};
} // namespace

std::unique_ptr<CModeData> MakeModeData(int mode)
{
    if (!IsKind(mode)) return {};
    auto settings = CreateObject<CModeData>(kClasses[static_cast<std::size_t>(mode)]);
    if (settings) settings->mode_ = mode;
    return settings;
}

std::unique_ptr<CModeData> MakeStoredModeData(int mode)
{
    auto settings = MakeModeData(mode);
    // Empty for a valid kind means that its class is lacking; a number outside the range stays
    // empty here too.
    if (settings || !IsKind(mode)) return settings;
    settings = std::make_unique<CStoredModeData>();
    settings->mode_ = mode;
    return settings;
}

std::unique_ptr<CModeData> CModeData::Clone() const
{
    // Made from the same mode, the copy has the class that CopyFrom casts to. The mode must be a
    // valid kind, as the result is not tested.
    auto copy = MakeStoredModeData(mode_);
    copy->CopyFrom(*this);
    return copy;
}

void CModeData::ApplyDefaultFonts()
{
    const CSysParam& usual = GetSysParam();
    // 0 is left alone, and the ends of kFontSizes serve as bounds, so the table must stay in
    // ascending order.
    if (fontSize != 0 && (fontSize < kFontSizes.front() || fontSize > kFontSizes.back()))
        fontSize = GetDefaultFontSizeForScreen();
    // Kept as 0, the size follows a later change of the system's; the faces below are emptied for
    // the same effect.
    if (fontSize == GetFontSizeInUse(0)) fontSize = 0;
    if (textFont == usual.textFont) textFont.clear();
    if (digitFont == usual.digitFont) digitFont.clear();
}

void CModeData::ResetFonts()
{
    fontSize = 0;
    textFont.clear();
    digitFont.clear();
}

void CModeData::ApplyUserFlags()
{
    if (!useUserFont) CModeData::ResetFonts(); // those of a kind also reset its list
    if (!useUserSymbol) SetSymbol({}, Symbol::TakeAsIs);
}

void CModeData::SetFromParamString(const CString& text)
{
    // Only the first semicolon splits: "a;b;c" gives head "a" and tail "b;c", and ";b" sets the
    // tail alone.
    const int end = Find(text, ";");
    const CString head = end < 0 ? text : Left(text, end);
    const CString tail = end < 0 ? CString() : Mid(text, end + 1);
    if (!head.empty()) SetParamHead(head);
    if (!tail.empty()) SetParamTail(tail);
}

bool CModeData::AcceptsListType(int type) const { return type != kListSpecial; }

void CModeData::SaveChoices(CAttrSet& element) const
{
    // init, useDefaultFaces, userSubMode and userDualSymbol are neither written here nor read by
    // LoadChoices.
    if (fontSize != 0) element.SetAttr("FontSize", fontSize);
    if (!textFont.empty()) element.SetAttr("TextFontFace", textFont);
    if (!digitFont.empty()) element.SetAttr("DigitFontFace", digitFont);
    if (useUserFont) element.SetAttr("UseUserFont", true);
    if (useUserList) element.SetAttr("UseUserList", true);
    if (useUserSymbol) element.SetAttr("UseUserSymbol", true);
    if (syncTradeBar) element.SetAttr("SyncTradeBar", true);
}

void CModeData::LoadChoices(const CAttrSet& element)
{
    // The defaults given here must match what SaveChoices leaves out.
    element.GetOptionalAttr("FontSize", fontSize, 0);
    element.GetOptionalAttr("TextFontFace", textFont, {});
    element.GetOptionalAttr("DigitFontFace", digitFont, {});
    element.GetOptionalAttr("UseUserFont", useUserFont, false);
    element.GetOptionalAttr("UseUserList", useUserList, false);
    element.GetOptionalAttr("UseUserSymbol", useUserSymbol, false);
    element.GetOptionalAttr("SyncTradeBar", syncTradeBar, false);
}
