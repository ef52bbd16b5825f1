// The strategy store in the customer's own browser, where he is known by a token. Menus and pages lead here by
// "command://sz_StrategyStore".
#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "alerts/list/AlertKinds.h"
#include "alerts/store/StrategyStoreAddress.h"
#include "alerts/store/StrategyStoreProvider.h"
#include "core/Http.h"
#include "core/Thread.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "program/Browser.h"
#include "resources/commands/Alerts.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Pages.h"
#include "ui/MessageBox.h"

namespace
{
constexpr Message<void(CString answer)> WM_STORETOKEN{0x6C1};

// Asks for the token, and opens the store with it.
class CStrategyStoreOpener : public CWnd
{
public:
    CStrategyStoreOpener() { On(WM_STORETOKEN, &CStrategyStoreOpener::OnToken); }
    ~CStrategyStoreOpener() override
    {
        client_.Cancel();
        request_.Stop(kForever);
        DestroyWindow();
    }

    void Open(CWnd& owner); // returns at once

private:
    void OnToken(CString answer);

    std::unique_ptr<CStrategyStoreProvider> store_; // while its token is awaited
    CHttpClient client_;
    CWorkerThread request_;
};

void CStrategyStoreOpener::Open(CWnd& owner)
{
    constexpr int kPatience = 15'000;
    if (store_ || (!GetSafeHwnd() && !Create({.parent = &owner, .style = WS_CHILD}))) return;
    store_ = std::make_unique<CStrategyStoreProvider>();
    store_->SetStoreBase(CStrategyStoreAddress::GetStore());
    store_->SetURLList(CStrategyStoreAddress::GetUrl());
    store_->SplitURLList();
    request_ = CWorkerThread([this, address = store_->GetTokenURL(), window = GetSafeHwnd()](const CEvent&) {
        const HttpReply reply = client_.Send({.address = address, .timeout = kPatience});
        if (reply.error != HttpError::None)
            MainLog.Warn("The strategy store gives no token: error %d", static_cast<int>(reply.error));
        PostMessage(window, WM_STORETOKEN(reply.body));
    });
}

void CStrategyStoreOpener::OnToken(CString answer)
{
    const std::unique_ptr<CStrategyStoreProvider> store = std::move(store_);
    if (store->TakeTokenAnswer(answer)) OpenUrlInBrowser(store->GetHomeURL());
    else ShowMessage(GetParent(), text::StrategyStoreFailed, MB_ICONEXCLAMATION);
}

class CStrategyStorePart : public CFramePart
{
public:
    explicit CStrategyStorePart(CMainFrame& frame) : frame_(frame)
    {
        On(cmd::OpenStrategyStore, &CStrategyStorePart::DoStrategyStore).When([] {
            return KYSIsLogin() && IsAlertKindAvailable(kStrategyAlerts);
        });
    }
    void OnFrameDestroy() override { opener_.DestroyWindow(); }

private:
    void DoStrategyStore()
    {
        const WndPtr<CWnd> frame(&frame_);
        ShowMessage(&frame_, text::StrategyNotice, MB_ICONINFORMATION);
        if (frame) opener_.Open(frame_);
    }

    CWnd& frame_;
    CStrategyStoreOpener opener_;
};
const FramePart<CStrategyStorePart> part;
} // namespace
