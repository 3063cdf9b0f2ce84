/*
 * Unpacks one archive into the storage folder and, once that has succeeded, writes the record that
 * goes with it.
 */
#include "outside/cdn/Preinstall.h"

#include "engine/data/Files.h"
#include "gxlib/updates/UpdateFiles.h"
#include "outside/cdn/ContentNetwork.h"

namespace outside {

void preinstallClothes()
{
    using namespace gxlib::updateFiles;
    if (!decompress(ContentNetwork::packedFolder() + "packages/3.zip", storageFolder())) return;
    engine::Files::get().writeText(R"({"version":"0","initRes":{"3":{"downloadState":2}}})",
                                   storageFolder() + PackageRecord);
}

} // namespace outside
