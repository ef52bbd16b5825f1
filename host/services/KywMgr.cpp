/*
 * Builds the services and links them: the login drives the market data, which feeds both
 * spreadsheet services.
 */
#include "services/KywMgr.h"

CKywMgr::CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : login_(std::move(directory), std::move(guest)), list_({&login_, &data_, &stocks_, &tables_, &cells_})
{
    login_.AddFollower(data_);
    data_.AddObserver(tables_);
    data_.AddObserver(cells_);
}

CKywMgr::~CKywMgr() = default;
