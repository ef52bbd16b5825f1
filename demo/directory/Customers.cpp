#include "directory/Customers.h"

#include "core/Cipher.h"
#include "core/File.h"

#include <mutex>

namespace house
{
namespace
{
constexpr const char* kFile = "Demo\\Customers.xml";
std::mutex writing; // directory and brokerage have threads of their own
} // namespace

CXmlNode ReadCustomers()
{
    CString contents;
    ReadFile(kFile, contents);
    return ReadXml(contents);
}

CXmlNode FindCustomer(const CXmlNode& customers, const CString& id)
{
    for (const CXmlNode& customer : customers.GetChildren("Customer")) {
        if (CompareNoCase(customer.GetAttribute("ID"), id) == 0) return customer;
    }
    return {};
}

bool IsPasswordOf(const CXmlNode& customer, const CString& password)
{
    return customer && ToHex(HashPassword(password, customer.GetAttribute("Salt"))) == customer.GetAttribute("Hash");
}

bool SetPassword(const CString& id, const CString& password)
{
    const std::scoped_lock guard(writing);
    const CXmlNode customers = ReadCustomers();
    CXmlNode customer = FindCustomer(customers, id);
    const CString salt = ToHex(RandomBytes(16));
    customer.SetAttribute("Salt", salt);
    customer.SetAttribute("Hash", ToHex(HashPassword(password, salt)));
    for (const char* wish : {"NewPassword", "Remind"}) {
        if (customer.FindAttribute(wish)) customer.SetAttribute(wish, 0);
    }
    return customer && ReplaceFile(kFile, WriteXml(customers));
}

bool SetCertificateDays(const CString& id, int days)
{
    const std::scoped_lock guard(writing);
    const CXmlNode customers = ReadCustomers();
    CXmlNode customer = FindCustomer(customers, id);
    customer.SetAttribute("Certificate", days);
    return customer && ReplaceFile(kFile, WriteXml(customers));
}
} // namespace house
