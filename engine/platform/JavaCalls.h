#pragma once

#include <string>
#include <vector>

// Calls to static Java methods by class, method name and signature, with ints and texts. A missing method is no error:
// nothing is sent and the answer is an empty text.
namespace engine::JavaCalls {

struct Argument {
    Argument(int value) : number(value) {}
    Argument(std::string value) : text(std::move(value)), isText(true) {}
    Argument(const char* value) : Argument(std::string(value)) {}
    int number = 0;
    std::string text;
    bool isText = false;
};

void call(const char* className, const char* method, const char* signature, const std::vector<Argument>& arguments);
std::string callForText(const char* className, const char* method, const char* signature,
                        const std::vector<Argument>& arguments);

// For entry points that Java calls: the text of a jstring, and a jstring for a text. The environment is the JNIEnv*.
std::string textFrom(void* environment, void* javaText);
void* javaText(void* environment, const std::string& text);

// The virtual machine of the process, as JNI_OnLoad gets it (a JavaVM*).
void setVirtualMachine(void* machine);

// 0 English, 1 Chinese, 2 French, 3 Italian, 4 German, 5 Spanish, 7 Russian, 8 Korean, 9 Japanese, 10 Hungarian,
// 11 Portuguese, 12 Arabic.
int deviceLanguage();
void setDeviceLanguage(int language);

} // namespace engine::JavaCalls
