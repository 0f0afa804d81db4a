// The Java side of a phone, reached through JNI.
#pragma once

#include "platform/JavaHost.h"

#include <jni.h>

class JniHost : public JavaHost {
public:
    static constexpr jint version = JNI_VERSION_1_6;

    // While the library is being loaded: only then can the application's own classes be found.
    explicit JniHost(JavaVM* machine);

    // A thread that Java does not know gets no answer, and neither does a call that throws. For an
    // application without the class, the desktop's stand-in answers.
    std::optional<JavaValue> call(const JavaCall& call) override;

    // In real UTF-8; JNI's own kind of it cannot carry an emoji.
    static jstring toJava(JNIEnv* env, const std::string& text);
    static std::optional<std::string> fromJava(JNIEnv* env, jstring text); // nothing for null

private:
    JNIEnv* environment() const;

    JavaVM* const machine;
    jclass proxy = nullptr;
};
