// The requests to the account service, the configuration service and the open platforms. Completions come on
// the main thread. Neither addresses nor answers are logged: they carry proofs and tokens.
#pragma once

#include "Utility/QzString.h"
#include "engine/http.h"

class QzHttpBridge {
public:
    using Completion = Callback<const HttpResponse&>;

    enum Result { noAnswer = -1, success = 0, unreadable = 10007, tryAgain = 11900 };
    struct Answer {
        int code = noAnswer;
        QzString values;
    };

    static QzHttpBridge* getInstance();

    // The account service

    void sendData(const QzString& fields, Completion completion = {});
    static std::string getPostFields(const QzString& fields); // the query, in the fields' order

    // A completion's first step: takes the waiting mark away. A transfer that failed is sent again, four
    // times in all; the completion then comes once more.
    Answer parseRequest(const HttpResponse& response);

    // The configuration service; see ServerConfig

    void getConfigUrl(Completion completion);
    void getCfg(); // the feature switches, which then stand in Global

    // The open platforms

    void getQQFriendInfo(Completion completion);
    void sendTaskIdToQZone(const std::string& openId, Completion completion);
    static std::string getMd5str(const QzString& fields); // signs them all

private:
    void checkResponseData(const HttpResponse& failed);
};
