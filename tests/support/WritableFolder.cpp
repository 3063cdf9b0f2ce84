/*
 * Creates a folder with a unique name among the temporary files and makes it the writable path;
 * the destructor restores the earlier path, unless empty, before deleting the folder.
 */
#include "tests/support/WritableFolder.h"

#include "engine/data/Files.h"

#include <cstdlib>
#include <filesystem>

WritableFolder::WritableFolder() : before_(engine::Files::get().writablePath())
{
    std::string name = std::filesystem::temp_directory_path() / "ribbon-XXXXXX";
    path_ = std::string(mkdtemp(name.data())) + "/";
    engine::Files::get().setWritablePath(path_);
}

WritableFolder::~WritableFolder()
{
    if (!before_.empty()) engine::Files::get().setWritablePath(before_);
    std::filesystem::remove_all(path_);
}
