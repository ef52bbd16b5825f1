#pragma once

void StoreOpenWindows(); // which main windows the next start opens
