/*
 * Checks calls into Java without a real virtual machine, by filling a JNI function table with
 * small lambdas that work on one global record. A call passes through it in this order: a local
 * frame is pushed, class and method are looked up, texts become UTF-16 strings, the method runs
 * and the frame is popped. The record lets the test see what arrived and whether frames and
 * exceptions were cleaned up.
 */
#include "engine/platform/JavaCalls.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <jni.h>

#include <cstring>

using namespace engine;
using testing::ElementsAre;

namespace {

// A virtual machine with one class, "org/game/Bridge", and two methods: "send" notes what it gets, "ask" answers with
// the text it gets.
struct Machine {
    std::vector<std::string> notes;
    std::vector<std::u16string> strings; // a jstring is a number in this list, counted from 1
    // Stands for a waiting Java exception: a failed lookup sets it, and ExceptionClear takes it
    // back.
    bool pending = false;
    // Frames pushed minus frames popped; it has to be 0 again after each call.
    int frames = 0;
} machine;

// The size after adding is the string's number, so the first one is 1 and no string looks like a
// null reference.
jstring keep(std::u16string text)
{
    machine.strings.push_back(std::move(text));
    return reinterpret_cast<jstring>(machine.strings.size());
}

// A null reference would be number 0, for which at() throws instead of reading outside the list.
std::u16string& textOf(jobject string) { return machine.strings.at(reinterpret_cast<std::uintptr_t>(string) - 1); }

// A known name gives 1 as its id. An unknown one gives null and leaves an exception waiting, as
// JNI does.
template <class Id>
Id idOf(bool known)
{
    machine.pending = !known;
    return reinterpret_cast<Id>(std::uintptr_t{known});
}

// Entries that aren't filled in stay null, so JavaCalls may use no JNI functions but these.
const JNINativeInterface functions = [] {
    JNINativeInterface f{};
    f.PushLocalFrame = [](JNIEnv*, jint) -> jint { return ++machine.frames, JNI_OK; };
    f.PopLocalFrame = [](JNIEnv*, jobject) -> jobject { return --machine.frames, nullptr; };
    f.FindClass = [](JNIEnv*, const char* name) { return idOf<jclass>(!std::strcmp(name, "org/game/Bridge")); };
    // Name and signature are compared together, so "send" with other parameters isn't found.
    f.GetStaticMethodID = [](JNIEnv*, jclass, const char* name, const char* signature) {
        const std::string method = std::string(name) + signature;
        return idOf<jmethodID>(method == "send(ILjava/lang/String;)V" ||
                               method == "ask(Ljava/lang/String;)Ljava/lang/String;");
    };
    f.ExceptionCheck = [](JNIEnv*) -> jboolean { return machine.pending; };
    f.ExceptionClear = [](JNIEnv*) { machine.pending = false; };
    f.NewString = [](JNIEnv*, const jchar* text, jsize length) {
        return keep({reinterpret_cast<const char16_t*>(text), static_cast<std::size_t>(length)});
    };
    f.GetStringLength = [](JNIEnv*, jstring text) { return static_cast<jsize>(textOf(text).size()); };
    f.GetStringRegion = [](JNIEnv*, jstring text, jsize from, jsize count, jchar* out) {
        std::memcpy(out, textOf(text).data() + from, count * sizeof(jchar));
    };
    f.CallStaticVoidMethodA = [](JNIEnv*, jclass, jmethodID, const jvalue* values) {
        machine.notes.push_back(std::to_string(values[0].i) + "," + std::to_string(textOf(values[1].l).size()));
    };
    // Answers with its first argument, so a text goes to Java and back unchanged.
    f.CallStaticObjectMethodA = [](JNIEnv*, jclass, jmethodID, const jvalue* values) { return values[0].l; };
    return f;
}();

} // namespace

TEST(JavaCalls, CarryNumbersAndTexts)
{
    // No virtual machine is set yet, and the call has to return all the same.
    EXPECT_EQ(JavaCalls::callForText("org/game/Bridge", "ask", "(Ljava/lang/String;)Ljava/lang/String;", {"x"}), "");

    JNIEnv env{&functions};
    // Static, because the lambda for GetEnv has to be a plain function pointer and can't capture a
    // local.
    static JNIEnv* current = &env;
    JNIInvokeInterface invoke{};
    invoke.GetEnv = [](JavaVM*, void** out, jint) -> jint { return *out = current, JNI_OK; };
    JavaVM vm{&invoke};
    JavaCalls::setVirtualMachine(&vm);

    // The length is counted in UTF-16 units: six for "héllo " and two for the dress, which needs a
    // surrogate pair, so 8.
    JavaCalls::call("org/game/Bridge", "send", "(ILjava/lang/String;)V", {42, "héllo 👗"});
    EXPECT_THAT(machine.notes, ElementsAre("42,8"));
    const std::string text = "裙子 👗 é";
    EXPECT_EQ(JavaCalls::callForText("org/game/Bridge", "ask", "(Ljava/lang/String;)Ljava/lang/String;", {text}), text);

    // What isn't there gets nothing and answers nothing.
    JavaCalls::call("org/game/Bridge", "send", "(I)V", {1});
    EXPECT_EQ(JavaCalls::callForText("org/game/Other", "ask", "(Ljava/lang/String;)Ljava/lang/String;", {"x"}), "");
    EXPECT_EQ(machine.notes.size(), 1u);
    // The two lookups that failed left no exception behind, and their frames were popped as well.
    EXPECT_FALSE(machine.pending);
    EXPECT_EQ(machine.frames, 0);
    // The machine is a local of this test and must not be used after it.
    JavaCalls::setVirtualMachine(nullptr);
}
