/*
 * Stands in for Java by filling JNI's tables with C++ functions, so that the client's static calls
 * end in the functions of methods_. The handles it gives out are plain addresses: a class is that
 * of a class name, a method ID that of a Method, a string that of an entry in texts_. A call looks
 * up the class, then the method, and run() turns the raw values into Arguments. The strings belong
 * to frames, and popping one ends those made since it was pushed.
 */
#include "outside/android/JavaMachine.h"

#include "engine/platform/JavaCalls.h"

#include <algorithm>
#include <cstring>

namespace outside {
namespace {

const std::u16string& textOf(jobject text) { return *reinterpret_cast<const std::u16string*>(text); }

} // namespace

const JNINativeInterface JavaMachine::functions = [] {
    JNINativeInterface f{};
    f.PushLocalFrame = [](JNIEnv* env, jint) -> jint {
        of(env).frames_.push_back(of(env).texts_.size());
        return JNI_OK;
    };
    f.PopLocalFrame = [](JNIEnv* env, jobject) -> jobject {
        // Drops what came after the matching push: with 2 texts at the push and 5 now, the last 3
        // go. Without a matching push there is no back() to read. No result is carried over to the
        // outer frame.
        of(env).texts_.resize(of(env).frames_.back());
        of(env).frames_.pop_back();
        return nullptr;
    };
    f.FindClass = [](JNIEnv* env, const char* name) -> jclass {
        const std::vector<Method>& methods = of(env).methods_;
        // A class exists only through its methods; the first one with this name lends its
        // className as the handle. That address stays good because methods_ isn't changed after
        // construction.
        const auto found = std::ranges::find(methods, name, &Method::className);
        of(env).exception_ = found == methods.end();
        return of(env).exception_ ? nullptr : reinterpret_cast<jclass>(const_cast<std::string*>(&found->className));
    };
    f.GetStaticMethodID = [](JNIEnv* env, jclass owner, const char* name, const char* signature) -> jmethodID {
        const std::string& className = *reinterpret_cast<const std::string*>(owner);
        const std::vector<Method>& methods = of(env).methods_;
        // The signature counts too, so overloads of one name are different methods.
        const auto found = std::ranges::find_if(methods, [&](const Method& method) {
            return method.className == className && method.name == name && method.signature == signature;
        });
        // Set either way: a lookup that succeeds also clears what a failed one has left.
        of(env).exception_ = found == methods.end();
        return of(env).exception_ ? nullptr : reinterpret_cast<jmethodID>(const_cast<Method*>(&*found));
    };
    f.ExceptionCheck = [](JNIEnv* env) -> jboolean { return of(env).exception_; };
    f.ExceptionClear = [](JNIEnv* env) { of(env).exception_ = false; };
    f.NewString = [](JNIEnv* env, const jchar* text, jsize length) -> jstring {
        return static_cast<jstring>(
            of(env).keep({reinterpret_cast<const char16_t*>(text), static_cast<std::size_t>(length)}));
    };
    f.GetStringLength = [](JNIEnv*, jstring text) { return static_cast<jsize>(textOf(text).size()); };
    f.GetStringRegion = [](JNIEnv*, jstring text, jsize start, jsize count, jchar* out) {
        // Start and count are in UTF-16 units, and the caller has to keep them within
        // GetStringLength.
        std::memcpy(out, textOf(text).data() + start, count * sizeof(jchar));
    };
    f.CallStaticVoidMethodA = [](JNIEnv* env, jclass, jmethodID method, const jvalue* values) {
        of(env).run(method, values);
    };
    f.CallStaticObjectMethodA = [](JNIEnv* env, jclass, jmethodID method, const jvalue* values) -> jobject {
        return static_cast<jobject>(engine::JavaCalls::javaText(env, of(env).run(method, values)));
    };
    return f;
}();

const JNIInvokeInterface JavaMachine::invocations = [] {
    JNIInvokeInterface f{};
    f.GetEnv = [](JavaVM* vm, void** environment, jint) -> jint {
        JavaMachine& machine = *static_cast<Machine*>(vm)->machine;
        // Together with the failing AttachCurrentThread this keeps other threads from getting an
        // environment, as texts_ and frames_ have no lock.
        if (std::this_thread::get_id() != machine.thread_) return JNI_EDETACHED;
        *environment = static_cast<JNIEnv*>(&machine.environment_);
        return JNI_OK;
    };
    f.AttachCurrentThread = [](JavaVM*, JNIEnv**, void*) -> jint { return JNI_ERR; };
    return f;
}();

JavaMachine::JavaMachine(std::vector<Method> methods)
    : methods_(std::move(methods)),
      thread_(std::this_thread::get_id()), environment_{{&functions}, this}, machine_{{&invocations}, this}
{
    // The client gets the address of a member, so the machine has to stay where it is until the
    // destructor withdraws it.
    engine::JavaCalls::setVirtualMachine(static_cast<JavaVM*>(&machine_));
}

JavaMachine::~JavaMachine() { engine::JavaCalls::setVirtualMachine(nullptr); }

void JavaMachine::enter(const std::string& text, const std::function<void(JNIEnv*, jstring)>& entry)
{
    // The frame bounds the life of the text: the entry point may use the jstring during the call
    // but must not keep it.
    environment_.PushLocalFrame(1);
    entry(&environment_, static_cast<jstring>(engine::JavaCalls::javaText(&environment_, text)));
    environment_.PopLocalFrame(nullptr);
}

jobject JavaMachine::keep(std::u16string text)
{
    // A deque leaves its elements in place when it grows at the end; in a vector the jstrings
    // given out earlier would dangle.
    return reinterpret_cast<jobject>(&texts_.emplace_back(std::move(text)));
}

std::string JavaMachine::run(jmethodID method, const jvalue* values)
{
    const auto& called = *reinterpret_cast<const Method*>(method);
    Arguments arguments;
    for (const char* type = called.signature.c_str() + 1; *type != ')'; ++type, ++values) {
        if (*type == 'I') {
            arguments.numbers.push_back(values->i);
            continue;
        }
        arguments.texts.push_back(engine::JavaCalls::textFrom(&environment_, values->l));
        type = std::strchr(type, ';');
    }
    return called.run(arguments);
}

} // namespace outside
