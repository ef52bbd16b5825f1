// A folder in which nobody may change anything, not even the administrator, as long as this lives.
#pragma once

#include "core/Text.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

// Takes the right to write from the folder and all below it, and gives up root's effective user
// meanwhile, since root may write regardless of permissions.
class CReadOnlyFolder
{
public:
    explicit CReadOnlyFolder(CString folder) : folder_(std::move(folder))
    {
        constexpr uid_t kNobody = 65534;
        // This comes before the change of user, who could not set permissions on files of root.
        SetPermissions(0555);
        EXPECT_EQ(::seteuid(user_ == 0 ? kNobody : user_), 0);
    }
    ~CReadOnlyFolder()
    {
        // The former user must be back before the permissions can be restored.
        EXPECT_EQ(::seteuid(user_), 0);
        SetPermissions(0755);
    }
    CReadOnlyFolder(const CReadOnlyFolder&) = delete;
    CReadOnlyFolder& operator=(const CReadOnlyFolder&) = delete;

private:
    void SetPermissions(unsigned bits) const
    {
        std::filesystem::permissions(folder_, std::filesystem::perms(bits));
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_))
            std::filesystem::permissions(entry, std::filesystem::perms(bits));
    }

    const CString folder_;
    const uid_t user_ = ::geteuid();
};
