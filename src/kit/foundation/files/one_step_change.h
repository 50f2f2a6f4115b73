#pragma once

#include <functional>
#include <string>
#include <vector>

namespace foundation {

class IFileSystem;

// Changes the files in some folders in one step: when `change` throws, all of them are as they were before, and when the game ends in
// the middle, the next run finds them so. The changed files must have reached the device when `change` returns. Answers false, and
// nothing has happened, when the device has no room for both states.
bool TryChangeInOneStep(IFileSystem& files, const std::vector<std::string>& folders, const std::function<void()>& change);

// Restores the files when the last run ended in the middle of such a change. Call it at the start, before anybody reads them.
void UndoUnfinishedChange(IFileSystem& files);

}  // namespace foundation
