#pragma once

#include <deque>
#include <functional>
#include <jni.h>
#include <string>
#include <thread>
#include <vector>

namespace outside {

// A Java virtual machine as small as the client needs it: static methods that take ints and texts, and the texts
// themselves. It serves the thread that made it; other threads find no machine.
class JavaMachine {
public:
    struct Arguments {
        std::vector<int> numbers;
        std::vector<std::string> texts;
    };
    struct Method {
        std::string className, name, signature;
        std::function<std::string(const Arguments&)> run; // a method without a result answers ""
    };

    // The client finds it from now on.
    explicit JavaMachine(std::vector<Method> methods);
    ~JavaMachine();
    JavaMachine(const JavaMachine&) = delete;
    JavaMachine& operator=(const JavaMachine&) = delete;

    // Calls an entry point of the client, which gets the environment and a text.
    void enter(const std::string& text, const std::function<void(JNIEnv*, jstring)>& entry);

private:
    struct Environment : JNIEnv {
        JavaMachine* machine;
    };
    struct Machine : JavaVM {
        JavaMachine* machine;
    };
    static const JNINativeInterface functions;
    static const JNIInvokeInterface invocations;

    static JavaMachine& of(JNIEnv* env) { return *static_cast<Environment*>(env)->machine; }
    jobject keep(std::u16string text);
    std::string run(jmethodID method, const jvalue* values);

    std::vector<Method> methods_;
    std::deque<std::u16string> texts_; // all that are alive; a jstring is the address of one
    std::vector<std::size_t> frames_;  // how many there were when each frame began
    bool exception_ = false;
    std::thread::id thread_;
    Environment environment_;
    Machine machine_;
};

} // namespace outside
