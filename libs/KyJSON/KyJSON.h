// JSON values, readers and writers. Members come in the order of their names, and comments are allowed. Test a value's
// type before you read it as that type.
#pragma once

#include <json/json.h>
