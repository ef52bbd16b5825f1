#include "program/InstallImage.h"

#include "KYLog/KYLog.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Process.h"
#include "kyUtil/SignedProgram.h"

#include <filesystem>

namespace
{
const CString& (*getHousesCertificate)() = nullptr;
CString installImage;
} // namespace

void TrustMaker(const CString& (*getCertificate)()) { getHousesCertificate = getCertificate; }

// By its full path: the user's own files never go before this one.
bool IsMakersProgram(std::string_view program)
{
    CString certificate;
    if (ReadFile(GetProgramFolder() + "/Maker.crt", certificate) && IsSignedBy(certificate, program)) return true;
    return getHousesCertificate && IsSignedBy(getHousesCertificate(), program);
}

bool IsNotForged(std::string_view file) { return !HasSignature(file) || IsMakersProgram(file); }

bool RunMakersProgram(const CString& path)
{
    CString program;
    if (!ReadFile(path, program) || !IsMakersProgram(program)) {
        MainLog.Error("%s is not signed by the maker, and was not run", GetNameOf(path));
        return false;
    }
    const CString file = FindPath(path);
    std::error_code failure;
    std::filesystem::permissions(file, std::filesystem::perms::owner_all, failure);
    const bool isRunning = !failure && StartProgram(file, {});
    if (!isRunning) MainLog.Error("%s can't be run", GetNameOf(path));
    return isRunning;
}

void SetInstallImage(const CString& path) { installImage = path; }
const CString& GetInstallImage() { return installImage; }

void RunInstallImage()
{
    if (const CString image = std::exchange(installImage, {}); !image.empty()) RunMakersProgram(image);
}
