/*
 * Makes company names by joining one sign from each of two rows and adding a trade. The number
 * picks both signs by remainder, so the same number gives the same name without any store.
 * EnglishName goes the other way, finding the signs in their rows and joining their sounds.
 */
#include "exchange/Names.h"

#include <array>

namespace house
{
namespace
{
struct Syllable {
    const char* sign;
    const char* sound;
};
constexpr Syllable kFirst[] = {
    {"澄", "Cheng"}, {"岳", "Yue"},  {"霁", "Ji"},   {"禾", "He"},    {"砚", "Yan"}, {"曜", "Yao"},  {"沐", "Mu"},
    {"棠", "Tang"},  {"翎", "Ling"}, {"渡", "Du"},   {"槐", "Huai"},  {"昀", "Yun"}, {"鹭", "Lu"},   {"朔", "Shuo"},
    {"珩", "Heng"},  {"汀", "Ting"}, {"苍", "Cang"}, {"岚", "Lan"},   {"霖", "Lin"}, {"枫", "Feng"}, {"璟", "Jing"},
    {"烨", "Ye"},    {"谦", "Qian"}, {"逸", "Yi"},   {"穹", "Qiong"}, {"墨", "Mo"},  {"泽", "Ze"},   {"芃", "Peng"},
    {"瀚", "Han"},   {"颂", "Song"}, {"晞", "Xi"},   {"栩", "Xu"},    {"钜", "Ju"},  {"砺", "Li"},   {"磐", "Pan"},
    {"涛", "Tao"},   {"颖", "Ying"}, {"旌", "Jing"}, {"茂", "Mao"}};
constexpr Syllable kSecond[] = {
    {"川", "chuan"}, {"野", "ye"},    {"岭", "ling"}, {"原", "yuan"},  {"衡", "heng"}, {"舟", "zhou"}, {"桦", "hua"},
    {"图", "tu"},    {"礼", "li"},    {"屿", "yu"},   {"澄", "cheng"}, {"弦", "xian"}, {"垣", "yuan"}, {"湛", "zhan"},
    {"庭", "ting"},  {"升", "sheng"}, {"陌", "mo"},   {"景", "jing"},  {"序", "xu"},   {"陵", "ling"}, {"照", "zhao"},
    {"林", "lin"},   {"映", "ying"},  {"塘", "tang"}, {"岗", "gang"},  {"晴", "qing"}, {"石", "shi"},  {"默", "mo"},
    {"森", "sen"},   {"羽", "yu"},    {"辰", "chen"}, {"若", "ruo"},   {"桓", "huan"}, {"津", "jin"},  {"桥", "qiao"},
    {"曦", "xi"},    {"望", "wang"}};
constexpr std::array kHongKongTrades = {"控股", "地产", "国际", "实业", "科技", "能源", "医药", "物流", "消费", "金融"};

// The two rows have no common divisor, so a name comes back only after rows x rows of them.
static_assert(std::size(kFirst) == 39 && std::size(kSecond) == 37);

CString Stem(int number)
{
    const auto place = static_cast<std::size_t>(number);
    // Number 40 leaves 1 and 3, which gives 岳原.
    return CString(kFirst[place % std::size(kFirst)].sign) + kSecond[place % std::size(kSecond)].sign;
}

const Syllable* FindSyllable(std::span<const Syllable> row, std::string_view sign)
{
    // The sign is compared as text, not by address. The pointer returned leads into the static row
    // and stays valid.
    const auto found = std::ranges::find(row, sign, &Syllable::sign);
    return found != row.end() ? &*found : nullptr;
}
} // namespace

CString EnglishName(std::string_view company)
{
    // Each sign of the rows takes three bytes in UTF-8. Only the first two signs are read, so the
    // trade does not matter: 岳川地产 gives Yuechuan.
    constexpr std::size_t kSign = 3; // bytes
    if (company.size() < 2 * kSign) return {};
    const Syllable* const first = FindSyllable(kFirst, company.substr(0, kSign));
    const Syllable* const second = FindSyllable(kSecond, company.substr(kSign, kSign));
    return first && second ? CString(first->sound) + second->sound : CString();
}

CString TaiwanCompany(int number, std::string_view trade) { return Stem(number).append(trade); }

CString HongKongCompany(int number)
{
    // The shift keeps a number from sharing its stem with the Taiwan company of that number. As 7
    // and 10 have no common divisor, ten numbers in a row get ten different trades; number 3 gives
    // 岳川地产.
    return Stem(number + 700) + kHongKongTrades[static_cast<std::size_t>(number * 7) % kHongKongTrades.size()];
}
} // namespace house
