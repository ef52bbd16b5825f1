#include "core/Chinese.h"

#include <filesystem>
#include <fstream>

namespace
{
struct Word {
    const char* avoided;
    const char* used;
};
constexpr Word kWords[] = {
    {"后", "後"},
    {"于", "於"},
    {"即时资讯", "报价"},
    {"报价中断", "报价连线中断"},
    {"行情中断", "报价连线中断"},
    {"登入交易", "登入下单服务"},
    {"登出交易", "登出下单服务"},
    {"变更密码", "更改密码"},
    {"证券商", "券商"},
    {"回覆", "回应"},
    {"删除委托", "删单"},
    {"条件单", "触价单"},
    {"智慧单", "触价单"},
    {"下单暂存匣", "下单夹"},
    {"自选组合", "自选商品组合"},
    {"轮播间隔", "轮播秒数"},
    {"停留秒数", "轮播秒数"},
    {"线条宽度", "线条粗细"},
    {"纪录", "记录"},
    {"保存", "储存"},
    {"磁盘", "磁碟"},
    {"鼠标", "滑鼠"},
};

// What customers have always read so, and the titles by which files from elsewhere are known.
constexpr const char* kKept[] = {"代碼,代號,名称,名稱",
                                 "比例分配合計不為100%",
                                 "相對績效",
                                 "獲利率為",
                                 "獲利率",
                                 "顯示",
                                 "即时资讯伺服器",
                                 "触价条件单",
                                 "此笔纪录",
                                 "书签保存失败",
                                 "常用页面保存失败",
                                 "Ctrl+鼠标左键"};

// A thing with two names looks like two things, and a text in two scripts like a fault.
TEST(Wording, HasOneScriptAndOneWordForEachThing)
{
    int lines = 0;
    const auto read = [&lines](const std::filesystem::path& path) {
        std::ifstream file(path);
        int number = 0;
        for (CString line; std::getline(file, line);) {
            ++number;
            for (const char* const kept : kKept)
                line = Replace(line, kept, "");
            EXPECT_EQ(line, ToOwnScript(line)) << path << ':' << number;
            for (const auto& [avoided, used] : kWords)
                EXPECT_EQ(Find(line, avoided), -1) << path << ':' << number << ": " << avoided << " is " << used;
        }
        lines += number;
    };
    // The texts of the program, the fields and pages that come with it; the news, pages and answers of the house.
    for (const char* const folder : {"resources/texts",
                                     "resources/commands",
                                     "resources/menus",
                                     "resources/dialogs",
                                     "libs/kyRcFile/package/files",
                                     "demo"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(std::filesystem::path(SOURCES) / folder))
            if (entry.is_regular_file() && entry.path().parent_path().filename() != "tests") read(entry.path());
    }
    EXPECT_GT(lines, 10'000);
}
} // namespace
