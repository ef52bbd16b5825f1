#pragma once

class CkyDoc;

// For a customer who can't be asked any more: what he has not saved yet, also on the way back, gets files beside his
// others.
void KeepPages(CkyDoc& document);
