// What all settings of news windows begin with.
#pragma once

#include "model/ModeData.h"
#include "news/store/NewsChoice.h"

class CNewsSettings : public CModeData
{
public:
    NewsChoice choice;
};
