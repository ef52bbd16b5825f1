/*
 * Overrides the program's pointer while an object lives; nested ones stack.
 */
#include "ui/WaitCursor.h"

#include <QCursor>
#include <QGuiApplication>

CWaitCursor::CWaitCursor() { QGuiApplication::setOverrideCursor(Qt::WaitCursor); }
CWaitCursor::~CWaitCursor() { QGuiApplication::restoreOverrideCursor(); }
