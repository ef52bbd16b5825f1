#include "base/ProxySetting.h"

#include "base/SettingsFields.h"

namespace
{
template <class Setting, class Fields>
void Visit(Setting& setting, Fields&& fields)
{
    fields("AutoProxy", setting.isAutomatic);
    fields("ProxyIP", setting.host);
    fields("ProxyPort", setting.port);
    fields("AuthProxy", setting.needsLogin);
    fields("AuthID", setting.user);
    fields.Secret("AuthPwd", setting.password);
    fields("AutoRT", setting.isDataAutomatic);
    fields("NonAutoRTOption", setting.httpMethod);
}
} // namespace

void CProxySetting::Load(const CSettingsKey& settings)
{
    *this = {};
    Visit(*this, CSettingsReader(settings));
}

void CProxySetting::Save(const CSettingsKey& settings) const { Visit(*this, CSettingsWriter(settings)); }
