// Whose the keyboard is after a click in a main window.
#pragma once

class CWnd;

// To a window of a page that he has clicked, or to which he has turned. The order bar that is worked by keys keeps it,
// and what turns by itself takes it from no window beside the page.
void OfferKeyboard(CWnd& ofPage);
