/*
 * Passes a step to analytics by its number, marking those about single files with 2, others with
 * 1.
 */
#include "gxlib/updates/UpdateSteps.h"

#include "Classes/brightmere/BrightmereHelper.h"

void gxlib::track(UpdateStep step, const std::string& detail, const std::string& secondDetail)
{
    const bool isOfFiles = step >= UpdateStep::FilesAsked && step <= UpdateStep::FileFailed;
    BrightmereHelper::trackDownload(static_cast<int>(step), detail, secondDetail, isOfFiles ? 2 : 1);
}
