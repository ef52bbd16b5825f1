#pragma once

class CMainFrame;

// For a customer who can't be asked any more: what he has not saved yet gets files beside his others.
void KeepPages(const CMainFrame& frame);
