// Asks for one theme of a style that is none of those which the caller has had.
#pragma once

#include "zenpando/theme/oneclick/fetch/requestbase.h"

#include <QSet>

namespace slide_theme
{

class RecommendRequest : public RequestBase
{
    Q_OBJECT

public:
    using RequestBase::RequestBase;

    void request(const QSet<int>& tdxSet, const ThemeStyle& style);

    struct Entry : RecommendFetchSimplifyData, CollectInfo {
    };
    const Entry& recommendEntry() const { return m_entry; }
    qint64 errorCode() const override { return m_errorCode; }
    QString errorMessage() const override { return m_errorText; }

protected:
    bool parseReply(const QByteArray& body) override;

private:
    bool readEntry(const QJsonObject& entry);

    Entry m_entry;
    qint64 m_errorCode = ThemeErrorInfo::noCode;
    QString m_errorText;
};

} // namespace slide_theme
