#pragma once

#include "kyStock/CurrentQuote.h"
