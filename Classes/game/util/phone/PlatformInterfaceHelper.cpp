#include "Classes/game/util/phone/PlatformInterfaceHelper.h"

#include "engine/platform/JavaCalls.h"

#include <jni.h>

// The Android side calls it, so it must be there.
extern "C" JNIEXPORT void JNICALL Java_com_orvel_PlatformInterfaceHelper_jniCallBack(JNIEnv*, jclass, jint, jstring) {}

void PlatformInterfaceHelper::callaction_void(int code, const std::string& text)
{
    engine::JavaCalls::call("com/orvel/PlatformInterfaceHelper", "cpp_actionvoid", "(ILjava/lang/String;)V",
                            {code, text});
}
