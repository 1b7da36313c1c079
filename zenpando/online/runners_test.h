// Runners as tests use them: each keeps what it was answered.
#pragma once

#include "host/testing/hostfixture.h"
#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <utility>
#include <vector>

template<class T>
struct Asked : T {
    using Result = BEAUTIFYDOCUMENT::RunnerResult;

    Asked()
    {
        QObject::connect(this, &KxRunnerBase::done, [this](Result result, const QJsonDocument& document) {
            results.push_back(result);
            answer = document.object();
        });
    }
    // Has it ended once, and so?
    bool wait(Result expected = Result::Success)
    {
        const bool hasCome = waitUntil([&] { return !results.empty(); });
        runEvents(20);
        return hasCome && std::exchange(results, {}) == std::vector{expected};
    }
    QJsonValue data() const { return answer.value("data"); }

    std::vector<Result> results;
    QJsonObject answer;
};

inline QNetworkAccessManager* network()
{
    return KxNetworkManager::instance()->networkAccessManager();
}
