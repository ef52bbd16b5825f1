#pragma once

// The user edits a label of a list or a tree, and all keys are his text's.
bool IsEditingLabel();
