// For whoever tells the user that what he sets will be gone at the next start.
#pragma once

// Whether the settings store (core/Settings.h) can't write at present, as on a full disk. The log has the reason.
bool AreSettingsLost();
