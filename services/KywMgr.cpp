#include "services/KywMgr.h"

namespace
{
CKywMgr* services = nullptr;
}

CKywMgr* GetServices() { return services; }

// Those who use the lists and titles begin after their manager.
CKywMgr::CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : login_(std::move(directory), std::move(guest)), list_({&login_,
                                                             &data_,
                                                             &trading_,
                                                             &messages_,
                                                             &verification_,
                                                             &quoteAPI_,
                                                             &stocks_,
                                                             &deals_,
                                                             &alerts_,
                                                             &tables_,
                                                             &cells_})
{
    services = this;
    login_.AddFollower(alerts_);
    login_.AddFollower(verification_);
    login_.AddFollower(quoteAPI_);
    login_.AddFollower(data_);
    login_.AddFollower(tables_);
    data_.AddObserver(tables_);
    data_.AddObserver(alerts_);
    data_.AddObserver(cells_);
}

CKywMgr::~CKywMgr() { services = nullptr; }
