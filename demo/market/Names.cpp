/*
 * Builds each name from its number alone: a stem of two characters, one from each row, then an
 * ending, which the caller gives for Taiwan and the number picks for Hong Kong.
 */
#include "market/Names.h"

#include <array>

namespace house
{
namespace
{
constexpr std::array kFirst = {"澄", "岳", "霽", "禾", "硯", "曜", "沐", "棠", "翎", "渡", "槐", "昀", "鷺",
                               "朔", "珩", "汀", "蒼", "嵐", "霖", "楓", "璟", "燁", "謙", "逸", "穹", "墨",
                               "澤", "芃", "瀚", "頌", "晞", "栩", "鉅", "礪", "磐", "濤", "穎", "旌", "茂"};
constexpr std::array kSecond = {"川", "野", "嶺", "原", "衡", "舟", "樺", "圖", "禮", "嶼", "澄", "弦", "垣",
                                "湛", "庭", "昇", "陌", "景", "序", "陵", "照", "林", "映", "塘", "崗", "晴",
                                "石", "默", "森", "羽", "辰", "若", "桓", "津", "橋", "曦", "望"};
constexpr std::array kHongKongTrades = {"控股", "地產", "國際", "實業", "科技", "能源", "醫藥", "物流", "消費", "金融"};

// The two rows have no common divisor, so a name comes back only after rows x rows of them.
static_assert(kFirst.size() == 39 && kSecond.size() == 37);

CString Stem(int number)
{
    // Both rows advance together but wrap apart: 40 takes place 1 of 39 and place 3 of 37, giving
    // 岳原.
    const auto place = static_cast<std::size_t>(number);
    return CString(kFirst[place % kFirst.size()]) + kSecond[place % kSecond.size()];
}
} // namespace

CString TaiwanCompany(int number, std::string_view trade) { return Stem(number).append(trade); }

CString HongKongCompany(int number)
{
    // The shift of 700 keeps equal numbers from sharing a stem across markets. As 7 and 10 have no
    // common divisor, ten numbers in a row take ten different trades.
    return Stem(number + 700) + kHongKongTrades[static_cast<std::size_t>(number * 7) % kHongKongTrades.size()];
}
} // namespace house
