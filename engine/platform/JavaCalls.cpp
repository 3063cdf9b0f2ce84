/*
 * Calls static Java methods through JNI and converts texts in both directions. setVirtualMachine
 * has to come first; until then calls do nothing and answer with an empty text. call and
 * callForText share callStatic, which finds the method, converts the arguments, calls it and
 * clears exceptions before it returns to C++.
 */
#include "engine/platform/JavaCalls.h"

#include "engine/core/Log.h"

#include <SDL_stdinc.h>
#include <jni.h>

#include <atomic>

namespace engine::JavaCalls {
namespace {

std::atomic<JavaVM*> machine;
// Starts at 0, so that is the answer until a language is set.
std::atomic<int> language;

JNIEnv* environment()
{
    // A JNIEnv belongs to one thread, so it is asked for at each call and not kept. A thread
    // unknown to Java is attached first.
    JavaVM* vm = machine;
    void* env = nullptr;
    if (!vm) return nullptr;
    if (vm->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK) return static_cast<JNIEnv*>(env);
    JNIEnv* attached = nullptr;
    return vm->AttachCurrentThread(&attached, nullptr) == JNI_OK ? attached : nullptr;
}

// Java's own "UTF-8" has another form for signs beyond the basic plane, so texts travel as UTF-16.
jstring toJava(JNIEnv* env, const std::string& text)
{
    // The size includes the closing zero, which becomes a 16-bit zero where the count below stops.
    // "Ab" goes in as 3 bytes and comes out as 6, with length 2; a sign beyond the basic plane
    // counts as 2.
    char* units = SDL_iconv_string("UTF-16LE", "UTF-8", text.c_str(), text.size() + 1);
    const auto* start = reinterpret_cast<const jchar*>(units);
    jsize length = 0;
    while (start && start[length]) ++length;
    jstring result = env->NewString(start, length);
    SDL_free(units);
    return result;
}

std::string fromJava(JNIEnv* env, jstring text)
{
    if (!text) return {};
    std::u16string units(env->GetStringLength(text), u'\0');
    // Copies into memory of our own, so nothing has to be given back to Java.
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    char* bytes = SDL_iconv_string("UTF-8", "UTF-16LE", reinterpret_cast<const char*>(units.c_str()),
                                   (units.size() + 1) * sizeof(char16_t));
    const std::string result(bytes ? bytes : "");
    SDL_free(bytes);
    return result;
}

bool threw(JNIEnv* env)
{
    if (!env->ExceptionCheck()) return false;
    // While an exception is pending, hardly any JNI function may be called.
    env->ExceptionClear();
    return true;
}

std::string callStatic(const char* className, const char* method, const char* signature,
                       const std::vector<Argument>& arguments, bool wantsText)
{
    JNIEnv* env = environment();
    // The frame collects the local references made below, and popping it frees them together.
    // Otherwise they would pile up on a thread that doesn't return to Java. The 4 extra places
    // leave room for the class and the returned text.
    if (!env || env->PushLocalFrame(static_cast<jint>(arguments.size()) + 4) != JNI_OK) return {};
    std::string result;
    const jclass owner = env->FindClass(className);
    const jmethodID id = owner ? env->GetStaticMethodID(owner, method, signature) : nullptr;
    // threw stands first so that it runs for a missing class or method, too: the failed search
    // leaves an exception that must be cleared.
    if (!threw(env) && id) {
        std::vector<jvalue> values(arguments.size());
        for (std::size_t i = 0; i < arguments.size(); ++i) {
            if (arguments[i].isText)
                values[i].l = toJava(env, arguments[i].text);
            else
                values[i].i = arguments[i].number;
        }
        // The signature must end in a String for this branch and in V for the other.
        if (wantsText) {
            const auto text = static_cast<jstring>(env->CallStaticObjectMethodA(owner, id, values.data()));
            if (!env->ExceptionCheck()) result = fromJava(env, text);
        } else {
            env->CallStaticVoidMethodA(owner, id, values.data());
        }
        if (threw(env)) Log::print(Log::Warning, "java", "%s.%s threw an exception", className, method);
    }
    // The text has been copied by now, so its reference may go.
    env->PopLocalFrame(nullptr);
    return result;
}

} // namespace

void call(const char* className, const char* method, const char* signature, const std::vector<Argument>& arguments)
{
    callStatic(className, method, signature, arguments, false);
}

std::string callForText(const char* className, const char* method, const char* signature,
                        const std::vector<Argument>& arguments)
{
    return callStatic(className, method, signature, arguments, true);
}

std::string textFrom(void* environment, void* javaText)
{
    return fromJava(static_cast<JNIEnv*>(environment), static_cast<jstring>(javaText));
}

// The result is a local reference: it is valid on this thread until the native method returns to
// Java.
void* javaText(void* environment, const std::string& text) { return toJava(static_cast<JNIEnv*>(environment), text); }

void setVirtualMachine(void* vm) { machine = static_cast<JavaVM*>(vm); }

int deviceLanguage() { return language; }
void setDeviceLanguage(int number) { language = number; }

} // namespace engine::JavaCalls
