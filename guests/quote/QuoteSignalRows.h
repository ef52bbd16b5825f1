// The page of a quote table's settings for the marks of strategies' signals.
#pragma once

#include "panes/SettingsPage.h"

std::vector<setting::RowPtr> ListSignalRows();
