/*
 * Downloads a file over HTTP into a partial file, a 576-byte record followed by the data, and
 * replaces the target only when all of it is there. Download reads what an earlier try left, Ask
 * sends the request and follows redirections, and the client hands the body to OnBody piece by
 * piece; the first piece goes through Begin, which decides whether to go on, start anew or stop.
 * Judge then closes the file and lets XferFile check it and put it in place. CHttpDownloadThread
 * runs this on its own thread and posts the result to a window.
 */
#include "services/HttpFetcher.h"

#include "KYLog/KYLog.h"
#include "core/File.h"
#include "kyUtil/ServerTime.h"

#include <filesystem>

namespace
{
// The length is given because the mark includes its final zero, which a plain literal would lose.
constexpr std::string_view kMark("FENLOW!\0", 8);
constexpr int kFound = 200, kPartOfIt = 206;
constexpr int kMostRedirections = 5;

// The texts of the record, in its order: each has its place and ends with a zero.
struct TextPlace {
    CString UpgradeInfo::*text;
    std::size_t place;
    std::size_t size;
};
constexpr TextPlace kTexts[] = {
    {&UpgradeInfo::date, 8, 44},
    {&UpgradeInfo::address, 52, 512},
};
// The parts lie end to end: date 8 to 51, address 52 to 563, mark 564 to 571, state 572 to 575,
// which makes kSize. Moving one would misread the partial files already on disk.
constexpr std::size_t kTotalPlace = 4, kMarkPlace = 564, kStatePlace = 572;

// Lowest byte first: 576 is stored as 0x40, 0x02, 0, 0.
void PutNumber(CString& bytes, std::size_t place, unsigned number)
{
    for (int byte = 0; byte < 4; ++byte)
        bytes[place + byte] = static_cast<char>(number >> 8 * byte & 0xFF);
}

unsigned TakeNumber(std::string_view bytes, std::size_t place)
{
    unsigned number = 0;
    // The step through unsigned char keeps a byte above 0x7F from spreading its sign over the
    // higher bytes.
    for (int byte = 0; byte < 4; ++byte)
        number |= static_cast<unsigned>(static_cast<unsigned char>(bytes[place + byte])) << 8 * byte;
    return number;
}

// "Sat, 26 Dec 2026 09:30:00 GMT"
CTime ParseHttpDate(const CString* text)
{
    // "dec" is found at 33, so 33 / 3 + 1 gives month 12; a hit that is no multiple of 3 straddles
    // two months and is refused.
    constexpr std::string_view kMonths = "janfebmaraprmayjunjulaugsepoctnovdec";
    const std::vector<CString> words = Split(text ? Trim(Mid(*text, Find(*text, ",") + 1)) : CString(), " ");
    if (words.size() < 4 || words[1].size() != 3 || words[3].size() != 8) return {};
    const int month = Find(kMonths, MakeLower(words[1]));
    if (month < 0 || month % 3 != 0) return {};
    const CTime local(ToInt(words[2]),
                      month / 3 + 1,
                      ToInt(words[0]),
                      ToInt(words[3]),
                      ToInt(Mid(words[3], 3)),
                      ToInt(Mid(words[3], 6)));
    // The fields are GMT but were taken as local time, so the zone's offset is added back.
    return CTime(local.GetTime() + GetTimeZone() * 60);
}

// A missing length counts as 0, which Begin takes as a failed transfer.
unsigned GetLength(const HttpReply& head)
{
    const CString* const length = head.headers.Find("Content-Length");
    return length ? static_cast<unsigned>(std::clamp<std::int64_t>(ToInt64(*length), 0, UINT32_MAX)) : 0;
}

// Of a redirection, which may name a path alone. A file that was asked for encrypted does not come in the clear.
CString GetNextAddress(const CString& address, const HttpReply& reply)
{
    const CString* const location = reply.headers.Find("Location");
    if (!location || reply.status / 100 != 3) return {};
    if (location->starts_with('/')) return address.substr(0, address.find('/', address.find("//") + 2)) + *location;
    return address.starts_with("https:") && !location->starts_with("https:") ? CString() : *location;
}
} // namespace

CString GetPartialPath(const CString& target) { return target + ".fw!"; }

CString UpgradeInfo::ToBytes() const
{
    CString bytes(kSize, '\0');
    PutNumber(bytes, 0, received);
    PutNumber(bytes, kTotalPlace, total);
    for (const TextPlace& each : kTexts) {
        const CString& text = this->*each.text;
        // One byte less than the place, so a zero always remains. An address of more than 511
        // bytes is cut, no longer equals the job's, and its download starts anew next time.
        text.copy(bytes.data() + each.place, std::min(text.size(), each.size - 1));
    }
    kMark.copy(bytes.data() + kMarkPlace, kMark.size());
    PutNumber(bytes, kStatePlace, static_cast<unsigned>(state));
    return bytes;
}

std::optional<UpgradeInfo> UpgradeInfo::FromBytes(std::string_view bytes)
{
    if (bytes.size() < kSize || bytes.substr(kMarkPlace, kMark.size()) != kMark) return std::nullopt;
    UpgradeInfo info{.received = TakeNumber(bytes, 0), .total = TakeNumber(bytes, kTotalPlace)};
    for (const TextPlace& each : kTexts) {
        const std::string_view text = bytes.substr(each.place, each.size - 1);
        info.*each.text = text.substr(0, text.find('\0'));
    }
    info.state = static_cast<int>(TakeNumber(bytes, kStatePlace));
    return info;
}

struct CHttpFetcher::Output {
    CFile file;
    std::int64_t lastPause = GetTickCount();
    std::size_t sincePause = 0;
};

void CHttpFetcher::Cancel()
{
    // The event comes before the client's cancel, so that Judge finds it set when the broken
    // transfer returns, and reports Stopped. It also ends a wait in KeepPace.
    cancelled_.SetEvent();
    client_.Cancel();
}

// What is here of an earlier try. The data count, not what their record says of them.
bool CHttpFetcher::ReadPartial()
{
    CFile file;
    CString head(UpgradeInfo::kSize, '\0');
    if (!file.Open(GetPartialPath(job_.target), CFile::Mode::Read)) return false;
    head.resize(file.Read(head.data(), head.size()));
    const std::optional<UpgradeInfo> info = UpgradeInfo::FromBytes(head);
    // OpenPartial writes the record before the data, so after a crash its count is stale; the
    // file's length is not. A file of 1,000,576 bytes holds 1,000,000 bytes of data.
    const std::int64_t data = file.GetLength() - UpgradeInfo::kSize;
    // Without a date two versions can't be told apart, and data that reach the total leave nothing
    // to ask for.
    if (!info || info->date.empty() || info->address != job_.address || data <= 0 || data >= info->total) return false;
    info_ = *info;
    info_.received = static_cast<unsigned>(data);
    return true;
}

FetchResult CHttpFetcher::Download()
{
    if (Trim(job_.address).empty() || job_.target.empty()) return FetchResult::BadFile;
    if (!ReadPartial()) info_ = {};
    HttpReply reply = Ask();
    // Once more, now from the first byte. Neither case has opened the output, so the second Ask
    // starts with none.
    if (info_.received > 0 && (isOutdated_ || reply.status / 100 == 4)) { // no such part of it, perhaps
        info_ = {};
        reply = Ask();
    }
    const FetchResult result = Judge(reply);
    if (result != FetchResult::Done)
        MainLog.Warn("%s was not downloaded (%d): error %d, status %d",
                     GetNameOf(job_.target),
                     static_cast<int>(result),
                     static_cast<int>(reply.error),
                     reply.status);
    return result;
}

HttpReply CHttpFetcher::Ask()
{
    HttpRequest request{.address = Trim(job_.address)};
    request.headers.Set("Pragma", "no-cache");
    request.headers.Set("Cache-Control", "no-cache");
    if (info_.received > 0) request.headers.Set("Range", Format("bytes=%u-", info_.received));
    HttpReply reply;
    // At most six requests: the first and five redirections. A reply that still redirects then
    // opens no output and ends as BadTransfer.
    for (int step = 0; step <= kMostRedirections && !request.address.empty(); ++step) {
        reply = client_.Send(request, this);
        request.address = GetNextAddress(request.address, reply);
    }
    return reply;
}

// False, with `early_` set: the transfer need not go on.
bool CHttpFetcher::Begin(const HttpReply& head)
{
    changed_ = ParseHttpDate(head.headers.Find("Last-Modified"));
    const CString date = changed_ == CTime() ? CString() : FormatServerTime(changed_);
    // A server may ignore the range and send the whole file with 200; then it is written from the
    // start.
    const bool goesOn = head.status == kPartOfIt && info_.received > 0;
    isOutdated_ = goesOn && date != info_.date; // two versions would be joined
    if (isOutdated_) return false;
    const unsigned length = GetLength(head), total = length + (goesOn ? info_.received : 0);
    if (length == 0) early_ = FetchResult::BadTransfer;
    else if (!goesOn && IsUpToDate(changed_, total)) early_ = FetchResult::Done;
    if (early_) return false;
    if (!goesOn) info_ = {.date = date, .address = job_.address};
    info_.total = total;
    info_.state = 1;
    output_ = std::make_shared<Output>();
    if (!OpenPartial(goesOn)) early_ = FetchResult::BadFile;
    return !early_;
}

// Ready for the bytes that come next.
bool CHttpFetcher::OpenPartial(bool goesOn)
{
    const CString path = GetPartialPath(job_.target);
    CFile& file = output_->file;
    if (!CreateDirectory(GetFolderOf(path))) return false;
    if (!file.Open(path, goesOn ? CFile::Mode::Change : CFile::Mode::Create)) return false;
    if (!goesOn) return file.Write(info_.ToBytes());
    // New data are appended; the old record stays at the front until Judge writes it again.
    file.Seek(file.GetLength());
    return true;
}

bool CHttpFetcher::OnBody(const HttpReply& head, std::string_view bytes)
{
    if (head.status != kFound && head.status != kPartOfIt) return true; // the words of an error
    if (!output_ && !Begin(head)) return false;
    if (!output_->file.Write(bytes)) {
        early_ = FetchResult::BadFile;
        return false;
    }
    info_.received += static_cast<unsigned>(bytes.size());
    if (notify_) PostMessage(notify_, WM_DOWNLOADPROGRESS({info_.received, info_.total}));
    KeepPace(bytes.size());
    return !cancelled_.IsSet();
}

void CHttpFetcher::KeepPace(std::size_t bytes)
{
    constexpr std::size_t kPiece = 64 * 1024;
    if (job_.rate <= 0 || (output_->sincePause += bytes) < kPiece) return;
    // At 10240 kilobits a second, 65,536 bytes are due in 50 ms; only what is left of that is
    // waited.
    const auto due = static_cast<std::int64_t>(output_->sincePause * 8 * 1'000 / (std::size_t{1'024} * job_.rate));
    const std::int64_t left = output_->lastPause + due - GetTickCount();
    if (left > 0) cancelled_.Wait(static_cast<int>(left));
    output_->lastPause = GetTickCount();
    output_->sincePause = 0;
}

FetchResult CHttpFetcher::Judge(const HttpReply& reply)
{
    if (output_) {
        // The final record goes over the old one even after a stop or a failure, and the file is
        // closed before XferFile reads it by its path.
        output_->file.Seek(0);
        const bool isKept = output_->file.Write(info_.ToBytes()) && output_->file.Close();
        if (!isKept && !early_) early_ = FetchResult::BadFile;
    }
    if (cancelled_.IsSet()) return FetchResult::Stopped;
    if (early_) return *early_;
    const bool isWhole = reply.error == HttpError::None && output_ && info_.received == info_.total;
    return isWhole ? XferFile() : FetchResult::BadTransfer;
}

// A file with this date and length came the same way.
bool CHttpFetcher::IsUpToDate(CTime changed, unsigned total) const
{
    constexpr std::int64_t kTolerance = 2; // seconds
    FileInfo file;
    // Rests on XferFile giving the target the server's time; without a date from the server the
    // file is fetched.
    return changed != CTime() && GetFileInfo(job_.target, file) && file.size == total &&
           std::abs(file.changed.GetTime() - changed.GetTime()) <= kTolerance;
}

FetchResult CHttpFetcher::XferFile()
{
    const CString partial = GetPartialPath(job_.target);
    CString contents;
    if (!ReadFile(partial, contents)) return FetchResult::BadFile;
    const std::string_view file = std::string_view(contents).substr(UpgradeInfo::kSize);
    if (job_.isSound && !job_.isSound(file)) {
        DeleteFile(partial); // more of it would not help
        return FetchResult::Unsound;
    }
    // The old file is copied before it is replaced, and the partial file goes last, once its
    // contents are in the target.
    if (!BackUp() || !ReplaceFile(job_.target, file)) return FetchResult::BadFile;
    DeleteFile(partial);
    if (changed_ != CTime()) {
        const auto changed = std::chrono::system_clock::time_point(std::chrono::seconds(changed_.GetTime()));
        std::error_code ignored;
        std::filesystem::last_write_time(FindPath(job_.target), std::chrono::file_clock::from_sys(changed), ignored);
    }
    MainLog.Info("%s was downloaded, %d bytes", GetNameOf(job_.target), file.size());
    return FetchResult::Done;
}

// The old file's time stands in the copy's name. Only the newest copy is kept.
bool CHttpFetcher::BackUp() const
{
    constexpr std::size_t kTimeLength = 14;
    FileInfo old;
    if (job_.backupFolder.empty() || !GetFileInfo(job_.target, old)) return true;
    const CString name = GetNameOf(job_.target);
    const std::size_t dot = std::min(name.rfind('.'), name.size());
    const CString stem = name.substr(0, dot), extension = name.substr(dot);
    // "prices.dat" changed at 09:30:00 on 26 December 2026 becomes "prices20261226093000.dat". A
    // name without a dot gets the time at its end.
    const CString copy = stem + FormatServerTime(old.changed) + extension;
    if (!CopyFile(job_.target, job_.backupFolder + "\\" + copy)) return false;
    for (const FileInfo& each : ListFiles(job_.backupFolder + "\\*.*")) {
        // The length is compared first, so substr never starts past the end of a shorter name.
        const bool isCopy = each.name.size() == name.size() + kTimeLength && each.name.starts_with(stem) &&
                            each.name.ends_with(extension) &&
                            each.name.substr(dot, kTimeLength).find_first_not_of("0123456789") == CString::npos;
        if (isCopy && each.name != copy) DeleteFile(job_.backupFolder + "\\" + each.name);
    }
    return true;
}

bool CHttpDownloadThread::Start(DownloadJob job, HWND notify)
{
    if (IsRunning() || job.address.empty() || job.target.empty()) return false;
    fetcher_ = std::make_shared<CHttpFetcher>(std::move(job), notify);
    thread_ = CWorkerThread([fetcher = fetcher_, notify](const CEvent&) {
        const FetchResult result = fetcher->Download();
        if (result != FetchResult::Stopped) PostMessage(notify, WM_DOWNLOADEND(result));
    });
    return true;
}

// What it uses is its own, so one that does not end in time is left to itself.
void CHttpDownloadThread::Stop()
{
    constexpr int kPatience = 5'000;
    if (!fetcher_) return;
    // Cancel comes first, or Stop would use up its five seconds on a transfer that nobody has told
    // to end.
    fetcher_->Cancel();
    thread_.Stop(kPatience);
    fetcher_.reset();
}
