/*
 * Translates key numbers between Qt and the VK_ numbers, both ways, and builds on that the figure
 * of a number pad key and the written name of a key. Letters and digits pass unchanged, F1 to F12
 * and the pad's digits are shifted by a fixed distance, and the rest is looked up in two tables of
 * pairs. ToVirtualKey tells the pad from the main keys, while ToToolkitKey loses that difference.
 */
#include "ui/inside/KeyCodes.h"

#include "ui/Input.h"

#include <QKeySequence>

namespace
{
struct Pair {
    int toolkit;
    int program;
};

// The first line of a program's number is the one that goes back.
constexpr Pair kKeypad[] = {
    {Qt::Key_Asterisk, VK_MULTIPLY},
    {Qt::Key_Plus, VK_ADD},
    {Qt::Key_Minus, VK_SUBTRACT},
    {Qt::Key_Period, VK_DECIMAL},
    {Qt::Key_Slash, VK_DIVIDE},
};
constexpr Pair kKeys[] = {
    {Qt::Key_Backspace, VK_BACK},  {Qt::Key_Tab, VK_TAB},           {Qt::Key_Backtab, VK_TAB},
    {Qt::Key_Return, VK_RETURN},   {Qt::Key_Enter, VK_RETURN},      {Qt::Key_Shift, VK_SHIFT},
    {Qt::Key_Control, VK_CONTROL}, {Qt::Key_Alt, VK_MENU},          {Qt::Key_Escape, VK_ESCAPE},
    {Qt::Key_Space, VK_SPACE},     {Qt::Key_PageUp, VK_PRIOR},      {Qt::Key_PageDown, VK_NEXT},
    {Qt::Key_End, VK_END},         {Qt::Key_Home, VK_HOME},         {Qt::Key_Left, VK_LEFT},
    {Qt::Key_Up, VK_UP},           {Qt::Key_Right, VK_RIGHT},       {Qt::Key_Down, VK_DOWN},
    {Qt::Key_Insert, VK_INSERT},   {Qt::Key_Delete, VK_DELETE},     {Qt::Key_Menu, VK_APPS},
    {Qt::Key_Slash, VK_SLASH},     {Qt::Key_Asterisk, VK_MULTIPLY}, {Qt::Key_ScrollLock, VK_SCROLL},
    {Qt::Key_Clear, VK_CLEAR},
};

// What the figures of the pad are without Num Lock, from 0 on.
constexpr int kFigures[] = {VK_INSERT, VK_END, VK_DOWN, VK_NEXT, VK_LEFT, VK_CLEAR, VK_RIGHT, VK_HOME, VK_UP, VK_PRIOR};

// Letters and digits have one number in both.
bool IsSame(int key) { return (key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z); }
} // namespace

int ToVirtualKey(int toolkitKey, bool onKeypad)
{
    // The pad goes first, since its digits and signs have the same Qt numbers as the main keys:
    // Key_7 gives 96 + 7 = 103 here and 55 below. A pad key without Num Lock, such as Key_End,
    // finds nothing here and falls through to kKeys.
    if (onKeypad) {
        if (toolkitKey >= Qt::Key_0 && toolkitKey <= Qt::Key_9) return VK_NUMPAD0 + toolkitKey - Qt::Key_0;
        const auto found = std::ranges::find(kKeypad, toolkitKey, &Pair::toolkit);
        if (found != std::end(kKeypad)) return found->program;
    }
    if (IsSame(toolkitKey)) return toolkitKey;
    if (toolkitKey >= Qt::Key_F1 && toolkitKey <= Qt::Key_F12) return VK_F1 + toolkitKey - Qt::Key_F1;
    const auto found = std::ranges::find(kKeys, toolkitKey, &Pair::toolkit);
    // 0 means that the key has no VK_ number.
    return found == std::end(kKeys) ? 0 : found->program;
}

Qt::Key ToToolkitKey(int virtualKey)
{
    if (IsSame(virtualKey)) return static_cast<Qt::Key>(virtualKey);
    if (virtualKey >= VK_NUMPAD0 && virtualKey < VK_NUMPAD0 + 10)
        return static_cast<Qt::Key>(Qt::Key_0 + virtualKey - VK_NUMPAD0);
    if (virtualKey >= VK_F1 && virtualKey < VK_F1 + 12) return static_cast<Qt::Key>(Qt::Key_F1 + virtualKey - VK_F1);
    for (const std::span<const Pair> table : {std::span<const Pair>(kKeys), std::span<const Pair>(kKeypad)}) {
        // The first match wins, so VK_TAB goes back to Key_Tab and not to Key_Backtab, and
        // VK_RETURN to Key_Return.
        const auto found = std::ranges::find(table, virtualKey, &Pair::program);
        if (found != table.end()) return static_cast<Qt::Key>(found->toolkit);
    }
    return Qt::Key_unknown;
}

std::optional<int> GetPadFigure(const Key& key)
{
    if (key.code >= VK_NUMPAD0 && key.code < VK_NUMPAD0 + 10) return key.code - VK_NUMPAD0;
    const auto found = std::ranges::find(kFigures, key.code);
    // VK_HOME from the pad stands at place 7 and gives 7; from the main keys it gives none.
    if (!key.isOnPad || found == std::end(kFigures)) return std::nullopt;
    return static_cast<int>(found - kFigures);
}

CString GetKeyName(int virtualKey, const Keys& held)
{
    int keys = ToToolkitKey(virtualKey);
    if (held.control) keys |= Qt::ControlModifier;
    if (held.shift) keys |= Qt::ShiftModifier;
    if (held.alt) keys |= Qt::AltModifier;
    return QKeySequence(keys).toString(QKeySequence::PortableText).toStdString();
}
