// How the program reaches its servers.
#pragma once

#include "core/Settings.h"

enum class DataMode {
    Push = 0,
    Http = 1, // as CProxySetting::httpMethod says
    AutomaticHttp = 2,
};

enum class HttpMethod {
    Pull = 0, // again and again
    Stream = 1,
};

struct CProxySetting {
    bool isAutomatic = true; // the system's proxy
    CString host;
    int port = 8080;
    bool needsLogin = false;
    CString user;
    CString password;

    bool isDataAutomatic = true;
    HttpMethod httpMethod = HttpMethod::Pull;

    DataMode GetDataMode() const { return isDataAutomatic ? DataMode::Push : DataMode::Http; }

    void Load(const CSettingsKey& settings);
    void Save(const CSettingsKey& settings) const;
};
