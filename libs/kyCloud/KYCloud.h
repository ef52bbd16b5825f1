// Copies of the customer's own files that the brokerage keeps, so that his devices show the same. It fetches and sends;
// the owner, on whose windows' thread the files live, writes them.
#pragma once

#include "core/Http.h"
#include "kyUtil/JobWorker.h"
#include "ui/Message.h"

#include <optional>

enum class kyCloudFileType { SymbolList = 1, AlertList = 4 };

struct CloudCopy {
    CString stamp; // changes with each version
    CString contents;
};

// What the two sides were when they were last the same.
struct CloudMemory {
    CString stamp;
    CString digest; // of the contents
};

enum class CloudStep { Nothing, Take, Send };

// Without a copy there, his own goes up. Where both have changed, the copy is the newer one: another device sent it.
CloudStep ChooseCloudStep(const CloudMemory& memory, const CString& own, const std::optional<CloudCopy>& copy);
CString GetCloudDigest(const CString& contents);

struct CloudAnswer {
    kyCloudFileType type{};
    bool hasFailed = false;
    bool wasSent = false;          // then the copy has the new stamp, and the contents that were sent
    std::optional<CloudCopy> copy; // none: there is none yet
};
inline constexpr Message<void(CloudAnswer)> WM_CLOUDANSWER{0x789};

class CKYCloud
{
public:
    struct Access {
        CString server; // "https://host/path"
        CString user;
        HttpHeaders identity;
    };
    CKYCloud(Access access, HWND window);
    ~CKYCloud();

    void Fetch(kyCloudFileType type);
    void Send(kyCloudFileType type, const CString& contents);

    static CString GetFileName(kyCloudFileType type);

private:
    HttpRequest MakeRequest(kyCloudFileType type) const;

    const Access access_;
    const HWND window_;
    CHttpClient client_;
    CJobWorker worker_;
};
