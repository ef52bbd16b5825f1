#include "services/KywMgr.h"

CKywMgr::CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : login_(std::move(directory), std::move(guest)), list_({&login_})
{
}

CKywMgr::~CKywMgr() = default;
