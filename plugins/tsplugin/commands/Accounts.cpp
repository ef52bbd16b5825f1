// Pages about accounts, checks of the customer's certificate, notices, and how to reach him.
#include "commands/Commands.h"

#include "protocol/FormWriter.h"
#include "protocol/RowReader.h"

namespace
{
constexpr FieldTable kContactFields{"BID F0  AID F1  Phone F2  Email F3"};

// The signature alone, where other requests have their values.
void WriteSignature(DUDFormWriter& form, const DUDCall& call, const std::vector<DUDParamRow>&)
{
    const DUDSignature& signature = call.signature;
    const CString* const values[] = {&signature.caType, &signature.signature, &signature.signedText, &signature.serial};
    for (int i = 0; i < 4; ++i)
        form.AddField(Format("p%d", i), *values[i], DUDFormWriter::Show::Star);
}

bool ReadCertificates(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    CString typed;
    bool any = false;
    for (const CXmlNode& data : result.GetChildren("Data")) {
        for (const CXmlNode& certificate : data.GetChildren("CA")) {
            any = true;
            if (!certificate.GetAttribute("Type").empty()) typed += certificate.ToText();
        }
    }
    if (any) call.result.SetInfo("<Info><Data>" + typed + "</Data></Info>");
    return any;
}

constexpr DUDCommand eCASignCheck{
    .name = "eCASignCheck", .traits = DUDCommand::Signed, .writeForm = WriteSignature, .parse = ReadData};
constexpr DUDCommand eCAStatusCheck{.name = "eCAStatusCheck", .traits = DUDCommand::Signed, .parse = ReadCertificates};
constexpr DUDCommand eAccountStatusHtm{.name = "eAccountStatusHtm", .parse = ReadPage};
constexpr DUDCommand eQueryAccountHtm{.name = "eQueryAccountHtm", .parse = ReadPage};
constexpr DUDCommand eCaveator{.name = "eCaveator", .parse = ReadData};
constexpr DUDCommand eCaveatorGroup{.name = "eCaveatorGroup", .parse = ReadData};
constexpr DUDCommand eContactPersonal{
    .name = "eContactPersonal", .traits = DUDCommand::ManyRows, .fields = &kContactFields};

constexpr DUDCommandEntry kEntries[] = {
    {1, 8, &eCASignCheck},
    {1, 9, &eCAStatusCheck},
    {1, 10, &eAccountStatusHtm},
    {1, 11, &eQueryAccountHtm},
    {2, 21, &eCaveator},
    {2, 49, &eCaveatorGroup},
    {2, 51, &eContactPersonal},
};
} // namespace

CommandEntries GetAccountCommands() { return kEntries; }
