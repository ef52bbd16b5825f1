// Addresses out of the parts of a link.
#pragma once

#include "model/PageLink.h"

// What opens outside the page window gets its plain scheme back. Empty for no link, and for a company's profile.
CString BuildLinkUrl(LinkKind kind, const CString& path, const CString& query = {});
CString BuildHelpUrl(const CString& path, const CString& query = {});
