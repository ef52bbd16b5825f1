#pragma once

// The menus of the toolkit's own fields and scroll bars speak the language of the program.
void SetToolkitTexts();
