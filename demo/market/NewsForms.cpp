/*
 * Holds the tables of topics, forms and sources as constants and hands out views of them. Each
 * source refers to its own array of forms, and a form names its topic by code. The spans and
 * pointers returned stay valid as long as the program runs, and the caller has nothing to free.
 */
#include "market/NewsForms.h"

#include <algorithm>

namespace house
{
namespace
{
// MKT1 and MKT2 name MKT as the topic above them, and it stands before them in the table.
constexpr NewsTopic kTopics[] = {
    {"", "MKT", "市場"},
    {"MKT", "MKT1", "盤勢"},
    {"MKT", "MKT2", "法人"},
    {"", "CMP", "公司"},
    {"CMP", "CMP1", "營收"},
    {"CMP", "CMP2", "股利"},
    {"CMP", "CMP3", "投資"},
    {"CMP", "CMP4", "人事"},
    {"", "IND", "產業"},
    {"", "HKG", "港股"},
};

// The two sales forms have a %d but give no range for it here, unlike the other rows.
constexpr NewsForm kFlashes[] = {
    {kSales, "%s單月營收年增%d%%", "%s公布上月營收，較去年同期成長%d%%。公司表示，主要客戶拉貨動能延續。"},
    {kSales, "%s單月營收年減%d%%", "%s公布上月營收，較去年同期減少%d%%。公司預期下季訂單回溫。"},
    {"CMP3", "%s擴建新廠 投資%d億元", "%s宣布擴建新廠，總投資金額%d億元，預計後年量產。", 3, 90},
    {"MKT2", "%s獲外資連續%d日買超", "%s獲外資連續%d個交易日買超，持股比重升至今年新高。", 2, 9},
    {"IND", "%s看旺下季 產能利用率估達%d%%", "%s指出，產業庫存調整已近尾聲，下季產能利用率估達%d%%。", 72, 97},
    {"IND", "%s與供應鏈夥伴簽署%d年長約", "%s與供應鏈夥伴簽署%d年長約，確保料源穩定。", 2, 6},
};

constexpr NewsForm kAnnouncements[] = {
    {"CMP2", "%s：董事會決議配發現金股利%d元", "%s董事會通過盈餘分派案，每股擬配發現金股利%d元，待股東會決議。", 1, 9},
    {"CMP4", "%s：公告總經理異動", "%s公告總經理異動，新任總經理將於下月一日到任。"},
    {"CMP3", "%s：公告取得設備%d億元", "%s公告向非關係人取得生產設備，交易總金額%d億元。", 1, 40},
    {"CMP", "%s：將於下週召開法人說明會", "%s將於下週召開法人說明會，說明營運概況。"},
};

constexpr NewsForm kReports[] = {
    {"CMP", "%s：評等維持 每股盈餘估增%d%%", "我們維持對%s的評等，預估明年每股盈餘成長%d%%。", 4, 35},
    {"IND", "%s：產業能見度達%d個月", "%s所屬產業的訂單能見度達%d個月，價格走勢平穩。", 2, 8},
};

constexpr NewsForm kHongKong[] = {
    {"HKG", "%s回購%d萬股", "%s公布於場內回購%d萬股，回購股份將予註銷。", 5, 300},
    {"HKG", "%s料全年盈利增長%d%%", "%s發盈喜，預期全年股東應佔溢利較去年增長約%d%%。", 5, 60},
    {"HKG", "%s季度收入按年跌%d%%", "%s公布季度業績，收入較去年同期下跌%d%%。", 2, 18},
};

// The sources refer to the arrays of forms above, so those must be declared first. The first row
// repeats the 7 * 60, 9 and 72 that News.cpp has for its first minute, step and daily count.
constexpr NewsSource kSources[] = {
    {"FLSH", "財經快訊", 7 * 60, 9, 72, 2.5, NewsSubject::Taiwan, kFlashes},
    {"ANNC", "重大訊息", 13 * 60 + 50, 11, 30, 1.5, NewsSubject::Taiwan, kAnnouncements},
    {"RSCH", "研究報告", 8 * 60 + 5, 45, 8, 1.5, NewsSubject::Taiwan, kReports},
    {"HKNS", "港股新聞", 9 * 60 + 2, 8, 52, 1.2, NewsSubject::HongKong, kHongKong},
};
} // namespace

std::span<const NewsSource> GetNewsSources() { return kSources; }

const NewsSource* FindNewsSource(std::string_view code)
{
    // Searches by code alone; null tells the caller that no source has it.
    const auto found = std::ranges::find(kSources, code, &NewsSource::code);
    return found != std::end(kSources) ? found : nullptr;
}

std::span<const NewsTopic> GetNewsTopics() { return kTopics; }
} // namespace house
