/*
 * Keeps the wording of the made-up news in constant tables: a tree of topics, four sets of
 * sentence forms, and the sources that use them. A source refers to its forms through a span, so
 * the form tables must be defined before the sources. Callers receive spans and pointers into
 * these tables and own nothing.
 */
#include "exchange/NewsForms.h"

#include <algorithm>

namespace house
{
namespace
{
constexpr NewsTopic kTopics[] = {
    {"", "MKT", "市场"},
    {"MKT", "MKT1", "盘势"},
    {"MKT", "MKT2", "法人"},
    {"", "CMP", "公司"},
    {"CMP", "CMP1", "营收"},
    {"CMP", "CMP2", "股利"},
    {"CMP", "CMP3", "投资"},
    {"CMP", "CMP4", "人事"},
    {"", "IND", "产业"},
    {"", "HKG", "港股"},
};

// Title and text of a form hold the same placeholders in the same order, so change them together.
constexpr NewsForm kFlashes[] = {
    {kSales, "%s单月营收年增%s%%", "%s公布上月营收，较去年同期成长%s%%。公司表示，主要客户拉货动能延续。"},
    {kSales, "%s单月营收年减%s%%", "%s公布上月营收，较去年同期减少%s%%。公司预期下季订单回温。"},
    {"CMP3", "%s扩建新厂 投资%s亿元", "%s宣布扩建新厂，总投资金额%s亿元，预计後年量产。", 3, 90},
    {kForeigners, "%s 外资连续%s日%s", "%s截至前一交易日，外资已连续%s个交易日%s。"},
    {"IND", "%s看旺下季 产能利用率估达%s%%", "%s指出，产业库存调整已近尾声，下季产能利用率估达%s%%。", 72, 97},
    {"IND", "%s与供应链伙伴签署%s年长约", "%s与供应链伙伴签署%s年长约，确保料源稳定。", 2, 6},
};

constexpr NewsForm kAnnouncements[] = {
    {kDividends, "%s：董事会决议配发现金股利%s元", "%s董事会通过盈余分派案，每股拟配发现金股利%s元，待股东会决议。"},
    {"CMP4", "%s：公告总经理异动", "%s公告总经理异动，新任总经理将於下月一日到任。"},
    {"CMP3", "%s：公告取得设备%s亿元", "%s公告向非关系人取得生产设备，交易总金额%s亿元。", 1, 40},
    {"CMP", "%s：将於下周召开法人说明会", "%s将於下周召开法人说明会，说明营运概况。"},
};

constexpr NewsForm kReports[] = {
    {"CMP", "%s：评等维持 每股盈余估增%s%%", "我们维持对%s的评等，预估明年每股盈余成长%s%%。", 4, 35},
    {"IND", "%s：产业能见度达%s个月", "%s所属产业的订单能见度达%s个月，价格走势平稳。", 2, 8},
};

constexpr NewsForm kHongKong[] = {
    {"HKG", "%s回购%s万股", "%s公布於场内回购%s万股，回购股份将予注销。", 5, 300},
    {"HKG", "%s料全年盈利增长%s%%", "%s发盈喜，预期全年股东应占溢利较去年增长约%s%%。", 5, 60},
    {"HKG", "%s季度收入按年跌%s%%", "%s公布季度业绩，收入较去年同期下跌%s%%。", 2, 18},
};

// Minutes count from midnight. The flashes start at 7:00, and the last of 72, nine minutes apart,
// comes 71 * 9 = 639 minutes later, at 17:39.
constexpr NewsSource kSources[] = {
    {"FLSH", "财经快讯", 7 * 60, 9, 72, 2.5, NewsSubject::Taiwan, kFlashes},
    {"ANNC", "重大讯息", 13 * 60 + 50, 11, 30, 1.5, NewsSubject::Taiwan, kAnnouncements},
    {"RSCH", "研究报告", 8 * 60 + 5, 45, 8, 1.5, NewsSubject::Taiwan, kReports},
    {"HKNS", "港股新闻", 9 * 60 + 2, 8, 52, 1.2, NewsSubject::HongKong, kHongKong},
};
} // namespace

std::span<const NewsSource> GetNewsSources() { return kSources; }

const NewsSource* FindNewsSource(std::string_view code)
{
    // Comparing with a string_view compares the letters, not the addresses.
    const auto found = std::ranges::find(kSources, code, &NewsSource::code);
    return found != std::end(kSources) ? found : nullptr;
}

std::span<const NewsTopic> GetNewsTopics() { return kTopics; }
} // namespace house
