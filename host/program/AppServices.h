// What plug-ins may ask of the program by number; nobody else does. Numbers and the order of operations never change.
#pragma once

#include "menus/ModuleTypes.h"

class IAppService
{
public:
    virtual ~IAppService() = default;
};

class CModuleAuthSvc : public IAppService
{
public:
    virtual bool IsModuleTypeValid(const CString& name) const { return ::IsModuleTypeValid(name); }
};

class CZelkAppImpV2
{
public:
    enum Service { SVC_ModuleAuth = 1 };

    virtual ~CZelkAppImpV2() = default;
    // Null for a number that it does not know.
    virtual IAppService* GetService(int number) { return number == SVC_ModuleAuth ? &modules_ : nullptr; }

private:
    CModuleAuthSvc modules_;
};
