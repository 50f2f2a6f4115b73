#pragma once

#include <functional>
#include <string>
#include <vector>

namespace foundation {

class IFileSystem;

// Changes the files in some folders in one step: when the game ends in the middle, the next run finds all of them as they were
// before. The changed files must have reached the device when the call returns.
void ChangeInOneStep(IFileSystem& files, const std::vector<std::string>& folders, const std::function<void()>& change);

// Before anybody reads such a file.
void UndoUnfinishedChange(IFileSystem& files);

}  // namespace foundation
