#include "services/KywMgr.h"

CKywMgr::CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : login_(std::move(directory), std::move(guest)), list_({&login_, &data_, &stocks_})
{
    login_.AddFollower(data_);
}

CKywMgr::~CKywMgr() = default;
