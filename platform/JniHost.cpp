/*
 * Turns a JavaCall into a static call through JNI and brings the answer back as a JavaValue. The
 * constructor looks the Java class up once; each call then finds its method by name and signature,
 * converts the arguments in order and picks the JNI function by the return type. Texts cross as
 * byte arrays in both directions. An exception is cleared and becomes an absent answer.
 */
#include "platform/JniHost.h"

#include "engine/log.h"
#include "platform/DesktopHost.h"

namespace {

// Releases the local references that are made while it lives: the game's thread may never return to Java.
class LocalFrame {
public:
    // A text argument takes four references (bytes, class, charset name, result), so a call with
    // four texts needs 16 of the 32.
    explicit LocalFrame(JNIEnv* env) : env(env) { env->PushLocalFrame(32); }
    // With null, no reference survives the frame: an answer must be copied into C++ before this
    // runs.
    ~LocalFrame() { env->PopLocalFrame(nullptr); }
    LocalFrame(const LocalFrame&) = delete;

private:
    JNIEnv* const env;
};

// A pending exception has to be cleared before further JNI calls, so the check also clears it.
bool hasThrown(JNIEnv* env) {
    const bool thrown = env->ExceptionCheck();
    env->ExceptionClear();
    return thrown;
}

struct ToArgument {
    jvalue operator()(std::monostate) const { return {.l = nullptr}; }
    jvalue operator()(bool value) const { return {.z = value}; }
    jvalue operator()(std::int32_t value) const { return {.i = value}; }
    jvalue operator()(std::int64_t value) const { return {.j = value}; }
    jvalue operator()(float value) const { return {.f = value}; }
    jvalue operator()(const std::string& text) const { return {.l = JniHost::toJava(env, text)}; }

    JNIEnv* env;
};

} // namespace

JniHost::JniHost(JavaVM* machine) : machine(machine) {
    JNIEnv* const env = environment();
    if (!env) return;
    // This reference is local and dies on return to Java; the global one below lasts and works on
    // other threads.
    const jclass found = env->FindClass(className);
    if (hasThrown(env)) logLine("There is no Java class %s", className);
    else proxy = static_cast<jclass>(env->NewGlobalRef(found));
}

JNIEnv* JniHost::environment() const {
    void* env = nullptr;
    return machine->GetEnv(&env, version) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

std::optional<JavaValue> JniHost::call(const JavaCall& call) {
    if (!proxy) return DesktopHost::getInstance()->call(call);
    JNIEnv* const env = environment();
    if (!env) return {};

    const LocalFrame frame(env);
    const jmethodID method = env->GetStaticMethodID(proxy, call.method.c_str(), call.signature.c_str());
    if (hasThrown(env)) return {};

    std::vector<jvalue> arguments;
    for (const JavaValue& value : call.arguments) arguments.push_back(std::visit(ToArgument{env}, value));

    JavaValue answer;
    jobject text = nullptr;
    // The signature ends with the return type: "()I" in I, "()Ljava/lang/String;" in a semicolon.
    switch (call.signature.back()) {
    case 'I':
        answer = std::int32_t(env->CallStaticIntMethodA(proxy, method, arguments.data()));
        break;
    case ';':
        text = env->CallStaticObjectMethodA(proxy, method, arguments.data());
        break;
    default:
        env->CallStaticVoidMethodA(proxy, method, arguments.data());
    }
    if (hasThrown(env)) {
        logLine("The Java method %s has thrown", call.method.c_str());
        return {};
    }
    // A null answer stays std::monostate. The dereference holds because fromJava gives nothing
    // only for null.
    if (text) answer = *fromJava(env, static_cast<jstring>(text));
    return answer;
}

jstring JniHost::toJava(JNIEnv* env, const std::string& text) {
    const jbyteArray bytes = env->NewByteArray(text.size());
    env->SetByteArrayRegion(bytes, 0, text.size(), reinterpret_cast<const jbyte*>(text.data()));

    const jclass string = env->FindClass("java/lang/String");
    const jmethodID fromBytes = env->GetMethodID(string, "<init>", "([BLjava/lang/String;)V");
    return static_cast<jstring>(env->NewObject(string, fromBytes, bytes, env->NewStringUTF("UTF-8")));
}

std::optional<std::string> JniHost::fromJava(JNIEnv* env, jstring text) {
    if (!text) return {};

    const LocalFrame frame(env);
    const jmethodID getBytes =
        env->GetMethodID(env->GetObjectClass(text), "getBytes", "(Ljava/lang/String;)[B");
    const auto bytes =
        static_cast<jbyteArray>(env->CallObjectMethod(text, getBytes, env->NewStringUTF("UTF-8")));
    if (hasThrown(env)) return "";

    // The length comes from the array, so zero bytes inside the text survive.
    std::string result(env->GetArrayLength(bytes), '\0');
    env->GetByteArrayRegion(bytes, 0, result.size(), reinterpret_cast<jbyte*>(result.data()));
    return result;
}
