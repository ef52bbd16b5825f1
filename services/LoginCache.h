// What is known of the customer between two logins: the login record, and his rights in the settings.
#pragma once

#include "core/Text.h"

// From the login library into the login record. A value that it lacks stays as it was.
void TakeLoginValues();
void SaveRights();

// All of it for KYSDefaultLogin, without any key: it proves no login.
CString SerializeLoginData();

// Of "DefExch.xml", for a customer who has never logged in.
CString LoadDefaultExchanges();
