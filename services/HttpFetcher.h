// Downloads a file. What has come waits beside the target until it is whole, so that a download that broke off goes on
// where it stood. The old file stays until then, and for good when the new one fails its check.
#pragma once

#include "core/Http.h"
#include "core/Thread.h"
#include "core/Time.h"
#include "ui/Message.h"

#include <atomic>
#include <optional>

// Stands before the data of a file that is still coming, and says what it will be.
struct UpgradeInfo {
    static constexpr int kSize = 576; // of its stored form

    unsigned received = 0;
    unsigned total = 0;
    CString date; // of the file on its server, "20261226093000"
    CString address;
    int state = 0; // 1: part of it is here

    CString ToBytes() const;
    static std::optional<UpgradeInfo> FromBytes(std::string_view bytes); // none: no such record
};

enum class FetchResult {
    Done, // also when the file was here already
    Stopped,
    BadFile,     // it can't be written
    BadTransfer, // the server can't be reached, has no such file, or broke off
    Unsound,     // the check refused what came
};

struct DownloadProgress {
    unsigned received = 0;
    unsigned total = 0;
    int GetPercent() const { return total == 0 ? 0 : static_cast<int>(std::uint64_t{received} * 100 / total); }
};

inline constexpr Message<void(DownloadProgress)> WM_DOWNLOADPROGRESS{1448};
inline constexpr Message<void(FetchResult)> WM_DOWNLOADEND{1448}; // the last one; none after a stop

struct DownloadJob {
    CString address;
    CString target;
    CString backupFolder;                             // where the old file goes first; empty: nowhere
    bool (*isSound)(std::string_view file) = nullptr; // none: every whole file is
    int rate = 10240;                                 // kilobits a second at most: prices go first
};

CString GetPartialPath(const CString& target);

class CHttpFetcher final : private IHttpReceiver
{
public:
    explicit CHttpFetcher(DownloadJob job, HWND notify = {}) : job_(std::move(job)), notify_(notify) {}

    FetchResult Download(); // once
    void Cancel();          // from any thread

private:
    bool ReadPartial();
    HttpReply Ask();
    bool OnBody(const HttpReply& head, std::string_view bytes) override;
    bool Begin(const HttpReply& head);
    bool OpenPartial(bool goesOn);
    void KeepPace(std::size_t bytes);
    FetchResult Judge(const HttpReply& reply);
    FetchResult XferFile();
    bool BackUp() const;
    bool IsUpToDate(CTime changed, unsigned total) const;

    const DownloadJob job_;
    const HWND notify_;
    CHttpClient client_;
    CEvent cancelled_{CEvent::Reset::ByHand};
    UpgradeInfo info_;
    struct Output;
    std::shared_ptr<Output> output_; // once data come
    CTime changed_;                  // the file on the server
    std::optional<FetchResult> early_;
    bool isOutdated_ = false; // what is here: the server has another file now
};

// One download at a time on a thread of its own, which tells its window.
class CHttpDownloadThread
{
public:
    ~CHttpDownloadThread() { Stop(); }

    bool Start(DownloadJob job, HWND notify); // false: there is nothing to do, or one is running
    void Stop();                              // nothing is told any more
    bool IsRunning() const { return thread_.IsRunning(); }

private:
    std::shared_ptr<CHttpFetcher> fetcher_;
    CWorkerThread thread_;
};
