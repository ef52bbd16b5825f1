/*
 * Appends a signature to a program's text as a last line and checks it there. What is signed is
 * the text before the mark, so the check cuts at the same place.
 */
#include "kyUtil/SignedProgram.h"

#include "core/Certificate.h"

namespace
{
constexpr std::string_view kMark = "\n#SIGNATURE ";
} // namespace

CString SignProgram(CString program, const CString& keyFile, const CString& password)
{
    const CString signature = SignBytes(keyFile, password, program, SignatureForm::Plain);
    return program + CString(kMark) + Replace(Replace(signature, "\n", ""), "\r", "") + "\n";
}

bool HasSignature(std::string_view program) { return program.rfind(kMark) != std::string_view::npos; }

bool IsSignedBy(const CString& certificateFile, std::string_view program)
{
    const std::size_t mark = program.rfind(kMark);
    if (certificateFile.empty() || mark == std::string_view::npos || !program.ends_with('\n')) return false;
    // The last 1 is the closing line break. A further one inside would mean text behind the
    // signature, which it does not cover.
    const std::string_view signature = program.substr(mark + kMark.size(), program.size() - mark - kMark.size() - 1);
    if (signature.empty() || signature.find('\n') != std::string_view::npos) return false;
    return CheckSignature(certificateFile, program.substr(0, mark), CString(signature));
}
